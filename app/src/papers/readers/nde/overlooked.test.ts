/*
 * Checks, one line at a time, what is told when a report says more than was read from it. The
 * helper toldOf passes the line through saidIn and overlooked and joins the rejects, the lacking
 * welds and the totals into one string, which is empty when nothing is told.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { overlooked, saidIn } from './overlooked.ts'

const known = ['W-1', 'W-2', 'W-3'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'ISO-1' }))

/** What is told of a line where W-1 was accepted and nothing else was read. */
function toldOf(line: string, ...results: [token: string, result: string][]): string {
  // The accepted W-1 makes the count of read welds 1 with none open, and each token serves as the
  // weld's id too.
  const read = [['W-1', 'Accept'], ...results].map(([token = '', result = '']) => ({ token, weldId: token, result }))
  const { rejects, welds, totals } = overlooked(saidIn({ text: `Drawing: ISO-1\n${line}` }, known), read)
  const rejected = rejects.map(({ welds: [weld] }) => `reject of ${weld?.weldNo ?? 'some weld'}`)
  return [...rejected, ...welds.map(({ weldNo }) => `lacks ${weldNo}`), ...totals.map(() => 'total')].join(', ')
}

// W-2 is told twice because its line has over two cells and so counts as a row as well.
test('a reject that no result came of is told, whatever its language and layout', () => {
  for (const [line, expected] of [
    ['Weld W-1 was found not acceptable due to undercut.', 'reject of W-1'],
    ['W-2   6"   crack   do naprawy', 'reject of W-2, lacks W-2'],
    ['Resultado:   ☐ Aceptado   ☒ Rechazado', 'reject of some weld'],
    ['Result: Rejected, crack of 4 mm', 'reject of some weld'],
  ] as const)
    assert.equal(toldOf(line), expected, line)
})

test('what only has the look of a reject accuses no report', () => {
  for (const line of [
    'ACC - Accepted, REJ - Rejected, RS - Reshoot',
    'Result:   ☐ Accept   ☐ Reject',
    'Weld No   Size   Accept   Reject   Remarks',
    'Rejectable indications: none',
    'Any linear indication shall be rejected.',
    'Rejected by: ______   Date: ______',
    'Client   Ridgeway Water   Order No   RW-5521',
    'A-B   W02   2.5   none',
    'A-B   2-3   2.5   none',
    'Welds examined: 1   Accepted: 1   Rejected: 0',
  ])
    assert.equal(toldOf(line), '', line)
  // With W-2 read as a reject, a line that names no weld may sum it up.
  assert.equal(toldOf('Remarks: one weld to be repaired and shot again', ['W-2', 'Reject']), '')
})

// 14 differs from the one weld read, while "1 thru 6" is a range and gives no count.
test('a total that differs from what was read is told, one of films is not', () => {
  for (const [line, expected] of [
    ['Welds examined: 14   Rejected: 2', 'total'],
    ['14 welds examined, 2 rejected', 'total'],
    ['Total Welds: 1   Rejected: 0', ''],
    ['Welds examined: 1 thru 6', ''],
    ['Welds: see list   Films examined: 24', ''],
    ['Total welds to date: 240', ''],
  ] as const)
    assert.equal(toldOf(line), expected, line)
})
