// The heading of many reports has each value below its label, in the same box or in the next one.
import { labelish } from '../cell-kinds.ts'
import type { LayoutCell, PageLayout } from '../document.ts'
import { overlap } from '../header-columns.ts'
import { cellsOf } from '../layout-tables.ts'

const HEADING_LINES = 25
/** A label in two languages may stand between. */
const MOST_LINES_BELOW = 2

/** Each on a line with its label: "Report No.: H-11862". */
export function valuesBelow(layout: PageLayout | null | undefined, most = HEADING_LINES): string {
  const lines = (layout?.[0]?.lines ?? []).slice(0, most + MOST_LINES_BELOW).map(cellsOf)
  return lines
    .slice(0, most)
    .flatMap((cells, at) =>
      cells.flatMap(cell => {
        // "1. REPORT NO."
        const label = { ...cell, s: cell.s.replace(/^\d{1,2}\. /, '') }
        // Beside "Procedure: PT-1" an empty "Drawing:" has no value below it either.
        const isEmpty = /:$/.test(label.s) && cells.some(other => /: ?\S/.test(other.s))
        if (/\d/.test(label.s) || !labelish(label.s) || isEmpty) return []
        const below = lines.slice(at + 1, at + 1 + MOST_LINES_BELOW)
        const valueThat = (fits: (cell: LayoutCell) => boolean) =>
          below
            .flatMap(others => others.find(fits) ?? [])
            .find(({ s }) => /\d/.test(s) && !/^\d{1,2}\. \p{Lu}/u.test(s))
        const value =
          valueThat(cell => overlap(label, cell)) ??
          (cells.some(cell => isBeside(label, cell)) ? undefined : valueThat(cell => isBeside(label, cell)))
        return value ? [`${label.s.replace(/[^\p{L}]+$/u, '')}: ${value.s}`] : []
      }),
    )
    .join('\n')
}

/** In the next box of a drawn form the value stands lower than the first of two lines of its label. */
const isBeside = ({ grid: label }: LayoutCell, { grid: value }: LayoutCell): boolean =>
  label !== undefined &&
  label.table === value?.table &&
  label.rows.join() === value.rows.join() &&
  label.columns[1] + 1 === value.columns[0]
