// Some forms have a small box for each weld, "Weld 2-FW4" over "MT   [X] pass   [ ] fail", six or nine to a page.
import type { LayoutCell, LayoutLine, LayoutPage, PageLayout } from '../../document.ts'
import { cellsOf, type LayoutTable } from '../../layout-tables.ts'
import { withBoxes } from '../choices.ts'
import { detectMethod, withoutMethod } from '../methods.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import { weldColumn } from '../result-columns.ts'
import { decided, sayBoth, verdictOf } from '../verdicts.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { headingOf } from './column-kinds.ts'
import { madeTable } from './made-table.ts'

/**
 * Gathers small drawn boxes, each about one weld, into ordinary tables of results. Page by page,
 * `boxesOf` cuts the lines into boxes; `cardIn` reads weld, drawing and results from a box, while
 * `filmsIn` reads those that have a header with rows below it. Both can draw on `titleIn` for the
 * weld and its drawing. A weld is taken only when the log has its number, and a box that is the
 * only one of its kind on a page makes no table.
 */
interface Card {
  weld: string
  drawing: string
  lines: LayoutLine[]
  results: { method: string; result: string }[]
}

/**
 * The least number of cards on a page, of film boxes with the same header, and of repeated
 * headings that split a drawn table.
 */
const FEWEST = 2
const MOST_LINES = 20
/**
 * "Weld No. FW-4 R1" gives "FW-4 R1", and "Joint 7 (after repair)" keeps its ending, so the mark
 * of a repair isn't lost.
 */
