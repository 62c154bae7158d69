// What the forms of a PQR, a WPS and a welder test ask alike: base metals and processes.
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { filler } from '../../../trade/fillers.ts'
import { steelOf } from '../../../trade/steels.ts'
import { codeOf, PROCESSES } from '../../../trade/welding-codes.ts'
import type { BaseMetalBlock, ProcedureRecord, ProcessRow } from '../common/records.ts'
import { type Form, fields } from './form-fields.ts'

/**
 * The first of each pair is the value that is kept, the second the label on the screen. The forms
 * branch on 'asme', 'd11' and 'api1104' through codeOf(...).id, so a value changed here must
 * change in those comparisons too.
 */
export const CODE_CHOICES = [
  ['asme', 'ASME Section IX'],
  ['d11', 'AWS D1.1'],
  ['api1104', 'API 1104'],
] as const

export const PROCESS_TYPES = ['Manual', 'Semi-automatic', 'Machine', 'Automatic']
/**
 * The blank first choice lets the field stay unanswered. A combined test such as 3G+4G is one
 * value, not two.
 */
export const POSITION_CHOICES = ['', '1G', '2G', '3G', '4G', '5G', '6G', '3G+4G', '2G+5G']
export const PROGRESSION_CHOICES = ['', 'Uphill', 'Downhill', 'Not applicable']
/**
 * The result of a single test is kept as "Accept", while a whole record is kept as "Accepted"
 * (VERDICT_CHOICES). The two don't stand in for each other: supportBlock compares a PQR's result
 * with "Accepted".
 */
export const ACCEPT_CHOICES = ['', 'Accept', 'Reject']
/**
 * A record still being tested has the blank value, so it counts as not qualified wherever
 * "Accepted" is asked for.
 */
export const VERDICT_CHOICES = [
  ['', 'Testing'],
  ['Accepted', 'Accepted — qualified'],
  ['Rejected', 'Rejected'],
] as const

/**
 * The path names the branch of the record that the fields belong to: "base1" gives "base1.spec",
 * "base1.p" and so on. The block itself is read only to decide on the note under the
 * specification.
 */
export function baseBlock({ entry }: Form, path: string, title: string, block: BaseMetalBlock | undefined): Html {
  // A blank specification gets no note. A steel that is found but has no tensile strength counts
  // as unknown too, because the strengths then have to be typed in.
  const isUnknown = Boolean(block?.spec?.trim()) && !steelOf(block?.spec)?.uts
  return html`<h3>${title}</h3>${fields(
    entry(`${path}.spec`, 'Specification and grade', {
      list: 'materials',
      hint: 'e.g. A106 Gr B',
      derived: isUnknown && 'Not in the built-in list — enter P-No and strengths from the material specification.',
    }),
    entry(`${path}.p`, 'P-No'),
    entry(`${path}.g`, 'Group'),
    entry(`${path}.uts`, 'Min. tensile', { unit: 'ksi' }),
    entry(`${path}.smys`, 'Min. yield', { unit: 'ksi' }),
  )}`
}

/** A106 Gr B to A312 TP316L */
export const metalsText = (...blocks: (BaseMetalBlock | undefined)[]): string =>
  [...new Set(blocks.map(block => block?.spec).filter(Boolean))].join(' to ')

/**
 * With every option left out, a row asks the full set of questions and shows no note at the
 * deposit.
 */
interface RowOptions {
  /** A welder test asks only what qualifies the welder. */
  reduced?: boolean
  depositLabel?: string
  /** What the row's deposit qualifies, or what its PQR allows. */
  depositNote?: (row: ProcessRow, at: number) => string | undefined
}

/**
 * A row is known by its position alone, in its field paths and on its Remove button. The Add
 * button stands outside the rows, so a record with an empty list can still get its first process.
 */
export function procRows(form: Form, record: ProcedureRecord, given: RowOptions = {}): Html {
  return html`${record.processes.map((row, at) => procRow(form, record, row, at, given))}
    <p class="between"><button type="button" class="button small" data-act="wb-proc-add">Add a process</button></p>`
}

/**
 * The whole record is needed beside the row: its code decides on the API fields, and its number of
 * processes decides whether this row may be removed.
 */
