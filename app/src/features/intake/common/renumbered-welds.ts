// A drawing may count its welds anew: S03 is S04 since another one came before it. Each keeps its record, or the
// radiograph of one weld would stand for another that nobody has made yet.
import { today } from '../../../base/kernel/common/days.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { withoutRepair } from '../../../papers/readers/nde/known-welds.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import { numberedIn, renumber } from '../../welding/common/former-numbers.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { numberOnDrawing } from '../../welding/common/weld-identity.ts'
import { isOfDoubtfulDay, isReplaced } from './cut-outs.ts'
import { dayOf } from './kept-values.ts'
import { isAnotherWeld, plain, type Told, toldOf } from './made-alike.ts'
import { numberedAnew } from './numbered-anew.ts'
import { readRow } from './weld-log-cells.ts'
import type { ImportedRow } from './weld-rows.ts'

type Known = Told<WeldRecord>
type Logged = Told<Partial<WeldRecord>>

interface Followed {
  /** Those of an older log with the numbers of today. */
  rows: readonly ImportedRow[]
  /** How many welds have another number now. */
  renumbered: number
}

/** Gives the welds on record the numbers that a log has for them now. */
export function* followNumbers(
  rows: readonly ImportedRow[],
  welds: readonly WeldRecord[],
  inStamps: (written: string) => string,
): Steps<Followed> {
  const drawingOf = drawingsBySheet(welds, rows)
  const onRecord = yield* grouped(
    welds.filter(weld => !isReplaced(weld)),
    drawingOf,
    toldOf<WeldRecord>,
  )
  const inLog = yield* grouped(
    rows.filter(row => row.weldNo && !isRepair(row)),
    drawingOf,
    row => read(row, inStamps),
  )
  const allLogged = [...inLog.values()].flat()
  const allMade = [...inLog.keys()].flatMap(drawing => onRecord.get(drawing) ?? []).filter(({ isMade }) => isMade)
  const isWhole = tellsOfAll(allLogged, allMade)
  const isOlder = writtenBefore(allLogged, allMade)
  let renumbered = 0
  const numbersNow = new Map<string, ReadonlyMap<string, string>>()
  for (const [drawing, logged] of inLog) {
    yield
    const known = inOrder(onRecord.get(drawing) ?? [])
    const byNumber = new Map(logged.map(row => [row.number, row]))
    const others = known.filter(weld => isAnotherWeld(byNumber.get(weld.number), weld))
    const isLikely = others.length > 0 || known.some(({ of }) => isWaiting(of))
    const now = numberedAnew({ welds: known, rows: inOrder([...byNumber.values()]), isWhole }, isLikely)
    if (now && isOlder(now))
      numbersNow.set(drawing, new Map([...now].map(([{ of }, { number }]) => [number, of.weldNo ?? ''])))
    else if (now) {
      for (const weld of known) follow(weld, now.get(weld), byNumber)
      renumbered += [...now].filter(([{ isMade, number }, row]) => isMade && number !== row.number).length
    } else if (!isWhole) {
      const isOfLater = ({ of, number }: Known) => isEarlier(numberedIn(of), byNumber.get(number)!.of.isoRev)
      for (const weld of others.filter(isOfLater)) follow(weld, undefined, byNumber)
    }
  }
  const inNumbersNow = (row: ImportedRow) => {
    const now = numbersNow.get(drawingOf(row))
    return now ? { ...row, weldNo: numberNow(row, now) } : row
  }
  return { rows: numbersNow.size > 0 ? rows.map(inNumbersNow) : rows, renumbered }
}

/** The welds that by their numbers would take the values of others, as nothing tells what became of them. */
export function* otherWelds(
  rows: readonly ImportedRow[],
  find: (row: ImportedRow) => WeldRecord | undefined,
  inStamps: (written: string) => string,
): Steps<ReadonlySet<WeldRecord>> {
  // Of several rows the last one holds.
  const meant = new Map<WeldRecord, ImportedRow>()
  for (const part of inParts(rows, 200)) {
    for (const row of part) {
      const weld = find(row)
      if (weld) meant.set(weld, row)
    }
    yield
  }
  const others = new Set<WeldRecord>()
  for (const part of inParts(meant, 200)) {
    for (const [weld, row] of part) {
      const isLater = dayOf(row.weldDate) > (weld.weldDate ?? '')
      if (isAnotherWeld(read(row, inStamps), toldOf(weld)) || (isLater && isOfDoubtfulDay(weld, readRow(row, weld))))
        others.add(weld)
    }
    yield
  }
  return others
}

