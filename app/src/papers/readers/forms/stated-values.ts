// What a form says of a welder in sentences, as the fields that other forms have for it.
import { PERSON } from '../labelled-values.ts'
import { cols } from './lines.ts'

/** The lines, with what such sentences say behind labels of their own. */
export const withStatedValues = (lines: string[]): string[] =>
  lines.flatMap((line, at) => [line, ...certified(line), ...rangesIn(line, lines[at - 1])])

const CERTIFIED = new RegExp(
  String.raw`\b(?:[Cc]ertif(?:y|ies)|CERTIFY) that (?:M(?:r|s|rs)\. )?(${PERSON.source})`,
  'u',
)
const DETAILS: [label: string, detail: RegExp][] = [
  ['Stamp', /\b(?:stamp|symbol|stencil|badge|ID)(?: (?:no\.?|number))?[ :#]{1,3}((?=\S*[\dA-Z])[\w-]+)/i],
  ['Date of test', /\b(?:on|dated) (\w+ \d{1,2}, \d{4}|\d{1,2}(?:st|nd|rd|th)? \w+ \d{4}|\d[\d/.-]{6,9})/i],
  ['WPS', /\b(?:WPS|procedure)(?: (?:no\.?|number))?[ :#]{1,3}((?=\S*\d)[\w/.-]*\w)/i],
]

/** "This is to certify that Ann Moss, symbol K7, was tested on March 3, 2024 in accordance with WPS HW-2." */
function certified(line: string): string[] {
  // "I certify that Bob Hall, ID CWI-88, witnessed the test"
  const name = /\b(?:witness|supervis|inspect)/i.test(line) ? undefined : CERTIFIED.exec(line)?.[1]
  if (!name) return []
  const details = DETAILS.flatMap(([label, detail]) => {
    const value = detail.exec(line)?.[1]
    return value ? [`${label}   ${value}`] : []
  })
  return [`Welder name   ${name}`, ...details]
}

const OPENING =
  /(?<!\b(?:not|never) |no longer )\bqualif(?:ied|ies|ication)(?: (?:the|this|him|her|welder|ranges?|to weld)){0,3}(?: for| on|:| (?=all\b))/i
/** Alone above the ranges. */
const HEADING = /^qualified (?:for|ranges?):?$/i
/** A comma within a number parts nothing, nor does the "and" of "2 in. and over". */
const PARTS =
  /[,;] |\. (?=\p{Lu})| and (?!(?:over|above|up|under|larger|greater|smaller)\b)|(?<!\d) in (?!(?:wall|thickness|diameter|dia)\b)/u

const ALL_POSITIONS = /\ball positions\b(?! (?:but|except|excluding|other than))/i
const RANGE = /\d.*\b(?:to|thru|through|over|above|up|under|larger|greater|max|min)\b|[≥≤–]|\b(?:max|all|up to)\b/i
const FIELDS: [label: string, subject: RegExp][] = [
  ['Thickness range qualified', /\b(?:wall|(?:deposit\w* )?thick\w*|thk|WT|t max)\b\.?/i],
  ['Pipe diameter range qualified', /\b(?:dia(?:m(?:eters?)?)?|O\.?D|pipe sizes?|NPS)\b\.?/i],
]

const BOTH_WELDS =
  /\b(?:groove|butt)(?: welds?)? ?(?:and|&|,|\/) ?fillet\b|\bfillet(?: welds?)? ?(?:and|&|,|\/) ?(?:groove|butt)\b/gi

/** What follows "fillet welds" is theirs, until groove welds are named: fillet welds have wider ranges. */
function ofGrooves(parts: string[]): string[] {
  const kindAt = (at: number) => parts.slice(0, at + 1).findLast(part => /fillet|groove|butt/i.test(part)) ?? ''
  return parts.filter((_, at) => !/fillet/i.test(kindAt(at)))
}

/** "Qualified for: 2.375 thru 12.750 inch diameter, .188 thru .750 wall thickness" */
function rangesIn(line: string, above = ''): string[] {
  const opening = OPENING.exec(line)
  if (!opening && !HEADING.test(above)) return []
  const text = opening ? line.slice(opening.index + opening[0].length) : line
  const parts = cols(text.replace(BOTH_WELDS, 'groove')).flatMap(cell => cell.split(PARTS))
  return ofGrooves(parts).flatMap(part => {
    if (ALL_POSITIONS.test(part)) return ['Position qualified   All']
    const [label, subject] = FIELDS.find(([, subject]) => subject.test(part)) ?? []
    if (!label || !RANGE.test(part)) return []
    const range = part.replace(subject!, ' ').replace(/\b(?:pipe|outside|nominal|from|a|of|in(?= *$))\b|[=:]/gi, ' ')
    return [`${label}   ${range.replace(/\s+/g, ' ').trim()}`]
  })
}
