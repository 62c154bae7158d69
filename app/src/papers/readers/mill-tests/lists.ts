// Reads a certificate of one heat that prints its results as a list: an element or a strength on each line.
import { addAnalysis, type PrintedValue } from './analysis.ts'
import { type Analysis, type ElementSymbol, isElement, type ReadContext } from './chemistry.ts'
import { keyOf } from './column-names.ts'
import { startsWithLimit, withoutLimits } from './limits.ts'
import { withoutLimitColumns } from './result-columns.ts'
import type { TableLine } from './row-places.ts'
import { scaleOf } from './scale-marks.ts'
import { numOf, type Strength, strengthIn, unitOf } from './values.ts'

interface ListedResults extends Strengths {
  chem: Analysis
  notes: string[]
}

interface Strengths {
  ys?: Strength
  ts?: Strength
  /** Per cent. */
  elong?: number
}

/** Fewer elements are no analysis: a C or an S alone stands for many things. */
const FEWEST_ELEMENTS = 3

export function readList(lines: readonly TableLine[], context: ReadContext): ListedResults {
  const rows = withoutLimitColumns(lines)
  const results: Strengths = {}
  const elements: PrintedValue[] = []
  for (const row of rows) {
    const whole = elementsOn(withoutLimits(row.join(' ')))
    for (const text of whole.length ? [row.join(' ')] : besideEachOther(row)) {
      if (startsWithLimit(text)) continue
      const line = withoutLimits(text)
      const found = elementsOn(line)
      if (found.length) elements.push(...found)
      else addStrengths(results, line)
    }
  }
  // A product analysis may follow; that of the heat comes first.
  const chem: Analysis = {}
  const notes = addAnalysis(chem, elements, scaleOf(rows.map(row => row.join(' ')).join(' ; ')), context)
  const isAnalysis = Object.keys(chem).length >= FEWEST_ELEMENTS
  return { ...results, ...(isAnalysis ? { chem, notes } : { chem: {}, notes: [] }) }
}

/** Two lists can stand side by side: "C   0.21%   Yield strength   50.4 ksi". */
function besideEachOther(row: string[]): string[] {
  const lists: string[][] = [[]]
  row.forEach((cell, at) => {
    const startsList = /^\p{L}/u.test(cell) && !startsWithLimit(cell) && /^[<≤.\d]/.test(row[at - 1] ?? '')
    if (startsList) lists.push([])
    lists.at(-1)!.push(cell)
  })
  return lists.map(cells => cells.join(' '))
}

const VALUE = String.raw`([<≤]? ?(?:\d*[.,]\d+|\d+))`
const BETWEEN = String.raw`(?: ?\([A-Z][a-z]?\))? ?%? ?[:=]? ?`
const ELEMENT_LINE = new RegExp(`^([A-Za-z]+)${BETWEEN}${VALUE} ?%?$`)
const ELEMENT_PAIR = new RegExp(`(?<=^|[ :;,%/])([A-Za-z]+)${BETWEEN}${VALUE}(?=[ ,;%/]|$)`, 'g')

/** "C 0.021" alone on its line, or an analysis run on: "C .19  Mn .87  P .010", "C=.08 MN=.32 P=.009". */
function elementsOn(line: string): PrintedValue[] {
  const [, name = '', value = ''] = ELEMENT_LINE.exec(line) ?? []
  const alone = elementOf(name)
  if (alone) return [{ key: alone, printed: value }]
  const pairs = Array.from(line.matchAll(ELEMENT_PAIR)).flatMap(([, name = '', printed = '']) => {
    const key = keyOf(name)
    return key && isElement(key) ? { key, printed } : []
  })
  return pairs.length >= FEWEST_ELEMENTS ? pairs : []
}

/** Alone on its line only as printed, or in words: MN and CO in capitals can be anything. */
function elementOf(name: string): ElementSymbol | undefined {
  const key = keyOf(name)
  const isSure = name === key || name === 'Cb' || name.length > 3
  return isSure && key && isElement(key) ? key : undefined
}

const YIELD = String.raw`yield|ys|y\.s|0[.,]2 ?%? ?proof|re[hl]?(?= ?[=:(])|reh|rp0[.,]2|streckgrenze`
const TENSILE = String.raw`tensile|ts|t\.s|uts|u\.t\.s|rm|zugfestigkeit`
const OTHERS = 'a5|elongation|elong|el|(?:bruch)?dehnung|hardness|härte|hbw?|hr[bc]|hv|reduction|impact|charpy'
const YIELD_LABEL = new RegExp(String.raw`(?<!\w)(?:${YIELD})(?!\w)`, 'i')
const TENSILE_LABEL = new RegExp(String.raw`(?<!\w)(?:${TENSILE})(?!\w)`, 'i')
const NEXT_LABEL = new RegExp(String.raw`(?<!\w)(?=(?:${YIELD}|${TENSILE}|${OTHERS})(?!\w))`, 'i')

/** "Tensile strength   86,200 psi", or several on a line: "Y.S. 52 ksi  T.S. 79 ksi  EL. 31 %  HB 138". */
function addStrengths(results: Strengths, line: string): void {
  for (const part of line.split(NEXT_LABEL)) {
    if (YIELD_LABEL.test(part)) results.ys ??= lastStrength(part)
    else if (TENSILE_LABEL.test(part)) results.ts ??= lastStrength(part)
    else results.elong ??= elongationOn(part)
  }
}

/** Digits behind a letter belong to a name, Rp0.2; a temperature, a length or a per cent is no strength. */
const STRENGTH =
  /(?<![\w.,])(\d[\d.,]*)(?![\d.,])(?: ?(psi|ksi|mpa|n\/mm[2²]?|kgf?\/mm[2²]?))?(?! ?(?:[%°"x×]|deg|mm\b|in\b|[cfj]\b))/gi

function lastStrength(text: string): Strength | undefined {
  const shared = unitOf(text)
  const numbers = Array.from(text.matchAll(STRENGTH), ([, number = '', unit]) => ({
    text: number,
    unit: unit ? unitOf(unit) : shared,
  }))
  return strengthIn(numbers)
}

const ELONGATION = /\b(?:elong(?:ation)?|el|(?:bruch)?dehnung|a5)\b|^a(?= ?\d+ ?mm\b| ?\(?%)/i
/** "in 2 in", "A5", "5D", "50 mm": how long the measured piece was. */
const GAUGE_LENGTH =
  /\ba ?\d+(?:[.,]\d+)?(?: ?mm)?\b(?! ?%$)|(?:\b(?:g\.? ?l\.? ?[:=]?|in|on|over) ?)?\b\d+ ?(?:in\b|mm\b|d\b|["”])/gi
/** "31 %", "(%)   31" */
const PERCENT = /(?<![\w.,])(\d[\d.,]*) ?%|%\W{0,5}(\d[\d.,]*)(?![\w%])/

function elongationOn(line: string): number | undefined {
  const { 0: label = '', index = 0 } = ELONGATION.exec(line) ?? {}
  const behind = line.slice(index + label.length).replace(GAUGE_LENGTH, ' ')
  const found = label && (PERCENT.exec(behind) ?? ALONE.exec(behind))
  const percent = found ? numOf(found[1] ?? found[2]) : undefined
  return percent !== undefined && percent < 100 ? percent : undefined
}
/** "% Elongation   38" */
const ALONE = /^[\s:=]*(\d[\d.,]*)\s*$/
