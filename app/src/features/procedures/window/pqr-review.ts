// PQRs that were read from documents, for the user to check before they are saved.

import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { commit, drawFromTop, showScreen } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { STEELS, steelOf } from '../../../trade/steels.ts'
import type { SortedDocument } from '../../intake/common/channels.ts'
import { eachForm } from '../../intake/window/each-form.ts'
import { takeDocuments } from '../../intake/window/kinds.ts'
import { closeReview, type Problem, review } from '../../intake/window/review.ts'
import {
  type FieldShape,
  type RowColumn,
  reviewCard,
  reviewField,
  reviewRows,
} from '../../intake/window/review-card.ts'
import { type Change, changeBy, updatesOrAdds } from '../../intake/window/what-stands.ts'
import { leastTensile, wbUts } from '../common/coupon-tests.ts'
import {
  isFilled,
  type PqrItem,
  type PqrProcess,
  pqrFromReview,
  reviewItem,
  sameNumber,
  sameRow,
  updateFromReview,
  withGroup,
} from '../common/pqr-upload.ts'
import type { PqrRecord, TensionTest } from '../common/records.ts'
import { metalBlock } from '../common/templates.ts'
import { startOf } from './new-paper.ts'
import { nameRows, showList } from './papers.ts'
import { COUPON_CHOICES, passTag } from './pqr-form.ts'
import { CODE_CHOICES, POSITION_CHOICES, PROCESS_TYPES, PROGRESSION_CHOICES, VERDICT_CHOICES } from './shared-fields.ts'

/**
 * Takes sorted documents to PQR records by way of a review. Each form is read into an item, shown
 * as a card beside the record it would change, and written to the database when the user saves.
 * One function, store, serves both ends: the cards use it through changeBy to find what would
 * change, and save uses it on the real list, so preview and result follow the same rules. Records
 * are matched by PQR number, which is why an item without one blocks the save.
 */
async function reviewPqrs(documents: readonly SortedDocument[]): Promise<void> {
  const items = await eachForm(documents, 'pqr', reviewItem)
  // A function and not a number, so the save button counts the ticks afresh each time its label is
  // asked for.
  const ticked = () => items.filter(({ include }) => include).length
  await review<PqrItem>({
    title: () => `Review PQRs (${items.length})`,
    intro:
      'These values were read from the files. Check each against its PQR before saving — fields marked “not found” need filling in. P-No, group and strengths come from the material library when the specification is known. A copy of each file is kept with the PQR.',
    items,
    // The change is worked out anew for each card drawn, so correcting a number can turn a new PQR
    // into an update, or the reverse.
    card: (item, at) => card(item, at, changeBy(items, at, 'number', db.pqrs, store)),
    saveLabel: () => `Save ${plural(ticked(), 'PQR')}`,
    save,
    edited({ data }, key) {
      // Just the two specification fields have anything to fill in; other keys leave block
      // undefined and nothing follows.
      const block = key === 'base1.spec' ? 'base1' : key === 'base2.spec' ? 'base2' : undefined
      const metal = block && steelOf(data[block].spec)
      // Values from the library replace those read from the file. The specification is put back
      // last, so the user's own wording of it stays. A steel the library does not know leaves the
      // block as it was.
      if (metal) Object.assign(data[block], withGroup(metalBlock(metal)), { spec: data[block].spec })
    },
    extra: () =>
      datalist(
        'reviewMaterials',
        STEELS.map(({ spec, form }) => [spec, form]),
      ),
  })
}

/**
 * The order here is the order on the card. Each path leads into the item's data, and the list name
 * of the base metals must match the datalist that the review adds.
 */
