// The browser whose engine shows the windows and prints the reports: one that is already on the computer.
import { accessSync, constants } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'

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

/** Without a display there is a window all the same, which nobody sees. */
export const hasDisplay = (): boolean =>
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)

/** What the user reads when none is found. */
export function noBrowser(): string {
  const chosen = process.env[BROWSER_SETTING]
  return chosen
    ? `${BROWSER_SETTING} names the browser ${chosen}, which cannot be started. Correct the path or remove the setting.`
    : 'No browser was found to show the windows. Install Microsoft Edge, Google Chrome or Chromium ' +
        `(on Debian: sudo apt install chromium), or set ${BROWSER_SETTING} to the path of one.`
}
