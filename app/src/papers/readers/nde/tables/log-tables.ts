// Finds tables whose header nobody knows from the side of the weld log: rows that begin with its welds, and the labels
// above them.

import { isAnswer } from '../../cell-kinds.ts'
import type { LayoutCell, LayoutLine, PageLayout } from '../../document.ts'
import { columnsOf, isPair, overlap } from '../../header-columns.ts'
import { cellsOf, colFor, type LayoutTable } from '../../layout-tables.ts'
import { isFooter, isLegend } from '../findings.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import { weldColumn } from '../result-columns.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { placesIn } from './above.ts'
import { headingOf } from './column-kinds.ts'

interface Row {
  line: LayoutLine
  cells: LayoutCell[]
}

/** In fewer rows a number may be that of a weld by chance. */
const FEWEST = 3
/** The number of a weld stands behind that of its row, or of its drawing. */
const MOST_BEFORE = 3
const MOST_IN_HEADER = 4
const MOST_BETWEEN = 2

/** `taken`: the lines that other tables have. */
export function tablesFromLog(layout: PageLayout, taken: ReadonlySet<LayoutLine>, log: Log): LayoutTable[] {
  return layout.flatMap(({ page, lines, ocr = false }): LayoutTable[] => {
    const rows = lines.map((line): Row => ({ line, cells: cellsOf(line) }))
    const near = placesIn(lines, log)
    const isWeld = ({ s }: LayoutCell) => {
      const tokens = s.length < 20 ? weldsOfCell(s, log.prefixes) : []
      return tokens.length > 0 && tokens.every(token => log.has(token, []) || log.has(token, near))
    }
    const named = rows.flatMap(({ line, cells }, at) =>
      taken.has(line) || cells.length < 3
        ? []
        : cells.slice(0, MOST_BEFORE).flatMap(cell => (isWeld(cell) ? { at, cell } : [])),
    )
    const [column = []] = named
      .map(({ cell }) => named.filter(other => overlap(cell, other.cell)))
      .toSorted((one, other) => other.length - one.length)
    if (new Set(column.map(({ cell }) => cell.s)).size < FEWEST) return []
    // "N.   Sonda   Lato" counts what was found in one weld.
    if (column.every(({ cell }, at) => cell.s === String(at + 1))) return []
    const [first, last] = [column[0]!.at, column.at(-1)!.at]
    const header = headerAbove(rows.slice(0, first))
    const cols = header.length > 0 ? columnsOf(header.map(({ cells }) => cells)) : []
    if (cols.length < 3) return []
    const end = rows.findIndex(({ cells }, at) => at > last && (cells.length < 2 || endsTable(cells)))
    const own = rows
      .slice(rows.indexOf(header.at(-1)!) + 1, end === -1 ? undefined : end)
      .filter(({ line, cells }) => cells.length > 0 && !taken.has(line))
    const weld = colFor(cols, column[0]!.cell)
    // "Ind." counts what was found in each weld.
    if (headingOf(headingInEnglish(cols[weld]?.label ?? '')).kind === 'seen') return []
    const headers = cols.map(({ label }, at) =>
      at === weld ? 'Weld No.' : weldColumn([headingInEnglish(label)]) === -1 ? label : '',
    )
    return [
      {
        ...{ page, headers, above: [], ocr },
        cols: cols.map((col, at) => ({ ...col, label: headers[at]! })),
        rows: own.map(({ cells }) =>
          cols.map((_, at) =>
            cells
              .filter(cell => colFor(cols, cell) === at)
              .map(({ s }) => s)
              .join(' '),
          ),
        ),
        lines: own.map(({ line }) => line),
      },
    ]
  })
}

const endsTable = (cells: readonly LayoutCell[]): boolean =>
  isFooter(wordsInEnglish(cells[0]!.s)) || isLegend(cells.map(({ s }) => s))

/** "Ligne DN65 – iso LAI-1203" may stand between the labels and the first weld. */
function headerAbove(above: readonly Row[]): Row[] {
  const last = above.findLastIndex(({ cells }) => areLabels(cells))
  if (last === -1 || above.length - 1 - last > MOST_BETWEEN) return []
  const start = above.slice(0, last + 1).findLastIndex(({ cells }) => !areLabels(cells)) + 1
  return above.slice(Math.max(start, last + 1 - MOST_IN_HEADER), last + 1)
}

const areLabels = (cells: readonly LayoutCell[]): boolean => {
  const areTicked = cells.some((cell, at) => isPair(cell, cells[at + 1]))
  const isLabel = ({ s }: LayoutCell) => /^\d+°$/.test(s) || (!/\d|: ?\S/.test(s) && (areTicked || !isAnswer(s)))
  return cells.length > 1 && cells.filter(isLabel).length >= 0.7 * cells.length
}
