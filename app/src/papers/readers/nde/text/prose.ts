// Forms have running text beside a label, a number or the weld that it is about: this tells which part of a line it is.
import { decided, verdictOf } from '../verdicts.ts'

export interface Names {
  /** Whether a cell names a drawing, and nothing else */
  isPlace: (cell: string) => boolean
  isWeld: (cell: string) => boolean
}

/** `label`: what stands before it. Nothing where the line is no text. */
export interface Prose {
  text: string
  label: string
}

export function proseIn(cells: readonly string[], { isPlace, isWeld }: Names): Prose | undefined {
  const [first = '', beside = ''] = cells
  if (cells.length === 1) return { text: first, label: '' }
  const last = cells.at(-1)!
  // "1   2   3   The values comply with the specification, except weld 4."
  if (!cells.slice(0, -1).some(cell => /\p{L}/u.test(cell))) return isText(last) ? { text: last, label: '' } : undefined
  if (cells.length > 2) return undefined
  // A note may stand in a row of the table, with its drawing beside it.
  if (first.length > 50 && /\.$/.test(first) && decided(verdictOf(beside)) === '') return { text: first, label: '' }
  // "SW11   3/4" sockolet – linear at toe. REJECT. Marked with yellow paint."
  if (/^\S{2,8}$/.test(first) && /\. \p{Lu}/u.test(beside) && isWeld(first))
    return { text: `${first} ${beside}`, label: '' }
  if (first.length > 30) return undefined
  // "Results   Weld P3: crack, not acceptable. All other welds: acceptable."
  const isLabel = !/\p{L}.*\d|\d.*\p{L}/u.test(first) && /(?:\p{Ll}{2}|\))\. \p{Lu}/u.test(beside)
  // "ISO-003 sht 1   W21R1 – repair of Oct 7, re-shot. Good."
  return isLabel || (isPlace(first) && !isWeld(first) && !/\S \S+ \S+ \S/.test(first))
    ? { text: beside, label: first }
    : undefined
}

const isText = (cell: string): boolean => /^(?:\S+ ){5}/.test(cell) && /\p{Ll}{2,}/u.test(cell)
