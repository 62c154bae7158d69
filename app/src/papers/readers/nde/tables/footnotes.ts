// Notes below a table change its results, or explain them: "REP (1)", and below it "(1) A scratch on the film. The joint
// is accepted."
import type { LayoutCell, PageLayout } from '../../document.ts'
import { cellsOf } from '../../layout-tables.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { tellsOfMadeRepair } from '../repairs.ts'
import { sentencesIn } from '../text/clauses.ts'
import { saidOf } from '../text/said.ts'
import type { Verdict } from '../verdicts.ts'
import { TO_FOLLOW } from './remarks.ts'

const MARK = String.raw`\*{1,3}|\(\d\)|\d\)|\(?[a-e]\)`
/** Behind a result, or alone in its cell */
const MARKED = new RegExp(String.raw`(?:^|\s)(${MARK})(?=\s{2}|$)`, 'gi')
const BEGINS = new RegExp(String.raw`(?:^|\s)(${MARK}|(?<=^|notes? +)\d\.)\s+(?=\S+(?: \S+){3})`, 'gi')

const nameOf = (mark: string): string => mark.toLowerCase().replace(/[^\d*a-e]/g, '')

/** What each note concludes of the weld whose row has its mark. */
export function footnotesIn(layout: PageLayout): ReadonlyMap<string, Verdict> {
  const notes = new Map<string, Verdict>()
  for (const text of layout.flatMap(textsOf)) {
    const begins = Array.from(text.matchAll(BEGINS))
    for (const [at, { 0: whole, 1: mark, index }] of begins.entries()) {
      const note = text.slice(index + whole.length, begins[at + 1]?.index)
      const name = nameOf(mark!)
      // Two notes with one mark tell of two tables.
      notes.set(name, notes.has(name) ? '' : concludedIn(note))
    }
  }
  return notes
}

function concludedIn(note: string): Verdict {
  const english = wordsInEnglish(note).replace(WITHDRAWN, '')
  const said = sentencesIn(english).map(saidOf).filter(Boolean)
  const last = said.at(-1)
  if (last !== 'Accept' || TO_FOLLOW.test(english)) return ''
  return tellsOfMadeRepair(english) ? 'Repaired - Accept' : last
}

/** Of a reject */
const WITHDRAWN =
  /\b(?:repair|reject(?:ion)?) (?:is |was )?(?:withdrawn|cancelled|not (?:needed|required))\b|\bno repair\b/gi

export const isTakenBack = (said: string): boolean => wordsInEnglish(said).search(WITHDRAWN) !== -1

/** The lines of a paragraph together */
function textsOf({ lines }: PageLayout[number]): string[] {
  const texts: { text: string; cell: LayoutCell }[] = []
  for (const cell of lines.flatMap(cellsOf)) {
    const above = texts.findLast(({ cell: { x0 } }) => Math.abs(x0 - cell.x0) < NEAR)
    const isEnd = above && /^\p{Ll}|^\d+ ?%/u.test(cell.s) && above.text.length > 30
    const isNext = above && above.text.length > 60 && !/[.:]$/.test(above.text) && cell.s.length > 20
    if (isEnd || isNext) above.text += ` ${cell.s}`
    else texts.push({ text: cell.s, cell })
  }
  return texts.map(({ text }) => text)
}

/** Points */
const NEAR = 12

/** A reject that its own note takes back */
export function withFootnotes(verdict: Verdict, row: string, notes: ReadonlyMap<string, Verdict>): Verdict {
  if (verdict !== 'Reject') return verdict
  const told = Array.from(row.matchAll(MARKED), ([, mark]) => notes.get(nameOf(mark!)) ?? '').filter(Boolean)
  return told[0] ?? verdict
}
