// Finds the tables that list welds, and reads what each of their rows says: its welds, where they are, and their result.
import type { LayoutLine, PageLayout } from '../../document.ts'
import { cellsOf, type LayoutTable } from '../../layout-tables.ts'
import type { Measured } from '../../measurements/measured.ts'
import { type Named, withoutRepair } from '../known-welds.ts'
import { withListsAsRows } from '../lists-of-welds.ts'
import { detectMethod, type NdeMethod, withoutMethod } from '../methods.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { drawingColumn } from '../result-columns.ts'
import { statedInWords } from '../results.ts'
import { exceptionsIn } from '../text/clauses.ts'
import { isTick } from '../ticks.ts'
import { unnamedRows } from '../unread-rows.ts'
import { isBlank, isLeftOut, type Verdict, verdictOf } from '../verdicts.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { headingsOver, isAgain, methodOver, textOf, titleOver } from './above.ts'
import { type Block, blocksOf, withRowsGoingOn, withWeldAbove } from './blocks.ts'
import { headingOf, viewColumn } from './column-kinds.ts'
import { type Around, examinationReader } from './examination-reader.ts'
import { examinationsIn, type Facts, OF_PLAN } from './examinations.ts'
import { withFootnotes } from './footnotes.ts'
import { groupsOf } from './groups.ts'
import type { Row } from './rows.ts'
import { isShifted, sectionsOf } from './sections.ts'

/** What a row says of one weld. */
export interface Said extends Named {
  verdict: Verdict
  view: string
  line: string
  /** Of the table */
  hasResults: boolean
  /** A heading names them. */
  areNamed: boolean
  /** "Length   Depth   % DAC" of each indication, and no result of the weld */
  areIndications: boolean
  /** How surely its columns tell the result */
  rating: number
  source: LayoutLine
  /** Where the table tells of several examinations */
  facts?: Facts
  measured?: Measured
}

/** "J4: crack, not acceptable. All other joints accepted." */
const OF_OTHERS = /(?<=\. )(?=(?:all |the )?(?:others?|remaining|rest)\b)/i

/** "W-11 – acceptable. W-12 – crack, not acceptable." */
const CLAUSE_OF_WELD =
  /(?<=[.;,] |\b(?:ACC|REJ|OK|acc|rej|pending)\w*\.? )(?=(?:[A-Z]{1,4}-?\d+|(?<=[.;] )\d{3,})[A-Z]?(?:(?:, | & | and )[A-Z]{1,4}-?\d+[A-Z]?)*(?: ?[:–-] | (?:not |un)?(?:acc|rej|ok\b|satis|ACC|REJ|OK\b|SATIS)))/
/** "1 rounded in W-18, allowed. Both acceptable." */
const OF_ALL = /\. (?:both|all)\b(?! other)/i

