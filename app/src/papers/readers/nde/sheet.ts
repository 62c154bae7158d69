// Reads an NDE log kept in a spreadsheet: one entry for each row that names a weld.
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { toISO } from '../dates.ts'
import { isMeasured, type Measured, measurementReader, together } from '../measurements/measured.ts'
import { isWrittenOnce } from '../sheets/drawing-rows.ts'
import { columnsByCells } from './columns-by-cells.ts'
import { examinationsOf } from './columns-of-methods.ts'
import { withDrawingColumn } from './drawing-column.ts'
import { isFooterOf, repairedResult, verdictOfViews } from './findings.ts'
import { type KnownWeld, type Where, weldFinder, weldPrefixes } from './known-welds.ts'
import { legendOf } from './legend.ts'
import { withLettersOfReport } from './letters-of-report.ts'
import { detectMethod, type NdeMethod } from './methods.ts'
import { onOneSheet } from './one-sheet.ts'
import { otherDrawing, withoutNamesakes } from './other-drawing.ts'
import { headingInEnglish } from './other-languages.ts'
import { placeReader } from './places.ts'
import { columnFor, drawingColumn, resultColumns, sheetColumn, spoolColumn, statedColumns } from './result-columns.ts'
import { verdictOfRow } from './row-verdict.ts'
import { weldsNamed } from './running-text.ts'
import { standing, type Verdict, verdictOf } from './verdicts.ts'
import { weldsOfCell } from './weld-cell.ts'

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

/** An entry while it is read: with all that its rows say of the result. */
interface Row {
  entry: Omit<NdeSheetEntry, 'result' | 'pending'>
  where: Pick<Where, 'sheet' | 'spool'>
  verdict: Verdict
  view: string
  measured: Measured
}

/** What stands above the table, and holds for all of its rows. */
interface SheetTitle {
  method: NdeMethod | ''
  text: string
  /** What its letters mean, where the table does not say it itself. */
  legend?: ReadonlyMap<string, Verdict>
}

/** Takes records keyed by the header cells' texts, also of several sheets with headers of their own. */
export const parseNDESheet = (
  records: readonly Record<string, unknown>[] | null | undefined,
  known: readonly KnownWeld[] = [],
  title: SheetTitle = { method: '', text: '' },
  isUsuallyDayFirst = false,
): NdeSheet => withLettersOfReport(known, numbered => sheetOn(numbered, records, title, isUsuallyDayFirst))

