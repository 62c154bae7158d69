// Reads reports that give one result for a whole page: a sheet for each weld, or a list of welds under one verdict.
import { weldKey } from '../../../trade/weld-key.ts'
import type { LayoutCell, LayoutLine } from '../document.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import { isMeasured, type MeasurementReader } from '../measurements/measured.ts'
import { type Finding, isFooter, isLegend } from './findings.ts'
import { verdictOfLine, verdictsAcross, weldsAcross, weldsLabelled } from './heading.ts'
import { type KnownWeld, type Where, weldFinder, weldPrefixes } from './known-welds.ts'
import { legendOf } from './legend.ts'
import { measuredInLines } from './measured-lines.ts'
import { placeReader } from './places.ts'
import { hasResults, resultColumns } from './result-columns.ts'
import { rowReader } from './result-rows.ts'
import { resultInWords } from './results.ts'
import { weldsNamed } from './running-text.ts'
import {
  acceptsAll,
  exceptionsOf,
  isSentence,
  labelsObservations,
  verdictOfObservation,
  withoutWraps,
} from './sentences.ts'
import { standing, type Verdict } from './verdicts.ts'
import { weldsOfCell } from './weld-cell.ts'

export type Page = readonly LayoutLine[]

export const pagesOf = (text: unknown): Page[] =>
  String(text ?? '')
    .split('\f')
    .map(page => page.split('\n').map(line => ({ text: line })))

/**
 * Where the heading names the weld, all that follows is about it, up to the next heading: ticked choices, the rows
 * of a table of films or indications. Comments on other welds say nothing. Nothing when no heading names a weld.
 */
export function findingsOnSheets(
  pages: readonly Page[],
  tables: readonly LayoutTable[],
  known: readonly KnownWeld[],
  measurements?: MeasurementReader,
): Finding[] | undefined {
  const { findDrawing } = placeReader(known)
  const findWeld = weldFinder(known)
  const prefixes = weldPrefixes(known)
  const verdictsOfRows = verdictsInTables(tables, known, pages)
  const measured = measurements && measuredInLines(pages, tables, measurements)
  const findings: Finding[] = []
  let welds: Finding[] = []
  const drawings = drawingsOfLines(pages, text => findDrawing(text).drawing)
  /** Said before the page names its weld. */
  let early: Pick<Finding, 'verdict' | 'view' | 'line' | 'measured'>[] = []
  let isBelowLabel = false

  const say = (said: (typeof early)[number]) => {
    if (!welds.length) early.push(said)
    const isOfAll = welds.length === 1 || said.verdict === 'Accept' || said.verdict === ''
    // A furnace load is heated together; readings are of one weld.
    const { readings, ...common } = said.measured ?? {}
    const measured = welds.length === 1 ? said.measured : common
    const verdict = isOfAll ? said.verdict : 'Unclear'
    findings.push(...welds.map(weld => ({ ...weld, ...said, verdict, ...(measured && { measured }) })))
  }

  const lines = pages.flat()
  const cellsOfLines = lines.map(cellsOf)
  const numbers = new Set(known.map(({ weldNo }) => weldKey(weldNo)))
  const isListOfItems = cellsOfLines.filter(([cell]) => cell && STATUS.test(cell.s)).length > 1
  const headsItem = ([cell]: readonly LayoutCell[]) =>
    isListOfItems && /\p{L}.*\d/u.test(cell!.s) && numbers.has(weldKey(cell!.s))
  for (const [at, line] of lines.entries()) {
    const values = measured?.get(line)
    if (isMeasured(values)) say({ verdict: '', line: line.text, measured: values })
    const row = verdictsOfRows.get(line)
    if (row?.verdict) {
      say(row)
      continue
    }
    const cells = cellsOfLines[at]!
    if (!cells.length) continue
    const text = textOf(line)
    const labelled = headsItem(cells) ? [cells[0]!.s] : weldsLabelled(cells, prefixes)
    const tokens =
      labelled.length > 0 ? labelled : weldsAcross(cells, cellsOfLines.slice(at + 1, at + 1 + MOST_BELOW), prefixes)
    if (tokens.length) {
      welds = tokens.map(token => ({
        token,
        weld: findWeld(token, drawings.get(line)),
        verdict: '',
        isListed: true,
        line: text,
      }))
      findings.push(...welds)
      for (const said of early) say(said)
      early = []
    }
    const listed = welds.length > 1 && !tokens.length ? verdictsListed(text, welds, prefixes) : []
    // "All were accepted except W-3" is about the others, too.
    if (listed.length && !(exceptionsOf(text) && listed.every(({ verdict }) => verdict === 'Unclear'))) {
      findings.push(...listed)
      continue
    }
    const ofEach = verdictsAcross(cells, welds.length)
    if (ofEach) findings.push(...welds.map((weld, at) => ({ ...weld, verdict: ofEach[at]!, line: text })))
    const verdict = ofEach ? '' : verdictOfLine(cells) || verdictOfObservation(text, isBelowLabel)
    isBelowLabel = labelsObservations(text)
    if (verdict) say({ verdict, line: text })
  }
  const isOpen = findings.every(({ verdict }) => verdict === '')
  return findings.length ? (isOpen && withExceptions(findings, pages.flat())) || findings : undefined
}

