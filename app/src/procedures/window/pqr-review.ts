// PQRs that were read from documents, for the user to check before they are saved.
import { takeDocuments } from '../../intake/window/kinds.ts'
import { paper, paperButton, paperOf, showPaper } from '../../intake/window/paper.ts'
import { plural } from '../../kernel/common/text.ts'
import { db } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit, drawFromTop, showScreen } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../page/dialogs.ts'
import { $ } from '../../page/dom.ts'
import { type Choice, datalist, inputType, options } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { settle } from '../../page/patch.ts'
import { showUndo, toast } from '../../page/toast.ts'
import { MATERIALS, material } from '../common/base-metals.ts'
import { leastTensile, tensionOk, wbUts } from '../common/coupon-tests.ts'
import { readAt, writeAt } from '../common/field-path.ts'
import {
  pqrFromReview,
  type ReadFile,
  type ReviewItem,
  reviewItem,
  sameNumber,
  updateFromReview,
} from '../common/pqr-upload.ts'
import { metalBlock } from '../common/templates.ts'
import { startOf } from './new-paper.ts'
import { nameRows, showList } from './papers.ts'
import { COUPON_CHOICES } from './pqr-form.ts'
import { CODE_CHOICES, POSITION_CHOICES, PROCESS_TYPES, PROGRESSION_CHOICES, VERDICT_CHOICES } from './shared-fields.ts'

/**
 * The state that the cards, edit and save share while the dialog is open. Controls name their item
 * by its index here, in data-i, so the order must not change until the dialog closes.
 */
let items: ReviewItem[] = []

/** Ends when the dialog is closed. */
export function pqrReview(files: ReadFile[]): Promise<void> {
  items = files.map(reviewItem)
  // The content is a function, so that redrawDialog can build it again from items after an edit.
  // The promise is kept, not awaited, because showPaper has to run while the dialog is still open.
  const closed = modal(() => ({
    title: `Review PQRs (${items.length})`,
    wide: true,
    body: html`<p class="muted">These values were read from the files. Check each against its PQR before saving — fields marked “not found” need filling in. P-No, group and strengths come from the material library when the specification is known. A copy of each file is kept with the PQR.</p>
      <form id="pqrReview" data-draft data-submit="pq-save">${items.map(card)}</form>${paper(files)}
      ${datalist(
        'reviewMaterials',
        MATERIALS.map(({ spec, form }) => [spec, form]),
      )}`,
    foot: html`${paperButton(files)}${cancelButton}<button class="button main-action" data-act="pq-save">Save ${plural(ticked().length, 'PQR')}</button>`,
  }))
  showPaper()
  return closed
}

/**
 * Worked out afresh on each call and used for both the number on the button and what is saved, so
 * the two agree.
 */
const ticked = () => items.filter(({ include }) => include)

/**
 * The path does three jobs: it reads and writes the value in the PQR, finds it in the item's set
 * of missing values, and tells edit what to do. Paths that end in ".p" show P-No and group in one
 * control, and those that end in ".spec" look the metal up.
 */
