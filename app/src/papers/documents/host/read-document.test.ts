/*
 * Runs whole files through readDocument and compares the text, the layout or the sheets that come
 * back. HTML is printed to a PDF, which a test may turn into a scan, while Word files and
 * workbooks are built in memory. Each sample goes through `read`, which writes it to one shared
 * folder. File names repeat between tests, so a read must be over before the next one writes the
 * same name. In expected texts three blanks part the cells of a row.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, test } from 'node:test'
import { PDFDocument, type PDFPage } from '@cantoo/pdf-lib'
import { CFB, utils, write } from '@e965/xlsx'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { endlessPages } from '../../../base/reports/testing/endless-pages.ts'
import { tables } from '../../readers/layout-tables.ts'
import { withTablesApart } from '../../readers/nde/tables-apart.ts'
import { type Scan, scan } from '../testing/scan.ts'
import { word } from '../testing/word.ts'
import { readDocument } from './read-document.ts'

const folder = mkdtempSync(join(tmpdir(), 'documents-'))
after(() => rmSync(folder, { recursive: true }))

/**
 * The name counts as much as the bytes: several tests give a file an extension that its content
 * does not bear out. The file is written before reading starts, and a failed read rejects the
 * promise.
 */
function read(name: string, bytes: Uint8Array | string) {
  writeFileSync(join(folder, name), bytes)
  return readDocument(join(folder, name))
}

/**
 * The first row holds the headings, so tests that look at values alone take `slice(1)`. Figures
 * such as ".18" have no zero in front: a lost point would turn them into other numbers, and a
 * conversion would change how they look.
 */
const HEATS = [
  ['Heat No', 'C', 'Mn', 'Yield'],
  ['K48213', '.18', '.95', '42.5'],
  ['K48290', '.213', '1.02', '44.1'],
  ['K48367', '.09', '.84', '39.8'],
]
/**
 * The title and the certificate number make two lines above the table, which is why layout checks
 * begin at the third.
 */
const ruled = `<style>td { border: 1px solid; padding: 5px 14px } table { border-collapse: collapse }</style>
  <h2>MILL TEST REPORT</h2><p>Certificate No: NM-44821</p>
  <table>${HEATS.map(row => `<tr>${row.map(cell => `<td>${cell}</td>`).join('')}</tr>`).join('')}</table>`

test('a printed table keeps its cells, also sideways on the page', async () => {
  // Vertical writing turns the whole page, title included. The paddings change places with it, so
  // that cells are as far apart along their lines as before.
  const sideways = '<style>body { writing-mode: vertical-rl } td { padding: 14px 5px }</style>'
  for (const turn of ['', sideways]) {
    const { text, layout, ocr } = await read('report.pdf', await renderPdf(ruled + turn, false, true))
    // Cells are compared one by one, since a line with the right text could still be cut in the
    // wrong places.
    assert.deepEqual(
      layout?.[0]?.lines.slice(2).map(({ cells }) => cells?.map(({ s }) => s)),
      HEATS,
    )
    assert.match(text ?? '', /^MILL TEST REPORT\nCertificate No: NM-44821\nHeat No {3}C {3}Mn/)
    assert.equal(ocr, false)
  }
})

// The narrow columns make long texts wrap, and each must come back as one cell on the line of its
// row. In the last table a forced break parts label and value. There the labels are expected on
// one line and the values on the next, not "Welder: Ann Moss" in one cell.
test('a cell between lines stays whole, however it wraps, and apart from the next one', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  const style = `<style>td { border: 1px solid; padding: 2px 4px; width: 76px } table { border-collapse: collapse } .wide td { width: 180px }</style>`
  const { text } = await read(
    'wrapped.pdf',
    await renderPdf(
      `${style}<table>${row('Report No: PA-0118', 'Exam date: 2026-02-09', 'Sheet 1')}</table>
      <table>${row('Weld', 'Indication', 'Result')}${row('W-14', 'None', 'Accept')}
        ${row('W-15', 'Lack of fusion at the root', 'Reject, to be repaired')}</table>
      <table class="wide">${row('Welder:<br>Ann Moss', 'Stamp:<br>W-7', 'Process:<br>GTAW')}</table>`,
      false,
      true,
    ),
  )
  assert.deepEqual(text?.split('\n'), [
    'Report No: PA-0118   Exam date: 2026-02-09   Sheet 1',
    'Weld   Indication   Result',
    'W-14   None   Accept',
    'W-15   Lack of fusion at the root   Reject, to be repaired',
    ...['Welder:   Stamp:   Process:', 'Ann Moss   W-7   GTAW'],
  ])
})

