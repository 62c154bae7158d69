// What leaves the app on specifications and codes: the inspector's checklist and the requirements in force.
import { today } from '../../../base/kernel/common/days.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { reportTable, rptShell, savePdf, signBlock } from '../../../base/reports/window/report-page.ts'
import { approver } from '../../quality/window/user.ts'
import { keyValueRows } from '../common/key-value-rows.ts'
import type { CheckedRequirement, SpecRecord, VerificationStatus } from '../common/records.ts'
import { specTag } from '../common/spec-tag.ts'
import { CAT_NAMES } from '../common/text/categories.ts'
import { checklistTable, codeMinimumsHtml, codeRefHtml, inForceHtml, inForceTable } from './code-tables.ts'
import { checkItems, gov, governingCodes, lib } from './codes-in-force.ts'
import { currentSpecs, openSpec } from './spec-state.ts'

/**
 * The type asks for an entry for every status, so a new status does not compile until it has its
 * text here. An unverified requirement prints as an open box.
 */
const STATUS_BOX: Readonly<Record<VerificationStatus, string>> = {
  'Not verified': '☐',
  Compliant: '✓ Compliant',
  'Not compliant': '✕ Not compliant',
  'N/A': 'N/A',
}

/**
 * Builds the printed checklist: key values, then the requirements by subject, then the codes in
 * force and the sign-off. It changes nothing and shows the statuses as they stand.
 */
function checklistPage(spec: SpecRecord): string {
  const { meta, file, reqs, pages } = spec
  const count = (status: VerificationStatus) => reqs.filter(req => req.status === status).length
  // The five cells have to stay in the order of the column heads given to reportTable below, whose
  // widths add up to 100 %. Inspector and date are joined only as far as they are there, so a
  // missing one leaves no stray space.
  const row = ({ clause, page, text, status, by, date, note }: CheckedRequirement) => [
    html`${clause}${pages > 1 && html`<br><span class="muted">p.${page}</span>`}`,
    html`${text}${codeRefHtml(text, true)}`,
    STATUS_BOX[status],
    [by, date].filter(Boolean).join(' '),
    note,
  ]
  // Subjects follow the order of CAT_NAMES, and one without requirements gets no heading. A
  // requirement is printed only under a category of that list, while the counts at the top cover
  // all of them.
  return rptShell({
    title: 'Client Specification — Inspector Checklist',
    docNo: meta.docNo || file,
    meta: [
      ['Revision', meta.rev],
      ['Title', meta.title],
      ['Requirements', reqs.length],
    ],
    body: html`<p>Every requirement of client specification <b>${specTag(spec)}</b> that bears on quality, grouped by subject, with the clause it comes from. Inspectors verify each one and record the evidence.</p>
      <p>Status: ${count('Compliant')} compliant · ${count('Not compliant')} not compliant · ${count('N/A')} N/A · ${count('Not verified')} to verify.</p>
      <h2>Key values</h2>
      ${reportTable(
        ['Item', 'Requirement', 'Clause'],
        keyValueRows(spec).map(({ item, requirement, clause }) => [
          item,
          html`<span class="pre">${requirement}</span>`,
          clause,
        ]),
      )}
      ${CAT_NAMES.map(category => {
        const ofCategory = reqs.filter(({ cat }) => cat === category)
        return (
          ofCategory.length > 0 &&
          html`<h2>${category}</h2>${reportTable(['Clause', 'Requirement', 'Status', 'Insp. / date', 'Evidence / notes'], ofCategory.map(row), ['9%', '50%', '13%', '12%', '16%'])}`
        )
      })}
      ${inForceHtml()}${codeMinimumsHtml()}
      <h2>Sign-off</h2>${signBlock([['Inspector'], ['QC Manager', approver()]])}`,
  })
}

/**
 * Without a document number the name would end in a space: "Spec checklist " is trimmed to "Spec
 * checklist".
 */
const nameOf = (what: string, { meta }: SpecRecord): string => `${what} ${meta.docNo}`.trim()

/**
 * Unlike the printed page, the rows keep the order of the specification and are not grouped; the
 * subject is a column instead, so it can be sorted or filtered by.
 */
function exportChecklist(spec: SpecRecord): Promise<void> {
  return exportX(nameOf('Spec checklist', spec), [
    {
      name: 'Requirements',
      rows: spec.reqs.map(({ clause, page, section, cat, text, status, by, date, note }) => ({
        Clause: clause,
        Page: page,
        Section: section,
        Category: cat,
        Requirement: text,
        Status: status,
        Inspector: by,
        Date: date,
        Notes: note,
      })),
    },
    {
      name: 'Key Values',
      rows: keyValueRows(spec).map(({ item, requirement, clause }) => ({
        Item: item,
        Requirement: requirement,
        Clause: clause,
      })),
    },
  ])
}

function inForcePage(): string {
  const codes = governingCodes()
  // Codes first, then client specifications, each as three cells for the same table. A
  // specification without a number goes by its file name, and one without a revision gets a dash.
  const documents = [
    ...codes.map(({ name, edition, title }) => [name, edition, title]),
    ...currentSpecs().map(({ meta, file }) => [
      meta.docNo || file,
      `Rev ${meta.rev || '—'}`,
      `${meta.title} (client specification)`,
    ]),
  ]
  // The table is built before the call even when it is not used, so the functions that build one
  // must also cope with having nothing to show.
  const orNone = (has: number, table: Html, none: string) => (has ? table : html`<p>${none}</p>`)
  // The number is made from the day alone, so reports made on the same day share it.
  return rptShell({
    title: 'Requirements in Force',
    docNo: `RIF-${today()}`,
    meta: [
      ['As of', today()],
      ['Governing codes', codes.length],
      ['Client specs', currentSpecs().length],
    ],
    body: html`<p>Where the client spec addresses a subject and is at least as strict as the code, the spec governs. Where the spec is silent or less strict, the minimum of the governing code applies.</p>
      <h2>Governing codes and client specifications</h2>${reportTable(['Code / standard', 'Edition', 'Title'], documents)}
      <h2>Requirements in force</h2>${orNone(gov().length, inForceTable(), 'No governing codes selected.')}
      <h2>Code requirements checklist</h2>${orNone(checkItems().length, checklistTable(), 'None.')}
      <p class="muted">Code summaries are paraphrases with clause references, from the library as of ${lib().asOf}. The contract edition governs; read each clause in the purchased code.</p>
      <h2>Sign-off</h2>${signBlock([['QC Manager', approver(), today()], ['Client representative']])}`,
  })
}

export function installSpecReports(): void {
  EXT.actions['spec-pdf'] = async () => {
    const spec = openSpec()
    // With no specification open, nothing is saved.
    if (spec) await savePdf(nameOf('Spec Checklist', spec), checklistPage(spec))
  }
  EXT.actions['spec-xlsx'] = () => {
    const spec = openSpec()
    // Hands the promise back to whoever runs the action, or undefined when no specification is
    // open.
    return spec && exportChecklist(spec)
  }
  EXT.actions['codes-pdf'] = () => savePdf('Requirements in Force', inForcePage())
  // Stored as a function, so the sheets are built from the specifications and statuses at the time
  // of the export. Each specification gets a sheet of its own, with fewer columns than its
  // separate checklist export.
  EXT.sheets.push(() =>
    currentSpecs().map(({ meta, reqs }) => ({
      name: meta.docNo ? `Spec ${meta.docNo}` : 'Spec requirements',
      rows: reqs.map(({ clause, cat, text, status, note }) => ({
        Clause: clause,
        Category: cat,
        Requirement: text,
        Status: status,
        Notes: note,
      })),
    })),
  )
}
