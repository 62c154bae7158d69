// Prints a report page to PDF on this computer, in a browser that nobody sees.
// The page is served with a policy that the browser keeps: no script runs, and nothing is loaded from outside.
import { randomBytes } from 'node:crypto'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Browser, PDFOptions } from 'puppeteer-core'
import { PRODUCT, WEB_SITE } from '../product.ts'
import { hasDisplay } from './browser.ts'
import { profileIn, startBrowser } from './start-browser.ts'

/** Styles and pictures must be inside the page. A bare one fills its sheets, upright unless its style says more. */
export async function renderPdf(html: string | Uint8Array, landscape = false, bare = false): Promise<Uint8Array> {
  await using served = await serveReport(html)
  return await withBrowser(browser => print(browser, served.address, bare ? BARE : { ...NORMAL, landscape }))
}

async function print(browser: Browser, address: string, setup: PDFOptions): Promise<Uint8Array> {
  const page = await browser.newPage()
  const printed = async () => {
    await page.setJavaScriptEnabled(false)
    await page.goto(address, { timeout: 0 })
    // Tags for screen readers would take a long report four times as long, and twenty times the size.
    return page.pdf({ ...setup, timeout: 0, tagged: false })
  }
  // The driver would wait for ever for a page that is gone.
  const crash = new Promise<never>((_, reject) => {
    page.once('error', () => reject(new Error('The browser ran out of memory while printing. Print less at once.')))
  })
  try {
    return await Promise.race([printed(), crash])
  } finally {
    await page.close()
  }
}

const BARE: PDFOptions = { format: 'letter', printBackground: true, preferCSSPageSize: true }

const NORMAL: PDFOptions = {
  ...BARE,
  margin: { top: '0.5in', right: '0.5in', bottom: '0.6in', left: '0.5in' },
  displayHeaderFooter: true,
  headerTemplate: '<span></span>',
  footerTemplate: `
    <div style="display: flex; justify-content: space-between; gap: 16px; width: 100%; padding: 0 0.5in; font-size: 8px; color: #777; white-space: nowrap">
      <span class="title" style="white-space: normal"></span>
      <span>Prepared with ${PRODUCT} · ${WEB_SITE}</span>
      <span>Page <span class="pageNumber"></span> of <span class="totalPages"></span></span>
    </div>`,
}

const POLICY = "default-src 'none'; style-src 'unsafe-inline'; img-src data:; font-src data:; sandbox"

/** An address on this computer holds a page of any length; only who knows its random name gets it. */
async function serveReport(html: string | Uint8Array): Promise<AsyncDisposable & { address: string }> {
  const path = `/${randomBytes(32).toString('hex')}`
  const server = createServer((request, response) => {
    if (request.url !== path) return void response.writeHead(404).end()
    response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Content-Security-Policy': POLICY }).end(html)
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(0, '127.0.0.1', resolve)
  })
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`,
    async [Symbol.asyncDispose]() {
      server.closeAllConnections()
      server.close()
    },
  }
}

let running: Promise<Browser> | undefined
let prints = 0
let closing: NodeJS.Timeout | undefined

/** Starting takes a second, so the browser stays for prints that follow at once, such as the sections of a book. */
async function withBrowser<Result>(print: (browser: Browser) => Promise<Result>): Promise<Result> {
  clearTimeout(closing)
  prints++
  running ??= start()
  try {
    return await print(await running)
  } finally {
    if (--prints === 0) closing = setTimeout(stop, 1000)
  }
}

let userDataDir: string | undefined

/** Prints with one profile that stays: a browser does much for a new one, down to signing its user in. */
export const keepPrintingProfile = (userData: string): void => {
  userDataDir = profileIn(userData, 'browser-printing')
}

/** The one before may still be ending: two cannot have one profile. */
let ended: Promise<unknown> = Promise.resolve()

function start(): Promise<Browser> {
  const browser = ended.then(startUnseen)
  // After a crash, or when it did not start, the next print tries again.
  const forget = () => {
    if (running === browser) running = undefined
  }
  browser.then(started => started.once('disconnected', forget), forget)
  return browser
}

async function startUnseen(): Promise<Browser> {
  const options = { userDataDir, protocolTimeout: 0 }
  try {
    return await startBrowser({ ...options, headless: true })
  } catch (failure) {
    if (!hasDisplay()) throw failure
    // Some companies forbid a browser without a window: it gets one that stands beside the screen.
    return startBrowser({ ...options, headless: false, args: ['--window-position=-32000,-32000'] })
  }
}

function stop(): void {
  const browser = running
  running = undefined
  ended = Promise.resolve(browser?.then(started => started.close())).catch(() => {})
}
