// A window of the app: the browser's engine without its tabs, address bar and keys.
//
// Closing loses nothing. While something is unsaved the page prevents `beforeunload`; the host then
// hides the window, asks the page the question `save-now`, and closes it once that is answered with true.
// On false the window comes back, and the page asks the user whether to close all the same.
import type { Page } from 'puppeteer-core'
import { hasDisplay } from './browser.ts'
import type { ClosingQuestions } from './common/bridge.ts'
import { STOPPED, withSources } from './page-files.ts'
import type { PageServer } from './page-server.ts'
import { profileIn, startBrowser } from './start-browser.ts'

type Served = PageServer<unknown, ClosingQuestions>

export interface AppWindow {
  page: Page
  /** Saves first, like the window's own button. */
  close(): Promise<void>
  /** Ends when the window is closed, by whomever. */
  closed: Promise<void>
}

export interface WindowOptions {
  server: Served
  /** The user-data folder. */
  folder: string
  /** Of the window's browser profile; each window has its own. */
  profile: string
  log(message: unknown): void
}

const openWindows = new Set<AppWindow>()

/** Ends once every window is closed: each saves first, and its user may keep it open. */
export async function closeWindows(): Promise<void> {
  await Promise.all([...openWindows].map(window => Promise.race([window.close(), window.closed])))
  await Promise.all([...openWindows].map(window => window.closed))
}

/** Of the window in which the user is. */
export async function pageInUse(): Promise<Page | undefined> {
  for (const { page } of openWindows) if (await page.evaluate('document.hasFocus()')) return page
  return [...openWindows][0]?.page
}

export async function openWindow(options: WindowOptions): Promise<AppWindow> {
  const browser = await startBrowser({
    headless: !hasDisplay(),
    userDataDir: profileIn(options.folder, options.profile),
    defaultViewport: null,
    // A policy that forbids driving the browser shows as an empty window that never answers.
    protocolTimeout: 30_000,
    args: [`--app=${options.server.address}`, '--class=tolvex-zod'],
    ignoreDefaultArgs: ['about:blank'],
  })
  const gone = new Promise<void>(resolve => browser.once('disconnected', resolve))
  const shown = await showPage((await browser.pages())[0]!, options.server, options.log)
  const window: AppWindow = {
    ...shown,
    closed: Promise.race([shown.closed, gone]).then(async () => {
      openWindows.delete(window)
      await browser.close()
    }),
  }
  openWindows.add(window)
  return window
}

/** Loads the app into a window's page, and watches it from then on. */
export async function showPage(page: Page, server: Served, log: (message: unknown) => void): Promise<AppWindow> {
  const closed = new Promise<void>(resolve => page.once('close', () => resolve()))
  const report = async (text: string) => log(`renderer: ${withSources(text, await server.files)}`)
  page.on('console', message => {
    if (!['warn', 'error'].includes(message.type()) || message.text().startsWith(SANDBOX_REMARK)) return
    const { url = '', lineNumber = 0, columnNumber = 0 } = message.location()
    void report(`${message.text()} (${url}:${lineNumber + 1}:${columnNumber + 1})`)
  })
  page.on('pageerror', failure => void report(failure instanceof Error ? failure.stack! : String(failure)))
  page.on('error', failure => {
    log(`renderer gone: ${failure.message}`)
    page.goto(server.address + STOPPED).catch(() => {})
  })
  // The browser asks before it closes a page only when the user has touched it, which this counts as.
  page.on('load', () => void page.evaluate('0').catch(() => {}))
  page.on('dialog', async dialog => {
    await dialog.dismiss()
    if (dialog.type() === 'beforeunload') await closeSaved(page, server)
  })
  await page.browserContext().setCookie(server.cookie)
  // A slow computer takes its time, and whoever closes the window ends this.
  await page.goto(server.address, { waitUntil: 'domcontentloaded', timeout: 0 })
  return { page, closed, close: () => closeSaved(page, server) }
}

/** The browser's advice to those who frame foreign pages; ours frames none. */
const SANDBOX_REMARK = 'An iframe which has both allow-scripts and allow-same-origin'

/** Once only: a second press on the closing button changes nothing. */
async function closeSaved(page: Page, server: Served): Promise<void> {
  if (closing.has(page)) return
  closing.add(page)
  try {
    // With its last window the browser ends, perhaps before it answers.
    if (await mayClose(page, server)) await page.close().catch(() => {})
  } finally {
    closing.delete(page)
  }
}

async function mayClose(page: Page, server: Served): Promise<boolean> {
  const showAgain = await hide(page)
  // A page that is gone has nothing more to save.
  const ask = (question: keyof ClosingQuestions) => server.ask(question).catch(() => !server.isHeard())
  if ((await ask('save-now')) && !(await server.ask('has-drafts').catch(() => false))) return true
  await showAgain()
  return ask('close-unsaved')
}

const closing = new WeakSet<Page>()

/** Answers how it comes back as it was. */
async function hide(page: Page): Promise<() => Promise<unknown>> {
  const driver = await page.createCDPSession()
  const { windowId, bounds } = await driver.send('Browser.getWindowForTarget')
  const setState = (windowState: typeof bounds.windowState) =>
    driver.send('Browser.setWindowBounds', { windowId, bounds: { windowState } })
  await setState('minimized')
  return async () => {
    await setState(bounds.windowState)
    // Else it is there but hears no key.
    await page.bringToFront()
  }
}
