// A sheet of an isometric under review: the welds that it shows, and what the log says of each now.
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { mayBeOnSheet, numberOnDrawing } from '../../welding/common/weld-identity.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { blanksFilled, type IsoCard, type IsoHeader, type IsoRow, wallOf } from '../common/iso-welds.ts'
import { goOnOverSheets } from '../common/sheets-of-drawings.ts'
import type { ReviewItem, ReviewRow } from './review-card.ts'

export type Row = ReviewRow & IsoRow
export interface Item extends ReviewItem<IsoHeader, Row>, Pick<IsoCard, 'page' | 'warnings' | 'bom'> {
  rows: Row[]
}

export interface Standing {
  /** The same weld in the log. */
  weld?: WeldRecord
  /** What the drawing tells of it that the log leaves blank. */
  blanks: Partial<WeldRecord>
  /** The file of the same drop from which the weld comes instead. */
  other?: string
}

export type StandingOf = (item: Item, row: Row) => Standing

/** A drawing may come twice, or in two revisions: the newest gives its welds, of two alike the last. */
export function standingOf(items: readonly Item[]): StandingOf {
  const logged = memoData('welds by drawing and number', () => Map.groupBy(pWelds(), numberOnDrawing))
  const drawn = items.flatMap(({ data, rows }) => rows.map(({ weldNo }) => ({ ...data, weldNo })))
  const goOn = atOnce(goOnOverSheets(pWelds(), drawn))
  const keyOf = ({ data }: Item, { weldNo }: Row) => `${numberOnDrawing({ ...data, weldNo })} ${data.sheet}`
  const newest = new Map<string, Item>()
  for (const item of items.filter(({ include }) => include))
    for (const row of item.rows) {
      const key = keyOf(item, row)
      if (!isEarlier(item.data.revision, newest.get(key)?.data.revision)) newest.set(key, item)
    }
  return (item, row) => {
    const source = newest.get(keyOf(item, row)) ?? item
    const alike = logged.get(numberOnDrawing({ ...item.data, weldNo: row.weldNo })) ?? []
    const weld = alike.find(other => mayBeOnSheet(other, item.data) || goOn(item.data.drawing))
    if (source !== item) return { weld, blanks: {}, other: source.document.file }
    return { weld, blanks: weld ? blanksFilled(weld, knownOf(item, row, weld)) : {} }
  }
}

/** Where neither names the other's weld, only what holds for all such welds of the sheet is sure. */
function knownOf(item: Item, row: Row, weld: WeldRecord): Partial<WeldRecord> {
  const { id, projectId, weldNo, drawing, ...drawn } = weldOf(item, row)
  if (!row.isoPlace || weld.isoPlace) return drawn
  const { size, thk, jointType, notes, isoPlace, ...ofDrawing } = drawn
  const alike = item.rows.filter(other => other.isoPlace)
  const isSure = (key: 'size' | 'jointType') => alike.every(other => other[key] === row[key])
  return { ...ofDrawing, ...(isSure('size') && { size, thk }), ...(isSure('jointType') && { jointType }) }
}

/** What a sheet tells of its drawing, named as on the welds that come from it. */
export type IsoSource = Pick<WeldRecord, 'drawing' | 'system' | 'isoRev' | 'isoDoc' | 'isoDocName'>

export const sourceOf = ({ data, document }: Item): IsoSource => ({
  drawing: data.drawing.trim(),
  system: data.system,
  ...{ isoDoc: document.stored, isoDocName: document.file, isoRev: data.revision },
})

export function weldOf(item: Item, { weldNo, jointType, place, size, note, isoPlace }: Row): WeldRecord {
  const { data, bom } = item
  const { sheet, lineClass, material, pNo } = data
  return {
    id: uid(),
    projectId: proj().id,
    weldNo: weldNo.trim(),
    ...sourceOf(item),
    ...{ sheet, lineClass, material, pNo },
    size: size || data.size,
    thk: wallOf(size, data, bom),
    jointType: jointType || 'BW',
    visual: '',
    ...(isoPlace && { isoPlace }),
    notes: note || (place === 'Shop' ? '' : place === 'Field' ? 'Field weld' : 'Field fit weld'),
  }
}
