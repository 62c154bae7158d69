/*
 * Draws a made-up examination report in a headless browser and saves it as a JPEG. The scripts
 * that build scans read that picture, so this one has to run first.
 */
import { writeFileSync } from 'node:fs'
import { startBrowser } from './app/src/base/desktop/start-browser.ts'
const browser = await startBrowser({ headless: true })
const tab = await browser.newPage()
await tab.setViewport({ width: 1700, height: 2200 })
await tab.setContent(`<body style="background:#f4f1ea;font:28px serif;margin:120px"><h1>RADIOGRAPHIC EXAMINATION REPORT</h1>${'<p>Weld W-1 film 0-10 acceptable density 2.4 IQI 1B remarks none observed by technician level II</p>'.repeat(30)}`)
await tab.screenshot({ path: '/tmp/look/scan.jpg', type: 'jpeg', quality: 85 })
await browser.close()
process.exit()
