// The current revision of every drawing, and the welds that were made to an older one.

import { today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { revKey, revOlder } from '../../../base/kernel/common/revisions.ts'
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { bringBack } from '../../../base/kernel/window/changes.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { idsByName, uid } from '../../../base/kernel/window/ids.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Column } from '../../../base/page/register.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { registerScreen } from '../../../base/reports/window/register-screen.ts'
import { recordedRevision, takeSheets } from '../../intake/window/iso-review.ts'
import { SIG_TYPES } from '../../quality/window/signatures.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { drawingFinder, drawingFlags, drawingsOfLog, normDwg, raiseRevisions, revisionsOf } from '../common/drawings.ts'
import { AS_BUILT, DRAW_STATUS, DRAW_TYPES, type DrawingRecord } from '../common/records.ts'
import { installRevisions } from './drawing-revisions.ts'
import { weldsOn } from './drawing-welds.ts'

/**
 * The button's count and addFromLog both read this list, so the number offered is the number
 * added. Passing in the project's present drawings lets drawingsOfLog compare the log with the
 * register.
 */
const fromLog = () =>
  memoData('drawings of the weld log', () => drawingsOfLog(pWelds().flatMap(revisionsOf), mine('drawings')))

/**
 * These serve both the editor and the list's labels. The record's history, doc, misread and
 * builtTo are not among them, so no user types them: the preset, the check below or other code
 * sets them.
 */
const DWG_DEFS: FieldDef<DrawingRecord>[] = [
  { k: 'number', label: 'Drawing no.' },
  { k: 'type', label: 'Type', type: 'select', options: DRAW_TYPES },
  { k: 'rev', label: 'Current revision' },
  { k: 'revDate', label: 'Revision date', type: 'date' },
  { k: 'status', label: 'Status', type: 'select', options: DRAW_STATUS },
  { k: 'title', label: 'Title / line', full: true },
  { k: 'notes', label: 'Notes', type: 'textarea', full: true },
]

/**
 * Without an id this adds a drawing, with one it edits. The preset's empty history matters,
 * because the columns and the sheet row map over history without a guard.
 */
const editDrawing = (id?: string) =>
  editRecord({
    list: 'drawings',
    id,
    title: id ? `Drawing ${mine('drawings').find(one => one.id === id)?.number}` : 'Add drawing',
    fields: DWG_DEFS,
    preset: { type: 'Isometric', status: 'IFC', rev: '0', history: [], doc: '' },
    extra: drawing =>
      html`<p class="muted">${
        drawing && 'To issue a new revision use “New revision” — it keeps the history. '
      }Hold stops welds on this drawing from counting as ready in test packs.</p>`,
    deleted: 'Drawing deleted',
    // Refuses by returning a message under the field's key, and accepts with undefined. It also
    // writes misread and builtTo into values, which the form does not show. Example: correcting
    // rev 3 to 2 appends 3 to misread and keeps what was there.
    async check(values, before) {
      // A value can be absent from the edit, so the stored number stands in for it; otherwise an
      // edit that leaves the number alone would be refused as blank.
      const number = values.number ?? before?.number
      if (!number) return { number: 'Drawing number is required' }
      // The drawing's own id is left out, or every edit would collide with itself. While adding,
      // id is undefined and all drawings of the project are compared. Numbers are compared as
      // normDwg gives them, so two spellings that it makes equal count as one drawing.
      const isTaken = mine('drawings').some(one => one.id !== id && normDwg(one.number) === normDwg(number))
      if (isTaken) return { number: 'That drawing is already in the register' }
      // Welds read from an isometric still carry the revision that was misread: they must not bring it back.
      if (before?.rev && values.rev !== undefined && revKey(before.rev) && revOlder(values.rev, before.rev))
        values.misread = [...(before.misread ?? []), before.rev]
      // Awaited because the answer belongs to the same values that are about to be saved. An edit
      // that carries no status leaves builtTo as it was.
      if (before && values.status !== undefined) values.builtTo = await builtTo(before, values.status)
      return undefined
    },
  })

