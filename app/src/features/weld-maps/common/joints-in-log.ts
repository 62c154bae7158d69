// Which welds of a log the joints of a weld map are.
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { weldFinder } from '../../intake/common/weld-finder.ts'
import { inSamePlace, onSheetOf } from '../../intake/common/welds-in-place.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { HandOffRow, NumberKind } from './hand-off.ts'

interface JointsInLog {
  /** Those that the log has already. */
  known: Map<HandOffRow, WeldRecord>
  /** Those whose number the log has given to another joint. */
  barred: HandOffRow[]
}

/**
 * By their place where the log does not have the drawing's number: it may have counted them in its own way, and the
 * builder counts anew when a joint is added. Else by their number, or by the one on the drawing.
 */
export function jointsInLog(
  rows: readonly HandOffRow[],
  logged: readonly WeldRecord[],
  numberBy: NumberKind,
): JointsInLog {
  const known = inTheirPlaces(rows, logged)
  const placed = new Set(known.values())
  const barred: HandOffRow[] = []
  // A drawing calls 4 what the log may call W-04. The builder's running numbers are none of a drawing's.
  for (const [row, weld] of byNumber(rows, logged, ({ weldNo }) => weldNo, numberBy !== 'epcId')) {
    if (known.has(row)) continue
    if (placed.has(weld)) barred.push(row)
    else known.set(row, weld)
  }
  const taken = new Set(known.values())
  const left = rows.filter(row => row.printedNo && !known.has(row) && !barred.includes(row))
  const others = logged.filter(weld => !weld.wmProject && !taken.has(weld))
  for (const [row, weld] of byNumber(left, others, ({ printedNo }) => printedNo)) known.set(row, weld)
  return { known, barred }
}

function byNumber(
  rows: readonly HandOffRow[],
  logged: readonly WeldRecord[],
  numberOf: (row: HandOffRow) => string,
  isExact = false,
): [HandOffRow, WeldRecord][] {
  const texts = rows.map(row => ({ drawing: row.drawing, sheet: row.sheet, weldNo: numberOf(row) }))
  const find = atOnce(weldFinder(logged, texts, isExact))
  return rows.flatMap((row, at) => {
    const weld = find(texts[at]!)
    return weld ? [[row, weld]] : []
  })
}

function inTheirPlaces(rows: readonly HandOffRow[], logged: readonly WeldRecord[]): Map<HandOffRow, WeldRecord> {
  const placed = logged.filter(({ isoPlace }) => isoPlace)
  const sheets = Map.groupBy(rows, ({ drawing, sheet }) => `${drawing} ${sheet}`)
  const found = [...sheets.values()].flatMap(joints => {
    const onSheet = onSheetOf(joints[0]!, placed)
    const same = inSamePlace(joints, onSheet)
    // Else all of the sheet was drawn anew.
    return 2 * same.size >= Math.min(joints.length, onSheet.length) ? [...same] : []
  })
  return new Map(found)
}
