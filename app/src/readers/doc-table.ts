// Tables of documents that are no spreadsheets, as grids, for the importers on both sides of the bridge.
import { isDate, isNum, labelish } from './cell-kinds.ts'
import { cellsOf, colFor, tables, toAoa } from './layout-tables.ts'
import { htmlTables } from './word-tables.ts'

export const DocTable = { tables, htmlTables, toAoa, cellsOf, colFor, labelish, isNum, isDate }
