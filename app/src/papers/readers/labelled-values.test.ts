/*
 * Pins how values are read from a report's text by their labels: a missing or unreadable value
 * gives an empty string, not a neighbour's text.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { cleanName, labelled, labelledDate, NUMBERED, PERSON } from './labelled-values.ts'

test('takes the value behind a label, and never the next label', () => {
  const label = /\breport\s*no\b/i
  const cases: [string, string][] = [
    ['Report No.: RT-1023', 'RT-1023'],
    ['See report no. RT-1023.', 'RT-1023'],
    ['Report No: Date\nReport No. 77', '77'],
    ['Report No.:      Client: Northmoor Energy', ''],
    ['Report No.:  N/A', ''],
  ]
  for (const [text, value] of cases) assert.equal(labelled(text, label), value, text)
  assert.equal(labelled('Report No.      Page 2 of 9', label, NUMBERED), '')
  assert.equal(labelled('Technician: John Smith   Stamp 12', /technician/i, PERSON), 'John Smith')
  // In a table's heading the next column follows the label, and the name in the row below is not
  // taken.
  assert.equal(labelled('Technician   Level   Date\nJohn Smith   II', /technician/i, PERSON), '')
})

test('an unreadable date is not replaced by another on the page', () => {
  assert.equal(labelledDate('Exam date 31/02/2026\nCalibration date 04/08/2027', /\bdate/i), '')
  // An empty "Date:" is passed over for a later labelled date, whereas 31 February above yields
  // nothing although a valid date follows.
  assert.equal(labelledDate('Date:\nRev A\nDate   14 Mar 2026   Rev date 01/02/2020', /\bdate/i), '2026-03-14')
})

test('a name loses its qualifiers', () => {
  assert.equal(cleanName('Jane Roe Level II RT'), 'Jane Roe')
  assert.equal(cleanName('Jane Roe LEVEL II'), 'Jane Roe LEVEL')
})
