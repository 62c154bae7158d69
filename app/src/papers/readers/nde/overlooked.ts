// A net below the readers, whatever the layout: what a report says of rejects, of the project's welds and of their
// number is compared with the results that were read from it.
import type { LayoutLine, ReadDocument } from '../document.ts'
import { cellsOf } from '../layout-tables.ts'
import { withBoxes } from './choices.ts'
import { isLegend } from './findings.ts'
import { type KnownWeld, withoutRepair } from './known-welds.ts'
import { weldColumn } from './result-columns.ts'
import { resultInWords } from './results.ts'
import { sentencesIn } from './text/clauses.ts'
import { namedIn } from './text/named-welds.ts'
import { logOf } from './weld-log.ts'
import { pagesOf } from './weld-results.ts'

/** A line that tells something, and the project's welds that it names. */
interface Statement {
  line: string
  cells: string[]
  welds: KnownWeld[]
}

/** "Welds examined: 14   Rejected: 2" */
interface Total {
  line: string
  welds: number | undefined
  rejects: number | undefined
}

export interface Said {
  /** In the order of the report, as all of these. */
  rejects: Statement[]
  /** Rows that name a weld. */
  rows: Statement[]
  totals: Total[]
}

export interface Overlooked {
  /** Lines that speak of a reject where none was read. */
  rejects: Statement[]
  /** Welds of the project that have a row in the report and no result. */
  welds: KnownWeld[]
  /** Totals that differ from what was read. */
  totals: Total[]
}

/** What was read of a weld, by its number in the report and its id in the project. */
export interface ReadResult {
  token: string
  weldId?: string
  result: string
}

export function saidIn({ text, layout }: Pick<ReadDocument, 'text' | 'layout'>, known: readonly KnownWeld[]): Said {
  const lines = (layout?.length ? layout : pagesOf(text ?? '')).flatMap(page => page.lines)
  const statements = withWelds(lines.flatMap(statementsOf), known)
  return {
    rejects: statements.filter(speaksOfReject),
    rows: statements.filter(({ cells, welds }) => cells.length > 2 && welds.length > 0 && weldColumn(cells) === -1),
    totals: statements.flatMap(({ line }) => totalIn(line) ?? []),
  }
}

export function overlooked({ rejects, rows, totals }: Said, read: readonly ReadResult[]): Overlooked {
  const open = read.filter(({ result }) => result !== 'Accept')
  const isOpen = isAmong(open)
  const isRead = isAmong(read)
  // Beside "FW-8" and "FW-14" the W12 of each film is the wire that was seen.
  const haveWires = read.length > 0 && !read.some(({ token }) => /^W\W?\d/i.test(token))
  const isOfWire = ({ welds }: Statement) =>
    haveWires && welds.length > 0 && welds.every(({ weldNo = '' }) => /^W(?:[1-9]|1\d)$/.test(weldNo))
  const count = new Set(read.map(({ weldId, token }) => weldId || nameOf(withoutRepair(token)))).size
  return {
    // What names no weld may sum up the others.
    rejects: rejects.filter(said => !isOpen(said) && !isOfWire(said) && (said.welds.length > 0 || !open.length)),
    welds: [...new Set(rows.flatMap(said => (isRead(said) || isOfWire(said) ? [] : said.welds.slice(0, 1))))],
    totals: totals.filter(({ welds = count, rejects = 0 }) => welds !== count || rejects > open.length),
  }
}

/** Whether a line names one of the welds that were read, as the log does or as the report does. */
function isAmong(read: readonly ReadResult[]): (said: Statement) => boolean {
  const ids = new Set(read.map(({ weldId }) => weldId))
  const names = new Set(read.flatMap(({ token }) => [token, withoutRepair(token)].map(nameOf)))
  return ({ cells, welds }) => welds.some(({ id }) => ids.has(id)) || cells.some(cell => names.has(nameOf(cell)))
}

/** "W 12" and "W-12" are one name, but not W-012: W12 may be a wire of the penetrameter. */
const nameOf = (text = ''): string => (text.toUpperCase().match(/\p{L}+|\d+/gu) ?? []).join(' ')

