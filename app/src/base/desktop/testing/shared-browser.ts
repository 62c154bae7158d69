// One headless browser for all test files: `npm test` starts it, each test connects with a context of its own.
// A test file that is run alone starts its own.
import { type Browser, connect } from 'puppeteer-core'
import { startBrowser } from '../start-browser.ts'

const SHARED = 'TOLVEX_TEST_BROWSER'
const SETTINGS = { networkEnabled: false, defaultViewport: { width: 1400, height: 900 } }
/** A busy machine takes its time to start it. */
const start = (): Promise<Browser> => startBrowser({ ...SETTINGS, headless: true, pipe: false, timeout: 120_000 })

let browser: Browser | undefined

/** Called by the test runner, whose processes inherit the address. */
export async function globalSetup(): Promise<void> {
  browser = await start()
  process.env[SHARED] = browser.wsEndpoint()
}

export const globalTeardown = async (): Promise<void> => browser?.close()

/** `leave` lets go of it, so that the process can end. */
export async function useBrowser(): Promise<{ browser: Browser; leave(): Promise<void> }> {
  const browserWSEndpoint = process.env[SHARED]
  if (browserWSEndpoint) {
    const shared = await connect({ ...SETTINGS, browserWSEndpoint })
    return { browser: shared, leave: () => shared.disconnect() }
  }
  const own = await start()
  return { browser: own, leave: () => own.close() }
}
