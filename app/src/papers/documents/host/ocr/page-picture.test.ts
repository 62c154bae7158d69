/*
 * Builds one-page PDFs in memory, runs them through `withPdf` and `pagePicture`, and probes the
 * grey picture down its middle column, once for a plain grey image and once for a mask.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { PDFDocument, PDFName } from '@cantoo/pdf-lib'
import { withPdf } from '../open-pdf.ts'
import { pagePicture } from './page-picture.ts'

/**
 * On 200 points this is 288 dpi, which `goodScale` neither enlarges nor halves: 4 pixels a point.
 * A multiple of 8 leaves no padding bits in a row.
 */
const SIDE = 800

/** A page that one scan fills, black and white, its upper half black. */
async function scanned(kind: object): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  const page = document.addPage([200, 200])
  // 80,000 bytes, the first 40,000 zero: rows 0 to 399. A 0 bit is black in DeviceGray, and in a
  // mask it paints with the fill colour, black by default.
  const pixels = new Uint8Array((SIDE * SIDE) / 8).fill(255).fill(0, 0, (SIDE * SIDE) / 16)
  const shape = { Type: 'XObject', Subtype: 'Image', Width: SIDE, Height: SIDE, BitsPerComponent: 1 }
  page.node.setXObject(
    PDFName.of('Scan'),
    document.context.register(document.context.stream(pixels, { ...shape, ...kind })),
  )
  page.node.set(
    PDFName.of('Contents'),
    document.context.register(document.context.stream('200 0 0 200 0 0 cm /Scan Do')),
  )
  return document.save()
}

test('a scan is seen as it lies on the page, also a fax, which is a mask for black ink', async () => {
  for (const kind of [{ ColorSpace: 'DeviceGray' }, { ImageMask: true }]) {
    const picture = await withPdf(await scanned(kind), async document => pagePicture(await document.getPage(1), false))
    const { width, height, grey } = picture!
    const at = (share: number) => grey[Math.round(share * height) * width + width / 2]
    assert.deepEqual([at(0.1), at(0.45), at(0.55), at(0.9)], [0, 0, 255, 255], JSON.stringify(kind))
  }
})
