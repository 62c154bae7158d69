// Reads what stands below the last table of results: rows of a page that goes on without the header, its columns
// elsewhere, and notes that take a result back. Nothing there accepts a weld, but it can leave one open. Only where the
// table merely lists the welds, what is said below it is their result.

import { weldKey } from '../../../trade/weld-key.ts'
import { fold } from '../cell-kinds.ts'
import type { LayoutLine } from '../document.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { withBoxes } from './choices.ts'
import type { Finding } from './findings.ts'
import { drawingFinder, type KnownWeld } from './known-welds.ts'
import { isNote, type Page } from './page-verdicts.ts'
import { hasResults } from './result-columns.ts'
import { findingsInLines } from './result-lines.ts'
import { columnsOf } from './result-rows.ts'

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
  const rows = new Set(tables.flatMap(({ lines, rows }) => lines.filter((_, at) => !isNote(rows[at]!))))
  // Boxes to be ticked are of the whole report.
  const isLoose = (line: LayoutLine) => !rows.has(line) && !/[☒☐]/.test(withBoxes(line.text))
  const own = new Set(lines.filter(isLoose).map(line => fold(line.text)))
  const findDrawing = drawingFinder(known)
  return [
    ...findings,
    ...findingsInLines(text, known).flatMap((loose): Finding[] => {
      // A sentence is about the welds that it names.
      const isProse = !/\S {2}/.test(loose.line) && !loose.line.toUpperCase().includes(loose.token)
      if (isProse || !own.has(fold(loose.line))) return []
      if (loose.verdict === '' || (loose.verdict === 'Accept' && !isList))
        return loose.weld && /\S {2}/.test(loose.line) ? [{ ...loose, verdict: '' }] : []
      // Most notes name the weld without its drawing.
      const isNamed = findDrawing(loose.line).drawing !== ''
      const isMeant = ({ weld, token }: Finding) =>
        isNamed ? weld === loose.weld : weldKey(token) === weldKey(loose.token) || token.endsWith(`-${loose.token}`)
      const meant = findings.filter(isMeant)
      const verdict = isList ? loose.verdict : 'Unclear'
      return (meant.length > 0 ? meant : [loose]).map(weld => ({ ...weld, verdict, line: loose.line }))
    }),
  ]
}
