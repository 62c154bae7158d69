// Reads reports that have a sheet for each weld: its heading names the weld, and its conclusion tells the result.
import type { LayoutCell } from '../document.ts'
import { overlap } from '../header-columns.ts'
import { cellsOf } from '../layout-tables.ts'
import { withBoxes } from './choices.ts'
import { type Finding, repairedResult } from './findings.ts'
import { verdictOfLine, weldsLabelled } from './heading.ts'
import { type KnownWeld, weldFinder, weldPrefixes } from './known-welds.ts'
import { drawingsOfLines, type Page } from './page-verdicts.ts'
import { placeReader } from './places.ts'
import { weldColumn } from './result-columns.ts'
import { resultInWords } from './results.ts'
import { verdictOfObservation } from './sentences.ts'
import { standing, type Verdict, verdictOf } from './verdicts.ts'
import { weldsOfCell } from './weld-cell.ts'

/** Nothing where the sheets are no such ones, or one of them leaves its weld open. */
export function resultsOfSheets(pages: readonly Page[], known: readonly KnownWeld[]): Finding[] | undefined {
  const prefixes = weldPrefixes(known)
  const findWeld = weldFinder(known)
  const { findDrawing } = placeReader(known)
  const drawings = drawingsOfLines(pages, text => findDrawing(text).drawing)
  const sheets: { finding: Finding; conclusion: Verdict }[] = []
  let above: readonly LayoutCell[] = []
  for (const line of pages.flat()) {
    const cells = cellsOf(line)
    const find = (token: string) => findWeld(token, drawings.get(line))
    const [token, other] = weldsLabelled(cells, prefixes)
    const isUnknown = token !== undefined && !find(token)
    if (other || (isUnknown && /[a-z]/i.test(token))) return undefined
    const own = token && !isUnknown ? token : valuesOfLabels(cells, above).find(value => namesOne(value) && find(value))
    const weld = own && find(own)
    if (weld && weld !== sheets.at(-1)?.finding.weld)
      sheets.push({ finding: { token: own, weld, verdict: '', isListed: true, line: line.text }, conclusion: '' })
    above = cells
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

  function namesOne(value: string): boolean {
    const [token, other] = weldsOfCell(value, prefixes)
    return token !== undefined && !other
  }
}

/** What stands beside or below the label of a weld: "Weld line   S2", "Isometric   Joint" over "PG-1011   F04". */
const valuesOfLabels = (cells: readonly LayoutCell[], above: readonly LayoutCell[]): string[] =>
  cells.flatMap((cell, at) => {
    const isBeside = at > 0 && labelsWeld(cells[at - 1]!)
    return isBeside || above.some(label => labelsWeld(label) && overlap(label, cell)) ? [cell.s] : []
  })

const labelsWeld = ({ s }: LayoutCell): boolean => !/\d/.test(s) && weldColumn([s]) === 0 && !/^item\b/i.test(s)

/** "Weld is:   [X] ACCEPTED   [ ] REJECTED", "Result: ACCEPTABLE", "The weld is qualified." */
function conclusionIn(cells: readonly LayoutCell[]): Verdict {
  const text = cells.map(cell => cell.s).join('   ')
  const said = CONCLUSION.test(cells[0]?.s ?? '') ? resultInWords(cells.slice(1, 2)[0]?.s) : ''
  return chosenIn(text) ?? (verdictOfLine(cells) || verdictOfObservation(text, false) || said)
}

const CONCLUSION = /^(?:\p{L}+ ){0,3}(?:result|conclusion|disposition|judge?ment|evaluation|verdict)\b\D{0,20}$/iu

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
