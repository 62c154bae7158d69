// The data file: the whole database as JSON, with the state before the last save beside it as ".bak".
// At any moment, also in the middle of a save, each of the two is whole.
import { copyFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { QcChannels } from '../../channels.ts'
import type { Database } from '../../database.ts'
import type { Handlers } from '../common/bridge.ts'
import { asJson, replaceWhole, writeWhole } from './files.ts'
import type { Host } from './host.ts'

export const dataFileIn = (folder: string): string => join(folder, 'qc-data.json')

type DataFileChannels = Pick<QcChannels, 'db:load' | 'db:save' | 'db:location' | 'db:reveal'>

export function dataFileHandlers({ folder, desktop, log }: Host): Handlers<DataFileChannels> {
  const file = dataFileIn(folder)
  const copy = `${file}.bak`
  /** The data file was damaged when it was read: the next save must not put it over the good copy. */
  let damaged = false

  return {
    'db:load'() {
      damaged = false
      if (!existsSync(file)) return null
      try {
        return readDatabase(file)
      } catch (failure) {
        damaged = true
        log(`data file damaged, reading ${copy}: ${(failure as Error).message}`)
        if (!existsSync(copy)) throw failure
        return readDatabase(copy)
      }
    },
    'db:save'(db) {
      mkdirSync(dirname(file), { recursive: true })
      if (existsSync(file) && !damaged) replaceWhole(copy, `${copy}.tmp`, half => copyFileSync(file, half))
      writeWhole(file, asJson(db))
      damaged = false
      return true
    },
    'db:location': () => file,
    'db:reveal': () => desktop.showInFolder(file),
  }
}

function readDatabase(file: string): Database {
  const data: unknown = JSON.parse(readFileSync(file, 'utf8'))
  if (!data || typeof data !== 'object' || Array.isArray(data)) throw new Error('It holds no database.')
  return data as Database
}
