// The maker's support opens a customer's data to find a fault. They stay in memory, apart from the data of this
// computer, which come back when the file is closed.
import { timeNow } from '../../../base/kernel/common/days.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { db, replaceDb, revision } from '../../../base/kernel/window/database.ts'
import { closeDrawer } from '../../../base/kernel/window/drawer.ts'
import { askHostToWrite } from '../../../base/kernel/window/host.ts'
import { openBackup } from '../../../base/kernel/window/open-backup.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { whyNotSaved } from '../../../base/kernel/window/rights.ts'
import { isDatabase } from '../../../base/kernel/window/saved-state.ts'
import { keepState, leftUndone, markSaved, saveNow, showSaved, storeData } from '../../../base/kernel/window/saving.ts'
import { render, showScreen, windowBars } from '../../../base/kernel/window/screen.ts'
import { askConfirm, leaving } from '../../../base/page/dialogs.ts'
import { keepFile } from '../../../base/page/files.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showSaveState } from '../../../base/page/save-state.ts'
import { showFailure, toLearn } from '../../../base/page/toast.ts'
import { whyNotShared } from '../../sharing/window/joining.ts'
import { TEAM } from '../../sharing/window/team.ts'
import { written } from './written.ts'

/** Nothing while the window shows the user's own data, which are kept aside meanwhile. */
export let SUPPORT_FILE: { mine: Database; saved: number } | undefined

/**
 * While a support file is open, db holds the customer's data. Whoever needs the user's own, such
 * as a letter to support, has to ask here.
 */
export const ownData = (): Database => SUPPORT_FILE?.mine ?? db

const IS_OPEN = 'A support file is open: close it first.'

/**
 * All that can refuse comes before the first change, so a cancelled or wrong file leaves the
 * window as it was.
 */
async function open(): Promise<void> {
  if (TEAM) return showFailure('Stop team sharing on this computer before opening a support file')
  const found = await openBackup().catch(({ message }: Error) => showFailure(message))
  if (!found) return
  const { data } = found
  if (!isDatabase(data)) return showFailure('That is not Tolvex ZOD data')
  // With a support file open already, db is the customer's and the user's own data are aside, so
  // only a first opening saves them. If that saving fails, nothing is opened.
  if (!SUPPORT_FILE && !(await saveNow())) return
  // Read before anything is replaced: a second file opened over the first keeps the same own data
  // aside, not the first customer's.
  const mine = ownData()
  // Set before show, whose call of showSaved looks at it to choose its text.
  SUPPORT_FILE = { mine, saved: 0 }
  show(data)
  // Replacing the data may move the revision, so the one reached afterwards counts as saved.
  SUPPORT_FILE.saved = revision
}

/**
 * Opening and closing share this. SUPPORT_FILE must be set or cleared beforehand.
 */
function show(data: Database): void {
  replaceDb(data, 'support')
  markSaved()
  closeDrawer()
  showScreen('dashboard')
  showSaved(timeNow())
  render()
}

async function save(): Promise<void> {
  if (!SUPPORT_FILE) return
  // Taken before the wait. If the write starts at revision 12 and an edit makes it 13 meanwhile,
  // 12 is noted and the edit still counts as unsaved.
  const at = revision
  if (!(await askHostToWrite('backup:save', written(db)))) return
  SUPPORT_FILE.saved = at
  toLearn('Corrected file saved — attach it to your reply in the owner console')
}

async function close(): Promise<void> {
  const question = 'Close the support file? Unsaved corrections are lost — use "Save corrected file" first.'
  if (!SUPPORT_FILE || !(await askConfirm(question))) return
  const { mine } = SUPPORT_FILE
  // Cleared first, so that show reports the own data as saved in the ordinary way.
  SUPPORT_FILE = undefined
  show(mine)
}

const bar = (): Html | false =>
  SUPPORT_FILE !== undefined &&
  html`<div class="note window-bar"><span>Support file open — changes stay in memory and never touch this computer’s data.</span>
    <button class="button small" data-act="sf-save">Save corrected file…</button>
    <button class="button small" data-act="sf-close">Close support file</button></div>`

/**
 * Each extension asks SUPPORT_FILE at the moment of the call: with a file open it answers itself,
 * otherwise it hands on to the function it wraps.
 */
export function installSupportFile(): void {
  windowBars.add(bar)
  EXT.actions['sf-open'] = () => leaving(document.body, open)
  EXT.actions['sf-save'] = save
  EXT.actions['sf-close'] = () => leaving(document.body, close)
  // Answers true as if stored, without passing anything on.
  storeData.extend(next => async inSteps => (SUPPORT_FILE ? true : next(inSteps)))
  showSaved.extend(next => time => (SUPPORT_FILE ? showSaveState('Support file — not saved') : next(time)))
  // A backup that is opened now takes the place of the customer's data, which must not lie among the user's own.
  keepState.extend(next => async () => (SUPPORT_FILE ? undefined : next()))
  whyNotSaved.extend(next => list => (SUPPORT_FILE ? IS_OPEN : next(list)))
  // Its papers would lie among the user's own.
  keepFile.extend(next => async (...given) => {
    if (SUPPORT_FILE) throw new Error(IS_OPEN)
    return next(...given)
  })
  // The counterpart of the TEAM check in open: whichever comes first, sharing or a support file,
  // keeps the other out.
  whyNotShared.extend(next => () => (SUPPORT_FILE ? IS_OPEN : next()))
  leftUndone.extend(next => () => {
    const isUnsaved = SUPPORT_FILE !== undefined && SUPPORT_FILE.saved !== revision
    return [...next(), ...(isUnsaved ? ['The corrections in the support file are not saved.'] : [])]
  })
}
