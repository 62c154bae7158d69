/*
 * Exports whole weld map projects to disk and reads the PDFs and workbooks back, so that drawing
 * reader, numbering, exports and log check are tested together. `readProject` prepares two
 * generated sheets by adding, detecting and spooling them, in that order; the tests for edge cases
 * build small projects by hand. The files share one temporary folder, where each export that is
 * meant to succeed writes to a subfolder of its own.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { test } from 'node:test'
import { PDFDocument } from '@cantoo/pdf-lib'
import { read, utils } from '@e965/xlsx'
import { readPdfText } from '../../../papers/documents/host/pdf-text.ts'
import { readPdf } from '../../../papers/isometrics/host/read-pages.ts'
import { drawnSheet } from '../../../papers/isometrics/testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../../../papers/isometrics/testing/house-styles.ts'
import type { WeldMapProject } from '../common/records.ts'
import { autoSpool } from '../common/spools.ts'
import { compare, TYPE_LABEL } from '../common/weld-log-check.ts'
import { readTable } from '../common/weld-log-table.ts'
import { numbered } from '../common/weld-numbers.ts'
import { drawing, joint } from '../testing/weld-map-project.ts'
import { exportCutSheets } from './cut-sheet-export.ts'
import { discrepancyXlsx } from './discrepancy-workbook.ts'
import { exportPackage } from './package-export.ts'
import { addIsoFile, detectDrawing, newProject } from './weld-map-project.ts'

const folder = mkdtempSync(join(tmpdir(), 'weld-maps-'))

/** Two sheets of one drawing, read and spooled. */
async function readProject(): Promise<WeldMapProject> {
  const project = newProject('Area 7')
  // The client's name has letters from beyond Western Europe, which the cover and the file name of
  // the package are checked for later.
  Object.assign(project.settings, { client: 'Zakłady Łódź', recordColumns: 'weld' })
  const style = HOUSE_STYLES.find(({ name }) => name === 'large-sheet')!
  for (const seed of [1, 2]) {
    const file = join(folder, `sheet ${seed}.pdf`)
    writeFileSync(file, (await drawnSheet(style, seed)).bytes)
    // One page gives one sheet, which is also added to `project`; the label and the detected
    // joints set below therefore end up in the project too.
    const [sheet] = await addIsoFile(project, file, join(folder, 'isos'))
    sheet!.sheetLabel = `${seed} of 2`
    await detectDrawing(project, sheet!)
  }
  // Needs the joints of both sheets, so it comes after the loop.
  autoSpool(project)
  return project
}

/**
 * Every sheet as rows of plain cells, counted from 0: index 6 is row 7 in Excel.
 */
const sheetsOf = (file: string) => {
  const book = read(readFileSync(file))
  return book.SheetNames.map(name => utils.sheet_to_json<unknown[]>(book.Sheets[name]!, { header: 1 }))
}

/**
 * One text per page, for up to 99 pages.
 */
const textOf = async (file: string) => (await readPdfText(file, 1, 99)).read

