// Puts a certificate written in Word into lines: its plain text has each cell of a table on a line of its own.
import { fold } from '../cell-kinds.ts'
import type { LayoutLine, WordTable } from '../document.ts'

/** The paragraphs and the rows of the tables, in the order of the document. */
export function wordLines(text: string, tables: readonly WordTable[]): LayoutLine[] {
  const rows = tables
    .flat()
    .map(row => row.map(fold))
    .filter(row => row.some(cell => cell !== ''))
  const printed: LayoutLine[] = []
  /** What the text still has to say of the current row. */
  let rest = ''
  for (const paragraph of text.split('\n').map(fold)) {
    if (!paragraph) continue
    if (!rest && rows[0]?.find(cell => cell !== '')?.startsWith(paragraph)) {
      rest = rows[0].join(' ').trim()
      printed.push(lineOf(rows.shift()!))
    }
    if (rest.startsWith(paragraph)) rest = rest.slice(paragraph.length).trim()
    else printed.push({ text: paragraph })
  }
  return [...printed, ...rows.map(lineOf)]
}

const WIDTH = 100

function lineOf(row: string[]): LayoutLine {
  const cells = row.map((s, at) => ({ s, x0: at * WIDTH, x1: (at + 0.5) * WIDTH })).filter(({ s }) => s !== '')
  return { text: cells.map(({ s }) => s).join('   '), cells }
}
