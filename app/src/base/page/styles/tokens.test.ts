import assert from 'node:assert/strict'
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'

// A colour that nobody defines leaves white text on nothing, and no tool complains.
test('every colour and measure that a style names exists', () => {
  const root = join(import.meta.dirname, '../../..')
  const sources = globSync('**/*.{css,ts}', { cwd: root }).map(file => readFileSync(join(root, file), 'utf8'))
  const all = sources.join('\n')
  const named = new Set(Array.from(all.matchAll(/var\((--[\w-]+)/g), ([, name]) => name))
  assert.ok(named.size > 20)
  assert.deepEqual(
    [...named].filter(name => !all.includes(`${name}:`)),
    [],
  )
})
