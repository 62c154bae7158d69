/*
 * Checks with real prints that page numbers get into the contents of a document, and keeps each
 * HTML text that goes to the printer.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { renderPdf } from '../../desktop/printing.ts'
import { printWithContents } from './contents-pages.ts'

test('the contents name the page on which each section stands', async () => {
  const contents = '<a href="#a">A</a><i data-page-of="a"></i><a href="#b">B</a><i data-page-of="b"></i>'
  const printed: string[] = []
  const print = (html: string) => {
    printed.push(html)
    return renderPdf(html)
  }
  await printWithContents(`${contents}<h2 id="a">A</h2><h2 id="b" style="break-before: page">B</h2>`, print)
  assert.match(printed[1]!, /<i data-page-of="a">1<.*<i data-page-of="b">2</)
  await printWithContents('<p>No contents</p>', print)
  // Two prints for the first document and one for the second, which has no place to fill.
  assert.equal(printed.length, 3)
})
