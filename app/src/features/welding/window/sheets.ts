// The welding registers as rows of a workbook, as a client or auditor reads them.
import type { ExportedSheet, SheetRow } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { allFlags, flagsFor } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { offerExport } from '../../../base/reports/window/export.ts'
import { fmtOd, npsOfRec, odOfRec, showWhole } from '../../../trade/pipe-sizes.ts'
import { ndeRules } from '../common/nde-rules.ts'
import { tierName } from '../common/progressive.ts'
import { examText } from '../common/results.ts'
import { type ContinuityRow, continuityRows } from './continuity-rows.ts'
import { isMetric, lengthLabel, showWall } from './size-unit.ts'
import { weldsById, weldsInOrder } from './weld-list.ts'

/** Not grouped: every finding has its own row. */
const flagRows = (): SheetRow[] =>
  allFlags().map(flag => ({
    Severity: flag.severity.toUpperCase(),
    Category: flag.category,
    Weld: flag.weldNo ?? '',
    Drawing: weldsById().get(flag.weldId ?? '')?.drawing ?? '',
    Issue: flag.message,
  }))

/**
 * Yields one row at a time, so the rows are worked out only as the export reads them, and from the
 * data of that moment.
 */
function* logRows(): Generator<SheetRow> {
  allFlags()
  // Set up once for the project and then asked for each weld.
  const ruleOf = ndeRules(proj())
  // Grouped once, so that the photos are not searched again for every weld. A weld without photos
  // has no group, and its cell stays empty instead of showing 0.
  const photos = Map.groupBy(db.photos, ({ weldId }) => weldId)
  for (const weld of weldsInOrder()) {
    // The exclusion columns come from this rule and not from the weld's own mark, so a joint left
    // out by a joint-type rule is shown as excluded, too.
    const rule = ruleOf(weld)
    // Method and selection are filled only for selected welds, since a weld can carry a method
    // without being selected. The headings for diameter and thickness come from lengthLabel, so
    // nothing should look these columns up by a fixed name.
    yield {
      'Weld No': weld.weldNo,
      Drawing: weld.drawing,
      Sheet: weld.sheet,
      System: weld.system,
      Spool: weld.spool,
      'Line Class': weld.lineClass,
      'Size (NPS)': npsOfRec(weld) === undefined ? '' : showWhole(weld),
      [lengthLabel('OD (in)')]: fmtOd(odOfRec(weld), isMetric()),
      [lengthLabel('Thickness')]: showWall(weld.thk),
      'P-No': weld.pNo,
      Material: weld.material,
      'Heat No 1 (Pipe)': weld.heat1,
      'Heat No 2 (Fitting)': weld.heat2,
      'Joint Type': weld.jointType,
      WPS: weld.wps,
      'Welder(s)': weld.welders,
      'Weld Date': weld.weldDate,
      'Fit-up': weld.fitUp,
      'Fit-up Date': weld.fitUpDate,
      Visual: weld.visual,
      'Visual Date': weld.visualDate,
      'Visual Reject Reason': weld.visualReason,
      'NDE Selected': weld.ndeSelected ? 'Yes' : '',
      'NDE Method': weld.ndeSelected ? weld.ndeMethod : '',
      Selection: weld.ndeSelected ? tierName(weld.ndeTier) : '',
      'NDE Excluded': rule.excluded ? 'Yes' : '',
      'Exclusion Reason': rule.excluded ? rule.reason : '',
      'NDE Result': weld.ndeResult,
      'NDE Report': weld.ndeReport,
      'Additional NDE': (weld.exams ?? []).map(examText).join('; '),
      'NDE Date': weld.ndeDate,
      Hold: weld.hold ? 'HOLD' : '',
      Notes: weld.notes,
      Photos: photos.get(weld.id)?.length,
      'QC Flags': flagsFor(weld.id)
        .map(flag => flag.message)
        .join(' | '),
    }
  }
}

/**
 * A welder takes as many rows as continuityRows gives for him, with his stamp, name and company
 * repeated on each.
 */
const welderRows = (): SheetRow[] =>
  db.welders.flatMap(welder =>
    continuityRows(welder).map(row => ({
      Stamp: welder.stamp,
      Name: welder.name,
      Company: welder.company,
      Process: row.process,
      'WPQ No': row.wpqNo,
      'Max Thk': row.maxThk,
      'Diameter Qualified': row.diaQual,
      Positions: row.positions,
      'F-No': row.fNo,
      Qualified: row.qualDate,
      'Last Activity': row.last,
      'Continuity Due': row.due,
      Status: statusWord(row),
      'WPQ File': row.docName,
    })),
  )

/**
 * The first case that applies wins, so a suspended welder reads SUSPENDED even if his continuity
 * has lapsed as well. A missing `left` counts as 0, and 0 is still Current; only a negative value
 * such as -1 is LAPSED.
 */
const statusWord = ({ suspended, unknown, left = 0 }: ContinuityRow): string =>
  suspended ? 'SUSPENDED' : unknown ? 'No test date' : left < 0 ? 'LAPSED' : 'Current'

/**
 * toSorted orders a copy by date and leaves the stored entries in their own order.
 */
const contRows = (): SheetRow[] =>
  db.continuity
    .toSorted((a, b) => plainOrder(a.date, b.date))
    .map(({ date, stamp, process, ref, source }) => ({
      Date: date,
      Stamp: stamp,
      Process: process,
      'Job / Reference': ref,
      Source: source,
    }))

/**
 * These rows go into the workbook alone; the procedures have no export button in this list.
 */
const wpsRows = (): SheetRow[] =>
  db.wps.map(row => ({
    'WPS No': row.number,
    Rev: row.revision,
    Process: row.process,
    'P-Nos': row.pNos,
    'Min Thk': row.thkMin,
    'Max Thk': row.thkMax,
    'Diameter Qualified': row.diaQual,
    'F-No': row.fNo,
    Positions: row.positions,
    Filler: row.fillers,
    'Min Preheat (F)': row.preheat,
    PWHT: row.pwht,
    PQR: row.pqr,
    'WPS File': row.docName,
  }))

/**
 * The last member is a function, so a sheet is made when it is exported and not when the app
 * starts. The position of the first two entries counts: installSheets takes them as flags and log.
 */
const SHEETS: [action: string, label: string, what: string, sheet: () => ExportedSheet][] = [
  ['export-flags', 'Flag report', 'QC flags', () => ({ name: 'QC Flags', rows: flagRows() })],
  ['export-log', 'Weld log', 'Weld log', () => ({ name: 'Weld Log', rows: logRows(), onlyFilled: true })],
  [
    'export-welders',
    'Welder continuity',
    'Welder continuity',
    () => ({ name: 'Welder Continuity', rows: welderRows() }),
  ],
  ['export-cont', 'Continuity log', 'Continuity log', () => ({ name: 'Continuity Log', rows: contRows() })],
]

export function installSheets(): void {
  // The workbook begins with the flags, the buttons with the log.
  const [flags, log, ...others] = SHEETS
  // Swaps the first two for the buttons and keeps the rest in order. Each button exports a
  // workbook of its single sheet.
  for (const [action, label, what, sheet] of [log!, flags!, ...others])
    offerExport(action, label, what, () => [sheet()])
  // Adds a function and not finished sheets, so a full export reads the data at that time. It
  // keeps the order of the list, flags first, and ends with the WPS register.
  EXT.sheets.push(() => [...SHEETS.map(([, , , sheet]) => sheet()), { name: 'WPS Register', rows: wpsRows() }])
  command({ name: 'export-log', label: 'Export weld log to Excel', icon: 'data', place: 120 })
}
