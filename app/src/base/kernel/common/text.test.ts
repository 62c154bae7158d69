/*
 * Covers letters that lose a combining accent as well as those replaced whole, like ł and ß.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { forSearch } from './text.ts'

test('names are found by whoever types them without their accents', () => {
  assert.equal(forSearch('Łódź Groß SØREN Žukauskas Đurić'), 'lodz gross soren zukauskas duric')
})
