/*
 * Runs `takeReadNcrs` on a small list and looks at the changed list and at the counts of added and
 * updated NCRs. The cases cover a known NCR that is completed, one that is closed, and new ones
 * with gaps.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { type NcrRecord, newNcr } from './ncrs.ts'
import { type ReadNcr, takeReadNcrs } from './read-ncrs.ts'

const CLOSED = newNcr({
  id: 'a',
  projectId: 'p',
  ref: 'NCR-004',
  date: '2026-03-01',
  due: '2026-03-31',
  title: 'Crack',
  status: 'Closed',
  closedDate: '2026-03-20',
})

function take(...read: Partial<ReadNcr>[]) {
  // The function changes records in place, so each run gets a copy of `CLOSED`. NCR-090 belongs to
  // another project and must not affect matching or numbering.
  const ncrs: NcrRecord[] = [{ ...CLOSED }, newNcr({ id: 'b', projectId: 'other', ref: 'NCR-090' })]
  const made = takeReadNcrs(
    read.map(ncr => ({ status: '', ...ncr })),
    ncrs,
    { projectId: 'p', today: '2026-05-10', newId: () => `new-${ncrs.length}`, dueFrom: date => `after ${date}` },
  )
  return { ncrs, added: made.added.length, updated: made.updated.length }
}

test('a form that comes again completes its NCR, and neither reopens nor moves it', () => {
  // The number matches despite its lower case. The invalid date, the empty due day and "Open" are
  // all dropped, which leaves only the cause.
  const { ncrs, added, updated } = take({ ref: 'ncr-004', status: 'Open', date: 'unknown', due: '', cause: 'Wet rods' })
  assert.deepEqual([added, updated], [0, 1])
  assert.deepEqual(ncrs[0], { ...CLOSED, cause: 'Wet rods' })
})

test('an older copy never opens a closed NCR again, one that says so does', () => {
  assert.deepEqual(take({ ref: 'NCR-004', status: 'Awaiting client' }).ncrs[0], CLOSED)
  const { ncrs } = take({ ref: 'NCR-004', status: 'Open', isReopened: true })
  assert.deepEqual(ncrs[0], { ...CLOSED, status: 'Open', closedDate: '' })
})

test('new NCRs get what their forms leave open; a scan beside the original is one NCR', () => {
  // The second form finds the NCR that the first has just added, and is not counted as updated.
  // The third has no number and gets the next one, NCR-011.
  const { ncrs, added, updated } = take(
    { ref: 'NCR-010', title: 'Undercut', date: '2026-05-02' },
    { ref: 'NCR-010', weldNo: 'W-7' },
    { ref: '', title: 'Porosity', status: 'Closed' },
  )
  assert.deepEqual([added, updated], [2, 0])
  assert.deepEqual(
    ncrs
      .slice(2)
      .map(({ ref, title, weldNo, date, due, status, closedDate }) => [
        ref,
        title,
        weldNo,
        date,
        due,
        status,
        closedDate,
      ]),
    [
      ['NCR-010', 'Undercut', 'W-7', '2026-05-02', 'after 2026-05-02', 'Open', ''],
      ['NCR-011', 'Porosity', '', '2026-05-10', 'after 2026-05-10', 'Closed', '2026-05-10'],
    ],
  )
})
