// Choosing files, a place to save, or a folder, with the dialogs that each system brings.
// Names go in by environment variables or as arguments, never inside a script.
//
// The browser's own dialog for opening files takes no title, and on a plain Linux desktop
// it takes Enter and a double click for Cancel. Windows uses it all the same: see choose-in-page.ts.
import { type ExecFileException, execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, delimiter, join, resolve } from 'node:path'
import { hasDisplay } from './browser.ts'
import type { FileType } from './desktop.ts'

/** None when the user cancels. */
export async function chooseFiles(title: string, type: FileType, several = false): Promise<string[]> {
  return (await askForFiles(title, type, several))?.split(/\r?\n/) ?? []
}

function askForFiles(title: string, type: FileType, several: boolean): Promise<string | null> {
  const types = type.extensions.length ? type.extensions : ['public.item']
  if (process.platform === 'darwin') return appleScript(OPEN_ON_MAC, title, String(several), ...types)
  return zenity([
    ...(several ? ['--multiple', '--separator=\n'] : []),
    `--title=${title}`,
    `--filename=${homedir()}/`,
    ...zenityFilter(type),
  ])
}

/** Null when the user cancels. */
export function chooseSavePlace(title: string, name: string, type: FileType): Promise<string | null> {
  if (process.platform === 'win32')
    return powerShell(SAVE_ON_WINDOWS, { TITLE: title, NAME: name, FILTER: windowsFilter(type) })
  if (process.platform === 'darwin') return appleScript(SAVE_ON_MAC, title, basename(name))
  return zenity([
    '--save',
    '--confirm-overwrite',
    `--title=${title}`,
    `--filename=${resolve(homedir(), name)}`,
    ...zenityFilter(type),
  ])
}

export function chooseFolder(title: string): Promise<string | null> {
  if (process.platform === 'win32') return powerShell(FOLDER_ON_WINDOWS, { TITLE: title })
  if (process.platform === 'darwin') return appleScript(FOLDER_ON_MAC, title)
  return zenity(['--directory', `--title=${title}`])
}

/** Whether the system's own package for dialogs is missing where they are needed: the set-up asks. */
export function lacksDialogs(): boolean {
  const path = (process.env.PATH ?? '').split(delimiter)
  return process.platform === 'linux' && hasDisplay() && !path.some(folder => existsSync(join(folder, 'zenity')))
}

function zenity(options: string[]): Promise<string | null> {
  // Outside a UTF-8 locale it garbles names.
  const utf8 = /utf-?8/i.test(process.env.LC_ALL || process.env.LC_CTYPE || process.env.LANG || '')
  return ask('zenity', ['--file-selection', ...options], code => code === 1, utf8 ? {} : { LC_ALL: 'C.UTF-8' })
}

/** zenity tells capitals from small letters. */
function zenityFilter({ name, extensions }: FileType): string[] {
  const patterns = extensions.flatMap(extension => [`*.${extension}`, `*.${extension.toUpperCase()}`])
  return patterns.length ? [`--file-filter=${name} | ${patterns.join(' ')}`] : []
}

const windowsFilter = ({ name, extensions }: FileType): string =>
  extensions.length ? `${name}|${extensions.map(extension => `*.${extension}`).join(';')}` : 'All files|*.*'

/** It ends with the same code for Cancel as for every failure. */
const appleScript = (script: string, ...values: string[]): Promise<string | null> =>
  ask('osascript', ['-e', script, ...values], (_code, errors) => errors.includes('-128'))

// Without "activate" the dialog can open behind the window.
const OPEN_ON_MAC = `on run arguments
  activate
  set chosen to choose file with prompt (item 1 of arguments) of type (items 3 thru -1 of arguments) ¬
    multiple selections allowed (item 2 of arguments is "true")
  set paths to ""
  repeat with chosenFile in (chosen as list)
    set paths to paths & POSIX path of chosenFile & linefeed
  end repeat
  return text 1 thru -2 of paths
end run`
const SAVE_ON_MAC = `on run {heading, proposed}
  activate
  POSIX path of (choose file name with prompt heading default name proposed)
end run`
const FOLDER_ON_MAC = `on run {heading}
  activate
  POSIX path of (choose folder with prompt heading)
end run`

// Without an owner that stays on top, the dialog opens behind the window.
const WINDOWS_FORMS = `
[Console]::OutputEncoding = [Text.Encoding]::UTF8
Add-Type -AssemblyName System.Windows.Forms
$owner = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }
`
const SAVE_ON_WINDOWS = `${WINDOWS_FORMS}
$dialog = New-Object System.Windows.Forms.SaveFileDialog -Property @{
  Title = $env:TITLE; FileName = $env:NAME; Filter = $env:FILTER
}
if ($dialog.ShowDialog($owner) -eq 'OK') { [Console]::Write($dialog.FileName) }`
const FOLDER_ON_WINDOWS = `${WINDOWS_FORMS}
$dialog = New-Object System.Windows.Forms.FolderBrowserDialog -Property @{ Description = $env:TITLE }
if ($dialog.ShowDialog($owner) -eq 'OK') { [Console]::Write($dialog.SelectedPath) }`

/** In plain text: virus scanners stop scripts that are encoded. No double quotes, which the command line would eat. */
const powerShell = (script: string, values: Record<string, string>): Promise<string | null> =>
  ask('powershell.exe', ['-NoProfile', '-STA', '-Command', script], () => false, values)

/** `isCancel` tells from the program's exit code and errors that the user chose nothing. */
function ask(
  program: string,
  options: string[],
  isCancel: (code: unknown, errors: string) => boolean,
  values: Record<string, string> = {},
): Promise<string | null> {
  return new Promise((resolve, reject) => {
    execFile(program, options, { env: { ...process.env, ...values }, windowsHide: true }, (failure, output, errors) => {
      if (!failure || isCancel(failure.code, errors)) resolve(output.replace(/\r?\n$/, '') || null)
      else reject(new Error(whyNoDialog(program, failure, errors.trim())))
    })
  })
}

function whyNoDialog(program: string, { code, message }: ExecFileException, errors: string): string {
  if (code === 'ENOENT')
    return `The file dialog needs the program ${program}. Install it (on Debian: sudo apt install ${program}).`
  // PowerShell writes its errors as XML.
  if (errors.startsWith('#<')) return 'The file dialog did not open: PowerShell is restricted on this computer.'
  return `The file dialog did not open: ${errors || message}`
}
