// Some forms number their welds by row and column: nozzle N1 has its welds A and B, tube 14 an upper and a lower one.
import type { LayoutCell, LayoutPage, PageLayout } from '../../document.ts'
import { cellsOf, type LayoutColumn, type LayoutTable } from '../../layout-tables.ts'
import { headingInEnglish } from '../other-languages.ts'
import { isBlank } from '../verdicts.ts'
import type { Log } from '../weld-log.ts'
import { linesAbove, placesIn } from './above.ts'
import { headingOf } from './column-kinds.ts'

/** By chance a row and a column may give the number of a weld. */
const FEWEST = 4
const MOST_ROWS = 30

/** What the heading of a row or a group adds to the number: "UPPER WELD (U)", "Weld A", "A neck to flange", "-1", "Tube 2". */
const codeOf = (label: string): string => NUMBERED.exec(label)?.[2] ?? letterOf(label)

const NUMBERED = /^(?!film|view|shot|exp|sec|point|pos)(\p{L})\p{L}+\.? ?(?:no\.? ?)?(\d{1,2})$/iu

const letterOf = (label: string): string =>
  (/\((\p{Lu}|\d)\)$/u.exec(label) ??
    /^(?:Weld )?(\p{Lu}) (?:[–-] )?(?=\p{Ll})/u.exec(label) ??
    /^Weld (\p{Lu})\b/iu.exec(label) ??
    /^(U(?=pper\b)|L(?=ower\b))/i.exec(label) ??
    /^-?(\p{L}{0,2}\d{0,3})$/u.exec(label))?.[1] ?? ''

/** The log's name for it; nothing where it has none. */
function crossing(row: string, column: string, near: readonly string[], log: Log): string | undefined {
  if (!row || !column) return undefined
  const isThere = (token: string, has: Log['has']) => has(token, near) || has(token, [])
  // "Tube 21" and "Jt. 2" are 21/2 or T21/J2.
  if (!/\p{L}/u.test(row + column)) {
    return [`${row}-${column}`, `${row}-J${column}`, `${row}-W${column}`].find(token => isThere(token, log.has))
  }
  return [`${row}${column}`, `${row}-${column}`, `${column}${row}`, `${column}-${row}`].find(token =>
    // Another letter is that of another weld.
    isThere(token, /^\p{L}/u.test(token) ? log.writes : log.has),
  )
}

/** "SUPPLY (F)" and "RETURN (R)", "UPPER WELD" and "LOWER WELD": each row has a weld in both. */
export const arePairs = ({ cols }: LayoutTable): boolean => {
  const groups = [...new Set(cols.flatMap(({ parent }) => parent || []))]
  return groups.filter(parent => /\(\p{Lu}\)$|^(?:UPPER|LOWER)\b/u.test(parent)).length === 2
}

/** With a table for each group of columns, "A neck to flange   Comp.   Non-comp." */
export function crossedGroups(tables: readonly LayoutTable[], layout: PageLayout, log: Log): LayoutTable[] {
  return tables.flatMap(table => {
    const { cols, headers, rows } = table
    const groups = [...new Set(cols.map(({ parent = '' }) => parent))].filter(parent => codeOf(parent))
    if (groups.length < 2) return []
    const near = placesIn(linesAbove(table, layout).toReversed(), log)
    const crossed = groups.map(group => ({
      group,
      tokens: rows.map(([row = '']) => crossing(row, codeOf(group), near, log)),
    }))
    if (crossed.flatMap(({ tokens }) => tokens.filter(Boolean)).length < FEWEST) return []
    return crossed.map(({ group, tokens }): LayoutTable => {
      const own = cols.flatMap(({ parent }, at) => (parent === group ? [at] : []))
      const named = rows.flatMap((_, at) => (tokens[at] ? [at] : []))
      return {
        ...table,
        headers: ['Weld No.', ...own.map(at => headers[at]!.slice(group.length).trim())],
        cols: [cols[0]!, ...own.map(at => cols[at]!)].map(col => ({ ...withoutLines(col), parent: '' })),
        rows: named.map(row => [tokens[row]!, ...own.map(at => rows[row]![at]!)]),
        lines: named.map(row => table.lines[row]!),
      }
    })
  })
}

/** Its cells hold other texts than those that are drawn. */
const withoutLines = ({ drawn: _, ...col }: LayoutColumn): LayoutColumn => col

