// Reads the results of the project's welds from a report of any kind: from its tables, from what it says in sentences, and
// from what is ticked for a whole sheet.
import type { LayoutCell, LayoutLine, LayoutPage, PageLayout, ReadDocument } from '../document.ts'
import { cellsOf, type LayoutTable, tables, withCells } from '../layout-tables.ts'
import type { MeasurementReader } from '../measurements/measured.ts'
import { asPages } from '../sheets/as-pages.ts'
import { type Finding, settle } from './findings.ts'
import { withFormsApart } from './forms-apart.ts'
import type { KnownWeld } from './known-welds.ts'
import { legendIn } from './legend.ts'
import { measuredInLines, withMeasuredForAll } from './measured-lines.ts'
import { headingInEnglish, wordsInEnglish } from './other-languages.ts'
import { withRepairsMarked } from './repair-marks.ts'
import { tellsOfMadeRepair } from './repairs.ts'
import { weldColumn } from './result-columns.ts'
import { textOf } from './tables/above.ts'
import { tableOf } from './tables/book-tables.ts'
import { cardsOf } from './tables/cards.ts'
import { codesTitled, drawingsByCode, listsInCells, pairsInBox } from './tables/codes-in-boxes.ts'
import { headingOf } from './tables/column-kinds.ts'
import { arePairs, crossedCells, crossedGroups, joinedNumbers } from './tables/crossed-tables.ts'
import { drawnTables, pairsBeside } from './tables/drawn-tables.ts'
import type { Around } from './tables/examination-reader.ts'
import { footnotesIn, isTakenBack } from './tables/footnotes.ts'
import { itemsTested } from './tables/items-tested.ts'
import { tablesFromLog } from './tables/log-tables.ts'
import { turnedTables } from './tables/turned-tables.ts'
import { type Said, weldsInTables } from './tables/weld-tables.ts'
import { withTablesApart } from './tables-apart.ts'
import { resultsSpoken } from './text/statements.ts'
import { standing, type Verdict } from './verdicts.ts'
import { logOf } from './weld-log.ts'

type Written = Pick<ReadDocument, 'text' | 'layout' | 'sheets'>

interface Options {
  isDayFirst?: boolean
  measurements?: MeasurementReader | undefined
}

const DECIDED = /Accept|Reject/

export function readWelds(document: Written, known: readonly KnownWeld[], options: Options = {}) {
  const { sheets } = document
  const { text, layout: read } = asPages({ file: '', ...document })
  const isPlain = !read?.length
  const written = withRepairsMarked((isPlain ? pagesOf(text ?? '') : read).map(withoutEndless).map(withoutBoxNumbers))
  const layout = isPlain || sheets ? written : written.map(withTablesApart).map(withFormsApart)
  const inBook = sheets?.flatMap((sheet, at) => tableOf(sheet, layout[at]!) ?? [])
  const ways = [...(inBook ? [inBook] : []), tables(layout, { isHeader })]
  const { measurements } = options
  const {
    findings,
    tables: found,
    hasTable,
  } = findingsIn(layout, ways, known, {
    ...options,
    isAligned: !isPlain || isAligned(text ?? ''),
    measurementsOf: () => measurements,
  })
  const pages = layout.map(({ lines }) => lines)
  return { ...settle(measurements ? withMeasuredForAll(findings, pages, found, measurements) : findings), hasTable }
}

interface Reading {
  isDayFirst?: boolean
  isAligned: boolean
  measurementsOf: Around['measurementsOf']
  /** Each row is of an examination of its own. */
  isLog?: boolean
}

