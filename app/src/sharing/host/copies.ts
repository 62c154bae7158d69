// What this computer has read of the team's files, on its own disk. Nobody else may have what a colleague changed who
// has left since, or what the team had before it shared.
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

export interface Copy {
  name: string
  /** Which version of the file it is. */
  stamp: string
  text: string
}

export type Copies = ReturnType<typeof copiesIn>

export const placeOfCopies = (folder: string): string => join(folder, 'team-copies')

export function copiesIn(place: string) {
  const fileOf = (name: string): string => join(place, encodeURIComponent(name))
  return {
    async all(): Promise<Copy[]> {
      const found = (await readdir(place).catch(() => [])).filter(file => file.endsWith('.json'))
      return Promise.all(
        found.map(async file => {
          const content = await readFile(join(place, file), 'utf8')
          const end = content.indexOf('\n')
          return { name: decodeURIComponent(file), stamp: content.slice(0, end), text: content.slice(end + 1) }
        }),
      )
    },

    async keep({ name, stamp, text }: Copy): Promise<void> {
      await mkdir(place, { recursive: true })
      await writeFile(`${fileOf(name)}.tmp`, `${stamp}\n${text}`)
      await rename(`${fileOf(name)}.tmp`, fileOf(name))
    },

    drop: (name: string): Promise<void> => rm(fileOf(name), { force: true }),
  }
}
