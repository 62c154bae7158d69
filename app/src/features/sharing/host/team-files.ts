// The files of a team folder, as this computer sees them. The folder may be slow, half synchronised or gone: a
// file that cannot be read, or has lost changes, counts as it was last read, and is tried again.
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import { join, relative } from 'node:path'
import { isNamed } from '../../../base/kernel/common/parts.ts'
import { fileError } from '../../../base/kernel/host/files.ts'
import type { TeamChangeFile, TeamPatch, TeamSnapshot } from '../common/records.ts'
import type { Copies } from './copies.ts'

export const SNAPSHOT = 'tolvex-team.json'

export const changeFile = (memberId: string): string => `changes/${memberId}.json`

/** The author's earlier changes, which are folded into the snapshot. */
export const oldChangeFile = (memberId: string): string => `changes/${memberId}_old.json`

/** Copies that a synchronising tool makes of a change file are read, too; half-written ones are not. */
const IS_CHANGES = /^[\w-]+\.json$/

interface Known {
  /** Size and time when it was read; nothing when it is gone since, and empty when it can no longer be read. */
  stamp: string | undefined
  content: unknown
}

interface TeamFiles {
  snapshot: TeamSnapshot
  changes: TeamChangeFile[]
  /** Something could not be read, or is not there any more. */
  missed: boolean
}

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

const unreadable = (failure: unknown): unknown =>
  failure instanceof SyntaxError
    ? new Error(
        'it is damaged, or not whole on this computer yet. Let the program that synchronises the folder finish; if that does not help, bring back an earlier version of the file.',
      )
    : failure

/** Which team a folder holds. */
export async function teamIn(dir: string): Promise<TeamSnapshot> {
  try {
    return contentOf(SNAPSHOT, await readFile(join(dir, SNAPSHOT), 'utf8')) as TeamSnapshot
  } catch (failure) {
    throw fileError(join(dir, SNAPSHOT), unreadable(failure))
  }
}

/** Fails on what is no file of a team, as when another program has left one there. */
function contentOf(name: string, text: string): TeamSnapshot | TeamChangeFile {
  const content = JSON.parse(text)
  if (name === SNAPSHOT && [content?.data, content?.tombs, content?.folded].every(isNamed)) return content
  if (name !== SNAPSHOT && Array.isArray(content?.patches))
    return { ...content, patches: content.patches.filter(isChange) }
  throw new SyntaxError('It is no file of a team.')
}

/** One damaged change would keep the whole team out; one of "__proto__" would reach into every object of the host. */
function isChange(patch: unknown): boolean {
  const { c, id, t, set = {}, unset = [] } = Object(patch) as Partial<TeamPatch>
  const isName = (name: unknown) => typeof name === 'string' && !(name in {})
  return isName(c) && isName(id) && Number.isSafeInteger(t) && isNamed(set) && Array.isArray(unset)
}

/** No author makes two changes at one time. */
export const nameOf = ({ by, t }: TeamPatch): string => `${by} ${t}`

/** The time of the last change that an author's file tells of. */
const reach = ({ from = 0, patches }: TeamChangeFile): number => Math.max(from, patches.at(-1)?.t ?? 0)

/** How long a synchronising program may take to bring a file whole. What cannot be read then is damaged. */
const COMES_WITHIN = 60_000

