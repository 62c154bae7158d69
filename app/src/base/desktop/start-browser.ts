// Starts the browser as a part of the app: for its windows, and for printing.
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
    throw new Error(
      `The browser ${common.executablePath} did not start: ${(failure as Error).message}\n` +
        'A policy of your company may keep programs from driving it (RemoteDebuggingAllowed). ' +
        `${BROWSER_SETTING} names another browser.`,
      { cause: failure },
    )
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
      // The browser refuses its sandbox to root; --test-type hides the warning bar about that.
      ...(asRoot ? ['--no-sandbox', '--test-type'] : []),
    ],
    // It says that the browser is driven by a program, in a bar over the page.
    ignoreDefaultArgs: ['--enable-automation'],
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