/** "CHW-08-1   Level 1, grid C4" over "Status: Pass": some programs print each item with its own result below it. */
const STATUS = /^(?:status|result|outcome|disposition|evaluation) ?: ?\S/i

/** Of the lines that a table of checks has */
const MOST_BELOW = 25

/** "Welds accepted: W-1, W-2" below the list of all */
function verdictsListed(line: string, welds: readonly Finding[], prefixes: ReadonlySet<string>): Finding[] {
  const said = weldsNamed(line, prefixes)
  const named = new Map(
    (said.length > 0 ? said : plainNumbersIn(line, prefixes)).map(({ token, result }) => [weldKey(token), result]),
  )
  return welds.flatMap(weld => {
    const verdict = named.get(weldKey(weld.token))
    return verdict ? { ...weld, verdict, line } : []
  })
}

/** "Rejected: 103, 105 (undersize fillet)" */
function plainNumbersIn(line: string, prefixes: ReadonlySet<string>): { token: string; result: Verdict }[] {
  const [, label = '', list = ''] = /^([^:\d]{3,40}):([^:]+)$/.exec(line) ?? []
  const result = resultInWords(label)
  const numbers = list.replace(/\([^()]*\)/g, '').trim()
  return result && !resultInWords(numbers) ? weldsOfCell(numbers, prefixes).map(token => ({ token, result })) : []
}

/**
 * The drawing of each line: it stands above, or where the heading of the page names the weld first, below it. The one
 * before it may tell on which line its spool is.
 */
export function drawingsOfLines(pages: readonly Page[], drawingIn: (text: string) => string): Map<LayoutLine, Where> {
  const places = new Map<LayoutLine, Where>()
  let drawings: string[] = []
  const add = (drawing: string) => {
    if (drawing && drawing !== drawings[0]) drawings = [drawing, ...drawings.slice(0, 1)]
  }
  for (const page of pages) {
    const named = page.map(line => drawingIn(textOf(line)))
    add(named.find(Boolean) ?? '')
    page.forEach((line, at) => {
      add(named[at]!)
      places.set(line, { drawings })
    })
  }
  return places
}

const textOf = (line: LayoutLine) =>
  cellsOf(line)
    .map(cell => cell.s)
    .join('   ')

interface RowVerdict {
  verdict: Verdict
  view: string
  line: string
}

/** What the rows of tables without a column of welds say, by their lines. */
function verdictsInTables(
  tables: readonly LayoutTable[],
  known: readonly KnownWeld[],
  pages: readonly Page[],
): Map<LayoutLine, RowVerdict> {
  const text = pages.flatMap(page => page.map(line => line.text)).join('\n')
  const readRow = rowReader(known, legendOf(text))
  const verdicts = new Map<LayoutLine, RowVerdict>()
  for (const { headers, rows, lines } of tables) {
    const columns = { weld: -1, drawing: -1, sheet: -1, spool: -1, isOfItems: false, ...resultColumns(headers, -1) }
    if (!hasResults(columns)) continue
    rows.forEach((cells, at) => {
      const row = readRow(cells, columns, { drawings: [] })
      if (typeof row !== 'string') verdicts.set(lines[at]!, row)
    })
  }
  return verdicts
}

