// What this computer has read of the team's files, on its own disk. Nobody else may have what a colleague changed who
// has left since, or what the team had before it shared.
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

interface Copy {
  /** Which version of the file it is. */
  stamp: string
  text: string
}

export type Copies = ReturnType<typeof copiesIn>

export const placeOfCopies = (folder: string): string => join(folder, 'team-copies')

export function copiesIn(place: string) {
  const fileOf = (name: string): string => join(place, encodeURIComponent(name))
  return {
    async names(): Promise<string[]> {
      const files = await readdir(place).catch(() => [])
      return files.filter(file => file.endsWith('.json')).map(decodeURIComponent)
    },

    async read(name: string): Promise<Copy> {
      const content = await readFile(fileOf(name), 'utf8')
      const end = content.indexOf('\n')
      return { stamp: content.slice(0, end), text: content.slice(end + 1) }
    },

    async keep(name: string, { stamp, text }: Copy): Promise<void> {
      await mkdir(place, { recursive: true })
      await writeFile(`${fileOf(name)}.tmp`, `${stamp}\n${text}`)
      await rename(`${fileOf(name)}.tmp`, fileOf(name))
    },

    drop: (name: string): Promise<void> => rm(fileOf(name), { force: true }),
  }
}
