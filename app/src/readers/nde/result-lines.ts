// Reads weld results from the text of an NDE report that came without its page layout. Gaps still part the cells
// of a row, but where one is blank nobody can tell whose columns the others are: then only what is sure counts.
import { isAnswer, labelish } from '../cell-kinds.ts'
import { lines } from '../labelled-values.ts'
import { cellsOf, isHeaderLine, withoutRules } from '../layout-tables.ts'
import { weldKey } from '../weld-key.ts'
import { type Finding, isFooter } from './findings.ts'
import { type DrawingFinder, drawingFinder, type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { legendOf } from './legend.ts'
import { blocksOf, hasResults } from './result-columns.ts'
import { type Columns, columnsOf, rowReader } from './result-rows.ts'
import { isBlank, resultInWords, type Verdict, verdictOf } from './results.ts'
import { weldsNamed } from './running-text.ts'
import { weldsOfCell } from './weld-cell.ts'

/** Where the reader stands in the text. */
interface Place {
  drawing: string
  /** Those of the last line that named any: they take further views. */
  welds: Finding[]
  /** Views stand above the first weld, so its number is printed beside the middle of them. */
  isCentred: boolean
  /** What the last view says may then be of the next weld as well. */
  doubt?: Pick<Finding, 'verdict' | 'line'> | undefined
}

export function findingsInLines(text: unknown, known: readonly KnownWeld[]): Finding[] {
  const findDrawing = drawingFinder(known)
  const legend = legendOf(text)
  const readRow = rowReader(known, findDrawing, legend)
  const readPart = partReader(known, findDrawing, legend)
  const prefixes = weldPrefixes(known)
  const place: Place = { drawing: '', welds: [], isCentred: false }
  let table: Table | undefined
  let isUnderHeader = false
  return lines(text).flatMap((line): Finding[] => {
    const cells = withoutRules(cellsOf({ text: line.replace(BETWEEN_BOXES, ' ') }))
    if (!cells.length) return []
    const texts = cells.map(cell => cell.s)
    if (table && headsTicks(texts)) {
      table.columns.accepts.push(-1)
      return []
    }
    if (isHeaderLine(cells) || isPairOfHeaders(texts)) {
      const below = tableUnder(texts, prefixes)
      // The second line of a header takes nothing back.
      if (isUnderHeader && !below && !texts.some(resultInWords)) return []
      isUnderHeader = below !== undefined
      // "B-C   Porosity   Reject" has the look of a header too, but is shorter than the table's.
      if (below || (table?.width === texts.length && !texts.some(resultInWords))) {
        table = below
        return []
      }
    }
    isUnderHeader = false
    const { columns, fullRows } = table ?? {}
    const rows = fullRows?.(texts) ?? []
    if (!columns || !rows.length) return readPart(line, texts, place, table)
    return rows.flatMap(cells => {
      const row = readRow(cells, columns, place)
      if (typeof row === 'string') return []
      return begin(place, row.welds)
    })
  })
}

/** The welds of a line, with what the line above leaves in doubt. */
function begin(place: Place, findings: Finding[], welds = findings): Finding[] {
  const { doubt } = place
  place.welds = welds
  place.doubt = undefined
  return doubt ? [...findings, ...findings.slice(0, 1).map(weld => ({ ...weld, ...doubt }))] : findings
}

/** "[X] Accept   [ ] Reject" is one cell. */
const BETWEEN_BOXES = /(?<=(?:\[[ x]?\]|[☐☒☑□]) ?[a-z]{1,12}\.?) {2,9}(?=\[[ x]?\]|[☐☒☑□])/gi

/** What the last header above a line tells of it. */
interface Table {
  width: number
  columns: Columns
  /** Its last column holds results. */
  endsWithResult: boolean
  /** The rows side by side on a line on which no cell is blank, so that each stands in its column. */
  fullRows: (cells: string[]) => string[][]
}

function tableUnder(headers: string[], prefixes: ReadonlySet<string>): Table | undefined {
  const inBlocks = blocksOf(headers)
  const block = inBlocks(headers)[0]!
  const columns = columnsOf(block)
  if (!columns) return undefined
  return {
    width: headers.length,
    columns,
    endsWithResult: [...columns.results, ...columns.evaluations].includes(block.length - 1),
    fullRows(cells) {
      const rows = cells.length === headers.length ? inBlocks(cells) : []
      // Of two columns to be ticked one is blank, unless it says "N/A".
      const { accepts, rejects } = columns
      const ticks = accepts.length && rejects.length ? [...accepts, ...rejects] : []
      if (ticks.length && !rows.every(row => ticks.some(at => isBlank(row[at] ?? '')))) return []
      // A line of the report's heading may have as many cells, but names no weld.
      return rows.some(row => weldsOfCell(row[columns.weld]!, prefixes).length > 0) ? rows : []
    },
  }
}

/** Under a merged label "Interpretation" the columns to be ticked have a line of their own. */
const headsTicks = (texts: string[]) =>
  texts.length === 2 && /^(?:acc[a-z]*|yes|a)\.?$/i.test(texts[0]!) && /^(?:rej[a-z]*|no|r)\.?$/i.test(texts[1]!)

/** "Weld ID   Evaluation" */
function isPairOfHeaders(texts: string[]): boolean {
  const columns = texts.length === 2 && texts.every(labelish) ? columnsOf(texts) : undefined
  return columns !== undefined && hasResults(columns)
}

/** Reads prose, and rows of a table that have blank cells. */
function partReader(known: readonly KnownWeld[], findDrawing: DrawingFinder, legend: ReadonlyMap<string, Verdict>) {
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)
  const numbers = new Set(known.map(weld => /\d{1,5}[A-Z]?$/.exec(weldKey(weld.weldNo))?.[0]))
  /** The welds behind which another one may have begun unnoticed. */
  let doubted: Finding[] | undefined

  return (line: string, cells: string[], place: Place, table: Table | undefined): Finding[] => {
    const { drawing, rest } = findDrawing(line)
    place.drawing = drawing || place.drawing
    const isWeld = (cell = '') => /^\d{1,5}[A-Z]?$/i.test(cell) && findWeld(cell, place.drawing) !== undefined
    const inFirstColumn = table?.columns.weld === 0 && !table.columns.isOfItems && isWeld(cells[0])
    const named = inFirstColumn
      ? [{ token: cells[0]!, result: resultInWords(cells.slice(1).join('; ')) }]
      : weldsNamed(rest, prefixes, table !== undefined)
    if (named.length) {
      const only = named.length === 1 && table && !isFooter(cells[0]!) ? verdictOfPart(cells, table, legend) : ''
      const isListed = table !== undefined && hasResults(table.columns)
      const findings = named.map(({ token, result }): Finding => {
        // Which column is ticked cannot be told.
        const verdict = table?.columns.accepts.length && result !== 'Reject' ? '' : result || only
        return { token, weld: findWeld(token, place.drawing), verdict, isListed, line: line.trim() }
      })
      return begin(place, findings, findings.slice(-1))
    }

    if (isFooter(cells[0]!) || (!table && cells.length < 3)) return []
    const verdict = verdictOfPart(cells, table, legend)
    if (table && verdict && !place.welds.length) place.isCentred = true
    // "2   13   Reject" may be the second view of the weld above, or weld 13.
    const usesPlainNumbers = !place.welds.some(({ token }) => /^[A-Z]/.test(token))
    if (usesPlainNumbers && cells.some(cell => numbers.has(cell))) doubted = place.welds
    const view = { verdict, line: cells.join('  ') }
    const isUnsure = doubted === place.welds || place.welds.length !== 1 || place.isCentred
    if (verdict === 'Reject' && isUnsure && (table || place.welds.length)) {
      const shown = { token: cells.slice(0, 3).join(' '), weld: undefined, ...view }
      if (place.isCentred) place.doubt = { ...view, verdict: 'Unclear' }
      return [...place.welds.map((weld): Finding => ({ ...weld, ...view, verdict: 'Unclear' })), shown]
    }
    const isInDoubt =
      table && (verdict === 'Unclear' || verdict === 'Retake' || (verdict === '' && cells.some(isAnswer)))
    if (verdict !== 'Reject' && !isInDoubt) return []
    if (place.isCentred) place.doubt = { ...view, verdict: 'Unclear' }
    return place.welds.map(weld => ({ ...weld, ...view, verdict: verdict || 'Unclear' }))
  }
}

/** Words tell a result wherever they stand, a letter only at the end of a table that ends with its results. */
function verdictOfPart(cells: string[], table: Table | undefined, legend: ReadonlyMap<string, Verdict>): Verdict {
  // "R = Reject" explains a letter.
  const words = new Set(cells.map(cell => (/^\S+ ?=/.test(cell) ? '' : resultInWords(cell))).filter(Boolean))
  if (words.size) return words.size === 1 ? [...words][0]! : 'Unclear'
  return table?.endsWithResult ? verdictOf(cells.at(-1), legend) : ''
}
