// Finds the welds that a line of running text names, and what it says of each: a weld takes what stands between
// it and the next one.
import { isDoubtful } from '../../../trade/result-words.ts'
import { repairedResult } from './findings.ts'
import { weldPrefix } from './known-welds.ts'
import { resultOf, statedInWords } from './results.ts'
import type { Verdict } from './verdicts.ts'
import { rangeOf, weldsOfCell } from './weld-cell.ts'

/** A weld number with its letters: W-12, "W 13", FW7A, W-14-R1, MS/002. */
const LETTERED = /(?<![A-Z\d])[A-Z]{1,4}(?:\s?[-–·]\s?|[#/ ])?\d{1,5}[A-Z]?(?:-R\d)?(?![A-Z\d])/g

const NUMBER = String.raw`\d{1,4}[A-Z]?`

/** A plain number is a weld only behind its label. */
const LABELLED =
  /\b(?:WELD|WLD|JOINT|JT)\W{0,2}(?:NO\W{0,3})?(\d{1,5}(?:-\d{1,4}){0,2}[A-Z]?(?:-R\d)?)(?![A-Z\d%"']|[./-]\d)/g

/** In "W-4 thru W-6" W-5 is named too, as W-2 is in a cell "W-1, 2". */
const RANGE = /(?<![A-Z\d])[A-Z]{1,4}[- ]?\d{1,5}\s(?:THRU|THROUGH|TO)\s(?:[A-Z]{1,4}[- ]?)?\d{1,5}(?![A-Z\d])/gi

/** "Welds 1 through 8", "joints 3, 5 and 7": all of them are welds behind the one label. But "welds 3 to 6 mm" are thick. */
const AND_NEXT = String.raw`\s?(?:,|&|-|–|\b(?:AND|TO|THRU|THROUGH)\b)\s?(?:AND )?`
const LABELLED_LIST = new RegExp(
  String.raw`\b(WELD|JOINT)S\b\W{0,2}(?:NO?S?\b\W{0,3})?(${NUMBER}(?:${AND_NEXT}${NUMBER})+)(?![\w%"']|[./-]\d|\s?(?:mm|cm|inch)|${AND_NEXT}\d)`,
  'gi',
)

/**
 * In the order of the text. `prefixes`: the letters that the project's weld numbers begin with.
 * In the row of a table a letter or "R1" may be a film or a welder, so there only words tell the result.
 */
export function weldsNamed(
  text: string,
  prefixes: ReadonlySet<string>,
  isRow = false,
): { token: string; result: Verdict }[] {
  const line = text
    .replace(LABELLED_LIST, (list, label: string, numbers: string) => labelEach(numbers, label) ?? list)
    .replace(RANGE, range => rangeOf(range.toUpperCase())?.join(', ') ?? range)
    .replace(/\S+(?: \S+)*/g, cell => {
      const several = weldsOfCell(cell, prefixes)
      return several.length > 1 ? several.join(', ') : cell
    })
  const welds = tokensIn(line, prefixes)
  const results = resultsOn(line, welds, isRow ? ROW : PROSE)
  return welds.map(({ token }, index) => ({ token, result: results[index]! }))
}

function labelEach(numbers: string, label: string): string | undefined {
  const plain = numbers.toUpperCase().replace(/\s?[-–]\s?/g, ' TO ')
  const welds = plain.split(/\s?(?:,|&|\bAND\b)\s?/).filter(Boolean)
  const all = welds.flatMap(weld => (/ TO /.test(weld) ? (rangeOf(weld) ?? '') : weld))
  return all.includes('') ? undefined : all.map(weld => `${label} ${weld}`).join(', ')
}

interface Token {
  token: string
  start: number
  end: number
}

function tokensIn(line: string, prefixes: ReadonlySet<string>): Token[] {
  const text = line.toUpperCase()
  const lettered = Array.from(text.matchAll(LETTERED)).filter(([token]) => {
    const prefix = weldPrefix(token)
    return prefix !== '' && prefixes.has(prefix)
  })
  return [...lettered, ...text.matchAll(LABELLED)]
    .map(found => {
      const token = found[1] ?? found[0]
      const end = found.index + found[0].length
      return { token: token.replace(/\s?[–·]\s?|\s-\s?|-\s/, '-').replace(' ', ''), start: end - token.length, end }
    })
    .sort((a, b) => a.start - b.start)
}

interface Reading {
  resultOf: (text: string) => Verdict
  /** Behind the weld's number: this was the examination of its repair. */
  repair: RegExp
}

const PROSE: Reading = { resultOf: sureResultOf, repair: /\bR[1-9]\b/ }
const ROW: Reading = { resultOf: statedInWords, repair: /^ ?R[1-9]\b/ }

/** "W-3 is acceptable subject to grinding" accepts nothing yet. */
function sureResultOf(text: string): Verdict {
  const result = resultOf(text)
  return /Accept/.test(result) && isDoubtful(text) ? 'Unclear' : result
}

/** "All welds except W-3 are acceptable", "None of the welds W-1, W-2 was accepted" */
const EXCEPTION = /\b(?:except|excluding|other than|apart from|but|none|neither|no (?:weld|joint)s?)\b/i

function resultsOn(line: string, welds: Token[], reading: Reading): Verdict[] {
  const start = welds[0]?.start
  const before = line.slice(0, start)
  const isException = EXCEPTION.test(before)
  // "All were rejected except W-3" says nothing of W-3, unless its own result follows.
  const isSpared = SPARED.test(before) && !/Reject/.test(reading.resultOf(line.slice(start)))
  return resultsAfter(line, welds, reading).map(result =>
    result && (isSpared || (isException && /Accept/.test(result))) ? 'Unclear' : result,
  )
}

const SPARED = /\b(?:except(?:ing)?|excluding|other than|apart from)(?: for)?(?: (?:weld|joint)s?)?\W*$/i

/** "FW-110 rejected. All other welds accepted." */
const OF_OTHERS = /\b(?:all )?(?:the )?(?:others?|remaining|rest of the) (?:welds?|joints?|seams?)\b.*/i

function resultsAfter(line: string, welds: Token[], { resultOf, repair }: Reading): Verdict[] {
  const after = welds.map((weld, index) => line.slice(weld.end, welds[index + 1]?.start).replace(OF_OTHERS, ''))
  const results = after.map((text, index) => {
    const { token } = welds[index]!
    return repairedResult(repair.test(text) ? `${token}-R1` : token, resultOf(text))
  })
  if (welds.length === 1) return [results[0] || repairedResult(welds[0]!.token, resultOf(line))]

  // "Accepted: W-12, W-13. Rejected: W-14."
  const first = welds.length ? resultOf(line.slice(0, welds[0]!.start)) : ''
  if (first && !results.at(-1)) {
    let heading: Verdict = first
    return welds.map(({ token }, index) => {
      // "(after repair)" is about the weld before it.
      heading = (index > 0 && resultOf(after[index - 1]!.replace(/\([^()]*\)/g, ''))) || heading
      return repairedResult(token, heading)
    })
  }
  // "W-12, W-13 (6 inch) and W-14 accepted", but "W-12 (rejected), W-13 accepted"
  for (let index = welds.length - 2; index >= 0; index--) {
    const between = after[index]!.replace(/ ?\((?=[^()]*\d)[^()]*(?:inch|in|mm|["”″])\.?\)/gi, '')
    if (/^\s*(?:,|&|\/|,?\s?and)\s*(?:(?:weld|joint) ?)?$/i.test(between)) results[index] = results[index + 1]!
  }
  return results
}
