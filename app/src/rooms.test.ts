import assert from 'node:assert/strict'
import { globSync, readFileSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { test } from 'node:test'

/** The room of a source file, by its folder in app/src/; nothing for the files that join the features. */
const roomOf = (file: string): string | undefined => /^([\w-]+)\//.exec(file.replaceAll('\\', '/'))?.[1]

/** What needs its neighbour to run; types alone tie nobody. */
const IMPORT = /^(?:import|export)\s+(?!type\b)(?:[^']*?from\s+)?'(\.[^']+)'/gm

test('no room needs another that needs it', () => {
  const needs = new Map<string, Map<string, string>>()
  for (const file of globSync('**/*.ts', { cwd: import.meta.dirname })) {
    const room = roomOf(file)
    if (!room || /\.test\.ts$|[\\/]testing[\\/]/.test(file)) continue
    const found = needs.get(room) ?? new Map<string, string>()
    needs.set(room, found)
    for (const [, path = ''] of readFileSync(join(import.meta.dirname, file), 'utf8').matchAll(IMPORT)) {
      const other = roomOf(relative('.', join(dirname(file), path)))
      if (other && other !== room) found.set(other, `${file} imports ${path}`)
    }
  }
  const walked = new Set<string>()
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
