// Stored documents, opened with the user's own programs. They may come from e-mails that were received,
// and many kinds of files run or install something when they are opened: those are shown in the file manager instead.
import { lstatSync } from 'node:fs'
import { extname, isAbsolute, join, relative, resolve, sep } from 'node:path'
import type { QcChannels } from '../../channels.ts'
import type { Handlers } from '../common/bridge.ts'
import type { Host } from './host.ts'

/** What only shows itself. Office files with macros (docm, xlsm) are not among them. */
const HARMLESS = new Set(
  'pdf png jpg jpeg gif tif tiff bmp webp heic doc docx odt rtf xls xlsx ods csv ppt pptx odp txt eml msg'
    .split(' ')
    .map(extension => `.${extension}`),
)

export function documentHandlers({ documents, desktop }: Host): Handlers<Pick<QcChannels, 'doc:open' | 'doc:reveal'>> {
  return {
    'doc:open'(stored) {
      const file = storedDocument(documents(), stored)
      if (!file) return false
      if (HARMLESS.has(extname(file).toLowerCase())) desktop.open(file)
      else desktop.showInFolder(file)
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
  return outside || !isPlainFile(documents, inside.split(sep)) ? undefined : file
}

/** In a folder that a team shares, a link can lead out of it, and reading a pipe or a device would never end. */
function isPlainFile(documents: string, steps: string[]): boolean {
  try {
    const found = steps.map((_, at) => lstatSync(join(documents, ...steps.slice(0, at + 1))))
    return found.pop()!.isFile() && found.every(folder => folder.isDirectory())
  } catch {
    return false
  }
}
