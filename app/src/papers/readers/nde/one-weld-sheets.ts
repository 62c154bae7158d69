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
  const lines = pages.flatMap(page => page.map(line => ({ line, cells: cellsOf(line) })))
  for (const [at, { line, cells }] of lines.entries()) {
    const find = (token: string, on = line) => findWeld(token, drawings.get(on))
    const [token, other] = weldsLabelled(cells, prefixes)
    const isUnknown = token !== undefined && !find(token)
    if (other || (isUnknown && /[a-z]/i.test(token))) return undefined
    const isWeld = ({ s }: LayoutCell, on = line) => namesOne(s) && find(s, on) !== undefined
    const value = valuesOfLabels(cells, lines[at - 1]?.cells ?? []).find(cell => isWeld(cell))
    const below = lines.slice(at + 1, at + 1 + MOST_OF_WELD)
    // A label over several welds heads a list.
    const next = below
      .flatMap(({ line, cells }) => cells.map(cell => ({ line, cell })))
      .find(({ cell }) => value && overlap(value, cell))
    if (next && isWeld(next.cell, next.line)) return undefined
    const own = token && !isUnknown ? token : value?.s
    const weld = own && find(own)
    if (weld && weld !== sheets.at(-1)?.finding.weld)
      sheets.push({ finding: { token: own, weld, verdict: '', isListed: true, line: line.text }, conclusion: '' })
    const sheet = sheets.at(-1)
    const conclusion =
      sheet && !namesOther(line.text, sheet.finding.token)
        ? conclusionIn(cells, lines[at - 1]?.cells, lines[at + 1]?.cells)
        : ''
    // "Weld W01   PASS"
    const [head, beside, ...more] = cells
    const said = own && beside && !more.length && HEAD.test(head!.s) ? resultInWords(beside.s) : ''
    if (sheet && said) sheet.conclusion = said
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

/** "Joint 5 F to be repaired" on the sheet of joint 12 F */
function namesOther(text: string, own: string): boolean {
  const number = (weld: string) => Number(/\d+/.exec(weld)?.[0])
  const named = Array.from(
    text.matchAll(/\b(?:weld|joint|seam)s? (?:no\b\.? ?|# ?)?(?:[A-Z]{1,3}-?)?(\d{1,4})(?![\d.,/"”])/gi),
  )
  return named.some(([, weld = '']) => Number(weld) !== number(own))
}

const HEAD = /^(?:weld|joint|seam) \S*\d\S*$/i

/** Lines that tell of one weld in a list */
const MOST_OF_WELD = 10

/** What stands beside or below the label of a weld: "Weld line   S2", "Isometric   Joint" over "PG-1011   F04". */
const valuesOfLabels = (cells: readonly LayoutCell[], above: readonly LayoutCell[]): LayoutCell[] =>
  cells.filter((cell, at) => {
    const isBeside = at > 0 && labelsWeld(cells[at - 1]!)
    return isBeside || above.some(label => labelsWeld(label) && overlap(label, cell))
  })

const labelsWeld = ({ s }: LayoutCell): boolean => !/\d/.test(s) && weldColumn([s]) === 0 && !/^item\b/i.test(s)

/** "Weld is:   [X] ACCEPTED   [ ] REJECTED", "Result: ACCEPTABLE", "The weld is qualified.", "Result" over "ACCEPTABLE". */
function conclusionIn(
  cells: readonly LayoutCell[],
  above: readonly LayoutCell[] = [],
  next: readonly LayoutCell[] = [],
): Verdict {
  const text = cells.map(cell => cell.s).join('   ')
  const concludes = (cell: LayoutCell) => CONCLUSION.test(cell.s)
  // Beside the label of a weld, or over several results, it heads a column.
  const heads = (label: LayoutCell) =>
    above.some(labelsWeld) || next.some(cell => overlap(label, cell) && resultInWords(cell.s))
  const below = above
    .filter(label => concludes(label) && !heads(label))
    .flatMap(label => cells.filter(cell => overlap(label, cell)))
  const [value] = [...cells.slice(cells.findIndex(concludes) + 1 || cells.length), ...below]
  const said = resultInWords(value?.s)
  return chosenIn(text) ?? (verdictOfLine(cells) || verdictOfObservation(text, false) || said)
}

const CONCLUSION =
  /^(?:\p{L}+ ){0,3}(?:result|conclusion|disposition|judge?ment|evaluation|verdict|sentence)\b\D{0,20}$/iu

/** What is ticked among printed results; nothing where there are none to be ticked. */
function chosenIn(text: string): Verdict | undefined {
  const boxed = withBoxes(text.replace(/\[ +\]/g, '[ ]'))
  const choices = boxed.matchAll(
    /[☒☐]\W*$/.test(boxed) ? /(?<said>[^☒☐]*)(?<box>[☒☐])/g : /(?<box>[☒☐])(?<said>[^☒☐]*)/g,
  )
  const said = Array.from(choices, ({ groups }) => ({
    isTicked: groups!.box === '☒',
    verdict: verdictOf(groups!.said!.trim().split(/ {3,}/)[0]),
  }))
  // "The weld meets the requirements:   ☒ yes   ☐ no"
  const [asked = ''] = boxed.split(/[☒☐]/)
  const answer = /☒ *(yes|no)\b/i.exec(boxed)?.[1]?.toLowerCase()
  if (answer && /\bweld/i.test(asked) && resultInWords(asked) === 'Accept')
    return answer === 'yes' ? 'Accept' : 'Reject'
  const areResults =
    said.some(({ verdict }) => /Accept|Reject/.test(verdict)) && !OF_OTHERS.test(asked) && !OF_STAGE.test(boxed)
  return areResults
    ? said.flatMap(({ isTicked, verdict }) => (isTicked ? verdict : [])).reduce(standing, '')
    : undefined
}

/** "Surface condition: ☒ Acceptable" */
const OF_STAGE = /[☒☐] ?(?:original|initial|new|repair no\.? ?\d|r ?[12])\b/i
const OF_OTHERS = /\b(?:surface|film|quality|density|iqi|calibration|visual|fit-?up|equipment|temperature)\b/i
