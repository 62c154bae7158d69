/*
 * Runs real worker threads to check that they are used again and that one bad call harms no other.
 * The tests share the threads of this process, so what one leaves idle the next may take.
 */
import assert from 'node:assert/strict'
import { errorMonitor } from 'node:events'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import type { Worker } from 'node:worker_threads'
import { inBackground, type Limits } from './background.ts'
import type * as work from './testing/background-work.ts'

const call = <Name extends keyof typeof work>(name: Name, limits?: Partial<Limits>) =>
  inBackground<typeof work>(import.meta.resolve('./testing/background-work.ts'), limits)[name]

/** Threads that ended by a failure of which no caller heard. */
let failed = 0
process.on('worker', (thread: Worker) => thread.on(errorMonitor, () => failed++))

test('the next call finds its module loaded', async () => {
  assert.deepEqual(await call('add')(1, 2), { sum: 3, calls: 1 })
  // The count of 2 shows that the same thread served again, with its module still loaded.
  assert.deepEqual(await call('add')(3, 4), { sum: 7, calls: 2 })
})

test('work that fails, dies, hangs or swells fails for its caller alone', async () => {
  // More calls than there may be threads, so some still wait while the bad ones below end theirs.
  const others = Array.from({ length: 12 }, (_, at) => call('add')(at, 1))
  await assert.rejects(call('fail')(), { name: 'RangeError', message: 'No such page' })
  await assert.rejects(call('die')(), /without a result \(code 3\)/)
  await assert.rejects(call('hang', { seconds: 0.3 })(), /longer than 0.3 seconds/)
  await assert.rejects(call('swell', { megabytes: 300 })(), /more than 300 MB/)
  assert.deepEqual(
    (await Promise.all(others)).map(({ sum }) => sum),
    Array.from({ length: 12 }, (_, at) => at + 1),
  )
  await call('failAfterwards')()
  // The call itself succeeds; its thread fails later, so the test waits for that before it asks
  // for more.
  while (failed === 0) await setTimeout(20)
  assert.equal((await call('add')(1, 1)).sum, 2)
})
