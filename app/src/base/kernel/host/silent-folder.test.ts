import assert from 'node:assert/strict'
import { test } from 'node:test'
import { setImmediate as soon } from 'node:timers/promises'
import { answered } from './silent-folder.ts'

test('a slow folder is waited for, one that hangs only for a while', async t => {
  t.mock.timers.enable({ apis: ['setTimeout'] })
  const told: string[] = []
  const look = (name: string, milliseconds: number) =>
    answered(() => new Promise<string>(resolve => setTimeout(resolve, milliseconds, name))).then(
      answer => told.push(answer),
      ({ message }: Error) => told.push(`${name}: ${message}`),
    )
  for (const name of ['a', 'b', 'c']) void look(name, 6000)
  void look('hangs', 1e9)
  void look('behind', 1)
  for (let seconds = 0; seconds < 50; seconds++) {
    t.mock.timers.tick(1000)
    await soon()
  }
  const silent = 'The folder on the network does not answer. Check the connection and try again.'
  assert.deepEqual(told, ['a', 'b', 'c', `hangs: ${silent}`, `behind: ${silent}`])
})
