// Some print a small form for each weld, two or three beside each other: read one after the other.
import { isAnswer, isDitto } from '../cell-kinds.ts'
import type { LayoutCell, LayoutLine, LayoutPage } from '../document.ts'
import { withCells } from '../layout-tables.ts'
import { wordsInEnglish } from './other-languages.ts'

export const withFormsApart = (page: LayoutPage): LayoutPage =>
  page.lines ? { ...page, lines: apart(page.lines) } : page

/** "Weld W01   PASS   Weld W02   PASS" over lines that repeat their label at the same place. */
function apart(lines: readonly LayoutLine[]): LayoutLine[] {
  const repeated = lines.flatMap((line, at) => {
    const again = labelledAgain(line.cells ?? [])
    return again ? [{ at, x: again.x0, grid: again.grid }] : []
  })
  const [most = []] = repeated
    .map(({ x }) => repeated.filter(other => Math.abs(other.x - x) < NEAR))
    .toSorted((one, other) => other.length - one.length)
  const [first, last] = [most[0], most.at(-1)]
  if (!first || !last || most.length < FEWEST) return [...lines]
  const edge = first.x - NEAR
  // Between them may stand forms that are tables of their own.
  const tables = new Set(most.map(({ at }) => lines[at]!.table))
  const own = lines.slice(first.at, last.at + 1).filter(({ table }) => tables.has(table))
  if (most.length < own.length / 3) return [...lines]
  // A long text may begin before its label: the lines between the cells tell more.
  const isRight = ({ x0, grid }: LayoutCell) =>
    grid && grid.table === first.grid?.table ? grid.columns[0] >= first.grid.columns[0] : x0 >= edge
  const isBeside = (at: number) => lines[at]?.cells?.some(({ x0 }) => Math.abs(x0 - first.x) < NEAR) === true
  // "B1   Fr 50 bottom shell   B2   Fr 50 bilge" names no label that repeats.
  let [start, end] = [first.at, last.at + 1]
  while (isBeside(start - 1)) start--
  while (isBeside(end)) end++
  const inside = lines.slice(start, end)
  // "Drawing 0034" in a cell as wide as both heads the rows of each.
  const across = new Set(
    inside.flatMap(({ table, cells = [] }) =>
      table !== undefined && !cells[1] && !cells[0]?.grid && OF_DRAWING.test(wordsInEnglish(cells[0]?.s ?? ''))
        ? cells
        : [],
    ),
  )
  const part = (isPart: (cell: LayoutCell) => boolean) =>
    inside.flatMap(line => {
      const cells = (line.cells ?? []).filter(isPart)
      return cells.length > 0 ? [withCells(line, cells)] : []
    })
  const [left, right] = [part(cell => !isRight(cell)), part(cell => isRight(cell) || across.has(cell))]
  return [...lines.slice(0, start), ...left, ...apart(right), ...lines.slice(end)]
}

const OF_DRAWING = /^(?:drawing|dwg|iso\w*|line)\b/i

/** Points */
const NEAR = 5
/** Lines of a form; whoever signs for two parties has fewer. */
const FEWEST = 5

function labelledAgain([first, ...others]: readonly LayoutCell[]): LayoutCell | undefined {
  const label = first && nameOf(first)
  return label && !isAnswer(label) ? others.find(cell => nameOf(cell) === label) : undefined
}

/** "Weld W" of "Weld W01", "Found" of "Found: slag 8 mm" */
const nameOf = ({ s }: LayoutCell): string =>
  /\p{L}{2}/u.test(s) && !isDitto(s)
    ? s
        .split(/:(?: |$)/)[0]!
        .replace(/\d+/g, '')
        .trim()
        .toLowerCase()
    : ''
