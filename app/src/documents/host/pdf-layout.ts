// The text layer of a PDF page by page, as lines and cells. It runs on a background thread.
import { readFileSync } from 'node:fs'
import type { TextItem } from 'pdfjs-dist/types/src/display/api.js'
import { openPdf } from '../../isometrics/host/open-pdf.ts'
import type { LayoutPage } from '../../readers/document.ts'
import { type Piece, pageLines } from './page-lines.ts'

/** Pages `from` to `to`, counted from 1, of so many in the whole document. */
export async function readPdfLayout(
  file: string,
  from: number,
  to: number,
): Promise<{ pages: number; layout: LayoutPage[] }> {
  const document = await openPdf(readFileSync(file)).catch(failed)
  try {
    const layout: LayoutPage[] = []
    for (let number = from; number <= Math.min(to, document.numPages); number++) {
      const page = await document.getPage(number)
      const { items } = await page.getTextContent()
      layout.push({ page: number, lines: linesOf(items.filter(item => 'str' in item)) })
      page.cleanup()
    }
    return { pages: document.numPages, layout }
  } finally {
    await document.loadingTask.destroy()
  }
}

/** The reason as the rest of a sentence. */
function failed({ name, message }: Error): never {
  if (name === 'PasswordException') throw new Error('it is locked with a password: save a copy without it')
  if (name === 'InvalidPDFException') throw new Error('it is damaged or no PDF: ask for it again')
  throw new Error(message)
}

type Text = Pick<TextItem, 'str' | 'transform' | 'width'>

/** Tables are often printed sideways: texts of each direction are turned upright, and most of them come first. */
function linesOf(items: readonly Text[]) {
  const turns = Map.groupBy(
    items.filter(({ str }) => str.trim()),
    ({ transform: [a, b] }) => (Math.round(Math.atan2(b, a) / (Math.PI / 2)) + 4) % 4,
  )
  return Array.from(turns)
    .sort(([turn, a], [other, b]) => b.length - a.length || turn - other)
    .flatMap(([turn, group]) => pageLines(group.map(item => upright(item, turn))))
}

function upright({ str, transform, width }: Text, turn: number): Piece {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = transform as number[]
  const [x, y] = [
    [e, f],
    [f, -e],
    [-e, -f],
    [-f, e],
  ][turn] as [number, number]
  return { text: str, x, y, width, height: Math.hypot(c, d) || Math.hypot(a, b) || 8 }
}