/** `ways`: the tables, as different readers found them. The one that tells the results of more welds is right. */
export function findingsIn(
  layout: PageLayout,
  ways: readonly (readonly LayoutTable[])[],
  known: readonly KnownWeld[],
  { isDayFirst = false, isAligned, measurementsOf, isLog = false }: Reading,
) {
  const log = logOf(known)
  const drawn = drawnTables(layout, log).flatMap(table => {
    const crossed = arePairs(table) ? crossedGroups([table], layout, log) : []
    return crossed.length > 0 ? crossed : [table]
  })
  const legend = legendIn([
    ...layout.flatMap(({ lines }) => lines.map(textOf)),
    ...pairsBeside(drawn),
    ...layout.flatMap(pairsInBox),
    ...layout.flatMap(listsInCells),
    ...layout.flatMap(codesTitled),
  ])
  const around: Around = {
    log,
    legend,
    notes: footnotesIn(layout),
    isDayFirst,
    measurementsOf,
    isAligned,
    isLog,
    drawings: drawingsByCode(layout, log),
  }
  const readTables = (found: readonly LayoutTable[]) => {
    const said = weldsInTables(found, layout, around)
    const placed = log.match(said)
    // A report on drawings that the log lacks may use other names for them: a person decides.
    const areElsewhere = !placed.some(({ weld }) => weld) && placed.some(({ isElsewhere }) => isElsewhere)
    const welds = areElsewhere ? log.match(said.map(one => ({ ...one, near: [] }))) : placed
    return { found, said, inTables: said.map((one, at): Finding => findingOf(one, welds[at]!.weld)) }
  }
  const inDrawn = new Set(drawn.flatMap(({ lines, more = [] }) => [...lines, ...more]))
  const cards = cardsOf(layout, log)
  const inCards = new Set(cards.flatMap(({ lines }) => lines))
  const others = [...cards, ...itemsTested(layout, log), ...turnedTables(layout, log), ...crossedCells(layout, log)]
  const read = [
    ...(drawn.length > 0 ? [readTables([...drawn, ...tables(withoutLines(layout, inDrawn), { isHeader })])] : []),
    ...ways
      .map(found => found.filter(({ lines }) => !lines.some(line => inCards.has(line))))
      .map(found =>
        readTables([...others, ...crossedGroups(found, layout, log), ...joinedNumbers(found, layout, log), ...found]),
      ),
  ]
  const decidedIn = ({ found, said, inTables }: (typeof read)[number]) => {
    const sure = new Map<KnownWeld, number>()
    for (const [at, { weld, verdict }] of inTables.entries())
      if (weld && DECIDED.test(verdict)) sure.set(weld, Math.max(sure.get(weld) ?? 0, said[at]!.rating))
    // Lines tell more of a table than how its texts stand.
    const isDrawn = drawn.length > 0 && found.includes(drawn[0]!)
    return sure.values().reduce((sum, rating) => sum + rating, 0) * (isDrawn ? 2 : 1)
  }
  const best = read.toSorted((one, other) => decidedIn(other) - decidedIn(one))[0]!
  const ofTables = best.found.flatMap(({ more = [] }) => more)
  // "A-B", "B-C" and "C-A" of a weld's films may stand on lines of their own, which name no other weld.
  const named = new Set(best.said.map(({ source }) => source))
  const inFound = best.found.flatMap(({ lines }) => (lines.some(line => named.has(line)) ? lines : []))
  const fromLog = readTables(tablesFromLog(layout, new Set([...inFound, ...ofTables]), log))
  const { found } = best
  const more = decidedIn(fromLog) > 1 ? [fromLog] : []
  const { said, inTables } = withoutLists(
    [best, ...more].flatMap(one => one.said),
    [best, ...more].flatMap(one => one.inTables),
  )
  const sources = new Set(said.map(({ source }) => source))
  // Among the welds an analyzer lists pipes and elbows.
  const between = best.found.flatMap(({ lines }) =>
    lines.some(line => sources.has(line)) ? lines.filter(line => cellsOf(line).length >= FEWEST_IN_ROW) : [],
  )
  const rows = new Set([...sources, ...between, ...ofTables])
  const outside = layout.map(({ lines }) => lines.filter(line => !rows.has(line)).flatMap(boxesOf))
  const subjects = said.map((one, at) => ({ ...one, weld: inTables[at]!.weld }))
  // "Hardness: not required" takes nothing from the examinations beside it.
  const isOneOfSeveral = ({ verdict, facts, ...one }: (typeof subjects)[number]) =>
    !DECIDED.test(verdict) &&
    facts !== undefined &&
    subjects.some(other => keyOf(other) === keyOf(one) && DECIDED.test(other.verdict))
  const told = new Map<string, { verdict: Verdict; isSeen: boolean }>()
  for (const one of subjects) {
    const isSure = one.rating > 0.5
    // Beside a column of results a blank cell leaves the weld open.
    if (isOneOfSeveral(one) || (one.verdict === '' && !(one.hasResults && isSure))) continue
    // A table may tell what was seen in each weld, and the text below it judge them.
    const isSeen = !isSure && !one.areNamed
    told.set(keyOf(one), { verdict: standing(told.get(keyOf(one))?.verdict ?? '', one.verdict), isSeen })
  }
  const measurements = measurementsOf('', [])
  const measured =
    measurements &&
    measuredInLines(
      outside,
      found.filter(({ headers }) => weldColumn(headers) === -1),
      measurements,
    )
  const spoken = resultsSpoken(outside, subjects, log, measured).flatMap(
    ({ subject, verdict, line, isOwn, measured }): Finding[] => {
      const stated = told.get(keyOf(subject))
      const { token, weld } = subject
      const own: Finding = { token, weld, verdict, line, isListed: true, ...(measured && { measured }) }
      if (stated === undefined) return verdict || weld ? [own] : []
      // "See note 1" below the table, which may also take back what the table says.
      const isAnswer =
        isOwn && (stated.isSeen || (verdict !== '' && (stated.verdict === '' || stated.verdict === 'Unclear')))
      // "* 12 – pinhole, ground and rewelded, tested again: clean"
      const isRepaired = isOwn && stated.verdict === 'Accept' && tellsOfMadeRepair(wordsInEnglish(line))
      if (isRepaired) return [{ token, weld, verdict: 'Repaired - Accept', line, isListed: true, isNote: true }]
      // "It is a mark from the clamp. Weld 5 acceptable, no repair."
      const isWithdrawn = isOwn && stated.verdict === 'Reject' && verdict === 'Accept' && isTakenBack(line)
      if (isWithdrawn) return [{ token, weld, verdict, line, isListed: true, isNote: true }]
      const isDoubt =
        isOwn && !isAnswer && stated.verdict === 'Accept' && (verdict === 'Reject' || verdict === 'Unclear')
      return isAnswer || isDoubt
        ? [{ token, weld, verdict: isDoubt ? 'Unclear' : verdict, line, isListed: true, isNote: true }]
        : []
    },
  )
  return { findings: withNotes(inTables, spoken), tables: found, hasTable: said.length > 0 }
}

