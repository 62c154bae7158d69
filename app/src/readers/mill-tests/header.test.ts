/*
 * Runs short certificate texts through headerOf and compares one field of each result, so labels,
 * number formats and date order are checked together without a page layout.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { headerOf } from './header.ts'

test('the number, order, date and maker of a certificate', () => {
  // Each case is field, text, expected value. 03/05/2024 stays month first because neither part
  // exceeds 12; 13/05/2024 turns day first by its 13, and the word "Datum" does so for 05/03/2024.
  const cases: [keyof ReturnType<typeof headerOf>, string, string][] = [
    ['certNo', 'Certificate No.: N/A\nMTR No. C-881.', 'C-881'],
    ['certNo', 'Certificate No.   Date\nTest report number 4471', '4471'],
    ['certNo', 'Certificate No. / Zeugnis-Nr.: 2024-118', '2024-118'],
    ['certNo', 'Zeugnis-Nr. / Certificate No.   A03    0004711/24', '0004711/24'],
    ['poNo', 'Purchase Order: PO 4102', '4102'],
    ['poNo', 'Sales Order No. 8871\nCust. P.O. No: HA-77', 'HA-77'],
    ['poNo', 'Contract No. K-12', 'K-12'],
    ['date', 'Date: 03/05/2024', '2024-03-05'],
    ['date', 'Date: 13/05/2024', '2024-05-13'],
    ['date', 'Datum: 05/03/2024', '2024-03-05'],
    ['date', 'Date: 2024-13-05\nIssue date 5-Mar-2024', '2024-03-05'],
    ['manufacturer', 'Certificate No.: C-881   Manufacturer: Nordhavel Tubular', 'Nordhavel Tubular'],
    ['manufacturer', 'Mill:    PO No: 4102', ''],
    ['manufacturer', 'TARNWOOD STEEL CORP   Page 1\nCustomer: Caldren Pipe Inc', 'TARNWOOD STEEL CORP'],
    [
      'manufacturer',
      'Sold to Caldren Pipe Inc\nMILL TEST\nEastmere Forge LLC - Mill Test Report',
      'Eastmere Forge LLC',
    ],
  ]
  // The first mismatch throws and ends the loop, so the message names the field and text that
  // failed.
  for (const [field, text, expected] of cases) assert.equal(headerOf(text)[field], expected, `${field} of ${text}`)
})
