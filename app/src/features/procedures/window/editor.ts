// The editor of an open PQR, WPS or welder test. What is typed goes straight into the record, and beside the form
// stands what follows from it.
import { readAt, writeAt } from '../../../base/kernel/common/field-path.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { $ } from '../../../base/page/dom.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patch } from '../../../base/page/patch.ts'
import { filler } from '../../../trade/fillers.ts'
import { steelOf } from '../../../trade/steels.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import { withRevision } from '../common/numbering.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from '../common/records.ts'
import { metalBlock } from '../common/templates.ts'
import { FLAGS, type Form, formOf, libraryLists } from './form-fields.ts'
import { problemsOf, wbPanel } from './panel.ts'
import { anyOpenPaper, type Kind, type PaperOf, wb, wbStatus, withdrawApproval } from './papers.ts'
import { wbPqrForm } from './pqr-form.ts'
import { wbWpqForm } from './wpq-form.ts'
import { wbWpsForm } from './wps-form.ts'

const FORMS: { [K in Kind]: (form: Form, paper: PaperOf[K]) => Html } = {
  wps: wbWpsForm,
  pqr: wbPqrForm,
  wpq: wbWpqForm,
}

/** Its id keeps the folded steps of one paper apart from those of the next. */
export const editor = <K extends Kind>(kind: K, paper: PaperOf[K]): Html =>
  html`${suggestions()}<div id="paper-${paper.id}">${content(kind, paper)}</div>`

function content<K extends Kind>(kind: K, paper: PaperOf[K]): Html {
  const problems = problemsOf(kind, paper)
  return html`${wbHead(kind, paper)}<div class="procedure">
    <div class="procedure-form">${FORMS[kind](formOf(paper, problems), paper)}</div>
    ${wbPanel(kind, paper, problems)}</div>`
}

function wbHead<K extends Kind>(kind: K, paper: PaperOf[K]): Html {
  const name = kind.toUpperCase()
  const number = kind === 'wps' ? withRevision(paper as WpsDocRecord) : paper.number
  return html`<div class="paper-head"><button class="link" data-act="wb-back">← Procedure builder</button>
    <div class="screen-head"><div><h1>${/* Most numbers say it already. */ !number.toUpperCase().startsWith(name) && `${name} `}${number}</h1>
        <p>${codeOf(paper).name} ${wbStatus(kind, paper)}</p></div>
      <div class="buttons"><button class="button danger" data-act="wb-del">Delete</button>
        <button class="button" data-act="wb-pdf">PDF (${codeOf(paper)[kind]})</button>${BUTTONS[kind](paper)}</div></div></div>`
}

const BUTTONS: { [K in Kind]: (paper: PaperOf[K]) => Html | false } = {
  wps: (wps: WpsDocRecord) =>
    html`<button class="button" data-act="wb-copy" data-id="${wps.id}">New revision</button>${
      wps.status !== 'Approved' &&
      html`<button class="button main-action" data-act="wb-approve">Approve and add to WPS register</button>`
    }`,
  pqr: ({ doc, docName, result }: PqrRecord) =>
    html`${doc && html`<button class="button" data-act="open-doc" data-doc="${doc}" title="${docName}">Open file</button>`}${
      result === 'Accepted' &&
      html`<button class="button main-action" data-act="wb-to-wps">Write a WPS from this PQR</button>`
    }`,
  wpq: (wpq: WpqRecord) =>
    wpq.result === 'Accepted' &&
    html`<button class="button main-action" data-act="wb-to-welder">${wpq.filed ? 'Update' : 'Add to'} welder record</button>`,
}

const suggestions = (): Html =>
  html`${libraryLists()}${datalist(
    'welderStamps',
    db.welders.map(({ stamp, name }) => [stamp, name]),
  )}${datalist(
    'wpsNumbers',
    db.wps.map(({ number, process }) => [number, process]),
  )}`

/** The editor alone, at every key. The field in use keeps its text and the caret. */
function redrawEditor(): void {
  const paper = anyOpenPaper()
  const place = paper && document.getElementById(`paper-${paper.id}`)
  if (place && wb.kind) patch(place, content(wb.kind, paper))
}

/**
 * What follows from a value at once: a known base metal or filler brings its data, a stamp its welder's name.
 * What followed from the value before goes with it: who types D71 has typed D7 on the way.
 */
function fillIn(paper: PaperOf[Kind], path: string, value: string, before: string): void {
  const field = path.slice(path.lastIndexOf('.') + 1)
  const facts = FACTS[field]
  if (!facts) return
  const record = (field === path ? paper : readAt(paper, path.slice(0, -field.length - 1))) as Record<string, string>
  for (const [key, fact] of Object.entries(facts(before) ?? {})) if (record[key] === fact) record[key] = ''
  for (const [key, fact] of Object.entries(facts(value) ?? {}))
    if (key !== 'welderName' || !record[key]) record[key] = fact
}

const FACTS: Record<string, (value: string) => object | undefined> = {
  spec: value => {
    const { spec: _, ...facts } = metalBlock(steelOf(value))
    return facts
  },
  filler: value => {
    const known = filler(value)
    return known && { fNo: known.f, fillerGroup: known.api }
  },
  stamp: value => {
    const welder = db.welders.find(({ stamp }) => stampKey(stamp) === nameKey(value))
    return welder && { welderName: welder.name }
  },
}

/** Opens the step in which the field stands. */
function showField(path: string): void {
  const control = $(`[data-path="${path}"]`) ?? $(`[data-path^="${path}"]`)
  control?.closest('details')?.setAttribute('open', '')
  control?.focus()
  control?.scrollIntoView({ block: 'center' })
}

/** Who prepared and approved a WPS may be set right afterwards. */
const SIGNED_OFF = new Set(['preparedBy', 'approvedBy', 'approvedDate'])

export function installEditor(): void {
  EXT.inputs.paper = ({ dataset, value }) => {
    const paper = anyOpenPaper()
    const { path = '' } = dataset
    if (!paper) return
    if (!SIGNED_OFF.has(path)) withdrawApproval(paper)
    const before = String(readAt(paper, path) ?? '')
    writeAt(paper, path, FLAGS.has(path) ? value === 'yes' : value)
    fillIn(paper, path, value, before)
    persist(paper)
    redrawEditor()
  }
  EXT.actions['wb-problem'] = button => showField(button.dataset.path ?? '')
}
