// Stored documents, opened with the user's own programs. They may come from e-mails that were received,
// so programs and scripts are shown in the file manager instead of started.
import { existsSync } from 'node:fs'
import { extname, isAbsolute, relative, resolve, sep } from 'node:path'
import type { QcChannels } from '../../channels.ts'
import type { Handlers } from '../common/bridge.ts'
import type { Host } from './host.ts'

const PROGRAMS = new Set(
  (
    'appimage app appref-ms application bat chm cmd com command cpl desktop dll exe gadget hta inf jar js jse lnk ' +
    'msc msi msp mst pif pl ps1 psm1 py pyw rb reg run scf scr sct settingcontent-ms sh terminal tool url vb vbe vbs ' +
    'workflow ws wsc wsf wsh'
  )
    .split(' ')
    .map(extension => `.${extension}`),
)

export function documentHandlers({ documents, desktop }: Host): Handlers<Pick<QcChannels, 'doc:open' | 'doc:reveal'>> {
  return {
    'doc:open'(stored) {
      const file = storedDocument(documents(), stored)
      if (!file) return false
      if (isProgram(file)) desktop.showInFolder(file)
      else desktop.open(file)
      return true
    },
    'doc:reveal'(stored) {
      const file = storedDocument(documents(), stored)
      if (file) desktop.showInFolder(file)
      return file !== undefined
    },
  }
}

/** The full path of a stored document; none when it is not there, or lies outside the documents folder. */
export function storedDocument(documents: string, stored: string): string | undefined {
  const file = resolve(documents, String(stored))
  const inside = relative(documents, file)
  const outside = inside === '' || inside === '..' || inside.startsWith(`..${sep}`) || isAbsolute(inside)
  return outside || !existsSync(file) ? undefined : file
}

/** Windows drops blanks and dots at the end of a name, so "a.exe. " starts as well. */
const isProgram = (file: string): boolean => PROGRAMS.has(extname(file.replace(/[. ]+$/, '')).toLowerCase())