// Both tables are 640 pixels wide and have level lines alone, so neither the length of a line nor
// an upright one shows where the form ends. Their columns differ: four of about 160 pixels against
// seven of about 91. If the two were taken for one table, the headings of the results would be cut
// at the columns of the form.
test('a form has columns of its own, though its lines are as long as those of the table right below it', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  const table = (...rows: string[]) => `<table>${rows.join('')}</table>`
  const style =
    'table { width: 640px; border-collapse: collapse; table-layout: fixed } td { border: solid; border-width: 1px 0 }'
  const form = table(
    row('Client', 'Harrow Pipe', 'Drawing', 'HC-3-1407-2'),
    row('Material', '1.4404', 'Size', '168,3 x 3,0'),
    row('Process', 'TIG', 'Extent', '20 %'),
    row('Source', 'X-ray 180 kV', 'Film', 'C4'),
  )
  const results = table(
    row('Weld No', 'Welder', 'Film', 'Density', 'Remarks', 'Accept', 'Reject'),
    row('1', 'HL', '1A', '2,60', '', 'X', ''),
    row('', '', '1B', '2,24', '', 'X', ''),
  )
  const { layout } = await read('joined.pdf', await renderPdf(`<style>${style}</style>${form}${results}`, false, true))
  assert.deepEqual(tables(layout).at(-1)?.headers, [
    'Weld No',
    'Welder',
    'Film',
    'Density',
    'Remarks',
    'Accept',
    'Reject',
  ])
})

// A star marks a cell over two rows. The row below it then gives only what is left, here the size
// "6". The layout is expected to keep it that way: heat number and analysis stand in the first row
// and are not repeated in the second.
test('what is merged over several rows goes with the first of its own', async () => {
  const row = (...cells: string[]) =>
    `<tr>${cells.map(cell => `<td rowspan="${cell.endsWith('*') ? 2 : 1}">${cell.replace('*', '')}</td>`).join('')}</tr>`
  const html = `<style>td { border: 1px solid; padding: 2px 6px } table { border-collapse: collapse }</style>
    <table>${row('Heat No', 'Size', 'C', 'Mn')}${row('K48213*', '4', '.18*', '.95*')}${row('6')}
    ${row('K48290*', '8', '.21*', '1.02*')}${row('10')}</table>`
  const { layout } = await read('merged.pdf', await renderPdf(html, false, true))
  const rows = [
    ['Heat No', 'Size', 'C', 'Mn'],
    ['K48213', '4', '.18', '.95'],
    ['6'],
    ['K48290', '8', '.21', '1.02'],
    ['10'],
  ]
  assert.deepEqual(
    layout?.[0]?.lines.map(({ cells }) => cells?.map(({ s }) => s)),
    rows,
  )
})

