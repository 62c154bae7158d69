/*
 * Writes weld maps from a small PDF made in memory and reads them back with a PDF reader, so that
 * what counts is what a viewer finds in the file. The source has a page with shifted edges and a
 * note, which the tests turn or mark up, between two pages that must vanish. Placements are given
 * from the top left of the page as seen, while the annotations of the first test are compared in
 * the PDF's own coordinates, from the bottom left. The last test looks at the cut-down font by
 * itself.
 */
import assert from 'node:assert/strict'
import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { fileURLToPath } from 'node:url'
import { degrees, PDFDocument } from '@cantoo/pdf-lib'
import type { Box, DrawnPage } from '../../../papers/documents/common/drawn-page.ts'
import { withPdf } from '../../../papers/documents/host/open-pdf.ts'
import { readPage } from '../../../papers/isometrics/host/read-pages.ts'
import { colorOf } from '../common/joint-colors.ts'
import { partOfFont } from './part-of-font.ts'
import { type Placement, writeWeldMap } from './weld-map-pdf.ts'

/**
 * The second line has letters outside Latin-1, which the markup must carry through.
 */
const tagged: Placement = {
  joint: [100, 50],
  lines: ['W-001', 'Łódź'],
  color: colorOf('FW'),
  radius: 10,
  box: [150, 20, 230, 70],
  leader: [
    [110, 50],
    [150, 45],
  ],
}

/** Three pages; the second is cut at its edges and has a note. */
async function source(): Promise<PDFDocument> {
  const document = await PDFDocument.create()
  document.setTitle('Isometrics')
  for (let at = 0; at < 3; at++) {
    const page = document.addPage([500, 400])
    // Random text cannot be packed away to almost nothing, so a page left behind shows in the size
    // of the map.
    page.drawText(randomBytes(10_000).toString('hex'))
  }
  const page = document.getPage(1)
  // The corner is not at 0, so a markup that ignores the crop box lands in the wrong place.
  page.setCropBox(20, 30, 460, 340)
  const note = { Type: 'Annot', Subtype: 'Text', Rect: [0, 0, 20, 20] }
  page.node.addAnnot(document.context.register(document.context.obj(note)))
  return document
}

test('a map holds its sheet alone, with markups that can be edited where the joints are seen', async () => {
  const bytes = await (await source()).save()
  const legend = { box: [10, 300, 110, 330] as Box, lines: ['A'] }
  // The second placement keeps its leader but has no box, and so gets a circle alone. That is why
  // a lone Circle stands before the legend's FreeText.
  const map = await writeWeldMap(bytes, 1, [tagged, { ...tagged, box: null }], legend)
  assert(map.length < 0.7 * bytes.length, 'the other sheets are gone')
  const { pages, annotations, info } = await withPdf(map, async document => ({
    pages: document.numPages,
    annotations: await (await document.getPage(1)).getAnnotations(),
    info: (await document.getMetadata()).info as { Title: string },
  }))
  const [note, circle, leader, tag, ...rest] = annotations
  assert.equal(pages, 1)
  assert.deepEqual(
    [note, circle, leader, tag, ...rest].map(({ subtype }) => subtype),
    ['Text', 'Circle', 'PolyLine', 'FreeText', 'Circle', 'FreeText'],
  )
  // The page is seen from (20, 30) to (480, 370).
  const around = (rect: number[]) => rect.map(side => Math.round(side * 10) / 10)
  // The joint at (100, 50) lies at 20 + 100 = 120 and 370 - 50 = 320, the middle of this box.
  assert.deepEqual(around(circle.rect), [107.4, 307.4, 132.6, 332.6])
  // Top and bottom change places as y is turned over: 370 - 70 = 300 and 370 - 20 = 350.
  assert.deepEqual(around(tag.rect), [170, 300, 250, 350])
  assert.equal(tag.contentsObj.str.replace(/\s/g, ' '), 'W-001 Łódź')
  assert.equal(info.Title, 'Isometrics')
})

test('a page that is shown turned looks as before, with markups that stand upright', async () => {
  // -90 has to work as 270 does.
  for (const angle of [90, 180, 270, -90]) {
    const document = await source()
    const page = document.getPage(1)
    page.drawText('N', { x: 100, y: 200 })
    const cloud = { Type: 'Annot', Subtype: 'Square', Rect: [100, 100, 150, 120] }
    page.node.addAnnot(document.context.register(document.context.obj(cloud)))
    page.setRotation(degrees(angle))
    const bytes = await document.save()
    // The reader counts pages from 1: the page is second in the source and first in the map.
    const seen = await withPdf(bytes, pdf => readPage(pdf, 2))
    const map = await withPdf(await writeWeldMap(bytes, 1, [tagged], null), pdf => readPage(pdf, 1))
    assert.deepEqual([map.rotate, map.width, map.height], [0, seen.width, seen.height])
    const places = ({ chars }: DrawnPage) => chars.map(({ c, x0, y0 }) => [c, Math.round(x0), Math.round(y0)])
    assert.deepEqual(places(map), places(seen))
    const [, square, circle] = map.annots
    assert.deepEqual(square!.rect, seen.annots[1]!.rect)
    // The same for every angle, as the place is measured on the page as seen: 100 and 50, give or
    // take 13.
    assert.deepEqual(
      circle!.rect.map(side => Math.round(side)),
      [87, 37, 113, 63],
    )
  }
})

test('the markups bring the letters that not every PDF reader has', () => {
  const font = readFileSync(fileURLToPath(import.meta.resolve('pdfjs-dist/standard_fonts/LiberationSans-Bold.ttf')))
  const { file, letters } = partOfFont(font, 'Łódź Şahin Дом 日')
  // Each letter comes once, in the order of first use, so the second space is gone; 日 is not in
  // this font and is left out.
  assert.equal([...letters.keys()].join(''), 'Łódź ŞahinДом')
  assert.ok(file.length < font.length / 20, `${file.length} bytes`)
  // The part is a font itself, with the same letters in it.
  assert.equal(letters.get('Ł')!.width, 611)
  // No two letters may share a glyph, or one would be shown as the other.
  assert.equal(new Set([...letters.values()].map(({ glyph }) => glyph)).size, letters.size)
})
