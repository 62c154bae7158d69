/*
 * Checks how summed words a bulk change: when it starts, how it counts, and whether plurals agree
 * for each watched list.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { AUDIT_COLLS, type NewEntry, summed } from './audited.ts'

test('very many changes are told as one, in words that agree', () => {
  const entries = (count: number, coll: string, action: NewEntry['action']): NewEntry[] =>
    Array.from({ length: count }, () => ({ coll, recId: '', label: 'Lee', action, projectId: 'p' }))
  const told = (...all: NewEntry[][]) => summed(all.flat(), 'p').map(({ label }) => label)
  // Exactly 150 entries still stand one by one; the next one turns them into a sentence.
  assert.equal(told(entries(150, 'welds', 'added')).length, 150)
  assert.deepEqual(told(entries(150, 'welds', 'added'), entries(1, 'projects', 'changed')), [
    '150 welds added, 1 project changed',
  ])
  assert.deepEqual(told(entries(1200, 'staff', 'added'), entries(1, 'staff', 'deleted')), [
    '1,200 people added, 1 person deleted (Lee)',
  ])
  // One more than the limit, so that every list has to give its plural.
  const kinds = Object.keys(AUDIT_COLLS).map(coll => told(entries(151, coll, 'added'))[0]!)
  assert.deepEqual(
    kinds.filter(text => !/^151 .*(s|people|pieces of equipment)\b.* added$/.test(text)),
    [],
  )
})