test('a table with lines between its rows alone is one table beside merged cells, and one that stands beside a form', async () => {
  // A weld has two films. The first film's row also carries the drawing and the weld number, each
  // over two rows, and the second has only film and result. End tags of cells may be left out in
  // HTML.
  const film = (film: string, result: string, weld = '') => `<tr>${weld}<td>${film}<td>${result}</tr>`
  const weld = (no: string) => `<td rowspan="2">ISO-7<td rowspan="2">${no}`
  const results = `<table><tr><td>Drawing<td>Weld<td>Film<td>Result</tr>
    ${['W-1', 'W-2', 'W-3'].map(no => film('0-1', 'Acc', weld(no)) + film('1-0', 'Rej')).join('')}</table>`
  const html = `<style>td { border-bottom: 1px solid; padding: 4px 9px } table { border-collapse: collapse }</style>`
  const { layout } = await read('open.pdf', await renderPdf(html + results, false, true))
  // The line below a first film runs under two columns only, yet the table must not fall apart
  // there. Where the merged cells reach down, the second row has empty texts: ",,1-0,Rej".
  assert.deepEqual(
    tables(layout).map(({ rows }) => rows.map(cells => cells.join())),
    [['W-1', 'W-2', 'W-3'].flatMap(no => [`ISO-7,${no},0-1,Acc`, ',,1-0,Rej'])],
  )
  // Six rows with a larger line height, so that the lines of the form do not meet those of the
  // results beside it.
  const form = ['Client', 'Project', 'Source', 'Procedure', 'Film', 'Density']
    .map(label => `<tr><td>${label}<td>Kiamichi</tr>`)
    .join('')
  const beside = `<style>td { border: 1px solid !important }</style><div style="display: flex; gap: 30px">
    <table style="line-height: 1.7">${form}</table>${results}</div>`
  // Here every cell has a full frame, and withTablesApart goes over each page before tables are
  // sought. Three welds with two films each make the six rows.
  const page = (await read('beside.pdf', await renderPdf(html + beside, false, true))).layout!.map(withTablesApart)
  assert.equal(tables(page).find(({ headers }) => headers.includes('Weld'))?.rows.length, 6)
})

test('the headings of a form: groups of readings, two languages, and a title block that hangs together with the table', async () => {
  // A cell is written "text|rows|columns", and what is left out is 1: "Base metal|1|3" stands over
  // three columns, "No|2" over two rows.
  const row = (...cells: string[]) =>
    `<tr>${cells
      .map(cell => {
        const [text, down = 1, across = 1] = cell.split('|')
        return `<td rowspan="${down}" colspan="${across}">${text}</td>`
      })
      .join('')}</tr>`
  const style = `<style>td { border: 1px solid; padding: 3px 5px; text-align: center }
    table { border-collapse: collapse; width: 100% }</style>`
  // Tables are printed without space between them, so that the title block touches the results.
  // The last table found must be the results, with headings of its own.
  const headers = async (...tablesOfForm: string[]) => {
    const html = style + tablesOfForm.map(rows => `<table>${rows}</table>`).join('')
    const { layout } = await read('form.pdf', await renderPdf(html, false, true))
    return tables(layout).at(-1)?.headers
  }
  // The same figures stand under both groups. Only the group's text in front tells them apart, as
  // in "Base metal 1" and "Weld metal 1".
  const readings = ['1', '2', '3', '1', '2', '3']
  const weld = row('1', 'ISO-7', 'F-12', '155', '158', '153', '201', '199', '204', 'ACC')
  assert.deepEqual(
    await headers(
      row('Project', 'Delta LNG', 'Client', 'Delta Gas') + row('Tester', 'EQ-0912', 'Unit', 'HV10'),
      row('No|2', 'Line no.|2', 'Joint no.|2', 'Base metal|1|3', 'Weld metal|1|3', 'Result|2') +
        row(...readings) +
        weld,
    ),
    [
      ...['No', 'Line no.', 'Joint no.', 'Base metal 1', 'Base metal 2', 'Base metal 3'],
      ...['Weld metal 1', 'Weld metal 2', 'Weld metal 3', 'Result'],
    ],
  )
  // One group over four columns, with "HAZ" twice below it. The first four headings are enough to
  // show that the group's text goes before each of its own and not before "Line".
  const single = row('Weld no.|2', 'Line|2', 'Hardness (HB)|1|4', 'Result|2') + row('Base', 'HAZ', 'Weld', 'HAZ')
  assert.deepEqual((await headers(single + row('W-1', 'P-1', '172', '205', '214', '201', 'Acc')))?.slice(0, 4), [
    ...['Weld no.', 'Line', 'Hardness (HB) Base', 'Hardness (HB) HAZ'],
  ])
  // Headings in two languages are broken into two or three lines within a cell, and come back as
  // one text with blanks. The title block above has two columns against four.
  assert.deepEqual(
    await headers(
      row('Badanie wykonał / Tested by', 'Piotr Wrona'),
      row('Nr<br>spoiny<br>Weld No.', 'Gatunek<br>Grade', 'Cr', 'Ocena<br>Result') + row('S10', '1.4404', '16,8', 'OK'),
    ),
    ['Nr spoiny Weld No.', 'Gatunek Grade', 'Cr', 'Ocena Result'],
  )
})

