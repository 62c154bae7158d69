// What this computer has read of the team's files, on its own disk. Nobody else may have what a colleague changed who
// has left since, or what the team had before it shared. A copy's name tells which version of the file it is.
import { mkdir, readdir, readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { writePieces } from '../../../base/kernel/host/files.ts'

export type Copies = ReturnType<typeof copiesIn>

/** On Windows the user-data folder may travel with its user from computer to computer: what each can read anew stays. */
export function placeOfCopies(folder: string): string {
  const { APPDATA, LOCALAPPDATA } = process.env
  const travels = process.platform === 'win32' && APPDATA && LOCALAPPDATA && folder.startsWith(APPDATA)
  return join(travels ? LOCALAPPDATA + folder.slice(APPDATA.length) : folder, 'team-copies')
}

export function copiesIn(place: string) {
  const fileOf = (name: string, stamp: string): string => join(place, encodeURIComponent(`${name}@${stamp}`))

  /** The version of each file that was kept last: a crash can leave two. */
  async function versions(): Promise<Map<string, string>> {
    const found = (await readdir(place).catch(() => [])).filter(file => /%40\d+%3A[\d.]+$/.test(file))
    const versions = found.map(file => decodeURIComponent(file).split('@') as [string, string])
    return new Map(versions.sort(([, a], [, b]) => timeOf(a) - timeOf(b)))
  }

  /** Of the last version; where none was kept, it leads to no file. */
  const pathOf = async (name: string): Promise<string> => fileOf(name, (await versions()).get(name) ?? '')

  async function drop(name: string, butFor?: string): Promise<void> {
    const start = encodeURIComponent(name)
    for (const file of await readdir(place).catch(() => []))
      if ((file === start || file.startsWith(`${start}%40`)) && join(place, file) !== butFor)
        await rm(join(place, file), { force: true })
  }

  return {
    versions,
    pathOf,
    drop,

    /** The last version, unless one is named. */
    read: async (name: string, stamp?: string): Promise<Buffer> =>
      readFile(stamp ? fileOf(name, stamp) : await pathOf(name)),

    async keep(name: string, stamp: string, bytes: Uint8Array): Promise<void> {
      await mkdir(place, { recursive: true })
      await writePieces(fileOf(name, stamp), [bytes])
      await drop(name, fileOf(name, stamp))
    },
  }
}

/** Of a version that is called by its size and its time. */
const timeOf = (stamp: string): number => Number(stamp.split(':')[1])
