// Tables of extents: each percentage has its method in the cell, over the column, or beside it in the row.
import type { Column } from '../text/tables.ts'
import { jointsIn, lineClassesIn, methodsIn } from './nde-words.ts'
import { type Percentage, percentages } from './percentages.ts'

export interface Scope {
  method: string
  lineClasses: string[]
  joints: string
  service: string
  random: boolean
}

/** No inspection class, location class or pressure class. */
const LINE_CLASS = /^(?:(?:line|piping|pipe|pipeline|material) )?class(?:es)?$|\b(?:line|piping|pipe|pipeline) class/i
/** "Pipe spec | 1CS1"; "Pipe specification | ASTM A106" is a steel. */
const LINE_SPEC = /^(?:(?:line|piping|pipe) )?spec(?:ification)?s?\.?$/i
const SPEC_CODES = /^(?!S?A ?\d{2,3}\b|AST?M|API)(?=\w*\d)(?=\w*[A-Z])\w{2,8}(?:$|,|\s[(&])/

const namesClass = ({ heading, value }: Column): boolean =>
  LINE_CLASS.test(heading) ||
  (LINE_SPEC.test(heading) && SPEC_CODES.test(value)) ||
  (/\bclass/i.test(heading) && CLASSES_IN_BRACKETS.test(value))

export const lineClassesOfRow = (row: readonly Column[]): string[] =>
  row.filter(namesClass).flatMap(({ value }) => lineClassesIn(`line class ${classesIn(value)}`))

/** "RT 100" */
const METHOD_AND_FIGURE = /^(?:[RUMP]T|RX|MPI|[DL]P[TI]?)(?:\s?\/\s?[RUMP]T)?:?\s\d{1,3}$/

const FOOTNOTE = /[¹²³⁴-⁹]+$/

interface RowExtent {
  percentage: Percentage
  scope: Scope
}

/** What the cells leave out, the words above the table may say of all. */
export function extentsOfRow(columns: readonly Column[], above = ''): RowExtent[] {
  const row = columns.map(({ heading, value }) => ({ heading, value: value.replace(FOOTNOTE, '') }))
  const others = row.filter(column => !isExtent(column) && !NOTHING.test(column.value) && !limitsNothing(column))
  if (!row.some(isExtent)) return ofVisualAlone(row, others)
  return row
    .filter(isExtent)
    .flatMap(oneByOne)
    .filter(({ value }) => !OTHER_EXAMINATION.test(value) || methodsIn(value) !== '')
    .flatMap(column => extentOf(column, others, classesOver(column, row[0]!, others), above) ?? [])
}

/** "Cooling water | VT 100% | RT –" asks for no radiographs, where the project's usual extent would. */
function ofVisualAlone(row: readonly Column[], others: readonly Column[]): RowExtent[] {
  const lineClasses = lineClassesOfRow(row)
  const radiographed = row.filter(({ heading }) => /RT|UT/.test(methodsIn(heading)) || jointsIn(heading) === 'butt')
  const isNone = radiographed.length > 0 && radiographed.every(({ value }) => NOTHING.test(value) && !/^\(/.test(value))
  // The butt welds of the class may have a row of their own.
  const isOfOthers = others.some(({ value }) => !['', 'butt'].includes(jointsIn(withJointsInWords(value))))
  if (!isNone || isOfOthers || lineClasses.length === 0) return []
  const service = others.filter(column => !isOfVisual(column) && !namesClass(column)).map(inWords)
  const scope = { method: 'RT', lineClasses, joints: '', service: service.join(' · '), random: false }
  return [{ percentage: { pct: 0, words: '' }, scope }]
}

const isOfVisual = ({ heading }: Column): boolean => /\bVT\b|visual/i.test(heading)

const isExtent = ({ heading, value }: Column): boolean =>
  !isOfVisual({ heading, value }) &&
  !NOTHING.test(value) &&
  (percentages(value).length > 0 ||
    METHOD_AND_FIGURE.test(value) ||
    (/^(?:[≥>]=?\s?)?\d{1,3}$/.test(value) && meansPercent(heading)))

function extentOf(
  { heading, value }: Column,
  others: readonly Column[],
  classesAbove: string[],
  above: string,
): RowExtent | undefined {
  const beside = others
    .map(column => (namesClass(column) ? `line class ${classesIn(column.value)}` : column.value))
    .join(' · ')
  const method = methodsIn(value) || methodsIn(heading) || methodsIn(beside) || methodOfAll(heading, above)
  const pct = Number.parseInt(/\d+/.exec(value)![0], 10)
  if (!method || !pct) return undefined

  const isOverClasses = classesAbove.length > 0
  const lineClasses = isOverClasses ? classesAbove : lineClassesIn(beside)
  const limits = [...others.map(inWords), isOverClasses ? '' : heading].filter(words => words && !NO_SCOPE.test(words))
  const ofClass = others.filter(namesClass).map(inWords)
  const service = limits.map(words => (lineClasses.length && ofClass.includes(words) ? besideClasses(words) : words))
  const joints = [value, heading, beside].map(text => jointsIn(withJointsInWords(text))).find(Boolean)
  const jointsAbove = jointsIn(above).includes(',') ? '' : jointsIn(above)
  return {
    percentage: { pct, words: limits.join(' · ') },
    scope: {
      method,
      lineClasses,
      joints: joints ?? jointsAbove,
      service: service.filter(Boolean).join(' · '),
      random: /random/i.test(value + heading),
    },
  }
}

/** Of "RT and MT" nobody can tell which a column is, and beside the extent of RT may stand "PMI" and "Ferrite %". */
const methodOfAll = (heading: string, above: string): string =>
  (/^\W*$|extent|per\s?cent|examination|quantity|\b(?:weld|joint)s?\b/i.test(heading) &&
    /^(?:RT|UT|RT\/UT|MT|PT|MT\/PT)$/.exec(methodsIn(above))?.[0]) ||
  ''

/** "VT 100%, RT 10%, HT 5%" */
const OTHER_EXAMINATION = /\b(?:VT|HT|PMI)\b|visual|hardness/i

/** "10% RT, 100% MT" in one cell. */
function oneByOne(column: Column): Column[] {
  const found = percentages(column.value)
  return found.length > 1 ? found.map(({ words }) => ({ ...column, value: words })) : [column]
}

/** Tables shorten them; in a sentence "SW" can be sea water. */
const withJointsInWords = (cell: string): string =>
  cell
    .replace(/\bBW\b/g, 'butt')
    .replace(/\bSW\b/g, 'socket')
    .replace(/\bFW\b/g, 'fillet')

/** "Category D, cooling water (1CS9W, 1CS9P)" */
const CLASSES_IN_BRACKETS = /\s?\(((?=[^)]*\d)[A-Z\d][A-Z\d, -]+)\)/
const classesIn = (cell: string): string =>
  eachOfRange(CLASSES_IN_BRACKETS.exec(cell)?.[1] ?? (STACKED.test(cell) ? cell.replaceAll(' ', ', ') : cell))
/** "A1A A1B A3A", as they stand below each other in one cell. */
const STACKED = /^(?:(?=\S*\d)(?=\S*[A-Z])[A-Z\d-]{2,9}(?: |$)){2,}$/

/** "D1 ~ D4" are four. */
const eachOfRange = (classes: string): string =>
  classes.replace(/\b([A-Z]+)(\d)\s?(?:[~–-]|to|thru)\s?\1(\d)(?!\w)/g, (_, name: string, from: string, to: string) =>
    Array.from({ length: Math.max(Number(to) - Number(from) + 1, 1) }, (_, at) => name + (Number(from) + at)).join(
      ', ',
    ),
  )
const besideClasses = (cell: string): string =>
  CLASSES_IN_BRACKETS.test(cell) ? cell.replace(CLASSES_IN_BRACKETS, '') : ''

/** "A1A", "B2K"; but P91 is a steel, and DN50 a size. */
const CLASS_CODE = /^(?!P\d+$|S?A\d{3}|DN|NPS|PN|CL|TP)(?=.*\d)[A-Z][A-Z\d-]{1,9}$/

/** "Line class | A1 | B2", "Examination | Class A1 | Class B2" or "Joint | Method | A1, A2 | L3 (cold)" above the row. */
function classesOver({ heading }: Column, first: Column, others: readonly Column[]): string[] {
  const names = heading.replace(/\s?\([^)]*\)$/, '').split(/,\s?|\s(?:&|and)\s/)
  const isCode = names.every(name => CLASS_CODE.test(name)) && others.some(({ value }) => methodsIn(value))
  const isClass = methodsIn(first.value) !== '' && LINE_CLASS.test(first.heading)
  const [, ofLine, plain] = /^(?:line|piping|pipe) class (\S+)$|^class ((?=\S*[A-Z])\S*\d\S*)$/i.exec(heading) ?? []
  const named = isCode || isClass ? names : [ofLine ?? plain ?? '']
  return named.filter(Boolean).map(name => name.toUpperCase())
}

