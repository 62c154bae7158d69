// Registers as Excel workbooks: one at a time, or all of them in the QC workbook.
import type { Sheet, SheetRow } from '../../kernel/common/records.ts'
import { proj } from '../../kernel/window/database.ts'
import { today } from '../../kernel/window/ids.ts'
import { qc } from '../../kernel/window/qc.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { showFailure, toast } from '../../page/toast.ts'
import { contRows, flagRows, logRows, welderRows, wpsRows } from '../../welding/window/sheets.ts'

/** Asks where to save, and answers when the workbook is written or the user has cancelled. */
export async function exportX(what: string, sheets: Sheet[]): Promise<void> {
  const { name: project, client } = proj()
  const name = project.replace(/[^\w\- ]/g, '').trim()
  const filled = sheets.map(({ name, rows }) => ({
    name,
    rows: rows.length > 0 ? rows.map(withEveryColumn) : [{ Note: 'No records' }],
  }))
  const suggestedName = `${name} - ${what} ${today()}.xlsx`
  try {
    const path = await qc.exportXlsx({ suggestedName, sheets: filled, project, client })
    if (path) toast('Exported')
  } catch (failure) {
    showFailure(`Could not export ${what}: ${(failure as Error).message}`)
  }
}

/** An absent value would be lost on the way to the host, and its column with it. */
const withEveryColumn = (row: SheetRow): SheetRow =>
  Object.fromEntries(Object.entries(row).map(([heading, value]) => [heading, value ?? null]))

const SHEETS = {
  flags: (): Sheet => ({ name: 'QC Flags', rows: flagRows() }),
  log: (): Sheet => ({ name: 'Weld Log', rows: logRows() }),
  welders: (): Sheet => ({ name: 'Welder Continuity', rows: welderRows() }),
  continuity: (): Sheet => ({ name: 'Continuity Log', rows: contRows() }),
  wps: (): Sheet => ({ name: 'WPS Register', rows: wpsRows() }),
}

export function installExports(): void {
  Object.assign(EXT.actions, {
    'export-log': () => exportX('Weld log', [SHEETS.log()]),
    'export-flags': () => exportX('QC flags', [SHEETS.flags()]),
    'export-welders': () => exportX('Welder continuity', [SHEETS.welders()]),
    'export-cont': () => exportX('Continuity log', [SHEETS.continuity()]),
    'export-all': () =>
      exportX('QC workbook', [...Object.values(SHEETS).map(sheet => sheet()), ...EXT.sheets.flatMap(more => more())]),
  })
}
