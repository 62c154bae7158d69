// Opening things with the programs that the user set for them, and showing files in the file manager.
// No command goes through a shell, so no file name can become one.
import { spawn } from 'node:child_process'
import { dirname, isAbsolute } from 'node:path'
import { pathToFileURL } from 'node:url'

/** A file, a folder or an address. A file that no program opens is shown in its folder. */
export function openWithDefault(target: string): void {
  // rundll32 knows only the letters of the system's own language, as in most addresses and not in all file names.
  if (process.platform === 'win32' && isAbsolute(target)) run('explorer', [`"${target}"`])
  else if (process.platform === 'win32') run('rundll32', ['url.dll,FileProtocolHandler', target])
  else if (process.platform === 'darwin') run('open', [target], () => showUnopened(target))
  // Otherwise it ends with the code of the program that it opened.
  else run('xdg-open', [target], code => (code === 3 || code === 4) && showUnopened(target))
}

function showUnopened(target: string): void {
  if (isAbsolute(target)) showInFileManager(target)
}

export function showInFileManager(file: string): void {
  if (process.platform === 'win32') run('explorer', [`/select,"${file}"`])
  else if (process.platform === 'darwin') run('open', ['-R', file])
  // Not every file manager knows the call that selects a file; each can open its folder.
  else run('gdbus', [...SHOW_ITEMS, `["${pathToFileURL(file).href}"]`, ''], () => run('xdg-open', [dirname(file)]))
}

const SHOW_ITEMS = (
  'call --session --dest org.freedesktop.FileManager1 --object-path /org/freedesktop/FileManager1 ' +
  '--method org.freedesktop.FileManager1.ShowItems'
).split(' ')

/** Virus scanners and rules of a company end a program right after its start. */
const TRIAL_MS = 300

export function startProgram(file: string, options: readonly string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    // Windows does not replace the folder in which a program was started.
    const child = spawn(file, options, { cwd: dirname(file), detached: true, stdio: 'ignore' })
    child.once('error', reject)
    child.once('exit', code => reject(new Error(`it ended at once (${code})`)))
    child.once('spawn', () => setTimeout(resolve, TRIAL_MS))
    child.unref()
  })
}

/** The program lives on when the app ends. */
function run(program: string, options: string[], otherwise?: (code?: number) => void): void {
  const child = spawn(program, options, { detached: true, stdio: 'ignore', windowsVerbatimArguments: true })
  child.on('error', failure => {
    console.error(`Could not start ${program}: ${failure.message}`)
    otherwise?.()
  })
  child.on('exit', code => code && otherwise?.(code))
  child.unref()
}
