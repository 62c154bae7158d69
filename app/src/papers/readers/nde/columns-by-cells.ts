// Tells by what stands in its cells which columns of a table hold the results, where the headers alone do not.
import type { LayoutTable } from '../layout-tables.ts'
import { hasResults, type ResultColumns } from './result-columns.ts'
import { isHandTick, isTick, tickOrCross } from './ticks.ts'
import { isBlank, type Verdict, verdictOf } from './verdicts.ts'

type Columns = ResultColumns & { weld: number; drawing: number }
type Part = Pick<LayoutTable, 'headers' | 'rows'>

/** `parts`: the table with its further blocks and pages. */
export function columnsByCells<Named extends Columns>(
  parts: readonly Part[],
  named: Named,
  legend: ReadonlyMap<string, Verdict>,
): Named {
  const single = withoutPairs(parts, withoutChecks(parts, named))
  const columns = withExplainedTicks(parts[0]!.headers, withoutNumbers(parts, single), legend)
  if (!hasResults(columns)) {
    const explained = explainedColumns(parts, columns, legend)
    return { ...columns, results: explained.length > 0 ? explained : findingsThatJudge(parts, columns, legend) }
  }
  const ticked = withOtherTicks(parts, withSlashTicks(parts, withDecidingRemarks(parts, columns)))
  const judging = withJudgingColumns(parts, withoutInitials(parts, withoutStages(parts, ticked)), legend)
  const decided = withDecision(parts, judging)
  return { ...decided, isForEachView: haveViewsResults(parts, decided) }
}

/** "No defects found" and "Toe crack, rejected" are all that a report without a column of results says of its welds. */
function findingsThatJudge(parts: readonly Part[], columns: Columns, legend: ReadonlyMap<string, Verdict>): number[] {
  const rows = rowsOfWelds(parts, columns)
  return columns.remarks.filter(
    at =>
      rows.length > 0 &&
      rows.every(row => DECIDED.test(verdictOf(row[at], legend))) &&
      !/\bremark/i.test(parts[0]!.headers[at]!),
  )
}

/**
 * What stands in a column tells whether it judges the welds: "Size" and "Findings" below the title "Results" do not, nor
 * do "Views" and "Comments" beside columns to be ticked.
 */
function withJudgingColumns<Named extends Columns>(
  parts: readonly Part[],
  columns: Named,
  legend: ReadonlyMap<string, Verdict>,
): Named {
  const { accepts, rejects, results, evaluations, remarks } = columns
  const rows = rowsOfWelds(parts, columns)
  const filled = (rows: readonly string[][], at: number) =>
    rows.flatMap(row => (isBlank(row[at] ?? '') ? [] : row[at]!))
  const judges = (at: number) => {
    // A merged cell may stand below the first film of its weld.
    const ofWelds = filled(rows, at)
    const cells = ofWelds.length > 0 ? ofWelds : parts.flatMap(({ rows }) => filled(rows, at))
    return cells.length > 0 && cells.filter(cell => DECIDED.test(verdictOf(cell, legend))).length >= 0.6 * cells.length
  }
  // Beside initials somebody may write "Reject".
  const judging = [
    ...results.filter(judges),
    ...evaluations.filter(at => judges(at) || rows.some(row => verdictOf(row[at], legend) === 'Reject')),
  ]
  const isTicked = accepts.length > 0 && rejects.length > 0
  if (!isTicked && !judging.length) return columns
  const others = [...results, ...evaluations].filter(at => !judging.includes(at) && !rows.some(row => isTick(row[at])))
  return {
    ...columns,
    results: results.filter(at => judging.includes(at)),
    evaluations: evaluations.filter(at => judging.includes(at)),
    remarks: [...remarks, ...others],
  }
}

/** "Approved" over "Yes No", which have run together: nobody can tell below which of them a tick stands. */
function withoutPairs<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const isPair = (at: number) => parts.some(({ rows }) => rows.some(row => /^y(?:es)?\W+no?$/i.test(row[at] ?? '')))
  return { ...columns, accepts: columns.accepts.filter(at => !isPair(at)) }
}

