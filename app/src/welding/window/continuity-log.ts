// Days on which welders used a process on other jobs: each keeps that qualification current.
import { plainOrder } from '../../kernel/common/text.ts'
import { db } from '../../kernel/window/database.ts'
import { localDay, uid } from '../../kernel/window/ids.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit } from '../../kernel/window/screen.ts'
import { cancelButton, closeModal, modal } from '../../page/dialogs.ts'
import { formData, part } from '../../page/dom.ts'
import { datalist, field, textInput } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { type Column, register } from '../../page/register.ts'
import { toast } from '../../page/toast.ts'
import { normProcesses } from '../../readers/processes.ts'
import { validDate } from '../common/days.ts'
import type { ContinuityEntry } from '../common/records.ts'
import { nameKey } from '../common/typed-values.ts'
import { removeButton } from './register-cells.ts'

export function continuityLog(): Html {
  // Stamps are folded by nameKey here and in the cell below, so a mere difference in typing does
  // not mark a welder as unknown.
  const known = new Set(db.welders.map(welder => nameKey(welder.stamp)))
  const columns: Column<ContinuityEntry>[] = [
    { label: 'Date', cell: entry => entry.date },
    {
      label: 'Stamp',
      cell: ({ stamp }) =>
        html`<b>${stamp}</b> ${!known.has(nameKey(stamp)) && html`<span class="tag bad">not in register</span>`}`,
      style: 'wide',
    },
    { label: 'Process', cell: entry => entry.process },
    { label: 'Job / reference', cell: entry => entry.ref, style: 'wide' },
    { label: 'Source', cell: entry => html`<span class="muted">${entry.source}</span>`, style: 'wide' },
    {
      label: 'Removal',
      unseen: true,
      // The id travels in data-id, where the del-cont action reads it back.
      cell: ({ id }) => removeButton('del-cont', html`data-id="${id}"`),
      style: 'number',
    },
  ]
  // Swapping a and b in the first comparison puts the latest date on top; entries of one day
  // follow by stamp. toSorted works on a copy, so the stored order stays as it was.
  const rows = db.continuity.toSorted((a, b) => plainOrder(b.date, a.date) || plainOrder(a.stamp, b.stamp))
  return html`<div class="section-head">
      <div><h2>Continuity log</h2>
        <p>Dates a welder used a process outside this app's weld logs (other jobs, shop work). Each entry keeps that qualification current.</p></div>
      ${
        rows.length > 0 &&
        html`<div class="buttons"><button class="button" data-act="export-cont">Export</button>
          <button class="button" data-act="add-cont">Add entry</button></div>`
      }
    </div>
    ${register({
      id: 'continuity',
      label: 'Continuity log',
      columns,
      rows,
      empty: { text: 'No entries. Add entries by hand.', buttons: [['Add entry', 'add-cont']] },
    })}`
}

/** Adds what is not there yet. The caller commits. */
export function addContEntries(list: Omit<ContinuityEntry, 'id'>[]): { added: number; dup: number } {
  // Job reference and source are not part of the key: the same welder, process and day under a
  // second job counts as a duplicate. Process and date are compared as they stand, only the stamp
  // is folded.
  const keyOf = (entry: Omit<ContinuityEntry, 'id'>) => `${nameKey(entry.stamp)}|${entry.process}|${entry.date}`
  const known = new Set(db.continuity.map(keyOf))
  let added = 0
  for (const entry of list) {
    if (known.has(keyOf(entry))) continue
    // Catches repeats within the list itself. Of three entries, one already in the log and two
    // alike, one is added and dup is 2.
    known.add(keyOf(entry))
    // Id and stamp come after the spread so that they win over whatever the entry carries; the
    // stamp is stored folded.
    db.continuity.push({ ...entry, id: uid(), stamp: nameKey(entry.stamp) })
    added++
  }
  return { added, dup: list.length - added }
}

/**
 * Opens the dialog only; nothing is stored until save-cont runs. The form's id and field names are
 * the ones that saveContinuity reads, so they must change together.
 */
function addContinuity(): void {
  modal({
    title: 'Add continuity entry',
    body: html`<form class="fields" id="continuityForm" data-draft>
      ${field('Welder stamp', textInput('stamp', '', { list: 'continuityStamps' }))}
      ${field('Process', textInput('process', '', { hint: 'GTAW' }))}
      ${field('Date used', textInput('date', localDay(), { type: 'date' }))}
      ${field('Job / reference', textInput('ref', ''))}
      ${datalist(
        'continuityStamps',
        db.welders.map(welder => [welder.stamp, welder.name]),
      )}
    </form>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="save-cont" form="continuityForm">Add</button>`,
  })
}

function saveContinuity(): void {
  const typed = formData(part<HTMLFormElement>('continuityForm')) as Record<string, string>
  const { stamp = '', date = '', ref = '' } = typed
  const processes = normProcesses(typed.process ?? '')
  // Returns before closeModal, so the dialog stays open with what was typed. Text in which
  // normProcesses finds no process stops here too.
  if (!stamp || processes.length === 0 || !validDate(date)) return toast('Stamp, process and date are required')
  // Each process found becomes an entry of its own, with the same stamp, date and reference.
  const { added } = addContEntries(processes.map(process => ({ stamp, process, date, ref, source: 'Entered by hand' })))
  closeModal()
  commit()
  // One new entry is enough for the first message: with two processes, one of them already logged
  // for that day, it still says that an entry was added.
  toast(added > 0 ? 'Entry added' : 'That entry already exists')
}

/**
 * The keys are the data-act values of the buttons above; a name changed in one place only leaves
 * its button without this handler.
 */
export function installContinuityLog(): void {
  EXT.actions['add-cont'] = addContinuity
  EXT.actions['save-cont'] = saveContinuity
  EXT.actions['del-cont'] = button => {
    // Puts a new array in place of the old one, so a reference to db.continuity held from before
    // no longer follows the log.
    db.continuity = db.continuity.filter(entry => entry.id !== button.dataset.id)
    commit()
  }
}
