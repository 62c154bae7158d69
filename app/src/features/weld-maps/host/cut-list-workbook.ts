// The spools of a package as an Excel workbook: a list to follow them by, what to cut and pull, and their welds.
import type { CellContent } from '../../../base/reports/host/workbook-table.ts'
import type { SpoolSheet } from '../common/spool-sheets.ts'
import { addTitledTable, type Column, newWeldMapWorkbook, saveWorkbook } from './styled-workbook.ts'

/**
 * Columns keep the order in which the headers are written. Those 34 wide or more wrap their text:
 * 'Drawing(s)' at 34 does, 'Drawing' at 30 does not.
 */
const columns = (widths: Record<string, number>): Column[] =>
  Object.entries(widths).map(([header, width]) => ({ header, width, wraps: width >= 34 }))

/**
 * `spoolRow` fills the first nine. The last four, from 'Cut' on, get no value and stay empty for
 * following the work.
 */
const SPOOLS = columns({
  Spool: 14,
  'Drawing(s)': 34,
  Line: 28,
  System: 18,
  Material: 20,
  Sizes: 12,
  Welds: 8,
  Shop: 8,
  Field: 8,
  Cut: 10,
  'Fit-up': 10,
  'Weld out': 10,
  'Ready for loadout': 12,
})
/**
 * In the order of the cells from `materialRows`.
 */
const CUT_LIST = columns({
  Spool: 14,
  Drawing: 30,
  Type: 11,
  'Piece / mark': 11,
  Size: 9,
  'Cut length': 12,
  Qty: 8,
  Description: 60,
  Note: 16,
})
/**
 * In the order of the cells from `weldRows`.
 */
const WELDS = columns({
  Spool: 14,
  'Weld no.': 12,
  'Client ID': 26,
  Drawing: 30,
  Sheet: 8,
  Size: 8,
  'Shop / field': 11,
  Joint: 12,
  Notes: 40,
})

/**
 * An empty title counts as none and gives 'Spool Cut List'. The other two titles are fixed.
 */
export async function cutListXlsx(sheets: SpoolSheet[], { title }: { title?: string }, file: string): Promise<string> {
  const book = await newWeldMapWorkbook()
  const tables = [
    { name: 'Spools', title: title || 'Spool Cut List', columns: SPOOLS, rows: sheets.map(spoolRow) },
    {
      name: 'Cut List',
      title: 'Pipe cut pieces and material by spool',
      columns: CUT_LIST,
      rows: sheets.flatMap(materialRows),
    },
    { name: 'Welds by Spool', title: 'Welds by spool', columns: WELDS, rows: sheets.flatMap(weldRows) },
  ]
  for (const table of tables) addTitledTable(book, { ...table, headerRow: 3 })
  return saveWorkbook(book, file)
}

/**
 * Cells are matched to `SPOOLS` by position alone, so a change here needs the same change there.
 * The last three are counts, of which the first covers the spool's welds as a whole.
 */
const spoolRow = ({ spool, drawings, line, system, material, sizes, rows, shop, field }: SpoolSheet): CellContent[] => [
  spool,
  drawings.map(({ number }) => number).join(', '),
  line,
  system,
  material,
  sizes.join(' / '),
  rows.length,
  shop.length,
  field.length,
]

/** Pipe is listed as it is cut, or else as the bill of materials has it. */
function materialRows({ spool, cuts, materials }: SpoolSheet): CellContent[][] {
  // With both flags it reads 'Confirm spool, Check length', with neither it is empty. Items of the
  // bill of materials pass no `check`.
  const note = (confirm: boolean, check?: boolean) =>
    [confirm && 'Confirm spool', check && 'Check length'].filter(Boolean).join(', ')
  return [
    ...cuts.map(({ drawing, piece, size, length, desc, check, confirm }) => {
      // Each cut is a single piece, hence the quantity of 1.
      return [spool, drawing, 'Cut piece', piece, size, length, 1, desc, note(confirm, check)]
    }),
    ...materials.map(({ drawing, pipe, mark, size, qty, desc, confirm }) => {
      // The empty text holds the place of the cut length, which these items do not have; without
      // it the quantity would slip into that column.
      return [spool, drawing, pipe ? 'Pipe' : 'Material', mark, size, '', qty, desc, note(confirm)]
    }),
  ]
}

/**
 * One row for each weld, with the spool repeated so that a row still makes sense after sorting or
 * filtering.
 */
const weldRows = ({ spool, rows }: SpoolSheet): CellContent[][] =>
  rows.map(({ weldNo, clientId, drawing, sheet, size, shopField, jointType, notes }) => {
    return [spool, weldNo, clientId, drawing, sheet, size, shopField, jointType, notes]
  })
