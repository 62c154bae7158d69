// Finds the column of a drawn table that lists its welds, by its heading or by what its cells hold.
import type { DrawnCell } from '../../drawn-header.ts'
import { cellsOf, type LayoutColumn } from '../../layout-tables.ts'
import { headingInEnglish } from '../other-languages.ts'
import { weldColumn } from '../result-columns.ts'
import type { Log } from '../weld-log.ts'
import { CALLED_WELD } from '../welds-in-cell.ts'
import { type Grid, type GridCell, isIn, isWeldOf, touch } from './drawn-grid.ts'

interface Listed {
  /** With the headings that they lack */
  cols: LayoutColumn[]
  weld: number
  holdsWelds: (col: LayoutColumn) => boolean
}

/** Nothing where no column lists one weld in each row. */
export function weldsListedIn(all: readonly LayoutColumn[], rows: Grid, log: Log): Listed | undefined {
  // "8   HS-1190-1   SP2   E" is a row.
  if (/^\d+$/.test(all[0]!.label) && all.some(({ label }) => /\d{3}/.test(label) && log.index.named(label).places.size))
    return undefined
  const holds = holderOf(rows)
  const holdsWelds = (col: LayoutColumn) => holds(col, isWeldOf(log), 0.5)
  const cols = withFilms(withDrawings(all, holds, log), holds, log)
  const called = calledWeld(cols)
  // "Item" may be a pipe, and its mark the weld.
  const areCalled = rows.filter(({ s }) => CALLED_WELD.test(s)).length > 2
  const isOfItems = called !== -1 && /^item\b/i.test(cols[called]!.label) && (areCalled || !holdsWelds(cols[called]!))
  const isNamed = called !== -1 && !isOfItems
  if (isNamed && cols[called]!.label !== OF_FILMS && !holdsWelds(cols[called]!)) return undefined
  const weld = isNamed
    ? called
    : cols.findIndex(
        (col, at) =>
          at !== called &&
          (holds(col, ({ s }) => /^\p{L}/u.test(s) && log.writes(s, []), 0.9) ||
            rows.filter(cell => isIn(col, cell) && CALLED_WELD.test(cell.s) && isWeldOf(log)(cell)).length > 2 ||
            (headsWelds(col) && holds(col, isWeldOf(log), 0.9))),
      )
  const col = cols[weld]
  // Some forms have no lines between their rows.
  if (!col || rows.some(cell => isIn(col, cell) && isOfSeveral(cell, col, log))) return undefined
  // A row of the table has the look of a header, but "Weld No. FL12-" is one.
  const isWeld = isWeldOf(log)({ s: col.label }) || (!isNamed && log.hasNumber(col.label))
  if (isWeld && !/\p{L}{3}.*-$/u.test(col.label)) return undefined
  if (!isNamed) cols[weld] = { ...col, label: 'Weld No.' }
  return { cols, weld, holdsWelds }
}

type Holds = (col: LayoutColumn, isWeld: (cell: GridCell) => boolean, share: number) => boolean

function holderOf(rows: Grid): Holds {
  // "Pipe   HT 7K22", "Weld   W-4", "Elbow   HT E55"
  const ofWelds = rows.filter(({ s }) => /^weld$/i.test(s)).map(({ grid }) => grid.rows)
  return (col, isWeld, share) => {
    const cells = rows.filter(
      cell => isIn(col, cell) && (ofWelds.length < 2 || ofWelds.some(other => touch(other, cell.grid.rows))),
    )
    return cells.filter(isWeld).length >= Math.max(1, share * cells.length)
  }
}

const calledWeld = (cols: readonly LayoutColumn[]): number =>
  [cols.map(ownLabel), cols.map(({ label }) => label)]
    .map(labels => weldColumn(labels.map(headingInEnglish)))
    .find(at => at !== -1) ?? -1

/** "Isometric / Weld No." may stand over both. */
function withDrawings(cols: readonly LayoutColumn[], holds: Holds, log: Log): LayoutColumn[] {
  const drawing = calledWeld(cols)
  const weld = drawing + 1
  const areBoth =
    drawing !== -1 &&
    cols[weld]?.label === cols[drawing]!.label &&
    holds(cols[weld]!, isWeldOf(log), 0.5) &&
    holds(cols[drawing]!, ({ s }) => log.index.named(s).places.size > 0, 0.9)
  if (!areBoth) return [...cols]
  return cols.with(drawing, { ...cols[drawing]!, label: 'Drawing' }).with(weld, { ...cols[weld]!, label: 'Weld No.' })
}

const OF_FILMS = 'Weld / Film'

/** "Radiograph No." over "21/1" and "21/2", where no other column names weld 21 */
function withFilms(cols: readonly LayoutColumn[], holds: Holds, log: Log): LayoutColumn[] {
  if (calledWeld(cols) !== -1) return [...cols]
  const namesFilm = ({ s }: GridCell) => {
    const [, weld = ''] = /^(\S*\d[A-Z]?) ?\/ ?\w{1,2}$/.exec(s) ?? []
    return weld !== '' && log.hasNumber(weld.replace(/(?<=\d)N$/, ''))
  }
  const films = cols.findIndex(
    col =>
      /\b(?:films?|radiogra\w*|x-?rays?|exposures?)\b/i.test(headingInEnglish(col.label)) && holds(col, namesFilm, 0.9),
  )
  return films === -1 ? [...cols] : cols.with(films, { ...cols[films]!, label: OF_FILMS })
}

function isOfSeveral({ lines, grid: { rows } }: GridCell, weld: LayoutColumn, log: Log): boolean {
  const own = lines.flatMap(line =>
    cellsOf(line).filter(cell => cell.grid && isIn(weld, cell as DrawnCell) && touch(cell.grid.rows, rows)),
  )
  return own.length > 2 && own.every(isWeldOf(log))
}

/** Without the name of its group */
export const ownLabel = ({ label, parent = '' }: LayoutColumn): string =>
  (label.startsWith(parent) ? label.slice(parent.length).trim() : '') || label

/** "Las" over "Soud." */
const headsWelds = ({ label }: LayoutColumn): boolean =>
  label.length < 20 && label.split(' ').some(word => weldColumn([headingInEnglish(word)]) === 0)

/** "Soud." is the weld where another column has the "Soudeur". */
export const withWeldsInFull = (cols: readonly LayoutColumn[]): LayoutColumn[] =>
  cols.some(({ label }) => /^soudeurs?$/i.test(label))
    ? cols.map(col => (/^soud\.?$/i.test(col.label) ? { ...col, label: 'Soudure' } : col))
    : [...cols]
