// How a team's folder is read. It may be slow, half synchronised or gone: a file that cannot be read, or has lost
// changes, counts as it was last read, and is tried again.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { fileError } from '../../../base/kernel/host/files.ts'
import type { SnapshotHead, TeamChangeFile, TeamSnapshot } from '../common/records.ts'
import { type Content, changesIn, headOf, isPacked, packedIn, SNAPSHOT, snapshotIn } from './file-contents.ts'
import type { TeamPlace } from './known-files.ts'

const { headIn } = inBackground<typeof import('./old-changes.ts')>(import.meta.resolve('./old-changes.ts'))

export interface Found {
  head: SnapshotHead
  changes: TeamChangeFile[]
  /** Something could not be read, or is not there any more. */
  missed: boolean
}

/** Which team a folder holds. */
export async function teamIn(dir: string): Promise<SnapshotHead> {
  const file = join(dir, SNAPSHOT)
  try {
    return await headIn(await readFile(file))
  } catch (failure) {
    throw fileError(file, unreadable(failure))
  }
}

const unreadable = (failure: unknown): unknown =>
  failure instanceof SyntaxError
    ? new Error(
        'it is damaged, or not whole on this computer yet. Let the program that synchronises the folder finish; if that does not help, bring back an earlier version of the file.',
      )
    : failure

export type FileReader = ReturnType<typeof fileReader>

export function fileReader({ folder, known, copies }: TeamPlace) {
  let isHere = false
  /** All data, once: whoever opens them goes on with them. */
  let opened: TeamSnapshot | undefined

  const names = async () => new Set([...(await folder.names()), ...known.all().map(([name]) => name)])

  /** As they were last read, before this computer was started again. Of the snapshot another version is likely there. */
  async function recall(): Promise<void> {
    const snapshotNow = await folder.stampOf(SNAPSHOT)
    for (const [name, stamp] of await copies.versions())
      if (name !== SNAPSHOT || stamp === snapshotNow) await takeCopy(name, stamp)
  }

  async function takeCopy(name: string, stamp: string): Promise<void> {
    try {
      known.recall(name, stamp, await understand(name, await copies.read(name, stamp)))
    } catch {
      // A damaged copy is as good as none.
    }
  }

  async function understand(name: string, bytes: Buffer): Promise<Content> {
    if (isPacked(name)) return packedIn(bytes)
    if (name !== SNAPSHOT) return changesIn(bytes.toString())
    // Whoever is at work waits for nothing.
    if (known.has(name)) return headIn(bytes)
    opened = snapshotIn(bytes)
    return headOf(opened)
  }

  /** Fails when the file is not whole, or is behind what this computer knows of it. */
  async function readNow(name: string, stamp: string | undefined): Promise<void> {
    if (stamp === undefined) throw new Error('it is not there.')
    const bytes = await folder.read(name)
    const content = await understand(name, bytes)
    if (known.has(name) && !known.isDamaged(name) && known.lacksOther(name, content))
      throw new Error('it comes with another.')
    if (known.hadMore(name, content)) throw new Error('an older version has come back.')
    if ((await folder.stampOf(name)) !== stamp) throw new Error('it is being written.')
    known.keep(name, stamp, content)
    await copies.keep(name, stamp, bytes).catch(() => {})
  }

  /** Nobody can begin without the snapshot; a copy of it will do. */
  async function goOnWithout(name: string, stamp: string | undefined, failure: unknown): Promise<void> {
    if (name === SNAPSHOT && !known.has(name)) await takeCopy(name, '')
    known.lose(name, stamp)
    if (name === SNAPSHOT && !known.has(name) && isHere) throw fileError(folder.pathOf(name), unreadable(failure))
  }

  /** As this computer has last read or written it; nothing when it is nowhere any more. */
  async function bytesOf(name: string): Promise<Buffer | undefined> {
    const copy = await copies.read(name).catch(() => undefined)
    return copy ?? ((await folder.stampOf(name)) === undefined ? undefined : folder.read(name))
  }

  return {
    isHere: (): boolean => isHere,
    bytesOf,

    /** Whether any file is another than it was last read. */
    async hasChanged(): Promise<boolean> {
      for (const name of await names()) if ((await folder.stampOf(name)) !== known.stampOf(name)) return true
      return false
    },

    /** Fails when the folder is away, or this computer has never met its snapshot. */
    async read(): Promise<Found> {
      let missed = false
      isHere = false
      if (known.all().length === 0) await recall()
      for (const name of await names()) {
        const stamp = await folder.stampOf(name)
        if (stamp !== undefined) isHere = true
        if (stamp !== undefined && stamp === known.stampOf(name)) continue
        try {
          await readNow(name, stamp)
        } catch (failure) {
          await goOnWithout(name, stamp, failure)
          // For what is damaged, or no file of the team, nobody waits for ever: it may still arrive late.
          if (!known.isDamaged(name)) missed = true
        }
      }
      if (!isHere) {
        known.loseNone()
        throw new Error(
          'The team folder is not there. Connect to the network, or start the program that synchronises it.',
        )
      }
      const changes = known.all().flatMap(([, content]) => ('patches' in content ? content : []))
      return { head: known.last<SnapshotHead>(SNAPSHOT)!, changes, missed }
    },

    /** The data of the snapshot that was last read. Whoever asks may change them. */
    async snapshot(): Promise<TeamSnapshot> {
      const { at } = known.last<SnapshotHead>(SNAPSHOT)!
      const last = opened
      opened = undefined
      if (last?.at === at) return last
      const snapshot = snapshotIn((await bytesOf(SNAPSHOT)) ?? Buffer.of())
      if (snapshot.at !== at) throw new Error('The team folder is being tidied up.')
      return snapshot
    },
  }
}
