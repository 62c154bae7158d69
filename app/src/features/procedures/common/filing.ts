// What approved procedures and passed welder tests put into the registers that every weld is checked against.

import { inches } from '../../../trade/lengths.ts'
import { r3 } from '../../../trade/typed-values.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import type { QualificationRow, WpsRecord } from '../../welding/common/records.ts'
import { pairOfMetals } from './metal-checks.ts'
import { fNoOf, processNames } from './process-rows.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from './records.ts'
import { welderRanges } from './welder-ranges.ts'
import { basisOf } from './wps-checks.ts'

const distinct = (texts: string[], separator: string): string => [...new Set(texts.filter(Boolean))].join(separator)

export function registerRow(wps: WpsDocRecord, pqrs: PqrRecord[]): Omit<WpsRecord, 'id'> {
  const basis = basisOf(wps)
  return {
    number: wps.number,
    revision: wps.rev ?? '',
    process: distinct(processNames(wps.processes), '/'),
    // Under ASME two metals count as a pair: a WPS that joins P-No 1 to 8 covers no weld between two of P-No 8.
    pNos: distinct([...pairOfMetals(wps)], codeOf(wps).id === 'asme' ? ' to ' : ', '),
    thkMin: limit(inches(wps.thkMin)),
    thkMax: limit(inches(wps.thkMax)),
    diaQual: wps.diameter ?? '',
    fNo: distinct(wps.processes.map(fNoOf), ', '),
    positions: wps.positions ?? '',
    code: codeOf(wps).short,
    ...{
      '': { basis: 'PQR', pqr: pqrs.map(({ number }) => number).join(', ') },
      swps: { basis: 'SWPS', pqr: `SWPS ${wps.swps?.designation ?? ''}`.trim() },
      prequalified: { basis: 'Prequalified', pqr: 'Prequalified (D1.1)' },
    }[basis],
    builderId: wps.id,
  }
}

/** What the register would take for no limit, as long as it is not entered. */
export function missingLimit(test: WpqRecord): string | undefined {
  const ranges = welderRanges(test)
  if (ranges.length === 0) return 'process'
  if (ranges.some(({ thickness }) => !thickness)) return codeOf(test).id === 'asme' ? 'deposit thickness' : 'thickness'
  if (ranges.some(({ diameter }) => !diameter?.text)) return 'outside diameter'
  return test.date ? undefined : 'date of test'
}

/** The welder's rows with those of this test: the newest test first, an earlier filing brought up to date. */
export function withTest(quals: QualificationRow[], test: WpqRecord): QualificationRow[] {
  const filed = new Set(quals.filter(({ builderId }) => builderId === test.id))
  const take = (matches: (row: QualificationRow) => boolean) => {
    const row = [...filed].find(matches)
    if (row) filed.delete(row)
    return row
  }
  const rows = qualificationRows(test)
  const same = rows.map(row => take(other => other.process === row.process && other.fNo === row.fNo))
  const updated = new Map<QualificationRow, QualificationRow>()
  const added: QualificationRow[] = []
  for (const [at, row] of rows.entries()) {
    const before = same[at] ?? take(other => other.process === row.process)
    if (before) updated.set(before, { ...before, ...row })
    else added.push(row)
  }
  // What the test no longer shows is no qualification.
  return [...added, ...quals.filter(row => !filed.has(row)).map(row => updated.get(row) ?? row)]
}

export const qualificationRows = (test: WpqRecord): QualificationRow[] =>
  welderRanges(test).map(({ process, thickness, diameter, positions, f, fNo }) => ({
    process,
    wpqNo: test.number,
    minThk: limit(thickness?.min),
    maxThk: limit(thickness?.max),
    ofWall: codeOf(test).id === 'api1104' || (codeOf(test).id === 'd11' && test.coupon.form !== 'plate'),
    diaQual: exactly(diameter?.text ?? ''),
    positions: positions.text,
    fNo: f.list?.join(', ') || fNo,
    qualDate: test.date ?? '',
    wps: test.wps ?? '',
    builderId: test.id,
  }))

/** The weld log takes "over 24" as 24 and more, and forgives 0.005 in.: 24 in. pipe would count as tested on plate. */
const exactly = (diameters: string): string =>
  diameters
    .replace(/\bover ([\d.]+)" OD(?: only)?/i, (_, od) => `${r3(Number(od) + 0.01)}" OD and over`)
    .replace(/\bunder ([\d.]+)" OD/i, (_, od) => `up to ${r3(Number(od) - 0.01)}" OD`)

/** As the registers are read: a plain number of inches, or no limit. */
const limit = (inches: number | undefined): string =>
  inches === undefined || inches === Infinity ? '' : String(r3(inches))
