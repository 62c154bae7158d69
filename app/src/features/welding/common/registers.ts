// Finds the WPS and the welder that a weld names.
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { inches } from '../../../trade/lengths.ts'
import { pNosOfMetals } from '../../../trade/p-numbers.ts'
import { procsOf } from '../../../trade/processes.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import type { WelderRecord, WpsRecord } from './records.ts'
import { plainName } from './weld-identity.ts'

/** Where rows share a number, the first holds. A row without a number is still being typed. */
export function wpsByNumber(register: readonly WpsRecord[]): Map<string, WpsRecord> {
  return byName(register, row => nameKey(row.number))
}

/**
 * The WPS that a weld names. "WPS-1 Rev 2" and "wps 1" are WPS-1, where the register has no other that could be meant;
 * of several revisions it is the one named. "WPS-1 (root) / WPS-2 (fill)" are two that hold together.
 */
export function wpsNamed(register: readonly WpsRecord[]): (written: string | undefined) => WpsRecord | undefined {
  const rowsOf = wpsRowsNamed(register)
  return remember(written => {
    const rows = rowsOf(written)
    return rows.length > 1 ? together(rows) : rows[0]
  })
}

/** The same as the rows of the register; none unless all that the weld names are in it. */
export function wpsRowsNamed(register: readonly WpsRecord[]): (written: string | undefined) => WpsRecord[] {
  const byNumber = wpsByNumber(register)
  const alike = Map.groupBy(register, ({ number }) => plainName(withRevision(number).number))
  const single = (written: string): WpsRecord | undefined => {
    const known = byNumber.get(nameKey(written))
    if (known || !nameKey(written)) return known
    const { number, revision } = withRevision(written)
    const rows = alike.get(plainName(number)) ?? []
    return rows.find(row => revision && revisionOf(row) === revision) ?? (rows.length === 1 ? rows[0] : undefined)
  }
  return (written = '') => {
    const known = single(written)
    if (known) return [known]
    for (const between of BETWEEN_WPS) {
      const rows = nameKey(written.replace(/\([^()]*\)/g, ' '))
        .split(between)
        .map(single)
      if (rows.length > 1 && rows.every(row => row !== undefined)) return rows
    }
    return []
  }
}

/** A slash may belong to the number itself. */
const BETWEEN_WPS = [/[,;&+\n]|\s\/\s|\sAND\s/, /[,;&+\n/]/]

/**
 * Several procedures for one weld, such as one for its root and one for its fill. Each covers the base metal, but the
 * walls over that of the thinner test are allowed (ASME IX, QW-200.4).
 */
function together(rows: readonly WpsRecord[]): WpsRecord {
  const [first] = rows
  const greatest = (key: 'thkMin' | 'thkMax') => {
    const limits = rows.map(row => row[key] ?? '')
    if (key === 'thkMax' && limits.includes('')) return ''
    return limits.reduce((most, limit) => ((inches(limit) ?? 0) > (inches(most) ?? 0) ? limit : most))
  }
  const processes = rows.map(procsOf)
  const pNos = rows.flatMap(row => (pNosOfMetals(row.pNos).length > 0 ? [pNosOfMetals(row.pNos)] : []))
  return {
    ...first!,
    id: rows.map(({ id }) => id).join(),
    number: rows.map(({ number }) => number).join(' / '),
    revision: '',
    process: processes.every(codes => codes.length > 0) ? [...new Set(processes.flat())].join('/') : '',
    pNos: pNos[0]?.filter(pNo => pNos.every(list => list.includes(pNo))).join(', ') ?? '',
    thkMin: greatest('thkMin'),
    thkMax: greatest('thkMax'),
    diaQual: rows.find(({ diaQual }) => diaQual)?.diaQual ?? '',
    fNo: rows.flatMap(({ fNo }) => fNo || []).join(', '),
  }
}

/** "WPS-1 Rev. 02", "WPS-1 (Revision B)", "WPS-1 R2" */
const REVISION =
  /^(.+?)(?:[\s,;:/_(-]*\bREV(?:ISION)?|[\s,;:/_(-]+R(?=[\s.]?\d))\.?\s*(?:NO\b\.?)?[\s:#-]*(\d{1,3}|[A-Z]\d?)\)?$/

/** The number of a WPS apart from its revision, which is empty when none is named. */
export function withRevision(written: string | undefined): { number: string; revision: string } {
  const [, number = nameKey(written), revision = ''] = REVISION.exec(nameKey(written)) ?? []
  return { number, revision: plainRevision(revision) }
}

/** Some registers have it in a column, others behind the number. */
export const revisionOf = ({ number, revision }: Pick<WpsRecord, 'number' | 'revision'>): string =>
  plainRevision(nameKey(revision)) || withRevision(number).revision

const plainRevision = (revision: string): string => revision.replace(/^(?:REV(?:ISION)?\b)?[\s.]*0*(?=\w)/, '')

export function welderByStamp(register: readonly WelderRecord[]): Map<string, WelderRecord> {
  return byName(register, row => stampKey(row.stamp))
}

function byName<Row>(register: readonly Row[], keyOf: (row: Row) => string): Map<string, Row> {
  const rows = new Map<string, Row>()
  for (const row of register) {
    const key = keyOf(row)
    if (key && !rows.has(key)) rows.set(key, row)
  }
  return rows
}
