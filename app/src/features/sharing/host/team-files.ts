// The files of a team folder, as this computer sees them. The folder may be slow, half synchronised or gone: a
// file that cannot be read, or has lost changes, counts as it was last read, and is tried again.
import { join } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { inAscii } from '../../../base/desktop/common/ascii-json.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { fileError } from '../../../base/kernel/host/files.ts'
import type { OldChanges, SnapshotHead, TeamChangeFile, TeamPatch, TeamSnapshot } from '../common/records.ts'
import type { Copies } from './copies.ts'
import {
  type Content,
  changesIn,
  headOf,
  isPacked,
  isPlain,
  packedFile,
  packedIn,
  SNAPSHOT,
  secondFile,
  snapshotIn,
  startOfPacked,
} from './file-contents.ts'
import { teamFolder } from './team-folder.ts'

const packed = promisify<string, Buffer>(gzip)

const inThread = inBackground<typeof import('./old-changes.ts')>(import.meta.resolve('./old-changes.ts'))

interface Known {
  /** Size and time when it was read; nothing when it is gone since, and empty when it can no longer be read. */
  stamp: string | undefined
  content: Content
}

interface Found {
  head: SnapshotHead
  changes: TeamChangeFile[]
  /** Something could not be read, or is not there any more. */
  missed: boolean
}

const unreadable = (failure: unknown): unknown =>
  failure instanceof SyntaxError
    ? new Error(
        'it is damaged, or not whole on this computer yet. Let the program that synchronises the folder finish; if that does not help, bring back an earlier version of the file.',
      )
    : failure

/** Which team a folder holds. */
export async function teamIn(dir: string): Promise<SnapshotHead> {
  const file = join(dir, SNAPSHOT)
  return inThread.readHead(file).catch(failure => {
    throw fileError(file, unreadable(failure))
  })
}

/** No author makes two changes at one time. */
export const nameOf = ({ by, t }: TeamPatch): string => `${by} ${t}`

type Reach = OldChanges['reach']

/** By author, the time of the last change that a file tells of. */
function reachOf(content: Content): Reach {
  if ('reach' in content) return content.reach
  if ('folded' in content) return {}
  return { [content.memberId]: Math.max(content.from ?? 0, content.patches.at(-1)?.t ?? 0) }
}

export const goesAsFar = (reach: Reach, other: Reach): boolean =>
  Object.entries(other).every(([author, time]) => (reach[author] ?? 0) >= time)

/** How long a synchronising program may take to bring a file whole. What cannot be read then is damaged. */
const COMES_WITHIN = 60_000

export type TeamFiles = ReturnType<typeof teamFiles>

