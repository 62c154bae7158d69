// Support sends corrected data. On a computer that works on its own they take the place of its data, which are backed
// up first; a team takes over the corrections alone, and keeps what its members did since.
import { apply, type State } from '../../../base/kernel/common/changes.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { keepForever } from '../../../base/kernel/window/backup.ts'
import { bringBack } from '../../../base/kernel/window/changes.ts'
import { db, ensureDb, replaceDb } from '../../../base/kernel/window/database.ts'
import { closeDrawer } from '../../../base/kernel/window/drawer.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { whyNotSaved } from '../../../base/kernel/window/rights.ts'
import { isDatabase } from '../../../base/kernel/window/saved-state.ts'
import { saveNow } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showFailure, showUndo } from '../../../base/page/toast.ts'
import { refreshTeam, TEAM } from '../../sharing/window/team.ts'
import { corrections } from '../common/corrections.ts'
import { SUPPORT_FILE } from './support-file.ts'
import { takeStatus, UPD } from './updates.ts'

const DONE = 'Fix applied'

export async function applyFix(ref: string, messageId: string): Promise<void> {
  const ticket = UPD.tickets.find(one => one.ref === ref)
  const url = ticket?.messages.find(({ id }) => String(id) === messageId)?.fixUrl
  if (!url) return showFailure('This fix is no longer available — check for updates again')
  if (SUPPORT_FILE) return showFailure(whyNotSaved('projects'))
  if (!(await askConfirm(`Apply the corrected data from Tolvex support (${ref})?`))) return
  const fix = await askHost('support:fix', ref, url).catch(({ message }: Error) => showFailure(message))
  if (!fix) return
  const { fixed, sent } = fix
  if (!isDatabase(fixed)) return showFailure('The fix file is not Tolvex ZOD data')
  // The copy that is kept, and what a team has, must hold the latest edits.
  if (!(await saveNow())) return
  if (!(await (TEAM ? correctTeam(ref, sent, fixed) : replaceOwn(ref, fixed)))) return
  closeDrawer()
  await askHost('support:fix-applied', ref, messageId).then(takeStatus, () => {})
}

/** False when nothing was saved: the fix stays on offer. */
async function replaceOwn(ref: string, fixed: Database): Promise<boolean> {
  await askHost('support:backup-before-fix', ref)
  takeUndo(DONE)
  const before = db
  replaceDb({ ...fixed, currentProjectId: before.currentProjectId }, 'fix')
  keepForever(before)
  bringBack(commit)
  if (!(await saveNow())) return false
  showUndo(DONE)
  return true
}

async function correctTeam(ref: string, sent: unknown, fixed: Database): Promise<boolean> {
  await refreshTeam()
  if (!isDatabase(sent)) {
    const reason = `This computer no longer has the data that ${ref} was sent with`
    showFailure(`${reason}, so support’s corrections cannot be told from your team’s later work. Write a new ticket.`)
    return false
  }
  // Older data lack what the app has completed since, which is no correction.
  const [before, after] = [sent, fixed].map(data => ensureDb(data) as unknown as State) as [State, State]
  const now = db as unknown as State
  const { changes, overtaken } = corrections(before, after, now)
  const refused = changes.map(({ c }) => whyNotSaved(c)).find(Boolean)
  if (refused) {
    showFailure(refused)
    return false
  }
  takeUndo(DONE)
  apply(now, changes)
  commit()
  if (!(await saveNow())) return false
  showUndo(DONE)
  if (overtaken > 0)
    showFailure(
      `${plural(overtaken, 'correction')} of ${ref} left out: your team has changed or deleted those records since.`,
    )
  return true
}
