// How many welds a specification wants examined, by which method, of which joints and line classes.
import type { NdeExtent } from '../records.ts'
import type { Passage } from '../requirements.ts'
import type { Column } from '../text/tables.ts'
import { jointsIn, lineClassesIn, methodsIn, serviceIn } from './nde-words.ts'
import { isWithoutWelds, type Percentage, percentages } from './percentages.ts'

export function extentsOf(passage: Passage): NdeExtent[] {
  const { row } = passage.paragraph
  return row ? extentsOfRow(passage, row.columns) : extentsOfSentence(passage)
}

/** What the words of a percentage do not say, the sentence says before the first one, or the lead of its list. */
function extentsOfSentence(passage: Passage): NdeExtent[] {
  const { req, words, paragraph } = passage
  const lead = paragraph.lead?.text ?? ''
  const welds = words.slice(0, Math.max(0, words.search(/(?<!\d)\d{1,3}\s?(?:%|per)/i)))
  const opening = `${lead} ${welds}`
  const ofAll = {
    method: methodsIn(words) || methodsIn(lead) || methodOfTitle(words, paragraph.title),
    lineClasses: lineClassesIn(opening),
    joints: jointsIn(opening),
    service: serviceIn(opening),
    random: /random/i.test(req.text),
  }
  return percentages(words).flatMap(percentage => {
    if (isVisual(percentage.words)) return []
    const method = methodsIn(percentage.words) || ofAll.method
    if (!method) return []
    const lineClasses = lineClassesIn(percentage.words)
    // "Closing welds shall be tested 100% by RT and 100% by PT"
    const scoped = isWithoutWelds(percentage.words)
      ? { ...percentage, words: `${welds}${percentage.words}` }
      : percentage
    return extents(passage, scoped, {
      ...ofAll,
      method,
      lineClasses: lineClasses.length ? lineClasses : ofAll.lineClasses,
      joints: jointsIn(percentage.words) || ofAll.joints,
      service: serviceIn(percentage.words) || ofAll.service,
    })
  })
}

/** "100% VT and 10% RT" sets one extent. */
const isVisual = (words: string): boolean => /\bVT\b|visual/i.test(words) && !methodsIn(words)

/** "6.3 Radiography" above "10% of butt welds shall be examined." */
const methodOfTitle = (words: string, title: string): string =>
  /\bexamin|\btest|\binspect/i.test(words) && !/\bvisual/i.test(words) ? methodsIn(title) : ''

interface Scope {
  method: string
  lineClasses: string[]
  joints: string
  service: string
  random: boolean
}

/** One for each line class named. */
function extents({ req }: Passage, { pct, words }: Percentage, { lineClasses, ...scope }: Scope): NdeExtent[] {
  const { clause, page, text } = req
  return (lineClasses.length ? lineClasses : ['']).map(lineClass => ({
    pct,
    ...scope,
    lineClass,
    clause,
    page,
    text,
    words,
  }))
}

/** No inspection class, location class or pressure class. */
const LINE_CLASS = /^(?:(?:line|piping|pipe|pipeline|material) )?class(?:es)?$|\b(?:line|piping|pipe|pipeline) class/i

/** Each percentage of a table's row has its method in the cell, over the column, or beside it in the row. */
function extentsOfRow(passage: Passage, row: readonly Column[]): NdeExtent[] {
  const isExtent = ({ heading, value }: Column) =>
    !/\bVT\b|visual/i.test(heading) &&
    (percentages(value).length > 0 || (/^\d{1,3}$/.test(value) && meansPercent(heading)))
  const others = row.filter(
    column => !isExtent(column) && !NOTHING.test(column.value) && !NO_LIMIT.test(column.heading),
  )
  const beside = others
    .map(({ heading, value }) => (LINE_CLASS.test(heading) ? `line class ${classesIn(value)}` : value))
    .join(' · ')
  const scope = others.map(inWords)
  const ofClass = others.filter(({ heading }) => LINE_CLASS.test(heading)).map(inWords)
  return row.filter(isExtent).flatMap(column => {
    const { heading, value } = column
    const over = classOver(column, row[0]!)
    const method = methodsIn(value) || methodsIn(heading) || methodsIn(beside)
    if (!method) return []
    const pct = Number.parseInt(/\d+/.exec(value)![0], 10)
    if (!pct) return []
    const limits = [...scope, over ? '' : heading].filter(words => words && !NO_SCOPE.test(words))
    const lineClasses = over ? [over.toUpperCase()] : lineClassesIn(beside)
    const read = {
      method,
      lineClasses,
      joints: [value, heading, beside].map(text => jointsIn(withJointsInWords(text))).find(Boolean) ?? '',
      service: limits
        .map(words => (lineClasses.length && ofClass.includes(words) ? besideClasses(words) : words))
        .filter(Boolean)
        .join(' · '),
      random: /random/i.test(value + heading),
    }
    return extents(passage, { pct, words: limits.join(' · ') }, read)
  })
}

