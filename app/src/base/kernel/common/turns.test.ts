/*
 * Checks the order, the limit and the handling of failures when work is queued, with short timers
 * that make pieces overlap if they may.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { inLanes, inTurns, sideBySide } from './turns.ts'

test('work takes turns, and a failure ends no other', async () => {
  const inTurn = inTurns()
  const done: number[] = []
  const slow = inTurn(async () => {
    await setTimeout(5)
    done.push(1)
  })
  const failed = inTurn(() => Promise.reject(new Error('full')))
  // This one needs no time, so it would be done before the slow one if it did not wait.
  const quick = inTurn(async () => done.push(2))
  await assert.rejects(failed, /full/)
  await Promise.all([slow, quick])
  assert.deepEqual(done, [1, 2])
})

test('so many at a time, whoever asks, and a failure frees its lane', async () => {
  const inLane = inLanes(2)
  let [running, most] = [0, 0]
  const results = await Promise.allSettled(
    [3, 0, 2, 0, 1].map(time =>
      inLane(async () => {
        most = Math.max(most, ++running)
        await setTimeout(time)
        running--
        if (time === 0) throw new Error('full')
        return time
      }),
    ),
  )
  // Both pieces of time 0 fail, which leaves three. If they kept their lanes, the last piece would
  // never start.
  assert.deepEqual([results.filter(({ status }) => status === 'fulfilled').length, most], [3, 2])
})

test('so many items at a time, their results in order', async () => {
  let [running, most] = [0, 0]
  const results = await sideBySide(2, [9, 1, 5, 3], async time => {
    most = Math.max(most, ++running)
    await setTimeout(time)
    running--
    return time
  })
  // The item of 1 ms ends before that of 9 ms, yet each result stands at the place of its item.
  assert.deepEqual([results, most], [[9, 1, 5, 3], 2])
})
