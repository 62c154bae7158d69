// Reads what a report says outside its tables: the weld that a whole page is about, "Weld No.: FW6", and the
// result of all of it, "Results:   ☐ Accept   ☒ Reject".
import type { LayoutCell } from '../document.ts'
import { tickedChoices, withBoxes } from './choices.ts'
import { isFooter } from './findings.ts'
import { weldPrefix } from './known-welds.ts'
import { resultInWords } from './results.ts'
import { acceptsAll } from './sentences.ts'
import { isHandTick } from './ticks.ts'
import { type Verdict, verdictOf } from './verdicts.ts'
import { weldsOfCell } from './weld-cell.ts'

const WELD =
  '(?:(?:field |shop )?weld|joint|seam)s?(?: ?/ ?\\w+)?[ .]*(?:nos?\\b|numbers?\\b|#|i\\.?d\\b|ident\\w*|ref\\w*)\\.?(?: (?:inspected|examined|tested))?|(?:component|part|test piece|item|weld|joint|seam)s?(?: (?:id|no|ident\\w*|examined|inspected|tested|treated)\\b\\.?)?'
/** "Welds examined: 1 thru 6", but "Welds examined: 6" counts them. */
const EXAMINED = /\b(?:weld|joint|seam)s? (?:examined|inspected|tested)$/i
/** "Schweißnaht-Nr. / Weld no.", "Bewertung / Evaluation" */
const OTHER_LANGUAGE = String.raw`(?:[\p{L}][\p{L} .-]{1,30}/ ?)?`
/** At the start of a cell, or with a colon: a comment may speak of "weld No. 5". */
const WELD_LABEL = new RegExp(
  `^${OTHER_LANGUAGE}(?:${WELD}) ?(?::|$|(?<=[.#]|no|number|id) ?)|(?<=\\S )(?<!\\b(?:total|of) )(?:${WELD}) ?:`,
  'iu',
)

/** "Weld T-110   File: T110_01", "Joint 12" */
const HEADED = /^(?:weld|joint|seam) ((?:[A-Z]{1,4}-?)?\d{1,5}[A-Z]?)(?=$| \p{Lu}\w+ ?:)/iu

/** 12, W-12 or VS2-A */
const ACROSS = /^(?:[A-Z]{0,4}-?\d{1,5}[A-Z]?|[A-Z][A-Z\d]{0,6}\d[A-Z\d]{0,4}-[A-Z\d]{1,4})$/i

