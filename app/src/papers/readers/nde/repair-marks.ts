// Some mark a repaired weld with a letter of their own language and say so below the table: "S03 T1" where "T1 = 1. tamir
// sonrası / after 1st repair". Elsewhere the same letter may be a tracer.
import type { LayoutCell, PageLayout } from '../document.ts'
import { withCells } from '../layout-tables.ts'
import { wordsInEnglish } from './other-languages.ts'

const EXPLAINED = /(?<![\p{L}\d])(?!R)(\p{Lu})1(?:, ?\1\d)* ?[:=–-] ?([^;|]{3,60})/gu
const MARKED = /^(\p{L}{0,3}-?\d{1,4}) ?\(?(\p{Lu})([1-3])\)?$/u

/** With "R1" in place of each such mark */
export function withRepairsMarked(layout: PageLayout): PageLayout {
  const explained = layout.flatMap(({ lines }) =>
    lines.flatMap(({ text }) =>
      Array.from(text.matchAll(EXPLAINED), ([, letter = '', meaning = '']) =>
        // "T1, T2: tracer joint R1: 1st repair"
        /\brepair/i.test(wordsInEnglish(meaning.split(/ \p{Lu}\d ?[:=]/u)[0]!)) ? letter : '',
      ),
    ),
  )
  const letters = new Set(explained.filter(Boolean))
  if (!letters.size) return layout
  const marked = (cell: string) =>
    cell.replace(MARKED, (whole, weld: string, letter: string, count: string) =>
      letters.has(letter) ? `${weld} R${count}` : whole,
    )
  const isMarked = ({ s }: LayoutCell) => marked(s) !== s
  return layout.map(page => ({
    ...page,
    lines: page.lines.map(line =>
      line.cells?.some(isMarked)
        ? withCells(
            line,
            line.cells.map(cell => ({ ...cell, s: marked(cell.s) })),
          )
        : line,
    ),
  }))
}
