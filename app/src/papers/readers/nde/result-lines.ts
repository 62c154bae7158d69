// Reads weld results from the text of an NDE report that came without its page layout. Gaps still part the cells
// of a row, but where one is blank nobody can tell whose columns the others are: then only what is sure counts.

import { weldKey } from '../../../trade/weld-key.ts'
import { isAnswer, isName, labelish } from '../cell-kinds.ts'
import { lines, PERSON } from '../labelled-values.ts'
import { cellsOf, isHeaderLine, withoutRules } from '../layout-tables.ts'
import { type Finding, headsSignatures, isDayOfSigning, isFooter } from './findings.ts'
import { type KnownWeld, weldFinder, weldPrefix, weldPrefixes } from './known-welds.ts'
import { legendOf } from './legend.ts'
import { type DrawingFinder, placeReader } from './places.ts'
import { blocksOf, hasResults } from './result-columns.ts'
import { type Columns, columnsOf, rowReader, type Place as TablePlace } from './result-rows.ts'
import { resultInWords, statedInWords } from './results.ts'
import { DEFECT } from './row-verdict.ts'
import { weldsNamed } from './running-text.ts'
import { isSentence, sentencesOf, withoutWraps } from './sentences.ts'
import { isOfWeld, isOwnAccept } from './unknown-columns.ts'
import { isBlank, type Verdict, verdictOf } from './verdicts.ts'
import { weldsOfCell } from './weld-cell.ts'

/** Where the reader stands in the text. */
interface Place extends TablePlace {
  /** Those of the last line that named any: they take further views. */
  welds: Finding[]
  /** Below the names of those who sign. */
  isFoot?: boolean
  /** Views stand above the first weld, so its number is printed beside the middle of them. */
  isCentred: boolean
  /** What the last view says may then be of the next weld as well. */
  doubt?: Pick<Finding, 'verdict' | 'line'> | undefined
}

/** `tokens`: as the report writes its welds, where the log may have them without letters. */
export function findingsInLines(text: unknown, known: readonly KnownWeld[], tokens: readonly string[] = []): Finding[] {
  const { findDrawing } = placeReader(known)
  const legend = legendOf(text)
  const readRow = rowReader(known, legend)
  const prefixes = weldPrefixes(known).union(new Set(tokens.map(weldPrefix)))
  const readPart = partReader(known, findDrawing, legend, prefixes)
  const numbers = numbersOf(known)
  const place: Place = { drawings: [], welds: [], isCentred: false }
  let table: Table | undefined
  let isUnderHeader = false
  return withoutWraps(lines(text))
    .flatMap(line => (/\S {2}/.test(line) ? [line] : sentencesOf(line)))
    .flatMap((line): Finding[] => {
      const cells = withoutRules(cellsOf({ text: line.replace(BETWEEN_BOXES, ' ') }))
      if (!cells.length) return []
      const texts = cells.map(cell => cell.s)
      const { drawing } = table ? { drawing: '' } : findDrawing(line)
      if (drawing) place.drawings = [drawing]
      if (table && headsTicks(texts)) {
        // More columns than the first line of the header names, and nobody can tell which one is ticked.
        table.columns.accepts.push(-1)
        table.fullRows = () => []
        return []
      }
      if (isHeaderLine(cells) || isPairOfHeaders(texts)) {
        const below = tableUnder(texts, prefixes, numbers)
        // The second line of a header takes nothing back.
        const isMore = !below || (table && hasResults(table.columns) && !hasResults(below.columns))
        if (isUnderHeader && isMore && !texts.some(resultInWords)) return []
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
        return row.welds.length ? begin(place, row.welds) : readPart(line, texts, place, table)
      })
    })
}

/** The welds of a line, with what the line above leaves in doubt. */
function begin(place: Place, findings: Finding[], welds = findings): Finding[] {
  const { doubt } = place
  place.welds = welds
  place.isFoot = false
  place.isLettered ||= welds.some(({ token }) => /^[A-Z]/.test(token))
  place.doubt = undefined
  return doubt ? [...findings, ...findings.slice(0, 1).map(weld => ({ ...weld, ...doubt }))] : findings
}

/** "[X] Accept   [ ] Reject" is one cell. */
const BETWEEN_BOXES = /(?<=(?:\[[ x]?\]|[☐☒☑□]) ?[a-z]{1,12}\.?) {2,9}(?=\[[ x]?\]|[☐☒☑□])/gi