/** The welds behind their label, on a line of a report's heading. */
export function weldsLabelled(cells: readonly LayoutCell[], prefixes: ReadonlySet<string>): string[] {
  // "Component: PCV-12   Weld No.: FW-6"
  const isNamed = cells.some(({ s }) => /^(?:weld|joint|seam)\b/i.test(s) && WELD_LABEL.test(s))
  return cells.flatMap(({ s }, at) => {
    if (isNamed && /^(?:component|part|test piece|item)\b/i.test(s)) return []
    const label = WELD_LABEL.exec(s)
    if (!label) return weldsOfCell(HEADED.exec(s)?.[1] ?? '', prefixes)
    // Of welds side by side each has a column: "Weld No.   12   13   14".
    const across = cells.slice(at + 1).map(cell => cell.s)
    if (label[0] === s && across.length > 1 && across.every(text => ACROSS.test(text))) {
      // "Weld   200   240   198" are readings of the weld metal, "Part   A106   A105" materials.
      const areWelds = /weld|joint|seam/i.test(s) && !across.some(text => /^\d+$/.test(text))
      return areWelds || /no\b|number|#|id/i.test(s) ? across : []
    }
    const [value = ''] = (s.slice(label.index + label[0].length).trim() || (cells[at + 1]?.s ?? '')).split(':')
    const isSize = /^\d+(?:[./]\d|["”″]| ?(?:mm|in)\b)/.test(value)
    const isCount = /^\d+$/.test(value) && EXAMINED.test(label[0].replace(/\W+$/, ''))
    return /^(?:[A-Z]{1,4} )?[\w#-]*\d/.test(value) && !isSize && !isCount ? weldsOfCell(value, prefixes) : []
  })
}

/** "Check   FW-9   FW-10" heads the columns of its welds where a line below gives the result of each. */
export function weldsAcross(
  cells: readonly LayoutCell[],
  below: readonly (readonly LayoutCell[])[],
  prefixes: ReadonlySet<string>,
): string[] {
  const texts = cells.map(cell => cell.s.replace(/^(?:weld|joint|seam)s? (?:no\.? )?/i, ''))
  const across = texts.slice(Math.max(1, texts.findLastIndex(text => !ACROSS.test(text)) + 1))
  const label = texts.slice(0, -across.length).join(' ')
  const areWelds = across.every(text => ACROSS.test(text) && /^[a-z]/i.test(text) && prefixes.has(weldPrefix(text)))
  const areHeads = across.length > 1 && !/\d/.test(label) && areWelds
  return areHeads && below.some(line => verdictsAcross(line, across.length)) ? across : []
}

const RESULT_LABEL = new RegExp(
  `^${OTHER_LANGUAGE}${/(?:(?:final|overall|test|exam\w*|inspection|film|weld|ndt|nde|report) )*(?:results?|disposition|evaluation|interpretation|verdict|conclusion|assessment|status|judge?ment|accept\w* ?\/ ?reject\w*|pass ?\/ ?fail|acceptance)(?: (?:of|do|da|del|de|des|der|dell['’]) ?\w+)?(?: ?\([^()]*\))?\s*(?:[:=-]\s*|$)/.source}`,
  'iu',
)

/** Before boxes to be ticked it stands for its result: "Cycle: ☒ Acceptable ☐ Unacceptable". */
const OF_EXAMINATION =
  /^(?:weld|joint|examination|inspection|test|pwht|(?:post[- ]?weld )?(?:heat treatment|stress relie\w+)|(?:heat(?:ing| treatment)? )?cycle)(?: ?:|$)/i

/** "Result   Accept   Reject   Accept" below as many welds. */
export function verdictsAcross(cells: readonly LayoutCell[], count: number): Verdict[] | undefined {
  const [label, ...values] = cells.map(cell => cell.s)
  const isAcross = count > 1 && values.length === count && !values.some(value => /[[(☐☒]/.test(value))
  return isAcross && RESULT_LABEL.test(label!) ? values.map(value => verdictOf(value)) : undefined
}

/** "Acceptable: ☒ Yes ☐ No", "Weld accepted?   Yes" */
function answerOf(text: string): Verdict {
  const said = ACCEPTABLE.exec(text)?.[1]
  const answer = said && (tickedChoices(said) ?? said)
  // "Yes  No" are printed for the pen, and "No. 12" is a weld. "No indications" speaks for it.
  if (!answer || /^(?:yes\W*no|no\W*yes|no\.? ?\d+)\b/i.test(answer)) return ''
  return /^yes\b/i.test(answer) ? 'Accept' : /^no\b(?! [a-z])/i.test(answer) ? 'Reject' : ''
}

const ACCEPTABLE =
  /^(?:(?:is|the|this|weld|joint|seam|result|final) )*(?:accept(?:ed|able)|satisfactory|passed)(?: ?\(?y(?:es)? ?\/ ?no?\)?)? ?[:?] *(.+)/i

/** The result that a line gives for the whole report; empty when it gives none. */
export function verdictOfLine(cells: readonly LayoutCell[]): Verdict {
  const texts = withTicksBeside(cells)
  const answer = answerOf(texts.join('   '))
  if (answer) return answer
  if (acceptsAll(texts.join('   '))) return 'Accept'
  if (isFooter(texts[0] ?? '') && !RESULT_LABEL.test(texts[0]!) && !OF_EXAMINATION.test(texts[0]!)) return ''
  const line = withBoxes(texts.join('   '))
  const choices = /\b(?:acc|sat|pass|conform|compl|ok\b)/i.exec(line)
  const label = /^.*[a-z:]/i
    .exec(line.slice(0, choices?.index))?.[0]
    .split(/\s{3,}/)
    .at(-1)
  const isResult = !label || RESULT_LABEL.test(label) || OF_EXAMINATION.test(label)
  const first = texts.findIndex(text => /\b(?:acc|sat|pass|conform|compl|ok\b|rej|unsat|fail|not |non|un)/i.test(text))
  const isBoxBefore = first > 0 && /^\W+$/.test(texts[first - 1]!)
  // "Chart attached: ☒ Yes ☐ No" beside it is another question.
  const next = texts.findIndex((text, at) => at > first && /^\p{L}[^☒☐:]*:/u.test(withBoxes(text)))
  const chosen =
    choices && /\b(?:rej|unsat|fail|not |non|un)/i.test(line)
      ? tickedChoices(texts.slice(isBoxBefore ? first - 1 : first, next === -1 ? undefined : next).join('   '))
      : undefined
  if (chosen !== undefined) {
    // "Surface condition: ☒ Acceptable" is no result of the weld.
    return !isResult ? '' : chosen === '' ? '' : verdictOf(chosen)
  }
  const at = texts.findIndex(text => RESULT_LABEL.test(text))
  if (at === -1) return ''
  // "Interpretation   Acc   Rej" heads a table.
  // "Result   Accepted   Performed by   Ann Moss" has two fields.
  const isLastEmpty = /\b(?:by|date|signature)\W*$/i.test(texts.at(-1)!)
  const isPair = (texts.length % 2 === 0 || isLastEmpty) && at % 2 === 0 && !resultInWords(texts[at + 2] ?? '')
  const isLabel = /[:=]$/.test(texts[at]!) || isPair
  const value = texts[at]!.replace(RESULT_LABEL, '') || (isLabel ? (texts[at + 1] ?? '') : '')
  const isExplained = /=|\bacc.*\brej|\brej.*\bacc/i.test(value)
  return resultInWords(value) && !isExplained && !COUNTED.test(value) ? verdictOf(value) : ''
}

/** "Ten welds were acceptable" says nothing of the others. */
const COUNTED =
  /^(?:\d+|one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|most|some|several|the other)\b.*\b(?:welds?|joints?|seams?)\b/i

/** "Accept   X      Reject": a lone X belongs to the word that it stands nearer to. */
function withTicksBeside(cells: readonly LayoutCell[]): string[] {
  const texts = cells.map(cell => cell.s)
  cells.forEach(({ s, x0, x1 }, at) => {
    if (!isHandTick(s)) return
    const left = at > 0 ? x0 - cells[at - 1]!.x1 : Number.POSITIVE_INFINITY
    const right = at + 1 < cells.length ? cells[at + 1]!.x0 - x1 : Number.POSITIVE_INFINITY
    texts[at] = ''
    if (left < 0.7 * right) texts[at - 1] += ' ☒'
    else if (right < 0.7 * left) texts[at + 1] = `☒ ${texts[at + 1]}`
    else texts[at] = '☒ ☐'
  })
  return texts.filter(text => text !== '')
}
