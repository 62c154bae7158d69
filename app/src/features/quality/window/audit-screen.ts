// "Audit trail & signatures": who changed what in the project, who may sign, and what was signed.
import { localTime } from '../../../base/kernel/common/days.ts'
import type { Sheet } from '../../../base/kernel/common/records.ts'
import { forSearch, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { afterHeading, render, screenHead, whenDrawn } from '../../../base/kernel/window/screen.ts'
import { installSearch, searchBox } from '../../../base/kernel/window/search-box.ts'
import { $, part } from '../../../base/page/dom.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { whenNear } from '../../../base/page/when-near.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { isDemo } from '../../welding/window/demo-removal.ts'
import { AUDIT_COLLS, inOrderOfTime, SHARED_COLLS } from '../common/audited.ts'
import type { AuditEntry, SignatureRecord, SignatureRule } from '../common/records.ts'
import { MOST_KEPT } from './audit-files.ts'
import { auditRow, kindOf, placeInWords } from './audit-words.ts'
import { CHANGED, isValid, needSig, signedLabel } from './signatures.ts'
import { signersCard } from './signers.ts'
import { myName, setMyName, teamName } from './user.ts'

/**
 * The limit on how far the table grows while the user scrolls. `drawn` climbs from 50 in steps of
 * `BATCH` and stops at 400, so this should stay a multiple of `BATCH`: with 420 the last step
 * would draw 450 rows, while the line above the table speaks of 420.
 */
const MOST_ENTRIES = 400
const MOST_SIGNATURES = 300

const RULES: [SignatureRule, string][] = [
  ['holdRelease', 'Releasing or waiving hold / witness points'],
  ['ncrClose', 'Closing NCRs'],
  ['packRelease', 'Releasing a test pack for test'],
  ['packAccept', 'Accepting a pressure test'],
  ['itpApprove', 'Approving an ITP'],
  ['punchClose', 'Closing punch items'],
]

/** Rows that are drawn at a time: a browser needs long to lay out such texts. */
const BATCH = 50

/**
 * What the user searched for, the kind of record chosen, and how many rows are drawn. They live
 * outside the drawing functions because each `render` builds the screen anew from them. Whatever
 * changes `search` or `coll` also has to put `drawn` back to `BATCH`.
 */
let search = ''
let coll = ''
let drawn = BATCH

const auditView = (): Html => html`${screenHead(
  'Audit trail & signatures',
  'Every add, change and delete to welds, registers and quality records is logged with who and when. Sign-offs are electronic signatures: a named signer, a personal PIN, the meaning of the signature, and a fingerprint of the record.',
  html`<button class="button" data-act="audit-export">Export audit trail</button>
    <button class="button main-action" data-act="signer-edit">Add signer</button>`,
)}
  <div class="cards">${youCard()}${signersCard()}</div>
  ${signatureList()}
  ${trail()}`

/**
 * A name given by team sharing wins: the field is then disabled and a line below it says why. The
 * test is for undefined, so an empty team name would also lock the field.
 */
function youCard(): Html {
  const given = teamName() !== undefined
  const name = html`<input data-input="my-name" value="${myName()}" placeholder="e.g. Ann Lee" autocomplete="off" ${given && html`disabled`}>`
  const { sigs } = proj().settings
  // Draws every tick box of the card, `lockSigned` included, though that one is not in `RULES`.
  // The key travels in `data-rule`, and the one `sig-rule` handler stores the tick under it in the
  // project's settings.
  const rule = (key: SignatureRule, label: string, ticked: boolean) =>
    html`<label class="tick"><input type="checkbox" data-input="sig-rule" data-rule="${key}" ${ticked && html`checked`}>${label}</label>`
  return html`<section class="card"><h2>You</h2>
    ${field('Your name in the audit trail', name)}${given && html`<p class="muted">Set by team sharing</p>`}
    <h3>Signatures required for</h3>
    <div class="ticks">${RULES.map(([key, label]) => rule(key, label, needSig(key)))}</div>
    <hr>${rule('lockSigned', 'Warn me when a signed record is changed', sigs?.lockSigned === true)}
    <p class="muted">Either way, a signature on a changed record shows “record changed after signing” here and on the record.</p>
  </section>`
}

/** A trail that does not know who made the changes is worth little to an auditor, and few open this screen first. */
const askName = (): Html | '' =>
  !myName() && db.auditLog.length > 0 && !isDemo(proj())
    ? html`<p class="between">Your changes are logged under “unnamed user”. <button class="link" data-act="go" data-v="audit">Enter your name</button></p>`
    : ''

/**
 * The Status cell has three outcomes: a signature that fails `isValid` shows `CHANGED`, one that
 * passes and has a fingerprint shows the green tag, and one that passes without a fingerprint gets
 * no tag.
 */
const SIGNATURE_COLUMNS: Column<SignatureRecord>[] = [
  { label: 'When', cell: ({ at }) => localTime(at) },
  { label: 'Signed by', cell: ({ name, role }) => html`<b>${name}</b> <span class="muted">${role}</span>` },
  { label: 'Meaning', cell: ({ meaning, note }) => html`${meaning} <span class="muted">${note}</span>`, style: 'wide' },
  { label: 'Record', cell: ({ recType, recId }) => signedLabel(recType, recId) },
  {
    label: 'Status',
    style: 'whole',
    // Without a fingerprint nobody can tell.
    cell: signature => (isValid(signature) ? signature.hash && html`<span class="tag good">valid</span>` : CHANGED),
  },
]

/**
 * The heading counts all signatures of the project, but the list stops at the newest 300. With 350
 * signatures the heading says 350, `slice` drops the 50 oldest, and `reverse` puts the latest on
 * top.
 */
function signatureList(): Html {
  // A signature that names no project is listed in every project.
  const own = db.signatures.filter(({ projectId }) => !projectId || projectId === proj().id)
  return html`<div class="section-head"><h2>Signatures (${own.length})</h2></div>
    ${register({
      id: 'signatures',
      label: 'Signatures',
      columns: SIGNATURE_COLUMNS,
      rows: inOrderOfTime(own).slice(-MOST_SIGNATURES).reverse(),
      empty: { text: 'No signatures yet.' },
    })}`
}

/** Those of the open project, and of the registers that all projects share. */
function ofProject(): AuditEntry[] {
  // An entry is kept if it names no project, names the open one, or belongs to a shared register.
  // The last test lets through a change to a shared register that was made while another project
  // was open.
  const { id } = proj()
  return inOrderOfTime(db.auditLog).filter(
    ({ projectId, coll }) => !projectId || projectId === id || SHARED_COLLS.includes(coll),
  )
}

/**
 * `text` must have gone through `forSearch` already, as the entry's own words do here, or the two
 * would not compare. Places are searched in the words that the table shows, not by their field
 * keys. All parts are joined by spaces, so a search can run on from the name into the record's
 * label.
 */
function matches({ coll, by, label, action, changes = [] }: AuditEntry, text: string): boolean {
  const told = changes.flatMap(([place, ...values]) => [placeInWords(coll)(place), ...values])
  return forSearch([by, label, action, ...told].join(' ')).includes(text)
}

/**
 * Draws the filters and the newest matches. `found` runs from old to new, so `slice(-drawn)` takes
 * the latest: of 1,000 matches the first draw shows the last 50, newest on top. `own` is kept
 * apart from `found` so that an empty table can tell an empty log from a search without a match.
 */
function trail(): Html {
  const own = ofProject()
  const text = forSearch(search.trim())
  // An empty `coll` or `text` lets everything pass. The kind is compared first, which spares
  // `matches` from putting the changes of other kinds into words.
  const found = own.filter(entry => (!coll || entry.coll === coll) && (!text || matches(entry, text)))
  const kinds = Object.entries(AUDIT_COLLS).map(([key, { name }]) => [key, name] as const)
  return html`<div class="section-head"><h2>Audit trail</h2></div>
    <div class="toolbar">
      ${searchBox('audit-search', search, 'Search who, what, value…', 'Search the audit trail')}
      <select data-input="audit-coll" aria-label="Kind of record">${options([['', 'All records'], ...kinds], coll)}</select>
      <span class="muted apart">${plural(own.length, 'entry', 'entries')}${found.length >= MOST_ENTRIES && ` · newest ${MOST_ENTRIES} shown`}${
        db.auditLog.length >= MOST_KEPT && ' · older ones are in the documents folder, under “audit-trail”'
      }</span>
    </div>
    ${
      found.length === 0
        ? html`<p class="empty card">${own.length > 0 ? 'No entries match.' : 'Nothing logged yet. Changes are recorded from now on.'}</p>`
        : html`<div class="table-box long trail"><table><thead><tr><th>When</th><th>Who</th><th>Record</th><th>Action</th><th>Change</th></tr></thead>
          <tbody>${found.slice(-drawn).reverse().map(entryRow)}</tbody></table></div>`
    }`
}

const TONES: Partial<Record<AuditEntry['action'], string>> = { added: 'good', deleted: 'bad' }

/**
 * The label of a bulk entry describes what happened to many records, so it stands in the Change
 * column instead of beside the kind of record. An empty value shows as a dash: a field filled with
 * 12 for the first time reads “— → 12”. `more` counts the changed fields that the entry does not
 * list.
 */
function entryRow(entry: AuditEntry): Html {
  const { at, by, coll, action, label, changes = [], more } = entry
  const isBulk = action === 'bulk'
  return html`<tr><td>${localTime(at)}</td><td>${by}</td><td>${kindOf(entry)} ${!isBulk && html`<b>${label}</b>`}</td>
    <td><span class="tag ${TONES[action]}">${action}</span></td>
    <td class="wrap">${isBulk && label}${changes.map(
      ([place, before, after]) =>
        html`<div><b>${placeInWords(coll)(place)}</b>: <span class="muted">${before || '—'}</span> → ${after || '—'}</div>`,
    )}${more ? html`<div class="muted">+${more} more fields</div>` : ''}</td></tr>`
}

/**
 * The workbook takes the whole log and all signatures, of all projects, whatever the filters on
 * the screen say and without the limits of the tables.
 */
const sheets = (): Sheet[] => [
  { name: 'Audit trail', rows: inOrderOfTime(db.auditLog).reverse().map(auditRow) },
  {
    name: 'Signatures',
    rows: inOrderOfTime(db.signatures)
      .reverse()
      .map(signature => ({
        When: localTime(signature.at),
        'Signed by': signature.name,
        Role: signature.role,
        Meaning: signature.meaning,
        Comment: signature.note,
        Record: signedLabel(signature.recType, signature.recId),
        'Signature ID': signature.id,
        Fingerprint: signature.hash,
        Status: isValid(signature) ? signature.hash && 'Valid' : 'Record changed after signing',
      })),
  },
]

export function installAuditScreen(): void {
  EXT.views.audit = {
    draw: auditView,
    label: 'Audit trail & signatures',
    icon: 'audits',
    section: 'Quality management',
    place: 150,
  }
  EXT.firstSteps.push({
    place: 15,
    title: 'Enter your name',
    text: 'It stands beside every change that you make.',
    screen: 'audit',
    // The step counts as done as soon as `myName` gives a name, so one set by team sharing should
    // do as well as one typed here.
    isDone: () => myName() !== '',
  })
  afterHeading.add(screen => (screen === 'dashboard' ? askName() : ''))
  EXT.actions['audit-export'] = () => exportX('Audit trail', sheets())
  EXT.inputs['my-name'] = ({ value }) => setMyName(value)
  // `sigs` may be missing in a project, and spreading undefined adds nothing, so the first tick
  // creates it. The other rules are carried over, and only the one in `data-rule` changes. Nothing
  // is saved without `persist`.
  EXT.inputs['sig-rule'] = ({ dataset, checked }) => {
    const { settings } = proj()
    settings.sigs = { ...settings.sigs, [dataset.rule ?? '']: checked }
    persist(proj())
  }
  // A new search begins with the first 50 rows again; otherwise a list that had been scrolled far
  // would be laid out at its full length for every search.
  installSearch('audit-search', text => {
    search = text
    drawn = BATCH
  })
  EXT.inputs['audit-coll'] = ({ value }) => {
    coll = value
    drawn = BATCH
    render()
  }
  // Each time the end of the table comes near, 50 more rows are allowed and the screen is drawn
  // again.
  const drawMore = whenNear(() => {
    drawn += BATCH
    render()
  })
  // A redraw replaces the rows, so the new last row has to be handed to `drawMore` after each one,
  // once `next` has run. At 400 rows it gets false instead of a row, which ends the growth. On a
  // screen without a trail there is no such row to find.
  whenDrawn.extend(next => () => {
    next()
    drawMore(part('main'), drawn < MOST_ENTRIES && $('.trail tbody tr:last-child'))
  })
}
