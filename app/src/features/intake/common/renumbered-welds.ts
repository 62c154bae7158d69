// A later revision of a drawing may count its welds anew: S03 is S04 since another one came before it. Each keeps its
// record, or the radiograph of one weld would stand for another that nobody has made yet.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { withoutRepair } from '../../../papers/readers/nde/known-welds.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import { numberedIn, numbersThen, renumber } from '../../welding/common/former-numbers.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { numberOnDrawing, plainName } from '../../welding/common/weld-identity.ts'
import { readRow } from './weld-log-cells.ts'
import type { ImportedRow } from './weld-rows.ts'

/** What a log says of a weld. */
type Logged = Partial<WeldRecord>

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
    for (const weld of part) addTo(onDrawing, placeOf(weld), weld)
    yield
  }
  const numbersNow = new Map<ImportedRow, string>()
  for (const [place, ofDrawing] of Map.groupBy(revised, placeOf)) {
    const known = onDrawing.get(place) ?? []
    for (const [row, weldNo] of inNumbersNow(ofDrawing, known)) numbersNow.set(row, weldNo)
    // A repair has a row of its own.
    const own = ofDrawing.filter(({ weldNo = '' }) => withoutRepair(weldNo) === weldNo.trim())
    const isOfEarlier = (weld: WeldRecord) => own.every(row => isEarlier(numberedIn(weld), row.isoRev))
    // The drawing itself may have brought what it has more.
    if (own.length > 0 && known.some(isOfEarlier) && known.every(weld => isOfEarlier(weld) || !madeBy(weld)))
      renumberAll(
        known,
        own.map(row => ({ ...readRow(row, undefined), welders: inStamps(row.welders ?? '') })),
      )
    yield
  }
  return rows.map(row => (numbersNow.has(row) ? { ...row, weldNo: numbersNow.get(row)! } : row))
}

/** Of a log that still has an earlier revision of the drawing: its S03 is S04 since. */
function inNumbersNow(rows: readonly ImportedRow[], known: readonly WeldRecord[]): (readonly [ImportedRow, string])[] {
  if (!known.some(({ formerNumbers }) => formerNumbers)) return []
  return [...Map.groupBy(rows, ({ isoRev }) => isoRev)].flatMap(([revision, ofRevision]) => {
    const numberThen = numbersThen(known, ({ isoRev }) => isoRev !== undefined && !isEarlier(isoRev, revision))
    const others = known.filter(weld => ![undefined, weld.weldNo].includes(numberThen(weld)))
    const byNumber = new Map(others.map(weld => [numberOnDrawing({ ...weld, weldNo: numberThen(weld) }), weld.weldNo]))
    return ofRevision.flatMap(row => {
      const weldNo = withoutRepair(row.weldNo)
      const now = byNumber.get(numberOnDrawing({ ...row, weldNo }))
      return now ? [[row, now + row.weldNo!.trim().slice(weldNo.length)] as const] : []
    })
  })
}

const placeOf = ({ drawing, sheet }: { drawing?: string; sheet?: string }): string =>
  `${plainName(drawing)}#${sheetKey(sheet) || '1'}`

function renumberAll(welds: readonly WeldRecord[], rows: readonly Logged[]): void {
  const now = follow(welds, rows)
  const taken = new Set([...now.values()].map(numberOnDrawing))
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
  const parts = PARTS.filter(key => rows.some(row => row[key] !== undefined))
  const whole = (weld: Logged) =>
    madeBy(weld) && [madeBy(weld), ...parts.map(key => weld[key])].map(plainName).join('|')
  const now = new Map(pairedBy(whole, welds, rows))
  if (!isAnotherCount(now, welds, rows)) return new Map()
  const others = (isLeft: (weld: Logged) => boolean) => {
    const found = new Set(now.values())
    return [
      welds.filter(weld => !now.has(weld) && isLeft(weld)),
      rows.filter(row => !found.has(row) && isLeft(row)),
    ] as const
  }
  // A heat may have been corrected as well.
  for (const [weld, row] of pairedBy(madeBy, ...others(() => true))) now.set(weld, row)
  // What nobody has begun has no results that could go astray.
  const [open, free] = others(weld => !madeBy(weld))
  const inTurn = inOrder(free)
  for (const [at, weld] of inOrder(open).entries()) if (inTurn[at]) now.set(weld, inTurn[at])
  return now
}

/** Those of which `tell` says the same, where as many are on record as in the log. */
function pairedBy(
  tell: (weld: Logged) => string,
  welds: readonly WeldRecord[],
  rows: readonly Logged[],
): (readonly [WeldRecord, Logged])[] {
  const logged = Map.groupBy(inOrder(rows), tell)
  return [...Map.groupBy(inOrder(welds), tell)].flatMap(([how, alike]) => {
    const same = logged.get(how) ?? []
    return how && same.length === alike.length ? alike.map((weld, at) => [weld, same[at]!] as const) : []
  })
}

/** The log of a week may tell of one weld alone, made as the one before it was: that is no other number for the first. */
function isAnotherCount(
  now: ReadonlyMap<WeldRecord, Logged>,
  welds: readonly WeldRecord[],
  rows: readonly Logged[],
): boolean {
  const logged = new Set(rows.map(numberOnDrawing))
  const made = new Set(welds.filter(madeBy).map(numberOnDrawing))
  return [...now].some(([weld, row]) => {
    const [was, is] = [numberOnDrawing(weld), numberOnDrawing(row)]
    return was !== is && (logged.has(was) || made.has(is))
  })
}

const PARTS = ['size', 'heat1', 'heat2'] as const

/** When and by whom; nothing of a weld that is not even fit up. */
const madeBy = ({ weldDate, fitUpDate, welders }: Logged): string =>
  weldDate || fitUpDate ? [weldDate || `fit up ${fitUpDate}`, ...weldersOf(welders).map(stampKey).sort()].join(' ') : ''

const inOrder = <Weld extends Logged>(welds: readonly Weld[]): Weld[] =>
  welds.toSorted((a, b) => NUMCMP(a.weldNo, b.weldNo))
