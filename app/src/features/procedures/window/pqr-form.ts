// The form of a procedure qualification record: what was welded and how its tests went.
import { html } from '../../../base/page/html.ts'
import { fmtIn, withInchMark } from '../../../trade/measures.ts'
import { type CodeId, codeOf } from '../../../trade/welding-codes.ts'
import { leastTensile, tensionOk, wbUts } from '../common/coupon-tests.ts'
import { wpsFromPqr } from '../common/pqr-ranges.ts'
import { processNames } from '../common/process-rows.ts'
import type { PqrRecord } from '../common/records.ts'
import { type Form, fields } from './form-fields.ts'
import { couponText } from './print/pqr.ts'
import { baseText } from './ranges.ts'
import {
  baseBlock,
  bendTable,
  CODE_CHOICES,
  metalsText,
  POSITION_CHOICES,
  PROGRESSION_CHOICES,
  procRows,
  removeTest,
  VERDICT_CHOICES,
} from './shared-fields.ts'

/**
 * Draws the PQR form as a run of steps, each with a title, a one-line summary of what is filled
 * in, and its fields. Fields are bound by path, such as coupon.thk, through the entry and control
 * functions of the form it is given. The ranges are worked out from the record on each draw and
 * shown as notes beside the thickness and deposit fields that they follow from. The tension table
 * judges its rows with the same passTag that the review of uploaded PQRs uses.
 */
export function wbPqrForm(form: Form, pqr: PqrRecord) {
  const { entry, step } = form
  const code = codeOf(pqr).id
  // Anything but plate counts as pipe, a blank choice included, so the diameter field is there
  // until plate is picked.
  const isPipe = pqr.coupon.form !== 'plate'
  // Before the coupon is filled in there may be no ranges. The empty list lets the lookup by row
  // number below give undefined, and so no note.
  const { base, deposit = [] } = wpsFromPqr(pqr).ranges
  // Empty text comes back as it is, so a field without a range gets no note instead of a bare
  // "Qualifies".
  const qualifies = (text: string) => text && `Qualifies ${text}`
  // Blank values are filtered out of the summaries before they are joined, so no stray separators
  // appear. Fields for one code, such as the toughness and single pass questions of ASME, hang on
  // a condition that leaves false in the list for the others.
  return html`${step(
    'Code and record',
    [pqr.number, pqr.date].filter(Boolean).join(' · '),
    fields(
      entry('code', 'Code', { choices: CODE_CHOICES }),
      entry('number', 'PQR number'),
      entry('date', 'Date welded', { type: 'date' }),
      entry('company', 'Company'),
      entry('wpsPrelim', 'Preliminary WPS followed', { list: 'wpsNumbers' }),
      entry('welder', 'Welder (stamp)', { list: 'welderStamps' }),
    ),
  )}
  ${step(
    'Base metals',
    metalsText(pqr.base1, pqr.base2),
    html`${baseBlock(form, 'base1', 'Base metal 1', pqr.base1)}${baseBlock(form, 'base2', 'Base metal 2', pqr.base2)}`,
    'Pick the specification and Tolvex fills in P-No, group and strengths.',
  )}
  ${step(
    'Test coupon and joint',
    [couponText(pqr.coupon), withInchMark(pqr.coupon.thk)].filter(Boolean).join(' × '),
    fields(
      entry('coupon.form', 'Coupon', { choices: COUPON_CHOICES }),
      isPipe && entry('coupon.od', 'Outside diameter', { unit: 'in' }),
      entry('coupon.thk', 'Thickness T', { unit: 'in', derived: qualifies(baseText(base)) }),
      entry('coupon.joint', 'Joint / groove'),
      entry('coupon.backing', 'Backing'),
      entry('coupon.rootGap', 'Root opening'),
      entry('coupon.land', 'Root face'),
    ),
  )}
  ${step(
    'Processes and filler metals',
    processNames(pqr.processes).join(' / '),
    procRows(form, pqr, { depositNote: (_row, at) => qualifies(withUpTo(deposit[at]?.max)) }),
    'One row per process — for example GTAW root, then SMAW fill and cap. Deposit thickness is what each process put in.',
  )}
  ${step(
    'Position, heat and gas',
    [pqr.position, pqr.progression, pqr.pwht && `PWHT ${pqr.pwht}`].filter(Boolean).join(' · '),
    fields(
      entry('position', 'Test position', { choices: POSITION_CHOICES }),
      entry('progression', 'Progression', { choices: PROGRESSION_CHOICES }),
      entry('preheat', 'Preheat used', { unit: '°F' }),
      entry('interpass', 'Max. interpass', { unit: '°F' }),
      entry('pwht', 'PWHT', {
        derived:
          code === 'asme' &&
          'Above the upper transformation temperature (e.g. normalizing) limits the WPS to 1.1T (QW-407.4)',
      }),
      entry('backingGas', 'Backing (purge) gas'),
      code === 'api1104' && entry('timeBetween', 'Max. time root to hot pass'),
      code === 'asme' && [
        entry('toughness', 'Toughness (impact) testing', {
          choices: [
            ['', 'Not required'],
            ['yes', 'Required'],
          ],
        }),
        entry('singlePassOver12', 'Any single pass thicker than 1/2"', {
          choices: [
            ['', 'No'],
            ['yes', 'Yes'],
          ],
          derived: 'Limits the WPS to 1.1T (QW-403.9)',
        }),
      ],
    ),
  )}
  ${step(
    'Test results',
    pqr.result,
    html`${tensionTable(form, pqr)}
      <h3>Bend tests</h3>
      ${bendTable(form, pqr, ['Face', 'Root', 'Side'], 'Add bend test')}
      ${fields(
        entry('otherTests', 'Other tests (toughness, macro, nick-break, hardness)', { type: 'textarea', wide: true }),
        entry('lab', 'Testing laboratory'),
        entry('labReport', 'Lab report no.'),
        entry('witness', 'Welding witnessed by'),
        entry('result', 'Result', { choices: VERDICT_CHOICES }),
      )}`,
    'Enter the lab results; UTS and pass/fail are worked out for you.',
  )}`
}

