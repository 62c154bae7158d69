/*
 * Compares the cost of printing a small table to PDF with a new browser page each time and with
 * one page used again. Both ways run twice, by turns, so that a drift of the machine shows.
 */
import { execSync } from 'node:child_process'
import { startBrowser } from './app/src/base/desktop/start-browser.ts'
const body = `<title>x</title><style>table{border-collapse:collapse}td{border:1px solid}</style><table>${'<tr><td>W-1<td>ISO<td>Accept<td>2026-01-01</tr>'.repeat(40)}</table>`
const cpuOf = (pid: number): number => {
  const all = execSync('ps -eo pid,ppid,times,cputimes --no-headers').toString().trim().split('\n').map(l => l.trim().split(/\s+/).map(Number))
  // ps may list a child before its parent, so one pass can miss it. Five passes reach at least
  // five generations down.
  const kids = new Set([pid]); for (let i = 0; i < 5; i++) for (const [p, pp] of all) if (kids.has(pp!)) kids.add(p!)
  let sum = 0
  // The process name may hold spaces, so counting starts after its bracket. A process that has
  // ended meanwhile adds nothing.
  for (const p of kids) try { const f = execSync(`cat /proc/${p}/stat 2>/dev/null`).toString().split(') ')[1]!.split(' '); sum += Number(f[11]) + Number(f[12]) + Number(f[13]) + Number(f[14]) } catch {}
  // Turns clock ticks into milliseconds, at 100 ticks a second.
  return sum * 10
}
const browser = await startBrowser({ headless: true })
const pid = browser.process()!.pid!
const N = 12
for (const mode of ['new', 'reuse', 'new', 'reuse']) {
  let page = await browser.newPage()
  await page.setJavaScriptEnabled(false)
  const b = cpuOf(pid), t = performance.now()
  for (let i = 0; i < N; i++) {
    if (mode === 'new') { await page.close(); page = await browser.newPage(); await page.setJavaScriptEnabled(false) }
    await page.goto(`data:text/html,${encodeURIComponent(body)}`)
    await page.pdf({ format: 'letter', tagged: false, displayHeaderFooter: true, headerTemplate: '<span></span>', footerTemplate: '<span class=pageNumber></span>' })
  }
  console.log(mode, 'cpu ms each', Math.round((cpuOf(pid) - b) / N), 'wall', Math.round((performance.now() - t) / N))
  await page.close()
}
await browser.close()
process.exit()