export function teamFiles(dir: string, memberId: string, copies: Copies) {
  const known = new Map<string, Known>()
  /** Since when a file cannot be read, has lost changes, or is gone. */
  const lost = new Map<string, number>()
  let isHere = false

  /** The file's size and time; nothing when it cannot be seen. */
  async function stampOf(name: string): Promise<string | undefined> {
    try {
      const { size, mtimeMs } = await stat(join(dir, name))
      return `${size}:${mtimeMs}`
    } catch {
      return undefined
    }
  }

  /**
   * The snapshot comes last: by then it is clear whether the folder is away, or it alone. A second file comes before
   * the first, which refers to it.
   */
  async function namesNow(): Promise<string[]> {
    const found = (await readdir(join(dir, 'changes')).catch(() => [])).sort().reverse()
    return [...found.filter(name => IS_CHANGES.test(name)).map(name => `changes/${name}`), SNAPSHOT]
  }

  const isDamaged = (name: string): boolean => Date.now() - (lost.get(name) ?? Infinity) > COMES_WITHIN

  /** What has moved to the second file would be missing until that one is here, too. */
  function lacksSecondFile(content: TeamSnapshot | TeamChangeFile): boolean {
    if (!('from' in content) || !content.from) return false
    const second = known.get(oldChangeFile(content.memberId))?.content as TeamChangeFile | undefined
    return (second?.patches.at(-1)?.t ?? 0) < content.from
  }

  /** An older snapshot will do: the change files hold all that came since. */
  function hasLost(name: string, content: TeamSnapshot | TeamChangeFile): boolean {
    const last = known.get(name)?.content as TeamChangeFile | undefined
    return 'patches' in content && last !== undefined && reach(content) < reach(last)
  }

  /** As it was last read, before this computer was started again. */
  async function recall(): Promise<void> {
    for (const name of await copies.names()) {
      try {
        const { stamp, text } = await copies.read(name)
        known.set(name, { stamp, content: contentOf(name, text) })
      } catch {
        // A damaged copy is as good as none.
      }
    }
  }

  /** Whether no other file has some of these changes. */
  function isOnlyIn(name: string, { patches }: TeamChangeFile): boolean {
    const others = [...known].filter(([other]) => other !== name && other !== SNAPSHOT && !isDamaged(other))
    const beside = new Set(others.flatMap(([, { content }]) => (content as TeamChangeFile).patches.map(nameOf)))
    return patches.some(patch => !beside.has(nameOf(patch)))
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
      const names = new Set([...(await namesNow()), ...known.keys()])
      for (const name of names) if ((await stampOf(name)) !== known.get(name)?.stamp) return true
      return false
    },

    /** Fails when the folder is away, or this computer has never met its snapshot. */
    async read(): Promise<TeamFiles> {
      let missed = false
      isHere = false
      if (known.size === 0) await recall()
      for (const name of new Set([...(await namesNow()), ...known.keys()])) {
        const stamp = await stampOf(name)
        if (stamp !== undefined) isHere = true
        if (stamp !== undefined && stamp === known.get(name)?.stamp) continue
        try {
          if (stamp === undefined) throw new Error('it is not there.')
          const text = await readFile(join(dir, name), 'utf8')
          const content = contentOf(name, text)
          if (known.has(name) && !isDamaged(name) && lacksSecondFile(content)) throw new Error('it comes with another.')
          if (hasLost(name, content)) throw new Error('an older version has come back.')
          known.set(name, { stamp, content })
          lost.delete(name)
          await copies.keep(name, { stamp, text }).catch(() => {})
        } catch (failure) {
          missed = true
          if (!lost.has(name)) lost.set(name, Date.now())
          const last = known.get(name)
          if (last) last.stamp = stamp && ''
          else if (name === SNAPSHOT && isHere) throw fileError(join(dir, SNAPSHOT), unreadable(failure))
        }
      }
      if (!isHere) {
        // Each file has its time again once the folder is back.
        lost.clear()
        throw new Error(
          'The team folder is not there. Connect to the network, or start the program that synchronises it.',
        )
      }
      const { [SNAPSHOT]: snapshot, ...changes } = Object.fromEntries(
        [...known].map(([name, { content }]) => [name, content]),
      )
      return { snapshot: snapshot as TeamSnapshot, changes: Object.values(changes) as TeamChangeFile[], missed }
    },

    /** In one step, so that others read the old file or the new one. */
    async write(name: string, content: object): Promise<void> {
      const file = join(dir, name)
      const half = `${file}.${memberId}.tmp`
      try {
        // Never the team folder itself: where a drive is not connected, its place on this disk would take the files.
        await mkdir(join(dir, 'changes')).catch(() => {})
        await writeFile(half, JSON.stringify(content))
        const stamp = (await stampOf(relative(dir, half))) ?? ''
        if (!known.has(name) && (await stampOf(name))) {
          // It may hold what nobody else has.
          if (!isDamaged(name)) throw new Error('it is not whole on this computer yet.')
          await rename(file, `${file}.damaged`)
        }
        await rename(half, file)
        known.set(name, { stamp, content })
        lost.delete(name)
      } catch (failure) {
        await rm(half, { force: true }).catch(() => {})
        const refusal = REFUSALS[(failure as NodeJS.ErrnoException).code ?? '']
        throw refusal ? new Error(refusal, { cause: failure }) : fileError(file, failure)
      }
    },

    /**
     * Brings back what the folder has lost for good. Anybody may write the snapshot; what a colleague's file has lost
     * goes into one of our own, as no file of changes has two writers.
     */
    async mend(): Promise<void> {
      const own = `-${memberId}.json`
      for (const [name, { content }] of [...known].filter(([name]) => isDamaged(name))) {
        const target = name === SNAPSHOT || name.endsWith(own) ? name : name.replace('.json', own)
        const isWanted = name === SNAPSHOT || isOnlyIn(name, content as TeamChangeFile)
        if (isWanted) await this.write(target, content as object)
        if (!isWanted || target !== name) await forget(name)
      }
    },

    isHere: (): boolean => isHere,

    /** Whether a file stands in the folder as it was last read. */
    isWhole: (name: string): boolean => Boolean(known.get(name)?.stamp),

    /** What was last read of a file. */
    last: <Content>(name: string): Content | undefined => known.get(name)?.content as Content | undefined,
  }
}