const TITLE =
  /\b(?:weld|wld|joint|jnt|jt|seam)\b\.?(?: ?(?:no\b\.?|#))? *([A-Z\d][A-Z\d.-]*(?: ?R\d| \((?:after )?repair(?:ed)?\))?)(?=\s|$)/i

export const cardsOf = (layout: PageLayout, log: Log): LayoutTable[] =>
  layout.flatMap(page => {
    const boxes = boxesOf(page)
    const cards = boxes.flatMap(box => (isOfFilms(box) ? [] : (cardIn(box, log) ?? [])))
    return [...(cards.length < FEWEST ? [] : [tableOf(page, cards)]), ...tablesOfFilms(page, boxes, log)]
  })

/** "FW-12   ISO 0117 Sh 1" over "Film   Density   A/R" and its films */
function tablesOfFilms(page: LayoutPage, boxes: readonly Box[], log: Log): LayoutTable[] {
  // "HV   Parent   HAZ   Weld" tells none: the result stands below it.
  const tellsResults = ({ header }: Films) =>
    header.some(({ s }) => TELLING.test(headingOf(headingInEnglish(s)).kind) || /^(?:a|r)$/i.test(s))
  const all = boxes.flatMap(box => filmsIn(box, log) ?? []).filter(tellsResults)
  // Boxes share a table only when their headers read the same, since the header of the first
  // serves for all of them.
  const alike = Map.groupBy(all, ({ header }) => header.map(({ s }) => s).join('|'))
  return [...alike.values()].flatMap(cards => {
    if (cards.length < FEWEST) return []
    const headers = ['Drawing', 'Weld No.', ...cards[0]!.header.map(({ s }) => s)]
    // Cells find their heading by the first grid column in the header of their own box, as boxes
    // side by side lie in different columns. A heading without a cell gets a blank, so each row
    // stays as long as `headers`.
    const rows = cards.flatMap(({ weld, place, header, rows }) =>
      rows
        .filter(({ cells }) => cells.every(({ grid }) => grid))
        .map(({ line, cells }) => ({
          line,
          cells: [
            log.index.mentions(place)[0]?.text ?? '',
            weld,
            ...header.map(({ grid }) => cells.find(cell => cell.grid?.columns[0] === grid!.columns[0])?.s ?? ''),
          ],
        })),
    )
    const tables = new Set(cards.flatMap(({ header }) => header.map(({ grid }) => grid!.table)))
    const more = page.lines.filter(({ table, cells = [] }) =>
      [table, ...cells.map(({ grid }) => grid?.table)].some(at => at !== undefined && tables.has(at)),
    )
    return [madeTable(page, headers, rows, more)]
  })
}

const TELLING = /^(?:accept|reject|result|status|seen)$/

interface Films {
  weld: string
  place: string
  header: readonly LayoutCell[]
  rows: Box
}

/**
 * Tries a weld of a single letter first, then a form with its header lower down, then a first cell
 * that names just one weld. The first and the last need the header right below the title.
 */
function filmsIn(box: Box, log: Log): Films | undefined {
  const [title, header, ...rows] = box
  const [weld = '', ...beside] = title!.cells.map(({ s }) => s)
  const [, letter = '', place = ''] = letteredIn([weld, ...beside].join('   '))
  if (header && isHeader(header) && letter && log.hasNumber(letter))
    return { weld: letter, place, header: header.cells, rows }
  const examined = examinationsIn(box, log)
  if (examined) return examined
  const [token, other] = weldsOfCell(weld, log.prefixes)
  return header && isHeader(header) && token && !other && /^\p{L}/u.test(weld) && log.hasNumber(token)
    ? { weld, place: beside.join('   '), header: header.cells, rows }
    : undefined
}

/** "NOZZLE N3   WELD B" */
function letteredIn(title: string): [whole: string, letter: string, place: string] | [] {
  // Here the letter is "B" and the place "NOZZLE N3   ". A longer number such as "FW4" returns
  // nothing, which leaves the box to the later tries of `filmsIn`.
  const found = TITLE.exec(wordsInEnglish(title))
  return found && /^[A-Z](?:-?R\d)?$/.test(found[1]!) ? [found[0], found[1]!, found.input.slice(0, found.index)] : []
}

/** "VT FINAL   X" below "INSPECTION   SAT   UNSAT", with the joint and its size above */
function examinationsIn(box: Box, log: Log): Films | undefined {
  const foot = box.findIndex((line, at) => at > 1 && isHeader(line) && sayBoth(line.cells.map(({ s }) => s)))
  const named = foot === -1 ? undefined : titleIn(box, log)
  if (!named || !log.hasNumber(named.weld)) return undefined
  const { cells } = box[foot]!
  const below = box.slice(foot + 1)
  // With methods below, only the text of the first heading changes; its grid stays, because the
  // rows are matched by it. Lines whose first cell has a label with a colon, such as "Date: ", are
  // left out of the rows.
  const areMethods = below.some(({ cells: [first] }) => detectMethod(first!.s))
  return {
    weld: named.weld,
    place: named.drawing,
    header: areMethods ? [{ ...cells[0]!, s: 'Method' }, ...cells.slice(1)] : cells,
    rows: below.filter(({ cells: [first] }) => !/:(?: |$)/.test(first!.s)),
  }
}

const isHeader = ({ cells }: Box[number]): boolean =>
  cells.length > 2 && cells.every(({ s, grid }) => grid && !/\d/.test(s))

/** "Acc   Rej" over their ticks tells no result. */
const isOfFilms = ([, header]: Box): boolean =>
  header !== undefined && isHeader(header) && /Accept|Reject/.test(verdictOf(header.cells.at(-1)!.s))

type Box = readonly { line: LayoutLine; cells: LayoutCell[] }[]

/** The lines of each drawn table, with its own cells alone */
function boxesOf({ lines }: LayoutPage): Box[] {
  // One printed line may run through several boxes side by side, so its cells are parted by table
  // before the lines of each table are gathered. Cells outside any table end up under undefined
  // and are dropped.
  const all = lines.flatMap(line => {
    const byTable = Map.groupBy(cellsOf(line), ({ grid, table }) => grid?.table ?? table)
    return Array.from(byTable, ([table, cells]) => ({ table, line, cells }))
  })
  const boxes = Map.groupBy(all, ({ table }) => table)
  boxes.delete(undefined)
  // The limit applies after the split, so a long table of many cards is measured box by box. A box
  // of 19 lines is the longest that stays.
  return [...boxes.values()].flatMap(boxesWithin).filter(({ length }) => length < MOST_LINES)
}

/** Boxes that share their borders: "JOINT NO.   SIZE" stands at the head of each. */
function boxesWithin(table: Box): Box[] {
  const cells = table.flatMap(({ line, cells }) => cells.map(cell => ({ line, cell, grid: cell.grid })))
  const { s: head } = cells[0]!.cell
  const corners = cells.flatMap(({ cell, grid }) => (cell.s === head && grid ? [grid] : []))
  if (corners.length < FEWEST || weldColumn([headingInEnglish(head)]) === -1) return [table]
  // Corners stand in reading order, so the last one that is neither below nor right of a cell is
  // its own. With corners at columns 0 and 4 of rows 0 and 5, a cell at column 5, row 2 passes
  // over both in row 5 and belongs to column 4, row 0.
  const cornerOf = ({ grid }: (typeof cells)[number]) =>
    grid && corners.findLast(({ columns, rows }) => columns[0] <= grid.columns[0] && rows[0] <= grid.rows[0])
  return Array.from(Map.groupBy(cells, cornerOf).values(), box =>
    Array.from(
      Map.groupBy(box, ({ line }) => line),
      ([line, cells]) => ({ line, cells: cells.map(({ cell }) => cell) }),
    ),
  )
}

/** "Weld 2-FW4", "PV-0413-01 / W004"; an analyzer prints the time above it. */
function titleIn(box: Box, log: Log): { weld: string; drawing: string } | undefined {
  // Four forms are tried in turn and the first that fits wins. The last two don't look the weld up
  // in the log, so a caller has to, as `cardIn` and `examinationsIn` do.
  const [first = '', second = ''] = box.map(({ cells }) => cells.map(({ s }) => s).join('   '))
  const [labels, values, below] = box.map(({ cells }) => cells.map(({ s }) => s))
  // "Junta   J-1   Diam.   4"" below its drawing
  const isOfWeld = weldColumn([headingInEnglish(values?.[0] ?? '')]) === 0 && log.hasNumber(values?.[1] ?? '')
  if (isOfWeld && log.index.named(labels!.slice(1).join(' ')).places.size > 0)
    return { weld: values![1]!, drawing: labels!.slice(1).join('   ') }
  // "JOINT NO.   DWG / SHEET" over "11   505-7411820 / 3", or "JOINT NO.   SIZE" with "WELDER   RESULT" below its values
  const areLabels = labels!.length > 1 && labels!.length === values?.length && !/\d/.test(labels!.join())
  const at = areLabels ? weldColumn(labels!.map(headingInEnglish)) : -1
  const isPlaced =
    values?.some((value, other) => other !== at && log.index.named(value).places.size > 0) ||
    (below && below.length > 1 && !/\d/.test(below.join()))
  if (at !== -1 && isPlaced && log.hasNumber(values![at]!))
    return { weld: values![at]!, drawing: values!.filter((_, other) => other !== at).join('   ') }
  const named = TITLE.exec(wordsInEnglish(first))
  if (named) return { weld: named[1]!, drawing: named.input.slice(0, named.index).trim() }
  // "PV-0413-01 / W004" gives the drawing "PV-0413-01" and the weld "W004". The second line is
  // used where the first doesn't fit, and the drawing must be known to the index.
  const [, drawing = '', weld = ''] =
    [first, second].map(text => PLACED.exec(text.replace(/\s+/g, ' '))).find(found => found !== null) ?? []
  return drawing && log.index.named(drawing).places.size > 0 ? { weld, drawing } : undefined
}
const PLACED = /^(?:ID: ?)?(\S*\d\S*?) ?[/–-] ?(\p{L}{1,3}-?\d{1,4}(?: ?R\d)?)$/u

function cardIn(box: Box, log: Log): Card | undefined {
  const [title, ...others] = box
  const named = titleIn(box, log)
  const { weld = '' } = named ?? {}
  if (!named || !log.hasNumber(weld)) return undefined
  const told = others.flatMap(({ cells }) => resultsIn(cells))
  const last = others.at(-1)?.cells.at(-1)?.s ?? ''
  // "Not assessed", where other boxes have their result
  const results =
    told.length > 0 || !/^\p{Lu}\p{L}+(?: \p{L}+){0,2}$/u.test(last) ? told : [{ method: '', result: last }]
  // The first drawing mentioned in the box, from the title down, goes before the one `titleIn`
  // found.
  const places = [title!, ...others].flatMap(({ cells }) => log.index.mentions(cells.map(({ s }) => s).join('   ')))
  const lines = [title!, ...others].map(({ line }) => line)
  const drawing = places[0]?.text ?? named.drawing
  return results.length > 0 ? { weld, drawing, lines, results } : undefined
}

/** "LT   [ ] pass   [X] fail", "Max 186   PASS", "PT   SAT   By   RM 2/9" */
function resultsIn(cells: readonly LayoutCell[]): Card['results'] {
  const text = cells.map(({ s }) => s).join('   ')
  const boxed = withBoxes(text.replace(/\[\s+\]/g, '[ ]'))
  if (/[☒☐]/.test(boxed)) {
    // "☐ ROOT   ☒ FINAL   ☒ SAT   ☐ UNSAT"
    const options = [...boxed.matchAll(/[☒☐]([^☒☐]*)/g)]
    // Boxes before the first verdict tick something else: "☒ FINAL" is passed over, and "☒ SAT   ☐
    // UNSAT" decides. With no cross from there on the result is blank, but it is still an entry,
    // so `cardIn` keeps the card.
    const first = options.find(([, option = '']) => /Accept|Reject/.test(verdictOf(option.trim())))
    if (!first) return []
    const choice = boxed.slice(first.index)
    const result = choice.includes('☒') ? decided(verdictOf(choice)) : ''
    return [{ method: detectMethod(boxed.slice(0, options[0]!.index)), result }]
  }
  const words = cells.map(({ s }) => s)
  if (sayBoth(words)) return markedIn(words)
  const [label = '', result = ''] = words
  const method = withoutMethod(label) ? '' : detectMethod(label)
  if (method && /Accept|Reject/.test(verdictOf(result))) return [{ method, result }]
  // "Result: NOT OK ind. 2 root, lack of penetration"
  const told = /^results? ?: ?((?:not )?(?:ok|acc\w*|rej\w*|pass|fail))\b/i.exec(cells.at(-1)!.s)?.[1]
  if (told) return [{ method: '', result: told }]
  // "Outcome: NEGATIVE – new test necessary"
  const last = cells.at(-1)!.s.replace(/^(?:outcome|results?|esito|evaluation|assessment) ?: ?|(?<=^[^–]*) – .*$/gi, '')
  const isResult = /^(?:positive|negative)$/i.test(last) || /Accept|Reject/.test(verdictOf(last))
  // Only one or two words of letters may be left, so a measured value or a whole sentence isn't
  // taken for a result.
  return /^\p{L}{2,}(?: \p{L}+)?$/u.test(last) && isResult ? [{ method: '', result: last }] : []
}

/** "X   accepted   rejected", "accepted   rejected   X"; of a cross between them nobody can tell whose it is. */
function markedIn(words: readonly string[]): Card['results'] {
  const options = words.flatMap((word, at) => (/Accept|Reject/.test(verdictOf(word)) ? [at] : []))
  const mark = words.findIndex(word => /^[x✓✔✗]$/i.test(word))
  // In "accepted   rejected   X" the options are 0 and 1 and the mark is 2, so "rejected" is
  // chosen. In "accepted   X   rejected" the mark at 1 lies between 0 and 2, and no result comes
  // back.
  const chosen =
    mark === -1 ? undefined : mark < options[0]! ? options[0] : mark > options.at(-1)! ? options.at(-1) : undefined
  return chosen === undefined ? [] : [{ method: '', result: words[chosen]! }]
}

function tableOf(page: LayoutPage, cards: readonly Card[]): LayoutTable {
  // A card with results for two methods becomes two rows, both tied to its first line.
  const rows = cards.flatMap(({ weld, drawing, results, lines }) =>
    results.map(({ method, result }) => ({ cells: [drawing, weld, method, result], line: lines[0]! })),
  )
  return madeTable(
    page,
    ['Drawing', 'Weld No.', 'Method', 'Result'],
    rows,
    cards.flatMap(({ lines }) => lines),
  )
}
