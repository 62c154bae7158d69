// What the specification and the codes say of an activity in particular: its criteria, its extent and its notice.
import type { InForce } from '../../specs/common/codes/in-force.ts'
import { extentInWords } from '../../specs/common/extent-words.ts'
import type { KeyValues, NdeExtent, SpecNotice } from '../../specs/common/records.ts'
import { differenceInWords } from '../../specs/common/single-value-fields.ts'
import { timeOf } from '../../specs/common/values/notices.ts'
import { plainNumbers } from '../../specs/common/values/numbers.ts'
import type { ItpRow, Point } from './records.ts'
import { TEMPLATE } from './template.ts'

interface Draft {
  row: ItpRow
  /** All requirements about the activity, together and one by one. */
  text: string
  texts: readonly string[]
  clauses: readonly string[]
  required: readonly InForce[]
  values: KeyValues | undefined
  /** What parts on the work of other trades say. */
  elsewhere: ReadonlySet<string>
}

/** By the key of the activity. */
export const DETAILS: Readonly<Record<string, (draft: Draft) => Partial<ItpRow>>> = {
  wpq({ row, required }) {
    const entry = first(required, 'continuity')
    if (!entry) return {}
    const { value, source } = entry.inForce
    return { criteria: `${row.criteria}; requalify after ${value} months without the process (${source})` }
  },
  ndeq({ values }) {
    const technician = values?.certs.find(({ role }) => role === 'NDE Technician')
    if (!technician) return {}
    return { criteria: `${technician.cert} minimum (spec §${technician.clause}); written procedures to ASME V` }
  },
  insp({ values }) {
    const others = (values?.certs ?? []).filter(({ role }) => role !== 'NDE Technician')
    if (!others.length) return {}
    return { criteria: others.map(({ role, cert, clause }) => `${role}: ${cert} (§${clause})`).join('; ') }
  },
  pmi: ({ texts }) => ({ extent: extentIn(texts) }),
  rt({ required, values }) {
    const ofClasses = required
      .filter(({ topic }) => topic === 'nde-extent')
      .map(({ item, inForce: { value } }) => `${item.replace(/^Line class /, '')}: ${value}%`)
    // The specification may go by service, size or location.
    const others = (values?.nde ?? []).filter(({ lineClass, method }) => !lineClass && /RT|UT/.test(method))
    return { extent: unique([...ofClasses, ...others.map(extentInWords)]).join('; ') || 'Per the governing code' }
  },
  mtpt({ texts, values }) {
    const extents = (values?.nde ?? []).filter(({ method }) => /MT|PT/.test(method) && !/RT|UT/.test(method))
    const written = Array.from(
      Map.groupBy(extents, ({ pct, method, joints, lineClass, service, words }) =>
        [pct, method, joints, lineClass ? 'line class' : service || (!joints && words)].join('|'),
      ).values(),
      surfaceExtent,
    )
    return { extent: unique(written).join('; ') || extentIn(texts) }
  },
  hard({ texts, clauses, row }) {
    const limits = unique(
      texts.flatMap(text => Array.from(text.matchAll(HARDNESS_LIMIT), ([, number, scale]) => `${number} ${scale}`)),
    )
    // Sour service has another than steel after its heat treatment.
    const whichever = limits.length > 1 ? `, as the specification says for each (§${clauses.join(', ')})` : ''
    const criteria = limits.length > 0 ? `Hardness not to exceed ${limits.join(' or ')}${whichever}` : row.criteria
    return { extent: extentIn(texts), criteria }
  },
  hydro(draft) {
    const { required, values } = draft
    const pressure = first(required, 'hydro-factor')
    const hold = first(required, 'hydro-hold')
    // Each may hold for its own lines.
    const [pressures, times] = (['hydro', 'hold'] as const).map(at => {
      const said = values && differenceInWords(values, at)
      return said ? ` — its clauses differ: ${said}` : ''
    })
    const criteria = [
      pressure && `Test pressure ≥ ${pressure.inForce.value} ${pressure.unit} (${pressure.inForce.source})${pressures}`,
      hold && `hold ≥ ${hold.inForce.value} minutes (${hold.inForce.source})${times}`,
      'no leaks at any joint',
    ]
    return { criteria: criteria.filter(Boolean).join('; '), notice: noticeFor(draft, 'Pressure tests') }
  },
  surf({ text, row }) {
    const grade = /SSPC[-\s]SP\s?\d+/i.exec(text)?.[0]
    return { criteria: grade ? `Surface preparation to ${grade}` : row.criteria }
  },
  turn({ row, values }) {
    const { turnoverDays: days, retentionYears: years } = values ?? {}
    const criteria = [
      `Complete per spec${row.specRef && ` §${row.specRef}`}`,
      days && `submitted within ${days} days of mechanical completion`,
      years && `records kept ${years} years`,
    ]
    return { criteria: criteria.filter(Boolean).join('; ') }
  },
  ncr({ texts, row }) {
    // "Closed within 30 days" tells no more than that.
    const reported = texts.filter(text => !/\bclos/i.test(text)).join(' ')
    const time = /within\s+(\d+\s+(?:(?:working|business|calendar)\s+)?(?:hours|days))/i.exec(reported)?.[1]
    return time ? { criteria: `${row.criteria}; reported to the client within ${time}` } : {}
  },
}

