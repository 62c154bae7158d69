// Which column feeds which field, where the cells tell it and the headings do not.
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { inEnglish, parted } from '../../../papers/readers/sheets/headings.ts'
import { pNoOf } from '../../../trade/steels.ts'
import { wallInSize } from '../../welding/common/weld-entry.ts'
import { inUsualSigns } from './column-units.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import type { ImportTable } from './import-tables.ts'

/** What the cells tell of columns whose headings say too little; whoever matched them otherwise keeps that. */
export const byCells = (table: ImportTable): ImportTable['columns'] =>
  withDays(
    table.rows,
    withInspection(table, withDayOfVisual(table, withMaterial(table.rows, withoutLegs(table.rows, table.columns)))),
  )

/** "Date" in a log of visual inspections says when somebody looked, not when the weld was made. */
function withDayOfVisual({ name, above }: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  const { weldDate = '', ...others } = columns
  const isOfVisuals = [name, ...above].some(
    text => /\b(?:VT|visual)\b/i.test(text) && !/\bweld(?:ing)? log\b/i.test(text),
  )
  return isOfVisuals && columns.visual && !columns.visualDate && /^date$/i.test(inEnglish(weldDate))
    ? { ...others, visualDate: weldDate }
    : columns
}

/** With columns for fields that have none yet, and that nobody has set to skip. */
export function withOpenFields(kind: ImportKind, table: ImportTable, matched: ImportTable['columns']) {
  const ofWelds =
    kind === IMPORT_KINDS.welds ? withFillerLot(table, withProcedure(table, withOtherMetal(table, matched))) : matched
  const columns = withPieceMarks(table, withPipe(kind, table, withOwnReport(ofWelds)))
  return withJointTypes(table, withResults(table.rows, columns))
}

/** "UT Rpt" beside "MT" and "UT" is that of the ultrasonic result alone. */
function withOwnReport({ ndeReport = '', ...others }: ImportTable['columns']): ImportTable['columns'] {
  const result = `x_${detectMethod(ndeReport)}`
  const isOwn = !others.ndeResult && others[result] && others[`${result}_report`] === undefined
  return ndeReport ? { ...others, [isOwn ? `${result}_report` : 'ndeReport']: ndeReport } : others
}

const cellsOf = (rows: ImportTable['rows'], heading: string): string[] =>
  rows.flatMap(row => row[heading]?.trim() || [])

const areMetals = (cells: readonly string[]): boolean => cells.length > 0 && cells.every(pNoOf)

/** "Spec" over "A335 P91" is no line class. */
function withMaterial(rows: ImportTable['rows'], columns: ImportTable['columns']): ImportTable['columns'] {
  const { lineClass = '', ...others } = columns
  return areMetals(cellsOf(rows, lineClass)) ? { material: lineClass, ...others } : columns
}

/** Of two parts with a material each. */
function withOtherMetal({ headers, rows }: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  if (!columns.material || columns.x_material2 !== undefined) return columns
  const used = new Set(Object.values(columns))
  const other = headers.find(heading => !used.has(heading) && areMetals(cellsOf(rows, heading)))
  return other ? { ...columns, x_material2: other } : columns
}

/** "WPS / Rev" names the procedure with its revision; where it is the revision alone, it is short. */
function withProcedure({ headers, rows }: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  const isProcedure = (heading: string) =>
    /\bWPS\b/i.test(heading) && cellsOf(rows, heading).some(cell => cell.length > 3)
  const wps = columns.wps ?? headers.find(isProcedure)
  return wps === undefined ? columns : { ...columns, wps }
}

/** "Filler Metal Root Heat", "SMAW electrode lot": one of them feeds the field, and the others join it. */
export const fillerLotColumns = (headers: readonly string[]): string[] =>
  headers.filter(heading => /\b(?:filler|electrode|consumable|rod|wire)\b.*\b(?:heat|lot|batch)\b/i.test(heading))

function withFillerLot({ headers }: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  const used = new Set(Object.values(columns))
  const lot = columns.fillerLots ?? fillerLotColumns(headers).find(heading => !used.has(heading))
  return lot === undefined ? columns : { ...columns, fillerLots: lot }
}

/** Chinese logs have "Spec. (mm)" over "219.1×8.18", which is no line class. */
function withPipe(kind: ImportKind, { headers, rows }: ImportTable, columns: ImportTable['columns']) {
  if (kind !== IMPORT_KINDS.welds || (columns.size ?? columns.od ?? columns.thk) !== undefined) return columns
  const pipe = headers.find(header => {
    const cells = cellsOf(rows, header)
    return cells.length > 0 && cells.every(cell => wallInSize(inUsualSigns(cell)))
  })
  const others = Object.entries(columns).filter(([, heading]) => heading !== pipe)
  return pipe ? { ...Object.fromEntries(others), size: pipe, thk: pipe } : columns
}

/** No pipe is 5/16 in.: that is the leg of a fillet weld. */
function withoutLegs(rows: ImportTable['rows'], columns: ImportTable['columns']): ImportTable['columns'] {
  const { size = '', ...others } = columns
  const cells = rows.flatMap(row => row[size] || [])
  const areLegs = cells.every(cell => /^\d+\/\d+\D*$/.test(cell)) && cells.some(cell => /^\d+\/16\b/.test(cell))
  return areLegs ? others : columns
}