const NOT_DONE = /\b(?:not (?:yet )?(?:examined|tested|inspected|accessible|ready)|hold|pending|await\w*)\b/i

/**
 * A list of welds without results takes the one that the page gives for all. Where the page rejects and no weld of
 * the list is rejected, nobody can tell which is meant, and none is accepted.
 */
export function withPageVerdicts(
  findings: Finding[],
  pages: readonly Page[],
  tables: readonly LayoutTable[],
): Finding[] {
  const isRow = (cells: string[]) => !isFooter(cells.find(Boolean) ?? '') && !isSentence(cells)
  const rows = new Set(tables.flatMap(({ rows, lines }) => lines.filter((_, at) => isRow(rows[at]!))))
  const outside = pages.flat().filter(line => !rows.has(line) && !isLegend(cellsOf(line).map(cell => cell.s)))
  const stated = outside.map(line => verdictOfLine(cellsOf(line))).reduce(standing, '')
  const verdict = stated || (withoutWraps(outside.map(line => line.text)).some(acceptsAll) ? 'Accept' : '')
  const isOpen = findings.every(finding => finding.verdict === '')
  const excepted = isOpen && withExceptions(findings, outside)
  if (excepted) return excepted
  const isDenied = verdict !== '' && verdict !== 'Accept' && findings.every(({ verdict }) => /Accept|^$/.test(verdict))
  if (!verdict || !(isOpen || isDenied)) return findings
  const ofEach = verdict === 'Accept' || (isOpen && findings.length === 1) ? verdict : 'Unclear'
  return [...findings, ...findings.map(finding => ({ ...finding, verdict: ofEach }))]
}

/** "Inspected welds 21, 22 and 30 on the coil." names them, and another sentence gives the result of all. */
export function withResultOfAll(
  findings: Finding[],
  pages: readonly Page[],
  tables: readonly LayoutTable[],
): Finding[] {
  const below = new Set(
    pages.flatMap(page => page.flatMap(({ text }, at) => (OVER_LIST.test(text) ? listFrom(page.slice(at + 1)) : []))),
  )
  const isExamined = ({ line }: Finding) =>
    (EXAMINED.test(line) || LISTED.test(line) || below.has(line)) && !NOT_DONE.test(line)
  const { examined = [], others = [] } = Object.groupBy(findings, one => (isExamined(one) ? 'examined' : 'others'))
  return [...withPageVerdicts(examined, pages, tables), ...others]
}

/** As far as the lines have numbers. */
function listFrom(page: Page): string[] {
  const end = page.findIndex(({ text }) => !/\d/.test(text))
  return page.slice(0, end === -1 ? undefined : end).map(({ text }) => text.trim())
}

/** "Soudures contrôlées :   S01, S02", but not "Non contrôlées : S03" */
const LISTED = /^(?!no[nt]?\b)\D{3,40}: *(?:[A-Z]{0,4}-?\d+\w*(?:[\s,;&]+|$))+$/i

/** Over "S14, S15, S16 & S18 (welder M.V.)" */
const OVER_LIST =
  /^\W*(?:welds?|joints?|seams?) (?:examined|inspected|tested)\W*$|\bfollowing (?:welds|joints|seams)\W*$/i

const EXAMINED =
  /\b(?:inspected|examined|tested|radiographed|x-?rayed|(?:inspection|examination|test(?:ing)?) (?:of|on))\b/i

/** "All welds were accepted except W-3, which has undercut." Where none of the list is named there, nobody can tell which is meant. */
function withExceptions(findings: readonly Finding[], lines: readonly LayoutLine[]): Finding[] | undefined {
  const exceptions = exceptionsOf(lines.map(line => line.text).join(' ')).toUpperCase()
  const isExcepted = ({ token }: Finding) => new RegExp(`(?<![\\w-])${RegExp.escape(token)}(?![\\w-])`).test(exceptions)
  if (!exceptions || !findings.some(isExcepted)) return undefined
  const others = resultInWords(exceptions) === 'Reject' && !NOT_DONE.test(exceptions) ? 'Reject' : 'Unclear'
  return findings.map(finding => ({ ...finding, verdict: isExcepted(finding) ? others : 'Accept' }))
}
