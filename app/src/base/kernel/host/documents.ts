// Stored documents, opened with the user's own programs. They may come from e-mails that were received,
// and many kinds of files run or install something when they are opened: those are shown in the file manager instead.
import { lstat, readdir } from 'node:fs/promises'
import { extname, isAbsolute, join, relative, resolve, sep } from 'node:path'
import type { Handlers } from '../../desktop/common/bridge.ts'
import type { AppChannels } from '../common/channels.ts'
import type { Host } from './host.ts'
import { answered } from './silent-folder.ts'

/** Of a document that is read: a file of a few lines can claim billions, and whoever shares them out runs out of memory. */
export const MOST_PAGES = 20_000

/** What only shows itself. Office files that can hold macros, as all of the old kinds can, are not among them. */
const HARMLESS = new Set(
  'pdf png jpg jpeg gif tif tiff bmp webp heic docx odt rtf xlsx ods csv pptx odp txt eml msg'
    .split(' ')
    .map(extension => `.${extension}`),
)

export function documentHandlers(host: Host): Handlers<Pick<AppChannels, 'doc:open' | 'doc:reveal' | 'doc:location'>> {
  const { documents, desktop, working } = host
  const find = (stored: string) =>
    working(
      'Opening the document…',
      documents().then(folder => storedDocument(folder, stored)),
    )
  return {
    async 'doc:open'(stored) {
      const file = await find(stored)
      if (!file) return false
      if (HARMLESS.has(extname(file).toLowerCase())) desktop.open(file)
      else desktop.showInFolder(file)
      return true
    },
    async 'doc:reveal'(stored) {
      const file = await find(stored)
      if (file) desktop.showInFolder(file)
      return file !== undefined
    },
    async 'doc:location'() {
      const folder = await documents()
      const kept = await answered(() => readdir(folder).catch(() => []))
      return kept?.length ? folder : null
    },
  }
}

/** The full path of a stored document; none when it is not there, or lies outside the documents folder. */
export async function storedDocument(documents: string, stored: string): Promise<string | undefined> {
  const file = resolve(documents, String(stored))
  const inside = relative(documents, file)
  const outside = inside === '' || inside === '..' || inside.startsWith(`..${sep}`) || isAbsolute(inside)
  return !outside && (await answered(() => isPlainFile(documents, inside.split(sep)))) ? file : undefined
}

/** In a folder that a team shares, a link can lead out of it, and reading a pipe or a device would never end. */
async function isPlainFile(documents: string, steps: string[]): Promise<boolean> {
  try {
    for (const at of steps.keys()) {
      const found = await lstat(join(documents, ...steps.slice(0, at + 1)))
      if (!(at < steps.length - 1 ? found.isDirectory() : found.isFile())) return false
    }
    return true
  } catch {
    return false
  }
}
