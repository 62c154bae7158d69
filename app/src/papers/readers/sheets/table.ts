// Finds the table in a spreadsheet that begins with titles and notes, and names its columns.
import { fold, isDate, isDitto, isName, labelish } from '../cell-kinds.ts'
import { headsSignatures, isFooter } from '../nde/findings.ts'
import { isTitleBlock } from '../title-block.ts'
import { monthOf, toDate } from './dates.ts'
import { placeIn, withDrawings, withTitles } from './drawing-rows.ts'
import { withWelds } from './exam-rows.ts'
import { inEnglish, norm } from './headings.ts'
import { withoutJoinedColumns } from './joined-columns.ts'
import { upright, withoutParallels } from './set-out.ts'
import { withTickedResults } from './ticked-results.ts'
import { withCard, withWelders } from './welder-rows.ts'

/** Rows of cells as a workbook gives them; a row that is no list counts as an empty one. */
export type SheetRows = readonly unknown[]

interface SheetTable {
  /** Counted from 0; of two header rows the second. */
  headerRow: number
  /** One for each column, no two alike. */
  headers: string[]
  rows: Record<string, unknown>[]
  /** The texts above the header, such as a title and the year. */
  above: string[]
  twoRowHeader: boolean
}

/** `aliases`: names that the wanted columns may have; they tell the header from the rows around it. */
export function table(sheet: SheetRows, aliases: readonly string[]): SheetTable {
  const rows = upright(rowsOf(sheet), aliases)
  const first = firstHeaderRow(rows, findHeader(rows, aliases))
  const joined = subHeader(rows, first)
  const lastOfNames = joined ? first + 1 : first
  const units = unitsIn(rows[lastOfNames + 1])
  const headerRow = units ? lastOfNames + 1 : lastOfNames
  const named = joined ?? namesUnderGroups(rows[first], rows[first - 1], rows[first - 2])
  const written = withPassNames(units ? named.map((name, at) => [name, units[at]].filter(Boolean).join(' ')) : named)
  const heading = textsOf(rows[lastOfNames])
  const data = withoutSignatures(rows.slice(headerRow + 1)).filter(row => {
    const cells = row.map(fold)
    return !['', heading].includes(cells.join(' ').trim()) && !isTotal(cells, written.length) && !isFoot(cells)
  })
  const above = rows
    .slice(0, first)
    .flatMap(row => row.map(cell => String(cell ?? '').trim()).filter(text => text !== ''))
  const single = withoutParallels(written, data)
  const parted = withoutJoinedColumns(single.names, withoutDittos(single.grid))
  const names = uniqueNames(parted.names)
  const ticked = withTickedResults(names, withWelders(names, withWelds(names, parted.grid)))
  const drawn = withDrawings(ticked.headers, ticked.grid, rows.slice(0, first))
  const titled = withTitles(drawn.headers, drawn.grid, above)
  const { headers, grid } = withCard(titled.headers, titled.grid, above)
  return {
    headerRow,
    headers,
    rows: grid.map(row => Object.fromEntries(headers.map((header, at) => [header, row[at] ?? '']))),
    above,
    twoRowHeader: joined !== undefined,
  }
}

const PASSES: Record<string, string> = { R: 'Root', H: 'Hot', F: 'Fill', C: 'Cap' }

/** The welders of the passes stand under R, H, F1, F2 and C. */
export function withPassNames(names: readonly string[]): string[] {
  const isPass = (name = '') => /^(?:[RHC]|F\d?)$/.test(name)
  const arePasses = names.some((name, at) => name === 'R' && isPass(names[at + 1]) && isPass(names[at + 2]))
  return names.map(name => (arePasses && isPass(name) ? `${PASSES[name[0]!]} ${name.slice(1)}`.trim() : name))
}

/** "mm" under "OD" and "Thickness", "Result" under "RT" and "Root" under "Welder", in a row of their own. */
function unitsIn(row: unknown[] = []): string[] | undefined {
  const cells = row.map(fold)
  const filled = cells.filter(text => text !== '')
  const others = filled.filter(text => !UNIT.test(text))
  const isAlone = others.length === filled.length && others.length < 3
  // "No." is no value of anything.
  const areNames = filled.some(text => /^(?:no\.?|number)$/i.test(text)) && others.every(labelish)
  if (filled.length === 0 || isAlone || !(areNames || others.every(isRestOfName))) return undefined
  return cells.map(text => (UNIT.test(text) ? `(${text.replace(/[()[\]]/g, '')})` : text))
}

