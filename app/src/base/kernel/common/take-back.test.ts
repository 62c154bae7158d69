import assert from 'node:assert/strict'
import { test } from 'node:test'
import { takenBack } from './take-back.ts'

const row = (id: string, text: string) => ({ id, text })

test('Undo takes back the operation alone, also within a field that was changed since', () => {
  for (const [was, made, now, back] of [
    ['a', 'b', 'b', 'a'],
    ['a', 'b', 'c', 'c'],
    // A section is deleted, another one written on.
    [[row('1', 'a'), row('2', 'b')], [row('2', 'b')], [row('2', 'c')], [row('1', 'a'), row('2', 'c')]],
    // A rule without an id is removed, another one changed.
    [[{ cert: 'CWI' }, { cert: 'CIP' }], [{ cert: 'CIP' }], [{ cert: 'UT' }], [{ cert: 'CWI' }, { cert: 'UT' }]],
    // Of two equal rows one is deleted, and another row added.
    [
      ['x', 'x', 'y'],
      ['x', 'y'],
      ['x', 'y', 'z'],
      ['x', 'x', 'y', 'z'],
    ],
    // A template adds rules and sets a value; then a rule is added by hand, and another value set.
    [
      { pct: 10, rules: ['x'] },
      { pct: 5, code: 'B31.3', rules: ['x', 'y', 'z'] },
      { pct: 5, code: 'B31.3', alert: 3, rules: ['x', 'y', 'z', 'own'] },
      { pct: 10, alert: 3, rules: ['x', 'own'] },
    ],
    // What the template set was changed by hand.
    [{ pct: 10 }, { pct: 5 }, { pct: 7 }, { pct: 7 }],
  ] as const)
    assert.deepEqual(takenBack(was, made, now), back)
})