function procRow({ entry }: Form, record: ProcedureRecord, row: ProcessRow, at: number, given: RowOptions): Html {
  const { reduced, depositLabel = 'Deposit thickness', depositNote } = given
  const path = `processes.${at}`
  const { process } = row
  const isApi = codeOf(record).id === 'api1104'
  const known = filler(row.filler)
  // An unrecognized filler leaves this without text. Text here proves that the filler was found,
  // which is why the API group can be read from it below without another check.
  const facts = known && `SFA ${known.sfa} · F-No ${known.f} · A-No ${known.a}`
  const full = !reduced
  // A condition that fails puts false in the place of its field. Remove appears only from two
  // processes on, so the form doesn't offer to take away the last one. The process decides the
  // rest: SAW asks for flux instead of gas, SMAW for neither, GMAW and FCAW also for the transfer
  // mode. A reduced GMAW row outside API 1104 thus asks for process, filler, F-No, deposit, layers
  // and transfer mode.
  return html`<h3 class="process-head"><span>Process ${at + 1}</span>${
    record.processes.length > 1 &&
    html`<button type="button" class="button small" data-act="wb-proc-rm" data-i="${at}">Remove</button>`
  }</h3>${fields(
    entry(`${path}.process`, 'Process', { choices: PROCESSES }),
    full && entry(`${path}.type`, 'Type', { choices: PROCESS_TYPES }),
    entry(`${path}.filler`, 'Filler (AWS class)', {
      list: `fillers-${process}`,
      hint: process === 'SMAW' ? 'E7018' : 'ER70S-2',
      derived: facts && `${facts}${isApi && known.api ? ` · API group ${known.api}` : ''}`,
    }),
    entry(`${path}.fNo`, 'F-No', { hint: known?.f }),
    isApi && entry(`${path}.fillerGroup`, 'API filler group', { hint: known?.api }),
    full && entry(`${path}.size`, 'Filler size', { unit: 'in' }),
    entry(`${path}.deposit`, depositLabel, { unit: 'in', derived: depositNote?.(row, at) }),
    entry(`${path}.layers`, 'Layers', { hint: 'e.g. 3' }),
    (process === 'GMAW' || process === 'FCAW') &&
      entry(`${path}.transfer`, 'Transfer mode', {
        choices: ['', 'Short circuit', 'Globular', 'Spray', 'Pulsed spray'],
      }),
    full && entry(`${path}.current`, 'Current / polarity', { choices: ['DCEN', 'DCEP', 'AC', 'Pulsed DC'] }),
    full && entry(`${path}.amps`, 'Amps', { hint: 'e.g. 90-130' }),
    full && entry(`${path}.volts`, 'Volts', { hint: 'e.g. 10-14' }),
    full && entry(`${path}.speed`, 'Travel speed', { unit: 'in/min' }),
    full &&
      process !== 'SMAW' &&
      process !== 'SAW' && [
        entry(`${path}.gas`, 'Shielding gas', { hint: 'e.g. Argon 100%' }),
        entry(`${path}.flow`, 'Flow', { unit: 'cfh' }),
      ],
    full && process === 'SAW' && entry(`${path}.flux`, 'Flux (AWS class / trade name)'),
  )}`
}

/** At the end of its row: a test that was added once too often would be missing its result for good. */
export const removeTest = (list: 'tension' | 'bends', at: number): Html =>
  removeButton('wb-row-rm', html`data-v="${list}" data-i="${at}"`)

/** Bend and nick-break tests. */
export function bendTable({ control }: Form, record: { bends?: object[] }, types: string[], addLabel: string): Html {
  // A record without bends shows the headings and the Add button only. The position of a test
  // makes both its paths ("bends.0.type") and the index on its removal button, so the two must
  // come from the same unfiltered list.
  return html`<div class="table-box"><table class="grid"><thead><tr><th>Type</th><th>Result</th><th>Remarks</th><th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${(record.bends ?? []).map(
        (_test, at) => html`<tr><td>${control(`bends.${at}.type`, 'Type', { choices: types })}</td>
          <td>${control(`bends.${at}.result`, 'Result', { choices: ACCEPT_CHOICES })}</td>
          <td>${control(`bends.${at}.remarks`, 'Remarks')}</td><td>${removeTest('bends', at)}</td></tr>`,
      )}</tbody></table></div>
    <p class="between"><button type="button" class="button small" data-act="wb-row-add" data-v="bends">${addLabel}</button></p>`
}