/** "Spatter   Porosity   Fissures" with a tick each: where a weld has both of two ticks, neither of them rejects it. */
function withoutChecks<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const { accepts, rejects, results } = columns
  const rows = rowsOfWelds(parts, columns)
  const areChecks =
    results.length > 0 && rows.every(row => [...accepts, ...rejects].every(at => isTick(row[at]))) && rejects.length > 0
  return areChecks && rows.length > 0 ? { ...columns, accepts: [], rejects: [] } : columns
}

function haveViewsResults(parts: readonly Part[], { weld, view, results }: Columns): boolean {
  const views = parts.flatMap(({ rows }) => rows).filter(row => row[view])
  const judged = views.filter(row => results.some(at => isResult(row[at])))
  return views.some(row => !row[weld]) && judged.length >= 0.8 * views.length
}

/** "Goed   Af": of two columns beside each other, one of which each weld has ticked, the other rejects. */
function withOtherTicks<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const [accept = -1, more] = columns.accepts
  const isOther = (at: number) => {
    const rows = rowsOfWelds(parts, columns)
    const isShort = /^(?:\p{L}{1,3}\.?|\p{L}{4,7}\.)$/u.test(parts[0]!.headers[at] ?? '')
    const written = parts.flatMap(({ rows }) => rows.flatMap(row => row[at] || []))
    const areTicks = written.length > 0 && written.every(cell => isTick(cell))
    return isShort && areTicks && rows.length > 2 && rows.every(row => isTick(row[accept]) !== isTick(row[at]))
  }
  const isAlone = accept !== -1 && more === undefined && !columns.rejects.length && !columns.retakes.length
  return isAlone && isOther(accept + 1) ? { ...columns, rejects: [accept + 1] } : columns
}

/** "Interpretation   Remark" over "Isolated porosity   Acc." and "Film fogged   Reshoot" */
function withDecidingRemarks<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const { evaluations, remarks } = columns
  if (hasResults({ ...columns, evaluations: [] })) return columns
  const ofWelds = rowsOfWelds(parts, columns)
  // A row for another film of the weld above has no number.
  const rows = parts.flatMap(({ rows }) => rows).filter(row => row[columns.weld] || row.filter(Boolean).length > 3)
  const decides = (at: number) => {
    const cells = rows.map(row => row[at]!).filter(Boolean)
    const areDecided = cells.every(cell => /^(?:not )?\S+$/i.test(cell) && DECIDED.test(verdictOf(cell)))
    return areDecided && ofWelds.every(row => row[at])
  }
  const deciding = remarks.filter(decides)
  if (!deciding.length || evaluations.some(decides)) return columns
  return {
    ...columns,
    results: deciding,
    evaluations: [],
    remarks: [...remarks.filter(at => !deciding.includes(at)), ...evaluations],
  }
}

const DECIDED = /Accept|Reject|Retake/

/** "G   U" over ticks, and below the table "G = godkänd, U = underkänd" */
function withExplainedTicks<Named extends Columns>(
  headers: readonly string[],
  columns: Named,
  legend: ReadonlyMap<string, Verdict>,
): Named {
  const saying = (verdict: Verdict) =>
    headers.flatMap((header, at) => (legend.get(header.split(' ').at(-1)!) === verdict ? [at] : []))
  const [accepts, rejects] = [saying('Accept'), saying('Reject')]
  // Beside "ne rej." the letter alone is the other of the two.
  if (columns.rejects.length > 0 && !columns.accepts.length) return { ...columns, accepts }
  return hasResults({ ...columns, retakes: [] }) || !accepts.length || !rejects.length
    ? columns
    : { ...columns, accepts, rejects }
}

/**
 * "Line   1   2   3" numbers the rows, and names no drawing. "Repair   R1" tells which it is, and "Faults   No indications"
 * what was seen: neither rejects anything.
 */