const FIELDS: [path: string, label: string, shape?: FieldShape][] = [
  ['number', 'PQR number'],
  ['date', 'Date welded', { type: 'date' }],
  ['wpsPrelim', 'Preliminary WPS'],
  ['code', 'Code', { choices: CODE_CHOICES }],
  ['base1.spec', 'Base metal 1', { list: 'reviewMaterials' }],
  ['base2.spec', 'Base metal 2', { list: 'reviewMaterials' }],
  ['base1.p', 'P-No / Group 1'],
  ['base2.p', 'P-No / Group 2'],
  ['coupon.form', 'Coupon', { choices: COUPON_CHOICES }],
  ['coupon.od', 'Coupon OD (in)'],
  ['coupon.thk', 'Coupon thickness T (in)'],
  ['position', 'Test position', { choices: POSITION_CHOICES }],
  ['progression', 'Progression', { choices: PROGRESSION_CHOICES }],
  ['preheat', 'Preheat (°F)'],
  ['interpass', 'Max. interpass (°F)'],
  ['pwht', 'PWHT'],
  ['backingGas', 'Backing gas'],
  ['lab', 'Laboratory'],
  ['labReport', 'Lab report no.'],
  ['result', 'Result', { choices: VERDICT_CHOICES }],
]

function card(item: PqrItem, at: number, change: Change<PqrRecord> | undefined): Html {
  const { data, rows } = item
  const isPlate = data.coupon.form === 'plate'
  // Both sides go through withGroup, as the values on the card do, so that a difference in how the
  // group is written does not pass for a change.
  const own = change && { before: asRead(change.before), after: asRead(change.after) }
  // Changes are listed for filled rows alone, while the card shows blank ones too. With GTAW, a
  // blank row and SMAW, indexOf gives 0, -1 and 1: the blank row finds no change, and SMAW gets
  // the second one.
  const filled = rows.filter(isFilled)
  const processes = change ? processChanges(change) : []
  return reviewCard(
    item,
    at,
    data.number,
    updatesOrAdds(change, `updates ${change?.before.number}`, 'new PQR'),
    html`<div class="fields">${FIELDS.filter(([path]) => !(isPlate && path === 'coupon.od')).map(
      ([path, label, shape]) => reviewField(item, at, path, label, { ...shape, change: own }),
    )}</div>
    <h3>Processes</h3>
    ${reviewRows(at, 'Processes', rows, PROCESS_COLUMNS, row => processes[filled.indexOf(row)])}
    <h3>Tests</h3>
    ${tests(data)}
    ${change && replaced(change)}`,
  )
}

/** As the form names its values. */
const asRead = (pqr: PqrRecord): PqrRecord => ({ ...pqr, base1: withGroup(pqr.base1), base2: withGroup(pqr.base2) })

/**
 * A row with no counterpart on record is compared with an empty one, so all its values count as
 * new.
 */
const processChanges = ({ before, after }: Change<PqrRecord>): Change[] =>
  after.processes.map((row, at) => ({ before: sameRow(before.processes, after.processes, at) ?? {}, after: row }))

/** Rows that the document gives replace all those on record. */
function replaced(change: Change<PqrRecord>): Html | false {
  const { before, after } = change
  const updated = new Set(processChanges(change).map(process => process.before))
  const processes = before.processes.filter(row => !updated.has(row)).map(({ process }) => process)
  // Tests are compared as text, position included. If tension 1 goes from 72 to 75 ksi, the old
  // wording is missing from the new list and "tension 1 with 72 ksi" is reported as gone.
  const tests = testsInWords(before).filter(test => !testsInWords(after).includes(test))
  const gone = [...processes, ...tests]
  return gone.length > 0 && html`<p class="problem">No longer on this PQR: ${gone.join(', ')}.</p>`
}

const PROCESS_COLUMNS: RowColumn<PqrProcess>[] = [
  { key: 'process', label: 'Process' },
  { key: 'filler', label: 'Filler (AWS)' },
  { key: 'fNo', label: 'F-No' },
  { key: 'deposit', label: 'Deposit (in)' },
  { key: 'type', label: 'Type', choices: PROCESS_TYPES },
]

/**
 * Each strength is judged as utsOf gives it, so the figure shown and its tag rest on the same
 * value.
 */
