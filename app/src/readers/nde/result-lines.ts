// Reads weld results from the running text of an NDE report that has no table to read them from.
// Each weld takes what stands between it and the next weld on its line.
import type { ExamResult } from '../../welding/common/records.ts'
import { lines } from '../labelled-values.ts'
import { type Finding, isFooter, repairedResult, settle } from './findings.ts'
import { drawingFinder, type KnownWeld, weldFinder, weldPrefix, weldPrefixes } from './known-welds.ts'
import { resultOf, standing } from './results.ts'

/** A weld number with its letters: W-12, "W 13", FW7A, W-14-R1. */
const LETTERED = /(?<![A-Z\d])[A-Z]{1,4}[-# ]?\d{1,5}[A-Z]?(?:-R\d)?(?![A-Z\d])/g

/** A plain number is a weld only behind its label… */
const LABELLED = /\b(?:WELD|WLD|JOINT|JT)\W{0,2}(?:NO\W{0,3})?(\d{1,5}[A-Z]?(?:-R\d)?)(?![A-Z\d%"']|[./]\d)/g

/** …or at the start of a row. When a second number follows at once, either may be the item's. */
const LEADING = /^\s*(\d{1,5}[A-Z]?(?:-R\d)?)(?=\s{2}|\s(?:ACC|REJ|NRI|OK|PASS|FAIL|REPAIR)|\s[AR]\b)(?!\s+\d{1,5}\s)/g

export function ndeFromLines(text: unknown, known: readonly KnownWeld[]) {
  const findWeld = weldFinder(known)
  const findDrawing = drawingFinder(known)
  const prefixes = weldPrefixes(known)
  const findings: Finding[] = []
  let drawing = ''
  for (const line of lines(text)) {
    const found = findDrawing(line)
    drawing = found.drawing || drawing
    const welds = weldsOn(found.rest, prefixes)
    if (!welds.length) addView(findings.at(-1), line)
    const results = resultsOn(found.rest, welds)
    welds.forEach(({ token }, index) => {
      findings.push({ token, weld: findWeld(token, drawing), result: results[index]!, line: line.trim() })
    })
  }
  return settle(findings)
}

interface WeldOnLine {
  token: string
  start: number
  end: number
}

function weldsOn(line: string, prefixes: Set<string>): WeldOnLine[] {
  const text = line.toUpperCase()
  const lettered = Array.from(text.matchAll(LETTERED)).filter(([token]) => {
    const prefix = weldPrefix(token)
    return prefix !== '' && prefixes.has(prefix)
  })
  const plain = [...text.matchAll(LABELLED), ...(prefixes.has('') ? text.matchAll(LEADING) : [])]
  return [...lettered, ...plain]
    .map(found => {
      const token = found[1] ?? found[0]
      const end = found.index + found[0].length
      return { token: token.replace(' ', ''), start: end - token.length, end }
    })
    .sort((a, b) => a.start - b.start)
}

function resultsOn(line: string, welds: WeldOnLine[]): ExamResult[] {
  const after = welds.map((weld, index) => line.slice(weld.end, welds[index + 1]?.start))
  const results = after.map((text, index) => resultAfter(welds[index]!.token, text))
  if (welds.length === 1) return [results[0] || repairedResult(welds[0]!.token, resultOf(line))]

  // "Accepted: W-12, W-13. Rejected: W-14."
  const first = welds.length ? resultOf(line.slice(0, welds[0]!.start)) : ''
  if (first && !results.at(-1)) {
    let heading: ExamResult = first
    return welds.map(({ token }, index) => {
      heading = (index > 0 && resultOf(after[index - 1])) || heading
      return repairedResult(token, heading)
    })
  }
  // "W-12, W-13 and W-14 accepted"
  for (let index = welds.length - 2; index >= 0; index--) {
    if (/^\s*(?:,|&|\/|,?\s?and)\s*$/i.test(after[index]!)) results[index] = results[index + 1]!
  }
  return results
}

const resultAfter = (token: string, text: string): ExamResult =>
  repairedResult(/\bR[1-9]\b/.test(text) ? `${token}-R1` : token, resultOf(text))

/** A row without a weld number whose only result is a reject is one more view of the weld above. */
function addView(weld: Finding | undefined, line: string): void {
  const cells = line.trim().split(/\s{2,}/)
  if (!weld || cells.length < 3 || isFooter(cells[0]!)) return
  const results = cells.map(resultOf).filter(Boolean)
  if (results.length !== 1 || results[0] !== 'Reject') return
  weld.result = standing(weld.result, 'Reject')
  weld.line += ` | ${line.trim()}`
}
