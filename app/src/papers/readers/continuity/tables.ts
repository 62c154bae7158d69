// Finds the continuity tables of printed welder logs and cards, and hands them on as sheets for the import.
// A card names its welder above the table: the sheet gets the name and stamp as columns.
import { normProcesses } from '../../../trade/processes.ts'
import { isDate } from '../cell-kinds.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import type { LayoutCell, LayoutLine, PageLayout } from '../document.ts'
import { labelled, PERSON } from '../labelled-values.ts'
import { cellsOf, type LayoutTable, tables } from '../layout-tables.ts'
import { wideColumns } from '../sheets/continuity-columns.ts'

/** A sheet that the continuity import reads like one of a workbook. */
interface ContinuitySheet {
  name: string
  aoa: string[][]
}

export function continuityTables(layout?: PageLayout | null, text?: string | null): ContinuitySheet[] {
  const whole = String(text ?? '')
  const years = [...new Set(whole.match(/\b20\d\d\b/g))]
  // A title may say how the days are written, and other dates of the page tell it.
  const inOrder = (cell: string) => (daysComeFirst([whole]) ? inOneOrder(cell, true) : cell)
  return tablesWithCards(layout ?? [])
    .filter(
      ({ table, card }) =>
        isMonthGrid(table) ||
        hasProcessColumns(table) ||
        (isDated(table) && (namesProcesses(table) || card.process !== '')),
    )
    .map(({ table, card }, index) => {
      const aoa = withCard(table, card).map(row => row.map(inOrder))
      // The marks of a month grid have no year but the one in its title.
      if (isMonthGrid(table) && years.length === 1) aoa.unshift([...years])
      return { name: `Page ${table.page} table ${index + 1}`, aoa }
    })
}

const isMonthGrid = ({ headers }: LayoutTable) => {
  const { months } = wideColumns(headers)
  return months.length >= 3 || months.some(({ isPeriod }) => isPeriod)
}

const isDated = ({ headers }: LayoutTable) => headers.some(label => /date|used|last|recent use/i.test(label))
const namesProcesses = ({ headers, rows }: LayoutTable) =>
  headers.some(label => /process/i.test(label)) ||
  rows.flat().some(cell => /\b(?:GTAW|SMAW|GMAW|FCAW|SAW|TIG|STICK|MIG)\b/i.test(cell))

/** A column for each process holds the days on which it was used. */
const hasProcessColumns = ({ headers, rows }: LayoutTable) =>
  wideColumns(headers).procs.some(label => rows.some(row => isDate(row[headers.indexOf(label)] ?? '')))

/** What the heading of a card says of its welder. */
interface Card {
  name: string
  stamp: string
  /** Of a card with a table for each process. */
  process: string
}

const NOBODY: Card = { name: '', stamp: '', process: '' }

/** Each table with the last card named above it, on its own page or an earlier one. */
function tablesWithCards(layout: PageLayout): { table: LayoutTable; card: Card }[] {
  const byPage = Map.groupBy(tables(layout.map(withProcessNames)), table => table.page)
  let earlier = NOBODY
  return layout.flatMap(page => {
    const found = byPage.get(page.page) ?? []
    const cards = linesAbove(page.lines ?? [], found).map((block, index) => cardIn(block, index === 0))
    // A card named only under the table may be that table's or the next page's.
    let card = cards.at(-1) && found.length ? NOBODY : earlier
    earlier = cards.findLast(named => named !== undefined) ?? earlier
    return found.map((table, index) => {
      card = cards[index] ?? card
      return { table, card }
    })
  })
}

/** "Process: GTAW   Process: SMAW" heads two columns; alone it is that of the card. */
function withProcessNames(page: PageLayout[number]): PageLayout[number] {
  const isNamed = ({ s }: LayoutCell) => PROCESS_LABEL.test(s) && normProcesses(s).length === 1
  const named = (line: LayoutLine): LayoutLine =>
    cellsOf(line).filter(isNamed).length < 2
      ? line
      : {
          ...line,
          cells: cellsOf(line).map(cell => (isNamed(cell) ? { ...cell, s: normProcesses(cell.s)[0]! } : cell)),
        }
  return { ...page, lines: page.lines?.map(named) }
}

