// Starting a PQR, a WPS or a welder test.

import { today } from '../../../base/kernel/common/days.ts'
import { nextNumber } from '../../../base/kernel/common/references.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, go, showScreen, toTop } from '../../../base/kernel/window/screen.ts'
import { cancelButton, closeModal, modal } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import { newPqr, newWpq, newWps, preapprovedWps, type Start } from '../common/new-papers.ts'
import { processNames } from '../common/process-rows.ts'
import { type TemplateKey, WB_TEMPLATES } from '../common/templates.ts'
import { type Kind, nameRows, type PaperOf, papers, showList, showPaper, WB_LIST, WB_NAME, wb } from './papers.ts'

/** What a new paper begins with. */
export function startOf(kind: Kind): Start {
  // The prefix is the kind in capitals, such as PQR, and the numbers in use are passed along so
  // that the next one can follow them. Each call makes a new id, so a caller that needs the number
  // later must keep the result.
  return {
    id: uid(),
    number: nextNumber(
      kind.toUpperCase(),
      papers(kind).map(({ number }) => number),
    ),
    date: today(),
    company: organization(),
  }
}

/** The organization writes its name once: new papers take it from the last one that has it, or from the QC manual. */
const organization = (): string =>
  [...db.qcManuals, ...db.pqrs, ...db.wpsdocs, ...db.wpqs].findLast(({ company }) => company?.trim())?.company ?? ''

/** Opens a new paper in its editor, once it is in its list. */
export function add<K extends Kind>(kind: K, paper: PaperOf[K]): void {
  nameRows(paper)
  ;(db[WB_LIST[kind]] as PaperOf[K][]).push(paper)
  // By now the paper has to be in its list: the view looks up the open paper when it is drawn, and
  // one that it cannot find is reported as deleted. It is also chosen before the screen is shown,
  // so that the editor appears and not the list.
  showPaper(kind, paper.id)
  showScreen('procedures')
  closeModal()
  toTop()
  commit(paper)
}

/**
 * A WPS is first asked how it is qualified; a PQR or a welder test starts from a template.
 */
function askNew(kind: Kind): void {
  if (kind === 'wps') void modal(newWpsDialog)
  else void modal(() => templateDialog(kind))
}

/**
 * What is clicked reaches the action through the dataset: data-v holds the choice, and data can
 * add further attributes, such as the kind of paper.
 */
const choice = (act: string, v: string, title: string, text: string, data: Html | '' = ''): Html =>
  html`<button class="choice" data-act="${act}" data-v="${v}" ${data}><b>${title}</b><span class="muted">${text}</span></button>`

/**
 * Both kinds share the action wb-create, so each button carries its data-kind. The blank choice
 * has an empty data-v, which the action turns into no template.
 */
const templateDialog = (kind: 'pqr' | 'wpq') => ({
  title: `New ${WB_NAME[kind]}`,
  body: html`<p>Start from a common procedure and change what differs, or start blank.</p>
    <div class="choices">${Object.entries(WB_TEMPLATES).map(([key, template]) =>
      choice('wb-create', key, template.label, codeOf(template).short, html`data-kind="${kind}"`),
    )}${choice('wb-create', '', 'Blank', 'ASME IX', html`data-kind="${kind}"`)}</div>`,
  foot: cancelButton,
})

/**
 * There are two ways out of this dialog: a choice button starts a pre-approved WPS at once, while
 * the button at the foot uses the PQR picked in the list. Only accepted PQRs are offered, the
 * first of them preselected; without one, the entry with the empty value is all there is.
 */
const newWpsDialog = () => ({
  title: 'New WPS',
  body: html`<p>How is this WPS qualified?</p>
    <div class="choices">${choice(
      'wb-new-pre',
      'swps',
      'AWS Standard WPS (SWPS) — ASME IX',
      'Pre-approved B2.1 procedure accepted by Section IX Article V. No PQR; one demonstration weld per process combination.',
    )}${choice(
      'wb-new-pre',
      'prequalified',
      'Prequalified WPS — AWS D1.1',
      'Structural steel within the Clause 5 limits. No testing; Tolvex checks every limit.',
    )}</div>
    <label class="field"><span>Or write it from a qualified PQR</span><select id="qualifiedPqr">${options(
      [
        ...db.pqrs
          .filter(({ result }) => result === 'Accepted')
          .map(
            ({ id, number, processes, base1, coupon }) =>
              [
                id,
                `${number} — ${processNames(processes).join(' / ')}, ${base1.spec ?? ''} ${withInchMark(coupon.thk) || '?'}`,
              ] as const,
          ),
        ['', "No PQR here yet — I'll enter the details"],
      ],
      db.pqrs.find(({ result }) => result === 'Accepted')?.id,
    )}</select></label>
    <p class="muted">API 1104 has no pre-approved procedures: every pipeline procedure is qualified by test.</p>`,
  foot: html`${cancelButton}<button class="button main-action" data-act="wb-new-wps">Create from PQR</button>`,
})

export function installNewPaper(): void {
  // The tab is read at the click, so the new paper is of the kind whose list is showing.
  EXT.actions['wb-new'] = () => askNew(wb.tab)
  EXT.actions['wb-create'] = ({ dataset }) => {
    const template = (dataset.v || undefined) as TemplateKey | undefined
    if (dataset.kind === 'wpq') add('wpq', newWpq(startOf('wpq'), template))
    else add('pqr', newPqr(startOf('pqr'), template))
  }
  EXT.actions['wb-new-pre'] = ({ dataset }) => {
    const basis = dataset.v === 'swps' ? 'swps' : 'prequalified'
    add('wps', preapprovedWps(startOf('wps'), basis))
    toast(
      basis === 'swps'
        ? 'Enter the SWPS designation and copy its ranges — the checklist on the right shows what is still needed'
        : 'Prequalified WPS started — the panel on the right checks every D1.1 limit as you go',
    )
  }
  EXT.actions['wb-new-wps'] = () => {
    // Read before add, which closes the dialog and the list with it. The empty value matches no
    // PQR, so newWps then gets undefined and starts without one.
    const picked = $<HTMLSelectElement>('#qualifiedPqr')?.value
    add(
      'wps',
      newWps(
        startOf('wps'),
        db.pqrs.find(({ id }) => id === picked),
      ),
    )
  }
  EXT.actions['wb-to-wps'] = () => {
    // Here wb.id is still the open PQR; once add has run, the new WPS is the open paper.
    const pqr = db.pqrs.find(({ id }) => id === wb.id)
    if (!pqr) return
    const start = startOf('wps')
    // The company of the PQR goes before the one that startOf found in the latest papers, which
    // may belong to another organization.
    add('wps', newWps({ ...start, company: pqr.company ?? start.company }, pqr))
    toast(`${start.number} written from ${pqr.number} — review and approve`)
  }
  // Called from the WPS register, so it moves to the builder's WPS list first; whoever cancels the
  // dialog is left there.
  EXT.actions['wps-preapproved'] = () => {
    showList('wps')
    go('procedures')
    askNew('wps')
  }
}
