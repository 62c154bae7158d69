// The codes in force, for the screens and reports that ask for them.
import { db, proj } from '../../kernel/window/database.ts'
import { memoData } from '../../kernel/window/flags.ts'
import { type Html, html } from '../../page/html.ts'
import { reportTable } from '../../reports/window/report-page.ts'
import { adjustedToCode } from '../common/codes/adjust-to-code.ts'
import { type CheckItem, checklist } from '../common/codes/checklist.ts'
import { type InForce, inForce, STATUS_TEXT, withUnit } from '../common/codes/in-force.ts'
import { label, library, refsIn } from '../common/codes/library.ts'
import type { CodeLibrary, CodeRecord } from '../common/codes/records.ts'
import type { Proposal } from '../common/proposals.ts'
import type { CodeCheck } from '../common/records.ts'
import { currentSpecs } from './spec-state.ts'

/** The library as it stands with the user's changes. */
export const lib = (): CodeLibrary => memoData('code library', () => library(db.codeLibEdits))

export const gov = (): string[] => proj().governingCodes ?? []

/** Those that the library still has, in the order in which they were chosen. */
export const governingCodes = (): CodeRecord[] => gov().flatMap(id => lib().codes.find(code => code.id === id) ?? [])

export const requirementsInForce = (): InForce[] =>
  memoData('requirements in force', () => inForce(lib(), proj(), currentSpecs(), gov()))

export const checkItems = (): CheckItem[] => memoData('code checklist', () => checklist(lib(), currentSpecs(), gov()))

export const checkOf = ({ id }: CheckItem): CodeCheck => {
  const checks = proj().codeChecks ?? {}
  return Object.hasOwn(checks, id) ? checks[id]! : {}
}

export const adjustToCode = (proposals: Proposal[]): Proposal[] =>
  gov().length ? adjustedToCode(proposals, requirementsInForce()) : proposals

/** The code clauses that a requirement cites, with what the library says of them. */
export const codeRefHtml = (text: string, isPrinted = false): Html =>
  html`${refsIn(lib(), text).map(
    ({ prov }) =>
      prov &&
      html`<div class="muted${!isPrinted && ' small'}" ${isPrinted && html`style="font-size: 8.5pt"`}>↳ ${label(lib(), prov)}: ${prov.summary}</div>`,
  )}`

const statusOf = (item: CheckItem): string => {
  const { status = 'Not verified' } = checkOf(item)
  return status === 'Not verified' ? '☐' : status
}

/** Of reports: what governs on each subject. */
export const inForceTable = (): Html =>
  reportTable(
    ['Subject', 'Client spec', 'Code minimum', 'In force', 'Source', 'Project'],
    requirementsInForce().map(({ item, unit, spec, code, inForce, status, project, projectOk }) => [
      item,
      spec ? `${withUnit(spec.value, unit)}${spec.clause && ` (§${spec.clause})`}` : 'silent',
      code ? `${withUnit(code.value, unit)} (${code.label})` : 'none',
      html`<b>${withUnit(inForce.value, unit)}</b>`,
      STATUS_TEXT[status],
      html`<span class="${!projectOk && 'bad'}">${withUnit(project, unit)}</span>`,
    ]),
  )

export const inForceHtml = (): Html | '' => (gov().length ? html`<h2>Requirements in force</h2>${inForceTable()}` : '')

/** Of reports: what the governing codes ask on subjects that no specification addresses. */
export function codeMinimumsHtml(): Html | '' {
  const silent = checkItems().filter(({ specCovers }) => !specCovers)
  if (silent.length === 0) return ''
  return html`<h2>Code minimums — subjects the client spec does not address</h2>
    <p>Where the client spec is silent, the minimum requirement is the governing code.</p>
    ${reportTable(
      ['Code / clause', 'Minimum requirement', 'Status', 'Insp. / date'],
      silent.map(item => {
        const { by, date } = checkOf(item)
        return [
          item.label,
          html`<b>${item.title}.</b> ${item.summary}`,
          statusOf(item),
          [by, date].filter(Boolean).join(' '),
        ]
      }),
    )}`
}

/** Of reports: every clause of the governing codes. */
export const checklistTable = (): Html =>
  reportTable(
    ['Code / clause', 'Minimum requirement', 'Client spec', 'Status', 'Notes'],
    checkItems().map(item => [
      item.label,
      html`<b>${item.title}.</b> ${item.summary}`,
      item.specCovers ? 'Addresses it' : html`<b>Silent — code applies</b>`,
      statusOf(item),
      checkOf(item).note,
    ]),
  )
