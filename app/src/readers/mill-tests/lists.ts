// Reads a certificate of one heat that prints its results as a list: an element or a strength on each line.
import { fold } from '../cell-kinds.ts'
import type { LayoutLine } from '../document.ts'
import {
  type Analysis,
  chemValue,
  EL_ALIAS,
  type ElementSymbol,
  impliedScale,
  impliedScaleNote,
  isElement,
  isWhole,
  type ReadContext,
  scaleOf,
} from './chemistry.ts'
import { startsWithLimit, withoutLimits } from './limits.ts'
import { numOf, strengthIn, unitOf } from './values.ts'

export type ListedResults = Strengths & ScaledAnalysis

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
  const texts = lines.map(line => fold(line.text))
  const results: Strengths = {}
  const elements: ListedElement[] = []
  for (const text of texts) {
    if (startsWithLimit(text)) continue
    const line = withoutLimits(text)
    const found = elementsOn(line)
    if (found.length) elements.push(...found)
    else if (STRENGTHS_ON_ONE_LINE.test(line)) addStrengths(results, line)
    else addLabelled(results, line)
  }
  const analysis = analysisOf(elements, scaleOf(texts.join(' ; ')), context)
  const isAnalysis = Object.keys(analysis.chem).length >= FEWEST_ELEMENTS
  return { ...results, ...(isAnalysis ? analysis : { chem: {}, notes: [] }) }
}

interface ListedElement {
  element: ElementSymbol
  printed: string
  /** It has a line to itself. */
  isAlone: boolean
}

const ELEMENT_LINE = /^([A-Z][a-z]?) ?[:=]? ?([<≤]? ?[\d.,]+) ?%?$/
const ELEMENT_PAIR = /(?<=^|[ :;,])([A-Z][a-z]?) ?[:=]? ?([<≤]? ?(?:\d*[.,]\d+|\d+))(?=[ ,;%]|$)/g

/** "C 0.021" alone on its line, or an analysis run on: "C .19  Mn .87  P .010". */
function elementsOn(line: string): ListedElement[] {
  const [, symbol = '', value = ''] = ELEMENT_LINE.exec(line) ?? []
  const alone = elementOf(symbol)
  if (alone) return [{ element: alone, printed: value, isAlone: true }]
  const pairs = Array.from(line.matchAll(ELEMENT_PAIR)).flatMap(([, name = '', printed = '']) => {
    const element = elementOf(name)
    return element ? { element, printed, isAlone: false } : []
  })
  return pairs.length >= FEWEST_ELEMENTS ? pairs : []
}

/** Only as printed: MN or CO in capitals is no element here. */
const elementOf = (symbol: string): ElementSymbol | undefined =>
  isElement(symbol) ? symbol : symbol === 'Cb' ? EL_ALIAS.CB : undefined

interface ScaledAnalysis {
  chem: Analysis
  notes: string[]
}

/** Of an element on lines of its own the last counts; an analysis run on only fills what is missing. */
function analysisOf(elements: ListedElement[], listScale: number, context: ReadContext): ScaledAnalysis {
  const carbon = elements.find(({ element }) => element === 'C')?.printed
  const implied = listScale > 1 || context.ocr ? 1 : impliedScale(carbon)
  const chem: Analysis = {}
  const notes = implied > 1 ? [impliedScaleNote(implied)] : []
  for (const { element, printed, isAlone } of elements) {
    if (!isAlone && chem[element] !== undefined) continue
    const read = chemValue(element, printed, isWhole(printed) ? Math.max(listScale, implied) : listScale, context)
    if (read) chem[element] = read.value
    if (read?.note) notes.push(read.note)
  }
  return { chem, notes }
}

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

const elongationOn = (line: string): number | undefined => numOf(ELONGATION.exec(line)?.[1])
