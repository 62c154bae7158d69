// One file dialog at a time: a second click while the first is on its way brings no second one.
// Where the system shows none for saving, the file goes to the user's Downloads folder, and he is told.
import { existsSync, mkdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, extname, join } from 'node:path'
import type { Desktop } from '../../desktop/desktop.ts'
import type { Host } from './host.ts'

/** Hears what the user must know. */
interface Told extends Pick<Host, 'working'> {
  window: { notify(notice: 'failed', sentence: string): void }
}

export function dialogsInTurn(desktop: Desktop, { window, working }: Told): Desktop {
  let isOpen = false

  async function show<Answer>(cancelled: Answer, dialog: () => Promise<Answer>): Promise<Answer> {
    if (isOpen) return cancelled
    isOpen = true
    try {
      return await working('Choose in the file dialog…', dialog())
    } finally {
      isOpen = false
    }
  }

  function saveInDownloads(name: string, { message }: Error): string {
    const folder = join(homedir(), 'Downloads')
    mkdirSync(folder, { recursive: true })
    const file = freeName(folder, basename(name))
    window.notify('failed', `${message} ${basename(file)} goes to your Downloads folder.`)
    desktop.open(folder)
    return file
  }

  return {
    ...desktop,
    openFiles: dialog => show([], () => desktop.openFiles(dialog)),
    saveFile: dialog =>
      show(null, () => desktop.saveFile(dialog).catch(failure => saveInDownloads(dialog.name, failure))),
    chooseFolder: dialog => show(null, () => desktop.chooseFolder(dialog)),
  }
}

/** "log.xlsx", "log (2).xlsx" … */
function freeName(folder: string, name: string): string {
  const ending = extname(name)
  const stem = basename(name, ending)
  let file = join(folder, name)
  for (let count = 2; existsSync(file); count++) file = join(folder, `${stem} (${count})${ending}`)
  return file
}
