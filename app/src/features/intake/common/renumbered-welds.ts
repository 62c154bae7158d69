// A later revision of a drawing may count its welds anew: S03 is S04 since another one came before it. Each keeps its
// record, or the radiograph of one weld would stand for another that nobody has made yet.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { withoutRepair } from '../../../papers/readers/nde/known-welds.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { numberOnDrawing, plainName } from '../../welding/common/weld-identity.ts'
import { readRow } from './weld-log-cells.ts'
import type { ImportedRow } from './weld-rows.ts'

/** Gives the welds on record the numbers that a log has for them in a later revision of their drawing. */
export function* followNumbers(rows: readonly ImportedRow[], welds: readonly WeldRecord[]): Steps<void> {
  // A repair has a row of its own.
  const revised = rows.filter(({ isoRev, weldNo = '' }) => isoRev && withoutRepair(weldNo) === weldNo.trim())
  if (revised.length === 0) return
  const onDrawing = new Map<string, WeldRecord[]>()
  for (const part of inParts(welds)) {
    for (const weld of part) addTo(onDrawing, placeOf(weld), weld)
    yield
  }
  for (const [place, own] of Map.groupBy(revised, placeOf)) {
    const known = onDrawing.get(place) ?? []
    if (known.length > 0 && known.every(({ isoRev }) => own.every(row => isEarlier(isoRev, row.isoRev))))
      renumber(known, own)
    yield
  }
}

const placeOf = ({ drawing, sheet }: { drawing?: string; sheet?: string }): string =>
  `${plainName(drawing)}#${sheetKey(sheet) || '1'}`

function renumber(welds: readonly WeldRecord[], rows: readonly ImportedRow[]): void {
  const read = new Map(rows.map(row => [row, readRow(row, undefined)]))
  const pairs = new Map<WeldRecord, ImportedRow>()
  const pair = (tell: (weld: Partial<WeldRecord>) => string) => {
    const taken = new Set(pairs.values())
    const open = rows.filter(row => !taken.has(row))
    const logged = Map.groupBy(inOrder(open), row => tell(read.get(row)!))
    for (const [how, alike] of Map.groupBy(inOrder(welds.filter(weld => !pairs.has(weld))), tell)) {
      const same = logged.get(how) ?? []
      if (how && same.length === alike.length) for (const [at, weld] of alike.entries()) pairs.set(weld, same[at]!)
    }
  }
  const parts = PARTS.filter(key => rows[0]![key] !== undefined)
  pair(weld => madeBy(weld) && [madeBy(weld), ...parts.map(key => weld[key])].map(plainName).join('|'))
  if ([...pairs].every(([weld, row]) => numberOnDrawing(weld) === numberOnDrawing(row))) return
  // A heat may have been corrected as well.
  pair(madeBy)
  // What nobody has begun has no results that could go astray.
  const taken = new Set(pairs.values())
  const begin = inOrder(rows.filter(row => !taken.has(row) && !madeBy(read.get(row)!)))
  for (const [at, weld] of inOrder(welds.filter(weld => !pairs.has(weld) && !madeBy(weld))).entries())
    if (begin[at]) pairs.set(weld, begin[at])
  const numbers = new Set([...pairs.values()].map(numberOnDrawing))
  for (const weld of welds) {
    const { weldNo = '', isoRev = '', notes } = weld
    const row = pairs.get(weld)
    if (row ? numberOnDrawing(weld) === numberOnDrawing(row) : !numbers.has(numberOnDrawing(weld))) continue
    // The later revision has it no more, or nobody can tell which it is.
    weld.weldNo = row?.weldNo ?? `${weldNo} (Rev. ${isoRev})`
    weld.notes = [notes, `${weldNo} up to Rev. ${isoRev}`].filter(Boolean).join('; ')
  }
}

const PARTS = ['size', 'heat1', 'heat2'] as const

/** When and by whom; nothing of a weld that is not even fit up. */
const madeBy = ({ weldDate, fitUpDate, welders }: Partial<WeldRecord>): string =>
  weldDate || fitUpDate ? [weldDate || fitUpDate, ...weldersOf(welders).map(stampKey).sort()].join(' ') : ''

const inOrder = <Item extends { weldNo?: string }>(items: readonly Item[]): Item[] =>
  items.toSorted((a, b) => NUMCMP(a.weldNo, b.weldNo))
