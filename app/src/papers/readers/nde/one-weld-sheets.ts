// Reads reports that have a sheet for each weld: its heading names the weld, and its conclusion tells the result.
import { weldKey } from '../../../trade/weld-key.ts'
import type { LayoutCell } from '../document.ts'
import { cellsOf, type LayoutTable } from '../layout-tables.ts'
import { withBoxes } from './choices.ts'
import { type Finding, repairedResult } from './findings.ts'
import { verdictOfLine, weldsLabelled } from './heading.ts'
import { type KnownWeld, weldFinder, weldPrefixes, withoutRepair } from './known-welds.ts'
import { drawingsOfLines, type Page } from './page-verdicts.ts'
import { placeReader } from './places.ts'
import { weldColumn } from './result-columns.ts'
import { verdictOfObservation } from './sentences.ts'
import { standing, type Verdict, verdictOf } from './verdicts.ts'

/** Nothing where the sheets are no such ones, or one of them leaves its weld open. */
export function resultsOfSheets(
  pages: readonly Page[],
  tables: readonly LayoutTable[],
  known: readonly KnownWeld[],
): Finding[] | undefined {
  const numbers = new Set(known.map(({ weldNo }) => weldKey(weldNo)))
  if (tables.some(table => listsWelds(table, numbers))) return undefined
  const prefixes = weldPrefixes(known)
  const findWeld = weldFinder(known)
  const { findDrawing } = placeReader(known)
  const drawings = drawingsOfLines(pages, text => findDrawing(text).drawing)
  const sheets: { finding: Finding; conclusion: Verdict; view: Verdict }[] = []
  for (const line of pages.flat()) {
    const cells = cellsOf(line)
    const [token, other] = weldsLabelled(cells, prefixes)
    const weld = token && findWeld(token, drawings.get(line))
    if (other || (token && !weld)) return undefined
    if (token && weld && weld !== sheets.at(-1)?.finding.weld) {
      const finding: Finding = { token, weld, verdict: '', isListed: true, line: line.text }
      sheets.push({ finding, conclusion: '', view: '' })
    }
    const sheet = sheets.at(-1)
    const conclusion = sheet ? conclusionIn(cells) : ''
    if (!sheet || !conclusion) continue
    // What stands further up is about a film, or a single check.
    sheet.conclusion = conclusion
    sheet.finding.line += ` | ${line.text}`
  }
  if (!sheets.length || sheets.some(({ conclusion }) => !conclusion)) return undefined
  return sheets.map(({ finding, conclusion }) => ({
    ...finding,
    verdict: repairedResult(finding.token, conclusion, finding.weld),
  }))
}

function listsWelds({ headers, rows }: LayoutTable, numbers: ReadonlySet<string>): boolean {
  const weld = weldColumn(headers)
  return new Set(rows.map(cells => weldKey(withoutRepair(cells[weld])))).intersection(numbers).size > 1
}

/** "Weld is:   [X] ACCEPTED   [ ] REJECTED", "Result: ACCEPTABLE", "The weld is qualified." */
function conclusionIn(cells: readonly LayoutCell[]): Verdict {
  const text = cells.map(cell => cell.s).join('   ')
  const chosen = chosenIn(text)
  return chosen ?? (verdictOfLine(cells) || verdictOfObservation(text, false))
}

/** What is ticked among printed results; nothing where there are none to be ticked. */
function chosenIn(text: string): Verdict | undefined {
  const boxed = withBoxes(text.replace(/\[ +\]/g, '[ ]'))
  const [box, word] = [boxed.search(/[☒☐]/), boxed.search(RESULT)]
  if (box === -1 || word === -1 || OF_OTHERS.test(boxed.slice(0, Math.min(box, word)))) return undefined
  const choices = boxed.matchAll(box < word ? /(?<box>[☒☐])(?<said>[^☒☐]*)/g : /(?<said>[^☒☐]*)(?<box>[☒☐])/g)
  return choices
    .filter(({ groups }) => groups!.box === '☒' && RESULT.test(groups!.said!))
    .map(({ groups }) => verdictOf(groups!.said!.trim().split(/ {3,}/)[0]))
    .reduce(standing, '')
}

const RESULT = /\b(?:acc(?:ept\w*)?|rej\w*|pass(?:ed)?|fail\w*|(?:un)?sat\w*|compl\w+|conform\w*|repair|ok)\b/i

/** "Surface condition: ☒ Acceptable" */
const OF_OTHERS = /\b(?:surface|film|quality|density|iqi|calibration|visual|fit-?up|equipment|temperature)\b/i
