// The page of a printed WPS, PQR or welder test: its head, its tables and the line at its foot.

import { Html, html, type Value } from '../../../../base/page/html.ts'
import { PRODUCT } from '../../../../base/product.ts'
import { RPT_CSS } from '../../../../base/reports/window/report-page.ts'
import { filler } from '../../../../trade/fillers.ts'
import { withInchMark } from '../../../../trade/measures.ts'
import { pNoText } from '../../../../trade/p-numbers.ts'
import { codeOf } from '../../../../trade/welding-codes.ts'
import { fNoOf } from '../../common/process-rows.ts'
import type { BaseMetalBlock, ProcedureRecord, ProcessRow } from '../../common/records.ts'
import { withUnit } from '../ranges.ts'

/** A label and its value; a row without a value at all is left out, an empty one shows a dash. */
export type Line = readonly [label: string, value: Value]

interface Page {
  title: string
  /** "WPS no." with the number: whoever reads the form, a program or a person, finds it by its label. */
  number: readonly [label: string, docNo: string]
  meta: readonly Line[]
  body: Html
  record: ProcedureRecord
}

export function wbShell({ title, number, meta, body, record }: Page): string {
  const [, docNo] = number
  const row = ([label, value]: Line) => html`<tr><td>${label}</td><td><b>${value || '—'}</b></td></tr>`
  return html`<!doctype html><html lang="en"><head><meta charset="utf-8"><title>${docNo}</title>
    <style>${new Html(RPT_CSS + STYLE)}</style></head><body>
    <header><div>
        <p class="company">${record.company}</p>
        <h1>${title}</h1><p class="project">${codeOf(record).name}</p></div>
      <div class="document"><b>${PRODUCT}</b><table class="meta">${[[number[0], unbroken([docNo])] as const, ...meta].map(row)}</table></div>
    </header>${body}
    <footer>Qualified ranges are worked out by ${PRODUCT} from the clauses referenced, as paraphrased summaries. The edition of the code named in the contract governs; the signatories are responsible for the content.</footer>
  </body></html>`.toString()
}

/** A number that is cut at its hyphen is read as two. */
export const unbroken = (numbers: readonly string[]): Html =>
  html`${numbers.map((number, at) => html`${at > 0 && ', '}<span class="short">${number}</span>`)}`

/** A form fills the sheet: everything is smaller than in a report that is read as text. */
const STYLE = `
  body { font-size: 9pt; line-height: 1.25 }
  header { margin-bottom: 2pt; padding-bottom: 4pt }
  h1 { font-size: 16pt; white-space: nowrap }
  header .company { font-variant: small-caps; font-size: 11pt; letter-spacing: .03em }
  h2 { display: flex; justify-content: space-between; margin: 5pt 0 0; padding: 1.5pt 4pt; border: .75pt solid #c4cad2; border-bottom: 0;
    background: #e4e8ed; font-size: 9.5pt; letter-spacing: .03em; text-transform: uppercase }
  h2 small { font-weight: normal; text-transform: none; letter-spacing: 0 }
  table { margin: 0; font-size: 8.5pt }
  th, td { padding: 1.6pt 4pt; overflow-wrap: break-word }
  .halves { display: grid; grid-template-columns: 1fr 1fr; gap: 0 8pt }
  .halves > div { display: flex; flex-direction: column; min-width: 0 }
  .halves :is(table, .text) { flex: 1 }
  .values td:first-child { width: 42%; color: #4d5563 }
  .wide-values td:first-child { width: 22% }
  .text { padding: 1.6pt 4pt; border: .75pt solid #c4cad2 }
  .processes { font-size: 7.5pt }
  .processes :is(th, td) { padding: 1.6pt 3pt }
  .sign { margin: 0; table-layout: fixed }
  .sign th:first-child { width: 27% }
  .sign td { height: 22pt }
  .closing { break-inside: avoid }
  .closing p { margin: 4pt 0 }
  footer { break-before: avoid; margin-top: 5pt; font-size: 7pt; color: #667080 }
`

/** What the signatories declare, on one sheet with their signatures. */
export const statement = (tested: string, record: ProcedureRecord, signatures: Html): Html =>
  html`<div class="closing"><p>We certify that the statements in this record are correct and that the ${tested} were prepared, welded and tested in accordance with the requirements of ${codeOf(record).short}.</p>
    ${signatures}</div>`

/** A titled block; forms after ASME IX name the paragraph that it answers. */
export const section = (title: string, content: Value, record?: ProcedureRecord, clause?: string): Html =>
  html`<h2>${title}${record && clause && codeOf(record).id === 'asme' && html`<small>${clause}</small>`}</h2>${content}`

export const halves = (left: Html, right: Html): Html =>
  html`<div class="halves"><div>${left}</div><div>${right}</div></div>`

export const kv = (lines: readonly (Line | false | undefined)[], wide = false): Html =>
  html`<table class="values${wide && ' wide-values'}">${lines.map(
    line => line && line[1] !== undefined && html`<tr><td>${line[0]}</td><td>${line[1] || '—'}</td></tr>`,
  )}</table>`

/** "A106 Gr B · P-No 1 Gr 1" */
export const metalText = (metal: BaseMetalBlock = {}): string =>
  [metal.spec, pNoText(metal)].filter(Boolean).join(' · ')

interface ProcessColumn {
  label: string
  value: (row: ProcessRow) => string | undefined
}

const COLUMNS = (deposit: string): ProcessColumn[] => [
  { label: 'Process', value: row => row.process },
  { label: 'Type', value: row => row.type },
  { label: 'SFA', value: row => filler(row.filler)?.sfa },
  { label: 'AWS class', value: row => row.filler },
  { label: 'F-No', value: fNoOf },
  { label: 'A-No', value: row => filler(row.filler)?.a },
  { label: 'Size', value: row => row.size },
  { label: deposit, value: row => withInchMark(row.deposit) },
  { label: 'Current', value: row => row.current },
  { label: 'Amps', value: row => row.amps },
  { label: 'Volts', value: row => row.volts },
  { label: 'Travel (in/min)', value: row => row.speed },
  {
    label: 'Gas / flow',
    value: ({ gas, flow, transfer, flux }) => [gas, withUnit(flow, ' cfh'), transfer, flux].filter(Boolean).join(' · '),
  },
]

export function procTable(rows: readonly ProcessRow[], deposit: 'Max. deposit' | 'Deposit'): Html {
  const columns = COLUMNS(deposit)
  return html`<table class="processes"><thead><tr>${columns.map(({ label }) => html`<th>${label}</th>`)}</tr></thead>
    <tbody>${rows.map(row => html`<tr>${columns.map(({ value }) => cell(value(row)))}</tr>`)}</tbody></table>`
}

/** A range of figures is read in one line: 90-130. An empty cell shows that nothing is missing. */
const cell = (text = ''): Html => html`<td ${/^[\d.–-]{1,9}$/.test(text) && html`class="short"`}>${text || '—'}</td>`
