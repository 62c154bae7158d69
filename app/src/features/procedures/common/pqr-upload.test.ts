/*
 * Checks the way from the text of an uploaded PQR to a stored record. The text becomes a review
 * item, which then either updates an existing record in place or starts a new one. The tests share
 * the starting values and a helper that feeds in text alone, and each builds its own record.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { newPqr } from './new-papers.ts'
import { pqrFromReview, reviewItem, updateFromReview } from './pqr-upload.ts'

const start = { id: 'new', number: 'PQR-001', date: '2026-05-01', company: 'Northern Pipe' }

const read = (text: string) => reviewItem({ file: 'pqr.pdf', stored: 'pqr/x-pqr.pdf', kind: '', text })

test('a document that tells little changes little in the record of its number', () => {
  const record = { ...newPqr(start, 'cs-plate-fcaw'), result: 'Accepted' as const, lab: 'Fenwick & Dale' }
  // The update changes the record itself, so the comparison needs a deep copy taken beforehand.
  const before = structuredClone(record)
  updateFromReview(record, read('PQR No. PQR-001\nBackup gas: none\nPreheat Temp.   75 °F'))
  assert.deepEqual(record, { ...before, preheat: '75', doc: 'pqr/x-pqr.pdf', docName: 'pqr.pdf', source: 'pqr.pdf' })
})

test('read rows replace stored ones, but keep what only the record knows of a process', () => {
  const record = newPqr(start, 'cs-pipe')
  const item = read('PQR No. PQR-001')
  // Stands for rows filled in at review, as the text names no process. Amps and gas are not among
  // them and must survive from the template.
  Object.assign(item.rows[0]!, { process: 'TIG', filler: 'ER70S-6', deposit: '0.15' })
  updateFromReview(record, item)
  assert.equal(record.processes.length, 1)
  const { process, filler, fNo, deposit, amps, gas } = record.processes[0]!
  assert.deepEqual([process, filler, fNo, deposit, amps, gas], ['GTAW', 'ER70S-6', '6', '0.15', '90-130', 'Argon 100%'])
})

test('a new record has the defaults of its own, and what the material library knows', () => {
  // The number in the document wins over the one in `start`; the tensile strength of 60 is not in
  // the text and has to come from the library.
  const pqr = pqrFromReview(read('PQR No. FS-31\nMaterial Spec.   SA-106   Type or Grade   B'), start)
  assert.deepEqual([pqr.number, pqr.pwht, pqr.processes.length, pqr.tension?.length], ['FS-31', 'None', 1, 2])
  assert.equal(pqr.base1.uts, '60')
})

test('the position or the metal tells whether a plate or a pipe was welded', () => {
  // 2G fits plate and pipe alike, so the metal decides, and without one the form stays empty.
  const formOf = (text: string) => read(`PQR No. FS-31\n${text}`).data.coupon.form
  assert.equal(formOf('Position   3G uphill\nThickness of test coupon   0.375 in.'), 'plate')
  assert.equal(formOf('Position   6G'), 'pipe')
  assert.equal(formOf('Position   2G\nMaterial Spec.   SA-516   Type or Grade   70'), 'plate')
  assert.equal(formOf('Position   2G'), '')
})
