// The words that the names of drawings, sheets and spools are made of, in the weld log as in a report.

export interface Word {
  /** In capitals, without leading zeros: "0611" is 611. */
  key: string
  /** As written. */
  raw: string
  start: number
  end: number
  /** A size, "6"" or "DN 100", tells lines apart and is never a sheet. */
  isSize: boolean
}

/** "PL0045" and "PL-0045" are one name, but the class "A3B1" is one word. */
export function wordsIn(text: string): Word[] {
  const words: Word[] = []
  for (const { 0: whole, index } of text.matchAll(WORD)) {
    const isSize = /^["”″']/.test(text.slice(index + whole.length)) || SIZED.test(text.slice(0, index))
    // In power plants "10LAB20" is LAB20 of unit 10.
    const isJoined = /\d{3}/.test(whole) || /^\d{1,2}[A-Z]{3}\d{2}$/i.test(whole)
    const runs = isJoined ? whole.matchAll(RUN) : [{ 0: whole, index: 0 }]
    for (const { 0: run, index: at } of runs) {
      const raw = run.replace(' ', '').toUpperCase()
      const start = index + at!
      words.push({ key: isSize ? `${keyOf(raw)}"` : keyOf(raw), raw, start, end: start + run.length, isSize })
    }
  }
  return withSpools(words)
}

/** "10 LAB 20 BR 001" is of LAB20 too. */
const WORD = /(?<=(?<!\S)\d{2} )[A-Z]{3} \d{2}(?= [A-Z]{2}(?![A-Z]))|[\p{L}\p{N}]+/gu
const RUN = /(?<=^\d{0,2})[A-Z]{3}\d{2}(?!\d)|\p{L}+|\d+/giu

/** "Spool No. 2", "SPL-02" and "SP02" are one name. */
function withSpools(words: readonly Word[]): Word[] {
  return words.flatMap((word, at) => {
    const [next, other] = words.slice(at + 1)
    const number = next && /^NO$/.test(next.raw) ? other : next
    if (SPOOL.test(word.raw) && /^\d{1,3}$/.test(number?.raw ?? ''))
      return [{ ...word, key: `SP${number!.key}`, raw: `SP${number!.raw}`, end: number!.end }]
    const isBehind = [words[at - 1], /^NO$/.test(words[at - 1]?.raw ?? '') ? words[at - 2] : undefined].some(
      before => before && SPOOL.test(before.raw) && /^(?:NO|\d{1,3})$/.test(word.raw),
    )
    const [, own] = /^SPL?0*(\d+)$/.exec(word.raw) ?? []
    return isBehind ? [] : [own ? { ...word, key: `SP${own}` } : word]
  })
}

const SPOOL = /^(?:SPOOLS?|SPL|SP)$/

const SIZED = /(?:\bDN|\bNPS|Ø|[∅⌀φΦ])[ .:]?$/i

export const keyOf = (word: string): string => word.toUpperCase().replace(/^0+(?=\d)/, '')

/** That of a line or a drawing: three digits or more, but "004" may be a sheet. */
export const isLineNumber = ({ raw, isSize }: Word): boolean => !isSize && /^\d{3,}$/.test(raw)

/** "LOM ISO 101", "lom-iso-101" and "LOM_ISO_101" are one drawing. */
export const drawingKey = (drawing: unknown): string =>
  (String(drawing ?? '').match(/[\p{L}\d]+/gu) ?? []).join('-').toUpperCase()
