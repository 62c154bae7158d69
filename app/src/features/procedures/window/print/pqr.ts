// The printed procedure qualification record.
import { type Html, html } from '../../../../base/page/html.ts'
import { signBlock } from '../../../../base/reports/window/report-page.ts'
import { fmtIn, withInchMark } from '../../../../trade/measures.ts'
import { num } from '../../../../trade/typed-values.ts'
import { codeOf } from '../../../../trade/welding-codes.ts'
import { leastTensile, sectionOf, tensionOk, wbUts } from '../../common/coupon-tests.ts'
import { wpsFromPqr } from '../../common/pqr-ranges.ts'
import type { PqrRecord } from '../../common/records.ts'
import { baseText, withUnit } from '../ranges.ts'
import { halves, kv, metalText, procTable, section, statement, wbShell } from './page.ts'

/**
 * Lays the record out block by block and gives it to `wbShell`. Optional fields fall back to an
 * empty string because `kv` drops a row whose value is undefined but prints a dash for an empty
 * one, so a blank field still shows on the form. The hot pass row works the other way: for codes
 * other than API 1104 it is `false` and leaves no row. The clauses given to `section` show up on
 * ASME forms alone.
 */
export function printedPqr(pqr: PqrRecord): string {
  const code = codeOf(pqr)
  // The coupon has to be there, as its thickness and form are read without a check.
  const { coupon } = pqr
  return wbShell({
    record: pqr,
    title: 'Procedure Qualification Record',
    number: ['PQR no.', pqr.number],
    meta: [
      ['Format', code.pqr],
      ['Date welded', pqr.date],
      ['WPS followed', pqr.wpsPrelim],
      ['Result', pqr.result || 'Testing'],
    ],
    body: html`${halves(
      section(
        'Base metals',
        kv([
          ['Base metal 1', metalText(pqr.base1)],
          ['Base metal 2', metalText(pqr.base2)],
          ['Coupon', couponText(coupon)],
          ['Coupon thickness', withInchMark(coupon.thk)],
        ]),
        pqr,
        'QW-403',
      ),
      section(
        'Joint',
        kv([
          ['Joint', coupon.joint ?? ''],
          ['Backing', coupon.backing ?? ''],
          ['Root opening', coupon.rootGap ?? ''],
          ['Root face', coupon.land ?? ''],
        ]),
        pqr,
        'QW-402',
      ),
    )}
    ${section(
      'Filler metals and electrical characteristics (actual values)',
      procTable(pqr.processes, 'Deposit'),
      pqr,
      'QW-404, QW-409',
    )}
    ${halves(
      section(
        'Position and heat',
        kv([
          ['Position', pqr.position ?? ''],
          ['Progression', pqr.progression ?? ''],
          ['Preheat', withUnit(pqr.preheat, '°F')],
          ['Interpass max.', withUnit(pqr.interpass, '°F')],
          ['PWHT', pqr.pwht || 'None'],
          ['Backing gas', pqr.backingGas ?? ''],
          code.id === 'api1104' && ['Max. time root to hot pass', pqr.timeBetween ?? ''],
        ]),
        pqr,
        'QW-405 to QW-408',
      ),
      section('Qualified ranges', qualifiedRanges(pqr)),
    )}
    ${tensionTests(pqr)}${sideBySide(bendTests(pqr), otherTests(pqr))}
    ${section(
      'Testing',
      html`${kv(
        [
          ['Organization', pqr.company ?? ''],
          ['Testing laboratory', pqr.lab ?? ''],
          ['Welding witnessed by', pqr.witness ?? ''],
        ],
        true,
      )}${halves(kv([['Welder stamp', pqr.welder ?? '']]), kv([['Lab report no.', pqr.labReport ?? '']]))}`,
    )}
    ${statement('test welds', pqr, signBlock([['Certified by (manufacturer / contractor)'], ['Witness / inspector']]))}`,
  })
}

/** "Pipe 6.625" OD" */
export const couponText = ({ form, od }: PqrRecord['coupon']): string =>
  form === 'plate' ? 'Plate' : `Pipe ${od ? `${withInchMark(od)} OD` : ''}`.trim()

