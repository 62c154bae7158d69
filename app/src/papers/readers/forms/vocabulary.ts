// What the labels of a kind of form are made of. A label is known by its words, however a form spells them.

export interface Vocabulary {
  /**
   * The words of one piece of a label, such as "Temp.,", "No.(s)", "Type/Grade" or "O.D."; null when it belongs to
   * no label. "P-No." is one word.
   */
  wordsOf: (written: string) => string[] | null
  /** They tell nothing apart. */
  isSmall: (word: string) => boolean
  /** No label consists of others alone. */
  isSubject: (word: string) => boolean
  /** Sentences stand beside the labels: these are known by a colon, or by a cell of their own. */
  hasSentences: boolean
}

/** A scan takes l, I and 1 for one another, and 0 for O. */
const scanned = (word: string) => word.replace(/[l1|]/g, 'i').replaceAll('0', 'o')

const LONG = 8

const withoutOneLetter = (word: string): string[] => Array.from(word, (_, at) => word.slice(0, at) + word.slice(at + 1))

interface Options {
  small: string
  noSubject: string
  hasSentences?: boolean
  /** Puts a word of another language into English. */
  inEnglish?: (word: string) => string
}

/** Each word with its other spellings. One that others write as two becomes two. */
export function vocabulary(
  spellings: Record<string, string>,
  { small, noSubject, hasSentences = false, inEnglish = word => word }: Options,
): Vocabulary {
  const smallWords = new Set(small.split(' '))
  const notAlone = new Set([...smallWords, ...noSubject.split(' ')])
  const known = new Map(
    Object.entries(spellings).flatMap(([word, others]) =>
      [word, ...others.split(' ')].filter(Boolean).map(spelling => [spelling, word.split(' ')] as const),
    ),
  )
  const asScanned = new Map([...known].map(([spelling, words]) => [scanned(spelling), words] as const))
  /** Print and scans misspell long words by a letter: "Thicknes", "Maximim", "Diametre". */
  const misspelt = new Map(
    [...known].flatMap(([spelling, words]) =>
      spelling.length < LONG ? [] : withoutOneLetter(spelling).map(part => [part, words] as const),
    ),
  )

  function meaning(spelling: string): string[] | undefined {
    const words = known.get(spelling) ?? known.get(inEnglish(spelling)) ?? asScanned.get(scanned(spelling))
    if (words || spelling.length < LONG - 1 || spelling.length > 20) return words
    return [spelling, ...withoutOneLetter(spelling)].map(part => misspelt.get(part)).find(Boolean)
  }

  function wordsOf(written: string): string[] | null {
    const piece = written.replace(/(?<=[a-z])0|0(?=[a-z])/gi, 'o')
    // "PQR-" is a number that a narrow cell broke.
    if (piece.length > 40 || /\d|^[A-Z]{2,}-$/.test(piece)) return null
    const ofMetal = /^([pfa])-?(?:no|number|nos|#)s?\b/i.exec(piece)
    if (ofMetal) return [`${ofMetal[1]!.toLowerCase()}-no`]
    const letters = /^(?:[a-z]\.)+[a-z]?[.,:]?$/i.test(piece) ? piece.replaceAll('.', '') : piece
    const parts = letters.toLowerCase().match(/\p{L}+|[#°º]/gu) ?? []
    const words = parts
      .filter((part, at) => !(at > 0 && /^(?:s|es)$/.test(part)))
      .map(part => (/[#°º]/.test(part) ? ['no'] : meaning(part)))
    return words.length && words.every(word => word !== undefined) ? words.flat() : null
  }

  return { wordsOf, isSmall: word => smallWords.has(word), isSubject: word => !notAlone.has(word), hasSentences }
}