function sheetOn(
  known: readonly KnownWeld[],
  records: readonly Record<string, unknown>[] | null | undefined,
  title: SheetTitle,
  isUsuallyDayFirst: boolean,
): NdeSheet {
  const prefixes = weldPrefixes(known)
  const legend = title.legend ?? legendOf([title.text, ...(records ?? []).flatMap(explained)].join('\n'))
  const isDayFirst = daysComeFirst((records ?? []).flatMap(dateCells), isUsuallyDayFirst)
  const partsOf = remember((headers: string) => examinationsOf(JSON.parse(headers)))
  // "Interpreted by   Omar Said" below the table stands in its columns.
  const below = (records ?? []).filter(record => !isFooterOf(record))
  const { notes = [], ofWelds = [] } = Object.groupBy(below, record => (isNote(record) ? 'notes' : 'ofWelds'))
  const byRecord = ofWelds.map(record => partsOf(headersOf(record))(record))
  const tables = Map.groupBy(
    byRecord.flat().map(({ row }) => row),
    headersOf,
  )
  const { findDrawing } = placeReader(known)
  const isDrawing = (cell: string) => {
    const { drawing, rest } = findDrawing(cell)
    return drawing !== '' && !/\d/.test(rest)
  }
  const readerOf = remember((method: NdeMethod | '') =>
    recordReader(tables, isDayFirst, method || title.method, title.text, legend, isDrawing),
  )
  const ofRecords = byRecord.map(parts => {
    const read = parts.map(({ method, row }) => ({ method, row: readerOf(method)(row) }))
    // "Repair" under Remarks is about the method that rejects the weld, and leaves the others as they are.
    const isExplained = read.some(({ row }) => row.verdict === 'Reject')
    return isExplained && read.length > 1
      ? parts.map(({ method, row }) => ({ method, row: readerOf(method)(row, true) }))
      : read
  })
  const examinations = ofRecords.flatMap((parts, at) =>
    parts.map((part, index) => ({
      ...part,
      isLegend: explained(ofWelds[at]!).length > 0,
      isOther: index === 0 && headersOf(ofWelds[at]!) !== headersOf(ofWelds[at - 1] ?? {}),
    })),
  )
  withSpools(
    ofRecords.map(parts => parts.flatMap(({ row }) => (row.entry.weldNo ? row : []))).filter(rows => rows.length),
  )
  const rows: Row[] = []
  let above: Row[] = []
  for (const { method, row, isOther, isLegend } of examinations) {
    row.entry.method ||= method
    // "Result   Accept   Reject" on a sheet of its own lists what may be chosen.
    if (isOther) above = []
    const { weldNo } = row.entry
    if (weldNo) {
      // One more film of it, below a drawing whose cell is merged.
      row.entry.drawing ||= above.find(({ entry }) => entry.weldNo === weldNo)?.entry.drawing ?? ''
      const several = weldsOfCell(weldNo, prefixes)
      above = (several.length > 1 ? several : [weldNo]).map(weldNo => ({ ...row, entry: { ...row.entry, weldNo } }))
      rows.push(...above)
    } else if (above.some(({ entry }) => entry.method && row.entry.method && entry.method !== row.entry.method)) {
      // Its cell is merged with the one above.
      above = above.map(({ entry: { weldNo, drawing } }) => ({ ...row, entry: { ...row.entry, weldNo, drawing } }))
      rows.push(...above)
    } else if (!isLegend && (row.verdict || isMeasured(row.measured))) {
      // One more view of the weld above; of several welds nobody can tell whose.
      const verdict = above.length === 1 || row.verdict === 'Accept' ? row.verdict : 'Unclear'
      for (const weld of above) {
        weld.verdict = standing(weld.verdict, verdict)
        weld.measured = together([weld.measured, row.measured])
      }
    }
  }
  const rejected = new Set(
    notes.flatMap(note =>
      weldsNamed(cellsIn(note).find(Boolean)!, prefixes).flatMap(({ token, result }) =>
        result === 'Reject' ? weldKey(token) : [],
      ),
    ),
  )
  for (const row of rows)
    if (rejected.has(weldKey(row.entry.weldNo))) row.verdict = row.verdict === 'Accept' ? 'Unclear' : 'Reject'
  return matched(rows, known, title.text)
}

/** A spool that stands beside the first of its welds alone is that of the others, too. `welds`: each with its examinations. */
function withSpools(welds: readonly Row[][]): void {
  if (!isWrittenOnce(welds.map(([first]) => first!.where.spool ?? ''))) return
  let spool: string | undefined
  for (const { where } of welds.flat()) where.spool = spool = where.spool || spool
}

/** "FW-110 rejected, all other welds accepted." alone in its row, but for the drawing that holds for all of them. */
function isNote(record: Readonly<Record<string, unknown>>): boolean {
  const [only = '', ...others] = cellsIn(record).filter(Boolean)
  return others.length < 2 && others.every(other => verdictOf(other) === 'Unclear') && /^\S+(?: \S+){3}/.test(only)
}

