// What this computer writes into a team's folder: its own changes, and what the folder has lost for good.
import { setImmediate as nextTurn } from 'node:timers/promises'
import { inAscii } from '../../../base/desktop/common/ascii-json.ts'
import { inParts } from '../../../base/kernel/common/steps.ts'
import type { TeamSnapshot } from '../common/records.ts'
import { type Content, headOf, isPlain, packedFile, SNAPSHOT } from './file-contents.ts'
import type { TeamPlace } from './known-files.ts'
import type { FileReader } from './read-files.ts'

export type FileWriter = ReturnType<typeof fileWriter>

export function fileWriter({ author, folder, known, copies }: TeamPlace, { bytesOf }: FileReader) {
  const isOwn = (name: string): boolean => [SNAPSHOT, packedFile(author)].includes(name) || name.includes(`-${author}.`)

  /** What stands there unread is replaced only once it is known to be damaged, and then stays beside the new file. */
  async function makeRoom(name: string): Promise<void> {
    if (known.has(name) || !(await folder.stampOf(name))) return
    if (!known.isDamaged(name)) throw new Error('it is not whole on this computer yet.')
    await folder.setAside(name)
  }

  async function write(name: string, content: Content | TeamSnapshot, given?: Uint8Array): Promise<void> {
    const bytes = given ?? (await written(content))
    const stamp = await folder.write(name, bytes, () => makeRoom(name))
    known.keep(name, stamp, 'data' in content ? headOf(content) : content)
    if (!isPlain(name)) await copies.keep(name, stamp, bytes).catch(() => {})
  }

  /**
   * Anybody may write the snapshot; what a colleague's file has lost goes into one of our own, as no file of changes
   * has two writers.
   */
  async function bringBack(name: string, content: Content): Promise<void> {
    const target = isOwn(name) ? name : name.replace('.', `-${author}.`)
    const isWanted = name === SNAPSHOT || known.isOnlyIn(name, content)
    const bytes = isPlain(name) ? undefined : await bytesOf(name)
    if (isWanted && (bytes || isPlain(name))) await write(target, content, bytes)
    if (isWanted && target === name) return
    known.forget(name)
    await copies.drop(name)
  }

  return {
    write,

    /** Brings back what the folder has lost for good. */
    async mend(): Promise<void> {
      for (const [name, content] of known.all().filter(([name]) => known.isDamaged(name)))
        await bringBack(name, content)
    },
  }
}

/** Changes that are written in a few milliseconds. */
const AT_ONCE = 2000

/** Between the parts of what came in by the thousands the host answers its windows. */
async function written(content: Content | TeamSnapshot): Promise<Uint8Array> {
  const inBytes = (value: unknown) => Buffer.from(inAscii(JSON.stringify(value)))
  if (!('patches' in content) || content.patches.length <= AT_ONCE) return inBytes(content)
  const { patches, ...others } = content
  const pieces = [inBytes(others).subarray(0, -1), Buffer.from(',"patches":')]
  let sign = '['
  for (const part of inParts(patches, AT_ONCE)) {
    pieces.push(Buffer.from(sign), inBytes(part).subarray(1, -1))
    sign = ','
    await nextTurn()
  }
  return Buffer.concat([...pieces, Buffer.from(']}')])
}
