// What weld maps and weld log do not agree on, as an Excel workbook with room to note how each was resolved.
import type { CheckResult, Finding } from '../common/weld-log-check.ts'
import { addTitledTable, newWeldMapWorkbook, saveWorkbook } from './styled-workbook.ts'

/**
 * The rows in `discrepancyXlsx` give their cells in this order, so a column that is added or moved
 * here has to move there as well. They end with the finding: `Resolution` has no cell of its own
 * and stays blank for the user to fill in.
 */
const COLUMNS = [
  { header: 'Severity', width: 10 },
  { header: 'Check', width: 18 },
  { header: 'Drawing', width: 30 },
  { header: 'Weld no. (map)', width: 14 },
  { header: 'Weld no. (log)', width: 14 },
  { header: 'Log row', width: 9 },
  { header: 'Finding', width: 80, wraps: true },
  { header: 'Resolution', width: 30 },
]

/**
 * Keyed by the severity of a finding, so the type checker asks for an entry here as soon as a new
 * severity is added.
 */
const COLORS: Record<Finding['sev'], string> = {
  high: 'FFF8D7D2',
  medium: 'FFFFF1D6',
  low: 'FFEFF3F7',
  info: 'FFFFFFFF',
}

interface CheckMeta {
  title?: string
  /** Name of the weld map project. */
  project: string
  /** Name of the weld log. */
  source: string
  /** Of the kinds of findings. */
  labels: Partial<Record<Finding['type'], string>>
}

export async function discrepancyXlsx(
  { issues, summary, mapJoints, logRows, matched, matchedBy }: CheckResult,
  { title, project, source, labels }: CheckMeta,
  file: string,
): Promise<string> {
  const book = await newWeldMapWorkbook()
  const { missing, extra, mismatch, duplicates } = summary
  const joints = `${mapJoints} joints on the weld maps, ${logRows} welds in the log, ${matched} matched (by ${matchedBy}).`
  const counts = `Missing from log: ${missing}. Not on weld map: ${extra}. Mismatches: ${mismatch}. Duplicates: ${duplicates}.`
  // With the header in row 6, the first finding lands in row 7; the lines above it hold the title
  // and the two lines of `about`.
  addTitledTable(book, {
    name: 'Discrepancies',
    title: title || 'Weld Map vs Weld Log - Discrepancy Report',
    about: [
      { text: `Weld map: ${project}   |   Weld log: ${source}   |   Checked ${new Date().toLocaleString()}` },
      { text: `${joints} ${counts}`, isBold: true },
    ],
    columns: COLUMNS,
    headerRow: 6,
    rows: issues.map(({ sev, type, drawing, mapWeld, logWeld, logRow, msg }) => [
      sev.toUpperCase(),
      labels[type] ?? type,
      drawing,
      mapWeld,
      logWeld,
      logRow,
      msg,
    ]),
    // `row` counts the findings from 0, not the rows of the sheet, and finds its severity because
    // the rows were mapped from `issues` in the same order. Column 0 alone, the severity, gets a
    // color.
    fill: (row, column) => (column === 0 ? (COLORS[issues[row]!.sev] ?? COLORS.info) : undefined),
  })
  return saveWorkbook(book, file)
}