/**
 * Works the ranges out anew from the test through `wpsFromPqr` at each print. Rows that are
 * `false` or have an undefined text vanish in `kv`, so a range that the code does not limit takes
 * up no line, while base metals without a text still show a dash.
 */
function qualifiedRanges(pqr: PqrRecord): Html {
  // Comes before the calculation, so that a rejected test prints one line and no figures that
  // someone could weld by.
  if (pqr.result === 'Rejected') return kv([['Thickness', 'None: the test was rejected']])
  // `deposit` gives one line for each of its entries, none if it is absent; `p` is preferred to
  // `material` for the base metals.
  const { base, deposit = [], p, material, filler, positions, diameter, direction, preheatMin } = wpsFromPqr(pqr).ranges
  return kv([
    ['Thickness', baseText(base)],
    ...deposit.map(({ row, max }) => [`${row.process} deposit max.`, fmtIn(max)] as const),
    ['Base metals', (p ?? material)?.text ?? ''],
    filler && ['Filler', filler.text],
    // Under ASME IX they matter only to impact tests.
    (codeOf(pqr).id !== 'asme' || pqr.toughness) && ['Positions', positions?.text],
    diameter && ['Pipe diameter', diameter.text],
    direction && ['Direction', direction.text],
    ['Min. preheat', withUnit(preheatMin?.toString(), '°F')],
  ])
}

/**
 * Prints the specimens that have a load or a strength, each judged against the same minimum. A
 * verdict of undefined from `tensionOk` leaves the result cell blank instead of calling the
 * specimen failed. Without such a specimen it returns `false`, and the heading goes as well.
 */
function tensionTests(pqr: PqrRecord): Html | false {
  // The position is taken before the filter, so a specimen keeps its number from the record: with
  // the first and third filled in, the rows read 1 and 3. A load that is filled in decides; the
  // strength counts only when the load is empty.
  const tests = (pqr.tension ?? [])
    .map((test, at) => ({ test, at }))
    .filter(({ test }) => num(test.load || test.uts) !== undefined)
  const least = leastTensile(pqr)
  return (
    tests.length > 0 &&
    section(
      'Tension tests',
      html`<table><thead><tr><th>#</th><th>Width</th><th>Thickness</th><th>Area (in²)</th><th>Ultimate load (lb)</th><th>UTS (ksi)</th><th>Break</th><th>Result</th></tr></thead>
        <tbody>${tests.map(({ test, at }) => {
          const uts = wbUts(test)
          const passed = tensionOk(uts, least, test.breakIn, codeOf(pqr).id)
          return html`<tr><td>${at + 1}</td><td>${withInchMark(test.width)}</td><td>${withInchMark(test.thk)}</td>
            <td>${sectionOf(test)?.toFixed(3)}</td><td>${test.load}</td><td>${uts?.toFixed(2)}</td><td>${test.breakIn}</td>
            <td>${passed === undefined ? '' : passed ? 'Acceptable' : 'Not acceptable'}</td></tr>`
        })}</tbody></table>`,
      pqr,
      'QW-150',
    )
  )
}

/**
 * Bends without a result are left out. `false` instead of an empty table tells `sideBySide` to
 * give the whole width to the other block.
 */
function bendTests(pqr: PqrRecord): Html | false {
  const tests = (pqr.bends ?? []).filter(({ result }) => result)
  return (
    tests.length > 0 &&
    section(
      'Guided bend tests',
      html`<table><thead><tr><th>Type</th><th>Result</th><th>Remarks</th></tr></thead>
        <tbody>${tests.map(({ type, result, remarks }) => html`<tr><td>${type}</td><td>${result}</td><td>${remarks}</td></tr>`)}</tbody></table>`,
      pqr,
      'QW-160',
    )
  )
}

/**
 * Text of nothing but spaces counts as none. `Boolean` turns undefined or an empty string into the
 * plain `false` that `sideBySide` expects.
 */
const otherTests = ({ otherTests: text }: PqrRecord): Html | false =>
  Boolean(text?.trim()) && section('Other tests', html`<div class="pre text">${text}</div>`)

/**
 * Two blocks share the width, a single one takes all of it, and with neither the result is
 * `false`, so no empty grid is printed.
 */
const sideBySide = (left: Html | false, right: Html | false): Html | false =>
  left && right ? halves(left, right) : left || right
