/*
 * Puts whole files through `documentText` and compares the text that comes out. PDFs are printed
 * from HTML by `renderPdf`, scanned pages come from `scan`, and Word files are put together from
 * bare XML by `word`. All of them go through `read`, which writes the bytes to a temporary folder
 * and returns the text with the progress messages. The expected texts share one notation: three
 * spaces between cells and a form feed between pages.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { PDFDocument } from '@cantoo/pdf-lib'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { scan } from '../testing/scan.ts'
import { word } from '../testing/word.ts'
import { type DocumentText, documentText } from './document-text.ts'

/**
 * The extension of `name` decides how the file is read: .pdf and .docx have readers of their own,
 * anything else is taken as plain text. `said` keeps the messages in the order they were given.
 */
async function read(name: string, bytes: Uint8Array): Promise<DocumentText & { said: string[] }> {
  const folder = mkdtempSync(join(tmpdir(), 'documents-'))
  const said: string[] = []
  // Hands back the same promise, so that a failure still reaches the caller.
  const working = <Result>(what: string, work: Promise<Result>) => {
    said.push(what)
    return work
  }
  try {
    writeFileSync(join(folder, name), bytes)
    // Awaited inside the try, so that the folder is deleted only once the file has been read.
    return { ...(await documentText(join(folder, name), { working })), said }
  } finally {
    rmSync(folder, { recursive: true })
  }
}

test('a PDF gives its lines page by page, with the columns of its tables apart', async () => {
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td style="width: 120px">${cell}</td>`).join('')}</tr>`
  // 45 pages are more than the 40 of one part: pages 41 to 45 are read as a second one and must
  // follow in order.
  const pages = Array.from(
    { length: 45 },
    (_, at) => `<section style="break-after: page"><p>5.${at + 1} Welds shall be clean.</p>
      <table>${row('Line class', 'RT')}${row('A1', '10%')}</table></section>`,
  )
  const { text, said } = await read('spec.pdf', await renderPdf(`<title>Spec</title>${pages.join('')}`))
  const [first = '', ...others] = text.split('\f')
  assert.match(first, /^5\.1 Welds shall be clean\.\nLine class {3}RT\nA1 {3}10%\n/)
  assert.deepEqual(others.length, 44)
  assert.match(others.at(-1)!, /5\.45 Welds/)
  // The second message comes when the second part starts: (0 + 1) × 40 = 40 pages are done. The
  // last part to finish says nothing, and without scans no more follow.
  assert.deepEqual(said, ['Reading spec.pdf…', 'Reading spec.pdf: 40 of 45 pages…'])
})

test('the left column of a page is read before the right one', async () => {
  const clause = (number: number) =>
    `<p>5.${number} Each weld shall be examined over its whole length by a company inspector.`
  const clauses = Array.from({ length: 16 }, (_, at) => clause(at + 1)).join('')
  const { text } = await read(
    'columns.pdf',
    await renderPdf(`<h1>WELDING OF PIPING</h1><div style="columns: 2; text-align: justify">${clauses}</div>`),
  )
  // Lines read straight across the page would put a clause of the right column behind one of the
  // left, where it no longer begins a line, or between two of them.
  assert.deepEqual(
    Array.from(text.matchAll(/^5\.(\d+) Each weld/gm), ([, number]) => Number(number)),
    Array.from({ length: 16 }, (_, at) => at + 1),
  )
  // The gap beside the letters of the clauses is no gutter, and a footer may stand across the real one.
  const lettered = Array.from(
    'ABCDEFGHIJKLMNOP',
    letter =>
      `<p style="display: flex; gap: 38px"><b style="min-width: 53px">${letter}.</b><span>Lay the pipe to the lines and grades shown, with its bells facing ahead.</span>`,
  ).join('')
  // A letter fills little of its 53px box, and 38px follow it, so the white beside it is wider
  // than the 38px between the columns.
  const columns = `<div style="columns: 2; column-gap: 38px; font: 12px/1.5 Arial">${lettered}</div>`
  const guide = await read('letters.pdf', await renderPdf(columns))
  assert.equal(Array.from(guide.text.matchAll(/^([A-P])\./gm), ([, letter]) => letter).join(''), 'ABCDEFGHIJKLMNOP')
  // Clauses of different lengths under headings: no two of their numbers stand on one line.
  const ofAnyLength = [
    'The Company shall be present.',
    'Butt welds shall be radiographed over their full circumference by an independent company.',
    'Gauges shall have been calibrated within the last twelve months by a laboratory that is accredited for it, and their certificates shall be kept with the records of the test until the end of the work.',
    'Each welder shall pass a test before the work starts, and again when he has not used the process for six months.',
  ]
  // Headings come before every third clause and the four lengths take turns, so no two of the 11
  // clauses have the same pair of both. Clause 1 has a heading and the third text, clause 2 the
  // fourth, clause 3 the first.
  const uneven = Array.from(
    { length: 11 },
    (_, at) =>
      `${at % 3 === 0 ? '<h2 style="font-size: 13px">WELDING AND TESTS</h2>' : ''}<p style="display: flex; margin: 5px 0"><span style="min-width: 46px">5.${at + 1}</span><span>${ofAnyLength[(at + 2) % 4]}</span>`,
  ).join('')
  const headed = `<div style="columns: 2; column-gap: 24px; font: 12px/1.35 Arial">${uneven}</div>`
  const apart = await read('clauses.pdf', await renderPdf(headed))
  assert.equal(
    Array.from(apart.text.matchAll(/^5\.(\d+)/gm), ([, number]) => number).join(' '),
    '1 2 3 4 5 6 7 8 9 10 11',
  )
})

