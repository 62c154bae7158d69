// Writes the weld map package that goes to the client: a marked-up map of each sheet, a cover sheet, all of them in
// one PDF, and the weld log.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { sideBySide } from '../../../base/kernel/common/turns.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import type { ExportedPackage } from '../common/exported.ts'
import { buildNotes, coverInfo, legendLines, rangeOf } from '../common/package-texts.ts'
import type { WeldMapDrawing, WeldMapProject } from '../common/records.ts'
import { sizesOf } from '../common/spools.ts'
import { type NumberedRow, numbered } from '../common/weld-numbers.ts'
import { coverSheet } from './cover-sheet.ts'
import { AT_A_TIME, markInBackground, tagOf } from './sheet-maps.ts'

const { mergeFiles } = inBackground<typeof import('./merge-package.ts')>(import.meta.resolve('./merge-package.ts'))
const { weldLogXlsx } = inBackground<typeof import('./weld-log-workbook.ts')>(
  import.meta.resolve('./weld-log-workbook.ts'),
)

export interface ExportOptions {
  onProgress?(text: string): void
}

export async function exportPackage(
  project: WeldMapProject,
  outDir: string,
  { onProgress = () => {} }: ExportOptions = {},
): Promise<ExportedPackage> {
  mkdirSync(join(outDir, 'maps'), { recursive: true })
  const rows = numbered(project)
  const { settings } = project
  const sheets = project.drawings
    .filter(({ excluded }) => !excluded)
    .map(drawing => ({ drawing, rows: rows.filter(({ drawingId }) => drawingId === drawing.id) }))

  const names = ownNames(sheets.map(({ drawing }) => safe(drawing.number)))
  const maps = names.map(name => join(outDir, 'maps', `${name}_WELD-MAP.pdf`))
  const report = await sideBySide(AT_A_TIME, sheets, async ({ drawing, rows }, at) => {
    const { number } = drawing
    onProgress(`Placing markups on ${number} (${at + 1} of ${sheets.length})`)
    const tags = rows.map(row => tagOf(row, row.label2))
    const marking = markInBackground(drawing, tags, settings, legendLines(settings, drawing, rows))
    const { bytes, ...map } = await marking.catch(({ message }) => {
      throw new Error(`${number}: ${message}`)
    })
    writeWhole(maps[at]!, bytes)
    return { drawing: number, joints: rows.length, ...map }
  })

  const base = join(outDir, baseName(project))
  onProgress('Building the cover sheet')
  const info = coverInfo(project, rows)
  const cover = `${base}_Cover.pdf`
  writeWhole(cover, await coverSheet(info, sheets[0]?.drawing))

  onProgress('Merging the package')
  const whole = `${base}_Weld-Map-Package.pdf`
  await mergeFiles(whole, [cover, ...maps], { title: info.title, author: info.brand })

  onProgress('Writing the weld log')
  const log = `${base}_Weld-Log.xlsx`
  await weldLogXlsx(
    {
      logTitle: settings.client ? `${settings.client} - Weld Log` : 'Weld Log',
      header: headerOf(project),
      recordColumns: settings.recordColumns,
      notes: buildNotes(project, rows),
    },
    rows,
    sheets.map(({ drawing, rows }) => registerRow(drawing, rows)),
    log,
  )
  return { package: whole, cover, maps, log, rows: rows.length, report }
}

const safe = (name: string): string => name.replace(/[^\p{L}\p{M}\p{N}_.-]+/gu, '_').slice(0, 80)

/** Begins the name of every file of the project. */
export const baseName = ({ name, settings: { client } }: WeldMapProject): string =>
  safe(client ? `${client}_${name}` : name)

/** Sheets of one drawing share its number: each next one gets a number of its own. */
function ownNames(names: string[]): string[] {
  const taken = new Set<string>()
  return names.map(name => {
    let own = name
    // Some systems take Iso-1 and ISO-1 for one file.
    for (let count = 2; taken.has(own.toLowerCase()); count++) own = `${name}_${count}`
    taken.add(own.toLowerCase())
    return own
  })
}

function headerOf({ settings: { client, owner, site, system, code } }: WeldMapProject): string {
  const named = (name: string, value: string) => value && `${name}: ${value}`
  return [named('Client', client), named('Owner', owner), site, named('System', system), named('Code', code)]
    .filter(Boolean)
    .join('  |  ')
}

const registerRow = ({ number, rev, sheetLabel, spools, fileName }: WeldMapDrawing, rows: NumberedRow[]) => ({
  drawing: number,
  rev,
  sheet: sheetLabel || '1 of 1',
  spools: [...new Set([...(spools ?? []), ...rows.map(({ spool }) => spool)])].filter(Boolean),
  range: rangeOf(rows),
  sizes: sizesOf(rows).join(', '),
  file: fileName,
})