/** The cells of a row, or each sentence of a text. */
function statementsOf(line: LayoutLine): string[][] {
  const cells = cellsOf(line).map(cell => cell.s)
  return cells.length > 1 ? [cells] : cells.flatMap(sentencesIn).map(said => [said])
}

const MOST_LETTERS = 25
/** But no length or angle. */
const NUMBERED = /^(?=.*\d)(?![\d.]+$)[^"”″°%]+$/

/** The project's welds that each line names, in a cell or in words. A number without letters may count anything. */
function withWelds(lines: readonly string[][], known: readonly KnownWeld[]): Statement[] {
  const log = logOf(known)
  let near: string[] = []
  return lines.map(cells => {
    const line = cells.join('   ')
    const mentions = log.index.mentions(line).map(mention => mention.text)
    if (mentions.length > 0) near = [mentions.join(', ')]
    const inCells = cells.filter(cell => NUMBERED.test(cell) && cell.length <= MOST_LETTERS)
    const named = [...namedIn(line, near, log, false), ...inCells.map(token => ({ token, near }))]
    const found = log.find(named)
    const isSame = (weld: KnownWeld, at: number) => nameOf(weld.weldNo) === nameOf(withoutRepair(named[at]!.token))
    return { line, cells, welds: [...new Set(found.flatMap((weld, at) => (weld && isSame(weld, at) ? weld : [])))] }
  })
}

function speaksOfReject({ line, cells }: Statement): boolean {
  // "RW-5521" is an order.
  const results = cells.map(cell => resultInWords(cell.replace(/\S*\d\S*/g, ' ')))
  const at = results.indexOf('Reject')
  if (at === -1 || resultInWords(line) !== 'Reject') return false
  // Not what a letter means, a rule, a column's heading, nor a choice that nobody ticked.
  if (isLegend(cells) || EXPLAINED.test(line) || RULE.test(line) || totalIn(line)) return false
  const boxes = withBoxes(line)
  return /☒/.test(boxes) || (!/☐/.test(boxes) && results[at - 1] !== 'Accept' && /\d|\S \S+ \S/.test(line))
}

const EXPLAINED = /(?:^|\s)[a-z]{1,4} ?[=:–-] ?(?:rej|rep|not acc)/i
const RULE = /\b(?:shall|will|if|may|should|any|when|whichever)\b/i

function totalIn(line: string): Total | undefined {
  if (!/\b(?:weld|joint|seam)s?\b/i.test(line) || /\bto date\b|\bcumulat|\bprevious|\bproject total/i.test(line))
    return undefined
  const [welds, rejects] = [COUNTED, REJECTED].map(patterns => {
    const found = patterns.map(pattern => pattern.exec(line)?.[1]).find(Boolean)
    return found === undefined ? undefined : Number(found)
  })
  return welds === undefined && rejects === undefined ? undefined : { line, welds, rejects }
}

/** No percentage, range, list, date or number of a document. */
const COUNT = String.raw`[\s:=.#]{1,4}(\d{1,4})\b(?![./%-]| ?(?:%|,|&|-|–|to\b|thru\b|through\b|and\b))`
const EXAMINED = '(?:examined|tested|inspected|radiographed|x-rayed|shot)'
const COUNTED = [
  String.raw`\b(?:total|number|no\.?|qty\.?|quantity)(?: no\.?| number)?(?: of)? (?:welds|joints|seams)(?: ${EXAMINED})?${COUNT}`,
  String.raw`\b(?:welds|joints|seams) ${EXAMINED}${COUNT}`,
  String.raw`\b(\d{1,4}) (?:welds|joints|seams) (?:were |was )?${EXAMINED}\b`,
].map(pattern => new RegExp(pattern, 'i'))
const REJECTED = [
  String.raw`\b(?:rejected|repairs?|failed)(?: welds| joints)?${COUNT}`,
  String.raw`(?<!\b(?:weld|joint|seam|no)\b\W{0,3})\b(\d{1,4}) (?:(?:welds?|joints?) )?(?:were |was )?(?:rejected|to be repaired|failed)\b`,
].map(pattern => new RegExp(pattern, 'i'))
