// The form of a welder performance test.

import { type Html, html } from '../../../base/page/html.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { steelOf } from '../../../trade/steels.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import { processNames } from '../common/process-rows.ts'
import type { WpqRecord } from '../common/records.ts'
import { type Form, fields } from './form-fields.ts'
import { COUPON_CHOICES } from './pqr-form.ts'
import { couponText } from './print/pqr.ts'
import {
  ACCEPT_CHOICES,
  bendTable,
  CODE_CHOICES,
  POSITION_CHOICES,
  PROGRESSION_CHOICES,
  procRows,
  VERDICT_CHOICES,
} from './shared-fields.ts'

/**
 * These texts are both kept and shown, and they differ from POSITION_CHOICES: "5G (fixed
 * horizontal)" here is "5G" there. A position chosen under API 1104 is therefore not among the
 * choices of the other codes, and the other way round.
 */
const API_POSITIONS = ['', '1G (rolled)', '5G (fixed horizontal)', '45° fixed (6G)']

/**
 * Each step gets a title, a one-line summary of what is filled in, and its fields. The summaries
 * drop blank parts before joining, so a test with the stamp AB and no name reads "AB" without a
 * stray dot. Only what qualifies the welder is asked of each process, through the reduced rows.
 */
export function wbWpqForm(form: Form, wpq: WpqRecord): Html {
  const { entry, step } = form
  // The code switches single questions: API 1104 asks for single or multiple qualification where
  // the others ask for backing, and only ASME asks for the backing gas.
  const code = codeOf(wpq).id
  const isApi = code === 'api1104'
  // Either the report fields or the bend table is shown, never both. The two names must match the
  // choices of "Test method" below letter for letter; a blank or other method brings up the bend
  // table. Switching only changes what is shown: nothing here clears the answers of the other
  // kind.
  const byNde = wpq.method === 'Radiography' || wpq.method === 'Ultrasonic'
  // The outside diameter is asked unless the coupon is plate, so also while no form has been
  // chosen. API 1104 lists the nick-break test first among its methods, but the bend table offers
  // the same four types under every code.
  return html`${step(
    'Welder and test',
    [wpq.stamp, wpq.welderName].filter(Boolean).join(' · '),
    fields(
      entry('code', 'Code', { choices: CODE_CHOICES }),
      entry('number', 'Test record no.'),
      entry('stamp', 'Welder stamp', { list: 'welderStamps' }),
      entry('welderName', 'Welder name'),
      entry('date', 'Date of test', { type: 'date' }),
      entry('wps', 'WPS followed', { list: 'wpsNumbers' }),
      entry('company', 'Organization'),
    ),
  )}
  ${step(
    'Test coupon',
    [couponText(wpq.coupon), withInchMark(wpq.coupon.thk), wpq.position].filter(Boolean).join(' · '),
    fields(
      entry('coupon.form', 'Coupon', { choices: COUPON_CHOICES }),
      wpq.coupon.form !== 'plate' && entry('coupon.od', 'Outside diameter', { unit: 'in' }),
      entry('coupon.thk', 'Thickness', { unit: 'in' }),
      entry('base.spec', 'Base metal', { list: 'materials' }),
      entry('base.p', 'P-No', { hint: steelOf(wpq.base?.spec)?.p }),
      entry('position', 'Test position', { choices: isApi ? API_POSITIONS : POSITION_CHOICES }),
      entry('progression', 'Progression', { choices: PROGRESSION_CHOICES }),
      isApi
        ? entry('multiple', 'Qualification', {
            choices: [
              ['', 'Single qualification'],
              ['yes', 'Multiple qualification (butt + branch, 6.625" OD or larger)'],
            ],
          })
        : entry('backing', 'Backing', {
            choices: [
              ['without', 'Without backing (open root)'],
              ['with', 'With backing'],
            ],
            derived: 'Of the first process. What is welded over it has backing.',
          }),
      code === 'asme' &&
        entry('backingGas', 'GTAW backing gas', {
          choices: [
            ['none', 'None'],
            ['inert', 'Inert gas backing'],
          ],
        }),
    ),
  )}
  ${step(
    'Processes and fillers',
    processNames(wpq.processes).join(' / '),
    procRows(form, wpq, { reduced: true }),
    'Deposit thickness is what this welder put in with each process. For ASME, a deposit of 1/2" or more with at least 3 layers qualifies unlimited thickness.',
  )}
  ${step(
    'Results',
    wpq.result,
    html`${fields(
      entry('visual', 'Visual examination', { choices: ACCEPT_CHOICES }),
      entry('method', 'Test method', {
        choices: isApi
          ? ['Nick-break and bends', 'Bend tests', 'Radiography', 'Ultrasonic']
          : ['Bend tests', 'Radiography', 'Ultrasonic'],
      }),
      byNde && [entry('ndeReport', 'Report no.'), entry('ndeResult', 'Result', { choices: ACCEPT_CHOICES })],
    )}
    ${!byNde && bendTable(form, wpq, ['Face', 'Root', 'Side', 'Nick-break'], 'Add test')}
    ${fields(
      entry('examiner', 'Examined by'),
      entry('lab', 'Laboratory / test no.'),
      entry('witness', 'Welding supervised by'),
      entry('result', 'Result', { choices: VERDICT_CHOICES }),
    )}`,
  )}`
}