/**
 * The lines that lead to the first row of each table, then those from the last table on. Each block starts
 * with the rows of the table before, as these may have swallowed the next card's heading.
 */
function linesAbove(lines: LayoutLine[], found: LayoutTable[]): LayoutLine[][] {
  let start = 0
  const starts = found.map(table => {
    start = lines.indexOf(table.lines[0]!, start)
    return start
  })
  return [...starts, lines.length].map((end, index) => lines.slice(starts[index - 1] ?? 0, end))
}

const WELDER_LABEL = /\bwelder(?:['’]s)?(?:\s+name)?\s*:/i
/** Alone in its cell: supervisors, companies and projects have names too. */
const NAME_LABEL = /(?<!\S ?)name\s*:/i
const NAME = new RegExp(`^${PERSON.source}(?:, ${PERSON.source})?`, 'u')

export const STAMP_LABEL =
  /(?<!\b(?:QC|QA|inspector|supervisor)\s)\b(?:stamp|stencil|welder\s+id|id\s+no\b\.?|symbol)(?:\s*(?:no\b\.?|#))?\s*:/i
const STAMP = /^[a-z]{0,3}-?\d{1,5}[a-z]?(?![\w/-])/i

const PROCESS_LABEL = /\b(?:weld(?:ing)? )?process\s*:/i
const PROCESS = /^(?:GTAW|SMAW|GMAW|FCAW|SAW|TIG|STICK|MIG)\b(?!\s*[/,&+])/i

/** "Welder   Oskar Lind   Stamp   D102" in the cells of a card. */
const withColons = (line: string): string =>
  /\b(?:stamp|stencil|symbol|id)(?: no\.?)? {3}[a-z]{0,4}-?\d/i.test(line)
    ? line.replace(/(?<=^| {3})(welder(?:['’]s)?(?: name| id)?|name|stamp|stencil|symbol)((?: no\.?)?) {3}/gi, '$1$2: ')
    : line

/** The name and stamp nearest to the table that stands below these lines. */
function cardIn(block: LayoutLine[], isHead: boolean): Card | undefined {
  const upwards = block.map(line => withColons(String(line.text ?? ''))).reverse()
  const text = upwards.join('\n')
  const welder = labelled(text, WELDER_LABEL, NAME)
  const name = welder || labelled(text, NAME_LABEL, NAME)
  const stamp = labelled(text, STAMP_LABEL, STAMP).toUpperCase()
  const process = labelled(text, PROCESS_LABEL, PROCESS)
  if (!name && !stamp) return undefined
  // Below a table a lone "Name:" may be another welder's or that of who signed for this one.
  return welder || stamp || isHead ? { name, stamp, process } : NOBODY
}

/** The table's grid, with columns for what only the card's heading says. */
function withCard(table: LayoutTable, { name, stamp, process }: Card): string[][] {
  const has = (label: RegExp) => table.headers.some(header => label.test(header))
  const added: [string, string][] = []
  if (stamp && !has(/stamp|stencil|\bid\b|symbol/i) && !listsWelders(table)) added.push(['Stamp', stamp])
  if (name && !has(/welder|name/i)) added.push(['Welder name', name])
  if (process && !namesProcesses(table) && !isMonthGrid(table) && !hasProcessColumns(table))
    added.push(['Process', process])
  const labels = added.map(([label]) => label)
  const values = added.map(([, value]) => value)
  const rows = table.rows.filter(row => !isHeading(row.join('  ')))
  return [[...table.headers, ...labels], ...rows.map(row => [...row, ...values])]
}

/** The next card's heading, when the table ran on into it. */
const isHeading = (text: string) => WELDER_LABEL.test(text) || STAMP_LABEL.test(text)

/** A table with rows of several welders is no card, whatever stamp the page carries. */
function listsWelders({ headers, rows }: LayoutTable): boolean {
  const column = headers.findIndex(header => /welder|^name/i.test(header))
  return new Set(rows.map(row => row[column]).filter(Boolean)).size > 1
}