/** A weld log names as-builts by their number alone, and its welds are then flagged as if they had to follow them. */
async function builtTo(drawing: DrawingRecord, status: string): Promise<string | undefined> {
  const { length } = weldsOn(drawing).old
  // Any other status clears an earlier answer without asking, and so does an as-built that no weld
  // is behind.
  if (status !== AS_BUILT || length === 0) return undefined
  const question = `Was rev ${drawing.rev} drawn after the welds were made? ${plural(length, 'weld')} then need no check against it.`
  const isDrawnAfter = await askConfirm(question, { ok: 'Yes, it shows them as made', cancel: 'No, check them' })
  // Yes gives a string and No gives undefined, so whoever reads builtTo must compare it with
  // undefined to tell the two answers apart.
  return isDrawnAfter ? '' : undefined
}

const COLUMNS: readonly Column<DrawingRecord>[] = [
  { label: 'Drawing', style: 'whole', cell: ({ number }) => html`<b>${number}</b>` },
  { label: 'Type', cell: ({ type }) => type },
  { label: 'Rev', cell: ({ rev }) => html`<b>${rev || '—'}</b>` },
  { label: 'Rev date', cell: ({ revDate }) => revDate },
  { label: 'Status', cell: statusTag },
  { label: 'Title', cell: ({ title }) => title, style: 'wide' },
  { label: 'Welds', cell: drawing => weldsOn(drawing).count, style: 'number' },
  { label: 'Welds on old rev', cell: oldWelds, style: 'whole' },
  {
    label: 'Earlier revisions',
    // An entry with rev 1 and date 2026-01-05 reads "1 (2026-01-05)"; without a date it is just
    // "1".
    cell: ({ history }) => history.map(({ rev, date }) => (date ? `${rev} (${date})` : rev)).join(', '),
    tip: ({ history }) => history.map(({ rev, superseded, note }) => `${rev} until ${superseded}: ${note}`).join('\n'),
  },
  {
    label: 'File and revision',
    unseen: true,
    stays: true,
    cell: ({ id, doc }) =>
      html`${doc && html`<button class="button small" data-act="open-doc" data-doc="${doc}">Open</button>`}
        <button class="button small" data-act="dwg-rev" data-id="${id}">New revision</button>`,
  },
]

/**
 * Hold is marked bad, IFC and as-built good, and any other status gets a plain tag.
 */
function statusTag({ status }: DrawingRecord): Html {
  const look = status === 'Hold' ? 'bad' : status === 'IFC' || status === AS_BUILT ? 'good' : ''
  return html`<span class="tag ${look}">${status}</span>`
}

/**
 * Gives an empty cell when no weld is behind, so the button to record a check appears only where
 * there is something to check.
 */
function oldWelds(drawing: DrawingRecord): Html | '' {
  const { length } = weldsOn(drawing).old
  const { id, rev } = drawing
  return length === 0
    ? ''
    : html`<span class="tag bad">${length}</span>
      <button class="button small" data-act="dwg-ack" data-id="${id}" title="The welds were checked against rev ${rev}: record them on it">Checked against rev ${rev}</button>`
}

/**
 * Unlike the screen, the sheet writes 0 when no weld is on an old revision, and it names earlier
 * revisions without their dates.
 */
const drawingRow = (drawing: DrawingRecord): SheetRow => ({
  Drawing: drawing.number,
  Type: drawing.type,
  Rev: drawing.rev,
  'Rev Date': drawing.revDate,
  Status: drawing.status,
  Title: drawing.title,
  Welds: weldsOn(drawing).count,
  'Welds On Old Rev': weldsOn(drawing).old.length,
  History: drawing.history.map(({ rev }) => rev).join(', '),
})