/** "W-3   slag, 6 mm" in a list of indications rejects no weld that the table of results accepts. */
function withoutLists(said: readonly Said[], inTables: readonly Finding[]) {
  const examinationOf = (at: number) => `${inTables[at]!.weld?.id} ${said[at]!.facts?.method ?? ''}`
  const isStated = (at: number) => said[at]!.rating > LEAST_SURE && DECIDED.test(inTables[at]!.verdict)
  const stated = new Set(inTables.flatMap(({ weld }, at) => (weld && isStated(at) ? [examinationOf(at)] : [])))
  const statedApart = new Set(
    inTables.flatMap(({ weld }, at) => (weld && isStated(at) && !said[at]!.areIndications ? [examinationOf(at)] : [])),
  )
  const isOpen = (at: number) => said[at]!.areIndications && /^(?:Unclear)?$/.test(inTables[at]!.verdict)
  const isListed = (at: number) =>
    (said[at]!.rating < MOST_OF_LIST ? stated : isOpen(at) ? statedApart : NONE).has(examinationOf(at)) &&
    !/\b(?:rej|repair|re-?weld|cut|(?:not |un)acc|fail)/i.test(wordsInEnglish(said[at]!.line))
  return {
    said: said.filter((_, at) => !isListed(at)),
    inTables: inTables.filter((_, at) => !isListed(at)),
  }
}

const NONE: ReadonlySet<string> = new Set()
const FEWEST_IN_ROW = 6

/** Ratings: of a table of results, and of one that tells what was found */
const LEAST_SURE = 0.6
const MOST_OF_LIST = 0.3

const withoutLines = (layout: PageLayout, lines: ReadonlySet<LayoutLine>): PageLayout =>
  layout.map(page => ({ ...page, lines: page.lines.filter(line => !lines.has(line)) }))

/** "☒ Conforms   ☐ Does not" is about the whole sheet, whatever the box behind it says of a weld. */
function boxesOf(line: LayoutLine): LayoutLine[] {
  const { cells = [] } = line
  const last = cells.findLastIndex(({ s }) => /[☒☑☐]/.test(s))
  const behind = cells.slice(last + 1)
  if (last === -1 || !behind.length || !behind.every(({ grid, s }) => grid && /^(?:\S+ ){3}/.test(s))) return [line]
  return [cells.slice(0, last + 1), ...behind.map(cell => [cell])].map(cells => withCells(line, cells))
}

