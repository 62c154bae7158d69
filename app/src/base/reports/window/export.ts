// Registers as Excel workbooks: one at a time, or all of them in the QC workbook.
import type { WrittenJson } from '../../desktop/common/bridge.ts'
import { today } from '../../kernel/common/days.ts'
import type { ExportedSheet, SheetRow } from '../../kernel/common/records.ts'
import type { Steps } from '../../kernel/common/steps.ts'
import { proj } from '../../kernel/window/database.ts'
import { askHostToWrite } from '../../kernel/window/host.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { finish } from '../../kernel/window/steps.ts'
import { writeJson } from '../../kernel/window/written-json.ts'
import { showFailure, toast } from '../../page/toast.ts'
import { exportName } from '../common/file-name.ts'

/** Asks where to save, and answers when the workbook is written or the user has cancelled. */
export async function exportX(what: string, sheets: ExportedSheet[]): Promise<void> {
  const { name: project, client } = proj()
  const suggestedName = exportName(project, what, today(), 'xlsx')
  try {
    const json: WrittenJson = []
    await finish(writeSheets(sheets, json), () => false)
    const path = await askHostToWrite('export:xlsx', json, { suggestedName, project, client })
    if (path) toast('Exported')
  } catch (failure) {
    showFailure(`Could not export ${what}: ${(failure as Error).message}`)
  }
}

function* writeSheets(sheets: readonly ExportedSheet[], to: WrittenJson): Steps<void> {
  const write = (text: string) => to.push(new TextEncoder().encode(text))
  for (const [at, sheet] of sheets.entries()) {
    write(at > 0 ? ',' : '[')
    yield* writeJson({ ...sheet, rows: wholeRows(sheet) }, to)
  }
  write(']')
}

function* wholeRows({ rows }: ExportedSheet): Generator<SheetRow> {
  let isEmpty = true
  for (const row of rows) {
    isEmpty = false
    yield withEveryColumn(row)
  }
  if (isEmpty) yield { Note: 'No records' }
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
export function offerExport(action: string, label: string, what: string, sheets: () => ExportedSheet[]): void {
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
