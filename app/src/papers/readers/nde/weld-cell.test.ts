/*
 * Runs cell texts through weldsIn and the log's find, and compares the ids of the welds found with
 * those expected.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { logOf } from './weld-log.ts'
import { weldsIn } from './welds-in-cell.ts'

test('a cell may list its welds in many ways', () => {
  // Numbers here have a leading zero that the cells leave out, so "W1" must still find "W-01".
  const log = logOf([1, 2, 3, 4, 5, 6, 7].map(at => ({ id: `${at}`, weldNo: `W-0${at}`, drawing: 'P-1204' })))
  const cells: Record<string, string[]> = {
    '1': ['W1', 'W-1 (field)', 'Joint No. 1', 'P-1204 / W-1', 'W-1 R1', 'W-1 2"'],
    '1,2': ['W-1 W-2', 'W1/W2', 'W1 és W2', 'W1 oraz W2', 'W1 u. W2'],
    '1,2,3,4': ['W1...W4', 'W1 – 4', 'W1 до W4', 'W-1 up to W-4', '1 t/m 4', '1 - 4', 'FW-1 à/to FW-4'],
    '1,2,3': ['Sheet 1 Welds W1, W2 & W3 10" pipe to flange'],
    '1,3,5,6,7': ['1, 3, 5-7', 'W1, W3, W5 - W7'],
  }
  for (const [welds, texts] of Object.entries(cells))
    for (const cell of texts) {
      const near = ['P-1204']
      const found = log.find(weldsIn(cell, near, log).map(token => ({ token, near })))
      // A token without a weld leaves an empty place, as in "1,", so surplus tokens fail too.
      assert.equal(found.map(weld => weld?.id).join(), welds, cell)
    }
})
