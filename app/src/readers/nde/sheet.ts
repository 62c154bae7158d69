// Reads an NDE log kept in a spreadsheet: one entry for each row that names a weld.
import type { Day } from '../../kernel/common/records.ts'
import type { ExamResult } from '../../welding/common/records.ts'
import { toISO } from '../dates.ts'
import { repairedResult } from './findings.ts'
import { type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { detectMethod } from './methods.ts'
import { columnFor, drawingColumn, resultColumns, resultOfRow } from './result-columns.ts'
import { standing } from './results.ts'
import { weldsOfCell } from './weld-cell.ts'

export interface NdeSheetEntry {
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

export interface NdeSheetRow extends NdeSheetEntry {
  weldId: string
}

export interface NdeSheet {
  rows: NdeSheetRow[]
  /** Welds that are not in the project's log. */
  unmatched: NdeSheetEntry[]
}

/** Takes records keyed by the header cells' texts, also of several sheets with headers of their own. */
export function parseNDESheet(
  records: readonly Record<string, unknown>[] | null | undefined,
  known: readonly KnownWeld[] = [],
): NdeSheet {
  const prefixes = weldPrefixes(known)
  const read = recordReader()
  const entries: NdeSheetEntry[] = []
  let above: NdeSheetEntry[] = []
  for (const record of records ?? []) {
    const row = read(record)
    if (row.weldNo) {
      const several = weldsOfCell(row.weldNo, prefixes)
      above = (several.length > 1 ? several : [row.weldNo]).map(weldNo => {
        return { ...row, weldNo, ...withResult(repairedResult(weldNo, row.result)) }
      })
      entries.push(...above)
    } else if (row.result) {
      // One more view of the weld above; of several welds nobody can tell whose.
      const one = above.length === 1
      for (const entry of above) Object.assign(entry, withResult(one ? standing(entry.result, row.result) : ''))
    }
  }
  return matched(entries, weldFinder(known))
}

function matched(entries: NdeSheetEntry[], findWeld: ReturnType<typeof weldFinder>): NdeSheet {
  const rows: NdeSheetRow[] = []
  const unmatched: NdeSheetEntry[] = []
  for (const entry of entries) {
    const weld = findWeld(entry.weldNo, entry.drawing)
    if (weld) rows.push({ ...entry, weldId: weld.id, weldNo: weld.weldNo ?? '', drawing: weld.drawing ?? '' })
    else unmatched.push(entry)
  }
  return { rows: withoutOverruled(rows), unmatched }
}

function recordReader(): (record: Record<string, unknown>) => NdeSheetEntry {
  let headers: string[] = []
  let columns = sheetColumns(headers)
  return record => {
    const keys = Object.keys(record)
    if (keys.length !== headers.length || keys.some((key, at) => key !== headers[at])) {
      headers = keys
      columns = sheetColumns(headers)
    }
    const cells = headers.map(header => String(record[header] ?? '').trim())
    return {
      weldNo: cells[columns.weld] ?? '',
      drawing: (cells[columns.drawing] ?? '').toUpperCase(),
      ...withResult(resultOfRow(cells, columns)),
      reportNo: cells[columns.report] ?? '',
      date: toISO(cells[columns.date]),
      method: methodOf(cells[columns.method] ?? '', headers[columns.method] ?? ''),
      technician: cells[columns.technician] ?? '',
    }
  }
}

const withResult = (result: ExamResult) => ({ result, pending: result === '' })

/** A column named "Type" or "NDE" may hold something else than a method: there, only a known one counts. */
const methodOf = (cell: string, header: string) =>
  detectMethod(cell) || (/method/i.test(header) ? cell.toUpperCase() : '')

function sheetColumns(headers: string[]) {
  const used = new Set<number>()
  const take = (patterns: RegExp[], never?: RegExp) => {
    const column = columnFor(headers, patterns, (header, index) => !used.has(index) && !never?.test(header))
    used.add(column)
    return column
  }
  const weld = take(
    [/\b(?:weld|joint)\s*(?:no|number|#|id)|^(?:weld|joint)$/i, /weld(?!er|ing)|joint/i],
    /type|size|length|thk|process|date/i,
  )
  const drawing = drawingColumn(headers, weld)
  const results = resultColumns(headers, weld)
  for (const column of [drawing, results.accept, results.reject, ...results.results]) used.add(column)
  return {
    weld,
    drawing,
    ...results,
    date: take([/(?:exam|test|insp|nd[et]|report|\b[rump]t)\w*\s*date|date\s*of/i, /date/i], /weld|fit/i),
    report: take([/(?:report|rpt)\s*(?:no|number|#)/i, /report|rpt/i]),
    technician: take([/tech(?!ni(?:que|cal))|examiner|inspector/i]),
    method: take([/method/i, /nde/i, /type/i], /joint|weld/i),
  }
}

/** For one weld, method and report a reject overrules a plain accept, in whatever order they stand. */
function withoutOverruled(rows: NdeSheetRow[]): NdeSheetRow[] {
  const examination = (row: NdeSheetRow) => JSON.stringify([row.weldId, row.method, row.reportNo])
  const rejected = new Set(rows.filter(row => row.result !== '' && row.result !== 'Accept').map(examination))
  return rows.filter(row => row.result !== 'Accept' || !rejected.has(examination(row)))
}
