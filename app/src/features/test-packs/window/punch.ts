// The punch list: what was found missing or wrong, and how long it may stay so.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { NUMCMP, plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { afterRecordSave, editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, view } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import type { Choice } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { needSig, SIG_TYPES, sigBadges, sigsFor } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { isOpenPunch, PUNCH_CATEGORIES, type PunchRecord } from '../common/records.ts'
import { openedPack, packById, packsInOrder } from './packs.ts'

/**
 * Lets the open project's punch items be edited, listed and exported. A row of the register names
 * the action "punch-edit" and a chip the action "punch-filter", so installPunch has to run before
 * either can work. The first leads to editPunch, the second sets the shared filter and draws the
 * screen again, where punchTable reads it. A save passes through a hook that may ask for a
 * signature when the item has just been closed.
 */
const DISCIPLINES = [
  'Piping',
  'Welding',
  'Mechanical',
  'Civil',
  'Electrical',
  'Instrumentation',
  'Coatings',
  'Insulation',
  'Other',
]

/** For a field that names a pack. Two members of a team can both have made TP-004: the system tells them apart. */
export function packChoices(chosen?: string): Choice[] {
  // Only packs of the open project are offered, so a chosen pack from elsewhere needs the extra
  // entry below.
  const packs = packsInOrder()
  const choices: Choice[] = packs.map(({ id, number, system }) => [id, [number, system].filter(Boolean).join(' · ')])
  // An id that is not among the project's packs still gets an entry, or the select would have none
  // to match the stored value. packById looks through every project, so such a pack keeps its
  // number, and only an id found nowhere reads "(deleted pack)". An empty id adds nothing, since
  // the blank choice stands for it.
  const isOther = chosen && !packs.some(({ id }) => id === chosen)
  return [['', ''], ...choices, ...(isOther ? [[chosen, packById(chosen)?.number ?? '(deleted pack)'] as const] : [])]
}

/**
 * Built anew for each editor, because the choices depend on the packs of that moment and on the
 * pack the item already names.
 */
const punchFields = (packId?: string): FieldDef<PunchRecord>[] => [
  { k: 'number', label: 'Punch no.' },
  { k: 'category', label: 'Category', type: 'select', options: PUNCH_CATEGORIES },
  { k: 'packId', label: 'Test pack', type: 'select', options: packChoices(packId) },
  { k: 'description', label: 'Description', type: 'textarea', full: true },
  { k: 'location', label: 'Drawing / location' },
  { k: 'discipline', label: 'Discipline', type: 'select', options: DISCIPLINES },
  { k: 'raisedBy', label: 'Raised by', list: 'staffNames' },
  { k: 'raised', label: 'Raised', type: 'date' },
  { k: 'due', label: 'Due', type: 'date' },
  { k: 'actionBy', label: 'Action by (company / person)' },
  { k: 'status', label: 'Status', type: 'select', options: ['Open', 'Closed'] },
  { k: 'closedBy', label: 'Closed by', list: 'staffNames' },
  { k: 'closed', label: 'Closed', type: 'date' },
]

/** Edits an item, or a new one of a pack: without one, of the pack that is open. */
function editPunch(id?: string, packId = openedPack()?.id ?? ''): Promise<PunchRecord | undefined> {
  // Without an id nothing is found, and the title and the pack choices become those of a new item.
  const item = db.punch.find(one => one.id === id)
  return editRecord({
    list: 'punch',
    id,
    title: item ? `Punch ${item.number}` : 'Add punch item',
    fields: punchFields(item ? item.packId : packId),
    preset: {
      number: nextRef(
        'PL',
        mine('punch').map(({ number }) => ({ ref: number })),
      ),
      ...{ category: 'B', packId, raised: today(), status: 'Open', discipline: 'Piping' },
    },
    // Signatures hang on a saved record's id, so a new item shows no badges.
    extra: saved => html`${saved && sigBadges('punch', saved.id)}${staffNames()}
      <p class="muted">A = must be cleared before the pressure test. B = before handover. C = can follow after handover.</p>`,
    deleted: 'Record deleted',
    // Gives back a message under the key of the field at fault, or undefined to let the save go
    // on.
    check(values, before) {
      const now = { ...before, ...values }
      if (!now.description) return { description: 'Describe the punch item' }
      // Closed again, it must not keep the day of its first closure.
      const isClosedNow = now.status === 'Closed' && before?.status !== 'Closed'
      // Reads values and not now, because now falls back to the day in before. A valid day that
      // was typed stays, anything else becomes today. An item that was closed already does not
      // come here, so editing its text leaves its day alone.
      if (isClosedNow && !validDate(values.closed)) values.closed = today()
      return undefined
    },
  })
}

/**
 * punchTable drops the pack column by its label "Pack", so the two must change together.
 */
