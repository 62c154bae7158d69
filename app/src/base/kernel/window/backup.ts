// The user's own copies of the whole database: saving one, and going back to one.
import { askConfirm } from '../../page/dialogs.ts'
import { extendable } from '../../page/extendable.ts'
import { showFailure, showUndo, toast, toLearn } from '../../page/toast.ts'
import type { Rec, State } from '../common/changes.ts'
import type { Database } from '../common/records.ts'
import { plainOrder } from '../common/text.ts'
import { bringBack } from './changes.ts'
import { command } from './commands.ts'
import { db, replaceDb } from './database.ts'
import { closeDrawer } from './drawer.ts'
import { askHost, askHostToWrite } from './host.ts'
import { openBackup } from './open-backup.ts'
import { EXT } from './registry.ts'
import { contents, isDatabase, whatIsIn } from './saved-state.ts'
import { keepState, writtenData } from './saving.ts'
import { commit } from './screen.ts'
import { takeUndo } from './undo.ts'
import { whileWorking } from './working.ts'

async function saveBackup(): Promise<void> {
  try {
    const written = await whileWorking('Writing the backup…', writtenData(), true)
    if (!written || !(await askHostToWrite('backup:save', written.result))) return
    const documents = await askHost('doc:location').catch(() => 'the team folder')
    if (documents) toLearn(`Backup saved. Reports, certificates and drawings are not in it: copy ${documents} as well`)
    else toast('Backup saved')
  } catch (failure) {
    showFailure(`Could not save the backup: ${(failure as Error).message}`)
  }
}

/** Hears which backup took the place of the data, before anything is saved. */
export const whenRestored = extendable((_backup: string): void => {})

/** What stays forever is now that of both states, oldest first. */
export function keepForever(before: Database): void {
  const records = (data: Database, key: string) => (data as unknown as State)[key] as (Rec & { at: string })[]
  for (const [key, { forever }] of Object.entries(EXT.lists)) {
    if (!forever) continue
    const both = new Map([...records(db, key), ...records(before, key)].map(record => [record.id, record]))
    Object.assign(db, { [key]: [...both.values()].sort((a, b) => plainOrder(a.at, b.at)) })
  }
}

/** True when the data was replaced. */
export async function restoreBackup(): Promise<boolean> {
  const backup = await openBackup().catch(({ message }: Error) => showFailure(message))
  if (!backup) return false
  const { data, file } = backup
  if (!isDatabase(data)) {
    showFailure('That file is not a QC backup')
    return false
  }
  const question = `Replace all current data with this backup?\n${file}: ${whatIsIn(backup, data)}.\nNow: ${contents(db)}.`
  if (!(await askConfirm(question))) return false
  await keepState()
  takeUndo('Backup restored')
  const before = db
  replaceDb(data, 'restore')
  keepForever(before)
  whenRestored(`${file}: ${whatIsIn(backup, data)}`)
  closeDrawer()
  bringBack(commit)
  showUndo('Backup restored')
  return true
}

export function installBackup(): void {
  command({ name: 'backup', label: 'Save a backup', icon: 'data', place: 130, run: saveBackup })
  EXT.actions.restore = async () => void (await restoreBackup())
  EXT.actions.reveal = () => askHost('db:reveal')
}
