/*
 * Runs one small set of records through `costOfQuality` and checks the month sums, the causes and
 * the weld counts together. The period is two months up to 2026-05-31, so the records dated
 * February 2026 and May 2025 must leave no trace. Sums are compared rounded, causes to the cent.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { NcrRecord } from '../../ncrs/common/ncrs.ts'
import { weld } from '../../welding/testing/records.ts'
import { costOfQuality, defaultRates } from './cost.ts'
import type { AuditRecord } from './records.ts'

test('costs fall on the month of their record, at the rates of the project', () => {
  // Only the fields that matter to a case are given. `raisedBy` is preset because the search for
  // the client's name reads it on each NCR.
  const ncr = (values: Partial<NcrRecord>) => ({ raisedBy: 'QC', ...values }) as NcrRecord
  const { months, causes, examined, accepted } = costOfQuality(
    {
      welds: [
        weld(1, { visual: 'Accept', visualDate: '2026-05-02' }),
        // Without a rate of its own, a method costs what RT costs.
        weld(2, { ndeSelected: true, ndeMethod: 'VT', ndeResult: 'Reject', ndeDate: '2026-04-30' }),
        weld(3, { exams: [{ method: 'VT', result: 'Accept', report: '', date: '2026-05-01' }] }),
        weld(4, { ndeSelected: true, ndeMethod: 'ut', ndeResult: 'Accept', ndeDate: '2026-02-28' }),
      ],
      testPacks: [],
      welders: [{ id: 'w', stamp: 'A', name: '', company: '', quals: [{ process: 'GTAW', qualDate: '2026-05-31' }] }],
      audits: [{ planned: '2026-04-01', status: 'Cancelled' } as AuditRecord],
      ncrs: [
        ncr({ date: '2026-05-03', raisedBy: "Client's QA lead", cost: '2.000 €', hours: '8' }),
        ncr({ date: '2026-05-04', causeCat: 'Supplier', cost: '100,00 €', hours: '1,5 h' }),
        ncr({ date: '2026-05-05', causeCat: 'Supplier', cost: 'n/a' }),
        ncr({ date: '2025-05-05', cost: '9' }),
      ],
    },
    defaultRates(),
    2,
    '2026-05-31',
  )
  // `Object.values` follows the order of the categories: prevention, appraisal, internal,
  // external.
  const whole = months.map(({ month, costs }) => [month, ...Object.values(costs).map(Math.round)])
  // April: 1200 for the audit by its planned day, whatever its status; 150 for the VT exam at the
  // RT rate; 4 × 65 + 150 = 410 for the repair. May: 10 / 60 × 85 = 14.17 for the visual, and 2520
  // + 197.5 for the NCRs.
  assert.deepEqual(whole, [
    ['2026-04', 1200, 150, 410, 0],
    ['2026-05', 450, 14, 0, 2718],
  ])
  // 2000 + 8 × 65 = 2520, and 100 + 1.5 × 65 = 197.5. "n/a" adds nothing to the cost but still
  // counts as an NCR.
  assert.deepEqual(causes, [
    { cause: 'Not set', count: 1, cost: 2520 },
    { cause: 'Supplier', count: 2, cost: 197.5 },
  ])
  assert.deepEqual([examined, accepted], [1, 0])
})
