// A window of the app: the browser's engine without its tabs, address bar and keys.
//
// Closing loses nothing. While something is unsaved the page prevents `beforeunload`; the host then
// hides the window, asks the page the question `save-now`, and closes it once that is answered with true.
// On false the window comes back, and the page says why the changes could not be saved.
import { join } from 'node:path'
import { launch, type Page } from 'puppeteer-core'
import { launchOptions } from './browser.ts'
import type { PageServer } from './page-server.ts'

/** What every window's page must answer: false when its changes could not be saved. */
export interface ClosingQuestions {
  'save-now': () => boolean
}

type Served = PageServer<unknown, ClosingQuestions>

export interface AppWindow {
  page: Page
  /** Saves first, like the window's own button. */
  close(): Promise<void>
  /** Ends when the window is closed, by whomever. */
  closed: Promise<void>
}

export async function openWindow(options: {
  server: Served
  folder: string
  /** No window on the screen: for a computer without one. */
  headless: boolean
  log(message: unknown): void
}): Promise<AppWindow> {
  const common = launchOptions()
  const browser = await launch({
    ...common,
    headless: options.headless,
    userDataDir: join(options.folder, 'browser'),
    defaultViewport: null,
    // Its observer would copy every saved database once more.
    networkEnabled: false,
    args: [...common.args, `--app=${options.server.address}`, '--window-size=1400,900', '--class=tolvex-zod'],
    ignoreDefaultArgs: [...common.ignoreDefaultArgs, 'about:blank'],
  })
  const page = (await browser.pages())[0]!
  const closed = new Promise<void>(resolve => {
    page.once('close', resolve)
    browser.once('disconnected', resolve)
  })
  await showPage(page, options.server, options.log)
  return {
    page,
    closed: closed.then(() => browser.close()),
    async close() {
      if (await savedBeforeClosing(options.server)) await page.close()
    },
  }
}

/** Loads the app into a window's page, and watches it from then on. */
export async function showPage(page: Page, server: Served, log: (message: unknown) => void): Promise<void> {
  page.on('console', message => {
    if (!['warn', 'error'].includes(message.type()) || message.text().startsWith(SANDBOX_REMARK)) return
    const { url = '', lineNumber = 0 } = message.location()
    log(`renderer: ${message.text()} (${url.slice(url.lastIndexOf('/') + 1)}:${lineNumber + 1})`)
  })
  page.on('pageerror', failure => log(`renderer: ${failure instanceof Error ? failure.stack : failure}`))
  page.on('error', failure => log(`renderer gone: ${failure.message}`))
  // The browser asks before it closes a page only when the user has touched it, which this counts as.
  page.on('load', () => void page.evaluate('0').catch(() => {}))
  page.on('dialog', async dialog => {
    if (dialog.type() !== 'beforeunload') return dialog.dismiss()
    await setWindowState(page, 'minimized')
    await dialog.dismiss()
    if (await savedBeforeClosing(server)) await page.close()
    else await setWindowState(page, 'normal')
  })
  await page.browserContext().setCookie(server.cookie)
  await page.goto(server.address, { waitUntil: 'domcontentloaded' })
}

/** The browser's advice to those who frame foreign pages; ours frames none. */
const SANDBOX_REMARK = 'An iframe which has both allow-scripts and allow-same-origin'

/** True also for a page that is gone: it has nothing more to save. */
async function savedBeforeClosing(server: Served): Promise<boolean> {
  return server.isHeard() ? server.ask('save-now').catch(() => !server.isHeard()) : true
}

async function setWindowState(page: Page, windowState: 'minimized' | 'normal'): Promise<void> {
  const driver = await page.createCDPSession()
  const { windowId } = await driver.send('Browser.getWindowForTarget')
  await driver.send('Browser.setWindowBounds', { windowId, bounds: { windowState } })
  await driver.detach()
}
