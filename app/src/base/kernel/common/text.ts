// Words and order that every list of the app shares.

const order = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

/** Natural order: W-2 before W-10, without regard to case or accents. */
export const NUMCMP = (a: unknown, b: unknown): number => order.compare(String(a ?? ''), String(b ?? ''))

/** Sorted by their names, in natural order. */
export const byName = <Item>(items: readonly Item[], nameOf: (item: Item) => string | undefined): Item[] =>
  items.toSorted((a, b) => NUMCMP(nameOf(a), nameOf(b)))

/** Letters that Unicode takes for whole, and people for letters with an accent. */
const WHOLE: Record<string, string> = { ß: 'ss', ł: 'l', Ł: 'L', ø: 'o', Ø: 'O', đ: 'd', Đ: 'D', æ: 'ae', Æ: 'AE' }

/** "Prufbericht" for Prüfbericht, "Lodz" for Łódź. */
export const withoutAccents = (text: string): string =>
  /[^ -~\s]/.test(text)
    ? text
        .normalize('NFD')
        .replace(/\p{M}/gu, '')
        .replace(/[ßłŁøØđĐæÆ]/g, letter => WHOLE[letter]!)
    : text

/** As people type what they look for: "zukauskas" finds Žukauskas. */
export const forSearch = (text: unknown): string => withoutAccents(String(text ?? '').toLowerCase())

/** Order by the characters themselves: days from the earliest to the latest. */
export const plainOrder = (a: string, b: string): number => (a < b ? -1 : Number(a > b))

/** "1 weld", "2 welds", "20,000 welds". Where an "s" does not do, `many` says what several are: "2 entries". */
export const plural = (count: number, one: string, many = `${one}s`): string =>
  `${count.toLocaleString('en')} ${count === 1 ? one : many}`

/** Says "5 weld(s)" and "1 heat(s) have" as people do. */
export const inWords = (text: string): string =>
  text.replace(/\b(\d[\d,]*)((?: [a-z-]+)+)\(s\)( have\b)?/gi, (_, count, words, have = '') =>
    count === '1' ? `1${words}${have && ' has'}` : `${count}${words}s${have}`,
  )

/** A label as a part of a sentence. "NDE results" keeps its capitals. */
export const inSentence = (label: string): string => label.replace(/^[A-Z](?=[a-z ])/, first => first.toLowerCase())

/** Line classes, WPS numbers, stamps and processes are the same name whatever their case or outer blanks. */
export function nameKey(name: string | undefined): string {
  return String(name ?? '')
    .trim()
    .toUpperCase()
}

/** What people type as a list, "PG-101; PG-102" or one on each line, as its entries. */
export const listed = (text = ''): string[] =>
  text
    .split(/[,;\n]/)
    .map(entry => entry.trim())
    .filter(Boolean)

const MOST_NAMED = 10

/** The first ten of many names, and how many more there are. */
export function inShort(names: readonly string[]): string {
  const more = names.length - MOST_NAMED
  return names.slice(0, MOST_NAMED).join(', ') + (more > 0 ? ` and ${more.toLocaleString('en')} more` : '')
}