function withoutNumbers<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const cellsIn = (at: number) =>
    parts.flatMap(({ rows }) => rows.flatMap(row => (isBlank(row[at] ?? '') ? [] : row[at]!)))
  const [first = '', ...others] = cellsIn(columns.drawing)
  const areRows = /^\d$/.test(first) && others.every((cell, at) => cell === String(at + 1 + Number(first)))
  const isRepair = (at: number) =>
    at === columns.repair && cellsIn(at).length > 0 && cellsIn(at).every(cell => /^R\d?$/i.test(cell))
  const isDecided = [...columns.results, ...columns.evaluations].some(at =>
    rowsOfWelds(parts, columns).every(row => isResult(row[at])),
  )
  const seen = columns.rejects.filter(at => {
    const cells = cellsIn(at)
    const areNamed = isDecided && cells.length > 0 && !cells.some(cell => /^(?:[^\p{L}]|[xvs]|ok)$/iu.test(cell))
    return areNamed || cells.some(cell => /^no (?:indications?|defects?)$|^(?:none|nil)$/i.test(cell))
  })
  return {
    ...columns,
    drawing: areRows ? -1 : columns.drawing,
    rejects: columns.rejects.filter(at => !isRepair(at) && !seen.includes(at)),
    remarks: [...columns.remarks, ...seen],
  }
}

/** Columns that hold results though no word of their headings says so; else the only one that says nothing but results. */
function explainedColumns(parts: readonly Part[], columns: Columns, legend: ReadonlyMap<string, Verdict>): number[] {
  const rows = rowsOfWelds(parts, columns)
  const { headers } = parts[0]!
  const isExplained = (letters: string) => Boolean(legend.get(letters))
  const explained = headers.flatMap((header, at) => {
    const cells = rows.flatMap(row => row[at] || [])
    const column = { header, cells, isFull: cells.length === rows.length }
    return cells.length > 0 && HOLDS_RESULTS.some(holdsThem => holdsThem(column, isExplained)) ? [at] : []
  })
  const sure = headers.flatMap((header, at) => {
    const isLetter = (cell: string) => /^\p{L}{1,3}$/u.test(cell) && isExplained(cell) && !OTHER_LETTERS.test(header)
    const isWord = (cell: string) => isWordOfResult(cell) && /\p{L}{3}|^ok$/iu.test(cell)
    const areResults = rows.length > 0 && rows.every(row => isWord(row[at]!) || isLetter(row[at]!))
    return areResults && !columns.conditions.includes(at) && !OF_WELDING.test(header) ? [at] : []
  })
  const rejecting = headers.flatMap((_, at) => {
    const cells = rows.map(row => row[at]!).filter(Boolean)
    const said = cells.filter(cell => isWordOfResult(cell) && /\p{L}{3}/u.test(cell))
    return said.length > 0.6 * cells.length && said.some(cell => verdictOf(cell) === 'Reject') ? [at] : []
  })
  // "VT   RT" are two examinations, "External fillet   Internal fillet" one.
  const methods = sure.flatMap(at => /^(?:[RUMPV]T|PAUT|visual)\b/i.exec(headers[at]!)?.[0] ?? [])
  const areOfMethods = new Set(methods).size > 1
  if (explained.length > 0 || areOfMethods) return explained
  // Of a checklist the last column sums up the others.
  return rejecting.length > 0 ? rejecting : isChecklist(headers, sure) ? sure.slice(-1) : sure
}

/** "Bed." over "G   G   U" has results where "G = Godkänd, U = Underkänd", but a welder may be called U, too. */
const OTHER_LETTERS = /weld|stamp|type|class|grade|side|process|pos\b|position/i

/** "External fillet   Internal fillet" have a result each. */
const isChecklist = (headers: readonly string[], sure: readonly number[]): boolean =>
  !sure.some(at => /fillet|side/i.test(headers[at]!))

/** `cells`: those that are filled, of the rows of welds; in a full column all are. */
interface Column {
  header: string
  cells: readonly string[]
  isFull: boolean
}

