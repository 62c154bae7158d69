// The values that a specification sets once. Where its clauses differ, the last one counts until a person chooses
// between them: all that they say is kept.
import type { KeyValues, SingleValue, SpecRequirement } from '../records.ts'
import { setSingleValue } from '../single-value-fields.ts'
import { isOfOtherWork, isPneumatic, standsUnderPressureTest, TEST_MEDIUM } from '../text/pressure-tests.ts'
import { sentences } from '../text/sentences.ts'
import { plainNumbers } from './numbers.ts'
import { RULES, type Rule } from './single-value-rules.ts'

export function readSingleValues(values: KeyValues, reqs: readonly SpecRequirement[]): void {
  for (const rule of RULES) {
    const { at } = rule
    const said = reqs.flatMap(req => {
      const { clause, page, text } = req
      return saidIn(rule, req).map(({ value }) => ({ value, clause, page, text }))
    })
    const last = said.findLast(({ text }, index) => text !== said[index - 1]?.text)
    if (last) {
      values.said![at] = said
      values.at[at] = last.clause
      setSingleValue(values, at, last.value)
    }
  }
}

const ON_TEST: ReadonlySet<SingleValue> = new Set(['hydro', 'hold'])

/** In a row of a table each cell speaks for itself: "Hydrotest · Remarks: Notify the Owner 24 hours before". */
function saidIn(rule: Rule, req: SpecRequirement): Figure[] {
  const [first = '', ...cells] = req.text.split(' · ')
  if (cells.length === 0) return saidInSentence(rule, req)
  return cells.flatMap(cell => saidInSentence(rule, { ...req, text: `${first} · ${cell}` }))
}

function saidInSentence(rule: Rule, req: SpecRequirement): Figure[] {
  const { text, para } = req
  const above = para.slice(0, Math.max(0, para.indexOf(text)))
  // "It shall be held for 30 minutes": the sentence before says what.
  const before = /^(?:It|Duration|Calibration)\b|\bif (?:it|the rate)\b/.test(text)
    ? (sentences(above).at(-1) ?? '')
    : ''
  const plain = plainNumbers(`${before.replace(/\.$/, ',')} ${text}`.trim())
  // "Approvals are prolonged every six months", under "WELDERS"
  if (rule.at === 'continuity' && /\bweld/i.test(`${req.title} ${req.section} ${para}`))
    return figuresIn(rule, `Welders: ${plain}`)
  if (!ON_TEST.has(rule.at)) return figuresIn(rule, plain)
  // Heat treatment has a holding time too.
  if (isOfOtherWork(plain) || (!/pressure|test/i.test(plain) && isOfOtherWork(req.title || req.section))) return []
  // "Duration: 4 hours", under "HYDROSTATIC TEST"
  const whole = standsUnderPressureTest(req) ? `Pressure test: ${plain}` : plain
  return figuresIn(rule, whole).filter(({ words }) => !isPneumatic(above + words))
}

export const setsSingleValue = (text: string): boolean => {
  const plain = plainNumbers(text)
  return RULES.some(rule => figuresIn(rule, plain).length > 0)
}

interface Figure {
  value: number
  /** The sentence as far as it speaks of this figure. */
  words: string
}

function figuresIn({ forms, inDays }: Rule, plain: string): Figure[] {
  const figures =
    forms
      .map(([about, figure]) => (about.test(plain) ? Array.from(plain.matchAll(figure)) : []))
      .find(found => found.length > 0) ?? []
  // "Hydrostatic test: 1.5 x DP", or "1.5 times the design pressure for hydrostatic tests"
  const isNamedBefore = TEST_MEDIUM.test(plain.slice(0, figures[0]?.index))
  return figures.map((figure, at) => {
    const end = isNamedBefore ? figure.index + figure[0].length : figures[at + 1]?.index
    return { value: amountOf(figure.slice(1).find(Boolean)!, inDays), words: plain.slice(0, end) }
  })
}

/** In minutes, days or months; "135% of the design pressure" as a factor. */
function amountOf(written: string, inDays = false): number {
  const amount = Number.parseFloat(written.replace(',', '.'))
  if (/^1\d\d$/.test(written)) return amount / 100
  if (/month/i.test(written)) return inDays ? amount * 30 : amount
  return amount * (/week/i.test(written) ? 7 : /year/i.test(written) ? 12 : /\d\s*h/i.test(written) ? 60 : 1)
}