/** "86   U" of a boiler is weld 86U. */
export function joinedNumbers(tables: readonly LayoutTable[], layout: PageLayout, log: Log): LayoutTable[] {
  return tables.flatMap(table => {
    const near = placesIn(linesAbove(table, layout).toReversed(), log)
    const tokenIn = ([number = '', letter = '']: readonly string[]) =>
      /^\d+$/.test(number) && /^\p{Lu}$/u.test(letter) && !log.has(number, near)
        ? (crossing(number, letter, [], log) ?? (log.hasNumber(number + letter) ? number + letter : undefined))
        : undefined
    const tokens = table.rows.map(tokenIn)
    if (tokens.filter(Boolean).length < FEWEST) return []
    const headers = table.headers.with(0, 'Weld No.').with(1, '')
    return [
      {
        ...table,
        headers,
        cols: table.cols
          .map(withoutLines)
          .map((col, at) => (at < 2 ? { ...col, label: headers[at]!, parent: '' } : col)),
        rows: table.rows.map((row, at) => (tokens[at] ? row.with(0, tokens[at]).with(1, '') : row)),
      },
    ]
  })
}

/** With a row for each crossing of "14   15   16" and "Upper weld (U)", or of "A" and "1   2   3" */
export const crossedCells = (layout: PageLayout, log: Log): LayoutTable[] =>
  layout.flatMap(page => crossedOn(page, log))

function crossedOn({ page, lines }: LayoutPage, log: Log): LayoutTable[] {
  const all = lines.map(line => ({ line, cells: cellsOf(line) }))
  const near = placesIn(lines, log)
  return all.flatMap(({ cells }, at): LayoutTable[] => {
    const heads = headsIn(cells)
    const shapes = new Set(heads.map(({ s }) => s.replace(/\d+/, '')))
    if (heads.length < 2 || heads.length < cells.length - 3 || shapes.size > 1) return []
    const rows = all.slice(at + 1, at + 1 + MOST_ROWS)
    // "TUBE   31   32   33" may stand over each of two tables.
    const [label] = cells
    const next = rows.findIndex(
      ({ cells }) => cells[0]?.s === label!.s || cells.filter(({ s }) => NUMBERED.test(s)).length > 1,
    )
    const own = rows.slice(0, next === -1 ? undefined : next)
    const groups = own.flatMap(({ cells }) => cells.filter(cell => isOfSeveralRows(cell) && codeOf(cell.s)))
    if (heads.length < 3 && !groups.length && !NUMBERED.test(heads[0]!.s)) return []
    const below = own.flatMap(({ line, cells }) => {
      const code = cells.length > 2 ? codeOfRow(cells, groups) : ''
      return code ? [{ line, cells, code }] : []
    })
    const named = below.flatMap(({ line, cells, code }) =>
      heads.flatMap(head => {
        const cell = cells.slice(1).find(other => isUnder(other, head))
        const token = cell && !isBlank(cell.s) ? crossing(code, codeOf(head.s), near, log) : undefined
        return token ? [{ token, result: cell!.s, line }] : []
      }),
    )
    const tokens = new Set(named.map(({ token }) => token))
    const crossed = new Set(named.map(({ line }) => line)).size
    // "A. Bevel" to "G. Spatter" are checks, though the log has a C1.
    const least = below.every(({ code }) => /^[UL]$/.test(code)) ? 2 : FEWEST
    if (tokens.size < least || tokens.size < named.length || crossed < 2 || crossed < 0.6 * below.length) return []
    return [
      {
        ...{ page, headers: ['Weld No.', 'Result'], above: [], ocr: false },
        cols: [0, 1].map(at => ({ label: at ? 'Result' : 'Weld No.', x0: heads[0]!.x0 + at, x1: heads.at(-1)!.x1 })),
        rows: named.map(({ token, result }) => [token, result]),
        lines: named.map(({ line }) => line),
      },
    ]
  })
}

const isOfSeveralRows = ({ grid }: LayoutCell): boolean => grid !== undefined && grid.rows[1] > grid.rows[0]

/** "UPPER WELD" beside "Welder", "Shot A" and "Acc / Rej": the last one has its results. */
function codeOfRow([label, ...cells]: readonly LayoutCell[], groups: readonly LayoutCell[]): string {
  const { s, grid } = label!
  const isBeside = ({ grid: other }: LayoutCell) =>
    grid?.table === other!.table && other!.rows[0] <= grid.rows[0] && other!.rows[1] >= grid.rows[1]
  const group = cells.length > 0 ? groups.find(isBeside) : undefined
  return group && headingOf(headingInEnglish(s)).kind === 'result' ? codeOf(group.s) : codeOf(s)
}

const headsIn = (cells: readonly LayoutCell[]): LayoutCell[] =>
  cells.filter(({ s }) => /^-?\p{L}{0,2}\d{1,3}$/u.test(s) || NUMBERED.test(s))

const isUnder = (cell: LayoutCell, head: LayoutCell): boolean => {
  const centre = (cell.x0 + cell.x1) / 2
  return (centre > head.x0 - 12 && centre < head.x1 + 12) || (cell.x0 < head.x1 && cell.x1 > head.x0)
}
