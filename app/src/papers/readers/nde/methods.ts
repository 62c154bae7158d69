// Tells by which method an examination was made, from the words that its report uses.

import { withoutAccents } from '../../../base/kernel/common/text.ts'
import type { EXAM_METHODS } from '../../../trade/nde-methods.ts'
import { lines } from '../labelled-values.ts'
import { withBoxes } from './choices.ts'

export type NdeMethod = (typeof EXAM_METHODS)[number]

/** In the order in which they are tried: a phased array report speaks of ultrasonics too. */
const METHODS: [NdeMethod, RegExp][] = [
  ['PAUT', /\bpaut\b|phased[\s-]*array/i],
  // CR is computed radiography; with nickel or molybdenum on the line it is chromium.
  [
    'RT',
    /\brt\b|radiograph|\bx-?ray (?:report|inspect|exam|film)|\bfilm (?:interpret|read)|\bcr\b(?!.{0,40}\b(?:ni|mo)\b)/i,
  ],
  // AUT is automated, on pipelines.
  ['UT', /\ba?utt?\b|ultrason|\btofd\b/i],
  ['MT', /\bmp?t\b|\bmpi\b|mag(?:netic)?\.?[\s-]*(?:particle|part\b|test|crack)|magnaflux|\bpart\p{L}*\.? magn/iu],
  ['PT', /\b[ld]?pt\b|\b[ld]p[ei]\b|penetrant|\bdye check|\b[ld]p\.? (?:test|exam)/i],
  [
    'VT',
    /\bvt\b|visual\s*(?:weld(?:ing)?\s*)?(?:examination|inspection|report|test|check|acceptance|record)|\bbor[eo]scop/i,
  ],
  ['PMI', /\bpmi\b|positive\s*material|alloy verification/i],
  ['PWHT', /\bpwht\b|post[\s-]*weld\s*heat|heat\s*treatment|stress\s*relie[fv]/i],
  ['HT', /\bhardness\b|\bbrinell\b|\bbhn\b|\d ?hbw?\b/i],
]

const HEADING_LINES = 25

export const methodInTitle = (text: unknown): NdeMethod | '' =>
  methodIn(titleOf(lines(text).slice(0, HEADING_LINES).map(withoutUnticked)))

/** "MAGNETIC PARTICLE REPORT" is about one method, "VISUAL & LIQUID PENETRANT RECORD" about two. */
export function onlyMethodInTitle(text: unknown): NdeMethod | '' {
  const title = titleOf(lines(text).slice(0, HEADING_LINES).map(withoutUnticked))
  const named = METHODS.filter(([, words]) => words.test(title))
  return named.length === 1 && !/\bvisual|\bnd[et]\b/i.test(title) ? named[0]![0] : ''
}

/** The method that the title names, else the heading, else the first that stands anywhere; empty when none does. */
export function detectMethod(text: unknown): NdeMethod | '' {
  const heading = lines(text).slice(0, HEADING_LINES).map(withoutUnticked)
  const named = heading.slice(0, TITLE_LINES).find(line => NAMED.test(line)) ?? ''
  const found = [titleOf(heading), tickedIn(text), named, heading.join('\n')].map(methodIn).find(Boolean)
  if (found) return found
  if (heading.some(line => WELD_INSPECTION.test(line))) return 'VT'
  return methodIn(String(text ?? '')) || (SOURCE.test(String(text ?? '')) ? 'RT' : '')
}

const TITLE_LINES = 5

/** "VISUAL INSPECTION - PIPING WELDS" */
const NAMED =
  /radiograph|hardness (?:survey|test)|ultrason|magnetic particle|penetrant|positive material|visual (?:weld )?(?:inspection|examination)/i

/** Of radiation: "Ir 192, 28 Ci" */
const SOURCE = /\b(?:ir|se|co|yb)[ -]?(?:192|75|60|169)\b/i

/** "☐ MAGNETIC PARTICLE   ☒ LIQUID PENETRANT" */
const tickedIn = (text: unknown): string =>
  lines(text)
    .slice(0, HEADING_LINES)
    .map(withBoxes)
    .flatMap(line => line.match(isBoxFirst(line) ? /(?<=☒ *)[^☐☒]{2,40}?(?=\s{2}|[☐☒]|$)/g : /[^☐☒\s:]+(?= *☒)/g) ?? [])
    .join('\n')

/** "☐ VT  ☒ PT  ☐ MT" is about PT. */
function withoutUnticked(line: string): string {
  const boxed = /[☐☒☑■□]|\[ ?x? ?\]/i.test(line) ? withBoxes(line) : ''
  if (!boxed.includes('☒') || !boxed.includes('☐')) return line
  return boxed.replace(isBoxFirst(boxed) ? /☐ *[^☐☒\s]+/g : /[^☐☒\s]+ *☐/g, ' ')
}

/** "☒ MPI ☐ DPI", but "MPI ☒ DPI ☐" */
const isBoxFirst = (line: string): boolean =>
  line.search(/[☐☒]/) <
  line.search(/\b(?:[RUMPV]T|PAUT|MPI|[LD]PI|visual|penetrant|magnetic|radio|ultra|liquid|(?:before|after) PWHT)/i)

/** A report of this name that tells no method is one by eye. */
const WELD_INSPECTION = /\bweld(?:ing|ment)?s? inspection (?:report|record|checklist|sheet)\b/i

/** "HARDNESS TEST REPORT" decides before a remark on hardness tests to follow. */
const titleOf = (heading: string[]) =>
  heading
    .flatMap(line => line.split(/\s{2,}/))
    .find(
      cell =>
        // "Rej = rejected, see RT report"
        !/=|\bsee\b/i.test(cell) &&
        /\b(?:report|record|certificate|chart(?! ?\S*\d))\b(?! ?(?:no|n[uo]mber|#|ref|\d))/i.test(cell) &&
        methodIn(cell),
    ) ?? ''

function methodIn(written: string): NdeMethod | '' {
  // Hungarian "után" is no UT.
  const text = withoutPoints(withoutAccents(written)).replace(WHEN_TESTED, ' ')
  const found = METHODS.filter(([, words]) => words.test(text))
  // Hardness follows heat treatment, and each report may speak of the other: the first is its own.
  const isFirst = found[0]?.[0] === 'PWHT' && found[1] && found[1][1].exec(text)!.index < found[0][1].exec(text)!.index
  return found[isFirst ? 1 : 0]?.[0] ?? ''
}

/** "P.W.H.T" */
export const withoutPoints = (text: string): string => text.replace(/(?<=(?<![a-z])[a-z])\.(?=[a-z](?![a-z]))/gi, '')

/** "Hardness test report after PWHT", "UT by others" */
const WHEN_TESTED =
  /\b(?:x-?ray|radiograph\w*) fluores\w*|\b\w+ (?:by others|to follow)\b|\b(?:after|before|following|prior to|post|pre)[\s:-]*(?:pwht|post[\s-]*weld\s*heat\s*treatment)\b|\bpwht\b(?=\s*:?\s*(?:after|before|yes|no|done|hardness))/gi

/** "Result" of "Radiography result". */
export const withoutMethod = (text: string): string =>
  METHODS.reduce((rest, [, words]) => rest.replace(new RegExp(`(?:${words.source})\\w*`, 'gi'), ''), text)
    .replace(/\(\s*\)|\s+/g, ' ')
    .replace(/ {2,}/g, ' ')
    .trim()