test('scanned pages between the others are recognised', async () => {
  const document = await PDFDocument.create()
  for (const bytes of [
    await renderPdf('<p>5.1 All welds shall be clean, and free of slag.'),
    await scan(
      ['5.2 All welds', '5.3 All flanges', '5.4 All supports'].map(text => `<p>${text} shall be examined.`).join(''),
    ),
  ]) {
    // pdf-lib adds a page of another document only after it was copied into this one. Its pages
    // count from 0, those in `scans` from 1.
    const [page] = await document.copyPages(await PDFDocument.load(bytes), [0])
    document.addPage(page!)
  }
  const { text, scans } = await read('mixed.pdf', await document.save())
  assert.match(text, /5\.1 All welds shall be clean[^\f]*\f\s*5\.2 All welds shall be examined\.\n5\.3 All flanges/)
  assert.deepEqual(scans, [2])
})

test('cells of a PDF stay whole between lines or shades or without any, and a form stays as it is printed', async () => {
  const style = `td { width: 110px; padding: 3px } .ruled td { border: 1px solid } .dotted td { border: 1px dashed } .plain td { vertical-align: top } .shaded tr:nth-child(odd) td { background: #ddd }
    .open td { border-top: 1px solid; border-bottom: 1px solid } table { border-collapse: collapse; margin: 9px }`
  // The long service wraps in its 110px and must come out on one line. The empty cell must leave a
  // "-", or the 10% would seem to stand in the column of the 5%.
  const rows = `<tr><td>B1</td><td>Cooling water and all other utilities</td><td></td><td>10%</td></tr>
    <tr><td>C3</td><td>Steam</td><td>5%</td><td>20%</td></tr>`
  // Here the lines of a cell stay apart, each beside its neighbour in the other cell, while "RT
  // of" and "girth welds" below become one text.
  const form = '<tr><td>Min: 50<br>Max: 250<br>By: torch</td><td>Gas: argon<br>Flow: 12<br>Back: no</td></tr>'
  const { text } = await read(
    'tables.pdf',
    await renderPdf(`<style>${style}</style>
      <table class="plain">${rows}${rows}</table>
      <table class="ruled"><tr><td rowspan="2">Class</td><td rowspan="2">Service</td><td colspan="2">Extent</td></tr>
        <tr><td>RT</td><td><span style="writing-mode: vertical-rl">MT</span></td></tr>${rows}</table>
      <table class="shaded">${rows}${rows}</table><table class="open">${rows}${rows}</table>
      <table class="dotted">${rows}</table><table class="ruled">${form}${form}</table>
      <table class="ruled"><tr><td>Pipe class</td><td>VT</td><td>RT of<br>girth welds</td><td>MT</td></tr></table>`),
  )
  assert.match(text, /^Pipe class {3}VT {3}RT of girth welds {3}MT$/m, 'the rows may follow on the next page')
  const shown = ['B1   Cooling water and all other utilities   -   10%', 'C3   Steam   5%   20%']
  // 4 lines of the plain table, 2 of headings, 6 × 2 from the ruled, shaded, open and dotted
  // tables, and 2 of the form make the 20. A merged heading is repeated in each row and column
  // that it covers.
  assert.deepEqual(text.split('\n').slice(0, 20), [
    ...shown,
    ...shown,
    'Class   Service   Extent   Extent',
    'Class   Service   RT   MT',
    ...[1, 2, 3, 4, 5, 6].flatMap(() => shown),
    'Min: 50   Gas: argon',
    'Max: 250   Flow: 12',
  ])
})

