// Takes the tables of a Word document, converted to HTML, as rows of cell texts. A merged cell has its text in the
// first place that it covers, so that the others keep their columns.
import { fold } from './cell-kinds.ts'
import type { WordTable } from './document.ts'

export const htmlTables = (html: unknown): WordTable[] =>
  String(html ?? '')
    .split(/<\/table\s*>/i)
    .slice(0, -1)
    .map(upToClosingTag => after(upToClosingTag, /<table\b[^<>]*>/i))
    .map(table => inPlace(elements(table, /<tr\b[^<>]*>/i, /<\/tr\s*>/i).map(cellsOfRow)))
    .filter(rows => rows.length > 0)

interface Cell {
  text: string
  columns: number
  rows: number
}

const cellsOfRow = (row: string): Cell[] =>
  row
    .split(/(?=<t[dh]\b[^<>]*>)/i)
    .filter(cell => /^<t[dh]\b/i.test(cell))
    .map(cell => {
      const tag = cell.slice(0, cell.indexOf('>'))
      const text = cellText(cell.split(/<\/t[dh]\s*>/i, 1)[0]!)
      return { text, columns: spanOf(tag, /colspan="?(\d+)/i), rows: spanOf(tag, /rowspan="?(\d+)/i) }
    })

const MOST_MERGED = 100

const spanOf = (tag: string, span: RegExp) => Math.min(Number(span.exec(tag)?.[1]) || 1, MOST_MERGED)

function inPlace(rows: Cell[][]): WordTable {
  /** For each column, how many rows below are still covered from above. */
  const covered: number[] = []
  return rows.map(cells => {
    const row: string[] = []
    const skipCovered = () => {
      while (covered[row.length]) {
        covered[row.length]!--
        row.push('')
      }
    }
    for (const { text, columns, rows } of cells) {
      skipCovered()
      for (let column = 0; column < columns; column++) {
        covered[row.length] = rows - 1
        row.push(column ? '' : text)
      }
    }
    if (cells.length) skipCovered()
    return row
  })
}

// Split rather than matched from tag to tag: the time stays in step with the text when closing tags are missing.
const elements = (html: string, opening: RegExp, closing: RegExp) =>
  html
    .split(opening)
    .slice(1)
    .map(element => element.split(closing, 1)[0]!)

function after(html: string, opening: RegExp): string {
  const tag = opening.exec(html)
  return tag ? html.slice(tag.index + tag[0].length) : ''
}

const cellText = (html: string): string =>
  fold(
    html
      .replace(/<br\b[^<>]*>/gi, ' ')
      .replace(/<\/p>\s*<p\b[^<>]*>/gi, ' ')
      .replace(/<[^<>]*>/g, '')
      .replaceAll('&nbsp;', ' ')
      .replaceAll('&amp;', '&')
      .replaceAll('&lt;', '<')
      .replaceAll('&gt;', '>')
      .replaceAll('&quot;', '"')
      .replaceAll('&#39;', "'"),
  )
