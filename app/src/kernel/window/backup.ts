// The user's own copies of the whole database: saving one, and going back to one.
import type { Database } from '../../database.ts'
import { askConfirm } from '../../page/dialogs.ts'
import { showFailure, showUndo, toast } from '../../page/toast.ts'
import { bringBack } from './changes.ts'
import { command } from './commands.ts'
import { db, replaceDb } from './database.ts'
import { closeDrawer } from './drawer.ts'
import { qc } from './qc.ts'
import { EXT } from './registry.ts'
import { commit } from './screen.ts'
import { takeUndo } from './undo.ts'

async function saveBackup(): Promise<void> {
  try {
    // An answer of null shows nothing, neither success nor failure.
    if (await qc.saveBackup(db)) toast('Backup saved')
  } catch (failure) {
    showFailure(`Could not save the backup: ${(failure as Error).message}`)
  }
}

/** True when the data was replaced. */
export async function restoreBackup(): Promise<boolean> {
  let content: unknown
  try {
    content = await qc.openBackup()
  } catch (failure) {
    showFailure(`Could not read that file: ${(failure as Error).message}`)
    return false
  }
  // Null ends quietly; any other content that is no backup gets a message.
  if (content === null) return false
  if (!isBackup(content)) {
    toast('That file is not a QC backup')
    return false
  }
  if (!(await askConfirm('Replace all current data with this backup?'))) return false
  // The undo step comes before `replaceDb`, while `db` is still the old data. The drawer is closed
  // before the redraw because its record belongs to that data.
  takeUndo('Backup restored')
  replaceDb(content, 'restore')
  closeDrawer()
  bringBack(commit)
  showUndo('Backup restored')
  return true
}

/**
 * Needs at least one project, while the welds may be an empty list. Other lists are not asked for,
 * since `replaceDb` adds those that are missing.
 */
const isBackup = (content: unknown): content is Database => {
  const { projects, welds } = (content ?? {}) as Partial<Database>
  return areRecords(projects) && projects.length > 0 && areRecords(welds)
}

/**
 * Refuses lists with null, text or numbers in them; an empty list passes.
 */
const areRecords = (list: unknown): list is object[] =>
  Array.isArray(list) && list.every(entry => entry instanceof Object)

export function installBackup(): void {
  command({ name: 'backup', label: 'Save a backup', icon: 'data', place: 130, run: saveBackup })
  EXT.actions.restore = async () => void (await restoreBackup())
  EXT.actions.reveal = () => qc.revealDb()
}