test('upright and slanted headings stand over their columns', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  // The first style is written straight up the page. The second leans by 60 degrees, and its
  // narrow box lets the text reach out over the next cell, so its place alone does not tell its
  // column.
  const turns = [
    'writing-mode: vertical-rl; transform: rotate(180deg)',
    'transform: rotate(-60deg); transform-origin: left bottom; width: 20px',
  ]
  for (const turn of turns) {
    const html = `<style>td { border: 1px solid; padding: 2px 6px; height: 60px; white-space: nowrap }
      table { border-collapse: collapse } div { ${turn} }</style>
      <table>${row('Weld No.', 'Welder', '<div>Accept</div>', '<div>Reject</div>')}
      ${row('W-1', 'K207', 'X', '')}${row('W-2', 'K207', '', 'X')}</table>`
    const { layout } = await read('turned.pdf', await renderPdf(html, false, true))
    const [table] = tables(layout)
    assert.deepEqual(table?.headers, ['Weld No.', 'Welder', 'Accept', 'Reject'], turn)
    // The second weld has its cross in the last column. A heading that had slipped by one column,
    // or a dropped empty cell, would turn a rejected weld into an accepted one.
    assert.deepEqual(table?.rows[1], ['W-2', 'K207', '', 'X'])
  }
})

// Without drawn cells, only the values below show where a turned heading belongs. The headings are
// tried written up and written down the page, and two of them have a second line that must join
// the first.
test('upright headings without lines between them stand over their columns', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  for (const turn of ['writing-mode: vertical-rl; transform: rotate(180deg)', 'writing-mode: vertical-rl']) {
    // The note at the right edge is upright as well but heads no column. It must not appear among
    // the headings of the first line.
    const html = `<style>td { padding: 2px 12px; vertical-align: bottom } div { ${turn}; white-space: nowrap }</style>
      <p style="writing-mode: vertical-rl; float: right">Form QC-017, printed in the shop</p>
      <table>${row('Heat', '<div>Yield strength<br>ksi</div>', '<div>Tensile strength<br>ksi</div>', '<div>Bend</div>')}
      ${row('K48213', '54.1', '78.2', '')}${row('K48290', '52.6', '77.0', 'OK')}</table>`
    const { layout } = await read('open.pdf', await renderPdf(html, false, true))
    const cells = layout?.[0]?.lines.map(({ cells }) => cells?.map(({ s }) => s))
    // An empty cell leaves no trace here, as there are no lines around it: the row of K48213 has
    // three cells, not four.
    assert.deepEqual(cells?.slice(0, 3), [
      ['Heat', 'Yield strength ksi', 'Tensile strength ksi', 'Bend'],
      ['K48213', '54.1', '78.2'],
      ['K48290', '52.6', '77.0', 'OK'],
    ])
  }
})

// Browsers centre a cell in the height of its row. So "W-15" stands beside the middle of the text
// that wraps, and "W-16" between its two films. The wrapped text must become one line, while
// "W-16" keeps a line of its own between "0-1" and "1-2".
test('in a table without lines, what wraps stays beside its row', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  const { text } = await read(
    'centred.pdf',
    await renderPdf(
      `<style>td { width: 90px; padding: 2px 12px }</style><table>${row('Weld', 'Indication', 'Result')}
        ${row('W-14', 'None', 'Accept')}${row('W-15', 'Incomplete fusion', 'Reject')}
        <tr><td rowspan="2">W-16<td>0-1<td>Accept</tr>${row('1-2', 'Reject')}</table>`,
      false,
      true,
    ),
  )
  assert.deepEqual(text?.split('\n'), [
    ...['Weld   Indication   Result', 'W-14   None   Accept', 'W-15   Incomplete fusion   Reject'],
    ...['0-1   Accept', 'W-16', '1-2   Reject'],
  ])
})

