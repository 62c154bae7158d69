/*
 * Checks how a project's name opens an export's file name.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { exportName } from './file-name.ts'

test('a file is named after its project, in any language', () => {
  const name = (project: string) => exportName(project, 'Weld log', '2026-05-01', 'xlsx')
  assert.equal(name('Unit 5 / East: "B"'), 'Unit 5  East B - Weld log 2026-05-01.xlsx')
  assert.equal(name('Ölhafen'), 'Ölhafen - Weld log 2026-05-01.xlsx')
  // Nothing of this name is left, so the dash goes too.
  assert.equal(name('///'), 'Weld log 2026-05-01.xlsx')
})
