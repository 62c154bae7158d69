// Opening the window: the data file, then the first screen.
import type { Database } from '../../database.ts'
import { closeModal, modal } from '../../page/dialogs.ts'
import { extendable } from '../../page/extendable.ts'
import { html } from '../../page/html.ts'
import { restoreBackup } from './backup.ts'
import { emptyDb, replaceDb } from './database.ts'
import { qc } from './qc.ts'
import { EXT } from './registry.ts'
import { holdSaving, markSaved } from './saving.ts'
import { render } from './screen.ts'

/** The data that the window opens with; none on the first day. From the data file, unless a feature keeps them elsewhere. */
export const loadData = extendable((): Promise<Database | null> => qc.load())

export async function start(): Promise<void> {
  EXT.actions['restore-damaged'] = async () => {
    if (await restoreBackup()) closeModal()
  }
  try {
    replaceDb((await loadData()) ?? emptyDb(), 'start')
    markSaved()
    render()
  } catch (failure) {
    replaceDb(emptyDb(), 'start')
    holdSaving()
    render()
    await tellDamaged((failure as Error).message)
  }
}

/** Stays until a backup is restored: the window behind it shows no data of the user's. */
async function tellDamaged(reason: string): Promise<void> {
  const file = await qc.dbLocation()
  await modal(() => ({
    stays: true,
    title: 'Your data file cannot be read',
    body: html`<p>Neither <b>${file}</b> nor the copy beside it can be read: ${reason}</p>
      <p>Nothing has been changed. Restore a backup to go on, or have a look at the file first.</p>`,
    foot: html`<button class="button" data-act="reveal">Show data file</button>
      <button class="button main-action" data-act="restore-damaged" autofocus>Restore a backup</button>`,
  }))
}
