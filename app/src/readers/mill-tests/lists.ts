// Reads a certificate of one heat that prints its results as a list: an element or a strength on each line.
import type { LayoutLine } from '../document.ts'
import { addAnalysis, type PrintedValue } from './analysis.ts'
import { type Analysis, EL_ALIAS, type ElementSymbol, isElement, type ReadContext } from './chemistry.ts'
import { startsWithLimit, withoutLimits } from './limits.ts'
import { withoutLimitColumns } from './result-columns.ts'
import { scaleOf } from './scale-marks.ts'
import { numOf, strengthIn, unitOf } from './values.ts'

export interface ListedResults extends Strengths {
  chem: Analysis
  notes: string[]
}

interface Strengths {
  /** ksi */
  ys?: number
  ts?: number
  /** Per cent. */
  elong?: number
}

/** Fewer elements are no analysis: a C or an S alone stands for many things. */
const FEWEST_ELEMENTS = 3

export function readList(lines: LayoutLine[], context: ReadContext): ListedResults {
  const texts = withoutLimitColumns(lines)
  const results: Strengths = {}
  const elements: PrintedValue[] = []
  for (const text of texts) {
    if (startsWithLimit(text)) continue
    const line = withoutLimits(text)
    const found = elementsOn(line)
    if (found.length) elements.push(...found)
    else if (STRENGTHS_ON_ONE_LINE.test(line)) addStrengths(results, line)
    else addLabelled(results, line)
  }
  // A product analysis may follow; that of the heat comes first.
  const chem: Analysis = {}
  const notes = addAnalysis(chem, elements, scaleOf(texts.join(' ; ')), context)
  const isAnalysis = Object.keys(chem).length >= FEWEST_ELEMENTS
  return { ...results, ...(isAnalysis ? { chem, notes } : { chem: {}, notes: [] }) }
}

const ELEMENT_LINE = /^([A-Z][a-z]?) ?[:=]? ?([<≤]? ?[\d.,]+) ?%?$/
const ELEMENT_PAIR = /(?<=^|[ :;,])([A-Z][a-z]?) ?[:=]? ?([<≤]? ?(?:\d*[.,]\d+|\d+))(?=[ ,;%]|$)/g

/** "C 0.021" alone on its line, or an analysis run on: "C .19  Mn .87  P .010". */
function elementsOn(line: string): PrintedValue[] {
  const [, symbol = '', value = ''] = ELEMENT_LINE.exec(line) ?? []
  const alone = elementOf(symbol)
  if (alone) return [{ key: alone, printed: value }]
  const pairs = Array.from(line.matchAll(ELEMENT_PAIR)).flatMap(([, name = '', printed = '']) => {
    const key = elementOf(name)
    return key ? { key, printed } : []
  })
  return pairs.length >= FEWEST_ELEMENTS ? pairs : []
}

/** Only as printed: MN or CO in capitals is no element here. */
const elementOf = (symbol: string): ElementSymbol | undefined =>
  isElement(symbol) ? symbol : symbol === 'Cb' ? EL_ALIAS.CB : undefined

const STRENGTHS_ON_ONE_LINE = /\b(?:ys|ts|yield|tensile)\b.*?\b(?:ys|ts|yield|tensile)\b/i

const UNIT = 'psi|ksi|mpa|n/mm[2²]?'
const NUMBER = String.raw`(\d[\d.,]*) ?(${UNIT})?`
const labelledNumber = (label: string) =>
  new RegExp(String.raw`\b(?:${label})\b(?: strength)? ?(?:[([](${UNIT})[)\]])? ?[:=]? ?${NUMBER}`, 'i')
const YIELD = labelledNumber('ys|yield')
const TENSILE = labelledNumber('ts|uts|tensile')

/** The proof strength's offset is no strength: "Yield 0.2% 52 ksi". */
const OFFSET = /[([]?(?<![\w.,])0[.,]2(?![\d.,]) ?%? ?(?:proof|offset)?[)\]]? ?/gi

/** "YS 52 ksi  TS 79 ksi  Elong 31 %" */
function addStrengths(results: Strengths, line: string): void {
  const strengths = line.replace(OFFSET, '')
  const strengthAfter = (label: RegExp) => {
    const [, labelUnit = '', text = '', unit = labelUnit] = label.exec(strengths) ?? []
    return strengthIn([{ text, unit: unitOf(unit) }])
  }
  results.ys ??= strengthAfter(YIELD)
  results.ts ??= strengthAfter(TENSILE)
  results.elong ??= elongationOn(line)
}

const YIELD_LINE = /\b(?:yield|ys|y\.s|0[.,]2 ?%? ?proof|reh|rp0[.,]2|streckgrenze)\b/i
const TENSILE_LINE = /\b(?:tensile|ts|t\.s|uts|rm|zugfestigkeit)\b/i

/** "Tensile strength   86,200 psi": the last number of the line. */
function addLabelled(results: Strengths, line: string): void {
  if (results.ys === undefined && YIELD_LINE.test(line)) results.ys = lastStrength(line)
  else if (results.ts === undefined && TENSILE_LINE.test(line)) results.ts = lastStrength(line)
  else results.elong ??= elongationOn(line)
}

/** Digits behind a letter belong to a name: Rp0.2, N/mm2. */
const STRENGTH = new RegExp(String.raw`(?<![\w.,])${NUMBER}`, 'gi')

function lastStrength(line: string): number | undefined {
  const numbers = Array.from(line.matchAll(STRENGTH), ([, text = '', unit = line]) => ({ text, unit: unitOf(unit) }))
  return strengthIn(numbers.filter(({ text }) => text !== '0.2' && text !== '0,2'))
}

/** "Elongation in 2 in   31 %": the gauge length is passed over. */
const ELONGATION = /\b(?:elong(?:ation)?|el|dehnung)\b\D{0,40}(?:\d+ ?(?:in|mm|")\W*)?(\d[\d.,]*) ?%/i
/** "Elongation (%)   31" */
const ELONGATION_IN_PERCENT = /\b(?:elongation|dehnung)\b[^\d%]{0,20}%\W{0,5}(\d[\d.,]*)$/i

const elongationOn = (line: string): number | undefined =>
  numOf((ELONGATION.exec(line) ?? ELONGATION_IN_PERCENT.exec(line))?.[1])
