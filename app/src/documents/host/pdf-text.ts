// The text layer of a PDF as the readers take it: line by line, the columns of a table parted by three blanks.
import { readFileSync } from 'node:fs'
import type { TextItem } from 'pdfjs-dist/types/src/display/api.js'
import { openPdf } from '../../isometrics/host/open-pdf.ts'

export interface PdfPages {
  /** Of the whole document. */
  pages: number
  texts: string[]
}

/** Pages `from` to `to`, counted from 1, so that several threads can share a long document. */
export async function readPdfPages(file: string, from: number, to: number): Promise<PdfPages> {
  const document = await openPdf(readFileSync(file))
  try {
    const texts: string[] = []
    for (let number = from; number <= Math.min(to, document.numPages); number++) {
      const page = await document.getPage(number)
      const { items } = await page.getTextContent()
      texts.push(pageText(items.filter(item => 'str' in item)))
      page.cleanup()
    }
    return { pages: document.numPages, texts }
  } finally {
    await document.loadingTask.destroy()
  }
}

interface Piece {
  text: string
  x: number
  y: number
  width: number
  height: number
}

/** Tables are often printed sideways: texts of each direction are turned upright, and most of them come first. */
export function pageText(items: readonly Pick<TextItem, 'str' | 'transform' | 'width'>[]): string {
  const turns = Map.groupBy(
    items.filter(({ str }) => str.trim()),
    ({ transform: [a, b] }) => (Math.round(Math.atan2(b, a) / (Math.PI / 2)) + 4) % 4,
  )
  return Array.from(turns)
    .sort(([, a], [, b]) => b.length - a.length)
    .flatMap(([turn, group]) => linesOf(group.map(item => upright(item, turn))))
    .join('\n')
}

function upright({ str, transform, width }: Pick<TextItem, 'str' | 'transform' | 'width'>, turn: number): Piece {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = transform as number[]
  const [x, y] = [
    [e, f],
    [f, -e],
    [-e, -f],
    [-f, e],
  ][turn] as [number, number]
  return { text: str, x, y, width, height: Math.hypot(c, d) || Math.hypot(a, b) || 8 }
}

/** In points. */
const COLUMN_GAP = 12
const WORD_GAP = 1

function linesOf(pieces: readonly Piece[]): string[] {
  const lines: Piece[][] = []
  for (const piece of pieces.toSorted((a, b) => b.y - a.y || a.x - b.x)) {
    // Further up a line cannot take it: pieces come from the top down.
    const line = lines.slice(-3).find(([first]) => isBeside(first!, piece))
    if (line) line.push(piece)
    else lines.push([piece])
  }
  return lines.map(line => {
    let end = Number.POSITIVE_INFINITY
    return line
      .sort((a, b) => a.x - b.x)
      .map(({ text, x, width }) => {
        const gap = x - end
        end = x + width
        return `${gap > COLUMN_GAP ? '   ' : gap > WORD_GAP ? ' ' : ''}${text}`
      })
      .join('')
  })
}

const isBeside = (first: Piece, piece: Piece): boolean =>
  Math.abs(first.y - piece.y) < Math.max(3, 0.45 * Math.min(first.height, piece.height))