/** What stands above the table may tell on which drawings its welds are. */
function matched(all: Row[], known: readonly KnownWeld[], title: string): NdeSheet {
  const findWeld = weldFinder(known)
  const { findDrawing, placesIn } = placeReader(known)
  const above = title
    .split('\n')
    // "Plano" in the cell before "REC-01" tells what it is.
    .flatMap((line, at, lines) => findDrawing(`${headingInEnglish(lines[at - 1] ?? '')}   ${line}`).drawing || [])
    .join(', ')
  // Of "M-505 (pumps), M-506" above the table each row may have the first alone.
  const named = new Set(all.map(({ entry }) => entry.drawing))
  const isFromTitle = named.size === 1 && above.toUpperCase().includes([...named][0]!)
  const read = all.map(row => {
    const { weldNo, drawing } = row.entry
    const where = { ...row.where, drawings: [isFromTitle ? '' : drawing, above].filter(Boolean) }
    const isLogged = drawing !== '' && placesIn(drawing) !== undefined
    const part = `${where.sheet} ${where.spool}`
    return { ...row, token: weldNo, drawing: drawing || above, part, isLogged, weld: findWeld(weldNo, where) }
  })
  const found = withoutNamesakes(onOneSheet(read, known))
  const rows = withoutOverruled(found).map(({ entry, weld, ...row }) => {
    return {
      ...entry,
      ...row.measured,
      ...resultOf(row.token, row.verdict, weld),
      weldId: weld.id,
      weldNo: weld.weldNo ?? '',
      drawing: weld.drawing ?? '',
    }
  })
  const others = found.filter(({ weld }) => !weld)
  const drawings = all.map(({ entry }) => `Drawing: ${entry.drawing}`).join('\n')
  return {
    rows,
    unmatched: others.map(({ entry, token, verdict }) => ({ ...entry, ...resultOf(token, verdict) })),
    otherDrawing: rows.length > 0 ? otherDrawing(drawings, [], known, rows) : '',
  }
}

function resultOf(token: string, verdict: Verdict, weld?: KnownWeld): Pick<NdeSheetEntry, 'result' | 'pending'> {
  const result = verdict === 'Unclear' || verdict === 'Retake' ? '' : repairedResult(token, verdict, weld)
  return { result, pending: result === '' }
}

/** "A = accepted, R = rejected" may stand below the table. */
const explained = (record: Record<string, unknown>): string[] =>
  Object.values(record).flatMap(cell => (/\w ?=/.test(String(cell)) ? String(cell) : []))

const headersOf = (record: Readonly<Record<string, unknown>>): string => JSON.stringify(Object.keys(record))

const cellsIn = (record: Readonly<Record<string, unknown>>): string[] =>
  Object.values(record).map(cell => String(cell ?? '').trim())

const dateCells = (record: Record<string, unknown>): string[] =>
  Object.entries(record).flatMap(([heading, cell]) => (/date/i.test(heading) ? [heading, String(cell ?? '')] : []))

/** `tables`: all rows by their headers, as what stands in a column may tell what it holds. */
function recordReader(
  tables: ReadonlyMap<string, readonly Readonly<Record<string, unknown>>[]>,
  isDayFirst: boolean,
  method: NdeMethod | '',
  title: string,
  legend: ReadonlyMap<string, Verdict>,
  isDrawing: (cell: string) => boolean,
): (record: Readonly<Record<string, unknown>>, withoutRemarks?: boolean) => Row {
  let headers: string[] = []
  let columns = sheetColumns(headers)
  let measuredIn = (_cells: readonly string[]): Measured => ({})
  return (record, withoutRemarks = false) => {
    const keys = Object.keys(record)
    if (keys.length !== headers.length || keys.some((key, at) => key !== headers[at])) {
      headers = keys
      const english = headers.map(headingInEnglish)
      const rows = (tables.get(headersOf(record)) ?? []).map(cellsIn)
      const parts = [{ headers: english, rows }]
      columns = columnsByCells(parts, withDrawingColumn(parts, sheetColumns(english), isDrawing), legend)
      const reader = measurementReader(method || detectMethod(headers.join('\n')), title)
      const inRow = reader?.inRow(english, columns.weld)
      // "Limit 200 HB" above the table holds for all of it.
      const { readings: _, ...common } = together(title.split('\n').map(line => reader?.inLine(line.split(/\s{2,}/))))
      measuredIn = cells => ({ ...common, ...inRow?.(cells) })
    }
    const cells = cellsIn(record)
    return {
      entry: {
        weldNo: cells[columns.weld] ?? '',
        drawing: (cells[columns.drawing] ?? '').toUpperCase(),
        reportNo: cells[columns.report] ?? '',
        date: toISO(inOneOrder(cells[columns.date] ?? '', isDayFirst)),
        method: methodOf(cells[columns.method] ?? '', headers[columns.method] ?? ''),
        technician: cells[columns.technician] ?? '',
      },
      where: { sheet: cells[columns.sheet], spool: cells[columns.spool] },
      verdict: verdictOfRow(cells, withoutRemarks ? { ...columns, remarks: [] } : columns, legend),
      view: cells[columns.view] ?? '',
      measured: measuredIn(cells),
    }
  }
}