/** Steelwork has piece marks for drawings, where each piece counts its welds from 1; so does each vessel of a log. */
function withPieceMarks({ rows, headers }: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  const { drawing, spool, weldNo = '' } = columns
  const isMark = /\bm(?:ar)?k\b/i.test(spool ?? '')
  // The drawing may be that of the whole log.
  const isOfAll = isMark && rows.every(row => row[drawing ?? ''] === rows[0]?.[drawing ?? ''])
  if (drawing !== undefined && !isOfAll) return columns
  const used = new Set(Object.values(columns))
  const piece = spool ?? headers.find(header => !used.has(header) && PIECE.test(header))
  if (!piece) return columns
  const pieceOf = new Map(rows.map(row => [row[weldNo], row[piece]]))
  return rows.some(row => row[weldNo] && pieceOf.get(row[weldNo]) !== row[piece])
    ? { ...columns, drawing: piece }
    : columns
}

const PIECE =
  /^(?:mark|mk|assembly|assy|member|beam|column|girder|truss|vessel|tank|equipment|tag|serial)\b\.?(?: ?(?:no|number|id|mark|mk|tag)\b\.?| ?#)?$/i

/**
 * "VT by", "VT Date", "Acc/Rej": of a log that knows no other examination; with "Root gap" it is that of the fit-up.
 * Where only the welding is told, somebody looked at the weld: "Welder", "Result".
 */
function withInspection(table: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  const { ndeResult, ...others } = columns
  const isOfWeld = isOfVisual(table.headers, others) || (isOfWelding(table, others) && !isTitledFitUp(table))
  if (ndeResult && isOfWeld) return { ...others, visual: others.visual ?? ndeResult }
  const fitUp = ndeResult ?? table.headers.find(header => /^status$/i.test(header))
  if (!fitUp || others.fitUp || isOfWeld || !isOfFitUp(table, others)) return columns
  const { weldDate, ...ofFitUp } = others
  return { ...ofFitUp, fitUp, ...(weldDate && { fitUpDate: weldDate }) }
}

/** A log without any other examination: no result of it is a radiograph. */
export const isOfVisual = (headers: readonly string[], columns: ImportTable['columns']): boolean =>
  Boolean(columns.visualDate || columns.visual) && !namesNde(headers, columns)

const isOfWelding = ({ headers, above }: ImportTable, columns: ImportTable['columns']): boolean =>
  Boolean(columns.welders) && !namesNde(headers, columns) && !above.some(text => NDE.test(text))

/** It may name who is to weld them. */
const isTitledFitUp = ({ name, above }: ImportTable): boolean =>
  [name, ...above].some(text => /\bfit-? ?up\b/i.test(text) && !/\bweld(?:ing)?\b/i.test(text))

/** Before the welds are made. */
const isOfFitUp = ({ name, headers, above }: ImportTable, columns: ImportTable['columns']): boolean =>
  [name, ...above, ...headers].some(text =>
    /\bfit-? ?up\b|\bgap\b|\broot opening\b|\bhi-? ?lo\b|\bmis-?align/i.test(text),
  ) &&
  // "Date" alone is then that of the fit-up.
  !(columns.weldDate && (columns.fitUpDate || /weld/i.test(inEnglish(columns.weldDate)))) &&
  !namesNde(headers, columns)

const namesNde = (headers: readonly string[], { ndeMethod, ndeReport }: ImportTable['columns']): boolean =>
  Boolean(ndeMethod || ndeReport) ||
  headers.map(header => inEnglish(parted(header))).some(name => NDE.test(name) || /\b(?:report|rpt)\b/i.test(name))

const NDE = /\b(?:nd[et]|[rupm]t|paut|mpi|lpi|aut|film|interpret\w*|x-?ray|radiogra\w*|ultraso\w*)\b/i

/** "4/2/26" under "Visual Insp" is the day on which it was made. */
function withDays(rows: ImportTable['rows'], columns: ImportTable['columns']): ImportTable['columns'] {
  const found = Object.entries(columns).map(([key, heading]) => {
    const cells = INSPECTIONS.includes(key) ? rows.flatMap(row => row[heading] || []) : []
    const areDays = cells.length > 0 && cells.every(cell => /^[\d\s]+([-/.])[\d\s]+\1[\d\s]+$/.test(cell))
    return [areDays && !columns[`${key}Date`] ? `${key}Date` : key, heading]
  })
  return Object.fromEntries(found)
}

const INSPECTIONS = ['fitUp', 'visual']

/** "Rej 5/16/24" under "RT / Date" tells the result, too. */
function withResults(rows: ImportTable['rows'], columns: ImportTable['columns']): ImportTable['columns'] {
  const found = Object.entries(columns).flatMap(([key, heading]) => {
    const result = { visualDate: 'visual', ndeDate: 'ndeResult' }[key] ?? /^(x_\w+)_date$/.exec(key)?.[1]
    const isBoth = () => rows.some(row => /\b(?:acc|rej|pass|fail|ok\b)\D*\d/i.test(row[heading] ?? ''))
    return result && columns[result] === undefined && isBoth() ? [[result, heading] as const] : []
  })
  return { ...columns, ...Object.fromEntries(found) }
}

/** Under "Joint", beside the weld's number, some logs have BW and SW. */
function withJointTypes({ rows, headers }: ImportTable, columns: ImportTable['columns']): ImportTable['columns'] {
  const joint = headers.find(header => /^(?:joint|jt|weld)\b\.?$/i.test(header)) ?? ''
  const isFree = joint && columns.jointType === undefined && !Object.values(columns).includes(joint)
  const types = isFree ? rows.flatMap(row => row[joint] || []) : []
  return types.length > 0 && types.every(type => JOINT_TYPE.test(type)) ? { ...columns, jointType: joint } : columns
}

const JOINT_TYPE = /^(?:[BSF]W|BUTT|SOCKET|FILLET|BRANCH|LET|[SWT]?OL(?:ET)?|SOB)$/i