const HOLDS_RESULTS: readonly ((column: Column, isExplained: (letters: string) => boolean) => boolean)[] = [
  // "C / NC", and below the table "C = Complies"
  ({ header }, isExplained) => header.includes('/') && header.split(/ ?\/ ?/).every(isExplained),
  // "Code", and "1 = acceptable, 2 = repair"
  ({ header, cells }, isExplained) => /\b(?:code|class|rating)\b/i.test(header) && cells.some(isExplained),
  ({ header, cells }, isExplained) =>
    /^(?:remarks?$|after\b|final\b)/i.test(header) && cells.every(cell => isExplained(cell) || isWordOfResult(cell)),
  ({ header, cells }) => OF_WHAT.test(header) && cells.every(isResult),
  // "Film 1   Film 2   Film 3" over "A   A P   R LF"
  ({ header, cells }, isExplained) =>
    /^(?:film|view|shot|exposure|int(?:erp)?\.?) ?\d/i.test(header) &&
    cells.every(cell => isExplained(cell.split(' ')[0]!)),
  ({ header, cells, isFull }) => /^(?:root|cap)$/i.test(header) && isFull && cells.every(isWordOfResult),
  // Without ticks "Pass" counts the runs of the weld.
  ({ header, cells }) =>
    /^(?:pass(?:ed)?|ok)\W*$/i.test(header) &&
    cells.some(cell => tickOrCross(cell)) &&
    cells.every(cell => tickOrCross(cell) || isHandTick(cell)),
]

/** What was checked before the weld was judged. */
const OF_WELDING = /fit|align|prep|film|material|bevel|root|purge|clean/i

/** "After welding", or the examination alone: "Visual", "RT". */
const OF_WHAT =
  /^(?:after (?:weld|completion).*|(?:\w+ )?visual|[rumpv]t|mpi|[dl]pi|radiography|penetrant|ultrasonic)$/i

/** Where each weld has one slash, under accept or under reject, that is its tick. */
function withSlashTicks<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const places = [...columns.accepts, ...columns.rejects]
  const marks = rowsOfWelds(parts, columns)
    .map(cells => places.map(at => cells[at]).filter(Boolean))
    .filter(marked => marked.length > 0)
  const isSlashTick =
    columns.rejects.length > 0 && marks.length > 0 && marks.every(([mark, other]) => mark === '/' && !other)
  return isSlashTick ? { ...columns, isSlashTick } : columns
}

/** "Status" may only tell why a film was shot: "Fresh", "Repair", "Reshoot". Its result stands in another column then. */
function withoutStages<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const { results, evaluations } = columns
  const rows = rowsOfWelds(parts, columns)
  const isStage = (at: number) => {
    const cells = rows.map(row => row[at]!).filter(Boolean)
    return (
      STAGED.test(parts[0]!.headers[at]!) &&
      cells.every(cell => STAGE.test(cell)) &&
      cells.some(cell => !REPAIR.test(cell))
    )
  }
  const stated = [...results, ...evaluations]
  const stages = parts[0]!.headers.flatMap((_, at) => (isStage(at) ? [at] : []))
  const others = (places: number[]) => places.filter(at => !stages.includes(at))
  // "Slag   Repair" has its result there.
  const isTicked = columns.accepts.length > 0 && columns.rejects.length > 0
  const isDecided = isTicked || others(stated).some(at => rows.every(row => isResult(row[at])))
  if (!stages.length || !isDecided) return columns
  return { ...columns, results: others(results), evaluations: others(evaluations), stage: stages[0] }
}

/** "LB" under "Root pass" and "Final" tells who looked at the weld, and "Status" what came of it. */
function withoutInitials<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const { accepts, results, evaluations } = columns
  const rows = rowsOfWelds(parts, columns)
  const areInitials = (at: number) => {
    const cells = rows.flatMap(row => (isBlank(row[at] ?? '') ? [] : row[at]!))
    const initials = cells.filter(cell => /^\p{Lu}{2,3}$/u.test(cell) && verdictOf(cell) === 'Unclear')
    return initials.length > 0 && initials.length > cells.length / 2
  }
  const deciding = evaluations.filter(at => rows.every(row => isResult(row[at])))
  const signed = [...accepts, ...results]
  if (!deciding.length || !signed.length || !signed.every(areInitials)) return columns
  const others = evaluations.filter(at => !deciding.includes(at))
  return { ...columns, accepts: [], results: deciding, evaluations: [...others, ...signed] }
}

