// Reads what stands below the last table of results: rows of a page that goes on without the header, its columns
// elsewhere, and notes that take a result back. Nothing there accepts a weld, but it can leave one open. Only where the
// table merely lists the welds, what is said below it is their result.

import { weldKey } from '../../../trade/weld-key.ts'
import { fold } from '../cell-kinds.ts'
import type { LayoutLine } from '../document.ts'
import { cellsOf, isHeaderLine, type LayoutTable } from '../layout-tables.ts'
import { withBoxes } from './choices.ts'
import { placeOf, SHEET, sheetOf } from './drawing-names.ts'
import { type Finding, repairedResult, verdictOfViews } from './findings.ts'
import { type KnownWeld, withoutRepair } from './known-welds.ts'
import type { Page } from './page-verdicts.ts'
import { placeReader } from './places.ts'
import { hasResults } from './result-columns.ts'
import { findingsInLines } from './result-lines.ts'
import { columnsOf } from './result-rows.ts'
import { firstFarLine } from './row-gaps.ts'
import { TO_FOLLOW, tellsOfRepair } from './row-verdict.ts'
import { isSentence, sentencesOf } from './sentences.ts'

export function withLooseRows(
  findings: Finding[],
  pages: readonly Page[],
  tables: readonly LayoutTable[],
  known: readonly KnownWeld[],
): Finding[] {
  const last = tables.findLast(({ headers }) => columnsOf(headers))
  if (!last) return findings
  const isList = !hasResults(columnsOf(last.headers)!) && findings.every(({ verdict }) => verdict === '')
  const all = pages.flat()
  // With the rows of the table, as the first one below may tell more of their last weld.
  const lines = all.slice(all.indexOf(last.lines[0]!))
  const text = [last.headers.join('   '), ...lines.map(line => line.text)].join('\n')
  const rows = new Set(tables.flatMap(({ lines, rows }) => lines.filter((_, at) => !isSentence(rows[at]!))))
  // Boxes to be ticked are of the whole report.
  const isLoose = (line: LayoutLine) =>
    !rows.has(line) && !/[☒☐]/.test(withBoxes(line.text)) && !isHeaderLine(cellsOf(line))
  const own = new Set(lines.filter(isLoose).flatMap(line => [line.text, ...sentencesOf(line.text)].map(fold)))
  const below = new Set(belowTable(last, pages).map(line => fold(line.text)))
  const { findDrawing, placesAmong } = placeReader(known)
  // Most notes name the weld without its drawing.
  const meantBy = ({ line, weld: named, token }: Finding) => {
    const isNamed = findDrawing(line).drawing !== ''
    const number = withoutRepair(token)
    const isSame = (other: string) => weldKey(withoutRepair(other)) === weldKey(number) || other.endsWith(`-${number}`)
    const meant = findings.filter(({ weld, token }) => (isNamed ? weld === named : isSame(token)))
    // "FW02 on SH02 rejected"
    const sheet = ON_SHEET.exec(line)?.[1]
    const drawings = meant.flatMap(({ weld }) => weld?.drawing ?? [])
    // "L06 (004 sheet 1) repair"
    const places = placesAmong(/\(([^()]*\d[^()]*)\)/.exec(line)?.[1] ?? '', drawings)
    const there = meant.filter(({ weld }) =>
      places ? weld && places.has(placeOf(weld)) : sheet !== undefined && weld && sheetOf(weld) === sheet,
    )
    return there.length > 0 ? there : meant
  }
  const answered = new Set<Finding>()
  const told = findingsInLines(
    text,
    known,
    findings.map(({ token }) => token),
  ).flatMap((loose): Finding[] => {
    // A sentence is about the welds that it names.
    const isProse = !/\S {2}/.test(loose.line)
    const isNote = isProse || below.has(fold(loose.line))
    if ((isNote && !names(loose.line, loose.token)) || !own.has(fold(loose.line))) return []
    const meant = meantBy(loose)
    if (isProse && TO_FOLLOW.test(loose.line))
      return meant.map(weld => ({ ...weld, verdict: 'Unclear', line: loose.line }))
    const isTold = isList || (meant.length > 0 && meant.every(refersToNote))
    const saysNothingNew = ({ token, weld, verdict }: Finding) => {
      const result = repairedResult(token, verdict, weld)
      return (
        result === loose.verdict ||
        (result === 'Repaired - Accept' && (tellsOfRepair(loose.line) || EARLIER.test(loose.line)))
      )
    }
    const isRepaired = verdictOfViews(meant) === 'Repaired - Accept' && tellsOfRepair(loose.line)
    if (meant.length > 0 && (isRepaired || meant.every(saysNothingNew))) return []
    if (loose.verdict === '' || (loose.verdict === 'Accept' && !isTold))
      return loose.weld && !isProse ? [{ ...loose, verdict: '' }] : []
    if (isTold) for (const weld of meant) answered.add(weld)
    const verdict = isTold ? loose.verdict : 'Unclear'
    return (meant.length > 0 ? meant : [loose]).map(weld => ({ ...weld, verdict, line: loose.line }))
  })
  return [...findings.map(finding => (answered.has(finding) ? { ...finding, verdict: '' as const } : finding)), ...told]
}

/** "Las 4: repair at mark 2+12" is not about weld 12. */
const names = (line: string, token: string): boolean =>
  new RegExp(`(?<![\\w+])${RegExp.escape(token)}(?!\\w)`).test(line.toUpperCase())

/** What stands below a drawn table on its page, or further down than its rows are apart, is no row of it. */
function belowTable({ cols, lines }: LayoutTable, pages: readonly Page[]): readonly LayoutLine[] {
  const page = pages.find(page => page.includes(lines.at(-1)!)) ?? []
  const next = page.indexOf(lines.at(-1)!) + 1
  if (cols[0]?.drawn) return page.slice(next)
  const far = firstFarLine([...lines, ...page.slice(next)], lines.length)
  return page.slice(next + far - lines.length)
}

const ON_SHEET = new RegExp(String.raw`\b(?:${SHEET})[ .-]?0*(\d{1,3})\b`, 'i')

/** "W-6 was rejected vide report 61. Repair done." tells why it was repaired. */
const EARLIER = /\b(?:was|were|had been|previous(?:ly)?|earlier|originally|first)\b[^.]{0,60}\brej/i

/** "See note 2" in place of a result */
const refersToNote = ({ verdict, line }: Finding): boolean =>
  verdict === 'Unclear' && /\bsee (?:the )?(?:notes?|remarks?|comments?|below)\b/i.test(line)
