// Hold and witness points, in words or as the short "H point" and "W point".
import type { SpecRequirement } from '../records.ts'

export const HOLD_POINT = /(?<!\w)(?:hold|H)[ -]points?(?!\w)/i
export const WITNESS_POINT = /witness|(?<!\w)W[ -]points?(?!\w)/i

/** "Witness points are fit-up and hydrotest.", but not "Hold points are released in writing." */
export const LISTS_POINTS =
  /(?<!\w)(?:hold|witness|[HW])[ -]points?\b[^.:;,]{0,40}(?: (?:are|is|include)?:| (?:are|include) (?!\w+ed\b|to be\b|not\b|in\b))/i

/** In its own words, or by the title above it: "HOLD POINTS". */
export const isHoldPoint = ({ text, title = '' }: Pick<SpecRequirement, 'text' | 'title'>): boolean =>
  HOLD_POINT.test(text) || /^(?!.*witness).*\bhold points?(?:\s[\dA-Z.]{1,5})?$/i.test(title)
