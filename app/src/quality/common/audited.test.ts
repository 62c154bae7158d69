/*
 * Checks how `entryOf` words a change between two versions of a record when the values are long:
 * the part that differs must stay readable, and an ellipsis stands for what is cut.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { entryOf } from './audited.ts'

test('a long value shows what differs in it', () => {
  const settings = (pct: string) => ({
    defaultPct: 5,
    lineClasses: ['A1', 'B2', 'C1'].map(lineClass => ({
      lineClass,
      method: 'RT',
      pct: lineClass === 'C1' ? pct : '5',
    })),
  })
  const changed = (before: unknown, after: unknown) =>
    entryOf('projects', { id: 'p', value: before }, { id: 'p', value: after })?.changes?.[0]?.slice(1)
  // The two texts differ only near their end, so the shared beginning gives way.
  assert.deepEqual(changed(settings('10'), settings('20')), [
    '…,{"lineClass":"C1","method":"RT","pct":"10"}]}',
    '…,{"lineClass":"C1","method":"RT","pct":"20"}]}',
  ])
  // 87 letters and the ellipsis make 88 characters.
  assert.deepEqual(changed('Old', 'n'.repeat(100)), ['Old', `${'n'.repeat(87)}…`])
  const started = 'The welder was retested after the first three repairs of May.'
  // The longer text has 87 characters and stays whole.
  assert.deepEqual(changed(started, `${started} He passed on 3 June 2026.`), [
    started,
    `${started} He passed on 3 June 2026.`,
  ])
})