const read = (row: ImportedRow, inStamps: (written: string) => string): Logged =>
  toldOf({ ...row, weldDate: dayOf(row.weldDate), size: sizeOf(row.size), welders: inStamps(row.welders ?? '') })

function* grouped<Item, Read>(
  items: readonly Item[],
  keyOf: (item: Item) => string,
  read: (item: Item) => Read,
): Steps<ReadonlyMap<string, Read[]>> {
  const groups = new Map<string, Read[]>()
  for (const part of inParts(items, 200)) {
    for (const item of part) addTo(groups, keyOf(item), read(item))
    yield
  }
  return groups
}

interface OnDrawing {
  drawing?: string
  sheet?: string
}

/** Each sheet may count its welds by itself, but many a log does not tell on which they are. */
function drawingsBySheet(...lists: (readonly OnDrawing[])[]): (item: OnDrawing) => string {
  const withSheets = lists.map(list => new Set(list.filter(({ sheet }) => sheet).map(({ drawing }) => plain(drawing))))
  return ({ drawing, sheet }) => {
    const name = plain(drawing)
    return withSheets.every(drawings => drawings.has(name)) ? `${name}#${sheetKey(sheet)}` : name
  }
}

/** It has a row of its own. */
const isRepair = ({ weldNo = '' }: ImportedRow): boolean => withoutRepair(weldNo) !== weldNo.trim()

/** The same few stand in thousands of cells. */
const sizeOf = remember((size: string | undefined) => (size ? readRow({ size }, undefined).size : ''))

const inOrder = <Weld extends Known | Logged>(welds: readonly Weld[]): Weld[] =>
  welds.toSorted((a, b) => NUMCMP(a.of.weldNo, b.of.weldNo))

/** Other logs tell of a week alone. A weld or two may be gone. */
function tellsOfAll(logged: readonly Logged[], made: readonly Known[]): boolean {
  const numbers = new Set(logged.map(({ number }) => number))
  const missing = made.filter(({ number }) => !numbers.has(number)).length
  return missing < made.length && missing <= Math.max(1, made.length / 10)
}

/** Whether the numbers of a drawing are former ones, as the log was written before another that is on record. */
function writtenBefore(logged: readonly Logged[], made: readonly Known[]) {
  const [lastLogged = '', lastMade = ''] = [logged, made].map(lastDay)
  return (now: ReadonlyMap<Known, Logged>): boolean =>
    lastLogged < lastMade || (lastLogged === lastMade && [...now].every(isOfBefore))
}

const lastDay = (welds: readonly Told[]): string =>
  welds.reduce((last, { facts: [day = ''] }) => (day > last ? day : last), '')

const isOfBefore = ([{ of, number, isMade }, row]: [Known, Logged]): boolean =>
  !isMade ||
  row.number === number ||
  isEarlier(row.of.isoRev, numberedIn(of)) ||
  (of.formerNumbers ?? []).some(({ weldNo }) => numberOnDrawing({ ...of, weldNo }) === row.number)

function follow({ of, number }: Known, row: Logged | undefined, taken: ReadonlyMap<string, unknown>): void {
  if (row ? row.number !== number : taken.has(number)) giveNumber(of, row?.of.weldNo)
}

/** "4 (until 2026-05-20)": another weld has its number since, and no log has told the new one yet. */
const isWaiting = ({ weldNo = '' }: WeldRecord): boolean => / \((?:until|up to Rev\.) \S+\)$/.test(weldNo)

/** Without a new one it keeps its number as a former one. */
export function giveNumber(weld: WeldRecord, weldNo?: string): void {
  if (weldNo && isWaiting(weld)) {
    weld.weldNo = weldNo
    return
  }
  const { weldNo: before = '', notes } = weld
  const isoRev = numberedIn(weld)
  const until = isoRev ? `up to Rev. ${isoRev}` : `until ${today()}`
  renumber(weld, weldNo ?? `${before} (${until})`)
  if (toldOf(weld).isMade) weld.notes = [notes, `${before} ${until}`].filter(Boolean).join('; ')
}

/** In an older log. Nobody can tell which weld a number means that it alone has: the row loses it. */
function numberNow({ drawing, weldNo = '' }: ImportedRow, now: ReadonlyMap<string, string>): string {
  const written = weldNo.trim()
  const repaired = withoutRepair(written)
  const number = now.get(numberOnDrawing({ drawing, weldNo: repaired }))
  return number ? number + written.slice(repaired.length) : ''
}