const COLUMNS: readonly Column<PunchRecord>[] = [
  { label: 'No.', cell: ({ number }) => html`<b>${number}</b>` },
  { label: 'Cat.', cell: ({ category }) => html`<span class="tag ${category === 'A' && 'bad'}">${category}</span>` },
  { label: 'Pack', cell: ({ packId }) => packById(packId)?.number },
  {
    label: 'Description',
    style: 'wide',
    cell: ({ description, photos = 0 }) => html`${description}${photos > 0 && ` (${plural(photos, 'photo')})`}`,
  },
  { label: 'Location', cell: ({ location }) => location },
  { label: 'Raised', cell: ({ raised, raisedBy }) => html`${raised} <small class="muted">${raisedBy}</small>` },
  { label: 'Due', cell: ({ due }) => due },
  {
    label: 'Status',
    // The same test as the filter in punchTable, so that tag and filter agree.
    cell: item =>
      isOpenPunch(item)
        ? html`<span class="tag">open</span>`
        : html`<span class="tag good">closed</span> <small class="muted">${item.closed}</small>`,
  },
]

/**
 * Kept for as long as the window lives and shared by the table of a pack and that of the project:
 * a choice made in one holds in the other.
 */
let shows: 'open' | 'all' = 'open'

/** The items of a pack, or those that belong to no pack of the project; with the filter "All" every one of them. */
export function punchTable(packId?: string): Html {
  const all = mine('punch')
  const packs = new Set(mine('testPacks').map(({ id }) => id))
  const items = packId ? all.filter(item => item.packId === packId) : all
  const allOpen = items.filter(isOpenPunch)
  // For a pack all its open items stay. For the project only those stay whose pack is not one of
  // its own, so an item of a deleted pack still turns up here. With 10 open items, 7 of them on
  // the project's packs, this leaves 3 and the note below speaks of 7 more.
  const open = allOpen.filter(item => packId || !packs.has(item.packId ?? ''))
  const ofPacks = allOpen.length - open.length
  // By category first, and by number where the categories are equal. An item without a category
  // comes before A.
  const rows = (shows === 'all' ? items : open).toSorted(
    (a, b) => plainOrder(a.category ?? '', b.category ?? '') || NUMCMP(a.number, b.number),
  )
  return html`<div class="toolbar">${chips('punch-filter', shows, [
    ['open', 'Open', open.length],
    ['all', 'All', items.length],
  ])}${
    shows === 'open' &&
    ofPacks > 0 &&
    html`<span class="muted">${ofPacks === 1 ? 'One more stands with its test pack.' : `${ofPacks.toLocaleString('en')} more stand with their test packs.`}</span>`
  }</div>
  ${register({
    id: 'punchList',
    label: 'Punch list',
    columns: packId ? COLUMNS.filter(({ label }) => label !== 'Pack') : COLUMNS,
    rows,
    open: 'punch-edit',
    empty: { text: 'No punch items.' },
  })}`
}

/**
 * Takes all items of the project, whatever the filter shows. The keys are the headings of the
 * sheet.
 */
export const punchRows = (): SheetRow[] =>
  mine('punch').map(item => ({
    'Punch No': item.number,
    Category: item.category,
    'Test Pack': packById(item.packId)?.number ?? '',
    Description: item.description,
    Location: item.location,
    Discipline: item.discipline,
    'Raised By': item.raisedBy,
    Raised: item.raised,
    Due: item.due,
    'Action By': item.actionBy,
    Status: item.status,
    'Closed By': item.closedBy,
    Closed: item.closed,
  }))

/**
 * Puts the punch list into the shared tables of lists, signature types and actions, and adds its
 * step to what follows a save.
 */
export function installPunch(): void {
  EXT.lists.punch = { ofProject: 'punch item', always: { number: '' } }
  SIG_TYPES.punch = { lists: ['punch'], label: ({ number }) => `Punch ${number}` }
  // A button without an id opens a new item, which then falls to the pack that is open.
  EXT.actions['punch-edit'] = ({ dataset }) => editPunch(dataset.id)
  EXT.actions['punch-filter'] = ({ dataset }) => {
    shows = dataset.v === 'all' ? 'all' : 'open'
    render()
  }
  // The steps already there run first, and signing comes after them.
  afterRecordSave.extend(next => (list, record, before) => {
    next(list, record, before)
    // Only the change to closed counts, and a new item saved as closed has no record before it, so
    // it counts too.
    const wasClosed = list === 'punch' && record.status === 'Closed' && before?.status !== 'Closed'
    if (wasClosed && view === 'testpacks' && needSig('punchClose') && sigsFor('punch', record.id).length === 0)
      void signFlow({ type: 'punch', id: record.id, meaning: 'Punch item closed and verified' })
  })
}
