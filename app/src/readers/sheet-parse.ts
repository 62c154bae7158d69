// The spreadsheet reader, for the importers and the intake of dropped files.
import { expandWide, wideColumns } from './sheets/continuity-columns.ts'
import { isMark, monthOf, toDate } from './sheets/dates.ts'
import { norm } from './sheets/headings.ts'
import { extraWelderColumns, guessColumns, joinStamps } from './sheets/import-columns.ts'
import { findHeader, subHeader, table, yearAbove } from './sheets/table.ts'

export const SheetParse = {
  norm,
  monthOf,
  toDate,
  isMark,
  findHeader,
  subHeader,
  table,
  yearAbove,
  wideColumns,
  expandWide,
  guessColumns,
  extraWelderColumns,
  joinStamps,
}
