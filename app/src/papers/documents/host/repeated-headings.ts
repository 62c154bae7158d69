// A long table repeats its headings on each page. On scans, a single letter that is misread on one of them would make
// another table of what stands below, and its rows would be left out.
import type { LayoutCell, LayoutLine, LayoutPage } from '../../readers/document.ts'

/** Of a table; title blocks have fewer on a line. */
const LEAST_COLUMNS = 4

/** Each heading as it was read first. */
export function withSameHeadings(pages: readonly LayoutPage[]): LayoutPage[] {
  const headings: LayoutLine[] = []
  return pages.map(page => {
    if (!page.ocr) return page
    const lines = page.lines.map(line => {
      const first = isHeading(line) && headings.find(heading => isSame(heading, line))
      if (!first) return line
      return { ...line, text: first.text, cells: line.cells!.map((cell, at) => ({ ...cell, s: first.cells![at]!.s })) }
    })
    headings.push(...lines.filter(isHeading))
    return { ...page, lines }
  })
}

/** Rows have figures. */
const isHeading = ({ cells = [] }: LayoutLine): boolean =>
  cells.length >= LEAST_COLUMNS && cells.every(({ s }) => !/\d/.test(s))

const isSame = ({ cells: first = [] }: LayoutLine, { cells = [] }: LayoutLine): boolean =>
  first.length === cells.length && first.every((cell, at) => isAlike(cell, cells[at]!))

/** In one place, with one letter at most that differs. */
function isAlike(a: LayoutCell, b: LayoutCell): boolean {
  const [first, other] = [a.s.toLowerCase(), b.s.toLowerCase()]
  const others = Array.from(first).filter((letter, at) => letter !== other[at]).length
  return Math.abs(a.x0 - b.x0) < 4 && first.length === other.length && others <= (first.length > 4 ? 1 : 0)
}
