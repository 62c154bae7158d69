/*
 * Runs htmlText over small samples and compares the whole result, blank lines and quote marks
 * included.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { htmlText } from './html-text.ts'

test('the words of an HTML mail keep their lines, rows and quotes', () => {
  // In "gap < 2" a blank follows the sign, so it opens no tag and stays as text.
  for (const [html, text] of [
    ['<style>p{}</style><p>Hello,</p><p>wall &lt; 5 mm,<br>gap < 2</p>', 'Hello,\n\nwall < 5 mm,\ngap < 2'],
    [
      '<table><tr><td><p>W-7</p></td><td><p>accepted</p></td></tr><tr><td>W-8</td><td>-</td></tr></table>',
      'W-7 accepted\nW-8 -',
    ],
    ['Yes.<blockquote>a<blockquote>b</blockquote></blockquote>No.', 'Yes.\n> a\n> > b\n>\n\nNo.'],
    ['a<!-- never closed <p>', 'a'],
  ])
    assert.equal(htmlText(html!), text)
})
