/*
 * Measures how the app copes with building a turnover book from 500 filed documents. It first
 * writes the PDFs to a temporary folder and links them to generated welds, materials and welders.
 * Then it opens the app on that data, times the turnover screen, starts the build and follows it
 * to its closing message. Meanwhile it records the longest waits of window and host and the peak
 * memory of this process.
 */
import { mkdirSync, readFileSync, writeFileSync, statSync, mkdtempSync } from 'node:fs'
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { PDFDocument } from '@cantoo/pdf-lib'
import { openApp } from './app/src/base/desktop/testing/open-app.ts'
import { renderPdf } from './app/src/base/desktop/printing.ts'
import { generatedProject } from './tools/generated-project.ts'

const WELDS = Number(process.env.WELDS ?? 20000)
const data: any = generatedProject(WELDS)
const folder = mkdtempSync('/tmp/measure-')
const docs = `${folder}/documents`
mkdirSync(`${docs}/iso`, { recursive: true }); mkdirSync(`${docs}/nde`); mkdirSync(`${docs}/mtr`); mkdirSync(`${docs}/wpq`)
const iso = ['imperial-1', 'metric-1', 'one-pen-1', 'imperial-2', 'metric-2'].map(n => readFileSync(`/work/shared/isometrics/${n}.pdf`))
const jpg = readFileSync('/tmp/look/scan.jpg')
/**
 * The number n goes into the bytes of every picture, so no two documents share one. The welder
 * papers count from 1000 to stay clear of the 0 to 149 of the examination reports.
 */
async function scan(pages: number, n: number) {
  const d = await PDFDocument.create()
  for (let i = 0; i < pages; i++) {
    // each page its own picture, as a scanner does
    const own = Buffer.concat([jpg, Buffer.from(`${n}-${i}`)])
    const img = await d.embedJpg(own)
    d.addPage([612, 792]).drawImage(img, { x: 0, y: 0, width: 612, height: 792 })
  }
  return d.save()
}
const mtr = await renderPdf(`<title>MTR</title>${'<h1>Mill test report</h1><p style="break-after:page">C Mn Si</p>'.repeat(3)}`)
let filed = 0
for (let i = 0; i < 150; i++) { writeFileSync(`${docs}/iso/${i}.pdf`, iso[i % 5]!); filed++ }
// Between 4 and 8 pages, by turns.
for (let i = 0; i < 150; i++) { writeFileSync(`${docs}/nde/${i}.pdf`, await scan(4 + (i % 5), i)); filed++ }
for (let i = 0; i < 150; i++) { writeFileSync(`${docs}/mtr/${i}.pdf`, mtr); filed++ }
for (let i = 0; i < 50; i++) { writeFileSync(`${docs}/wpq/${i}.pdf`, await scan(2, 1000 + i)); filed++ }
// Twelve welds in a row share a drawing, so the first 1800 welds use up the 150 files and the rest
// have none.
data.welds.forEach((w: any, i: number) => { const d = Math.floor(i / 12); if (d < 150) { w.isoDoc = `iso/${d}.pdf` } })
data.welds.filter((w: any) => w.ndeResult).forEach((w: any, i: number) => { w.ndeDoc = `nde/${i % 150}.pdf` })
const heats = [...new Set(data.welds.map((w: any) => w.heat1))].slice(0, 400)
// The first 150 heats have a certificate. Heat 200 names a file that is not written above, which
// gives the build a missing document to deal with.
data.materials = heats.map((heat, i) => ({ id: `m${i}`, projectId: 'generated', heat, spec: 'A106 Gr B', doc: i < 150 ? `mtr/${i}.pdf` : i === 200 ? 'mtr/gone.pdf' : '' }))
data.welders.slice(0, 50).forEach((w: any, i: number) => { w.quals[0].doc = `wpq/${i}.pdf` })
console.log('filed', filed)
const app = await openApp({ data, folder, size: { width: 1400, height: 1000 } })
app.dialogs.save = '/tmp/look/book.pdf'
const t0 = performance.now()
await app.act('go', { v: 'turnover' })
await app.page.waitForSelector('.book-sections')
console.log('screen opens (first)', Math.round(performance.now() - t0))
/**
 * Both clicks happen inside the page, so the time holds no round trip to it. Going to the
 * dashboard first makes the turnover screen open anew.
 */
const again = await app.page.evaluate(() => { const b = document.createElement('button'); b.dataset.act = 'go'; b.dataset.v = 'dashboard'; document.body.append(b); b.click(); const t = performance.now(); b.dataset.v = 'turnover'; b.click(); const e = performance.now() - t; b.remove(); return e })
console.log('screen opens again', Math.round(again))
await app.page.evaluate(() => {
  const w = window as any; w.longest = 0; let last = performance.now()
  // Each tick notes how long ago the last one ran. Work that blocks the window for 80 ms shows up
  // as a gap of at least that.
  const tick = () => { const now = performance.now(); w.longest = Math.max(w.longest, now - last); last = now; setTimeout(tick, 0) }
  tick()
})
const delay = monitorEventLoopDelay({ resolution: 5 }); delay.enable()
let peak = 0; const base = process.memoryUsage().rss / 1e6
const timer = setInterval(() => { peak = Math.max(peak, process.memoryUsage().rss / 1e6) }, 50)
const t1 = performance.now()
await app.act('to-build')
let last = ''
for (;;) {
  await new Promise(r => setTimeout(r, 300))
  const [now] = await app.texts('#working')
  // Prints a progress text when it changes, but leaves out those that count single documents.
  if (now !== last && !/document \d/.test(now ?? '')) console.log(Math.round(performance.now() - t1), now)
  last = now ?? ''
  const said = await app.said()
  if (/saved|Could not/.test(said ?? '')) { console.log(said); break }
}
clearInterval(timer)
// The message is looked for every 300 ms, so the seconds can be that much too long. The delay is
// recorded in nanoseconds.
console.log('seconds', ((performance.now() - t1) / 1000).toFixed(1), 'MB before', Math.round(base), 'peak', Math.round(peak), 'host longest wait ms', Math.round(delay.max / 1e6))
console.log('window longest wait ms', await app.page.evaluate(() => Math.round((window as any).longest)))
console.log('left out', await app.texts('.left-out li'))
console.log('size MB', Math.round(statSync('/tmp/look/book.pdf').size / 1e6))
await app.close()
process.exit()
