// How long before an inspection or a test the client wants to know of it.
import type { SpecNotice, SpecRequirement } from '../records.ts'
import type { Passage } from '../requirements.ts'
import { catsOf } from '../text/categories.ts'
import { HOLD_POINT, WITNESS_POINT } from '../text/points.ts'
import { isOfOtherWork, PRESSURE_TEST, standsUnderPressureTest } from '../text/pressure-tests.ts'
import { plainNumbers } from './numbers.ts'

const UNIT = '((?:clear )?(?:working |business |calendar )?days?|hours?|hrs?\\b|h\\b|weeks?)'
const IN_ADVANCE = '(?:in advance|before|prior to|ahead|beforehand|earlier|of anticipation)'
/** "48 hours' advance notice"; only in sentences on a notice: "a minimum of 5 days", "24 hours before the test". */
const NOTICE = new RegExp(
  `\\b(\\d{1,3})[\\s-]*${UNIT}(?:['’]s?)?\\s*(?:advance |prior |written |advanced )*(?:notice|notification|for (?:\\w+ ){0,2}(?:hold|witness|those))`,
  'gi',
)
const TOLD_BEFORE = [
  new RegExp(`\\b(?:notice|notification|advance)\\b(?: of(?: at least)?|[^.:]{0,20}:)\\s*(\\d{1,3})\\s*${UNIT}`, 'gi'),
  // "Notice for hold points is 3 working days, for witness points 2 working days."
  new RegExp(
    `\\b(?:hold|witness|[HW]) points?(?: is| are|:)? (\\d{1,3})\\s*${UNIT}(?!\\s${IN_ADVANCE}|,? (?:and )?\\w+ \\w+ points?)`,
    'gi',
  ),
  new RegExp(`minimum of\\s+(\\d{1,3})\\s*${UNIT}`, 'gi'),
  // "before 3 days", as many write in Asia
  new RegExp(`\\bbefore (\\d{1,3})\\s*${UNIT}`, 'gi'),
  // "to hold points at least 5 days and to witness points at least 3 days in advance"
  new RegExp(
    `\\b(\\d{1,3})\\s*${UNIT}(?:['’]s?)?\\s*(?:${IN_ADVANCE}|(?:and\\b|,)(?=[^.;]{0,120}?\\d\\s*(?:\\w+ )?(?:days?|hours?)\\s${IN_ADVANCE}))`,
    'gi',
  ),
]

/** How offices say that somebody wants to know beforehand. */
export const IS_ON_NOTICE = new RegExp(
  [
    /notice|notif(?!ied body)|\bahead\b|\bin advance\b|\bof anticipation\b/,
    /\b(?:inform|advis|intimat|announc|communicat|conven|summon|alert|warn|invit|contact)(?:e|ed|es|s|ation)?\b/,
    /\b(?:be|is|are) (?:told|called|asked)\b|\btell\b|\blet .{0,40}\bknow\b|\bcall (?:the|our|us|him|\d)\b/,
    /\b(?:arrange|coordinate|schedule) with\b|\bapply for (?:witness|inspection)/,
    /\bRFI\b|\brequests? (?:for|of) (?:inspection|witness)|\binspection requests?|\bapplications? (?:of|for) inspection/,
  ]
    .map(words => words.source)
    .join('|'),
  'i',
)

interface Written {
  value: string
  unit: string
  /** What the sentence says with it; a sentence can set one for the shop and another for tests. */
  words: string
}

const oneOfBoth = (words: string): 'H' | 'W' | undefined =>
  OF_HOLD.test(words) === OF_WITNESS.test(words) ? undefined : OF_HOLD.test(words) ? 'H' : 'W'

const OF_HOLD = /hold|\bH[- ]points?\b/i
const OF_WITNESS = /witness|\bW[- ]points?\b/i

export function noticesIn(text: string): Written[] {
  const plain = plainNumbers(text)
  const found = (IS_ON_NOTICE.test(text) ? [NOTICE, ...TOLD_BEFORE] : [NOTICE])
    .map(form => Array.from(plain.matchAll(form)))
    .find(matches => matches.length > 0)
  if (!found) return []
  const starts = found.map(({ index }) => index)
  // "of hold points 5 days, of witness points 3 days in advance"
  const isAfterName = found.length > 1 && oneOfBoth(plain.slice(0, starts[0])) !== undefined
  return found.map(({ 1: value = '', 2: unit = '' }, at) => {
    const own = isAfterName ? plain.slice(starts[at - 1] ?? 0, starts[at]) : plain.slice(starts[at], starts[at + 1])
    return { value, unit, words: found.length > 1 && !/\bfor those\b/.test(own) ? own : text }
  })
}

export function noticesOf({ req }: Passage): SpecNotice[] {
  const { text, clause, page } = req
  return noticesIn(text).map(({ value, unit, words }, _, all) => {
    const inWeeks = /^week/i.test(unit)
    const point = all.length > 1 && oneOfBoth(words)
    return {
      ...(point && { point }),
      value: Number(value) * (inWeeks ? 7 : 1),
      unit: inWeeks
        ? 'days'
        : unit
            .toLowerCase()
            .replace(/^clear /, '')
            .replace(/^h(?:rs?)?$/, 'hours')
            .replace(/([yr])$/, '$1s'),
      for: purposeOf(IS_ON_NOTICE.test(text) ? inContext(words, req) : words),
      clause,
      page,
      text,
    }
  })
}

const OF_COUPONS = /\btest(?:s|ing)? (?:pieces?|coupons?|plates?)\b/i

/** "Company shall be notified 24 hours before the test": which one, the paragraph says or the title above it. */
function inContext(words: string, req: SpecRequirement): string {
  const { text, para, title = '', section } = req
  if (PRESSURE_TEST.test(words) || OF_COUPONS.test(text) || isOfOtherWork(text)) return words
  // "The Owner shall have 24 hours notice of each test and will witness it."
  const isOfTest = /\btest(?:s|ing)?\b/i.test(words) && !/\bpoints?\b/i.test(words)
  const isUnderTest = standsUnderPressureTest(req)
  // "24 hours notice of shop tests and 48 hours notice of field tests"
  if (words !== text) return isOfTest && isUnderTest ? 'pressure test' : words
  // Of piping a test is that under pressure, where no heading names another.
  const isUnnamed = isOfTest && [title, section].flatMap(catsOf).length === 0
  const context = isUnderTest || isUnnamed ? 'pressure test' : para
  const isOfPoint = /hold/i.test(text) || HOLD_POINT.test(text) || WITNESS_POINT.test(text)
  const namesPoint = !isOfTest && /\bpoints?\b/i.test(text)
  return isOfPoint && (namesPoint || !PRESSURE_TEST.test(context)) ? text : context
}

const purposeOf = (text: string): SpecNotice['for'] =>
  PRESSURE_TEST.test(text)
    ? 'Pressure tests'
    : /hold/i.test(text) || HOLD_POINT.test(text) || WITNESS_POINT.test(text)
      ? 'Hold and witness points'
      : 'Notification'

/** "1 working day", "48 hours" */
export const timeOf = ({ value, unit }: SpecNotice): string => `${value} ${value === 1 ? unit.replace(/s$/, '') : unit}`
