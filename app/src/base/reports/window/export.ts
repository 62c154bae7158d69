// Registers as Excel workbooks: one at a time, or all of them in the QC workbook.
import { today } from '../../kernel/common/days.ts'
import type { Sheet, SheetRow } from '../../kernel/common/records.ts'
import { proj } from '../../kernel/window/database.ts'
import { askHost } from '../../kernel/window/host.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { showFailure, toast } from '../../page/toast.ts'
import { exportName } from '../common/file-name.ts'

/** Asks where to save, and answers when the workbook is written or the user has cancelled. */
export async function exportX(what: string, sheets: Sheet[]): Promise<void> {
  const { name: project, client } = proj()
  const filled = sheets.map(({ name, rows }) => ({
    name,
    rows: rows.length > 0 ? rows.map(withEveryColumn) : [{ Note: 'No records' }],
  }))
  const suggestedName = exportName(project, what, today(), 'xlsx')
  try {
    const path = await askHost('export:xlsx', { suggestedName, sheets: filled, project, client })
    if (path) toast('Exported')
  } catch (failure) {
    showFailure(`Could not export ${what}: ${(failure as Error).message}`)
  }
}

/** An absent value would be lost on the way to the host, and its column with it. */
function withEveryColumn(row: SheetRow): SheetRow {
  const whole = { ...row }
  for (const heading in whole) whole[heading] ??= null
  return whole
}

interface ExportButton {
  action: string
  label: string
}

/** The buttons of Import / export, in their order. */
export const exportButtons: ExportButton[] = []

/** A register that is exported as a workbook of its own. `what` stands in the file's name. */
export function offerExport(action: string, label: string, what: string, sheets: () => Sheet[]): void {
  EXT.actions[action] = () => exportX(what, sheets())
  exportButtons.push({ action, label })
}

export function installExports(): void {
  EXT.actions['export-all'] = () =>
    exportX(
      'QC workbook',
      EXT.sheets.flatMap(sheets => sheets()),
    )
}
