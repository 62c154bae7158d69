/*
 * Checks through `evaluate` that the limits of a WPS revision hold for the welds made to it, and
 * through `replacedBy` how the list of earlier revisions grows.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, weld, wps } from '../testing/records.ts'
import { evaluate } from './evaluate.ts'
import { replacedBy } from './wps-revisions.ts'

test('a weld is held against the revision of its WPS that it was made to', () => {
  const old = wps('WPS-1', { revision: '0', thkMax: '0.75' })
  // Revision 0 stays in `earlier` until 2026-05-01. So the 0.6 wall of March is held against 0.75
  // and passes, while that of 4 May is held against 0.5 and is found.
  const now = { ...old, ...replacedBy(old, '1', '2026-05-01'), revision: '1', thkMin: '0.04', thkMax: '0.5' }
  const thick = { thk: '0.6' }
  const welds = [
    weld('before', { ...thick, weldDate: '2026-03-02' }),
    weld('after', { ...thick, weldDate: '2026-05-04' }),
    weld('still to rev 0', { ...thick, weldDate: '2026-05-04', wps: 'WPS-1 Rev 0' }),
    weld('before, to limits that were corrected', { thk: '0.05', weldDate: '2026-03-02' }),
    weld('planned', { ...thick, weldDate: '' }),
  ]
  const found = evaluate(database({ wps: [now], welds }), 'p').filter(({ category }) => category === 'WPS')
  assert.deepEqual(
    found.map(({ message }) => message),
    ['Weld after: thickness 0.6" is outside WPS WPS-1 range 0.04"–0.5"'],
  )
  assert.deepEqual(replacedBy(now, '1'), {})
  assert.equal(replacedBy(now, '2').earlier?.length, 2)
})