test('the signs of footnotes are no figures, and fractions stay', async () => {
  // Simply strung together, these would read 102, 11/2 and W-121, all of them plausible but wrong.
  const extent =
    '<p style="font: 12px Arial">Butt welds 10<sup>2</sup>, others 20 %<sup>1</sup>, NPS 1<sup>1</sup>/<sub>2</sub>, 2<sup>3</sup>⁄<sub>4</sub> in.</p><p style="font: 12px Arial">Weld W-12<sup>1</sup></p>'
  const { text } = await read('notes.pdf', await renderPdf(extent))
  assert.match(text, /Butt welds 10², others 20 %¹, NPS 1 1\/2, 2 3[/⁄]4 in\./)
  // The end of the line shows that the sign is dropped after W-12, whereas after 10 it stays as a
  // raised ².
  assert.match(text, /Weld W-12$/m)
})

test('a Word file gives the numbers that Word makes, merged cells, pages and its header', async () => {
  const paragraph = (text: string, properties = '') =>
    `<w:p><w:pPr>${properties}</w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`
  const cell = (text: string, properties = '') => `<w:tc><w:tcPr>${properties}</w:tcPr>${paragraph(text)}</w:tc>`
  const level = (at: number, format: string, text: string) =>
    `<w:lvl w:ilvl="${at}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/></w:lvl>`
  // Heading1 names list 7 without a level, which means the first. Heading2 takes the list from it
  // and sets only the level, so its number has two parts, and "Preheat" goes on from 2.1 to 2.2
  // although list items and a page break stand between.
  const file = word({
    'word/header1.xml': paragraph('Doc No XY-77'),
    'word/styles.xml': `<w:style w:styleId="Heading1"><w:pPr><w:numPr><w:numId w:val="7"/></w:numPr></w:pPr></w:style>
      <w:style w:styleId="Heading2"><w:basedOn w:val="Heading1"/><w:pPr><w:numPr><w:ilvl w:val="1"/></w:numPr></w:pPr></w:style>`,
    'word/numbering.xml': `<w:abstractNum w:abstractNumId="3">${level(0, 'decimal', '%1')}${level(1, 'decimal', '%1.%2')}${level(2, 'lowerRoman', '(%3)')}</w:abstractNum>
      <w:num w:numId="7"><w:abstractNumId w:val="3"/></w:num>`,
    'word/document.xml': [
      paragraph('SCOPE', '<w:pStyle w:val="Heading1"/>'),
      paragraph('WELDING', '<w:pStyle w:val="Heading1"/>'),
      paragraph('Welds &lt; 6 mm', '<w:pStyle w:val="Heading2"/>'),
      paragraph('clean;', '<w:numPr><w:ilvl w:val="2"/><w:numId w:val="7"/></w:numPr>'),
      paragraph('dry.', '<w:numPr><w:ilvl w:val="2"/><w:numId w:val="7"/></w:numPr>'),
      '<w:p><w:r><w:br w:type="page"/></w:r></w:p>',
      paragraph('Preheat', '<w:pStyle w:val="Heading2"/>'),
      `<w:tbl><w:tr>${cell('A1', '<w:vMerge w:val="restart"/>')}${cell('RT')}</w:tr>
        <w:tr>${cell('', '<w:vMerge/>')}${cell('MT')}</w:tr>
        <w:tr>${cell('Visual', '<w:gridSpan w:val="2"/>')}</w:tr></w:tbl>`,
    ].join(''),
  })
  const { text } = await read('spec.docx', file)
  // Empty lines do not count, but a form feed is text and stays. "A1" is repeated in the row that
  // its cell runs on into, while "Visual" comes once for its two columns.
  assert.deepEqual(text.split('\n').filter(Boolean), [
    'Doc No XY-77',
    '1   SCOPE',
    '2   WELDING',
    '2.1   Welds < 6 mm',
    '(i)   clean;',
    '(ii)   dry.',
    '\f',
    '2.2   Preheat',
    'A1   RT',
    'A1   MT',
    'Visual',
  ])
  await assert.rejects(read('old.docx', new TextEncoder().encode('no such file')))
})
