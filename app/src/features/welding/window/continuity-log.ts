// Days on which welders used a process on other jobs: each keeps that qualification current.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { deleteRecords, editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { datalist } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { processesInField } from '../../../trade/processes.ts'
import { stampKey, stampsForNames } from '../../../trade/typed-values.ts'
import type { ContinuityEntry } from '../common/records.ts'

/**
 * The markup only names its actions: installContinuityLog registers add-cont, edit-cont and
 * del-cont under the same names, so a name changed in one place must change in the other.
 */
export function continuityLog(): Html {
  // Both sides of the later lookup go through stampKey, so a stamp that is merely written
  // differently from the register does not get the red tag.
  const known = new Set(db.welders.map(welder => stampKey(welder.stamp)))
  const columns: Column<ContinuityEntry>[] = [
    { label: 'Date', cell: entry => entry.date },
    {
      label: 'Stamp',
      cell: ({ stamp }) =>
        html`<b>${stamp}</b> ${!known.has(stampKey(stamp)) && html`<span class="tag bad">not in register</span>`}`,
      style: 'wide',
    },
    { label: 'Process', cell: entry => entry.process },
    { label: 'Job / reference', cell: entry => entry.ref, style: 'wide' },
    { label: 'Source', cell: entry => html`<span class="muted">${entry.source}</span>`, style: 'wide' },
    {
      label: 'Removal',
      unseen: true,
      cell: ({ id }) => removeButton('del-cont', html`data-id="${id}"`),
      style: 'number',
    },
  ]
  // toSorted works on a copy, so drawing the table leaves the stored order of db.continuity alone.
  // The days are compared with b before a, which puts the newest first; entries of one day then
  // follow their stamps.
  const rows = db.continuity.toSorted((a, b) => plainOrder(b.date, a.date) || plainOrder(a.stamp, b.stamp))
  return html`<div class="section-head">
      <div><h2>Continuity log</h2>
        <p>Dates a welder used a process outside this app's weld logs (other jobs, shop work). Each entry keeps that qualification current.</p></div>
      <div class="buttons">${rows.length > 0 && html`<button class="button" data-act="export-cont">Export</button>`}
        <button class="button" data-act="add-cont">Add entry</button></div>
    </div>
    ${register({
      id: 'continuity',
      label: 'Continuity log',
      columns,
      rows,
      open: 'edit-cont',
      empty: { text: 'No entries. Upload a continuity log (Excel or CSV) or add entries by hand.' },
    })}`
}

/**
 * Job and source are not part of the key: a second job on the same day with the same stamp and
 * process counts as a duplicate.
 */
const keyOf = ({ stamp, process, date }: Pick<ContinuityEntry, 'stamp' | 'process' | 'date'>): string =>
  `${stampKey(stamp)}|${process}|${date}`

/** Adds what is not there yet. The caller commits. */
export function addContEntries(
  list: Omit<ContinuityEntry, 'id'>[],
  log = db.continuity,
): { added: number; dup: number } {
  // The set grows with each entry that is pushed, so repeats within the list are caught as well.
  // For an empty log and a list of three in which two agree, the result is 2 added and 1 dup.
  const known = new Set(log.map(keyOf))
  let added = 0
  for (const entry of list) {
    if (known.has(keyOf(entry))) continue
    known.add(keyOf(entry))
    // The new id comes after the spread because editContinuity passes copies of a saved entry that
    // still carry its id; without it two records would share one.
    log.push({ ...entry, id: uid(), stamp: stampKey(entry.stamp) })
    added++
  }
  return { added, dup: list.length - added }
}

/**
 * The list name of the stamp field must equal the id of the datalist that editContinuity draws in
 * extra, or the field offers no welders.
 */
const FIELDS: FieldDef<ContinuityEntry>[] = [
  { k: 'stamp', label: 'Welder stamp', list: 'continuityStamps' },
  { k: 'process', label: 'Process', hint: 'e.g. GTAW' },
  { k: 'date', label: 'Date used', type: 'date' },
  { k: 'ref', label: 'Job / reference' },
]

/** Edits an entry, or a new one without an id. "GTAW/SMAW" gives an entry for each process. */
async function editContinuity(id?: string): Promise<void> {
  // Filled by check and read after the dialog: the processes beyond the first, which need entries
  // of their own. Each run of check that passes replaces it.
  let more: string[] = []
  const entry = await editRecord({
    list: 'continuity',
    id,
    title: id ? 'Continuity entry' : 'Add continuity entry',
    fields: FIELDS,
    preset: { date: today(), source: 'Entered by hand' },
    saveLabel: id ? 'Save' : 'Add',
    deleted: 'Entry deleted',
    extra: () =>
      datalist(
        'continuityStamps',
        db.welders.map(welder => [welder.stamp, welder.name]),
      ),
    // What is typed wins over what is stored, and the defaults cover a new entry, which has
    // nothing stored.
    check(values, stored) {
      const { stamp: typed = '', process = '', date = '' } = { ...stored, ...values }
      const stamp = stampsForNames(db.welders)(typed)
      const processes = processesInField(process)
      // Yields the name of the first field that fails, in the order stamp, process, date, so that
      // the message appears at that field.
      const missing = (!stamp && 'stamp') || (processes.length === 0 && 'process') || (!validDate(date) && 'date')
      if (missing) return { [missing]: 'Stamp, process and date are required' }
      // The entry being edited is left out, or saving it unchanged would clash with itself.
      const known = new Set(db.continuity.filter(other => other !== stored).map(keyOf))
      // Processes already logged for this stamp and day drop out. With "GTAW/SMAW" typed and GTAW
      // logged, first is SMAW and others is empty; with both logged, first is undefined and the
      // save is refused.
      const [first, ...others] = processes.filter(name => !known.has(keyOf({ stamp, process: name, date })))
      if (!first) return { stamp: 'That entry already exists' }
      more = others
      // Changes the form's values in place, so the edited record takes one process and not the
      // whole typed text.
      Object.assign(values, { stamp: stampKey(stamp), process: first })
      return undefined
    },
  })
  if (!entry) return
  // The further processes take date, job and source from the saved entry. addContEntries does not
  // commit, so it is done here, and only when something was added.
  if (addContEntries(more.map(process => ({ ...entry, process }))).added > 0) commit()
  toast(id ? 'Entry saved' : 'Entry added')
}

export function installContinuityLog(): void {
  // Wrapped so that no argument gets through: an action is handed the element, which would
  // otherwise arrive as the id.
  EXT.actions['add-cont'] = () => editContinuity()
  EXT.actions['edit-cont'] = row => editContinuity(row.dataset.id)
  EXT.actions['del-cont'] = button => {
    deleteRecords('continuity', [button.dataset.id ?? ''], 'Entry deleted')
  }
}
