/*
 * Checks how notice hours, planned times, warnings and the party to attend are worked out from
 * inspection requests and ITP rows. The requests come from one builder, whose defaults are an
 * open, unsent hydrotest at 9:30 with a 24 h notice, so a case names just the fields that it
 * varies. The present moment is passed in as text, so no result depends on the clock.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { InspectionRequest, ItpRow } from './records.ts'
import { isShortNotice, isSoon, noticeHrs, partyPoint, plannedAt, requestFlags } from './requests.ts'

const request = (fields: Partial<InspectionRequest> = {}): InspectionRequest => ({
  id: 'r',
  projectId: 'p',
  ref: 'IR-001',
  rowId: '',
  activity: 'Hydrotest',
  point: 'Client H',
  date: '2026-05-04',
  time: '9:30',
  location: '',
  notice: '24 h',
  status: 'Requested',
  attendee: '',
  result: '',
  notes: '',
  created: '',
  ...fields,
})

test('the notice that an ITP asks for, however it is written', () => {
  // A working day counts 24 hours like any other, so 5 working days give 120; a number written in
  // words gives undefined.
  const notices = {
    '24 h': 24,
    '2 days': 48,
    '3 wd': 72,
    '1.5 d': 36,
    '5 working days (§4.6)': 120,
    '5 business days': 120,
    '10 calendar days': 240,
    'two days': undefined,
    '': undefined,
    '5 Werktage': 120,
    '3 dni robocze': 72,
    '48 Std.': 48,
  }
  for (const [notice, hours] of Object.entries(notices)) assert.equal(noticeHrs(notice), hours, notice)
})

test('times are those of the user, and a request is late only once its time has come', () => {
  assert.equal(plannedAt(request()), '2026-05-04T09:30')
  assert.equal(plannedAt(request({ time: '7.05' })), '2026-05-04T07:05')
  assert.equal(plannedAt(request({ time: 'noon' })), '2026-05-04T00:00')
  assert.equal(plannedAt(request({ date: '' })), undefined)
  // Sent at 10:00 the day before leaves 23.5 hours, less than the 24 asked for; 09:00 leaves 24.5.
  assert.deepEqual(
    [isShortNotice(request({ sentAt: '2026-05-03T10:00' })), isShortNotice(request({ sentAt: '2026-05-03T09:00' }))],
    [true, false],
  )
  assert.deepEqual(
    ['2026-05-03', '2026-05-04', '2026-05-18', '2026-05-19'].map(date => isSoon({ date }, '2026-05-04')),
    [false, true, true, false],
  )

  const flags = (now: string, fields = {}) => requestFlags([request(fields)], now).map(({ severity }) => severity)
  assert.deepEqual(flags('2026-05-03T09:00'), [])
  // The planned time is past but its day is not, so the missing result is not yet flagged.
  assert.deepEqual(flags('2026-05-04T23:00'), ['medium'])
  assert.deepEqual(flags('2026-05-05T00:10'), ['medium', 'info'])
  assert.deepEqual(flags('2026-05-05T00:10', { sentAt: '2026-05-01T08:00' }), ['info'])
  assert.deepEqual(flags('2026-05-05T00:10', { status: 'Cancelled' }), [])
})

test('a hold of the third party comes before a witness point of the client', () => {
  const point = (client: string, tpi: string) => partyPoint({ client, tpi } as ItpRow)
  assert.deepEqual(
    [point('H', 'H'), point('W', 'H'), point('W', 'W'), point('R', 'W')],
    ['Client H', 'TPI H', 'Client W', undefined],
  )
})