function tests(pqr: PqrItem['data']): Html {
  const least = leastTensile(pqr)
  const tension = pqr.tension.map((test, at) => {
    const uts = utsOf(test)
    return html`<li>Tension ${at + 1}: ${uts ? `${uts} ksi` : '—'} ${test.breakIn}
      ${passTag(uts, least, test.breakIn, pqr.code)}</li>`
  })
  const bends = pqr.bends.map(({ type, result }) => html`<li>${type} bend: ${result || '—'}</li>`)
  return html`<ul class="tests">${tension.length > 0 ? tension : html`<li class="muted">Tension: None read — add them in the procedure builder.</li>`}
    ${bends.length > 0 ? bends : html`<li class="muted">Bends: None read.</li>`}</ul>`
}

/**
 * A strength stated in the document wins over a calculated one. Blank text becomes 0 and "72.5
 * ksi" becomes NaN; both are falsy and fall through to wbUts.
 */
const utsOf = (test: TensionTest): number | undefined => Number(test.uts) || wbUts(test)

/** Those with a result. */
const testsInWords = ({ tension = [], bends = [] }: PqrRecord): string[] => [
  ...tension.flatMap((test, at) => (utsOf(test) ? `tension ${at + 1} with ${utsOf(test)} ksi` : [])),
  ...bends.flatMap(({ type, result }, at) => (result ? `bend ${at + 1} (${type}) ${result}` : [])),
]

/** `pqrs` are those of its number, or all. */
function store(item: PqrItem, pqrs: PqrRecord[]): { pqr: PqrRecord; isNew: boolean } {
  // Looked up on each call, after earlier items were pushed. Two items of one new number therefore
  // end in one record: the first adds it, the second updates it.
  const known = sameNumber(pqrs, item.data.number)
  // Changes the record in place, so its identity, and whatever refers to it, is kept.
  if (known) updateFromReview(known, item)
  const pqr = known ?? pqrFromReview(item, startOf('pqr'))
  nameRows(pqr)
  if (!known) pqrs.push(pqr)
  return { pqr, isNew: !known }
}

function save(items: PqrItem[]): Problem<PqrItem> | undefined {
  // Checked before anything is written, so a refused save leaves the database untouched. A number
  // of spaces alone counts as missing.
  const [nameless, ...others] = items.filter(({ data }) => !data.number.trim())
  if (nameless) {
    // The first nameless item was split off to point the user to, hence the 1: three without a
    // number are that one and 2 others.
    const text = `${plural(1 + others.length, 'PQR still needs', 'PQRs still need')} a PQR number`
    return { item: nameless, key: 'number', text }
  }
  // Has to come before the records are changed, since store alters them in place.
  takeUndo('PQRs saved')
  const saved = items.map(item => store(item, db.pqrs))
  // Counts items, not records: two items of one new number are told as 1 added and 1 updated.
  const added = saved.filter(({ isNew }) => isNew).length
  closeReview()
  showList('pqr')
  showScreen('procedures')
  commit(saved.map(({ pqr }) => pqr))
  drawFromTop()
  showUndo(
    `PQRs: ${added} added, ${saved.length - added} updated — open one to see the ranges it qualifies, or write a WPS from it`,
  )
  // No problem to report, which is how the review learns that the save went through.
  return undefined
}

/**
 * A document is claimed by its text when no kind is set on it yet, and then by its first 600
 * characters, so a PQR mentioned further down does not count. A document without text matches
 * nothing.
 */
export function installPqrReview(): void {
  takeDocuments('pqr', {
    name: 'PQR',
    title: 'Upload PQR forms (PDF, scan or Word)',
    extensions: ['pdf', 'docx'],
    take: reviewPqrs,
    // It tells of heats, films and welders as well: only its title is sure.
    isOne: ({ kind, text }) =>
      !kind &&
      /QW-?483|procedure\s+qualification\s+(?:record|test)|\bWPQR\b|coupon\s+test\s+report/i.test(
        (text ?? '').slice(0, 600),
      ),
  })
}
