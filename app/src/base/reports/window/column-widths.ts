// The widths of a table with many columns. The browser gives a column of long numbers, such as HYD-12-6IN-P-1001-A1A, the
// room of its shortest part, and the table runs out of the page all the same. Here every column keeps its words and days
// whole, and the longest texts share what is left in as few lines as the page allows.
import { html, type Value } from '../../page/html.ts'

export const PAPER_FONTS = 'Inter, "Segoe UI", "Helvetica Neue", Arial, sans-serif'

/** In points: the width of the table, the size of its letters, and the edges of a cell. */
export interface TableLook {
  width: number
  letters: number
  edges: number
}

export function columnWidths<Item>(
  headings: readonly string[],
  items: readonly Item[],
  row: (item: Item) => readonly Value[],
  look: TableLook,
): string[] {
  const step = Math.ceil(items.length / MOST_READ)
  const read = items.filter((_, at) => at % step === 0).map(row)
  const columns = headings.map((heading, at) =>
    // The first tells what a row is about, in bold letters.
    needsOf(heading, read.map(cells => textOf(cells[at])).filter(Boolean), look, at === 0),
  )

  const inLines = (lines: number) => columns.map(({ word, line }) => Math.max(word, line / lines) + look.edges)
  const left = (widths: readonly number[]) => widths.reduce((room, width) => room - width, look.width)
  let lines = 1
  while (lines < MOST_LINES && left(inLines(lines)) < 0) lines++
  const widths = inLines(lines)

  // What is left makes as many columns as possible need a single line, first those whose cells are highest.
  const short = columns.map(({ line, height }, at) => ({ at, lacks: line + look.edges - widths[at]!, height }))
  for (const { at, lacks } of short.sort((a, b) => a.lacks / a.height - b.lacks / b.height))
    if (lacks > 0 && lacks <= left(widths)) widths[at]! += lacks
  const all = look.width - left(widths)
  return widths.map(width => `${((width / all) * 100).toFixed(2)}%`)
}

/** So many rows tell how long the texts of a column are. */
const MOST_READ = 300
const MOST_LINES = 8
/** A longer word is parted. */
const LONGEST_WORD = 14

/** The widths of its longest word and its longest line. `height` is how many lines a cell has by itself. */
function needsOf(heading: string, cells: readonly string[], { letters }: TableLook, isBold: boolean) {
  const pen = new OffscreenCanvas(1, 1).getContext('2d')!
  const widest = (texts: readonly string[]) => Math.max(0, ...texts.map(text => pen.measureText(text).width))
  const widestWord = (text: string) => widest(text.split(/\s+(?!\/)/).flatMap(partsOf))
  const widestPart = (text: string) => widest(text.split(/\s+|(?<=-)/).flatMap(partsOf))
  pen.font = `600 ${letters}px ${PAPER_FONTS}`
  const headed = widestWord(heading)
  pen.font = `${isBold ? 'bold ' : ''}${letters}px ${PAPER_FONTS}`
  const lines = cells.map(text => text.split('\n'))
  return {
    word: Math.max(headed, most(cells.map(widestWord)), ...cells.map(widestPart)),
    line: most(lines.map(widest)),
    height: most(lines.map(({ length }) => length)) || 1,
  }
}

/** A single long text makes no column wide. */
const most = (sizes: readonly number[]): number => sizes.toSorted((a, b) => a - b)[Math.floor(sizes.length * 0.9)] ?? 0

const partsOf = (word: string): string[] =>
  word.length <= LONGEST_WORD ? [word] : word.split(/(?<=[-/,.])/).map(part => part.slice(0, LONGEST_WORD))

/** What a cell says, line by line. */
const textOf = (cell: Value): string =>
  html`${cell}`
    .toString()
    .replace(/<\/div>|<br>/g, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&\w+;|&#\d+;/g, '.')
    .trim()