/** The caller commits. */
function add(drawings: readonly Omit<DrawingRecord, 'id' | 'projectId'>[], idOf = (_number: string) => uid()) {
  const added = drawings.map(drawing => ({ ...drawing, id: idOf(drawing.number), projectId: db.currentProjectId }))
  // The very objects pushed here are returned, so the caller can commit exactly what was added.
  // Until it does, they exist only in memory.
  db.drawings.push(...added)
  return added
}

/**
 * The order counts: the list is read before the register changes, takeUndo comes before add, and
 * the undo offer follows the commit with the same wording. Ids come from project and number here
 * instead of uid.
 */
function addFromLog(): void {
  const drawings = fromLog()
  const said = `${plural(drawings.length, 'drawing')} added — set any revisions that are blank`
  takeUndo(said)
  const idOf = idsByName(db.drawings)
  const added = add(drawings, number => idOf(db.currentProjectId, number))
  bringBack(() => commit(added))
  showUndo(said)
}

/**
 * Meant to run once: a second call would push the flag function again and wrap both extended hooks
 * twice.
 */
export function installDrawings(): void {
  EXT.lists.drawings = { labels: () => DWG_DEFS, ofProject: 'drawing', always: { history: [] } }
  SIG_TYPES.drawing = { lists: ['drawings'], label: ({ number, rev }) => `Drawing ${number} rev ${rev}` }
  registerScreen({
    screen: 'drawings',
    list: 'drawings',
    label: 'Drawing register',
    icon: 'drawings',
    section: 'Field QC',
    place: 90,
    heading: 'Drawing register',
    text: 'Current revision of every isometric and P&ID. Welds recorded against an older revision are flagged, so nothing is built or inspected to a superseded drawing. Uploading isometrics adds and revises drawings here automatically.',
    add: 'Add drawing',
    buttons: () => {
      const { length } = fromLog()
      return html`${length > 0 && html`<button class="button" data-act="dwg-fromlog">Add ${plural(length, 'drawing')} from the weld log</button>`}`
    },
    edit: editDrawing,
    columns: COLUMNS,
    rows: () => memoData('drawings in order', () => mine('drawings').sort((a, b) => NUMCMP(a.number, b.number))),
    filters: [
      { label: 'All', test: () => true },
      { label: 'Welds on an old revision', test: drawing => weldsOn(drawing).old.length > 0 },
      { label: 'On hold', test: ({ status }) => status === 'Hold' },
    ],
    empty: { text: 'No drawings yet. Add them, upload isometrics, or add the drawings already in the weld log.' },
    sheet: { what: 'Drawing register', name: 'Drawings', row: drawingRow },
  })
  EXT.actions['dwg-fromlog'] = addFromLog
  // The register answers first. With || a drawing whose revision is blank falls through to the
  // next source, just like one that is not registered.
  recordedRevision.extend(next => number => drawingFinder(mine('drawings'))(number)?.rev || next(number))
  // The other takers run first and their result is kept whatever the rights. Records changed or
  // added here are returned with theirs and not saved here, as add leaves the commit to its
  // caller.
  takeSheets.extend(next => sheets => {
    const others = next(sheets)
    if (!mayWrite('drawings')) return others
    // A later revision may bring no new weld: the register follows the sheet itself.
    const raised = raiseRevisions(sheets, mine('drawings'), today())
    // Drawings already registered have been raised by now; what is added last are those that
    // drawingsOfLog finds by comparing the sheets with the register.
    return [...others, ...raised, ...add(drawingsOfLog(sheets, mine('drawings')))]
  })
  // Working out the flags can also change the register: revisions named by the welds are raised
  // first. Persisting only when something was raised keeps a plain recount from writing, and the
  // flags are then drawn from the register as raised.
  EXT.flags.push(() => {
    // Roles that may not write the register would have their own change refused with it.
    const raised = mayWrite('drawings') ? raiseRevisions(pWelds().flatMap(revisionsOf), mine('drawings'), today()) : []
    if (raised.length > 0) persist(raised)
    return drawingFlags(pWelds(), mine('drawings'))
  })
  installRevisions()
}
