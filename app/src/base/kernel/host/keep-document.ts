// The app keeps a copy of every document that it is given, in the documents folder, under a name of its own.
// Records hold its stored path, "mtr/mb3k2x9a-Heat 4711.pdf": its kind, the time in base 36, and the name it had.
import { copyFile, mkdir, open, rm, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { Handlers } from '../../desktop/common/bridge.ts'
import type { DocumentStore } from '../../desktop/page-server.ts'
import type { AppChannels } from '../common/channels.ts'
import { storedDocument } from './documents.ts'
import { fileError, flush } from './files.ts'
import type { Host } from './host.ts'
import { answered } from './silent-folder.ts'

/** What the window reads and keeps by itself. */
export const documentStore = (documents: Host['documents']): DocumentStore => ({
  find: async stored => storedDocument(await documents(), stored),
  // A full disk must not end the request as well, which is told of it.
  keep: async (kind, name, content) =>
    keepDocument(await documents(), kind, name, file => writeFile(file, content.iterator({ destroyOnReturn: false }))),
})

export function attachHandlers({
  documents,
  desktop,
}: Host): Handlers<Pick<AppChannels, 'doc:attach' | 'doc:attach-several'>> {
  const choose = (several?: boolean) =>
    desktop.openFiles({ title: 'Attach a file', type: { name: 'All files', extensions: [] }, several })
  const attach = async (kind: string, file: string) => ({
    name: basename(file),
    stored: await keepCopy(await documents(), kind, file),
  })
  return {
    async 'doc:attach'(kind) {
      const [file] = await choose()
      return file ? attach(kind, file) : null
    },
    'doc:attach-several': async kind => Promise.all((await choose(true)).map(file => attach(kind, file))),
  }
}

/** Answers the stored path of the copy. */
export const keepCopy = (documents: string, kind: string, file: string): Promise<string> =>
  keepDocument(documents, kind, basename(file), copy => copyFile(file, copy))

/** `write` fills the file that it is given. Answers the stored path. */
export async function keepDocument(
  documents: string,
  kind: string,
  name: string,
  write: (file: string) => Promise<void>,
): Promise<string> {
  const folder = kind.replace(/[^a-z\d-]/gi, '').slice(0, 24) || 'files'
  const file = await answered(() => newFile(join(documents, folder), safeName(name)))
  try {
    await write(file)
    await flush(file)
    await flush(dirname(file))
  } catch (failure) {
    await rm(file, { force: true })
    throw fileError(file, failure)
  }
  return `${folder}/${basename(file)}`
}

/** Two documents of one name can come in the same millisecond, or from two members of a team. */
async function newFile(folder: string, name: string): Promise<string> {
  try {
    await mkdir(folder, { recursive: true })
    for (let stamp = Date.now(); ; stamp++) {
      const file = join(folder, `${stamp.toString(36)}-${name}`)
      if (await reserve(file)) return file
    }
  } catch (failure) {
    throw fileError(folder, failure)
  }
}

/** False when the name is taken. */
async function reserve(file: string): Promise<boolean> {
  try {
    await (await open(file, 'wx')).close()
    return true
  } catch (failure) {
    if ((failure as NodeJS.ErrnoException).code === 'EEXIST') return false
    throw failure
  }
}

/**
 * The end of a long name says what it is. Linux takes 255 bytes, and a letter of Chinese or Thai has three; Windows opens
 * nothing whose name ends in a dot.
 */
const safeName = (name: string): string =>
  name
    .normalize('NFC')
    .replace(/[^\p{L}\p{M}\p{N}_.\- ()]+/gu, '_')
    .replace(/[. ]+$/, '')
    .slice(-80)
