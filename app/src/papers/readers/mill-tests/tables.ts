// Reads every table of one certificate - chemistry, strengths, items - into its heats.
import { analysisOf, namesAnalysis } from './analysis-names.ts'
import type { LayoutToken } from './cell-words.ts'
import { isAnalysisKey, type ReadContext } from './chemistry.ts'
import { colFor, type TableColumn } from './columns.ts'
import { heatsLabelledOn } from './heat-labels.ts'
import { type HeatsByPiece, heatBesideItsColumn } from './row-heat.ts'
import type { TableLine } from './row-places.ts'
import { addNotes, addRow, emptyHeat, type HeatEntry } from './row-results.ts'
import { readHeader, type TableHeader } from './table-header.ts'
import { rowsBelow, type TableRow } from './table-rows.ts'
import { readTallHeader } from './tall-header.ts'
import { isHeatLike, numOf } from './values.ts'

export type Heats = Map<string, HeatEntry>

/** What the tables read so far tell. */
interface Known {
  heats: Heats
  pieces: HeatsByPiece
  /** The analyses of the table right above, whose other elements can follow: "V  CB  TI" below "HEAT  C  MN  P". */
  above?: { columns: TableColumn[]; heats: (string | undefined)[]; end: number }
}

/** The heats by their number, in the order first met. Tables that tell of no heat belong to the `only` one. */
export function readTables(lines: TableLine[], context: ReadContext, only?: HeatEntry): Heats {
  const heats = readWith(lines, context, new Map(only && [[only.heat, only]]), only)
  // The first table can have its heats under "Element", and only a later one tells that they are heats.
  const isIncomplete = !only && heats.values().some(({ chem }) => Object.keys(chem).length === 0)
  const again = () => readWith(lines, context, new Map(Array.from(heats.keys(), heat => [heat, emptyHeat(heat)])))
  return isIncomplete ? again() : heats
}

function readWith(lines: TableLine[], context: ReadContext, heats: Heats, only?: HeatEntry): Heats {
  const known: Known = { heats, pieces: new Map() }
  let start = 0
  let at = 0
  /** "Heat No.: 5H2207" above tables of its own. */
  let labelled = only
  while (at < lines.length) {
    const header = readHeader(lines, at, start) ?? readTallHeader(lines, at, start)
    if (header) {
      const above = new Set(lines.slice(start, header.end).flatMap(line => heatsLabelledOn([line.text])))
      if (above.size) labelled = above.size === 1 ? heatOf(known.heats, [...above][0]!) : only
      const isRightBelow = known.above?.end === at
      if (!isRightBelow) known.above = undefined
      start = readTable(lines, header, known, context, labelled)
    }
    at = header ? start : at + 1
  }
  return known.heats
}

/** Answers the line at which the table ends. */
function readTable(
  lines: TableLine[],
  header: TableHeader,
  known: Known,
  context: ReadContext,
  only?: HeatEntry,
): number {
  const { columns, rows, end } = rowsBelow(lines, header)
  const hasHeats = columns.some(({ key }) => key === 'heat')
  const heats = hasHeats
    ? heatsInColumn(rows, columns)
    : (heatsAbove(rows, columns, known) ?? rows.map(row => knownHeatOn(row, known)))
  const [first, second] = new Set(known.above?.heats)
  // Strengths right below the analysis of one heat are its own.
  const above = first && !second ? heatOf(known.heats, first) : undefined
  known.above = { columns, heats: above && !hasHeats ? heats.map(heat => heat ?? above.heat) : heats, end }
  let current = hasHeats ? undefined : (only ?? above)
  let rowOfHeat = 0
  rows.forEach((row, at) => {
    const { tokens, type, labelled, pieces, isPlaced, isLimit } = row
    const heat = heats[at]
    if (heat) current = heatOf(known.heats, heat)
    else if (!hasHeats && pieces.length) current = (known.heats.size === 1 && only) || above
    rowOfHeat = heat ? 1 : rowOfHeat + 1
    if (!current || labelled || isLimit) return
    if (heat) for (const piece of pieces) addPiece(known.pieces, piece, current.heat)
    if (!isPlaced) {
      if (heat) addNotes(current, [OUT_OF_PLACE])
      // What follows may go on with this row.
      current = undefined
      return
    }
    if (isHot(tokens, columns)) return
    const isName = (token: LayoutToken) =>
      token === type || (type !== undefined && token.cell === type.cell && namesAnalysis(type.cell.s))
    const results = tokens.filter(token => !isName(token) && token.s.toUpperCase() !== heat)
    const isProduct = type ? analysisOf(type) === 'product' : header.isProductAnalysis
    const named = header.secondRow && rowOfHeat % 2 === 0 ? header.secondRow : columns
    addRow(current, results, named, { isProduct, scale: header.scale }, context)
  })
  return end
}