/** A column named "Type" or "NDE" may hold something else than a method: there, only a known one counts. */
const methodOf = (cell: string, header: string) =>
  detectMethod(cell) || (/method/i.test(header) ? cell.toUpperCase() : '')

const METHOD = [/method/i, /\bnd[et]\b/i, /technique/i, /type/i]
/** "NDE Required" is no examination that was made. */
const NO_METHOD = /joint|weld|requir|extent/i

export const methodColumn = (headers: readonly string[]): number =>
  columnFor(headers, METHOD, header => !NO_METHOD.test(header))

function sheetColumns(headers: string[]) {
  const used = new Set<number>()
  const take = (patterns: RegExp[], never?: RegExp) => {
    const column = columnFor(headers, patterns, (header, index) => !used.has(index) && !never?.test(header))
    used.add(column)
    return column
  }
  const weld = take(
    [/\b(?:weld|joint|jt)\b\.?\s*(?:no|number|#|id)|^(?:weld|joint|jt)$/i, /weld(?!er|ing)|joint/i],
    /type|size|length|thk|process|date/i,
  )
  const drawing = drawingColumn(headers, weld)
  const results = resultColumns(headers, weld)
  for (const column of [drawing, ...statedColumns(results)]) used.add(column)
  return {
    weld,
    drawing,
    sheet: sheetColumn(headers),
    spool: spoolColumn(headers, drawing),
    ...results,
    date: take([/(?:exam|test|insp|nd[et]|report|\b[rump]t)\w*\s*date|date\s*of/i, /date/i, /^time$/i], /weld|fit/i),
    report: take([/(?:report|rpt)\s*(?:no|number|#)/i, /report|rpt/i, /^(?:pwht )?chart\b/i]),
    technician: take([/tech(?!ni(?:que|cal))|examiner|inspector/i]),
    method: take(METHOD, NO_METHOD),
  }
}

/** For one weld, method and report, or day where no report is named, a reject or an open question overrules a plain accept, in whatever order they stand. */
function withoutOverruled<Found extends Row & { token: string; weld: KnownWeld | undefined }>(found: readonly Found[]) {
  const rows = found.filter((row): row is Found & { weld: KnownWeld } => row.weld !== undefined)
  const examinations = Map.groupBy(rows, ({ weld, entry }) =>
    JSON.stringify([weld.id, entry.method, entry.reportNo || entry.date]),
  )
  const overruled = new Set<Row>()
  for (const views of examinations.values()) {
    const result = verdictOfViews(views)
    const isRepaired = (view: Found) => repairedResult(view.token, view.verdict, view.weld) === 'Repaired - Accept'
    const others = {
      Accept: ({ verdict }: Found) => verdict !== 'Accept',
      'Repaired - Accept': (view: Found) => !isRepaired(view) && views.some(isRepaired),
    }
    const isOther = others[result as keyof typeof others] ?? isPlainAccept
    for (const view of views) if (isOther(view)) overruled.add(view)
  }
  return rows.filter(row => !overruled.has(row))
}

const isPlainAccept = ({ token, weld, verdict }: { token: string; weld: KnownWeld; verdict: Verdict }) =>
  repairedResult(token, verdict, weld) === 'Accept'
