// Mends what scanning does to words in capitals: "QUALlFlCATlON REC0RD", "lNSPECTION", "RAD1OGRAPHY".

const SIGNS: Record<string, string> = { 0: 'O', 1: 'I', l: 'I' }

/** For telling words apart, not for numbers: those of welds and heats may mix digits and capitals. */
export const withoutScanErrors = (text: string): string =>
  text.replace(/(?<=[A-Z])[0l](?=[A-Z])|(?<=[A-Z]{2})1(?=[A-Z]{2})|(?<!\w)[0l](?=[A-Z]{4})/g, sign => SIGNS[sign]!)

/** "R A D I O G R A P H I C   R E P O R T", "射 线 检 测 报 告" */
export const withoutSpacing = (text: string): string =>
  text.replace(/(?<!\S)(?:\p{Lu}(?: \p{Lu}){4,}|\p{Lo}(?: \p{Lo})+)(?!\S)/gu, spaced => spaced.replaceAll(' ', ''))

/** In a column of "E2" and "E3", "El" is E1: where the others have digits, letters that look like them are some. */
export function withLikeDigits(rows: readonly string[][]): string[][] {
  const names = rows.map(row => row.map(cell => /^([A-Z]{1,4}-?)\d+$/.exec(cell)?.[1]))
  const prefixes = (names[0] ?? []).map((_, column) => new Set(names.map(row => row[column]).filter(Boolean)))
  return rows.map(row =>
    row.map((cell, column) => {
      const [, prefix = '', number = ''] = /^([A-Z]{1,4}?-?)([\dlIO|]+)$/.exec(cell) ?? []
      return prefixes[column]?.has(prefix) ? prefix + number.replace(/[lI|]/g, '1').replaceAll('O', '0') : cell
    }),
  )
}

const LIKE: Record<string, string> = { I: '1', L: '1', O: '0', Q: '0', S: '5', B: '8', Z: '2', G: '6' }

const look = (name: string): string => name.toUpperCase().replace(/[ILOQSBZG]/g, sign => LIKE[sign]!)

/** Gives a scanned name as the project writes it, where it looks like one that is known and like no other: A1B05O is A1B050. */
export function knownNames(names: readonly (string | undefined)[]): (scanned: string) => string {
  const known = Map.groupBy(new Set(names.flatMap(name => name || [])), look)
  return scanned => {
    const [alike, ...others] = known.get(look(scanned)) ?? []
    return alike && others.length === 0 ? alike : scanned
  }
}

/**
 * Where nothing is known, a scanned name is written as most names beside it: 5PL-150-7 below SPL-ISO-3 and SPL-ISO-4 is
 * SPL-ISO-7. A name of one part may be any.
 */
export function usualNames(names: readonly string[]): (scanned: string) => string {
  const spellings = new Map<string, Map<string, number>>()
  const placeOf = (part: string, at: number) => `${at} ${look(part)}`
  for (const part of names.flatMap(partsOf)) {
    const found = spellings.get(part.place) ?? new Map<string, number>()
    spellings.set(part.place, found.set(part.text, (found.get(part.text) ?? 0) + 1))
  }
  function partsOf(name: string) {
    const parts = name.split(/([^A-Z\d]+)/i)
    return parts.length < 3 ? [] : parts.map((text, at) => ({ text, place: placeOf(text, at) }))
  }
  const usual = ({ text, place }: { text: string; place: string }): string => {
    const [[most, times] = [text, 0], other] = [...(spellings.get(place) ?? [])].sort(([, a], [, b]) => b - a)
    return times >= 2 * (other?.[1] ?? 0) ? most : text
  }
  return scanned => partsOf(scanned).map(usual).join('') || scanned
}
