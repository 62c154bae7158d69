// Welds that a drawing does not number are known by their place on the sheet: there an earlier copy, or a weld map, gave
// them their numbers.
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { mayBeOnSheet, numberOnDrawing, weldIdentity } from '../../welding/common/weld-identity.ts'
import type { IsoCard, IsoHeader, IsoRow } from './iso-welds.ts'

type KnownPlace = Pick<WeldRecord, 'drawing' | 'sheet' | 'weldNo' | 'isoPlace'>

/**
 * Welds that the drawing does not number have the number of the weld in their place, which an earlier copy or revision
 * of the sheet gave. A new one takes its place in the order of the sheet, or the next number free on that drawing.
 */
export function numberWelds(cards: readonly IsoCard[], log: readonly KnownPlace[] = []): void {
  const known = log.filter(({ isoPlace }) => isoPlace)
  takeNumbersOfMap(cards, log, known)
  const numbered = cards.flatMap(({ header, rows }) => rows.map(({ weldNo }) => ({ ...header, weldNo })))
  const taken = new Set([...known, ...numbered].map(numberOnDrawing))
  const byRevision = cards.toSorted((one, other) => {
    const [a, b] = [one.header.revision, other.header.revision]
    return Number(isEarlier(b, a)) - Number(isEarlier(a, b))
  })
  for (const { header, rows } of byRevision) {
    const placed = rows.filter(({ weldNo }) => !weldNo)
    const before = sameWelds(placed, known, header)
    for (const row of placed) {
      let number = rows.indexOf(row) + 1
      const onDrawing = () => numberOnDrawing({ ...header, weldNo: String(number) })
      while (!before.has(row) && taken.has(onDrawing())) number++
      row.weldNo = before.get(row) ?? String(number)
      taken.add(numberOnDrawing({ ...header, weldNo: row.weldNo }))
    }
    const added = placed.filter(row => !before.has(row))
    known.push(...added.map(({ weldNo, isoPlace }) => ({ ...header, weldNo, isoPlace })))
  }
}

/** A weld map may have sent a joint by a number of its own, though the drawing has one: the log knows its place. */
function takeNumbersOfMap(cards: readonly IsoCard[], log: readonly KnownPlace[], known: readonly KnownPlace[]): void {
  const logged = new Set(log.map(numberOnDrawing))
  for (const { header, rows } of cards) {
    const onSheet = onSheetOf(header, known)
    const joints = rows.flatMap(row => (row.at ? { row, isoPlace: row.at } : []))
    const found = inSamePlace(joints, onSheet)
    if (isDrawnAnew(found, joints, onSheet)) continue
    for (const [{ row }, { weldNo }] of found)
      if (row.weldNo && weldNo && !logged.has(numberOnDrawing({ ...header, weldNo: row.weldNo }))) row.weldNo = weldNo
  }
}

/** Or it is another sheet. */
const isDrawnAnew = (found: ReadonlyMap<unknown, unknown>, joints: readonly unknown[], onSheet: readonly unknown[]) =>
  2 * found.size < Math.min(joints.length, onSheet.length)

/** As parts of the page: joints stand farther apart. */
const SAME_PLACE = 0.012

/** The welds of a drawing's sheet. */
export function onSheetOf<Weld extends KnownPlace>(
  { drawing, sheet }: { drawing: string; sheet: string },
  welds: readonly Weld[],
): Weld[] {
  const ofDrawing = weldIdentity({ drawing })
  return welds.filter(weld => weldIdentity({ drawing: weld.drawing }) === ofDrawing && mayBeOnSheet(weld, { sheet }))
}

/** For each of the rows the weld that has its place, on one sheet. */
export function inSamePlace<Row extends Pick<WeldRecord, 'isoPlace'>, Weld extends KnownPlace>(
  rows: readonly Row[],
  onSheet: readonly Weld[],
): Map<Row, Weld> {
  const pairs = rows
    .flatMap(row => onSheet.map(weld => ({ row, weld, distance: distance(row.isoPlace!, weld.isoPlace!) })))
    .filter(pair => pair.distance <= SAME_PLACE)
    .sort((a, b) => a.distance - b.distance)
  const found = new Map<Row, Weld>()
  const taken = new Set<Weld>()
  for (const { row, weld } of pairs) {
    if (found.has(row) || taken.has(weld)) continue
    found.set(row, weld)
    taken.add(weld)
  }
  return found
}

/** The numbers of those that stood on the sheet before. */
function sameWelds(rows: readonly IsoRow[], known: readonly KnownPlace[], header: IsoHeader): Map<IsoRow, string> {
  const onSheet = onSheetOf(header, known)
  const found = inSamePlace(rows, onSheet)
  if (isDrawnAnew(found, rows, onSheet)) {
    found.clear()
    if (header.sheet) for (const [at, row] of rows.entries()) if (onSheet[at]) found.set(row, onSheet[at])
  }
  return new Map([...found].map(([row, { weldNo = '' }]) => [row, weldNo]))
}

const distance = ([x, y]: [number, number], [toX, toY]: [number, number]): number => Math.hypot(toX - x, toY - y)
