// How long before an inspection or a test the client wants to know of it.
import type { SpecNotice } from '../records.ts'
import type { Passage } from '../requirements.ts'
import { HOLD_POINT, WITNESS_POINT } from '../text/points.ts'
import { plainNumbers } from './numbers.ts'

const UNIT = '((?:working |business |calendar )?days?|hours?|weeks?)'
const IN_ADVANCE = '(?:in advance|before|prior to|ahead|beforehand)'
/** "48 hours' advance notice"; only in sentences on a notice: "a minimum of 5 days", "24 hours before the test". */
const NOTICE = new RegExp(
  `\\b(\\d{1,3})\\s*${UNIT}(?:['’]s?)?\\s*(?:advance |prior |written |advanced )*(?:notice|notification|for (?:\\w+ ){0,2}(?:hold|witness|those))`,
  'gi',
)
const TOLD_BEFORE = [
  new RegExp(`\\b(?:notice|notification)\\b(?: of|[^.:]{0,20}:)\\s*(\\d{1,3})\\s*${UNIT}`, 'gi'),
  new RegExp(`minimum of\\s+(\\d{1,3})\\s*${UNIT}`, 'gi'),
  // "to hold points at least 5 days and to witness points at least 3 days in advance"
  new RegExp(
    `\\b(\\d{1,3})\\s*${UNIT}(?:['’]s?)?\\s*(?:${IN_ADVANCE}|and\\b(?=[^.;]{0,80}?\\d\\s*(?:\\w+ )?(?:days|hours)\\s${IN_ADVANCE}))`,
    'gi',
  ),
]

/** A sentence can set one for the shop and another for tests. */
export function noticesOf({ req }: Passage): SpecNotice[] {
  const { text, para, clause, page, title = '', section } = req
  const plain = plainNumbers(text)
  const isOnNotice = /notice|notif|\b(?:inform|advis|invit|intimat)(?:e|ed)?\b/i.test(text)
  const found = (isOnNotice ? [NOTICE, ...TOLD_BEFORE] : [NOTICE])
    .map(form => Array.from(plain.matchAll(form)))
    .find(matches => matches.length > 0)
  return (found ?? []).map(({ 1: value, 2: unit = '', index }, at, all) => {
    const words = all.length > 1 ? plain.slice(index, all[at + 1]?.index) : text
    const purpose = purposeOf(
      // "Company shall be notified 24 hours before the test", under "Pressure testing"
      isOnNotice && /\b(?:the|each|every|any) tests?\b/i.test(text) && !POINT_OR_TEST.test(text)
        ? `${para} ${title} ${section}`
        : isOnNotice && !/hold|witness|test/i.test(text)
          ? para
          : /\bfor those\b/.test(words)
            ? text
            : words,
    )
    const inWeeks = /^week/i.test(unit)
    const [isHold, isWitness] = [/hold/i, /witness/i].map(name => name.test(words))
    return {
      ...(all.length > 1 && isHold !== isWitness && { point: isHold ? ('H' as const) : ('W' as const) }),
      value: Number(value) * (inWeeks ? 7 : 1),
      unit: inWeeks ? 'days' : unit.toLowerCase().replace(/([yr])$/, '$1s'),
      for: purpose,
      clause,
      page,
      text,
    }
  })
}

const POINT_OR_TEST = /hold|witness|[HW][ -]points?\b|(?:pressure|leak) test|hydro/i

const purposeOf = (text: string): SpecNotice['for'] =>
  /(?:pressure|leak) test|hydro/i.test(text)
    ? 'Pressure tests'
    : /hold/i.test(text) || HOLD_POINT.test(text) || WITNESS_POINT.test(text)
      ? 'Hold and witness points'
      : 'Notification'
