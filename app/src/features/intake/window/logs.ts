// Weld logs, registers and continuity logs, each imported with its own check of the columns.
import { db } from '../../../base/kernel/window/database.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { parseContinuityText } from '../../../papers/readers/continuity/lines.ts'
import { continuityTables } from '../../../papers/readers/continuity/tables.ts'
import type { ReaderSheet } from '../../../papers/readers/document.ts'
import type { SortedDocument } from '../common/channels.ts'
import { importLog } from './import-log.ts'
import { takeDocuments } from './kinds.ts'

/**
 * Offered by all four dialogs below in place of the PDF, Word and text that takeDocuments falls
 * back on.
 */
const TABLES = ['xlsx', 'xls', 'xlsm', 'csv', 'txt', 'pdf', 'docx']

/**
 * Files of one kind come as one list, while an import takes a single document. Each is awaited
 * before the next starts, so two imports never overlap; one that throws ends the loop, and the
 * documents after it are not taken.
 */
const oneByOne =
  (take: (document: SortedDocument) => Promise<void>) =>
  async (documents: readonly SortedDocument[]): Promise<void> => {
    for (const document of documents) await take(document)
  }

async function takeContinuity(document: SortedDocument): Promise<void> {
  // Only a document without any sheets property is read as print. An empty list of sheets is kept
  // as it is and ends in the message below.
  const sheets = document.sheets ?? sheetsInPrint(document)
  if (sheets.length === 0) showFailure(`${document.file}: no welder, process and date lines could be read`)
  else await importLog('continuity', { ...document, sheets })
}

/** The tables of a printed log, or else its lines as a table. */
function sheetsInPrint({ file, layout, text }: SortedDocument): ReaderSheet[] {
  const tables = continuityTables(layout, text)
  if (tables.length > 0) return tables
  // The stamps of all welders in the database, not of one project, are what the lines are read
  // against.
  const stamps = db.welders.map(({ stamp }) => stamp)
  const rows = parseContinuityText(text, stamps)
  // The keys of the first row become the headings, so every row needs the same keys in the same
  // order: rows {a: 1, b: 2} and {a: 3, b: 4} give [a, b], [1, 2], [3, 4].
  const [first] = rows
  // "log.pdf" gives the sheet name "Read from PDF", and a name without an extension "Read from
  // FILE".
  const extension = /\.(\w+)$/.exec(file)?.[1]?.toUpperCase() ?? 'FILE'
  return first
    ? [{ name: `Read from ${extension}`, aoa: [Object.keys(first), ...rows.map(row => Object.values(row))] }]
    : []
}

/**
 * The first argument is the kind that documents are sorted into and also names the upload action,
 * as in "weldlog-upload". The name passed to importLog is a separate one: "welds" for "weldlog",
 * "wps" for "wpslog".
 */
export function installLogs(): void {
  takeDocuments('weldlog', {
    name: 'weld log',
    screen: 'data',
    title: 'Import weld log',
    hasWelds: true,
    extensions: TABLES,
    take: oneByOne(document => importLog('welds', document)),
  })
  takeDocuments('wpslog', {
    name: 'WPS register',
    screen: 'wps',
    title: 'Import WPS register',
    isNamedByWelds: true,
    extensions: TABLES,
    take: oneByOne(document => importLog('wps', document)),
  })
  takeDocuments('wpqlog', {
    name: 'WPQ register',
    screen: 'welders',
    title: 'Import WPQ log',
    isNamedByWelds: true,
    extensions: TABLES,
    take: oneByOne(document => importLog('wpq', document)),
  })
  takeDocuments('continuity', {
    name: 'continuity log',
    screen: 'welders',
    title: 'Import continuity log',
    extensions: TABLES,
    take: oneByOne(takeContinuity),
  })
}
