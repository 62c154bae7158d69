// Finds the tables that list welds, and reads what each of their rows says: its welds, where they are, and their result.
import type { LayoutLine, PageLayout } from '../../document.ts'
import { cellsOf, type LayoutTable } from '../../layout-tables.ts'
import { withBoxes } from '../choices.ts'
import { headsSignatures, isFooter, isLegend } from '../findings.ts'
import { verdictOfTitle, withListsAsRows } from '../lists-of-welds.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import { drawingColumn, sheetColumn, spoolColumn, weldColumn } from '../result-columns.ts'
import { isWrittenOnce } from '../../sheets/drawing-rows.ts'
import { statedInWords } from '../results.ts'
import { isTick } from '../ticks.ts'
import { isBlank, type Verdict, verdictOf } from '../verdicts.ts'
import { unnamedRows } from '../unread-rows.ts'
import { weldsOfCell } from '../weld-cell.ts'
import { weldsAmongWords } from '../welds-among-words.ts'
import type { Measured, MeasurementReader } from '../../measurements/measured.ts'
import { detectMethod, type NdeMethod } from '../methods.ts'
import { type Heading, headingOf, viewColumn } from './column-kinds.ts'
import { type Examination, examinationsIn, type Facts, factsReader } from './examinations.ts'
import { type Group, groupsOf } from './groups.ts'
import { namedIn, OF_WELDS } from '../text/named-welds.ts'
import type { PlaceIndex } from '../places.ts'
import { type Row, rowsOf } from './rows.ts'
import { DEFECT, TO_FOLLOW, withRemarks } from './remarks.ts'
import { type Column, isStage, schemeOf } from './schemes.ts'
import { isRepair, type Named } from '../known-welds.ts'
import type { Log } from '../weld-log.ts'

/** What a row says of one weld. */
export interface Said extends Named {
  verdict: Verdict
  view: string
  line: string
  /** Of the table */
  hasResults: boolean
  /** How surely its columns tell the result */
  rating: number
  source: LayoutLine
  /** Where the table tells of several examinations */
  facts?: Facts
  measured?: Measured
}

interface Block {
  table: LayoutTable
  cols: LayoutTable['cols']
  columns: Column[]
  headers: string[]
  rows: Row[]
  weld: number
}

export function weldsInTables(
  tables: readonly LayoutTable[],
  layout: PageLayout | null | undefined,
  around: Around,
): Said[] {
  const { log } = around
  const blocks = tables.map(withListsAsRows).map(table => withWeldAbove(table, layout, log)).flatMap(table => blocksOf(table, log).map(block => ({ table, block })))
  const isOfWeld = (cell = '') => /^[A-Z]{0,4}-?\d{1,4}[A-Z]?\b/i.test(cell) || weldsOfCell(cell, log.prefixes).some(token => log.has(token, []))
  withRowsGoingOn(
    blocks.map(({ block }) => block),
    cell => around.isAligned || log.has(cell, []),
  )
  const lines = new Set(blocks.flatMap(({ block: { rows, weld } }) => rows.flatMap(row => (isOfWeld(row.cells[weld]) ? row.line : []))))
  return blocks.flatMap(({ table, block }) => {
    const said = readBlock(block, headingsOver(block, table, layout, log.index, lines), titleOver(table, layout), around)
    return [...said, ...lostBehind(said, block, tables, layout)]
  })
}

/** The next page may go on with a film in other columns: nobody can tell what it says, so its weld stays open. */
function lostBehind(said: readonly Said[], { table: { page }, columns }: Block, tables: readonly LayoutTable[], layout: PageLayout | null | undefined): Said[] {
  const last = said.at(-1)
  const next = tables.some(table => table.page === page + 1) ? undefined : layout?.find(other => other.page === page + 1)
  if (!last?.view || !next) return []
  const shapeOf = (text: string) => text.replace(/\d+/g, '0')
  const line = next.lines.find(line => {
    const cells = cellsOf(line)
    return cells.length > columns.length / 2 && shapeOf(cells[0]!.s) === shapeOf(last.view)
  })
  return line ? [{ ...last, verdict: 'Unclear', line: textOf(line), source: line }] : []
}