export function teamFiles(dir: string, author: string, copies: Copies) {
  const folder = teamFolder(dir, author)
  const { stampOf } = folder
  const known = new Map<string, Known>()
  /** Since when a file cannot be read, has lost changes, or is gone. */
  const lost = new Map<string, number>()
  let isHere = false
  /** All data, once: whoever opens them goes on with them. */
  let opened: TeamSnapshot | undefined

  const isDamaged = (name: string): boolean => Date.now() - (lost.get(name) ?? Infinity) > COMES_WITHIN

  /** What has moved to another file would be missing until that one is here, too, or a snapshot that has it. */
  function lacksOther(name: string, content: Content): boolean {
    if (!('patches' in content) || !content.from) return false
    const { memberId, from } = content
    const others = [...known].filter(([other]) => other !== name && (!isPlain(other) || other === secondFile(memberId)))
    const reaches = others.map(([, { content: other }]) => ('folded' in other ? other.folded : reachOf(other)))
    return !reaches.some(reach => goesAsFar(reach, { [memberId]: from }))
  }

  /** An older snapshot will do: the change files hold all that came since. */
  function hasLost(name: string, content: Content): boolean {
    const last = known.get(name)?.content
    return last !== undefined && !goesAsFar(reachOf(content), reachOf(last))
  }

  async function understand(name: string, bytes: Buffer): Promise<Content> {
    if (isPacked(name)) return packedIn(bytes)
    if (name !== SNAPSHOT) return changesIn(bytes.toString())
    // Whoever is at work waits for nothing.
    if (known.has(name)) return inThread.readHead(folder.pathOf(name))
    opened = snapshotIn(bytes)
    return headOf(opened)
  }

  /** As it was last read, before this computer was started again. Of the snapshot another version is likely there. */
  async function recall(): Promise<void> {
    const snapshotNow = await stampOf(SNAPSHOT)
    for (const [name, stamp] of await copies.versions())
      if (name !== SNAPSHOT || stamp === snapshotNow) await takeCopy(name, stamp)
  }

  async function takeCopy(name: string, stamp: string): Promise<void> {
    try {
      known.set(name, { stamp, content: await understand(name, await copies.read(name, stamp)) })
    } catch {
      // A damaged copy is as good as none.
    }
  }

  /** Whether no other file has some of these changes. */
  function isOnlyIn(name: string, content: Content): boolean {
    const others = [...known].filter(([other]) => other !== name && !isDamaged(other)).map(([, other]) => other.content)
    if ('reach' in content) return !others.some(other => 'reach' in other && goesAsFar(other.reach, content.reach))
    const beside = new Set(others.flatMap(other => ('patches' in other ? other.patches.map(nameOf) : [])))
    return (content as TeamChangeFile).patches.some(patch => !beside.has(nameOf(patch)))
  }

  /** From now on it counts as it is. */
  async function forget(name: string): Promise<void> {
    known.delete(name)
    lost.delete(name)
    await copies.drop(name)
  }

  return {
    /** Whether any file is another than it was last read. */
    async hasChanged(): Promise<boolean> {
      const names = new Set([...(await folder.names()), ...known.keys()])
      for (const name of names) if ((await stampOf(name)) !== known.get(name)?.stamp) return true
      return false
    },

    /** Fails when the folder is away, or this computer has never met its snapshot. */
    async read(): Promise<Found> {
      let missed = false
      isHere = false
      if (known.size === 0) await recall()
      for (const name of new Set([...(await folder.names()), ...known.keys()])) {
        const stamp = await stampOf(name)
        if (stamp !== undefined) isHere = true
        if (stamp !== undefined && stamp === known.get(name)?.stamp) continue
        try {
          if (stamp === undefined) throw new Error('it is not there.')
          const bytes = await folder.read(name)
          const content = await understand(name, bytes)
          if (known.has(name) && !isDamaged(name) && lacksOther(name, content))
            throw new Error('it comes with another.')
          if (hasLost(name, content)) throw new Error('an older version has come back.')
          if ((await stampOf(name)) !== stamp) throw new Error('it is being written.')
          known.set(name, { stamp, content })
          lost.delete(name)
          await copies.keep(name, stamp, bytes).catch(() => {})
        } catch (failure) {
          if (!lost.has(name)) lost.set(name, Date.now())
          // For what is damaged, or no file of the team, nobody waits for ever: it may still arrive late.
          if (!isDamaged(name)) missed = true
          if (name === SNAPSHOT && !known.has(name)) await takeCopy(name, '')
          const last = known.get(name)
          if (last) last.stamp = stamp && ''
          else if (name === SNAPSHOT && isHere) throw fileError(folder.pathOf(SNAPSHOT), unreadable(failure))
        }
      }
      if (!isHere) {
        // Each file has its time again once the folder is back.
        lost.clear()
        throw new Error(
          'The team folder is not there. Connect to the network, or start the program that synchronises it.',
        )
      }
      const { [SNAPSHOT]: head, ...files } = Object.fromEntries(
        [...known].map(([name, { content }]) => [name, content]),
      )
      const changes = Object.values(files).filter((content): content is TeamChangeFile => 'patches' in content)
      return { head: head as SnapshotHead, changes, missed }
    },

    /** The data of the snapshot that was last read. Whoever asks may change them. */
    async snapshot(): Promise<TeamSnapshot> {
      const { at } = known.get(SNAPSHOT)!.content as SnapshotHead
      const last = opened
      opened = undefined
      if (last?.at === at) return last
      const snapshot = snapshotIn((await bytesOf(SNAPSHOT)) ?? Buffer.of())
      if (snapshot.at !== at) throw new Error('The team folder is being tidied up.')
      return snapshot
    },

    /**
     * What is in packed files alone: changes that the snapshot lacks, as an older one has come back, and whatever was
     * changed in these records, to which something arrives late.
     */
    async unpacked(head: SnapshotHead, records: Set<string>): Promise<TeamPatch[]> {
      const packed = [...known].filter(([, { content }]) => 'reach' in content)
      const wanted = packed.filter(([, { content }]) => records.size > 0 || !goesAsFar(head.folded, reachOf(content)))
      if (wanted.length === 0) return []
      const kept = await copies.versions()
      const files = wanted.map(([name]) => (kept.has(name) ? copies.pathOf(name) : folder.pathOf(name)))
      return inThread.unpack(await Promise.all(files), head, records)
    },

    /** Puts own changes that the snapshot has into the packed file, behind those that are there. */
    async pack(patches: readonly TeamPatch[]): Promise<void> {
      const name = packedFile(author)
      const there = (known.get(name)?.content as OldChanges | undefined)?.reach ?? {}
      if (patches.every(({ t, by }) => t <= (there[by] ?? 0))) return
      const before = await bytesOf(name)
      const reach = before ? packedIn(before).reach : {}
      const fresh = patches.filter(({ t, by }) => t > (reach[by] ?? 0))
      for (const { t, by } of fresh) reach[by] = Math.max(t, reach[by] ?? 0)
      const rest = before?.subarray(startOfPacked(before)) ?? Buffer.of()
      const line = await packed(`${JSON.stringify(fresh)}\n`)
      await write(name, { reach }, Buffer.concat([Buffer.from(`${JSON.stringify({ reach })}\n`), rest, line]))
    },

    /** Answers whether this computer was the one that did it. */
    async foldIn({ at }: SnapshotHead, patches: TeamPatch[], cutoff: number): Promise<boolean> {
      const file = folder.pathOf(SNAPSHOT)
      return inThread.foldIn(file, at, patches, cutoff, `${file}.${author}.tmp`)
    },

    /** Whether every author's changes are here that the snapshot has, and none waits for another file. */
    isComplete({ folded }: SnapshotHead): boolean {
      const files = [...known].filter(([name]) => name !== SNAPSHOT)
      const reaches = files.map(([, { content }]) => reachOf(content))
      return (
        Object.entries(folded).every(([by, time]) => reaches.some(reach => (reach[by] ?? 0) >= time)) &&
        files.every(([name, { content }]) => !lacksOther(name, content))
      )
    },

    write,

    /**
     * Brings back what the folder has lost for good. Anybody may write the snapshot; what a colleague's file has lost
     * goes into one of our own, as no file of changes has two writers.
     */
    async mend(): Promise<void> {
      for (const [name, { content }] of [...known].filter(([name]) => isDamaged(name))) {
        const isOwn = [SNAPSHOT, packedFile(author)].includes(name) || name.includes(`-${author}.`)
        const target = isOwn ? name : name.replace('.', `-${author}.`)
        const isWanted = name === SNAPSHOT || isOnlyIn(name, content)
        const bytes = isPlain(name) ? undefined : await bytesOf(name)
        if (isWanted && (bytes || isPlain(name))) await write(target, content, bytes)
        if (!isWanted || target !== name) await forget(name)
      }
    },

    isHere: (): boolean => isHere,

    /** Whether a file stands in the folder as it was last read. */
    isWhole: (name: string): boolean => Boolean(known.get(name)?.stamp),

    /** What was last read of a file. */
    last: <Last extends Content>(name: string): Last | undefined => known.get(name)?.content as Last | undefined,

    /** Changes that are left out, as they would harm the others. */
    refused: (): { file: string; count: number }[] =>
      [...known].flatMap(([file, { content }]) =>
        'refused' in content && content.refused ? { file, count: content.refused } : [],
      ),
  }

  /** As this computer has last read or written it; nothing when it is nowhere any more. */
  async function bytesOf(name: string): Promise<Buffer | undefined> {
    const copy = await copies.read(name).catch(() => undefined)
    return copy ?? ((await stampOf(name)) === undefined ? undefined : folder.read(name))
  }

  async function write(
    name: string,
    content: Content | TeamSnapshot,
    bytes: Uint8Array = Buffer.from(inAscii(JSON.stringify(content))),
  ): Promise<void> {
    const stamp = await folder.write(name, bytes, async () => {
      if (known.has(name) || !(await stampOf(name))) return
      if (!isDamaged(name)) throw new Error('it is not whole on this computer yet.')
      await folder.setAside(name)
    })
    known.set(name, { stamp, content: 'data' in content ? headOf(content) : content })
    lost.delete(name)
    if (!isPlain(name)) await copies.keep(name, stamp, bytes).catch(() => {})
  }
}
