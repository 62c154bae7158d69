import assert from 'node:assert/strict'
import { test } from 'node:test'
import { nextInOrder, nextRevision } from './revisions.ts'

test('revisions go on in their own way of counting', () => {
  assert.deepEqual(['2', 'b', 'Z', 'P1', ''].map(nextInOrder), ['3', 'C', '', '', ''])
  assert.deepEqual(['0', '', 'A', 'A1', 'B09'].map(nextRevision), ['1', '1', 'A1', 'A2', 'B10'])
})