/** The project's weld numbers without their letters. */
const numbersOf = (known: readonly KnownWeld[]) =>
  new Set(known.map(weld => /\d{1,5}[A-Z]?$/.exec(weldKey(weld.weldNo))?.[0] ?? ''))

/** What the last header above a line tells of it. */
interface Table {
  width: number
  columns: Columns
  /** Its last column holds results. */
  endsWithResult: boolean
  /** The rows side by side on a line on which no cell is blank, so that each stands in its column. */
  fullRows: (cells: string[]) => string[][]
}

function tableUnder(headers: string[], prefixes: ReadonlySet<string>, numbers: ReadonlySet<string>): Table | undefined {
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
      // "0-20" is a part of a weld.
      const named = rows
        .flatMap(row => weldsOfCell(row[columns.weld]!, prefixes))
        .filter(token => !/^\d+-\d+$/.test(token))
      const isOfProject = (token: string) =>
        weldPrefix(token) ? prefixes.has(weldPrefix(token)) : numbers.has(/^\d*/.exec(token)![0])
      // "ID" may be the welder's, where the weld stands in another cell.
      const isOther = !named.some(isOfProject) && cells.some(cell => weldsOfCell(cell, prefixes).some(isOfProject))
      return named.length && !isOther ? rows : []
    },
  }
}

/** Under a merged label "Interpretation" the columns to be ticked have a line of their own. */
const headsTicks = (texts: string[]) =>
  texts.length < 6 &&
  texts.every(text => labelish(text) && !isName(text)) &&
  texts.some(
    (text, at) => /^(?:acc[a-z]*|yes|a)\.?$/i.test(text) && /^(?:rej[a-z]*|no|r)\.?$/i.test(texts[at + 1] ?? ''),
  )

/** "Weld ID   Evaluation", but not "Weld 101   Accepted" */
function isPairOfHeaders(texts: string[]): boolean {
  const columns =
    texts.length === 2 && texts.every(text => labelish(text) && !/\d/.test(text)) ? columnsOf(texts) : undefined
  return columns !== undefined && (hasResults(columns) || columns.remarks.length > 0)
}

/** A line of so many cells is taken for a row, header or not. */
const ROW_CELLS = 3

/** Reads prose, and rows of a table that have blank cells. */
function partReader(
  known: readonly KnownWeld[],
  findDrawing: DrawingFinder,
  legend: ReadonlyMap<string, Verdict>,
  prefixes: ReadonlySet<string>,
) {
  const findWeld = weldFinder(known)
  const numbers = numbersOf(known)
  /** The welds behind which another one may have begun unnoticed. */
  let doubted: Finding[] | undefined

  return (line: string, cells: string[], place: Place, table: Table | undefined): Finding[] => {
    if (isDayOfSigning(line)) return []
    const { drawing, rest } = findDrawing(line)
    if (drawing) place.drawings = [drawing]
    // Below a mere list of welds a sentence tells the results.
    const isBelowList = isSentence(cells) && table && !hasResults(table.columns)
    const isRow = !isBelowList && (table !== undefined || cells.length >= ROW_CELLS)
    const verdict = verdictOfPart(cells, table, legend)
    // In a row, or alone on its line beside the middle of its films.
    const isListed = cells.length > 1 || /^\S+$/.test(cells[0]!)
    const finding = (token: string, verdict: Verdict): Finding => {
      return { token, weld: findWeld(token, place), verdict, isListed, line: line.trim() }
    }
    const isWeld = (cell = '') => /^\d{1,5}[A-Z]?$/i.test(cell) && findWeld(cell, place) !== undefined

    const isFirst = table?.columns.weld === 0 && !table.columns.isOfItems && isWeld(cells[0])
    const named = isFirst ? [{ token: cells[0]!, result: verdict }] : weldsNamed(rest, prefixes, isRow)
    if (named.length) {
      const isOne = named.length === 1 && isRow && !isFooter(cells[0]!)
      const findings = named.map(({ token, result }) => {
        const said = isOne ? verdict : result
        // Which column is ticked cannot be told.
        return finding(token, table?.columns.accepts.length && said !== 'Reject' ? '' : said)
      })
      return begin(place, findings, findings.slice(-1))
    }

    // "1 No. weld rejected" sums up.
    const isRule =
      cells.length === 1 && /\b(?:shall|must|will|if|may)\b|^\W*\d+ (?:nos?\b\.? )?(?:weld|joint)s?\b/i.test(line)
    place.isFoot ||= headsSignatures(cells)
    // A "CLIENT REP" rejects nothing.
    if (isFooter(cells[0]!) || isRule || headsSignatures(cells) || (place.isFoot && verdict !== 'Reject')) return []
    // A plain number at the start of a row may be a weld: it is shown, but takes no result.
    const listed = cells
      .slice(0, isRow ? 2 : 1)
      .filter(cell => /^\d{2}/.test(cell) && isWeld(cell))
      .map(token => finding(token, ''))
    if (listed.length && verdict !== 'Reject') return begin(place, listed.slice(0, 1))
    if (!table && cells.length < 3) return []
    return [...viewOf({ verdict, line: cells.join('  ') }, cells, place, table), ...listed]
  }

  /** What a line without a weld says of those above it. */
  function viewOf(
    view: Pick<Finding, 'verdict' | 'line'>,
    cells: string[],
    place: Place,
    table: Table | undefined,
  ): Finding[] {
    const { verdict } = view
    if (table && verdict && !place.welds.length) place.isCentred = true
    // "2   13   Reject" may be the second view of the weld above, or weld 13.
    const usesPlainNumbers = !place.welds.some(({ token }) => /^[A-Z]/.test(token))
    if (usesPlainNumbers && cells.some(cell => numbers.has(cell))) doubted = place.welds
    const isTicked = verdict === '' && isView(cells) && cells.some(isAnswer)
    const isInDoubt =
      (table || cells.length >= ROW_CELLS) && (isTicked || verdict === 'Unclear' || verdict === 'Retake')
    if (verdict !== 'Reject' && !isInDoubt) return []

    const isUnsure = doubted === place.welds || place.welds.length !== 1 || place.isCentred
    const ofEach = isUnsure || verdict === '' ? 'Unclear' : verdict
    const found = place.welds.map((weld): Finding => ({ ...weld, ...view, verdict: ofEach }))
    if (place.isCentred) place.doubt = { ...view, verdict: 'Unclear' }
    const isShown = verdict === 'Reject' && isUnsure && (table || place.welds.length)
    return isShown ? [...found, { token: cells.slice(0, 3).join(' '), weld: undefined, ...view }] : found
  }
}

