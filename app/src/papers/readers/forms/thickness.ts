// Thicknesses that a procedure or a welder is qualified for, in inches.

import { inches, lengthPattern, lengthText, plainWalls } from '../../../trade/lengths.ts'
import { withUnit } from './lines.ts'

const RANGE = lengthPattern(
  'LENGTH ?(?:(?:min(?:imum|\\.)? ?)?(?:to|thru|through|[-–—÷~])|min\\.? ?[/,;]) ?(?:LENGTH|(unlimited|no limit))',
)

/** "≥ 3 mm", "Over 19.1 mm", "5 mm and over" */
const FROM = lengthPattern(
  '^(?:(?:[≥>]=?|(?:over|above|(?:more|greater|thicker) than)\\b) ?LENGTH|LENGTH ?(?:and|&) (?:over|above|up)\\b)',
)

/** Least and greatest thickness of the first range in the text; the heading may name the unit. */
export function thicknessRange(text: string, heading = ''): [string, string] | null {
  const written = plainWalls(text)
  const range = RANGE.exec(written)
  const from = range ? range[3] && range[1] : FROM.exec(written)?.slice(1).find(Boolean)
  if (from) return [lengthText(withUnit(from, heading)), 'Unlimited']
  if (!range) return null
  const [least, most] = [withUnit(range[0], heading), withUnit(range[2]!, heading)]
  const makesSense = Number(lengthText(least)) <= Number(lengthText(most)) && !isDoubtful(least, most)
  return makesSense ? [lengthText(least), lengthText(most)] : null
}

/** The greatest thickness that the text allows: the end of a range, or the one length. */
export function greatestThickness(text: string): string {
  if (/^(?:all|any)\b(?! ?[\d,])/i.test(text)) return 'Unlimited'
  const single = isDoubtful(text, text) || LEAST.test(text) ? '' : lengthText(text)
  return thicknessRange(text)?.[1] ?? (RANGE.test(plainWalls(text)) ? '' : single)
}

/** "1/8 in. min" alone sets no upper limit. */
const LEAST = /\bmin(?:imum)?\b(?!.*\bmax)/i

/** A bare 25 is millimetres on a form that does not say so: hardly any test qualifies for more than 8 in. */
function isDoubtful(text: string, most: string): boolean {
  const length = inches(most) ?? 0
  return length > 8 && length < Infinity && !/mm|in|["”″]/i.test(text)
}