/** What the requirements on the activity say themselves comes first. */
export const noticeFor = (
  { values, texts, clauses, elsewhere }: Pick<Draft, 'values' | 'texts' | 'clauses' | 'elsewhere'>,
  purpose: SpecNotice['for'],
  point: Point = '',
): string => {
  const notices = values?.notices ?? []
  // "The inspector shall witness blasting. Notification shall be sent 24 hours in advance."
  const isBeside = (notice: SpecNotice) =>
    notice.clause.includes('.') &&
    clauses.includes(notice.clause) &&
    !TEMPLATE.some(({ cues }) => cues.test(notice.text))
  const own = notices.filter(({ text }) => texts.includes(text))
  // "24 hours for witness points and 48 hours for hold points"
  const isFor = (notice: SpecNotice) => notice.for === purpose && (!point || !notice.point || notice.point === point)
  const notice =
    own.find(isFor) ??
    own[0] ??
    notices.find(notice => isFor(notice) && isBeside(notice)) ??
    notices.find(notice => isFor(notice) && !elsewhere.has(notice.text))
  return notice ? `${timeOf(notice)}${notice.clause && ` (§${notice.clause})`}` : ''
}

export const unique = (texts: readonly string[]): string[] => Array.from(new Set(texts.filter(Boolean)))

const first = (required: readonly InForce[], topic: string): InForce | undefined =>
  required.find(entry => entry.topic === topic)

/** "10% of the welds of each batch"; no part of "1.25% chromium", and none of a table of other examinations. */
const extentIn = (texts: readonly string[]): string =>
  texts
    .filter(text => !/\b(?:RT|UT)\b/.test(text))
    .map(text => /(?<![\w.,])\d{1,3}\s*%(?:[^.;·]|\.(?=\d))*/.exec(plainNumbers(text))?.[0].trim())
    .find(Boolean) ?? ''

/** The same for several line classes: "10% MT of socket, fillet welds in line class B2, C3". */
function surfaceExtent(same: readonly NdeExtent[]): string {
  const { pct, method, joints, lineClass, service } = same[0]!
  if (!joints && !lineClass) return extentInWords(same[0]!)
  const scope = lineClass
    ? `in line class ${unique(same.map(extent => extent.lineClass)).join(', ')}`
    : service && `(${service})`
  return [`${pct}% ${method}`, joints && `of ${joints} welds`, scope].filter(Boolean).join(' ')
}

const HARDNESS_LIMIT =
  /(?:not exceed|maximum of|max(?:imum|\.)?(?: hardness)?:?|limited to (?:[a-z]+ ){0,4}|\b(?=\d{2,3}\s*(?:HB|HV|HRC)W?\d*\s*max))\s*(\d{2,3})\s*(BHN|HB|HV|HRC)/gi
