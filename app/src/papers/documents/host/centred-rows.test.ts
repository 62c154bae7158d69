/*
 * Gives `pageLines` pieces placed by hand and asks only that no word gets lost, whatever lines
 * they end up in.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { pageLines } from './page-lines.ts'

/** "text@x" of 12 points, with letters of 7. */
const line = (y: number, ...texts: string[]) =>
  texts.map(written => {
    const [text = '', x] = written.split('@')
    return { text, x: Number(x), y, width: 7 * text.length, height: 12 }
  })

// The first "Strength" ends at 393 + 8 × 7 = 449 and the second begins at 450, one point further.
test('headings that nearly touch on one line take no word of their table with them', () => {
  const lines = pageLines([
    ...line(36, 'Yield@402', 'Tensile@457', 'Elonga-@512'),
    ...line(29, 'C@191', 'Mn@265', 'P@324'),
    ...line(22, 'Heat No.@7', 'Strength@393', 'Strength@450', 'tion@524'),
  ])
  const words = lines.map(({ text }) => text).join(' ')
  for (const word of ['Heat No.', 'Yield', 'Tensile', 'C', 'Mn']) assert.ok(words.includes(word), word)
})