/** "Report" over "No.", "Welder" over "Root" and "Cap" */
const isRestOfName = (text: string): boolean =>
  /^(?:(?:report|rpt|heat|item)?\.? ?(?:no\b\.?|number|#)|results?|reports?|date|root|hot|fill|cap|final|min\.?|max\.?|by)$/i.test(
    text,
  )

const UNIT = /^[([]?(?:mm|cm|m|in\.?|inch(?:es)?|ft|["”″]|nps|dn|%|[°º] ?[cf]|psi|bar|mpa)[)\]]?$/i

/** A log in blocks repeats its header above each. */
const textsOf = (row: unknown[] = []): string => row.map(fold).join(' ').trim()

/** Whoever keeps a log on paper writes what stays the same once, and a ditto mark below it. */
function withoutDittos(rows: unknown[][]): unknown[][] {
  let above: unknown[] = []
  return rows.map(row => {
    above = row.map((cell, at) => (isDitto(String(cell ?? '')) ? above[at] : cell))
    return above
  })
}

/** "Totals   50", the sum alone below its column, or what a page ends with. */
function isTotal(cells: string[], width: number): boolean {
  const filled = cells.filter(text => text !== '')
  const isSum = width >= 4 && cells[0] === '' && filled.length === 1 && /^[\d.,]+ ?%?$/.test(filled[0]!)
  const isFootOfPage = filled.some(text => /^page \d+ ?(?:of|\/) ?\d+$/i.test(text))
  return (
    isSum ||
    isFootOfPage ||
    /^(?:(?:sub|grand)[ -]?)?totals?\b|^sum\b|^(?:legend|abbreviations?)\b ?[:=-]/i.test(filled[0] ?? '')
  )
}

/** "Prepared by: V. Iyer   Checked by: S. Menon   Client:", "A - accepted   R - rejected" */
const isFoot = (cells: string[]): boolean =>
  isPart(cells.filter(text => text !== '')) ||
  (cells.every(text => text === '' || SIGNED.test(text) || EXPLAINED.test(text) || isFooter(text)) && !placeIn(cells))

/** "Name", "Signature" and "Date" below "Contractor QC   Client   TPI" */
function withoutSignatures(rows: unknown[][]): unknown[][] {
  let areBelow = false
  return rows.filter(row => {
    const cells = row.map(fold).filter(text => text !== '')
    const isLabelled = /^(?:name|signature|date|position|designation)\b/i.test(cells[0] ?? '')
    areBelow = headsSignatures(cells) || (areBelow && isLabelled)
    return !(areBelow && isLabelled)
  })
}

/** "Spool SP-2", alone above its welds. */
const isPart = ([text = '', ...others]: string[]): boolean =>
  others.length === 0 && /^(?:spool|area|unit|system|module)\b.*\d/i.test(text)

const SIGNED = /^\p{L}[^\d:]{1,40}:(?!\d)/u
/** FW-AA and T-AB are names: of welds and welders of whom the row says nothing else yet. */
const EXPLAINED = /^\p{L}[\p{L}.]{0,5}(?: [-–=] ?| ?= ?|[-–] |[-–](?=\p{L}\p{Ll}|\p{L}{5}))\p{L}{2}/u

/** Labels may stand above the row that looks most like a header: years over months, or a merged "RT" over "Date  Result". */
function firstHeaderRow(rows: unknown[][], header: number): number {
  const [top = [], sub = []] = [rows[header - 1]?.map(fold), rows[header]?.map(fold)]
  const over = top.filter(text => text !== '')
  const areYears = over.length > 0 && over.every(text => /^(?:19|20)\d\d$/.test(text)) && monthsUnder(top, sub)
  const isOverBlank = top.some((text, at) => text !== '' && !sub[at])
  const isHigher = over.length > 1 && isOverBlank && !isTitleBlock(top) && !isRowOfForm(top, rows[header - 2])
  return header > 0 && (areYears || isHigher) && subHeader(rows, header - 1) ? header - 1 : header
}

/** "Stage   Final" stands in the places of "Surface   Brushed" above it. */
const isRowOfForm = (row: readonly string[], above: readonly unknown[] = []): boolean =>
  row.every((text, at) => (text === '') === (fold(above[at]) === ''))

/**
 * "Date  Result  Date  Result" under "Visual" and "RT": labels that are repeated need the name of their group, and so
 * do those that never say what they are about.
 */
function namesUnderGroups(sub: unknown[] = [], top: unknown[] = [], before: unknown[] = []): string[] {
  const labels = sub.map(fold)
  const groups = top.map(fold)
  if (
    isRowOfForm(groups, before) ||
    groups.filter(text => text !== '' && text.length <= 30).length < 2 ||
    isTitleBlock(groups)
  )
    return labels
  let group = ''
  return labels.map((label, at) => {
    group = groups[at] || group
    const isRepeated = label !== '' && labels.indexOf(label) !== labels.lastIndexOf(label)
    const isHeat = /\bheat/i.test(group) && PART.test(label)
    return (isRepeated || isHeat || OF_ITS_GROUP.test(label)) && group ? `${group} ${label}` : label
  })
}

/** A lone "Result" under "VT" is no NDE result, and "Part 1" under "Heat numbers" is a heat. */
const OF_ITS_GROUP =
  /^(?:result|status|acc\w*\.?|rej\w*\.?|pass|fail|report(?: no\b\.?)?|(?:(?:part|item|side|comp(?:onent)?)\b\.? ?)?[12AB])$/i

/** Of the weld: each has a heat. */
const PART =
  /^(?:pipe|fitting|flange|elbow|plate|component|upstream|downstream|[ud]\/s|left|right|ahead|behind|back)\b/i

const monthsUnder = (top: string[], sub: string[]) => top.some((text, at) => text !== '' && monthOf(sub[at]))

const rowsOf = (sheet: SheetRows): unknown[][] => sheet.map(row => (Array.isArray(row) ? row : []))

const MOST_TITLE_ROWS = 30

/** The row that looks most like a header; of equals the first. */
export function findHeader(sheet: SheetRows, aliases: readonly string[]): number {
  const names = new Set(aliases.map(norm).filter(name => name !== ''))
  const longNames = [...names].filter(name => name.length >= 4)
  const scores = rowsOf(sheet.slice(0, MOST_TITLE_ROWS)).map(row => {
    const cells = row.map(fold).filter(text => text !== '')
    if (cells.length < 2) return Number.NEGATIVE_INFINITY
    const paragraph = cells.some(text => text.length > 80) ? 2 : 0
    // "Drawing   ISO-551   Date   2026-05-12" are labels with their values.
    const isField = (at: number) => isValueOfField(cells[at + 1] ?? '')
    return cells.reduce((sum, text, at) => sum + (isField(at) ? 0 : scoreOf(text, names, longNames)), -paragraph)
  })
  return Math.max(0, scores.indexOf(Math.max(...scores)))
}

const isValueOfField = (text: string): boolean =>
  !monthOf(text) && (isDate(text) || /\d.*\d/.test(text)) && isName(text)

function scoreOf(text: string, names: Set<string>, longNames: string[]): number {
  // "용접번호" has none of its letters.
  const name = norm(text) || norm(inEnglish(text))
  if (/^\d*$/.test(name)) return 0
  if (names.has(name)) return 3
  if (longNames.some(alias => (name.length > 2 && alias.includes(name)) || name.includes(alias))) return 1.5
  if (monthOf(text)) return 1
  return text.length <= 30 && !toDate(text) && !isName(text) ? 0.25 : 0
}

/** The names of two header rows joined, "Heat Pipe" and "Heat Fitting"; nothing when the row below holds data. */
export function subHeader(sheet: SheetRows, header: number): string[] | undefined {
  const [top = [], sub = [], ...below] = rowsOf(sheet.slice(header, header + 30)).map(row => row.map(fold))
  const labels = sub.filter(text => text !== '')
  const isUnderMerged = sub.some((text, at) => text !== '' && !top[at])
  // A process or company stands in many rows of its column, a label once.
  const recurs = sub.some((text, at) => text !== '' && below.some(row => row[at] === text))
  if (labels.length < 2 || labels.some(isValue) || below.length === 0 || !isUnderMerged || recurs) return undefined
  let parent = ''
  return Array.from({ length: Math.max(top.length, sub.length) }, (_, at) => {
    const [over = '', under = ''] = [top[at], sub[at]]
    parent = over || (under && parent)
    return [parent, under].filter(text => text !== '').join(' ')
  })
}

const isValue = (text: string): boolean =>
  text.length > 30 || /^[\d.,\s/%-]+$/.test(text) || toDate(text) !== '' || isName(text)

function uniqueNames(texts: string[]): string[] {
  const used = new Set<string>()
  const counts = new Map<string, number>()
  return texts.map((text, at) => {
    const name = text || `Column ${at + 1}`
    let count = (counts.get(name) ?? 0) + 1
    let unique = count === 1 ? name : `${name} (${count})`
    while (used.has(unique)) unique = `${name} (${++count})`
    counts.set(name, count)
    used.add(unique)
    return unique
  })
}

/** "2025", "Year: 2025", or at the end of a title */
const YEAR =
  /^\s*((?:19|20)\d\d)\s*$|\byear\b\s*:?\s*((?:19|20)\d\d)\b|^(?=.*\b(?:continuity|log|record|matrix|welders?)\b)[^\d]*\b((?:19|20)\d\d)\s*$/i

/** The year in a title above the table: "2025", or "Continuity log, year 2025". */
export function yearAbove(above: readonly string[]): number | undefined {
  for (const text of above) {
    const year = YEAR.exec(text)
    if (year) return Number(year[1] ?? year[2] ?? year[3])
  }
  return undefined
}
