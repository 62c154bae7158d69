// Tells which columns of a table say where its welds are: on which drawing, sheet and spool.
import { isWrittenOnce } from '../../sheets/drawing-rows.ts'
import { AND } from '../and-words.ts'
import type { PlaceIndex } from '../places.ts'
import { drawingColumn, sheetColumn, spoolColumn } from '../result-columns.ts'
import type { Log } from '../weld-log.ts'
import type { Block } from './blocks.ts'
import { headingOf } from './column-kinds.ts'
import type { Row } from './rows.ts'
import type { Column } from './schemes.ts'

/** Each is -1 where the table has none. */
export interface PlaceColumns {
  drawing: number
  /** Of all drawings in their column: "Rys. 441-" over 215 and 216 */
  prefix: string
  sheet: number
  spool: number
  /** Written beside the first of several welds alone */
  isSheetOnce: boolean
  isSpoolOnce: boolean
}

export function placeColumns(
  { columns, headers, rows, weld }: Block,
  above: readonly string[],
  { index }: Log,
): PlaceColumns {
  const isBegun = (header: string, at: number) => {
    const begin = /\S+-$/.exec(header)?.[0]
    return (
      begin !== undefined &&
      rows.some(({ cells }) => /^\d+$/.test(cells[at]!) && index.named(begin + cells[at]).places.size > 0)
    )
  }
  const begun = headers.findIndex((header, at) => at !== weld && (/\d-$/.test(header) || isBegun(header, at)))
  const named = begun !== -1 ? begun : drawingColumn(headers, weld)
  const drawing = named !== -1 ? named : columnOfDrawings(columns, rows, weld, index, above)
  const [sheet, spool] = [sheetColumn(headers), spoolColumn(headers, drawing)]
  const isOnce = (at: number) =>
    isWrittenOnce(rows.filter(({ cells }) => cells[weld]).map(({ cells }) => cells[at] ?? ''))
  return {
    ...{ drawing, sheet, spool },
    prefix: /\S*\S-$/.exec(headers[drawing] ?? '')?.[0] ?? '',
    isSheetOnce: isOnce(sheet),
    isSpoolOnce: isOnce(spool),
  }
}

const LISTS = new RegExp(`, | & | (?:${AND}) `, 'i')

/** Whatever its heading, "Item" or "System", a column is that of the drawings where it names the project's. */
const columnOfDrawings = (
  columns: readonly Column[],
  rows: readonly Row[],
  weld: number,
  index: PlaceIndex,
  above: readonly string[],
): number => {
  // "117" below "3402-117 and 3402-118"
  const listed = new Set(above.filter(text => LISTS.test(text)).flatMap(text => text.split(/\D+/)))
  const areListed = (cells: readonly string[]) =>
    cells.length > 1 && cells.every(cell => /^\d{3,}$/.test(cell) && listed.has(cell))
  return columns.findIndex(({ label, group }, at) => {
    // "Film identification" may name the drawing alone.
    const isOther = at === weld || (headingOf(label, group).kind !== 'other' && !/\bident/i.test(label))
    const cells = isOther ? [] : rows.flatMap(({ cells }) => cells[at] || [])
    const names = new Set(
      cells.filter(
        cell =>
          // "-03" below "LP-0417-03, LP-0417-04"
          (/^(?:\p{L}{2,3})?-\d{2,3}$/u.test(cell) || (/\d{3}/.test(cell) && /\p{L}|^\d{3,}-\d{2,}$/u.test(cell))) &&
          !/\d ?(?:mm|cm|m|in|kv|°c)\b|\d ?x ?\d/i.test(cell) &&
          index.named(cell).places.size > 0,
      ),
    )
    return (names.size > 0 && cells.filter(cell => names.has(cell)).length > 0.6 * cells.length) || areListed(cells)
  })
}