const FIELDS: [path: string, label: string, given?: { type?: 'date'; choices?: readonly Choice[]; list?: string }][] = [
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

function card(item: ReviewItem, at: number): Html {
  const { file, stored, include, error, empty, missing, pqr, text } = item
  // The same lookup that save makes, so the tag foretells whether a PQR is added or updated. It
  // follows the number as it is typed, since an edit draws the dialog again.
  const known = sameNumber(db.pqrs, pqr.number)
  // A plate has no outside diameter, so that control is left out below; a value already read for
  // it stays in the item.
  const isPlate = pqr.coupon.form === 'plate'
  return html`<section class="card review" ${paperOf(item)} ${!include && html`data-left-out`}>
    <div class="review-head">
      <label class="tick"><input type="checkbox" data-input="pqr-review" data-i="${at}" data-path="include" ${include && html`checked`} ${at === 0 && html`autofocus`}>
        <b>${pqr.number || file}</b></label>
      <span class="tag">${known ? `updates ${known.number}` : 'new PQR'}</span>
      <span class="muted">${file}</span>
      <button type="button" class="button small" data-act="open-doc" data-doc="${stored}">Open file</button>
    </div>
    ${
      error
        ? html`<p class="problem">This file could not be read (${error}).</p>`
        : empty &&
          html`<p class="problem">Little or nothing could be read — open the file and type the values, or leave it unticked.</p>`
    }
    <div class="fields">${FIELDS.filter(([path]) => !(isPlate && path === 'coupon.od')).map(
      ([path, label, given]) => html`<label class="field"><span>${label}${missing.has(path) && ' · not found'}</span>
        ${control(item, at, path, label, given)}</label>`,
    )}</div>
    <h3>Processes</h3>
    <div class="table-box"><table class="grid"><thead><tr>${PROCESS_FIELDS.map(([, label]) => html`<th>${label}</th>`)}</tr></thead>
      <tbody>${pqr.processes.map(
        (_row, row) =>
          html`<tr>${PROCESS_FIELDS.map(
            ([key, label, choices]) =>
              html`<td>${control(item, at, `processes.${row}.${key}`, label, { choices })}</td>`,
          )}</tr>`,
      )}</tbody></table></div>
    <h3>Tests</h3>
    ${tests(item)}
    ${text.trim() && html`<details><summary>Text read from the file</summary><pre>${text}</pre></details>`}
  </section>`
}

/**
 * The key is put behind the row's place to make a path: the filler of the first process is
 * "processes.0.filler".
 */
const PROCESS_FIELDS: [key: string, label: string, choices?: readonly string[]][] = [
  ['process', 'Process'],
  ['filler', 'Filler (AWS)'],
  ['fNo', 'F-No'],
  ['deposit', 'Deposit (in)'],
  ['type', 'Type', PROCESS_TYPES],
]

/**
 * Draws one value as a select if it has choices, or else as an input; type and list play no part
 * in a select.
 */
function control(
  { pqr, missing }: ReviewItem,
  at: number,
  path: string,
  label: string,
  { type, choices, list }: NonNullable<(typeof FIELDS)[number][2]> = {},
): Html {
  const value = path.endsWith('.p') ? pNoAndGroup(readAt(pqr, path.slice(0, -2))) : String(readAt(pqr, path) ?? '')
  // Shared by both kinds of control. The index and path are what edit needs to find the value
  // again, and the class marks what was not found in the document.
  const bound = html`data-input="pqr-review" data-i="${at}" data-path="${path}" aria-label="${label}" ${missing.has(path) && html`class="needs-value"`}`
  if (choices) return html`<select ${bound}>${options(choices, value)}</select>`
  return html`<input ${bound} ${inputType(type)} value="${value}" autocomplete="off" spellcheck="false" ${list && html`list="${list}"`}>`
}

/** "1 / 2" */
const pNoAndGroup = (block: unknown): string => {
  // A missing part takes its slash with it: P-No 1 with group 2 shows as "1 / 2", P-No 8 without a
  // group as "8".
  const { p, g } = block as { p?: string; g?: string }
  return [p, g].filter(Boolean).join(' / ')
}

/**
 * Shows the tests for reading only; they are not edited in this dialog.
 */
function tests({ pqr }: ReviewItem): Html {
  const least = leastTensile(pqr)
  const tension = pqr.tension.map((test, at) => {
    // The strength given in the record goes first. Blank, zero or unreadable, it makes Number
    // return 0 or NaN, and wbUts works it out from the test instead.
    const uts = Number(test.uts) || wbUts(test)
    // Undefined means that the test cannot be judged, and then neither Pass nor Fail is shown.
    const passed = tensionOk(uts, least, test.breakIn, pqr.code)
    return html`<li>Tension ${at + 1}: ${uts ? `${uts} ksi` : '—'} ${test.breakIn}
      ${passed !== undefined && html`<span class="tag ${passed ? 'good' : 'bad'}">${passed ? 'Pass' : 'Fail'}</span>`}</li>`
  })
  const bends = pqr.bends.map(({ type, result }) => html`<li>${type} bend: ${result || '—'}</li>`)
  return html`<ul class="tests">${tension.length > 0 ? tension : html`<li class="muted">Tension: None read — add them in the procedure builder.</li>`}
    ${bends.length > 0 ? bends : html`<li class="muted">Bends: None read.</li>`}</ul>`
}

/**
 * Handles each control of the cards. It changes the item in memory and nothing in the database, so
 * closing the dialog without saving leaves the registers alone.
 */
function edit({ dataset, value, checked }: HTMLInputElement): void {
  const item = items[Number(dataset.i)]
  const { path = '' } = dataset
  if (!item) return
  // The tick belongs to the item and not to its PQR, and is read from checked, as the value of a
  // checkbox does not change with it.
  if (path === 'include') item.include = checked
  else if (path.endsWith('.p')) {
    // Undoes what pNoAndGroup joined: "1 / 2" gives P-No 1 and group 2, while "8" gives P-No 8 and
    // an empty group.
    const [p = '', g = ''] = value.split('/').map(part => part.trim())
    Object.assign(readAt(item.pqr, path.slice(0, -2)) as object, { p, g })
  } else writeAt(item.pqr, path, value)
  // A metal that the library knows brings its own values, such as the P-No, into the block. An
  // unknown one leaves the block as it is, apart from the specification just written.
  const metal = path.endsWith('.spec') && material(value)
  // Cutting five characters turns "base1.spec" into "base1". The specification comes last so that
  // it stays as the user typed it, whatever the library calls it.
  if (metal) Object.assign(readAt(item.pqr, path.slice(0, -5)) as object, metalBlock(metal), { spec: value })
  // A value that the user has touched no longer counts as not found, even if it was cleared.
  item.missing.delete(path)
  redrawDialog()
}

function save(): void {
  const chosen = ticked()
  // Checked before anything is changed, so that a refused save leaves the database and the dialog
  // as they were. Items that are not ticked may lack a number.
  const nameless = chosen.filter(({ pqr }) => !pqr.number.trim())
  if (nameless.length > 0) {
    // The index must come from items, not from chosen: if the first card is not ticked and the
    // second has no number, it is 0 in chosen but its data-i is 1.
    $(`[data-path="number"][data-i="${items.indexOf(nameless[0]!)}"]`)?.focus()
    return toast(`${plural(nameless.length, 'PQR still needs', 'PQRs still need')} a PQR number`)
  }
  // Has to come before the first change to db.pqrs, so that undo goes back to the state before the
  // save.
  takeUndo('PQRs saved')
  const saved = chosen.map(item => {
    // Looked up inside the loop, after earlier items were added. Two files with the same new
    // number thus make one PQR: the first adds it and the second updates it, counted as one added
    // and one updated.
    const known = sameNumber(db.pqrs, item.pqr.number)
    if (known) updateFromReview(known, item)
    const pqr = known ?? pqrFromReview(item, startOf('pqr'))
    nameRows(pqr)
    if (!known) db.pqrs.push(pqr)
    return { pqr, isNew: !known }
  })
  const added = saved.filter(({ isNew }) => isNew).length
  const form = $('#pqrReview')
  if (form) settle(form)
  closeModal()
  showList('pqr')
  showScreen('procedures')
  commit(...saved.map(({ pqr }) => pqr))
  drawFromTop()
  showUndo(
    `PQRs: ${added} added, ${saved.length - added} updated — open one to see the ranges it qualifies, or write a WPS from it`,
  )
}

export function installPqrReview(): void {
  takeDocuments('pqr', {
    name: 'PQR',
    title: 'Upload PQR forms (PDF, scan or Word)',
    extensions: ['pdf', 'docx'],
    // A document without text gets an empty string, since the review works with text as a string,
    // as when a card trims it.
    take: documents => pqrReview(documents.map(document => ({ ...document, text: document.text ?? '' }))),
    // It tells of heats, films and welders as well: only its title is sure.
    isOne: ({ kind, text }) =>
      !kind &&
      /QW-?483|procedure\s+qualification\s+(?:record|test)|\bWPQR\b|coupon\s+test\s+report/i.test(
        (text ?? '').slice(0, 600),
      ),
  })
  // These keys must match the data-input of the controls and the data-act and data-submit of the
  // dialog. Sending the form and pressing the button both end in save.
  EXT.inputs['pqr-review'] = edit
  EXT.actions['pq-save'] = save
}
