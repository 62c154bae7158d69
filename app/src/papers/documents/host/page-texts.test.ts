/*
 * Checks that withBlanks makes a control code a space only if no other such code occurs and it
 * somewhere follows a visible character or joins two touching texts.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { withBlanks } from './page-texts.ts'

/**
 * Each text is 10 wide: starts 30 apart leave gaps, starts 10 apart touch.
 */
const at = (x: number, str: string) => ({ str, transform: [10, 0, 0, 10, x, 700], width: 10 })

test('a code that stands between words is the blank of a font that does not name it', () => {
  const read = (...texts: string[]) => withBlanks(texts.map((str, place) => at(30 * place, str))).map(({ str }) => str)
  assert.deepEqual(read('용접부\u0001번호', '\u0001', 'W-12'), ['용접부 번호', ' ', 'W-12'])
  const parted = [at(0, '용접부'), at(10, '\u0001'), at(20, '번호')]
  assert.equal(withBlanks(parted)[1]!.str, ' ')
  assert.deepEqual(read('\u0001', 'W-12'), ['\u0001', 'W-12'], 'it may be a tick')
  assert.deepEqual(read('W\u0001\u0002', 'X'), ['W\u0001\u0002', 'X'], 'a font that names no letter')
})
