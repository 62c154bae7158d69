// Ranges that a form states in a sentence: "Qualified for: 2.375 thru 12.750 inch diameter, .188 thru .750 wall".
import { cols } from './lines.ts'

const OPENING =
  /\bqualif(?:ied|ies|ication)(?: (?:the|this|him|her|welder|ranges?|to weld)){0,3}(?: for| on|:| (?=all\b))/i
/** Alone above the ranges. */
const HEADING = /^qualified (?:for|ranges?):?$/i
/** A comma within a number parts nothing, nor does the "and" of "2 in. and over". */
const PARTS =
  /[,;] (?!\d+ ?(?:mm|in)\b\))|\. (?=\p{Lu})| (?:and|in) (?!(?:over|above|up|under|larger|greater|smaller)\b)/iu

const WALL = /\b(?:wall|thick\w*|thk|WT|t max)\b\.?/i
const DIAMETER = /\b(?:dia(?:m(?:eters?)?)?|O\.?D|pipe sizes?|NPS)\b\.?/i
const ALL_POSITIONS = /\ball positions\b/i
const RANGE = /\d.*\b(?:to|thru|through|over|above|up|under|larger|greater|max|min)\b|[≥≤–]|\bmax\b/i

const FIELDS: [label: string, subject: RegExp][] = [
  ['Thickness range qualified', WALL],
  ['Pipe diameter range qualified', DIAMETER],
]

/** The lines, with each such range behind a label of its own. */
export const withStatedRanges = (lines: string[]): string[] =>
  lines.flatMap((line, at) => {
    const opening = OPENING.exec(line)
    if (!opening && !HEADING.test(lines[at - 1] ?? '')) return line
    const text = opening ? line.slice(opening.index + opening[0].length) : line
    const stated = cols(text)
      .flatMap(cell => cell.split(PARTS))
      .flatMap(fieldOf)
    return stated.length > 0 ? [line, ...stated] : line
  })

function fieldOf(part: string): string[] {
  if (ALL_POSITIONS.test(part)) return ['Position qualified   All']
  const [label, subject] = FIELDS.find(([, subject]) => subject.test(part)) ?? []
  if (!label || !RANGE.test(part)) return []
  const range = part.replace(subject!, ' ').replace(/\b(?:pipe|outside|nominal|from|a|of)\b|[=:]/gi, ' ')
  return [`${label}   ${range.replace(/\s+/g, ' ').trim()}`]
}
