// Starts the browser as a part of the app: for its windows, and for printing.
import { accessSync, constants, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { type Browser, type LaunchOptions, launch } from 'puppeteer-core'
import { BROWSER_SETTING, findBrowser, noBrowser } from './browser.ts'

type StartOptions = Omit<LaunchOptions, 'ignoreDefaultArgs'> & { ignoreDefaultArgs?: string[] }

/** Starts the browser for a window, or for printing. */
export async function startBrowser(options: StartOptions): Promise<Browser> {
  const common = launchOptions()
  try {
    return await launch({
      ...common,
      ...options,
      args: [...common.args, ...(options.args ?? [])],
      ignoreDefaultArgs: [...common.ignoreDefaultArgs, ...(options.ignoreDefaultArgs ?? [])],
    })
  } catch (failure) {
    const rules = options.headless ? 'HeadlessModeEnabled or RemoteDebuggingAllowed' : 'RemoteDebuggingAllowed'
    throw new Error(
      `The browser ${common.executablePath} did not start: ${(failure as Error).message}\n` +
        `A policy of your company may keep programs from driving it (${rules}). ` +
        `${BROWSER_SETTING} names another browser.`,
      { cause: failure },
    )
  }
}

/**
 * A folder that keeps a browser's profile. Each window has its own: a browser hands a second one over to the first.
 * None in a read-only folder: the window opens all the same, and says what it cannot save.
 */
export function profileIn(userData: string, name: string): string | undefined {
  // On Windows the user-data folder travels with its user: the browser's many files would hold up every log-on.
  const { APPDATA = '', LOCALAPPDATA = '' } = process.env
  const place = join(process.platform === 'win32' ? userData.replace(APPDATA, LOCALAPPDATA) : userData, name)
  try {
    mkdirSync(place, { recursive: true })
    accessSync(place, constants.W_OK)
    return place
  } catch {
    return undefined
  }
}

function launchOptions() {
  const executablePath = findBrowser()
  if (!executablePath) throw new Error(noBrowser())
  const asRoot = process.getuid?.() === 0
  return {
    executablePath,
    args: [
      '--no-default-browser-check',
      // Date fields follow the page's language, which writes days as the tables do, and not the computer's.
      '--enable-features=LangAttributeAwareFormControlUI',
      // On Windows the browser else starts itself again, as another user or without a compatibility layer,
      // and the pipe is lost.
      '--edge-skip-compat-layer-relaunch',
      '--do-not-de-elevate',
      // For some features a browser tries to sign its user in with an empty password, which can lock his account; and
      // where a company makes its users sign in to the browser, its page would stand in place of the app's.
      '--disable-features=AutofillAiWalletPrivatePasses,AutofillAmbientAutofill,msForceBrowserSignIn',
      // The browser refuses its sandbox to root; --test-type hides the warning bar about that.
      ...(asRoot ? ['--no-sandbox', '--test-type'] : []),
    ],
    // The first says that the browser is driven by a program, in a bar over the page. With the second it does not start
    // where a company forces extensions upon it.
    ignoreDefaultArgs: ['--enable-automation', '--disable-extensions'],
    // Through a pipe the browser ends with the host, and no other program can drive it, as through a port.
    pipe: true,
    // Its observer would copy every saved database once more.
    networkEnabled: false,
    // Ending the app is the host's business: it saves first.
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
  } satisfies LaunchOptions
}
