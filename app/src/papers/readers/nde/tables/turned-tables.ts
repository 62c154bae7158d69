// Checklists have a column for each weld: turned, so that each has a row as in other tables.
import type { LayoutCell, PageLayout } from '../../document.ts'
import { cellsOf, type LayoutTable } from '../../layout-tables.ts'
import { headingInEnglish } from '../other-languages.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { placesIn } from './above.ts'
import { headingOf } from './column-kinds.ts'

const FEWEST = 3
/** "ISO 6520   Check" before the welds, "Limit" behind them */
const MOST_BESIDE = 4
const MOST_LINES = 40

/**
 * Each line with enough weld cells is tried as a heading on its own, so one page can give several
 * tables or none.
 */
export function turnedTables(layout: PageLayout | null | undefined, log: Log): LayoutTable[] {
  return (layout ?? []).flatMap(({ page, lines }) => {
    const all = lines.map(line => ({ line, cells: cellsOf(line) }))
    const near = placesIn(lines, log)
    return all.flatMap(({ line, cells }, at): LayoutTable[] => {
      const welds = cells.filter(
        ({ s }) =>
          /\d/.test(s) &&
          weldsOfCell(numberOf(s), log.prefixes).length === 1 &&
          /^\S{1,8}(?: ?-?R\d)?$/.test(numberOf(s)),
      )
      // Besides the welds at most four other cells may stand: a line of 12 cells needs 8 welds,
      // and 7 drop it.
      if (welds.length < FEWEST || welds.length < cells.length - MOST_BESIDE) return []
      const label = cells
        .slice(0, cells.indexOf(welds[0]!))
        .map(cell => cell.s)
        .join(' ')
      // Twice the centre against twice the left edge of the first weld: what is centred over the
      // label column is left out.
      const over = (all[at - 1]?.cells ?? []).filter(cell => cell.x0 + cell.x1 > 2 * welds[0]!.x0)
      const drawings = drawingsOf(welds, over, log)
      const areNamed =
        welds.every(({ s }) => log.writes(s, [])) ||
        welds.every(({ s }) => numberOf(s) !== s && log.has(numberOf(s), near)) ||
        [label, ...over.map(cell => cell.s)].some(text => /\b(?:weld|joint|seam)/i.test(headingInEnglish(text)))
      // Without drawings a number that occurs twice could not be told apart, so the line is given
      // up.
      const areApart = drawings.length > 0 || new Set(welds.map(({ s }) => s)).size === welds.length
      if (!areApart || !areNamed) return []
      const below = all.slice(at + 1, at + 1 + MOST_LINES).flatMap(row => {
        const under = welds.map(weld => row.cells.find(cell => isUnder(cell, weld, welds))?.s ?? '')
        const name = row.cells
          .filter(cell => cell.x1 <= welds[0]!.x0 + 5)
          .map(cell => cell.s)
          .join(' ')
        // Of 10 welds at least 7 need a cell in the row; a row without a name at the left is
        // skipped too.
        return name && under.filter(Boolean).length > 0.6 * welds.length ? [{ name, under }] : []
      })
      const kinds = new Set(below.map(({ name }) => headingOf(headingInEnglish(name)).kind))
      // A column of accepts counts only together with one of rejects.
      const areResults = kinds.has('result') || kinds.has('status') || (kinds.has('accept') && kinds.has('reject'))
      if (!areResults) return []
      const names = ['Weld No.', ...(drawings.length > 0 ? ['Drawing'] : []), ...below.map(({ name }) => name)]
      const cols = names.map(name => ({ label: name, x0: 0, x1: 0 }))
      // The slice adds nothing when there are no drawings, which keeps each row as long as
      // `names`.
      const rows = welds.map(({ s }, weld) => [
        numberOf(s),
        ...drawings.slice(weld, weld + 1),
        ...below.map(({ under }) => under[weld]!),
      ])
      return [
        { page, headers: cols.map(col => col.label), above: [], cols, rows, lines: rows.map(() => line), ocr: false },
      ]
    })
  })
}

/** "ISO-204   ISO-205" over "1   2   3   1   2": that of each weld. */
function drawingsOf(welds: readonly LayoutCell[], over: readonly LayoutCell[], log: Log): string[] {
  const names = over
    .map(cell => cell.s)
    .filter(text => /\p{L}|\d{3}/u.test(text) && log.index.named(text).places.size > 0)
  const seen = new Set<string>()
  let run = 0
  // A number seen before starts the next run: "1 2 3 1 2" gives 0 0 0 1 1, so the first three take
  // `names[0]` and the last two `names[1]`.
  const runs = welds.map(({ s }) => {
    if (seen.has(s)) {
      seen.clear()
      run++
    }
    seen.add(s)
    return run
  })
  // One drawing alone, or a count that differs from the runs, assigns none.
  return names.length > 1 && names.length === run + 1 ? runs.map(run => names[run]!) : []
}

/** "sp. 1" */
const numberOf = (text: string): string => text.replace(/^\p{Ll}{1,5}\.? (?=\d+$)/u, '')

const isUnder = (cell: LayoutCell, weld: LayoutCell, welds: readonly LayoutCell[]): boolean => {
  // Sums of both edges make this twice the distance between centres.
  const gap = (other: LayoutCell) => Math.abs(cell.x0 + cell.x1 - other.x0 - other.x1)
  const width = (welds.at(-1)!.x1 - welds[0]!.x0) / welds.length
  // Three welds from 100 to 400 have a width of 100, so centres may be 60 apart, and no other weld
  // may be nearer.
  return gap(weld) <= 1.2 * width && welds.every(other => gap(weld) <= gap(other))
}
