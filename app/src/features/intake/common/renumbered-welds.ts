// A later revision of a drawing may count its welds anew: S03 is S04 since another one came before it. Each keeps its
// record, or the radiograph of one weld would stand for another that nobody has made yet.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { withoutRepair } from '../../../papers/readers/nde/known-welds.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import { numberedIn, renumber } from '../../welding/common/former-numbers.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { numberOnDrawing, plainName } from '../../welding/common/weld-identity.ts'
import { isReplaced } from './cut-outs.ts'
import { inDetail, inOrder, isAnotherWeld, type Logged, madeBy, pairedBy } from './made-alike.ts'
import { readRow } from './weld-log-cells.ts'
import type { ImportedRow } from './weld-rows.ts'

/**
 * Gives the welds on record the numbers that a log has for them in a later revision of their drawing. Answers its rows;
 * those of an earlier revision with the numbers of today.
 */
export function* followNumbers(
  rows: readonly ImportedRow[],
  welds: readonly WeldRecord[],
  inStamps: (written: string) => string,
): Steps<readonly ImportedRow[]> {
  const revised = rows.filter(({ isoRev }) => isoRev)
  if (revised.length === 0) return rows
  const onDrawing = new Map<string, WeldRecord[]>()
  for (const part of inParts(welds)) {
    for (const weld of part) if (!isReplaced(weld)) addTo(onDrawing, placeOf(weld), weld)
    yield
  }
  const read = (row: ImportedRow): Logged => ({ ...readRow(row, undefined), welders: inStamps(row.welders ?? '') })
  const numbersNow = new Map<ImportedRow, string>()
  for (const [place, ofDrawing] of Map.groupBy(revised, placeOf)) {
    const known = onDrawing.get(place) ?? []
    const revisions = [...new Set(ofDrawing.map(({ isoRev }) => isoRev))]
    const isOfEarlier = (weld: WeldRecord) => revisions.every(revision => isEarlier(numberedIn(weld), revision))
    if (known.some(isOfEarlier)) {
      // The log of a week tells of some welds, the next one of others. The drawing itself may have brought what it has more.
      const { open = [], settled = [] } = Object.groupBy(known, weld =>
        isOfEarlier(weld) || !madeBy(weld) ? 'open' : 'settled',
      )
      const numbers = new Set(settled.map(numberOnDrawing))
      const own = ofDrawing.filter(row => !isRepair(row) && !numbers.has(numberOnDrawing(row)))
      renumberAll(open, own.map(read))
    } else if (known.some(({ formerNumbers }) => formerNumbers)) {
      const old = revisions.filter(revision =>
        known.some(({ isoRev, isoRevInLog }) => isEarlier(revision, isoRevInLog || isoRev)),
      )
      const own = ofDrawing.filter(({ isoRev }) => old.includes(isoRev))
      for (const [row, weldNo] of inNumbersNow(own, own.map(read), known)) numbersNow.set(row, weldNo)
    }
    yield
  }
  return rows.map(row => (numbersNow.has(row) ? { ...row, weldNo: numbersNow.get(row)! } : row))
}

/** It has a row of its own. */
const isRepair = ({ weldNo = '' }: ImportedRow): boolean => withoutRepair(weldNo) !== weldNo.trim()

/**
 * Of a log that still has an earlier revision of the drawing: its S03 is S04 since, which tells how it was made. Nobody
 * can tell which weld the other rows mean: they lose their numbers.
 */
function inNumbersNow(
  rows: readonly ImportedRow[],
  logged: readonly Logged[],
  known: readonly WeldRecord[],
): (readonly [ImportedRow, string])[] {
  const pairs = pairedBy(inDetail(logged), known, logged)
  const now = new Map(pairs.map(([{ weldNo = '' }, row]) => [numberOnDrawing(row), weldNo]))
  return rows.map(row => {
    const written = row.weldNo?.trim() ?? ''
    const repaired = withoutRepair(written)
    const weldNo = now.get(numberOnDrawing({ ...row, weldNo: repaired }))
    return [row, weldNo ? weldNo + written.slice(repaired.length) : '']
  })
}

const placeOf = ({ drawing, sheet }: { drawing?: string; sheet?: string }): string =>
  `${plainName(drawing)}#${sheetKey(sheet) || '1'}`

function renumberAll(welds: readonly WeldRecord[], rows: readonly Logged[]): void {
  const now = follow(welds, rows)
  const byNumber = new Map(welds.map(weld => [numberOnDrawing(weld), weld]))
  const others = rows.filter(row => isAnotherWeld(row, byNumber.get(numberOnDrawing(row))))
  const taken = new Set([...now.values(), ...others].map(numberOnDrawing))
  for (const weld of welds) {
    const { weldNo = '', notes } = weld
    const isoRev = numberedIn(weld) ?? ''
    const row = now.get(weld)
    if (row ? numberOnDrawing(weld) === numberOnDrawing(row) : !taken.has(numberOnDrawing(weld))) continue
    // The later revision has it no more, or nobody can tell which it is.
    renumber(weld, row?.weldNo ?? `${weldNo} (Rev. ${isoRev})`)
    if (madeBy(weld)) weld.notes = [notes, `${weldNo} up to Rev. ${isoRev}`].filter(Boolean).join('; ')
  }
}

/** What the log says now of each weld; nothing where it counts them as before. */
function follow(welds: readonly WeldRecord[], rows: readonly Logged[]): ReadonlyMap<WeldRecord, Logged> {
  const now = new Map(pairedBy(inDetail(rows), welds, rows))
  if (!isAnotherCount(now, welds, rows)) return new Map()
  const left = () => {
    const found = new Set(now.values())
    return [welds.filter(weld => !now.has(weld)), rows.filter(row => !found.has(row))] as const
  }
  // A heat may have been corrected as well.
  for (const [weld, row] of pairedBy(madeBy, ...left())) now.set(weld, row)
  // What nobody had begun has no results that could go astray.
  const [others, free] = left()
  const inTurn = inOrder(free).sort((a, b) => Number(madeBy(a) !== '') - Number(madeBy(b) !== ''))
  for (const [at, weld] of inOrder(others.filter(weld => !madeBy(weld))).entries())
    if (inTurn[at]) now.set(weld, inTurn[at])
  return now
}

/** The log of a week may tell of one weld alone, made as the one before it was: that is no other number for the first. */
function isAnotherCount(
  now: ReadonlyMap<WeldRecord, Logged>,
  welds: readonly WeldRecord[],
  rows: readonly Logged[],
): boolean {
  const logged = new Set(rows.map(numberOnDrawing))
  const made = new Set(welds.filter(madeBy).map(numberOnDrawing))
  const moves = [...now]
    .map(([weld, row]) => [numberOnDrawing(weld), numberOnDrawing(row)] as const)
    .filter(([was, is]) => was !== is)
  const moved = new Set(moves.flat())
  const isOfOthers = welds.map(numberOnDrawing).some(number => logged.has(number) && !moved.has(number))
  const isWhole = now.size === made.size && isOfOthers
  return moves.some(([was, is]) => isWhole || logged.has(was) || made.has(is))
}
