/*
 * Measures the processor and wall time that pieceOf takes for a five-page scan made here and for
 * two isometrics, four runs each. The picture for the scan must already be in /tmp/look.
 */
import { readFileSync } from 'node:fs'
import { PDFDocument } from '@cantoo/pdf-lib'
import { pieceOf } from './app/src/base/reports/host/book-piece.ts'
const jpg = readFileSync('/tmp/look/scan.jpg')
const d = await PDFDocument.create()
// The digit added after the picture makes the bytes of each page differ.
for (let i = 0; i < 5; i++) d.addPage([612, 792]).drawImage(await d.embedJpg(Buffer.concat([jpg, Buffer.from(`${i}`)])), { x: 0, y: 0, width: 612, height: 792 })
const scan = await d.save()
for (const [name, pdf] of [['scan', scan], ['iso', readFileSync('/work/shared/isometrics/imperial-1.pdf')], ['iso2', readFileSync('/work/shared/isometrics/metric-1.pdf')]] as const) {
  for (let i = 0; i < 4; i++) {
    const before = process.cpuUsage(), t = performance.now()
    const p = await pieceOf(pdf, 3)
    const { user, system } = process.cpuUsage(before)
    // cpuUsage counts microseconds, so 1,500,000 prints as 1500.
    console.log(name, (pdf.length / 1e6).toFixed(2), 'MB', p.pages.length, 'pages', p.numbers.length, 'objects; cpu ms', Math.round((user + system) / 1000), 'wall', Math.round(performance.now() - t))
  }
}