/**
 * The review of uploaded PQRs offers the same choices. The value plate is compared literally in
 * both places to decide on the outside diameter, so it cannot be renamed here alone.
 */
export const COUPON_CHOICES = [
  ['pipe', 'Pipe'],
  ['plate', 'Plate'],
] as const

/**
 * Just a missing maximum gives empty text; a maximum of 0 would still be written out.
 */
const withUpTo = (max: number | undefined): string => (max === undefined ? '' : `up to ${fmtIn(max)}`)

/**
 * Rows are addressed by position: the second test is numbered 2 but bound to tension.1, and its
 * removal button carries the same index. After a removal the later rows move up, so the table has
 * to be drawn again for its paths to fit.
 */
function tensionTable({ control }: Form, pqr: PqrRecord) {
  // One minimum for the whole PQR, shown in the heading and used for each row's verdict.
  const least = leastTensile(pqr)
  // Strength is rounded to two places for the cell alone, while passTag gets the full value:
  // 69.996 prints as 70.00 but is handed on as 69.996. A test without a strength leaves its cell
  // empty.
  return html`<h3>Tension tests${least !== undefined && ` · minimum ${least} ksi`}</h3>
    <div class="table-box"><table class="grid">
      <thead><tr><th>#</th><th>Width (in)</th><th>Thk (in)</th><th>Max load (lb)</th><th class="number">UTS (ksi)</th><th>Break in</th><th><span class="unseen">Verdict</span></th><th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${(pqr.tension ?? []).map(
        (test, at) => html`<tr><td>${at + 1}</td>
          <td>${control(`tension.${at}.width`, 'Width')}</td><td>${control(`tension.${at}.thk`, 'Thickness')}</td>
          <td>${control(`tension.${at}.load`, 'Ultimate load')}</td><td class="number">${wbUts(test)?.toFixed(2)}</td>
          <td>${control(`tension.${at}.breakIn`, 'Break in', { choices: ['', 'Weld', 'Base metal', 'HAZ'] })}</td>
          <td>${passTag(wbUts(test), least, test.breakIn, codeOf(pqr).id)}</td><td>${removeTest('tension', at)}</td></tr>`,
      )}</tbody></table></div>
    <p class="between"><button type="button" class="button small" data-act="wb-row-add" data-v="tension">Add tension test</button></p>`
}

/** Of a tension test; nothing without a strength, or without a minimum to hold it against. */
export function passTag(uts: number | undefined, least: number | undefined, breakIn?: string, code?: CodeId) {
  // Three outcomes: true, false, or undefined when the test cannot be judged. Where it broke and
  // the code are passed along, because the strength need not settle the verdict alone.
  const passed = tensionOk(uts, least, breakIn, code)
  // Compared with undefined and not tested for truth, since a failed test is false and its Fail
  // tag would vanish.
  return passed !== undefined && html`<span class="tag ${passed ? 'good' : 'bad'}">${passed ? 'Pass' : 'Fail'}</span>`
}
