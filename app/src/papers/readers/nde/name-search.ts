// Finds the names of the weld log that the words of a report may mean.
import {
  FIT,
  fitOf,
  isInOrder,
  type KnownPlace,
  type Name,
  namesOf,
  WORD,
  withoutZeros,
  wordsOf,
} from './drawing-names.ts'
import type { Line } from './word-groups.ts'

export interface NameSearch {
  names: readonly Name[]
  /** What counts as one word. */
  word: RegExp
  /** Those that these words fit. */
  having: (words: readonly string[], among?: readonly Name[]) => readonly Name[]
  /** Most lines have nothing of any name. */
  hasWord: (word: string) => boolean
  /** More words than this are never one name. */
  longest: number
}

export function nameSearch(known: readonly KnownPlace[], word = WORD): NameSearch {
  const names = namesOf(known, word)
  const ofWords = names.flatMap(name => Array.from(new Set(name.words), word => ({ word, name })))
  const byWord = Map.groupBy(ofWords, ({ word }) => word)
  /** Those that have the rarest of the words: many drawings begin with "P". */
  const withRarest = (words: readonly string[]) => {
    const [rarest = []] = words.map(word => byWord.get(word) ?? []).toSorted((one, other) => one.length - other.length)
    return rarest.map(({ name }) => name)
  }
  return {
    names,
    word,
    having: (words, among = withRarest(words)) => among.filter(name => fitOf(name, words) !== FIT.none),
    hasWord: word => byWord.has(withoutZeros(word)),
    longest: 2 + names.reduce((most, { words }) => Math.max(most, words.length), 0),
  }
}

/** 1-1/2" */
const LONGEST_SIZE = 8

/** As many words from a group on as stand together in some name, and what is left of the group. */
export function wordsFrom({ groups, text }: Line, at: number, { having, longest }: NameSearch) {
  const { start, ends, words: all } = groups[at]!
  const group = all.slice(0, longest)
  // The log may leave out the size: 6"-PL-2016. That of 2"-CI-5107 is not the sheet of CI-5107-002.
  const size = having(group).some(name => isInOrder(name.words, group))
    ? ''
    : (/^\d+(?:[./]\d+)?["”″]/.exec(text.slice(start, start + LONGEST_SIZE))?.[0] ?? '')
  const from = wordsOf(size).length
  let words = group.slice(from)
  // "ISO-101_2" ends with the revision, "ISO-101-W5" with a weld.
  while (words.length > 1 && !having(words).length) words = words.slice(0, -1)
  let names = having(words)
  let next = at + 1
  const left = all.slice(from + words.length)
  if (left.length > 0) return { words, names, next, left, end: ends[from + words.length - 1]! }
  for (; next < groups.length && !groups[next]!.isApart; next++) {
    const { words: others, isBehindComma } = groups[next]!
    const still = having([...words, ...others], names)
    // "P-1043, ISO 3", but not "P-1043, 3 welds"
    if (!still.length || (isBehindComma && /^\d/.test(others[0]!))) break
    words = [...words, ...others]
    names = still
  }
  return { words, names, next, left }
}

/** `isCell`: the text is about nothing else. */
export function bestOf(
  names: readonly Name[],
  words: readonly string[],
  isCell: boolean,
): { meant: readonly Name[]; fit: number } {
  const fit = Math.max(FIT.none, ...names.map(name => fitOf(name, words)))
  const alike = fit === FIT.none ? [] : names.filter(name => fitOf(name, words) === fit && isEnd(name, words, isCell))
  const drawings = alike.filter(name => !name.isSpool)
  // A piece of a drawing's number may stand in that of its spools.
  return { fit, meant: drawings.length > 0 && fit !== FIT.whole ? drawings : alike }
}

/** A short number alone is the end of a name: "08" of 24330-ISO-08, but not the size of 8-P-101. */
const isEnd = (name: Name, [word = '', other]: readonly string[], isCell: boolean) =>
  other !== undefined ||
  !/^\d{1,2}$/.test(word) ||
  name.sheet === word ||
  name.words.at(-1) === word ||
  // "0013 Sht 1" under "Drawing"
  (isCell && name.words.at(-1) === name.sheet && name.words.at(-2) === word)