/** "Weld No. T-16" over "Method   Result" */
function withWeldAbove(table: LayoutTable, layout: PageLayout | null | undefined, log: Log): LayoutTable {
  const headers = table.headers.map(headingInEnglish)
  const method = headers.findIndex(header => /^method\b/i.test(header))
  if (method === -1 || weldColumn(headers) !== -1) return table
  const lines = layout?.find(({ page }) => page === table.page)?.lines ?? []
  const above = lines.slice(0, Math.max(0, lines.indexOf(table.lines[0]!))).map(textOf)
  const named = above.filter(line => OF_WELDS.test(wordsInEnglish(line))).flatMap(line => namedIn(line, above, log, false))
  const [only, other] = new Set(named.map(({ token }) => token))
  if (only === undefined || other !== undefined) return table
  const [first] = table.cols
  return {
    ...table,
    headers: ['Weld No', ...table.headers],
    cols: [{ label: 'Weld No', x0: first!.x0 - 1, x1: first!.x0 - 1 }, ...table.cols],
    rows: table.rows.map(cells => [only, ...cells]),
  }
}

/** The films of a weld may go on over the page: they belong to the last one before. */
function withRowsGoingOn(blocks: readonly Block[], isWeld: (cell: string) => boolean): void {
  blocks.forEach(({ rows, weld, headers, table: { page } }, at) => {
    const before = blocks.slice(0, at).findLast(other => other.table.page === page - 1 && other.headers.join() === headers.join())
    if (!before) return
    const first = rows.findIndex(({ cells }) => cells[weld] && isWeld(cells[weld]))
    const areFilms = first > 0 && !rows.slice(0, first).some(({ cells }) => cells.filter(Boolean).length < 2)
    if (areFilms) before.rows.push(...rows.splice(0, first))
  })
}

/** The table in English, parted where it has columns for several welds in each row. */
export function blocksOf(table: LayoutTable, log?: Log): Block[] {
  const columns = table.cols.map(({ parent = '' }, at): Column => {
    const whole = table.headers[at]!
    const own = parent && whole.startsWith(parent) ? whole.slice(parent.length).trim() : whole
    return { label: headingInEnglish(own || whole), group: own ? headingInEnglish(parent) : '' }
  })
  const headers = columns.map(({ label, group }) => `${group} ${label}`.trim())
  const [whole, own] = [weldColumn(headers), weldColumn(columns.map(({ label }) => label))]
  const rows = rowsOf(table)
  const isOther = (at: number) => at !== -1 && /\bproc/i.test(headers[at]!)
  const named = [own, whole].find(at => at !== -1 && !isOther(at)) ?? -1
  const weld = named === -1 ? unnamedColumn(table, columns, rows, log) : (besideItems(columns, rows, named, log) ?? named)
  if (weld === -1) return []
  const { label } = columns[weld]!
  const alike = columns.flatMap((column, at) => (column.label === label ? [at] : []))
  const first = alike[0]!
  const isAgain = (at: number) => at > first + 1 && [1, 2].every(beside => columns[first + beside]?.label === columns[at + beside]?.label)
  const second = alike.find(isAgain)
  if (second === undefined || /^item\b/i.test(label)) return [{ table, cols: table.cols, columns, headers, rows, weld }]
  const width = second - first
  let before = 0
  while (first - before > 0 && columns[first - before - 1]!.label === columns[second - before - 1]!.label && before < width) before++
  const start = first - before
  const count = Math.floor((columns.length - start) / width)
  const isCommon = (at: number) => at < start || at >= start + count * width
  return Array.from({ length: count }, (_, block) => {
    const places = columns.flatMap((_, at) => (isCommon(at) || Math.floor((at - start) / width) === block ? [at] : []))
    const pick = <Value>(all: readonly Value[]) => places.map(at => all[at]!)
    return {
      table,
      cols: pick(table.cols).filter((_, at) => !isCommon(places[at]!)),
      columns: pick(columns),
      headers: pick(headers),
      rows: rows.map(row => ({ ...row, cells: pick(row.cells), isShared: pick(row.isShared) })),
      weld: places.indexOf(first + block * width),
    }
  })
}

