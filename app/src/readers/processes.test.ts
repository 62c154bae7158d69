/*
 * Compares whole arrays of codes from `normProcesses`, so a surplus code or a wrong order fails as
 * a missing one does.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { normProcesses } from './processes.ts'

test('names of processes become standard codes, in the order of the text', () => {
  const cases: [unknown, string[]][] = [
    ['TIG/Stick', ['GTAW', 'SMAW']],
    ['SMAW + GTAW root', ['SMAW', 'GTAW']],
    ['GTAW-SMAW', ['GTAW', 'SMAW']],
    ['Flux-core', ['FCAW']],
    ['Flux cored', ['FCAW']],
    ['fluxcored', ['FCAW']],
    ['Submerged-arc, then subarc', ['SAW']],
    ['MAGNETIC particle', []],
    ['', []],
    [null, []],
    [141, []],
  ]
  // The text is the failure message, as all cases share one test.
  for (const [text, codes] of cases) assert.deepEqual(normProcesses(text), codes, String(text))
})