/**
 * Beside "Acc / Rej" or "Comply", which says it of each weld, "Interpretation result" tells what was seen: "Gas pore < 2 mm".
 */
function withDecision<Named extends Columns>(parts: readonly Part[], columns: Named): Named {
  const { results, evaluations, remarks, accepts: allAccepts, rejects } = columns
  const { headers } = parts[0]!
  const rows = rowsOfWelds(parts, columns)
  const stated = [...results, ...evaluations]
  // "W8   Not tested, pipe hot" has no result in any of them.
  const tested = rows.filter(row => stated.some(at => isResult(row[at])))
  const decides = (at: number) =>
    tested.length > rows.length / 2 &&
    rows.every(row => isResult(row[at]) || (!tested.includes(row) && isBlank(row[at]!)))
  const isDecided = results.some(at => ACC_REJ.test(headers[at]!) && decides(at))
  const isSure = stated.some(decides)
  // "Match   5Cr" beside "Result   PASS", and "C/S" or "CS" beside "Fail", is the alloy.
  const isAlloy = (cell = '') => /\d|^[cs]\/?s$/i.test(cell)
  const isOther = isSure || !rejects.length || allAccepts.length > 1
  const alloys = isOther ? allAccepts.filter(at => rows.every(row => isAlloy(row[at]))) : []
  const accepts = allAccepts.filter(at => !alloys.includes(at))
  const isTicked = rows.every(row => [...accepts, ...rejects].some(at => /[^–-]/.test(row[at] ?? '')))
  const seen = stated.filter(
    at =>
      (isDecided && /^(?:interpretation|examination|inspection|test)\b/i.test(headers[at]!)) ||
      // "Interpretation" with codes, beside the ticks of each weld
      (isTicked && accepts.length > 0 && rejects.length > 0 && evaluations.includes(at)) ||
      // "Test result" with "No indications" and "Undercut 0.2 mm"
      (isSure && rows.some(row => /\S \S/.test(row[at]!) && verdictOf(row[at]) === 'Unclear')) ||
      // "Class" of each film from 1 to 5, beside the result of the weld
      (isSure && rows.some(row => row[at]) && rows.every(row => /^\d?$/.test(row[at]!))) ||
      // Under "NRI", "Non-rel." and "Rel.", too, stand ticks.
      (isTicked && rows.some(row => row[at]) && rows.every(row => /^\S?$/.test(row[at]!))) ||
      (isTicked && rows.some(row => /\S \S+ \S/.test(row[at]!) && verdictOf(row[at]) === 'Unclear')),
  )
  return {
    ...columns,
    accepts,
    results: results.filter(at => !seen.includes(at)),
    evaluations: evaluations.filter(at => !seen.includes(at)),
    remarks: [...remarks, ...seen],
  }
}

const ACC_REJ = /^(?:acc\w*\.? ?(?:\/|or|&) ?rej\w*\.?|a ?\/ ?r)$/i

const STAGED = /status|stage|type|category|reason|^root\b/i
const STAGE =
  /^(?:re-?sho+ts?|re-?takes?|repair(?:ed)?(?: ?\d)?|R\d|fresh|new|original|first|initial|tracer|penalty|random|root|final|cap)\.?$/i
const REPAIR = /^(?:repair|R\d)/i

/** Some shops give their seams letters alone. Whoever signs stands alone below them. */
function rowsOfWelds(parts: readonly Part[], { weld }: Columns): string[][] {
  const named = parts.flatMap(({ rows }) => rows.filter(row => row[weld] && row.filter(Boolean).length > 1))
  const numbered = named.filter(row => /\d/.test(row[weld]!))
  return numbered.length > 0 ? numbered : named
}

const isWordOfResult = (cell: string): boolean => /^\S+$/.test(cell) && isResult(cell)
const isResult = (cell = ''): boolean => /Accept|Reject/.test(verdictOf(cell))
