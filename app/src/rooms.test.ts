/*
 * Reads the sources of four floors as text, collects their relative imports and checks two rules:
 * no import goes to a higher floor, and no rooms need each other in a circle. The list of imports
 * is built once, while the module loads, and both tests share it.
 */
import assert from 'node:assert/strict'
import { globSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { test } from 'node:test'

/** Each floor stands on those before it. */
const FLOORS = ['base', 'trade', 'papers', 'features']
/**
 * A path outside the floors gives -1, which the first test reports just like an import that leads
 * up.
 */
const floorOf = (file: string): number => FLOORS.indexOf(file.split('/', 1)[0]!)

/** features/welding, papers/readers …; trade is one room. */
const roomOf = (file: string): string => (file.startsWith('trade/') ? 'trade' : file.split('/', 2).join('/'))

/**
 * Only paths that begin with a dot match, so packages are left out. The part before "from" may
 * span several lines.
 */
const IMPORT = /^(?:import|export)\s+(?:[^']*?from\s+)?'(\.[^']+)'/gm

/** Every import between files of the floors; tests may reach anywhere. */
const imports = globSync('{base,trade,papers,features}/**/*.ts', { cwd: import.meta.dirname })
  .map(file => file.replaceAll('\\', '/'))
  .filter(file => !/\.test\.ts$|\/testing\//.test(file))
  .flatMap(file =>
    Array.from(readFileSync(join(import.meta.dirname, file), 'utf8').matchAll(IMPORT), ([, path = '']) => ({
      file,
      other: relative('.', join(dirname(file), path)).replaceAll('\\', '/'),
    })),
  )

test('no import leads up a floor, not even for a type', () => {
  // Without this floor under the count, a glob or pattern that matches nothing would let both
  // tests pass.
  assert.ok(imports.length > 2000)
  const up = imports.filter(({ file, other }) => floorOf(other) < 0 || floorOf(other) > floorOf(file))
  assert.deepEqual(up, [])
})

test('no room needs another that needs it', () => {
  const needs = new Map<string, Map<string, string>>()
  for (const { file, other } of imports) {
    const found = needs.get(roomOf(file)) ?? new Map<string, string>()
    needs.set(roomOf(file), found)
    if (roomOf(other) !== roomOf(file)) found.set(roomOf(other), `${file} imports ${other}`)
  }
  const walked = new Set<string>()
  // Goes depth first, with the rooms from the start to here in way. Meeting one of them again
  // closes a circle: room a with way [a, b] reports a → b → a.
  const walk = (room: string, way: string[]): void => {
    const start = way.indexOf(room)
    if (start >= 0) {
      const circle = [...way.slice(start), room]
      const lines = circle.slice(1).map((next, at) => needs.get(circle[at]!)?.get(next))
      assert.fail(`The rooms ${circle.join(' → ')} need each other:\n${lines.join('\n')}`)
    }
    if (walked.has(room)) return
    for (const next of needs.get(room)?.keys() ?? []) walk(next, [...way, room])
    walked.add(room)
  }
  for (const room of needs.keys()) walk(room, [])
})
