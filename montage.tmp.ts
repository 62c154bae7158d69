// node montage.tmp.ts OUT.png HEIGHT files… : puts pictures side by side
import { readFileSync } from 'node:fs'
import { startBrowser } from './app/src/base/desktop/start-browser.ts'
/**
 * The first two arguments are the output and the height in pixels, and all others are pictures.
 */
const [out = '', height = '500', ...files] = process.argv.slice(2)
const browser = await startBrowser({ headless: true })
const tab = await browser.newPage()
await tab.setViewport({ width: 1600, height: 1000 })
// The pictures are written into the page as data, so it has no files to load.
await tab.setContent(`<body style="margin:0;background:#888"><div id=a style="display:flex;flex-wrap:wrap;gap:6px;width:1590px">${files.map(f => `<img style="height:${height}px" src="data:image/png;base64,${readFileSync(f).toString('base64')}">`).join('')}</div>`)
// Captures the whole box, even where it is taller than the window.
await (await tab.$('#a'))!.screenshot({ path: out as `${string}.png` })
await browser.close()
process.exit()
