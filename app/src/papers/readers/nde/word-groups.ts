// Parts a line into the groups of words that may name a drawing.
import { withoutZeros } from './drawing-names.ts'
import type { NameSearch } from './name-search.ts'

/** What stands between two blanks, "25-P-10432-B3A", in words. */
export interface Group {
  words: string[]
  start: number
  /** Of each word. */
  ends: number[]
  /** A sign or a wide gap stands before it; a comma may part the sheet from its drawing. */
  isApart: boolean
  isBehindComma: boolean
  isBehindGap: boolean
  /** A slash, or a dash between blanks. */
  isBehindStroke: boolean
}

/** A text with its groups. */
export interface Line {
  text: string
  groups: readonly Group[]
}

export function groupsOf(written: string, { word, having, longest }: NameSearch): Group[] {
  // "PRD/U05/0503" may be one name, "ISO-1/ISO-2" are two.
  const isName = (words: string[]) => having(words.slice(0, longest)).length > 0
  const text = written.replace(/[、，]/g, ',').replace(NO_NAMES, said => ','.repeat(said.length))
  const groups: Group[] = []
  const add = (group: string, start: number) => {
    const words = Array.from(group.matchAll(word))
    const names = words.map(([word]) => withoutZeros(word))
    const slash = /(?<!\d)\/|\/(?!\d)/.exec(group)?.index
    if (slash !== undefined && !isName(names)) {
      add(group.slice(0, slash), start)
      add(group.slice(slash + 1), start + slash + 1)
      return
    }
    if (!words.length) return
    const between = text.slice(groups.at(-1)?.ends.at(-1) ?? 0, start)
    groups.push({
      words: names,
      start,
      ends: words.map(({ 0: word, index }) => start + index + word.length),
      isApart: /[^\s(),."”″]|\s{2}/.test(between),
      isBehindComma: between.includes(','),
      isBehindGap: /^\s{2,}$/.test(between),
      isBehindStroke: /^ ?[/–-] ?$/.test(between),
    })
  }
  for (const { 0: group, index } of text.matchAll(/[^\s,;:=&+()]+/g)) add(group, index)
  return groups
}

const WELD = String.raw`(?:[A-Z]{1,4}[- ]?)?\d+[A-Z]?`
/** "RL-4410-010 (FW-23 to 34), 011 (FW-35 to 41)" names two sheets, "PG-5203 (2 shts)" none, "P-204 Rev. 2 Sht 1" the first. */
export const NO_NAMES = new RegExp(
  String.raw`(?<=\d.*)\brev(?:ision)?\b\.? ?[A-Z\d]{1,2}\b(?= ?[,/–-]? ?s)|\(${WELD}(?: ?(?:to|thru|through|[-–,&]) ?${WELD})+\)|(?<![\w./-])\d{1,2} (?:shts|sheets|pages|feuilles|hojas|folhas|fogli)\b`,
  'gi',
)