/** Tables shorten them; in a sentence "SW" can be sea water. */
const withJointsInWords = (cell: string): string =>
  cell
    .replace(/\bBW\b/g, 'butt')
    .replace(/\bSW\b/g, 'socket')
    .replace(/\bFW\b/g, 'fillet')

/** "Category D, cooling water (1CS9W, 1CS9P)" */
const CLASSES_IN_BRACKETS = /\s?\(((?=[^)]*\d)[A-Z\d][A-Z\d, -]+)\)/
const classesIn = (cell: string): string => CLASSES_IN_BRACKETS.exec(cell)?.[1] ?? cell
const besideClasses = (cell: string): string =>
  CLASSES_IN_BRACKETS.test(cell) ? cell.replace(CLASSES_IN_BRACKETS, '') : ''

/** "A1A", "B2K"; but P91 is a steel, and DN50 a size. */
const CLASS_CODE = /^(?!P\d+$|S?A\d{3}|DN|NPS|PN|CL|TP)(?=.*\d)[A-Z][A-Z\d-]{1,9}$/

/** "Line class | A1 | B2" or "Examination | Class A1 | Class B2" above "RT | 10% | 20%". */
function classOver({ heading }: Column, first: Column): string {
  if (methodsIn(first.value) && (LINE_CLASS.test(first.heading) || CLASS_CODE.test(heading))) return heading
  const [, ofLine, plain] = /^(?:line|piping|pipe) class (\S+)$|^class ((?=\S*[A-Z])\S*\d\S*)$/i.exec(heading) ?? []
  return ofLine ?? plain ?? ''
}

/** "Extent of NDT | Branch welds MT/PT: 10", but no "RT report no. 10". */
const meansPercent = (heading: string): boolean =>
  /%|per\s?cent|extent/i.test(heading) ||
  (methodsIn(heading) !== '' &&
    !/\bno\b|number|report|thick|time|hours?|days?|\bmm\b|level|group|class|categor/i.test(heading))

/** What such columns hold limits no welds. */
const NO_LIMIT = /^(?:ref(?:erence)?s?|clause|item|nr|no|pos|#)\.?$/i

const NOTHING =
  /^(?:[-–—]|0|(?:\(\d\)[, ]*)+|n\/?a|none|nil|not (?:required|permitted|allowed|applicable)|VT|visual(?: only)?)$/i

/** "Design pressure > 16", but "Socket welds" without "Type of weld". */
const inWords = ({ heading, value }: Column): string => (/[a-z]{4}/i.test(value) ? value : `${heading} ${value}`)

/** Headings that name nothing but joints, methods and extents. "Category M" and "Class 300" limit the welds. */
const NO_SCOPE =
  /^(?:[\W\d]|(?:[RUMPV]T|PAUT|ND[ET]|extent|minimum|min|examination|testing|inspection|radiograph\w*|x-?ray|ultraso\w*|magnetic|particle|liquid|dye|penetrant|volumetric|surface|random|spot|required|requirements?|percentage|per\s?cent|percent|of|for|the|and|or|by|all|visual|butt|girth|mit(?:er|re)|circumferential|branch|socket|fillet|groove|seal|attachment|nozzle|connections?|no|item|type|ratio|rate|surface|MPI|[DL]P[TI]|[BSF]W|welds?|joints?)(?![a-z]))+$/i