/** "Extent of NDT | Branch welds MT/PT: 10", but no "RT report no. 10". */
const meansPercent = (heading: string): boolean =>
  /%|per\s?cent|extent/i.test(heading) ||
  (methodsIn(heading) !== '' &&
    !/\bno\b|number|report|thick|time|hours?|days?|\bmm\b|level|group|class|categor|code/i.test(heading))

/** The figure of an item limits no welds; its name, "Radiography", does. */
const limitsNothing = ({ heading, value }: Column): boolean =>
  NO_LIMIT.test(heading) && !(/^item$/i.test(heading) && /[a-z]{4}/i.test(value))

/** What such columns hold limits no welds. */
const NO_LIMIT = /^(?:s[rl]?\.?\s?)?(?:ref(?:erence)?s?|clause|item|nr|no|pos|#)\.?$/i

const NOTHING =
  /^(?:[-–—]|0 ?%?|(?:\(\d\)[, ]*)+|n\/?a|none|nil|not (?:required|permitted|allowed|applicable)|(?:VT|visual)(?: only)?)$/i

/** "Design pressure > 16", but "Socket welds" without "Type of weld". */
const inWords = ({ heading, value }: Column): string => (/[a-z]{4}/i.test(value) ? value : `${heading} ${value}`)

/** Headings that name nothing but joints, methods and extents. "Category M" and "Class 300" limit the welds. */
const NO_SCOPE =
  /^(?:[\W\d]|(?:[RUMPV]T|[DM]P|PAUT|ND[ET]|extent|minimum|min|examination|testing|inspection|radiograph\w*|x-?ray|ultraso\w*|magnetic|particle|liquid|dye|penetrant|volumetric|surface|random|spot|required|requirements?|percentage|per\s?cent|percent|of|for|the|and|or|by|all|visual|butt|girth|mit(?:er|re)|circumferential|branch|socket|fillet|groove|seal|attachment|nozzle|connections?|no|item|type|methods?|ratio|rate|MPI|[DL]P[TI]|[BSF]W|welds?|joints?)(?![a-z]))+$/i