/** Beside "Item", which counts the rows, another column may hold the welds. */
function besideItems(columns: readonly Column[], rows: readonly Row[], items: number, log?: Log): number | undefined {
  const areCounted = rows.every(({ cells }, at) => at === 0 || Number(cells[items]) === Number(rows[at - 1]!.cells[items]) + 1)
  if (!/^(?:item|no|#)/i.test(columns[items]!.label) || !areCounted) return undefined
  const holdsWelds = (at: number) => at !== items && headingOf(columns[at]!.label, columns[at]!.group).kind === 'other' && rows.every(({ cells }) => cells[at] && log?.has(cells[at], []))
  return columns.keys().find(holdsWelds)
}

/** "N." below "SOLDADURAS EXAMINADAS", or any column that holds welds of the log alone */
function unnamedColumn({ above }: LayoutTable, columns: readonly Column[], rows: readonly Row[], log?: Log): number {
  const isTitled = above.slice(-2).some(text => text.length < 50 && /\b(?:welds|joints|seams)\b/i.test(wordsInEnglish(text)))
  const numbered = isTitled ? columns.findIndex(({ label }) => /^(?:n[ro]?|#|id|num\w*|n[º°])\W*$/i.test(label)) : -1
  if (numbered !== -1) return numbered
  return columns.findIndex(({ label, group }, at) => {
    if (headingOf(label, group).kind === 'never') return false
    const cells = rows.flatMap(({ cells }) => cells[at] || [])
    const welds = cells.filter(cell => /^\S*\p{L}\S*$/u.test(cell) && log?.writes(cell, []))
    return new Set(welds).size > 2 && welds.length > 0.8 * cells.length
  })
}

/** What the lines above a table say of its drawing: the nearest first, then the first page. */
export function headingsOver(
  { cols }: Pick<Block, 'cols'>,
  table: LayoutTable,
  layout: PageLayout | null | undefined,
  index: PlaceIndex,
  rows: ReadonlySet<LayoutLine>,
): string[] {
  const isPart = cols.length < table.cols.length
  const named = (lines: readonly LayoutLine[]) =>
    lines.flatMap(line => {
      if (rows.has(line)) return []
      // Two tables side by side have their headings side by side.
      const [left, right] = [cols[0]!.x0, cols.at(-1)!.x1]
      const over = cellsOf(line).filter(cell => cell.x0 < right && cell.x1 > left)
      const own = isPart ? index.mentions(over.map(cell => cell.s).join('   ')) : []
      const mentions = own.length > 0 ? own : index.mentions(textOf(line))
      return mentions.length > 0 ? [mentions.map(mention => mention.text).join(', ')] : []
    })
  const lines = layout?.find(({ page }) => page === table.page)?.lines ?? []
  const above = named(lines.slice(0, Math.max(0, lines.indexOf(table.lines[0]!)))).reverse()
  const front = layout?.[0]?.page === table.page ? [] : named(layout?.[0]?.lines ?? [])
  return [...new Set([...above, ...front])].slice(0, 6)
}

const textOf = (line: LayoutLine): string => cellsOf(line).map(cell => cell.s).join('   ')

/** What a reader of tables is told about the report. */
export interface Around {
  log: Log
  legend: ReadonlyMap<string, Verdict>
  isDayFirst: boolean
  /** Whether cells stand below their headings; else a row with a blank one tells nothing of its columns. */
  isAligned: boolean
  measurementsOf: (method: NdeMethod | '', headers: readonly string[]) => MeasurementReader | undefined
  /** Each row is of an examination of its own, and tells its day and report. */
  isLog: boolean
}

const MOST_BETWEEN = 4
/** "B. JOINTS FOR REPAIR" */
function titleOver({ page, lines: [first] }: LayoutTable, layout: PageLayout | null | undefined): Verdict {
  const lines = layout?.find(other => other.page === page)?.lines ?? []
  const start = lines.indexOf(first!)
  const above = lines.slice(Math.max(0, start - MOST_BETWEEN), Math.max(0, start)).filter(line => cellsOf(line).length === 1)
  return above.map(line => verdictOfTitle(wordsInEnglish(textOf(line)))).findLast(Boolean) ?? ''
}

function readBlock(block: Block, above: readonly string[], titled: Verdict, around: Around): Said[] {
  const { columns, headers, rows, weld } = block
  const kinds = columns.map(({ label, group }) => headingOf(label, group))
  const isResult = (at: number) => at !== weld && TELLING.has(kinds[at]!.kind)
  const view = viewColumn(headers, weld, isResult)
  const method = columns.findIndex(({ label }) => /method|\bnd[et]\b|technique/i.test(label) && !/requir|extent/i.test(label))
  const lost = new Set(unnamedRows(block.table, { weld, view }).values().map(at => block.table.lines[at]!))
  const groups = sectionsOf(block, above, around).flatMap(section =>
    groupsOf(
      section.map(({ row, named }) => ({
        ...{ row, named, view: row.cells[view] ?? '' },
        isLost: lost.has(row.line),
        hasResult: row.cells.some((cell, at) => isResult(at) && !isBlank(cell)),
      })),
    ),
  )
  if (!groups.length) return []
  const haveMethods = new Set(rows.flatMap(({ cells }) => detectMethod(cells[method]) || [])).size > 1
  const examinations = examinationsIn(columns)
  const haveSeveral = haveMethods || examinations.length > 1 || around.isLog
  const read = examinations.map(one => examinationReader(one, block, groups, around))
  const isOfSeveral = (at: number, text: string) =>
    groups.filter(({ rows }) => rows.some(({ row }) => row.isShared[at] && row.cells[at] === text)).length > 1
  // "Repair" under Remarks is about the method that rejects the weld, and leaves the others as they are.
  const isExplained = (cells: readonly string[], own: number) =>
    read.length > 1 && read.some(({ verdictOf }, at) => at !== own && verdictOf(cells, true) === 'Reject')
  return groups.flatMap(({ named, rows }) =>
    read.flatMap(({ examination, scheme, factsOf, inRow, verdictOf }, own) =>
      rows.flatMap(({ row, isUnsure }): Said[] => {
        const { cells, isShared, line } = row
        if (haveMethods && !detectMethod(cells[method]) && cells.filter(Boolean).length === 1) return []
        if (examination.own.length > 0 && examination.own.every(at => isBlank(cells[at] ?? ''))) return []
        // Whom of several welds a merged cell rejects, nobody can tell.
        const isVague = scheme?.columns.values().some(at => isShared[at] && isOfSeveral(at, cells[at]!)) ?? false
        const isLoose = isShifted(row, weld, columns, around.isAligned)
        const verdict = isLoose ? looseVerdict(cells) : verdictOf(cells, isExplained(cells, own)) || titled
        // "W-4 thru W-6   Accept   W-5 crack at toe, rejected"
        const names = (cell: string, { token }: Named) => /\p{L}/u.test(token) && cell.split(/[\s,;:]+/).includes(token)
        const ofOne = cells.findIndex((cell, at) => at !== weld && named.length > 1 && named.some(one => names(cell, one)))
        const verdictFor = (one: Named) =>
          ofOne === -1 ? verdict : verdictOf(names(cells[ofOne]!, one) ? cells.map((cell, at) => (at === ofOne || at === weld ? cell : '')) : cells.with(ofOne, 'none'))
        return named.map(one => ({
          ...one,
          verdict: (isUnsure || isVague) && verdict !== 'Accept' && verdict !== '' ? 'Unclear' : verdictFor(one),
          view: cells[view] ?? '',
          line: cells.filter(Boolean).join('  ').slice(0, 1000),
          hasResults: scheme !== undefined,
          rating: scheme?.rating ?? 0,
          source: line,
          ...(haveSeveral && { facts: factsOf(cells) }),
          ...(inRow && { measured: inRow(cells) }),
        }))
      }),
    ),
  )
}

/** "2   13   6"   Reject" has lost a blank cell: its result stands below the welds. */
const isShifted = ({ cells, line }: Row, weld: number, columns: readonly Column[], isAligned: boolean): boolean =>
  isAligned ? /^\p{L}{3,}$/u.test(cells[weld] ?? '') && /Accept|Reject/.test(verdictOf(cells[weld])) : cellsOf(line).length < columns.length

/** Of a row whose cells may stand below any heading: words tell a result, and a tick that there is one. */
const looseVerdict = (cells: readonly string[]): Verdict =>
  statedInWords(wordsInEnglish(cells.filter(Boolean).join('   '))) || (cells.some(cell => isTick(cell)) ? 'Unclear' : '')

const TELLING = new Set(['accept', 'reject', 'retake', 'result', 'status'])

function examinationReader(examination: Examination, { weld, headers }: Block, groups: readonly Group[], { legend, isDayFirst, measurementsOf }: Around) {
  const { columns } = examination
  const scheme = schemeOf(columns, groups.map(({ rows }) => rows.map(({ row }) => row.cells)), legend, weld)
  const kinds = columns.map(({ label, group, isOther }) => (isOther ? NOTHING : headingOf(label, group)))
  const drawing = drawingColumn(headers, weld)
  const isRemark = (at: number) => at !== weld && at !== drawing && !scheme?.columns.has(at) && !kinds[at]!.isEarlier && REMARKS.has(kinds[at]!.kind)
  const isRepairShot = (cells: readonly string[]) =>
    columns.some(({ label }, at) =>
      /^rep/i.test(label) && isStage(columns, at) ? isTick(cells[at]) : STAGE.test(label) && /^(?:R\d?|rep(?:air)?(?: ?\d)?)$/i.test(cells[at] ?? ''),
    )
  // "Reinsp." with a tick beside the reject
  const isMended = (cells: readonly string[]) =>
    columns.some(({ label }, at) => AGAIN.test(label) && (isTick(cells[at]) || verdictOf(cells[at], legend) === 'Accept'))
  const wasRejected = (cells: readonly string[]) => kinds.some(({ isEarlier }, at) => isEarlier && !scheme?.columns.has(at) && verdictOf(cells[at], legend) === 'Reject')
  // Where each film has its result, one with a dash and a remark is still to be judged.
  const films = groups.flatMap(({ rows }) => (rows.length > 1 ? rows.map(({ row }) => row.cells) : []))
  const haveResults = films.length > 0 && films.filter(cells => scheme?.of(cells)).length >= 0.8 * films.length
  const isToBeJudged = (cells: readonly string[], remarks: readonly string[]) =>
    haveResults && scheme?.columns.size === 1 && films.includes(cells as string[]) && remarks.length > 0 && scheme.columns.values().some(at => /^[–-]$/.test(cells[at] ?? ''))
  return {
    examination,
    scheme,
    factsOf: factsReader(examination, isDayFirst),
    inRow: measurementsOf(examination.method, headers)?.inRow(headers, weld),
    verdictOf: (cells: readonly string[], withoutRemarks = false): Verdict => {
      const stated = scheme?.of(cells) ?? ''
      if (withoutRemarks) return stated
      // "Acceptable, film 2 to be reshot"
      if (stated === 'Accept' && scheme!.columns.values().some(at => TO_FOLLOW.test(cells[at] ?? ''))) return 'Unclear'
      if (stated === 'Reject' && isMended(cells)) return 'Repaired - Accept'
      // Beside "Status", somebody may write "Reject" in place of the initials under "Final".
      const isRejected = (at: number) =>
        /^(?:result|status)$/.test(kinds[at]!.kind) && !kinds[at]!.isEarlier && !scheme!.columns.has(at) && /^(?!re-?(?:p|take|sho))\p{L}{3,}$/iu.test(cells[at] ?? '') && verdictOf(cells[at], legend) === 'Reject'
      if (stated === 'Accept' && kinds.keys().some(isRejected)) return 'Reject'
      const remarks = cells.filter((cell, at) => cell !== '' && isRemark(at))
      if (!stated && isToBeJudged(cells, remarks)) return 'Retake'
      // "Not acceptable", though elsewhere it may be "not applicable".
      if (/^(?:Unclear)?$/.test(stated) && DEFECT.test(remarks.join()) && scheme?.columns.values().some(at => /^NA$/i.test(cells[at] ?? ''))) return 'Reject'
      // "OK" under "Undercut" accepts no weld where no column judges it.
      const seen = scheme ? remarks : cells.filter((cell, at) => cell !== '' && kinds[at]!.kind === 'seen')
      return withRemarks(stated, {
        remarks: seen,
        hasResults: scheme !== undefined,
        isOfRepair: wasRejected(cells) || isRepairShot(cells),
        isNumbered: isRepair(cells[weld] ?? ''),
      })
    },
  }
}

const NOTHING: Heading = { kind: 'never', isEarlier: false, isFinal: false }
const REMARKS = new Set(['seen', 'other', 'stage'])

/** Whatever its heading, "Item" or "System", a column is that of the drawings where it names the project's. */
const columnOfDrawings = (columns: readonly Column[], rows: readonly Row[], weld: number, index: PlaceIndex): number =>
  columns.findIndex(({ label, group }, at) => {
    const isOther = at === weld || headingOf(label, group).kind !== 'other'
    const cells = isOther ? [] : rows.flatMap(({ cells }) => cells[at] || [])
    const names = new Set(cells.filter(cell => /\d{3}/.test(cell) && /\p{L}|^\d{3,}-\d{2,}$/u.test(cell) && !/\d ?(?:mm|cm|m|in|kv|°c)\b|\d ?x ?\d/i.test(cell) && index.named(cell).places.size > 0))
    return names.size > 0 && cells.filter(cell => names.has(cell)).length > 0.6 * cells.length
  })

interface Told {
  row: Row
  named: readonly Named[]
}

/** The rows of a table below each of its headings, "ISO 0141 SHT 1 – PUMP PU-07 SUCTION", with the welds that they name. */
function sectionsOf({ columns, headers, rows, weld }: Block, above: readonly string[], { log, isAligned }: Around): Told[][] {
  // "Rys. 441-" over 215 and 216
  const begun = headers.findIndex((header, at) => at !== weld && /\d-$/.test(header))
  const named = begun !== -1 ? begun : drawingColumn(headers, weld)
  const drawing = named !== -1 ? named : columnOfDrawings(columns, rows, weld, log.index)
  const [sheet, spool] = [sheetColumn(headers), spoolColumn(headers, drawing)]
  const isOfFilms = viewColumn(headers, weld, () => true) === weld
  // Between its rows a number may stand alone.
  const areCentred = rows.filter(({ cells }) => !cells[weld]).length > rows.length / 2
  const isOnce = (at: number) => isWrittenOnce(rows.filter(({ cells }) => cells[weld]).map(({ cells }) => cells[at] ?? ''))
  const [isSheetOnce, isSpoolOnce] = [sheet, spool].map(isOnce)
  let [sheetAbove, spoolAbove] = ['', '']
  const prefix = /\S*\d\S*-$/.exec(headers[drawing] ?? '')?.[0] ?? ''
  const sections: Told[][] = [[]]
  let near = above
  let place = ''
  let onSheet: string | undefined
  let isFoot = false
  for (const row of rows) {
    const { cells } = row
    const isLoose = isShifted(row, weld, columns, isAligned)
    const filled = isLoose ? cellsOf(row.line).map(cell => cell.s) : cells.filter(Boolean)
    const text = filled.join('   ')
    const isWeld = (cell: string) => {
      const tokens = /["”]/.test(cell) ? [] : weldsOfCell(cell, log.prefixes)
      return tokens.length > 0 && tokens.every(token => log.has(token, place ? [place, ...near] : near))
    }
    const cell = (isLoose ? filled.find(isWeld) : cells[weld]) ?? ''
    const own = (isLoose ? '' : cells[drawing]) || ([cells[sheet], cells[spool]].find(text => /\d{3}/.test(text ?? '') && log.index.named(text!).places.size > 0) ?? '')
    const isOfRow = filled.length > 2 || (filled.length === 2 && cell !== '')
    // "ISO 0033, butt welds J2, J3 & J7"
    const inCell = log.index.mentions(cell).map(mention => mention.text)
    const beside = own ? [`${prefix}${own}`, ...near] : place ? [place, ...near] : near
    const there = inCell.length > 0 ? [inCell.join(', '), ...beside] : beside
    const mentions = filled.length < 6 && filled.length < 0.7 * columns.length ? log.index.mentions(text.replace(/\*+/g, ' ')) : []
    const isHeading = mentions.length > 0 && (filled.length === 1 || !own) && !weldsOfCell(cell, log.prefixes).some(token => log.has(token, there))
    const english = wordsInEnglish(filled[0] ?? '')
    const isOfWeld = filled.length > 2 && /^\p{L}{0,4}[- ]?\d+\w{0,3}$/u.test(cell) && log.has(cell, there)
    // "15   ☐ ACC ☐ REJ"
    const isEmpty = filled.some(cell => /[☐□]/.test(cell)) && filled.every(cell => /^\d{0,3}$/.test(cell) || (/[☐□]/.test(cell) && !/[☒☑]/.test(withBoxes(cell))))
    const isNote = filled.length < 3 && /^\S+(?: \S+){4}.*\.$/.test(cell)
    const isTotal = isEmpty || (isFooter(english) && !isOfWeld) || /^(?:total|sum)\b/i.test(english) || isLegend(cells) || headsSignatures(cells)
    const tokens = !isHeading && !isTotal && !isNote && (isOfRow || (filled.length === 1 && (areCentred || /^\p{L}/u.test(cell)) && /^\p{L}*-?\d+$/u.test(cell) && log.writes(cell, there)) || !sections.flat().length) ? tokensIn(isOfFilms ? cell.replace(/(?<=\d.*)[-–/][A-Z\d]{1,3}$/i, '') : cell, there, log) : []
    if (!tokens.length) {
      const told = (mentions.length > 0 ? SHEET_TOLD : ONE_SHEET).exec(text)?.[1]
      if (mentions.length > 0 || told) {
        if (mentions.length > 0) near = [mentions.map(mention => mention.text).join(', '), ...above]
        onSheet = told
        place = ''
        isFoot = false
        sections.push([])
        continue
      }
      // The films of a weld have nothing in its column.
      isFoot ||= isTotal || cell !== '' || (weld > 0 && /\p{L}{4}/u.test(cells[0]!) && !row.isShared[0])
      if (!isFoot) sections.at(-1)!.push({ row, named: [] })
      continue
    }
    if (own) place = `${prefix}${own}`
    isFoot = false
    const onOwn = /\d{3}/.test(cells[sheet] ?? '') ? '' : (cells[sheet] ?? '')
    if (isSheetOnce && onOwn) sheetAbove = onOwn
    if (isSpoolOnce && cells[spool]) spoolAbove = cells[spool]
    const part = { sheet: onOwn || sheetAbove || onSheet, spool: cells[spool] || spoolAbove }
    sections.at(-1)!.push({ row, named: tokens.map(token => ({ token, near: there, ...part })) })
  }
  return sections
}

const SHEET_TOLD = /\b(?:sheet|sht|blatt|bl|hoja|feuille|foglio|folha|fl|ark)\b\.? ?(?:no\b\.? ?)?0*(\d{1,2})\b/i
const STAGE = /^(?:shot|stage|type of shot|exam(?:ination)? type|status|orig\w* rep\w*.*|rep(?:air)?\.?(?: no\.?)?)$/i
const AGAIN = /^(?:result )?(?:re-?(?:insp|test|exam|check)\w*|after repair|repaired)\b/i
const ONE_SHEET = /^\W*(?:sheet|sht|blatt|hoja|feuille|foglio|folha)\b\.? ?(?:no\b\.? ?)?0*(\d{1,2})\W*$/i

function tokensIn(cell: string, near: readonly string[], { prefixes, has, index }: Log): string[] {
  if (!cell || cell.length > 120) return []
  const isKnown = (token: string) => has(token, near)
  // "1 – 6", "8 – 9 – 10"
  const written = cell.replace(/(?<=\d) ?[–-] ?(?=\d)/g, (mark, at: number) =>
    /^\d+(?: ?[–-] ?\d+){2,}$/.test(cell) ? ', ' : /^\d+ ?[–-] ?\d+$/.test(cell) && !isKnown(cell) ? ' TO ' : cell.slice(at, at + mark.length),
  )
  const tokens = weldsOfCell(written, prefixes)
  if (tokens.some(isKnown)) return tokens
  const rest = index.mentions(cell).reduceRight((text, { start, end }) => `${text.slice(0, start)} ${text.slice(end)}`, cell)
  const among = weldsAmongWords(rest, isKnown)
  if (among.length > 0) return among
  if (isKnown(cell)) return [cell]
  return tokens.length < 2 && /\S \S+ \S/.test(cell) ? [] : tokens
}