test('a package of isometrics becomes its maps, a cover, one PDF and a weld log that agrees with the maps', async () => {
  const project = await readProject()
  const rows = numbered(project)
  const heard: string[] = []
  const files = await exportPackage(project, join(folder, 'out'), { onProgress: text => heard.push(text) })
  // The order of the steps counts too: the maps have to exist before they are merged.
  assert.deepEqual(heard, [
    'Placing markups on ISO-74-PW-7869-01 (1 of 2)',
    'Placing markups on ISO-74-PW-7869-01 (2 of 2)',
    'Building the cover sheet',
    'Merging the package',
    'Writing the weld log',
  ])
  // Both sheets belong to the same drawing, so the second map gets a `_2` to keep it from
  // replacing the first.
  assert.deepEqual(
    files.maps.map(file => basename(file)),
    ['ISO-74-PW-7869-01_WELD-MAP.pdf', 'ISO-74-PW-7869-01_2_WELD-MAP.pdf'],
  )
  // The 4 joints of the first sheet and the 12 of the second make the total of 16 below, and put
  // W-005 to W-016 on the second sheet.
  assert.deepEqual(
    files.report.map(({ joints, unplaced, legend }) => [joints, unplaced, legend]),
    [
      [4, 0, true],
      [12, 0, true],
    ],
  )
  assert.equal(basename(files.package), 'Zakłady_Łódź_Area_7_Weld-Map-Package.pdf')
  // The cover is the first page of the merged file, followed by one page for each map.
  const [cover, ...maps] = await textOf(files.package)
  assert.equal(maps.length, 2)
  assert.match(cover!, /Zakłady Łódź/)
  assert.match(cover!, /W-005 to W-016/)

  const [log, register, notes] = sheetsOf(files.log)
  const table = readTable(log!)
  assert(table.ok, 'a weld log')
  // The exported log is read in again as if it were the user's and has to match the project
  // without a single finding.
  assert.deepEqual(compare(rows, table.rows).issues, [])
  assert.equal(log![4]!.at(-1), 'Remarks')
  const [total, check] = [register!.find(([name]) => name === 'Total'), register!.at(-1)]
  assert.deepEqual([total![4], check![4]], [16, 'OK'])
  assert.equal(notes![0]![0], 'Basis')

  const report = join(folder, 'report.xlsx')
  // Leaving out the first row of the log makes W-001 the weld that the maps have and the log
  // lacks.
  const result = compare(rows, table.rows.slice(1))
  await discrepancyXlsx(result, { project: project.name, source: 'log.xlsx', labels: TYPE_LABEL }, report)
  const [findings] = sheetsOf(report)
  // The header is in row 6, so index 6 is the first finding.
  assert.deepEqual(findings![6]!.slice(0, 4), ['HIGH', 'Missing from log', 'ISO-74-PW-7869-01', 'W-001'])
})

test('each spool has its cut sheet, followed by its maps', async () => {
  const project = await readProject()
  // Makes the first drawing look as if its materials had never been read; the export has to read
  // them and store them in the project.
  delete project.drawings[0]!.bom
  const out = await exportCutSheets(project, join(folder, 'shop'))
  const spools = new Set(numbered(project).map(({ spool }) => spool))
  assert.equal(out.spools, spools.size)
  assert(project.drawings[0]!.bom, 'it is read now')
  const pages = await textOf(out.pdf)
  // Each spool here takes two pages, its cut sheet and one map.
  assert.equal(pages.length, 2 * spools.size)
  assert.match(pages[0]!, /SPOOL CUT SHEET.*SP-001.*PIPE SMLS A106.*W-001/s)
  const [list, material, welds] = sheetsOf(out.xlsx)
  // Three rows come before the records on these sheets, which is also why index 3 is the first
  // material below.
  assert.deepEqual([list!.length, welds!.length], [3 + spools.size, 3 + 16])
  assert.equal(material![3]![2], 'Pipe')

  // Without spools there is nothing to cut, and the export has to say so instead of writing empty
  // papers.
  for (const { joints } of project.drawings) for (const joint of joints) delete joint.spool
  await assert.rejects(exportCutSheets(project, folder), /^Error: No spools yet/)
})

test('a sheet that cannot be read ends the export, and is named', async () => {
  const project = newProject('')
  // The drawing points to a file that does not exist; the error has to begin with the drawing's
  // name so that the user knows which one to look for.
  project.drawings.push(drawing('ISO-9', [joint('a')], { file: join(folder, 'gone.pdf') }))
  await assert.rejects(exportPackage(project, join(folder, 'gone')), /^Error: ISO-9: /)
})

test('a project without drawings or joints has its papers too', async () => {
  const project = newProject('')
  const { rows, package: file } = await exportPackage(project, join(folder, 'empty'))
  // No rows in the log, and a package that consists of the cover alone.
  assert.deepEqual([rows, (await textOf(file)).length], [0, 1])
  const blank = join(folder, 'blank.pdf')
  const document = await PDFDocument.create()
  document.addPage([800, 600])
  writeFileSync(blank, await document.save())
  // Now a drawing without joints on an empty page, whose size matches the one given here.
  project.drawings.push(drawing('ISO-1', [], { file: blank, width: 800, height: 600 }))
  const { maps } = await exportPackage(project, join(folder, 'blank'))
  // With no joints there are no circles, leaders or tags, so the first annotation is the legend,
  // which still gives its count of 0.
  const [legend] = (await readPdf(readFileSync(maps[0]!)))[0]!.annots
  assert.match(legend!.contents, /Joints on sheet: 0\s+Top line: Tolvex weld no\. \(continuous/)
})