export const tablesOf = (pages: PageLayout): LayoutTable[] =>
  tables(pages.map(withoutEndless).map(withTablesApart).map(withFormsApart), { isHeader })

/** "Weld   Result" is too short for the header of just any table, and in "Weld 5   ☒ ACC   ☐ REJ" a choice was made. */
const isHeader = (cells: readonly LayoutCell[]): boolean | undefined => {
  if (cells.some(({ s }) => /^☒/.test(s)) && cells.some(({ s }) => /^☐/.test(s))) return false
  const labels = cells.map(cell => headingInEnglish(cell.s))
  const isShort = cells.length === 2 && cells.every(({ s }) => !/\d|:/.test(s))
  return isShort && weldColumn(labels) === 0 && /^(?:result|seen)$/.test(headingOf(labels[1]!).kind) ? true : undefined
}

/** No office writes so much in one line. */
const MOST_IN_LINE = 2000
const withoutEndless = (page: LayoutPage): LayoutPage =>
  page.lines.every(({ text }) => text.length <= MOST_IN_LINE)
    ? page
    : { ...page, lines: page.lines.filter(({ text }) => text.length <= MOST_IN_LINE) }

/** "22. BUTT   23. LOCATION   24. LGTH INSP." numbers the boxes of a form. */
const withoutBoxNumbers = (page: LayoutPage): LayoutPage => {
  const areNumbered = ({ cells = [] }: LayoutLine) => cells.filter(({ s }) => BOX_NUMBER.test(s)).length > 3
  if (!page.lines.some(areNumbered)) return page
  const without = (line: LayoutLine): LayoutLine => {
    const cells = line.cells!.map(cell => ({ ...cell, s: cell.s.replace(BOX_NUMBER, '') }))
    return withCells(line, cells)
  }
  return { ...page, lines: page.lines.map(line => (areNumbered(line) ? without(line) : line)) }
}
const BOX_NUMBER = /^\d{1,2}\. (?=\p{L}{2})/u

const keyOf = ({ token, weld }: Pick<Finding, 'token' | 'weld'>) => weld?.id ?? token

/** A note that answers a result stands in its place. */
function withNotes(inTables: readonly Finding[], spoken: readonly Finding[]): Finding[] {
  const notes = new Map(spoken.flatMap(one => (one.isNote && one.verdict !== 'Unclear' ? [[keyOf(one), one]] : [])))
  const withFacts = (note: Finding, { facts }: Pick<Finding, 'facts'> = {}): Finding =>
    facts ? { ...note, facts } : note
  const answered = new Set<string>()
  return [
    ...inTables.flatMap(one => {
      const note = notes.get(keyOf(one))
      if (!note) return [one]
      const isFirst = !answered.has(keyOf(one))
      answered.add(keyOf(one))
      return isFirst ? [withFacts(note, one)] : []
    }),
    ...spoken
      .filter(one => !answered.has(keyOf(one)))
      .map(note =>
        withFacts(
          note,
          inTables.findLast(one => keyOf(one) === keyOf(note)),
        ),
      ),
  ]
}

const findingOf = ({ token, verdict, view, line, facts, measured }: Said, weld: KnownWeld | undefined): Finding => ({
  ...{ token, weld, verdict, view, line, isListed: true },
  ...(facts && { facts }),
  ...(measured && { measured }),
})

export const pagesOf = (text: string): LayoutPage[] => {
  const linesOf = isAligned(text) ? (line: string): LayoutLine => ({ text: line }) : withPlaces
  return text.split('\f').map((page, at) => ({ page: at + 1, lines: page.split(/\r?\n/).map(linesOf) }))
}

/** Some texts have a gap of three blanks wherever there was a wider one: then nothing tells below which label a cell stood. */
const isAligned = (text: string): boolean => / {4}/.test(text)

const WIDTH = 100
const withPlaces = (text: string): LayoutLine => {
  const cells = text.split(/\s{3,}/).filter(Boolean)
  return { text, cells: cells.map((s, at) => ({ s, x0: at * WIDTH, x1: at * WIDTH + WIDTH / 2 })) }
}