/** A reject may stand anywhere, an accept in a cell of its own, a letter only where the table ends with its results. */
function verdictOfPart(cells: string[], table: Table | undefined, legend: ReadonlyMap<string, Verdict>): Verdict {
  // "R = Reject" explains a letter.
  const said = cells.map(cell => (/^\S+ ?=/.test(cell) ? '' : statedInWords(cell)))
  const words = new Set(said.filter((result, at) => result && (result !== 'Accept' || isOwnAccept(cells[at]!))))
  if (words.size) return words.size > 1 || (words.has('Accept') && !isOfWeld(cells)) ? 'Unclear' : [...words][0]!
  // A note below the table is in none of its columns, nor are the ends of a scale: "0 mm   858 mm".
  const isOfTable =
    table?.endsWithResult && isView(cells) && !isSentence(cells) && !NO_RESULT.test(cells.at(-1)!) && !isSigned(cells)
  return isOfTable ? verdictOf(cells.at(-1), legend) : ''
}

/** "B-C   slag   R", but no number alone, nor "Client   Sign." and "Acceptance   B31.3 Table 341" */
const isView = (cells: readonly string[]): boolean =>
  cells.length > (/^\p{L}[\p{L}. /]{3,}$/u.test(cells[0]!) ? 2 : 1) &&
  /\p{L}|[✓✔]/u.test(cells.join('')) &&
  (/\d/.test(cells.join('')) || /^[A-Z](?: ?[-–] ?[A-Z])?$/.test(cells[0]!))

/** "Operator   Qualification   Signature   Date", "Kontroloval   Radim Zlámalík, VT2   Podpis" */
const isSigned = (cells: readonly string[]): boolean =>
  cells.filter(cell => SIGNING.test(cell)).length > 1 || cells.some(cell => NAMED.test(cell) && !DEFECT.test(cell))

const SIGNING = /^(?:operator|qualification|signature|name|date|level|stamp|position|company)\W*$/i
const NAMED = new RegExp(`^(?=\\S+ )${PERSON.source}(?:,.*)?$`, 'u')

/** A length, a reading, several words, or a name like "MS101_W6_270" */
const NO_RESULT =
  /^(?!re[jp])(?=\S*\d\S*\d)\S{5,}$|^\d+(?:[.,]\d+)? ?(?:mm|cm|m|in|["”″])$|^\d*[.,:]\d+$|^\S+(?: \S+){3}/i
