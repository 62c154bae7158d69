// Welders and WPSs in the registers whose papers were deleted, rejected or corrected after they had been filed.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { diaRange } from '../../../trade/diameter-range.ts'
import { wallOf } from '../../../trade/typed-values.ts'
import { fNosIn } from '../../welding/common/qualified-ranges.ts'
import type { QualificationRow, WelderRecord, WpsRecord } from '../../welding/common/records.ts'
import { qualificationRows } from './filing.ts'
import type { ProcedureRecords, WpqRecord } from './records.ts'
import { basisOf } from './wps-checks.ts'

export function welderFlags(welders: readonly WelderRecord[], wpqs: readonly WpqRecord[]): QcFlag[] {
  return welders.flatMap(({ stamp, quals }) => {
    // Rows filed from one test share its `builderId`, so a test gives one flag however many rows
    // it has. Rows without an id have no test to compare with and are passed over.
    const filed = Map.groupBy(quals, ({ builderId }) => builderId)
    return [...filed].flatMap(([id, rows]): QcFlag[] => {
      const fault = id && faultOf(rows, wpqs)
      if (!fault) return []
      const processes = [...new Set(rows.map(({ process }) => process))].join(' and ')
      const message = `Welder ${stamp}: test ${rows[0]?.wpqNo}, which qualifies him for ${processes}, ${fault}`
      return [{ severity: 'high', category: 'Welder', message, stamp, view: 'welders' }]
    })
  })
}

function faultOf(rows: QualificationRow[], wpqs: readonly WpqRecord[]): string | undefined {
  const test = wpqs.find(({ id }) => id === rows[0]?.builderId)
  if (!test) return 'was deleted'
  // An empty result counts too, so a test whose verdict was taken back is reported as well.
  if (test.result !== 'Accepted') return 'is no longer accepted'
  // The ranges are worked out anew from the test as it stands now, so a correction made after
  // filing shows.
  const tested = qualificationRows(test)
  // Somebody may have written a later test over it in the register.
  const isTested = (row: QualificationRow) => row.wpqNo !== test.number || tested.some(other => covers(other, row))
  return rows.every(isTested) ? undefined : 'qualifies less than his record says — update it from the test'
}

/** What somebody has narrowed in the register by hand is his own business. */
function covers(tested: QualificationRow, row: QualificationRow): boolean {
  // One row of the test must cover the register row in everything at once. A missing lower limit
  // counts as 0 and a missing upper one as unlimited: a tested maximum of 0.75 covers a register
  // row with 0.5, but not one without a maximum.
  const [diameters, others] = [diaRange(tested.diaQual), diaRange(row.diaQual)]
  const positions = wordsOf(tested.positions)
  return (
    tested.process === row.process &&
    (wallOf(tested.minThk) ?? 0) <= (wallOf(row.minThk) ?? 0) &&
    (wallOf(tested.maxThk) ?? Infinity) >= (wallOf(row.maxThk) ?? Infinity) &&
    (diameters?.min ?? 0) <= (others?.min ?? 0) &&
    (diameters?.max ?? Infinity) >= (others?.max ?? Infinity) &&
    (positions.includes('all') || wordsOf(row.positions).every(position => positions.includes(position))) &&
    fNosIn(row.fNo).every(fNo => fNosIn(tested.fNo).includes(fNo)) &&
    (tested.qualDate ?? '') >= (row.qualDate ?? '')
  )
}

/**
 * "1G, 2G" becomes 1g and 2g. Without positions the list is empty, and `every` in `covers` then
 * holds.
 */
const wordsOf = (positions = ''): string[] => positions.toLowerCase().match(/\w+/g) ?? []

export function wpsFlags(
  wps: readonly WpsRecord[],
  { wpsdocs, pqrs }: Pick<ProcedureRecords, 'wpsdocs' | 'pqrs'>,
): QcFlag[] {
  return wps.flatMap(({ number, builderId }) => {
    const written = wpsdocs.find(({ id }) => id === builderId)
    // Only a WPS that rests on PQRs goes on; for it `basisOf` gives an empty basis.
    if (!written || basisOf(written)) return []
    // Each PQR must be accepted for itself, so two that are not give two flags.
    return (written.pqrIds ?? []).flatMap((pqrId): QcFlag[] => {
      const pqr = pqrs.find(({ id }) => id === pqrId)
      // A deleted PQR is undefined and does not pass here either; the fault below tells it from
      // one that was rejected or has no verdict yet.
      if (pqr?.result === 'Accepted') return []
      const fault = !pqr
        ? 'a PQR that it rests on was deleted'
        : `${pqr.number} does not qualify it: ${pqr.result ? 'the test was rejected' : 'the test is not accepted'}`
      return [{ severity: 'high', category: 'WPS', message: `WPS ${number}: ${fault}`, view: 'wps' }]
    })
  })
}
