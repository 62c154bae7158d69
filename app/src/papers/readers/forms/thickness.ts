// Thicknesses that a procedure or a welder is qualified for, in inches.

import { lengthText, parseLength } from '../../../trade/written-values.ts'
import { withUnit } from './lines.ts'

const UNIT = String.raw`\s*(?:mm|inch(?:es)?|in\.?|["”″])?`
const LENGTH = String.raw`([\d.,]{1,10}(?:[ -]\d{1,2}\/\d{1,2})?(?:\/\d{1,2})?${UNIT})`
const TO = String.raw`\s*(?:(?:min\.?\s*)?(?:to|thru|through|[-–—÷])|min\.?\s*[/,;])\s*`
/** 1-1/2 is one length and no range. */
const MIXED = String.raw`\d{1,2}-\d{1,2}\/\d{1,2}(?!\d|${UNIT}${TO}\d)`
const RANGE = new RegExp(String.raw`(?<![\d.,/])(?!${MIXED})${LENGTH}${TO}(?:${LENGTH}|(unlimited|no limit))`, 'i')

/** Least and greatest thickness of the first range in the text; the heading may name the unit. */
export function thicknessRange(text: string, heading = ''): [string, string] | null {
  // The other unit often stands in brackets: 1/8" (3.2 mm) to 1/2" (12.7 mm).
  const range = RANGE.exec(text.replace(/\([^()]{0,40}\)/g, ' ')) ?? RANGE.exec(text)
  if (!range) return null
  if (range[3]) return [lengthText(withUnit(range[1]!, heading)), 'Unlimited']
  const [least, most] = [withUnit(range[0], heading), withUnit(range[2]!, heading)]
  const makesSense = Number(lengthText(least)) <= Number(lengthText(most)) && !isDoubtful(least, most)
  return makesSense ? [lengthText(least), lengthText(most)] : null
}

/** The greatest thickness that the text allows: the end of a range, or the one length. */
export function greatestThickness(text: string): string {
  const single = isDoubtful(text, text) ? '' : lengthText(text)
  return thicknessRange(text)?.[1] ?? (RANGE.test(text) ? '' : single)
}

/** A bare 25 is millimetres on a form that does not say so: hardly any test qualifies for more than 8 in. */
function isDoubtful(text: string, most: string): boolean {
  const length = parseLength(most)
  return typeof length === 'number' && length > 8 && !/mm|in|["”″]/i.test(text)
}
