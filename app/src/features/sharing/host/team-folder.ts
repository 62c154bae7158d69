// The team folder itself: which files are there, in which version, and how one takes its place.
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileError, flush } from '../../../base/kernel/host/files.ts'
import { isPacked, SNAPSHOT } from './file-contents.ts'

/** Copies that a synchronising tool makes of a change file are read, too; half-written ones are not. */
const IS_CHANGES = /^[\w-]+\.(json|gz)$/

const FULL = 'The disk with the team folder is full. Free some space there, or ask whoever looks after it.'
const READ_ONLY = 'You can only read the team folder. Ask whoever looks after it for the right to change files there.'
/** Windows says the same of both. */
const HELD =
  'Either you can only read the team folder, or another program holds its files. If this stays, ask whoever looks after the folder.'

/** In words of the folder: its files mean nothing to users. */
const REFUSALS: Record<string, string> = {
  ENOSPC: FULL,
  EDQUOT: FULL,
  EROFS: READ_ONLY,
  EACCES: HELD,
  EPERM: HELD,
}

export type TeamFolder = ReturnType<typeof teamFolder>

/** `author` tells whose half-written files are whose. */
export function teamFolder(dir: string, author: string) {
  const pathOf = (name: string): string => join(dir, name)

  /** The file's size and time; nothing when it cannot be seen. */
  async function stampOf(name: string): Promise<string | undefined> {
    try {
      const { size, mtimeMs } = await stat(pathOf(name))
      return `${size}:${mtimeMs}`
    } catch {
      return undefined
    }
  }

  return {
    pathOf,
    stampOf,

    read: (name: string): Promise<Buffer> => readFile(pathOf(name)),

    /**
     * The snapshot comes last: by then it is clear whether the folder is away, or it alone. What the first files refer
     * to comes before them.
     */
    async names(): Promise<string[]> {
      const found = (await readdir(pathOf('changes')).catch(() => [])).filter(name => IS_CHANGES.test(name))
      const { packed = [], plain = [] } = Object.groupBy(found, name => (isPacked(name) ? 'packed' : 'plain'))
      return [...[...packed, ...plain.sort().reverse()].map(name => `changes/${name}`), SNAPSHOT]
    },

    /** In one step, so that others read the old file or the new one. Answers its stamp. */
    async write(name: string, bytes: Uint8Array, beforeItGoes: () => Promise<void>): Promise<string> {
      const half = `${name}.${author}.tmp`
      try {
        // Never the team folder itself: where a drive is not connected, its place on this disk would take the files.
        await mkdir(pathOf('changes')).catch(() => {})
        await writeFile(pathOf(half), bytes)
        await flush(pathOf(half))
        const stamp = (await stampOf(half)) ?? ''
        await beforeItGoes()
        await rename(pathOf(half), pathOf(name))
        return stamp
      } catch (failure) {
        await rm(pathOf(half), { force: true }).catch(() => {})
        const refusal = REFUSALS[(failure as NodeJS.ErrnoException).code ?? '']
        throw refusal ? new Error(refusal, { cause: failure }) : fileError(pathOf(name), failure)
      }
    },

    /** It may hold what nobody else has. */
    setAside: (name: string): Promise<void> => rename(pathOf(name), `${pathOf(name)}.damaged`),
  }
}