test('a scan is read to the last point, however it lay in the copier', async () => {
  // In narrow cells nothing but the lines parts the headings.
  const narrow = ruled.replace('5px 14px', '5px 3px')
  // The second sheet lies a quarter turn round and another 1.6 degrees askew, so both the
  // direction of the page and its slant must be found.
  const scans: [string, Scan][] = [
    [ruled, { dpi: 150 }],
    [narrow, { turn: 91.6, isWorn: true }],
  ]
  for (const [at, [paper, how]] of scans.entries()) {
    const { text, layout, ocr } = await read(`scan${at}.pdf`, await scan(paper, how))
    const [found] = tables(layout)
    assert.deepEqual(found?.rows, HEATS.slice(1), JSON.stringify(how))
    assert.match(text ?? '', / No: NM-44821/)
    assert.equal(ocr, true)
  }
})

// Each of these is easily lost in recognition: a single letter in an empty cell, a box that could
// pass for a letter, the "II" of a level, the comma in "52,300". The page is also upside down.
test('a scan keeps lone crosses, the boxes of a form and signs that look alike, also upside down', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  const { text, layout } = await read(
    'crosses.pdf',
    await scan(
      `<style>td { border: 1px solid; padding: 4px 12px } table { border-collapse: collapse }</style>
      <p>PENETRANT TEST REPORT</p><p>☐ Shop ☒ Field</p><p>Examined by Rhona Blair, Level II, on March 9, 2026</p>
      <table>${row('Weld', 'Acc.', 'Rej.', 'Load')}${row('W-12', 'X', '', '52,300')}${row('W-13', '', 'X', '2,500')}</table>`,
      { turn: 180 },
    ),
  )
  assert.deepEqual(text?.split('\n').slice(0, 3), [
    'PENETRANT TEST REPORT',
    '☐ Shop ☒ Field',
    'Examined by Rhona Blair, Level II, on March 9, 2026',
  ])
  // A lone cross may be read as a small "x", which means the same, so case does not count here.
  const rows = tables(layout)[0]?.rows.map(cells => cells.map(cell => cell.toUpperCase()))
  assert.deepEqual(rows, [
    ['W-12', 'X', '', '52,300'],
    ['W-13', '', 'X', '2,500'],
  ])
})

