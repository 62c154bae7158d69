// Reads a filled-in Word form or report: its text, a row of a table on each line, and its tables.
import mammoth from 'mammoth'
import type { LayoutPage, WordTable } from '../../readers/document.ts'
import { wordLines } from '../../readers/mill-tests/word-lines.ts'
import { htmlTables } from '../../readers/word-tables.ts'
import { marginText } from './word-text.ts'

interface WordDocument {
  text: string
  wordTables: WordTable[]
  /** The paragraphs, and the rows of the tables with their cells. */
  layout: LayoutPage[]
}

/** Files of Word before 2007 begin so. */
const OLD_WORD = [0xd0, 0xcf, 0x11, 0xe0]

export async function readWord(bytes: Uint8Array): Promise<WordDocument> {
  if (OLD_WORD.every((byte, at) => bytes[at] === byte))
    throw new Error('it was written by an old Word: open it there and save it as .docx')
  // Forms keep their number and revision in the page header.
  const margins = marginText(bytes)
  const { value: html } = await mammoth.convertToHtml({ buffer: Buffer.from(bytes) })
  const words = [margins, textOf(html)].filter(Boolean).join('\n')
  const wordTables = htmlTables(html)
  const lines = wordLines(words, wordTables)
  return { text: lines.map(({ text }) => text).join('\n'), wordTables, layout: [{ page: 1, lines }] }
}

const NAMED: Readonly<Record<string, string>> = { lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ', amp: '&' }

/** Each cell of a table on a line of its own. */
const textOf = (html: string): string =>
  html
    .replace(/<br\b[^<>]*>|<\/(?:p|h\d|li|td|th|tr)>/gi, '\n')
    .replace(/<[^<>]*>/g, '')
    .replace(/&(\w+|#39);/g, (whole, name) => NAMED[name] ?? whole)
    .replace(/\n{3,}/g, '\n\n')
    .trim()
