// The data file: the whole database as JSON, with the state before the last save beside it as ".bak".
// At any moment, also in the middle of a save, each of the two is whole. What is not the app's own last state,
// such as a damaged file, is never written over: it stays beside them under a dated name.
import { constants, copyFileSync, existsSync, mkdirSync, renameSync, statSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { Handlers } from '../../desktop/common/bridge.ts'
import type { AppChannels, DamagedFile } from '../common/channels.ts'
import type { Database } from '../common/records.ts'
import { inTurns } from '../common/turns.ts'
import { copyWhole, keepState, readJson, writePieces } from './files.ts'
import type { Host } from './host.ts'
import { indented } from './indented-json.ts'

export const dataFileIn = (folder: string): string => join(folder, 'qc-data.json')

type DataFileChannels = Pick<
  AppChannels,
  | 'db:load'
  | 'db:save'
  | 'db:damaged'
  | 'db:copy'
  | 'db:other'
  | 'db:replace-other'
  | 'db:keep'
  | 'db:location'
  | 'db:reveal'
>

export function dataFileHandlers({ folder, desktop, log }: Host): Handlers<DataFileChannels> {
  const file = dataFileIn(folder)
  const copy = `${file}.bak`
  let damaged: DamagedFile | null = null
  /** Neither the file nor its copy could be read. */
  let unreadable = false
  /** When the file was written that this app last read or wrote; nothing before the first load. */
  let known: number | undefined

  const inTurn = inTurns()

  const written = () => (existsSync(file) ? statSync(file).mtimeMs : 0)
  const isFromOther = () => known !== undefined && written() !== 0 && written() !== known

  function load(): Database | null {
    damaged = null
    unreadable = false
    known = written()
    if (!known) return null
    try {
      return readDatabase(file)
    } catch (failure) {
      log(`data file damaged, reading ${copy}: ${(failure as Error).message}`)
      unreadable = true
      if (!existsSync(copy)) throw failure
      const data = readDatabase(copy)
      unreadable = false
      const kept = datedName(file, 'damaged')
      renameSync(file, kept)
      copyWhole(copy, file)
      known = written()
      damaged = { file, kept: basename(kept), shown: savedAt(copy) }
      return data
    }
  }

  function keepLast(): void {
    if (unreadable) renameSync(file, datedName(file, 'damaged'))
    if (existsSync(file)) keepState(file, copy)
    // The data file is gone, which the user was told of: its copy may be all that is left.
    else if (existsSync(copy)) renameSync(copy, datedName(file, 'copy'))
  }

  return {
    'db:load': () => inTurn(async () => load()),
    'db:save': json =>
      inTurn(async () => {
        mkdirSync(dirname(file), { recursive: true })
        if (isFromOther()) throw new Error('Another computer has saved the data since.')
        await writePieces(file, indented(json), keepLast)
        unreadable = false
        known = written()
        return true as const
      }),
    'db:damaged': () => damaged,
    'db:copy'() {
      if (existsSync(file) || !existsSync(copy)) return null
      try {
        return { file: basename(copy), saved: savedAt(copy), data: readDatabase(copy) }
      } catch {
        return null
      }
    },
    'db:other': () => (isFromOther() ? savedAt(file) : null),
    'db:replace-other'() {
      copyFileSync(file, datedName(file, 'other-computer'), constants.COPYFILE_EXCL)
      known = written()
    },
    async 'db:keep'(json) {
      const kept = datedName(file, 'replaced')
      await writePieces(kept, indented(json))
      return kept
    },
    'db:location': () => file,
    'db:reveal': () => desktop.showInFolder(file),
  }
}

export const savedAt = (file: string): string => statSync(file).mtime.toISOString()

/** "qc-data-damaged-2026-05-01T14-05-09.123.json", which the dialog for backups offers too. */
const datedName = (file: string, why: string): string =>
  file.replace(/\.json$/, `-${why}-${new Date().toISOString().slice(0, -1).replaceAll(':', '-')}.json`)

function readDatabase(file: string): Database {
  const data = readJson(file)
  if (!data || typeof data !== 'object' || Array.isArray(data)) throw new Error('It holds no database.')
  return data as Database
}
