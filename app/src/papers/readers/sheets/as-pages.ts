// A form may be set in the cells of a workbook; its readers take it as they take a printed one.
import type { PageLayout, ReadDocument } from '../document.ts'

const WIDTH_OF_COLUMN = 100

export const asPages = ({ text, layout, sheets }: ReadDocument): Pick<ReadDocument, 'text' | 'layout'> => {
  if (!sheets) return { text, layout }
  const pages: PageLayout = sheets.map(({ aoa = [] }, at) => ({
    page: at + 1,
    lines: aoa.map(row => {
      const cells = row.flatMap((cell, column) => {
        const [s, x0] = [String(cell ?? '').trim(), column * WIDTH_OF_COLUMN]
        return s ? [{ s, x0, x1: x0 + WIDTH_OF_COLUMN / 2 }] : []
      })
      return { text: cells.map(({ s }) => s).join('   '), cells }
    }),
  }))
  return { text: pages.map(({ lines }) => lines.map(line => line.text).join('\n')).join('\n\f\n'), layout: pages }
}