// The ticks change columns from row to row, so one that moved would show. The inch sign and the
// lone dash are just as small and must stay too. The sheet lies 1.8 degrees askew.
test('a scan keeps headings that are white on dark or written up the page, and the ticks below them', async () => {
  const upright = (text: string) => `<th><span>${text}</span></th>`
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr>`
  const { layout } = await read(
    'ticks.pdf',
    await scan(
      `<style>td, th { border: 1px solid; padding: 3px 8px } table { border-collapse: collapse }
      th { background: #1f3864; color: white } span { writing-mode: vertical-rl; rotate: 180deg }</style>
      <table><tr><th>Weld No.</th><th>Size</th>${['Accepted', 'Rejected'].map(upright).join('')}</tr>
      ${row('FW-21', '6"', '✓', '')}${row('FW-22', '4"', '', '✓')}${row('FW-23', '-', '✓', '')}</table>`,
      { dpi: 150, turn: 1.8 },
    ),
  )
  const [found] = tables(layout)
  // Headings and rows are compared in one go, so a failure shows the whole table.
  assert.deepEqual(
    [found?.headers, ...(found?.rows ?? [])],
    [
      ['Weld No.', 'Size', 'Accepted', 'Rejected'],
      ['FW-21', '6"', '✓', ''],
      ['FW-22', '4"', '', '✓'],
      ['FW-23', '-', '✓', ''],
    ],
  )
})

test('a page whose fonts do not tell their letters is read by its looks', async () => {
  // Latin-1 gives every byte back unchanged. The new name is as long as the old one, so the
  // offsets that a PDF keeps of its objects still hold. Without these maps the codes of the font
  // no longer tell their letters, though the page looks the same.
  const pdf = Buffer.from(await renderPdf(ruled, false, true)).toString('latin1')
  const { text, ocr } = await read('untold.pdf', Buffer.from(pdf.replaceAll('/ToUnicode', '/ToUnicodX'), 'latin1'))
  assert.match(text ?? '', /^MILL TEST REPORT\nCertificate No: NM-44821\n/)
  assert.equal(ocr, true)
})

// The blank form is read first to learn where its labels stand. Then fields are put beside them,
// and the filled form is read again. This runs once on a printed page and once on a scan, where
// labels come from recognition and values from the fields.
test('what is typed into a form stands beside its labels, also on a scan', async () => {
  const form = `<style>p { margin: 0 0 14px; font: 14px Arial }</style><p>WELDER PERFORMANCE QUALIFICATION</p>
    <p>Name of the welder</p><p>Welding process</p><p>Result: Accept <span style="margin-left: 80px">Reject</span></p>`
  for (const bytes of [await renderPdf(form, false, true), await scan(form)]) {
    const document = await PDFDocument.load(bytes)
    const [page] = document.getPages() as [PDFPage]
    const fields = document.getForm()
    const lines = await read('form.pdf', bytes).then(({ layout }) => layout![0]!.lines)
    // A line is found by how it begins. On a scan its y is below zero: at -100 on a page 800
    // points high, the field is placed at 800 - 100 - 4 = 696.
    const at = (label: string) => lines.find(({ text }) => text.startsWith(label))!.y!
    // On a scan, lines are measured from the top of the page.
    const place = (label: string, x: number) => ({ x, y: at(label) + (at(label) < 0 ? page.getHeight() : 0) - 4 })
    // The keys are both beginnings of lines and names of fields, so they must differ from each
    // other and fit one line each.
    for (const [label, value] of Object.entries({ Name: 'Ann Moss', 'Welding p': 'GTAW' })) {
      const field = fields.createTextField(label)
      field.setText(value)
      field.addToPage(page, { ...place(label, 250), width: 150, height: 16 })
    }
    // The box stands to the right of "Reject", so its sign is expected behind that word.
    const box = fields.createCheckBox('accepted')
    box.addToPage(page, { ...place('Result', 420), width: 12, height: 12 })
    box.check()
    // As document control prints on every page.
    const stamp = 'Received by document control 2026-02-11, number NM-DC-004417, uncontrolled when printed'
    // Without blanks the stamp has 78 signs. That lies between the 40 and the 400 of pdf-pages.ts,
    // so the count cannot settle whether the page is a scan: the area of its picture decides.
    page.drawText(stamp, { x: 40, y: 20, size: 8 })
    const { text } = await read('filled.pdf', await document.save())
    assert.match(text!, /^Received by document control/m)
    // The three lines must follow each other directly. Values are three blanks away from their
    // labels, like cells of a table.
    assert.match(text!, /^Name of the welder {3}Ann Moss\nWelding process {3}GTAW\nResult: Accept +Reject +☒/m)
  }
})

test('a Word form gives its header, its line breaks, its ticks and the rows of its tables', async () => {
  const run = (...content: string[]) => `<w:r>${content.join('')}</w:r>`
  const text = (words: string) => run(`<w:t xml:space="preserve">${words}</w:t>`)
  const paragraph = (...runs: string[]) => `<w:p>${runs.join('')}</w:p>`
  const cell = (...content: string[]) => `<w:tc>${content.join('')}</w:tc>`
  const row = (...cells: string[]) => `<w:tr>${cells.join('')}</w:tr>`
  // The older kind of check box keeps its state in `checked`, apart from its default, which is 0
  // for both boxes here.
  const oldBox = (isTicked: number) =>
    run(`<w:ffData><w:checkBox><w:default w:val="0"/><w:checked w:val="${isTicked}"/></w:checkBox></w:ffData>`)
  // A box may also be a sign of the Wingdings font, known only by its code: F0A8 is expected as ☐
  // and F0FE as ☒.
  const sign = (place: string) => run(`<w:sym w:font="Wingdings" w:char="${place}"/>`)
  // The prompt of a control that nobody has filled in is no value, so "Inspector" is expected
  // alone on its line.
  const hint = `<w:sdt><w:sdtPr><w:showingPlcHdr/></w:sdtPr><w:sdtContent>${text('Click here to enter text.')}</w:sdtContent></w:sdt>`
  // A table inside a cell. Its row is expected as a line of its own, "Film   D7", and the empty
  // paragraph that follows it in the cell adds none.
  const inner = `<w:tbl>${row(cell(paragraph(text('Film'))), cell(paragraph(text('D7'))))}</w:tbl>`
  const { text: shown, layout } = await read(
    'report.docx',
    word({
      'word/header1.xml': paragraph(text('Report No PT-17')),
      'word/document.xml': `${paragraph('<mc:Fallback/>', run('<w:t>Penetrant</w:t><w:br/><w:t>test</w:t>'))}
        ${paragraph(oldBox(1), text(' Accept '), oldBox(0), text(' Reject'))}
        ${paragraph(sign('F0A8'), text(' Shop '), sign('F0FE'), text(' Field'))}
        ${paragraph(text('Client:'), run(`<w:txbxContent>${paragraph(text('Northmoor'))}</w:txbxContent>`))}
        <w:tbl>${row(cell(paragraph(text('Weld'))), cell(paragraph(text('Result'))))}
        ${row(cell(paragraph(text('W-1 &amp; W-2'))), cell(paragraph(text('Accept'))))}
        ${row(cell(paragraph(text('Inspector'))), cell(paragraph(hint)))}${row(cell(inner, paragraph()))}</w:tbl>`,
    }),
  )
  // The header comes first, a line break starts a new line, and the text of a box follows the
  // paragraph that holds it.
  assert.deepEqual(shown?.split('\n'), [
    ...[
      'Report No PT-17',
      'Penetrant',
      'test',
      '☒ Accept ☐ Reject',
      '☐ Shop ☒ Field',
      'Client:',
      'Northmoor',
      'Weld   Result',
    ],
    ...['W-1 & W-2   Accept', 'Inspector', 'Film   D7'],
  ])
  assert.deepEqual(
    layout?.[0]?.lines.at(-3)?.cells?.map(({ s }) => s),
    ['W-1 & W-2', 'Accept'],
  )
  // A page break is expected as a form feed on a line of its own.
  const pages = `${paragraph(text('Welder A7'))}${paragraph(run('<w:br w:type="page"/>'))}${paragraph(text('Welder B8'))}`
  assert.equal((await read('two.docx', word({ 'word/document.xml': pages }))).text, 'Welder A7\n\f\nWelder B8')
})

test('days of a workbook are days, whatever their format; text files stay as they were written', async () => {
  // Day 46238 has a format with the day in front and must come out as 2026-08-04. The rows without
  // any text are expected to drop out.
  const sheet = utils.aoa_to_sheet([
    ['Weld log'],
    [],
    ['Weld', 'Date', 'Size', 'Drawing', 'Type'],
    ['', '', 'NPS', '', ''],
    ['', '', '', '', ''],
    ['W-1', { t: 'n', v: 46238, z: 'dd/mm/yyyy' }, 0.5, 'ISO-1', 'BW'],
    ['W-2', '', 0.5, '', ''],
  ])
  // A heading stands over two rows, a drawing and a type of joint beside two welds.
  sheet['!merges'] = ['A3:A4', 'D6:D7', 'E6:E7'].map(utils.decode_range)
  // Office programs leave such a cell far outside, at worst in the last of a million rows.
  utils.sheet_add_aoa(sheet, [[' ']], { origin: 'CZ400' })
  // The blank in CZ400 must not count as content. If it did, each row would be filled up to 104
  // columns instead of ending at E.
  const book = utils.book_new(sheet, 'Log')
  const { sheets } = await read('log.xlsx', new Uint8Array(write(book, { type: 'buffer', bookType: 'xlsx' })))
  // "ISO-1" is repeated for W-2 because it has a figure and the row below has one too. "BW" has
  // none, but is merged over the same rows as the drawing and goes with it. "Weld" over rows 3 and
  // 4 stays single, as no text merged over those rows has a figure.
  assert.deepEqual(sheets, [
    {
      name: 'Log',
      aoa: [
        ['Weld log', '', '', '', ''],
        ['Weld', 'Date', 'Size', 'Drawing', 'Type'],
        ['', '', 'NPS', '', ''],
        ['W-1', '2026-08-04', '0.5', 'ISO-1', 'BW'],
        ['W-2', '', '0.5', 'ISO-1', 'BW'],
      ],
    },
  ])

  // Each value would suffer from conversion: "007" would lose its zeros, "0,237" could become 237
  // and "1-2" a day. The empty last cell must stay as an empty text.
  const log = [
    ['Naht', 'Dicke', 'Prüfer'],
    ['007', '0,237', 'Jäger'],
    ['1-2', '0,3', ''],
  ]
  const text = (sign: string) => log.map(row => `${row.join(sign)}\r\n`).join('')
  const html = `<table>${log.map(row => `<tr>${row.map(cell => `<td>${cell}</td>`).join('')}</tr>`).join('')}</table>`
  // One log in several guises. In the first, six semicolons outweigh the two decimal commas, so
  // the semicolon parts the columns. The two .xls files do not begin like a workbook and are read
  // as the text and the web page they are.
  const files: Record<string, string | Uint8Array> = {
    'log.csv': text(';'),
    'marked.csv': `\ufeff${text(';')}`,
    'unicode.csv': Buffer.from(`\ufeff${text('\t')}`, 'utf16le'),
    'text.xls': text('\t'),
    'web page.xls': `<html>${html}</html>`,
  }
  for (const [name, bytes] of Object.entries(files)) {
    const { sheets } = await read(name, bytes)
    assert.deepEqual(sheets?.[0]?.aoa, log, name)
  }
})

// The mark that readText adds goes behind the opening quote. In front of it, the quote would no
// longer open the cell, and "Line, ISO" would be cut at its comma. The mark is taken off again, so
// the heading must come back without it.
test('a first heading in quotes may hold the sign that parts the columns', async () => {
  const { sheets } = await read('log.csv', '"Line, ISO","Weld #","Date"\n"P-100, SHT 1","FW-1","3/5/2024"\n')
  assert.deepEqual(sheets?.[0]?.aoa, [
    ['Line, ISO', 'Weld #', 'Date'],
    ['P-100, SHT 1', 'FW-1', '3/5/2024'],
  ])
})

// Both lines of the letter have three commas, as many as each row of the log, so equal counts
// alone must not make a table.
test('a text file is a table when a program has written it as one', async () => {
  const log = await read('log.txt', 'Weld,Drawing,Size,Result\nW-1,ISO-1,4,Acc\nW-2,ISO-1,4,Acc\n')
  assert.equal(log.sheets?.[0]?.aoa?.length, 3)
  const letter = await read('letter.txt', 'Dear Ann, Bob, Cy and Di,\n\nwelds 1, 2, 3, 4 and 5 are cut out.\n')
  assert.equal(letter.sheets, undefined)
})

// Each message goes on from the start of a sentence and says what is wrong or what to do. The cut
// workbook and Word file begin with "PK", as whole ones do, so they get as far as being opened.
test('what cannot be read says why', async () => {
  await assert.rejects(read('endless.pdf', endlessPages()), /more than 20,000 pages/)
  await assert.rejects(read('cut.pdf', '%PDF-1.7 and no more'), /damaged or no PDF/)
  await assert.rejects(read('cut.xlsx', 'PK\u0003\u0004 and no more'), /damaged or no workbook/)
  await assert.rejects(read('cut.docx', 'PK\u0003\u0004 and no more'), /damaged or no Word document/)
  // The first has a cell outside any row, the second closes a table that was never opened.
  for (const rest of ['<w:tbl><w:tc/></w:tbl>', '<w:p/></w:tbl>'])
    await assert.rejects(read('torn.docx', word({ 'word/document.xml': rest })), /damaged or no Word document/)
  // Builds a compound file, the container of older Office programs, with a single stream. The name
  // of the stream is what tells an old document from one locked with a password; its content is
  // only a filler.
  const packed = (name: string) => {
    const file = CFB.utils.cfb_new()
    CFB.utils.cfb_add(file, `/${name}`, Buffer.from('…'))
    return new Uint8Array(CFB.write(file, { type: 'buffer' }))
  }
  await assert.rejects(read('old.docx', packed('WordDocument')), /save it as \.docx/)
  await assert.rejects(read('locked.docx', packed('EncryptedPackage')), /locked with a password/)
})
