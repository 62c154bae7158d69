/*
 * Checks the supplier rules without a window or database: scores, flags, the day of a bar, and the
 * heats a delivery adds. Two small builders fill in a few fields and cast the rest away, so a rule
 * that begins to read another field meets undefined here. The day is a constant, which keeps the
 * date comparisons independent of the clock.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { ReceivingRecord, SupplierRecord } from './records.ts'
import { newHeats, statusFrom, supplierFlags, supplierScores } from './suppliers.ts'

const today = '2026-06-15'

const supplier = (name: string, status: string, fields: Partial<SupplierRecord> = {}) =>
  ({ id: name, name, status, ...fields }) as SupplierRecord

const receipt = (name: string, result = 'Accepted', fields: Partial<ReceivingRecord> = {}) =>
  ({ id: 'r', projectId: 'p', ref: 'RI-001', supplier: name, result, ...fields }) as ReceivingRecord

test('only deliveries without a remark count as accepted', () => {
  const results = ['Accepted', 'Accepted', 'Accepted with remarks', 'Rejected'].map(result => receipt('Steel', result))
  const scoreOf = supplierScores(results, [{ supplier: 'Steel' }, {}])
  // Two of four are plainly "Accepted", so 100 * 2 / 4 gives 50; the NCR without a supplier counts
  // for nobody.
  assert.deepEqual(scoreOf({ name: 'Steel' }), { receipts: 4, rate: 50, ncrs: 1 })
  assert.deepEqual(scoreOf({ name: 'steel' }), { receipts: 0, rate: undefined, ncrs: 0 })
})

test('reviews, certificates and deliveries from the wrong supplier are found', () => {
  const told = (suppliers: SupplierRecord[], ...names: string[]) =>
    supplierFlags(
      suppliers,
      names.map(name => receipt(name)),
      today,
    ).map(({ severity, message }) => `${severity} ${message}`)
  assert.deepEqual(told([], 'Steel'), [])
  // A is conditional, which bars nothing, and the empty name is skipped. B has no `barredSince`,
  // so its bar holds for any day.
  assert.deepEqual(told([supplier('A', 'Conditional'), supplier('B', 'Suspended')], 'A', 'B', 'C', ''), [
    'high Receiving RI-001: B is suspended',
    'high Receiving RI-001: C is not on the approved supplier list',
  ])
  // A date equal to today is not past yet; one day earlier is.
  assert.deepEqual(told([supplier('A', 'Approved', { reviewDue: today, isoExpires: today })]), [])
  assert.deepEqual(told([supplier('A', 'Approved', { reviewDue: '2026-06-14', isoExpires: '2026-06-14' })]), [
    'info Supplier A: approval review was due 2026-06-14',
    'medium Supplier A: ISO 9001 certificate expired 2026-06-14',
  ])
  assert.deepEqual(told([supplier('A', 'Pending', { isoExpires: '2026-06-14' })]), [])
})

test('who is suspended years later delivered in good order before', () => {
  const suspended = supplier('B', 'Approved')
  Object.assign(suspended, statusFrom(suspended, 'Suspended', '2026-05-04'))
  // The second bar must keep the day of the first, or the delivery of 2026-05-04 would pass as
  // good.
  Object.assign(suspended, statusFrom(suspended, 'Not approved', today))
  const receipts = ['2024-03-01', '2026-05-04'].map(date => receipt('B', 'Accepted', { date, ref: date }))
  assert.deepEqual(
    supplierFlags([suspended], receipts, today).map(({ message }) => message),
    ['Receiving 2026-05-04: B is not approved'],
  )
  assert.equal(statusFrom(suspended, 'Approved', today).barredSince, '')
})

test('a delivery brings in the heats that the project lacks, a rejected one none', () => {
  const known = [{ id: 'm', projectId: 'p', heat: 'k-1' }]
  const heats = (result: string) =>
    newHeats(receipt('Steel', result, { heats: 'h-1; H-1\nh-2, K-1' }), known, today).map(({ heat }) => heat)
  // K-1 is missing because the register's "k-1" has the same key.
  assert.deepEqual(heats('Accepted with remarks'), ['H-1', 'H-2'])
  assert.deepEqual(heats('Rejected'), [])
})
