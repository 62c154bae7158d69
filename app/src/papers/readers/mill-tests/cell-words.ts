// The words of a cell with their places on the page.
import type { LayoutCell } from '../document.ts'

/** One word of a line with its edges in points. */
export interface LayoutToken {
  s: string
  x0: number
  x1: number
  /** That it stands in. */
  cell: LayoutCell
}

/** The words of a cell, each with its part of the width. */
export function wordsOf(cell: LayoutCell): LayoutToken[] {
  const { s, x0, x1 } = cell
  const words = s.split(' ').filter(word => word !== '')
  if (words.length < 2) return words.map(word => ({ s: word, x0, x1, cell }))
  const widths = words.map(widthOf)
  const perWidth = (x1 - x0) / (widths.reduce((sum, width) => sum + width, 0) + BLANK * (words.length - 1))
  let from = x0
  return words.map((word, at) => {
    const to = from + widths[at]! * perWidth
    const token = { s: word, x0: from, x1: to, cell }
    from = to + BLANK * perWidth
    return token
  })
}

/** In parts of the type size, as in the usual fonts. A blank in a table can be a narrow gap between two columns. */
const BLANK = 0.4
const widthOf = (word: string): number => {
  const narrow = word.match(/[.,:;'|!()[\]ijlIft/-]/g)?.length ?? 0
  const wide = word.match(/[A-HJ-Z%mw]/g)?.length ?? 0
  return 0.55 * word.length - 0.27 * narrow + 0.12 * wide
}