export function weldsInTables(
  tables: readonly LayoutTable[],
  layout: PageLayout | null | undefined,
  around: Around,
): Said[] {
  const { log } = around
  const blocks = tables
    .map(table => withListsAsRows(table, log))
    .map(table => withWeldAbove(table, layout, log))
    .flatMap(table => blocksOf(table, log).map(block => ({ table, block })))
  const isOfWeld = (cell = '') =>
    /^[A-Z]{0,4}-?\d{1,4}[A-Z]?(?:-?R\d)?\b(?!["”″])/i.test(cell) ||
    weldsOfCell(cell, log.prefixes).some(token => log.has(token, []))
  withRowsGoingOn(
    blocks.map(({ block }) => block),
    cell => around.isAligned || log.has(cell, []),
  )
  const lines = new Set(
    blocks.flatMap(({ block: { rows, weld } }) => rows.flatMap(row => (isOfWeld(row.cells[weld]) ? row.line : []))),
  )
  const methods = blocks.map(({ table, block }) => methodOfTable(table, block) || methodOver(table, layout, lines))
  // Beside a table of hardness readings another one may be of the report's own method.
  const distinct = new Set(methods)
  const haveSeveral = distinct.size > (distinct.has('') && !distinct.has('HT') && !distinct.has('PMI') ? 2 : 1)
  const inBlocks = blocks.map(({ table, block }, at) => {
    const said = readBlock(
      block,
      headingsOver(block.cols, table, layout, log.index, lines),
      titleOver(table, layout),
      around,
      haveSeveral ? methods[at]! : '',
    )
    const again = isAgain(table, layout)
      ? said.map(one => ({ ...one, verdict: one.verdict === 'Accept' ? ('Repaired - Accept' as const) : one.verdict }))
      : said
    return [...again, ...lostBehind(again, block, tables, layout)]
  })
  const isPlaced = ({ headers, weld }: Block) => drawingColumn(headers, weld) !== -1
  const placed = inBlocks.filter((_, at) => isPlaced(blocks[at]!.block)).flat()
  return inBlocks
    .flatMap((said, at) =>
      isPlaced(blocks[at]!.block) ? said : said.map(one => ({ ...one, ...placeAmong(placed, one) })),
    )
    .map(one => ({ ...one, verdict: withFootnotes(one.verdict, one.line, around.notes) }))
}

/** "12   W6   slag" in a list of indications is W6 of row 12, whatever other drawings have a W6. */
function placeAmong(
  placed: readonly Said[],
  { token, line }: Said,
): Pick<Named, 'near' | 'sheet' | 'spool'> | undefined {
  const nameOf = (weld: string) => withoutRepair(weld).toUpperCase()
  const itemOf = (row: string) => /^\d+(?= {2})/.exec(row)?.[0]
  const alike = placed.filter(other => nameOf(other.token) === nameOf(token))
  const [own, other] = new Set(alike.filter(row => itemOf(row.line) === itemOf(line)).map(placeOf))
  const [only, more] = new Set(alike.map(placeOf))
  const place = own && !other ? own : only && !more ? only : undefined
  return place ? JSON.parse(place) : undefined
}

const placeOf = ({ near, sheet, spool }: Named): string => JSON.stringify({ near, sheet, spool })

/** "PART A: HARDNESS" beside "PART B: PMI" */
function methodOfTable({ title = '' }: LayoutTable, { columns }: Block): NdeMethod | '' {
  const [only, other] = examinationsIn(columns)
  if (other) return ''
  // "Readings HV10", "Base   HAZ   Weld   HAZ   Base"
  const headings = columns.map(({ label, group }) => `${group} ${label}`)
  const areHardnesses =
    headings.some(heading => /\b(?:HV ?\d{1,2}|BHN|HRC)\b/.test(heading)) ||
    headings.filter(heading => /\bHAZ\b/.test(heading)).length > 1
  return only!.method || detectMethod(title) || (areHardnesses ? 'HT' : '')
}

/** The next page may go on with a film in other columns: nobody can tell what it says, so its weld stays open. */
function lostBehind(
  said: readonly Said[],
  { table: { page }, columns }: Block,
  tables: readonly LayoutTable[],
  layout: PageLayout | null | undefined,
): Said[] {
  const last = said.at(-1)
  const next = tables.some(table => table.page === page + 1)
    ? undefined
    : layout?.find(other => other.page === page + 1)
  if (!last?.view || !next) return []
  const shapeOf = (text: string) => text.replace(/\d+/g, '0')
  const line = next.lines.find(line => {
    const cells = cellsOf(line)
    return cells.length > columns.length / 2 && shapeOf(cells[0]!.s) === shapeOf(last.view)
  })
  return line ? [{ ...last, verdict: 'Unclear', line: textOf(line), source: line }] : []
}

/** "Test" over "MT", "UT" and "HT" is the method of each row. */
function withMethodNamed({ columns, rows }: Block): Block['columns'] {
  const named = columns.findIndex(({ label, group }, at) => {
    if (OF_PLAN.test(`${group} ${label}`)) return false
    const cells = rows.flatMap(({ cells }) => cells[at] || [])
    return new Set(cells).size > 1 && cells.length > 3 && cells.every(cell => SHORT_METHOD.test(cell))
  })
  // "PT/MT" among the columns of one of several examinations is its own alone.
  return named === -1 || examinationsIn(columns)[0]!.own.length > 0
    ? columns
    : columns.with(named, { label: 'Method', group: '' })
}

/** Also "MT 100 %" */
const SHORT_METHOD = /^(?:[RUMPV]T|PAUT|TOFD|[MDL]PI|PMI|HT)(?: \d{1,3} ?%)?$/

/** `ofTable`: its method, where other tables are of others. */
function readBlock(
  block: Block,
  above: readonly string[],
  titled: Verdict,
  around: Around,
  ofTable: NdeMethod | '',
): Said[] {
  const { headers, rows, weld } = block
  const columns = withMethodNamed(block)
  const kinds = columns.map(({ label, group }) => headingOf(label, group))
  const isResult = (at: number) => at !== weld && TELLING.has(kinds[at]!.kind)
  // What stands once beside all films of a weld names none of them.
  const isOfWeld = (at: number) =>
    rows.filter(({ mergedFrom }) => mergedFrom[at] !== undefined).length > rows.length / 2
  // "Film identification" may be the drawing of all films of a weld.
  const isSame = (at: number) =>
    /\bident/i.test(headers[at]!) &&
    rows.some(({ cells }, row) => cells[weld] !== '' && cells[weld] === rows[row + 1]?.cells[weld]) &&
    rows.every(({ cells }, row) => cells[weld] !== rows[row + 1]?.cells[weld] || cells[at] === rows[row + 1]?.cells[at])
  const view = viewColumn(headers, weld, at => isResult(at) || isOfWeld(at) || isSame(at))
  const method = columns.findIndex(({ label }) => /method|\bnd[et]\b|technique/i.test(label) && !OF_PLAN.test(label))
  const lost = new Set(
    unnamedRows(block.table, { weld, view })
      .values()
      .map(at => block.table.lines[at]!),
  )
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
  const areIndications = [/\blength\b|^l\b/i, /\bdepth\b|^d\b|\bdac\b/i].every(name =>
    columns.some(({ label }) => name.test(label)),
  )
  const haveMethods = new Set(rows.flatMap(({ cells }) => detectMethod(cells[method]) || [])).size > 1
  const decides = (at: number) => {
    const cells = groups.map(({ rows }) => rows[0]!.row.cells[at] ?? '').filter(cell => !isBlank(cell))
    const decided = cells.filter(
      cell =>
        (/\p{L}{2}/u.test(cell) || around.legend.has(cell)) && /Accept|Reject/.test(verdictOf(cell, around.legend)),
    )
    return decided.length > 1 && decided.length > 0.6 * cells.length
  }
  // "VT e   VT ne"
  const isCode = (label: string) =>
    /Accept|Reject/.test(around.legend.get(label) ?? around.legend.get(withoutMethod(label)) ?? '')
  const examinations = examinationsIn(columns, decides, isCode).map(one => ({ ...one, method: one.method || ofTable }))
  const haveSeveral = haveMethods || examinations.length > 1 || around.isLog || ofTable !== ''
  const read = examinations.map(one => examinationReader(one, block, groups, around))
  const isOfSeveral = (at: number, first: number) =>
    groups.filter(({ rows }) => rows.some(({ row }) => row.mergedFrom[at] === first)).length > 1
  // "Repair" under Remarks is about the method that rejects the weld, and leaves the others as they are.
  const isExplained = (cells: readonly string[], own: number) =>
    read.length > 1 && read.some(({ verdictOf }, at) => at !== own && /^Re(?:ject|paired)/.test(verdictOf(cells, true)))
  // Merged beside all indications of a weld it is about the one that is rejected.
  const isOfReject = ({ cells, mergedFrom }: Row, all: readonly { row: Row }[], own: number) =>
    mergedFrom.some(
      (from, at) =>
        from !== undefined &&
        /\brep/i.test(cells[at]!) &&
        all.some(({ row }) => row.mergedFrom[at] === from && read[own]!.verdictOf(row.cells, true) === 'Reject'),
    )
  return groups.flatMap(({ named, rows }) =>
    read.flatMap(({ examination, scheme, factsOf, inRow, verdictOf }, own) =>
      rows.flatMap(({ row, isUnsure }): Said[] => {
        const { mergedFrom, line } = row
        const isOther = (cell: string, at: number) => at !== weld && isOfAnother(cell, named, around.log)
        // The rows of films are told apart by their cells.
        const cells = row.cells.some(isOther) ? row.cells.map((cell, at) => (isOther(cell, at) ? '' : cell)) : row.cells
        if (haveMethods && !detectMethod(cells[method]) && cells.filter(Boolean).length === 1) return []
        // "NR" below its result, and dashes beside it
        if (examination.own.length > 0 && examination.own.every(at => isLeftOut(cells[at] ?? '', around.legend)))
          return []
        // Whom of several welds a merged cell rejects, nobody can tell.
        const isVague =
          scheme?.columns.values().some(at => mergedFrom[at] !== undefined && isOfSeveral(at, mergedFrom[at])) ?? false
        const isLoose = isShifted(row, weld, columns, around.isAligned)
        const verdict = isLoose
          ? looseVerdict(cells)
          : verdictOf(cells, isExplained(cells, own) || isOfReject(row, rows, own)) || titled
        // "W-4 thru W-6   Accept   W-5 crack at toe, rejected"
        const names = (cell: string, { token }: Named) => {
          const words = cell.split(/[\s,;:]+/).map(word => word.replace(/\.$/, ''))
          // "210, 211 acceptable. 212 REJECTED" beside "FW-210, 211, 212"
          const [number = ''] = /\d{3,}$/.exec(token) ?? []
          return /\p{L}/u.test(token) && (words.includes(token) || (number !== '' && words.includes(number)))
        }
        const ofOne = cells.findIndex(
          (cell, at) => at !== weld && named.length > 1 && named.some(one => names(cell, one)),
        )
        const [ofNamed = '', ofOthers = 'none'] = (cells[ofOne] ?? '').split(OF_OTHERS)
        const clauses = ofNamed.split(CLAUSE_OF_WELD)
        const verdictFor = (one: Named) => {
          if (ofOne === -1 || OF_ALL.test(ofNamed)) return verdict
          // "Acceptable, except F2 and F4 (see below)"
          const { main, exceptions } = exceptionsIn(wordsInEnglish(cells[ofOne]!))
          if (exceptions) return names(exceptions, one) ? 'Unclear' : verdictOf(cells.with(ofOne, main))
          const own = clauses.length > 1 ? clauses.filter(clause => names(clause, one)).join(' ') : ofNamed
          if (!names(own, one)) return verdictOf(cells.with(ofOne, ofOthers))
          // "W-5: 1 rounded 1.5 mm" tells no result of its own.
          return verdictOf(cells.map((cell, at) => (at === ofOne ? own : at === weld ? cell : ''))) || verdict
        }
        return named.map(one => ({
          ...one,
          verdict: (isUnsure || isVague) && verdict !== 'Accept' && verdict !== '' ? 'Unclear' : verdictFor(one),
          view: cells[view] ?? '',
          line: cells.filter(Boolean).join('  ').slice(0, 1000),
          hasResults: scheme !== undefined,
          areNamed: scheme?.isNamed ?? false,
          areIndications,
          rating: scheme?.rating ?? 0,
          source: line,
          ...(haveSeveral && { facts: factsOf(cells) }),
          ...(inRow && { measured: inRow(cells) }),
        }))
      }),
    ),
  )
}

/** "FW-8 not welded yet" beside FW-6, FW-7 and FW-9 */
function isOfAnother(cell: string, named: readonly Named[], log: Log): boolean {
  const [own = ''] = /^\p{L}{1,4}-?\d{1,4}(?=[ :]\S* ?\p{Ll})/u.exec(cell) ?? []
  const [first] = named
  const nameOf = (token: string) => withoutRepair(token).replace(/^\p{L}+-?0*/u, '')
  return (
    own !== '' &&
    first !== undefined &&
    !named.some(({ token }) => nameOf(token) === nameOf(own)) &&
    log.writes(own, first.near)
  )
}

/** Of a row whose cells may stand below any heading: words tell a result, and a tick that there is one. */
const looseVerdict = (cells: readonly string[]): Verdict =>
  statedInWords(wordsInEnglish(cells.filter(Boolean).join('   '))) ||
  (cells.some(cell => isTick(cell)) ? 'Unclear' : '')

const TELLING = new Set(['accept', 'reject', 'retake', 'result', 'status'])
