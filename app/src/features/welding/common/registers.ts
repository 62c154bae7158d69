// Finds the WPS and the welder that a weld names.
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import type { WelderRecord, WpsRecord } from './records.ts'
import { plainName } from './weld-identity.ts'

/** Where rows share a number, the first holds. A row without a number is still being typed. */
export function wpsByNumber(register: readonly WpsRecord[]): Map<string, WpsRecord> {
  return byName(register, row => nameKey(row.number))
}

/**
 * The WPS that a weld names. "WPS-1 Rev 2" and "wps 1" are WPS-1, where the register has no other that could be meant;
 * of several revisions it is the one named.
 */
export function wpsNamed(register: readonly WpsRecord[]): (written: string | undefined) => WpsRecord | undefined {
  const byNumber = wpsByNumber(register)
  const alike = Map.groupBy(register, ({ number }) => plainName(withRevision(number).number))
  return remember(written => {
    const known = byNumber.get(nameKey(written))
    if (known || !nameKey(written)) return known
    const { number, revision } = withRevision(written)
    const rows = alike.get(plainName(number)) ?? []
    return rows.find(row => revision && revisionOf(row) === revision) ?? (rows.length === 1 ? rows[0] : undefined)
  })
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
