// The browser whose engine shows the windows and prints the reports: one that is already on the computer.
import { accessSync, constants } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'
import { type Browser, type LaunchOptions, launch } from 'puppeteer-core'

/** Names a browser to use instead of the one that is found. */
export const BROWSER_SETTING = 'TOLVEX_BROWSER'

const WINDOWS_FOLDERS = ['ProgramFiles(x86)', 'ProgramFiles', 'LOCALAPPDATA']
const WINDOWS_PROGRAMS = ['Microsoft/Edge/Application/msedge.exe', 'Google/Chrome/Application/chrome.exe']
const MAC_FOLDERS = ['/Applications', join(homedir(), 'Applications')]
const MAC_NAMES = ['Google Chrome', 'Chromium', 'Microsoft Edge']
const LINUX_NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge']

/** The full path of the browser, or nothing when the computer has none that serves. */
export function findBrowser(): string | undefined {
  const chosen = process.env[BROWSER_SETTING]
  return (chosen ? [chosen] : placesToLook()).find(canRun)
}

function placesToLook(): string[] {
  const path = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  if (process.platform === 'win32') {
    const folders = WINDOWS_FOLDERS.flatMap(name => process.env[name] ?? [])
    return WINDOWS_PROGRAMS.flatMap(program => folders.map(folder => join(folder, program)))
  }
  if (process.platform === 'darwin')
    return MAC_NAMES.flatMap(name => MAC_FOLDERS.map(folder => `${folder}/${name}.app/Contents/MacOS/${name}`))
  return LINUX_NAMES.flatMap(name => path.map(folder => join(folder, name)))
}

function canRun(file: string): boolean {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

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

/** What the user reads when none is found. */
export function noBrowser(): string {
  const chosen = process.env[BROWSER_SETTING]
  return chosen
    ? `${BROWSER_SETTING} names the browser ${chosen}, which cannot be started. Correct the path or remove the setting.`
    : 'No browser was found to show the windows. Install Microsoft Edge, Google Chrome or Chromium ' +
        `(on Debian: sudo apt install chromium), or set ${BROWSER_SETTING} to the path of one.`
}
