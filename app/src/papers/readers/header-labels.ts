// Tells a line of labels, as it heads a table, from its rows and from a form with values beside the labels.
import { remember } from '../../base/kernel/common/remember.ts'
import { areNumbered, isDate, isName, isUnit, labelish } from './cell-kinds.ts'
import type { LayoutCell } from './document.ts'
import { isYear } from './header-columns.ts'
import { PERSON } from './labelled-values.ts'
import { inEnglish } from './sheets/headings.ts'
import { holdsValue } from './title-block.ts'

/** How many labels a line holds; 0 when it cannot be a header by itself. */
export function labelScore(cells: LayoutCell[]): number {
  const counts = new Set([...countsIn(cells), ...defectsIn(cells)])
  if (cells.length < 3 || namesItsSubject(cells, counts) || isForm(cells) || cells.some(cell => cell.s.length > 60)) {
    return 0
  }
  const labels = cells.filter(
    cell => counts.has(cell) || isYear(cell) || (labelish(cell.s) && !holdsValue(cell.s)),
  ).length
  return labels >= 0.7 * cells.length ? labels : 0
}

/** "W-1  Accept  None" has the look of a header, but it is a weld's row. */
export const namesItsSubject = (cells: LayoutCell[], counts = countsIn(cells)) =>
  cells.slice(0, 2).some(cell => isName(cell.s) && !counts.has(cell))

/** "1  2  3  1  2  3" under "Base metal" and "Weld metal", or "R1  R2  R3", number the readings. */
function countsIn(cells: LayoutCell[]): Set<LayoutCell> {
  const counts = new Set<LayoutCell>()
  cells.forEach((cell, at) => {
    const kind = /^(\p{L}{0,8}[. ]?)1(?= ?\(|$)/u.exec(cell.s)?.[1]
    const isNext = (place: number) => cells[place]?.s.replace(/ ?\(.*\)$/, '') === `${kind}${place - at + 1}`
    if (kind === undefined || !isNext(at + 1)) return
    for (let next = at; isNext(next); next++) counts.add(cells[next]!)
  })
  if (areNumbered(cells.map(cell => cell.s))) for (const cell of cells) counts.add(cell)
  // "0-1  1-2  2-0" are the films of each weld.
  cells.forEach((cell, at) => {
    const end = /^\w{1,3} ?- ?(\w{1,3})$/.exec(cell.s)?.[1]
    const next = cells[at + 1]
    if (end && next && new RegExp(`^${end} ?- ?\\w{1,3}$`).test(next.s)) counts.add(cell).add(next)
  })
  // "45°  60°  70°" are the probes of an ultrasonic test.
  const probes = cells.filter(cell => /^\d{1,2} ?°$/.test(cell.s))
  if (probes.length > 1) for (const cell of probes) counts.add(cell)
  // "GW 1   WEZ 1   SG   WEZ 2   GW 2" are the places of hardness readings, beside the heat-affected zone.
  if (cells.some(cell => HEAT_AFFECTED.test(cell.s)))
    for (const cell of cells) if (/^[A-Z]{2,3} ?\d$/.test(cell.s)) counts.add(cell)
  // "metal 1   1   metal" goes on below "Base   HAZ   Weld", as does "Weld   1   2   Remarks".
  const isWrapped = cells.filter(cell => /^[a-z]{2}/.test(cell.s)).length >= cells.length / 2
  const isHead = cells.length > 2 && headWords([cells[0]!, cells.at(-1)!]) === 2
  for (const cell of isWrapped || isHead ? cells : []) if (/^\d$/.test(cell.s)) counts.add(cell)
  return counts
}

/** In English, German, Dutch, French, Spanish, Italian and Polish. */
const HEAT_AFFECTED = /^(?:HAZ|WEZ|WBZ|ZAT|ZAC|ZTA|SWC)\b/

/** "Drawing No.   N-4   Date   02/03/2026": each label with its value beside it. */
export function isForm(cells: LayoutCell[]): boolean {
  if (cells.length === 2 && /\bby$/i.test(cells[0]!.s) && isPerson(cells[1]!.s)) return true
  // "Client:   Northmoor   Film:   Class I"
  if (cells.filter(cell => /:$/.test(cell.s)).length > 1) return true
  const counts = countsIn(cells)
  const isValue = (cell: LayoutCell) =>
    !counts.has(cell) && (isDate(cell.s) || (isName(cell.s) && !/[°"”%]|^\d(?:st|nd|rd|th)$/i.test(cell.s)))
  return cells.some((cell, at) => at > 0 && isValue(cell) && FIELD.test(cells[at - 1]!.s))
}

/** "Tested by   Ann Moss" */
const isPerson = (text: string): boolean => new RegExp(`^${PERSON.source}$`, 'u').test(text) && text.includes(' ')

const FIELD =
  /\b(?:no|number|date(?: of \w+)?|drawing|dwg|iso|isometric|report|rev|procedure|project|job|contract|order|ref|stamp|stencil|hired)\b[.:]*$/i

/** "100 Riss   2011 Pore   401 Bindef." names defects by their standard, but "304 SS" alone is a steel. */
function defectsIn(cells: readonly LayoutCell[]): ReadonlySet<LayoutCell> {
  const named = cells.filter(({ s }) => /^(?:100|[2-6]\d{2,3}) \p{L}{3,}/u.test(s))
  return new Set(named.length > 2 ? named : filmsIn(cells))
}

/** "0–1   1–2   2–3   3–0" heads the films around a pipe: each begins where the last one ends. */
function filmsIn(cells: readonly LayoutCell[]): LayoutCell[] {
  const films = cells.map(({ s }) => /^(\w{1,3}) ?[–-] ?(\w{1,3})$/.exec(s))
  const isNext = (at: number) => films[at] && films[at - 1] && films[at][1] === films[at - 1]![2]
  const chain = cells.filter((_, at) => isNext(at) || isNext(at + 1))
  return chain.length > 2 ? chain : []
}

export function areLabels(cells: LayoutCell[]): boolean {
  const counts = countsIn(cells)
  const defects = defectsIn(cells)
  const isLabel = (cell: LayoutCell) =>
    counts.has(cell) ||
    defects.has(cell) ||
    /^[/&]$/.test(cell.s) ||
    ((labelish(cell.s) || isUnit(cell.s)) && !/:$/.test(cell.s) && !isName(cell.s) && !holdsValue(cell.s))
  return cells.length > 0 && (cells.every(isYear) || cells.every(isLabel))
}

export const headWords = (cells: LayoutCell[]) => cells.filter(cell => isHeadWord(cell.s)).length

const isHeadWord = remember(
  (text: string) => HEAD_WORD.test(text) || (/^[^\d:]{3,32}$/.test(text) && HEAD_WORD.test(inEnglish(text))),
)

/** Names that hardly any row holds as a value. */
const HEAD_WORD =
  /\b(?:no|nos|number|id|dates?|weld|joint|seam|drawing|dwg|iso|line|size|dia|thk|thickness|film|view|results?|remarks?|comments?|welder|process|heat|type|location|length|depth|width|report|stamp|name|item|qty|description|qualified|used|from|to|min|max)\b\.?$|#$/i
