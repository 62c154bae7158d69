/*
 * Runs a table of typed texts through tagsIn and compares the tags that come out, with the typed
 * text as the message of a failure.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { tagsIn } from './joint-tags.ts'

test('tags come one on each line, or as a range', () => {
  // A backward range gives no tags; only one that is too long gives undefined.
  for (const [typed, tags] of [
    ['FJ-008..FJ-011', ['FJ-008', 'FJ-009', 'FJ-010', 'FJ-011']],
    ['FJ-8 .. FJ-10', ['FJ-8', 'FJ-9', 'FJ-10']],
    ['FJ-001..002', ['FJ-001', 'FJ-002']],
    ['L1-09…L1-10', ['L1-09', 'L1-10']],
    ['1 to 3', ['1', '2', '3']],
    ['FJ-5..FJ-3', []],
    [' FJ-001..FJ-003\n\nFJ-010 ', ['FJ-001..FJ-003', 'FJ-010']],
    ['FJ-1..FK-3', ['FJ-1..FK-3']],
    ['FJ-001', ['FJ-001']],
    ['', []],
    ['FJ-1..FJ-99999999', undefined],
  ] as const)
    assert.deepEqual(tagsIn(typed), tags, typed)
})
