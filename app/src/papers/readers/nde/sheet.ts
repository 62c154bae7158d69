// Reads an NDE log kept in a spreadsheet: one entry for each examination of a weld.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { daysComeFirst } from '../date-order.ts'
import type { LayoutLine } from '../document.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { type Measured, measurementReader } from '../measurements/measured.ts'
import { isFooterOf, settle } from './findings.ts'
import type { KnownWeld } from './known-welds.ts'
import { detectMethod, type NdeMethod } from './methods.ts'
import { otherDrawing } from './other-drawing.ts'
import { drawingColumn, weldColumn } from './result-columns.ts'
import { findingsIn } from './weld-results.ts'

interface NdeSheetEntry extends Measured {
  weldNo: string
  drawing: string
  result: ExamResult
  /** No result was read: a review starts with this entry unticked, and an empty result is never written. */
  pending: boolean
  reportNo: string
  date: Day
  method: string
  technician: string
}

interface NdeSheetRow extends NdeSheetEntry {
  weldId: string
}

interface NdeSheet {
  rows: NdeSheetRow[]
  /** Welds that are not in the project's log. */
  unmatched: NdeSheetEntry[]
  /** The first drawing, where the project has none of them. */
  otherDrawing: string
}

/** What stands above the table, and holds for all of its rows. */
interface SheetTitle {
  method: NdeMethod | ''
  text: string
}

type Cells = Readonly<Record<string, unknown>>

/** Takes records keyed by the header cells' texts, also of several sheets with headers of their own. */
export function parseNDESheet(
  records: readonly Cells[] | null | undefined,
  known: readonly KnownWeld[] = [],
  { method, text }: SheetTitle = { method: '', text: '' },
  isUsuallyDayFirst = false,
): NdeSheet {
  const rows = (records ?? []).map(record => ({ record, line: lineOf(Object.values(record).map(textOf)) }))
  const lines = [...text.split('\n').map(title => lineOf(title.split(/\s{2,}/))), ...rows.map(({ line }) => line)]
  // "Interpreted by   Omar Said" below the table stands in its columns.
  const tables = tablesOf(rows.filter(({ record }) => !isFooterOf(record)))
  const { findings } = findingsIn([{ page: 1, lines }], [tables], known, {
    isDayFirst: daysComeFirst((records ?? []).flatMap(dateCells), isUsuallyDayFirst),
    isAligned: true,
    isLog: true,
    measurementsOf: (own, headers) => measurementReader(own || method || detectMethod(headers.join('\n')), text),
  })
  const { rows: found, unmatched } = settle(findings)
  const drawings = tables.flatMap(({ headers, rows }) => {
    const column = drawingColumn(headers, weldColumn(headers))
    return rows.flatMap(cells => (cells[column] ? `Drawing: ${cells[column]}` : []))
  })
  const entryOf = ({ token, weldNo = token, drawing = '', line: _, ...row }: (typeof found)[number]): NdeSheetRow => ({
    ...{ reportNo: '', date: '', technician: '', method: '' },
    ...row,
    weldNo,
    drawing,
  })
  return {
    rows: found.map(entryOf),
    unmatched: unmatched.map(({ token, result }) => entryOf({ token, result } as (typeof found)[number])),
    otherDrawing: found.length > 0 ? otherDrawing(drawings.join('\n'), [], known, found) : '',
  }
}

const textOf = (cell: unknown): string => String(cell ?? '').trim()

const WIDTH = 100

const lineOf = (texts: readonly string[]): LayoutLine => {
  const cells = texts.flatMap((s, at) => (s ? [{ s, x0: at * WIDTH, x1: at * WIDTH + WIDTH / 2 }] : []))
  return { text: cells.map(({ s }) => s).join('   '), cells }
}

/** One for each run of records with the same headers. */
function tablesOf(rows: readonly { record: Cells; line: LayoutLine }[]): LayoutTable[] {
  const runs = Map.groupBy(rows, ({ record }) => JSON.stringify(Object.keys(record)))
  return Array.from(runs.values(), all => {
    const headers = Object.keys(all[0]!.record)
    return {
      ...{ page: 1, headers, above: [], ocr: false },
      cols: headers.map((label, at) => ({ label, x0: at * WIDTH, x1: at * WIDTH + WIDTH / 2 })),
      rows: all.map(({ record }) => headers.map(header => textOf(record[header]))),
      lines: all.map(({ line }) => line),
    }
  })
}

const dateCells = (record: Cells): string[] =>
  Object.entries(record).flatMap(([heading, cell]) => (/date/i.test(heading) ? [heading, textOf(cell)] : []))
