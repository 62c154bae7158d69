// Opening the window: the data file, then the first screen.

import { askConfirm, closeModal, modal } from '../../page/dialogs.ts'
import { extendable } from '../../page/extendable.ts'
import { html } from '../../page/html.ts'
import { showFailure } from '../../page/toast.ts'
import { localTime } from '../common/days.ts'
import type { Database } from '../common/records.ts'
import { restoreBackup } from './backup.ts'
import { emptyDb, replaceDb } from './database.ts'
import { askHost } from './host.ts'
import { EXT } from './registry.ts'
import { isDatabase, whatIsIn } from './saved-state.ts'
import { holdSaving, markSaved } from './saving.ts'
import { commit, render } from './screen.ts'

/** What the window opens with; nothing on the first day. From the data file, unless a feature keeps it elsewhere. */
export const loadData = extendable((): Promise<Database | null> => askHost('db:load'))

export async function start(): Promise<void> {
  EXT.actions['restore-damaged'] = async () => {
    if (await restoreBackup()) closeModal()
  }
  let data: Database | null
  try {
    data = await loadData()
    replaceDb(data ?? emptyDb(), 'start')
  } catch (failure) {
    replaceDb(emptyDb(), 'start')
    holdSaving()
    render()
    return tellDamaged((failure as Error).message)
  }
  markSaved()
  render()
  await (data ? tellMended() : offerCopy())
}

/** The data file is gone, but not the copy that each save leaves beside it. */
async function offerCopy(): Promise<void> {
  const copy = await askHost('db:copy')
  if (!copy || !isDatabase(copy.data)) return
  const question = `Your data file is gone. A copy from before its last save is still there: ${whatIsIn(copy, copy.data)}.`
  if (!(await askConfirm(question, { ok: 'Open the copy', cancel: 'Start afresh' }))) return
  replaceDb(copy.data, 'start')
  commit()
}

async function tellMended(): Promise<void> {
  const damaged = await askHost('db:damaged')
  if (!damaged) return
  const { file, kept, shown } = damaged
  showFailure(
    `${file} was damaged. You see the state of ${localTime(shown)}; the damaged file stays beside it as ${kept}.`,
  )
}

/** Stays until a backup is restored: the window behind it shows no data of the user's. */
async function tellDamaged(reason: string): Promise<void> {
  const file = await askHost('db:location')
  await modal(() => ({
    stays: true,
    title: 'Your data file cannot be read',
    body: html`<p>Neither <b>${file}</b> nor the copy beside it can be read: ${reason}</p>
      <p>Nothing has been changed. Restore a backup to go on, or have a look at the file first.</p>`,
    foot: html`<button class="button" data-act="reveal">Show data file</button>
      <button class="button main-action" data-act="restore-damaged" autofocus>Restore a backup</button>`,
  }))
}