/** Steel yields earlier when it is hot: a test at 300 °C tells nothing of its grade. */
const isHot = (tokens: LayoutToken[], columns: TableColumn[]): boolean =>
  !columns.some(({ key }) => isAnalysisKey(key)) &&
  tokens.some(token => {
    const { key, label = '' } = colFor(columns, token) ?? {}
    return key === '?' && TEMPERATURE.test(label) && (numOf(token.s) ?? 0) > (/°? ?F\b/.test(label) ? 120 : 50)
  })
/** "Temp. °C", but not the impact test "KV2 at -10 °C" */
const TEMPERATURE = /temp|(?<!\d ?)(?:° ?[CF]\b|℃)/i

const OUT_OF_PLACE = 'Some values could not be matched with their columns — enter them from the certificate'

function heatOf(heats: Heats, printed: string): HeatEntry {
  const number = printed.toUpperCase()
  const known = heats.get(number) ?? emptyHeat(number)
  heats.set(number, known)
  return known
}

/** The heat that each row names; none where it goes on with the one above. */
function heatsInColumn(rows: TableRow[], columns: TableColumn[]): (string | undefined)[] {
  /** The heading "Heat" does not stand over the heats. */
  let isSetOff = false
  let isFirst = true
  return rows.map((row, at) => {
    let heat: LayoutToken | undefined = row.heat ?? mergedHeat(rows, at, columns)
    if (!heat && (isFirst || isSetOff)) {
      heat = heatBesideItsColumn(row.tokens)
      isSetOff ||= heat !== undefined
    }
    if (heat) isFirst = false
    return heat?.s.toUpperCase()
  })
}

/**
 * A number merged over the rows of its heat stands beside the middle one, or between two: the heat analysis above
 * it is its own, too, when it stands beside that of the product or beside no analysis, but strengths that are merged as well.
 */
function mergedHeat(rows: TableRow[], at: number, columns: TableColumn[]): LayoutToken | undefined {
  const { type } = rows[at]!
  if (rows[0]!.heat || !type || analysisOf(type) !== 'heat') return undefined
  const next = rows.slice(at + 1, at + 3).find(row => row.heat)
  const isOfProduct = next?.type && analysisOf(next.type) === 'product'
  const isResult = (token: LayoutToken) => isAnalysisKey(colFor(columns, token)?.key ?? '')
  const isAlone = next && !next.tokens.some(token => token !== next.heat && isResult(token))
  return isOfProduct || isAlone ? next.heat : undefined
}

/** A table without a column of heats may still name one, or a plate, lot or coil that another table gives for it. */
function knownHeatOn({ tokens, labelled, pieces: named }: TableRow, { heats, pieces }: Known): string | undefined {
  if (labelled) return labelled
  const heat = tokens.find(({ s }) => isHeatLike(s) && heats.has(s.toUpperCase()))
  if (heat) return heat.s.toUpperCase()
  const found = new Set(named.map(piece => pieces.get(piece)).filter(number => number))
  return found.size === 1 ? [...found][0] : undefined
}

/** Where a table goes on with the elements that the one above had no room for, row by row. */
function heatsAbove(rows: TableRow[], columns: TableColumn[], { above }: Known): (string | undefined)[] | undefined {
  const isOther = ({ key }: TableColumn) => isAnalysisKey(key) && !above?.columns.some(column => column.key === key)
  const goesOn = above?.columns.some(({ key }) => isAnalysisKey(key)) && columns.every(isOther)
  return goesOn && above?.heats.length === rows.length && rows.every(row => !row.labelled) ? above.heats : undefined
}

const addPiece = (pieces: HeatsByPiece, piece: string, heat: string) =>
  pieces.set(piece, (pieces.get(piece) ?? heat) === heat ? heat : '')
