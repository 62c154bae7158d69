// The printed welder performance qualification.
import { type Html, html } from '../../../../base/page/html.ts'
import { signBlock } from '../../../../base/reports/window/report-page.ts'
import { fmtIn, withInchMark } from '../../../../trade/measures.ts'
import { codeOf } from '../../../../trade/welding-codes.ts'
import type { WpqRecord } from '../../common/records.ts'
import { welderRanges } from '../../common/welder-ranges.ts'
import { kv, type Line, metalText, section, statement, wbShell } from './page.ts'
import { couponText } from './pqr.ts'

/**
 * Prints the test first, then what it qualifies, then the results it rests on. The second section
 * comes from `limits`; the result rows depend on the test method. Empty strings stand in for
 * missing fields so that `kv` shows a dash and keeps the row.
 */
export function printedWpq(wpq: WpqRecord): string {
  const code = codeOf(wpq)
  const { coupon, stamp, welderName, method = '' } = wpq
  // Looks for a part of the word in any case, so "Radiographic" and "ULTRASONIC" both match. An
  // empty method does not, and the bends are printed.
  const byNde = /radio|ultra/i.test(method)
  // An examination by NDE has its two rows even when they are empty, whereas a bend without a
  // result gets no row. A bend of type "Root" with "Accept" and the remark "no cracks" reads "Root
  // test: Accept — no cracks" across its two cells.
  const tests: Line[] = byNde
    ? [
        ['Report no.', wpq.ndeReport ?? ''],
        ['Result', wpq.ndeResult ?? ''],
      ]
    : (wpq.bends ?? [])
        .filter(({ result }) => result)
        .map(({ type, result, remarks }) => [`${type} test`, [result, remarks].filter(Boolean).join(' — ')])
  return wbShell({
    record: wpq,
    title: 'Welder Performance Qualification',
    number: ['WPQ no.', wpq.number],
    meta: [
      ['Format', code.wpq],
      ['Welder stamp', stamp],
      ['Result', wpq.result || 'Testing'],
    ],
    body: html`${section(
      'Test',
      kv(
        [
          ['Welder name', welderName ?? ''],
          ['WPS followed', wpq.wps ?? ''],
          ['Date of test', wpq.date ?? ''],
          ['Coupon', [couponText(coupon), withInchMark(coupon.thk)].filter(Boolean).join(' × ')],
          ['Base metal', metalText(wpq.base)],
          ['Test position', wpq.position ?? ''],
          ['Progression', wpq.progression ?? ''],
          code.id === 'api1104'
            ? ['Qualification', wpq.multiple ? 'Multiple (butt and branch weld)' : 'Single']
            : ['Backing', wpq.backing === 'without' ? 'Without (open root)' : 'With'],
        ],
        true,
      ),
    )}
    ${section('Testing variables and qualification limits', limits(wpq), wpq, 'QW-350')}
    ${section(
      'Results',
      kv(
        [
          ['Visual examination', wpq.visual ?? ''],
          ['Test method', method],
          ...tests,
          ['Examined by', wpq.examiner ?? ''],
          ['Laboratory / test no.', wpq.lab ?? ''],
          ['Welding supervised by', wpq.witness ?? ''],
        ],
        true,
      ),
    )}
    ${statement(
      'test coupons',
      wpq,
      signBlock([
        ['Organization', wpq.company],
        ['Certified by', '', wpq.date],
      ]),
    )}`,
  })
}

/**
 * Each entry of `welderRanges` is used twice: for a row of figures in the table and for a line of
 * text below it, where the parts that are missing are skipped and the rest joined by semicolons.
 */
function limits(wpq: WpqRecord): Html {
  // Replaces the text in the four "qualified" columns when the test was rejected. Process, filler
  // and tested deposit stay as they are, since they tell what was welded. Undefined passes through
  // and becomes a dash in the cell.
  const qualified = (text: string | undefined) => (wpq.result === 'Rejected' ? 'None: rejected' : text)
  const ranges = welderRanges(wpq)
  return html`<table><thead><tr><th>Process</th><th>Filler</th><th>Deposit tested</th><th>F-No qualified</th><th>Thickness qualified</th><th>Diameter qualified</th><th>Positions qualified</th></tr></thead>
    <tbody>${ranges.map(
      ({ process, filler, f, fNo, deposit, layers, thickness, diameter, positions }) => html`<tr>
        <td>${process}</td><td class="short">${filler || '—'}</td><td>${fmtIn(deposit) || '—'}${layers && `, ${layers} layers`}</td>
        <td>${qualified(f.list?.join(', ') || fNo) || '—'}</td><td>${qualified(thickness?.text) || '—'}</td>
        <td>${qualified(diameter?.text) || '—'}</td><td>${qualified(positions.text) || '—'}</td></tr>`,
    )}</tbody></table>
    ${kv(
      ranges.map(
        ({ process, filler, f, backing, progression, gas, transfer, p }): Line => [
          `Limits of ${process} ${filler}`,
          [f.text, backing, progression, gas, transfer, p?.text].filter(Boolean).join('; '),
        ],
      ),
      true,
    )}`
}
