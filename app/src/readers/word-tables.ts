// Takes the tables of a Word document, converted to HTML, as rows of cell texts.
import { fold } from './cell-kinds.ts'
import type { WordTable } from './document.ts'

export const htmlTables = (html: unknown): WordTable[] =>
  String(html ?? '')
    .split(/<\/table\s*>/i)
    .slice(0, -1)
    .map(upToClosingTag => after(upToClosingTag, /<table\b[^<>]*>/i))
    .map(table => elements(table, /<tr\b[^<>]*>/i, /<\/tr\s*>/i).map(cellsOfRow))
    .filter(rows => rows.length > 0)

const cellsOfRow = (row: string) => elements(row, /<t[dh]\b[^<>]*>/i, /<\/t[dh]\s*>/i).map(cellText)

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
