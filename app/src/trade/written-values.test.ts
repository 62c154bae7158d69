/*
 * Checks the readers of values on forms: dates, base and filler metal numbers, form numbers, names
 * and temperatures. Each table goes through check, which compares every reading with the wanted
 * value.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { findDate, normDate } from '../papers/readers/forms/dates.ts'
import { awsClasses, bareList, cleanId, firstLast, numList, tempF } from './written-values.ts'

function check<T>(read: (value: T) => unknown, cases: [T, unknown][]) {
  for (const [value, wanted] of cases) assert.deepEqual(read(value), wanted, `${read.name} of ${value}`)
}

test('dates as people type them', () => {
  // With slashes the month comes first, with dots the day; 13/04 can only be the day first.
  check<unknown>(normDate, [
    ['03/04/2021', '2021-03-04'],
    ['03.04.2021', '2021-04-03'],
    ['13/04/2021', '2021-04-13'],
    ['4-5-21', '2021-04-05'],
    ['3/14/98', '1998-03-14'],
    ['2021-3-9T10:00', '2021-03-09'],
    ['2021/03/04', '2021-03-04'],
    ['2021.03.04', '2021-03-04'],
    ['05-Mar-2021', '2021-03-05'],
    ['14th March 2019', '2019-03-14'],
    ['Sept. 5th, 2021', '2021-09-05'],
    ['5 September, 2021', '2021-09-05'],
    ['44197', '2021-01-01'],
    [new Date(2021, 2, 4, 23), '2021-03-04'],
    [new Date(Number.NaN), ''],
    ['13/13/2025', ''],
    ['2026-13-01', ''],
    ['March 2021', ''],
    ['on 7 Mar 2022', ''],
  ])
  check(findDate, [
    ['Tested on 7 Mar 2022 by', '2022-03-07'],
    ['Heat 882021-03-04', ''],
    ['Test 13/13/2025, form of 01/02/2020', ''],
  ])
})

test('numbers, names and temperatures of a form', () => {
  // Only the two ends of "P1 to P5A" are listed, and P-2107 has too many digits for a P-No.
  check(
    text => numList(text, 'P'),
    [
      ['P-No. 3 to P-No. 11', '3, 11'],
      ['P1 to P5A', '1, 5A'],
      ['Group No. 2, line P-2107', ''],
    ],
  )
  check(bareList, [['F-5/F-3', '5, 3']])
  check(awsClasses, [
    ['SFA 5.18 ER70S-6 / E7018, ENiCrFe-3', ['ER70S-6', 'E7018', 'ENiCrFe-3']],
    ['E60 e7018', []],
  ])
  // Cutting "By" off JBY would leave no digit, so the stamp stays whole.
  check(cleanId, [
    ['WPS-101Date', 'WPS-101'],
    ['PQR-12.', 'PQR-12'],
    ['Date', ''],
    ['JBY', 'JBY'],
  ])
  check(firstLast, [
    ['Lastname, Firstname', 'Firstname Lastname'],
    [' Jane Roe ', 'Jane Roe'],
  ])
  // 121 °C is 249.8 °F and is rounded to 250; an apostrophe or a small o passes for the degree
  // sign.
  check(tempF, [
    ['10°C', '50'],
    ['121 C', '250'],
    ["60 'F", '60'],
    ['10 oC', '50'],
    ['-20 C', '-4'],
    ['Ambient', ''],
  ])
})
