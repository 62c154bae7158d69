// Writes the shop's papers of a weld map package: a cut sheet for each spool with its weld maps, and the cut list.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { sideBySide } from '../../../base/kernel/common/turns.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import type { ExportedCutSheets } from '../common/exported.ts'
import type { WeldMapProject } from '../common/records.ts'
import { spoolSheets } from '../common/spool-sheets.ts'
import { numbered } from '../common/weld-numbers.ts'
import { cutSheetsPage, placeOf } from './cut-sheets.ts'
import { baseName, type ExportOptions } from './package-export.ts'
import { AT_A_TIME, mapBytesFor, type SheetMap } from './sheet-maps.ts'
import { readMaterials } from './weld-map-project.ts'

const { bindCutSheets } = inBackground<typeof import('./bind-cut-sheets.ts')>(
  import.meta.resolve('./bind-cut-sheets.ts'),
)
const { cutListXlsx } = inBackground<typeof import('./cut-list-workbook.ts')>(
  import.meta.resolve('./cut-list-workbook.ts'),
)

/** Reads bills of materials that nobody has read yet into the project's drawings. */
export async function exportCutSheets(
  project: WeldMapProject,
  outDir: string,
  { onProgress = () => {} }: ExportOptions = {},
): Promise<ExportedCutSheets> {
  mkdirSync(outDir, { recursive: true })
  const rows = numbered(project)
  if (!rows.some(({ spool }) => spool))
    throw new Error('No spools yet — use Auto-spool (or type spool numbers on the joints) first.')

  for (const drawing of project.drawings.filter(({ excluded, bom, vector }) => !excluded && !bom && vector)) {
    onProgress(`Reading the bill of materials on ${drawing.number}`)
    await readMaterials(drawing).catch(() => Object.assign(drawing, { bom: [], cuts: [] }))
  }

  const sheets = spoolSheets(project, rows)
  const drawings = project.drawings.filter(({ id }) => sheets.some(({ drawingIds }) => drawingIds.includes(id)))
  const maps: Record<string, SheetMap> = {}
  await sideBySide(AT_A_TIME, drawings, async drawing => {
    onProgress(`Weld map for ${drawing.number}`)
    // A cut sheet is of use without its map too.
    const map = await mapBytesFor(project, drawing, rows).catch(() => undefined)
    if (map) maps[drawing.id] = map
  })

  onProgress('Writing the cut sheets')
  const { client, company } = project.settings
  const base = join(outDir, baseName(project))
  const pdf = `${base}_Spool-Cut-Sheets.pdf`
  const xlsx = `${base}_Spool-Cut-List.xlsx`
  const printed = await renderPdf(cutSheetsPage(sheets, { project: project.name, client, company }), false, true)
  const spools = sheets.map(({ drawingIds }, at) => {
    return { place: placeOf(at), maps: drawingIds.flatMap(id => maps[id]?.bytes ?? []) }
  })
  await bindCutSheets(pdf, printed, spools, company || 'Tolvex')
  await cutListXlsx(sheets, { title: `${client && `${client} - `}${project.name} - Spool Cut List` }, xlsx)
  return {
    pdf,
    xlsx,
    spools: sheets.length,
    confirm: sheets.filter(({ shared }) => shared).length,
    noBom: sheets.filter(({ hasBom }) => !hasBom).length,
  }
}
