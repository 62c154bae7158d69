// The user's own computer, as the host sees it.
import { existsSync } from 'node:fs'
import { closeWindows, openWindow, pageInUse } from './app-window.ts'
import { chooseInPage } from './choose-in-page.ts'
import type { Desktop } from './desktop.ts'
import { chooseFiles, chooseFolder, chooseSavePlace } from './file-dialogs.ts'
import { systemKeys } from './key-store.ts'
import { openWithDefault, showInFileManager, startProgram } from './programs.ts'

/** A document number such as AUD-2026/04 would name a folder that is not there. */
const fileName = (proposed: string): string => proposed.replace(/[\\/:*?"<>|]/g, '-')

export const systemDesktop: Desktop = {
  async openFiles({ title, type, several }) {
    const page = process.platform === 'win32' && (await pageInUse())
    return page ? chooseInPage(page, type, several) : chooseFiles(title, type, several)
  },
  async saveFile({ title, name, type }) {
    const ending = `.${type.extensions[0]}`
    const complete = (file: string) =>
      !type.extensions.length || type.extensions.some(extension => file.toLowerCase().endsWith(`.${extension}`))
    for (let proposed = fileName(name); ; ) {
      const chosen = await chooseSavePlace(title, proposed, type)
      if (!chosen || complete(chosen)) return chosen
      // The user left the ending out. It comes back, unless that names a file that nobody agreed to replace.
      if (!existsSync(chosen + ending)) return chosen + ending
      proposed = chosen + ending
    }
  },
  chooseFolder: ({ title }) => chooseFolder(title),
  open: openWithDefault,
  showInFolder: showInFileManager,
  startProgram,
  quit: () => void closeWindows(),
  keys: systemKeys,
  openWindow,
}
