// Laboratories list in two columns what they tested and what came of it: "Line 3012 - butt welds 21, 22 & 27" beside "No
// relevant indications" over "ACCEPTABLE".
import type { PageLayout } from '../../document.ts'
import { cellsOf, type LayoutTable } from '../../layout-tables.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import { namedIn, OF_WELDS } from '../text/named-welds.ts'
import { decided, verdictOf } from '../verdicts.ts'
import type { Log } from '../weld-log.ts'
import { headingOf } from './column-kinds.ts'
import { type Grid, type GridCell, gridsOf } from './drawn-grid.ts'
import { madeTable } from './made-table.ts'

const FEWEST = 2
const TESTED = /\b(?:items?|welds?|joints?|parts?|components?|areas?|tested|examined|inspected)\b/i

/**
 * A grid qualifies only if its cells begin in exactly two columns. The first is taken as the items
 * and the second as the results, each headed by its first cell.
 */
export const itemsTested = (layout: PageLayout, log: Log): LayoutTable[] =>
  layout.flatMap(page =>
    gridsOf(page).flatMap(grid => {
      // Groups keep the order in which their columns first appear in the grid, so a third starting
      // column lands in `other` and rules the grid out.
      const [item, result, other] = Map.groupBy(grid, cell => cell.grid.columns[0]).values()
      const [heading, ...results] = result ?? []
      if (!item || !heading || other || results.length < FEWEST) return []
      const isList = TESTED.test(wordsInEnglish(item[0]!.s)) && headingOf(headingInEnglish(heading.s)).kind === 'result'
      if (!isList) return []
      const rows = results.flatMap(cell => rowsOf(item, cell, log))
      if (!rows.length) return []
      const headers = ['Drawing', 'Weld No.', 'Result']
      return [
        madeTable(
          page,
          headers,
          rows,
          grid.flatMap(({ lines }) => lines),
        ),
      ]
    }),
  )

/**
 * Pairs a result with the item that begins in the same grid row, and gives nothing where either
 * the item or a verdict is lacking.
 */
function rowsOf(items: Grid, result: GridCell, log: Log) {
  const item = items.find(({ grid }) => grid.rows[0] === result.grid.rows[0])
  // The last line that decides wins, so a conclusion overrides the findings above it.
  const verdict = linesOf(result)
    .map(text => decided(verdictOf(text)))
    .findLast(Boolean)
  if (!item || !verdict) return []
  return linesOf(item).flatMap(written => {
    const text = wordsInEnglish(written)
    // Text before this point is searched for drawings, the rest for welds; a line that names no
    // welds adds no rows.
    const at = text.search(OF_WELDS)
    if (at === -1) return []
    const places = log.index.mentions(text.slice(0, at)).map(mention => mention.text)
    // Each weld gets its own row with the shared verdict, so three welds in one item make three
    // rows with the same `line`.
    return namedIn(text.slice(at), places, log, false).map(({ token }) => ({
      cells: [places[0] ?? '', token, verdict],
      line: item.lines[0]!,
    }))
  })
}

/**
 * A line may run through both columns, so only the pieces from this cell's own table and column
 * are kept.
 */
const linesOf = ({ lines, grid }: GridCell): string[] =>
  lines.map(line =>
    cellsOf(line)
      .filter(cell => cell.grid?.table === grid.table && cell.grid.columns[0] === grid.columns[0])
      .map(({ s }) => s)
      .join(' '),
  )
