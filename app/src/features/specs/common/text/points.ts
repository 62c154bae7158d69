// Hold and witness points, in words or as the short "H point" and "W point".
import type { SpecRequirement } from '../records.ts'

export const HOLD_POINT = /(?<!\w)(?:hold|H)[ -]points?(?!\w)/i
export const WITNESS_POINT = /witness|(?<!\w)W[ -]points?(?!\w)/i

/** In its own words, or by the title above it: "HOLD POINTS". */
export const isHoldPoint = ({ text, title = '' }: Pick<SpecRequirement, 'text' | 'title'>): boolean =>
  HOLD_POINT.test(text) || /^(?!.*witness).*\bhold points?(?:\s[\dA-Z.]{1,5})?$/i.test(title)
