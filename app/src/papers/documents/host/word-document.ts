// Reads a filled-in Word form or report, line by line. A row of a table is a line, with its cells.
import type { LayoutLine, LayoutPage } from '../../readers/document.ts'
import { GAP } from './text-lines.ts'
import { type WordPart, wordContent } from './word-content.ts'
import { tablesIn, type WordTable } from './word-table.ts'

export function readWord(bytes: Uint8Array): { text: string; layout: LayoutPage[] } {
  const { margins, body } = wordContent(bytes)
  const pages: WordPart[][] = [margins.flat()]
  for (const part of body) part === '\f' ? pages.push([]) : pages.at(-1)!.push(part)
  const written = pages.map(linesOf).filter((lines, at) => at === 0 || lines.length > 0)
  return {
    text: written.map(lines => lines.map(({ text }) => text).join('\n')).join('\n\f\n'),
    layout: written.map((lines, at) => ({ page: at + 1, lines })),
  }
}

const linesOf = (parts: WordPart[]): LayoutLine[] =>
  parts.flatMap((part, at) =>
    typeof part === 'string' ? linesIn(part) : rowsOf(part).map(line => ({ ...line, table: at })),
  )

const linesIn = (paragraph: string): LayoutLine[] =>
  paragraph
    .split('\n')
    .map(line => ({ text: line.trim() }))
    .filter(({ text }) => text)

/** Of a column, in points: Word has no places for them before it prints. */
const WIDTH = 100

const rowsOf = (table: WordTable): LayoutLine[] =>
  table.rows.flatMap((row, at) => {
    const cells = row
      .filter(({ rows, text }) => rows[0] === at && text)
      .map(({ text, columns: [first, last] }) => ({ s: text, x0: first * WIDTH, x1: (last + 0.5) * WIDTH }))
    const line = { text: cells.map(({ s }) => s).join(GAP), cells }
    return [...(cells.length > 0 ? [line] : []), ...tablesIn(row, at).flatMap(rowsOf)]
  })
