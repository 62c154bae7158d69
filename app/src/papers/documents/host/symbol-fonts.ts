// Fonts such as Wingdings have pictures in the places of letters. Forms tick their boxes with them.

/** The letters, each in whose place the sign stands. */
type Signs = readonly (readonly [letters: string, sign: string])[]

const WINGDINGS: Signs = [
  ['opqr¨', '☐'],
  ['xýþ', '☒'],
  ['ü', '✓'],
  ['û', '✗'],
  ['n', '■'],
  ['l', '●'],
  ['¡', '○'],
  ['¤', '◉'],
  ['§Ø', '•'],
]
const SYMBOL: Signs = [
  ['°', '°'],
  ['±', '±'],
  ['£', '≤'],
  ['³', '≥'],
  ['´', '×'],
  ['m', 'µ'],
  ['D', 'Δ'],
  ['Æ', 'Ø'],
  ['Ö', '√'],
  ['·', '•'],
]
const FONTS: Readonly<Record<string, Signs>> = {
  Wingdings: WINGDINGS,
  'Wingdings 2': [
    ['*£', '☐'],
    ['RST', '☒'],
    ['P', '✓'],
  ],
  Symbol: SYMBOL,
}
/** For a font that is not known. */
const USUAL = [...WINGDINGS, ...SYMBOL]

/** A sign is written as that letter, or as the letter moved to U+F000 and up. */
export function withSymbols(text: string, font = ''): string {
  const isSymbol = font in FONTS
  const signFor = (letter: string) => (FONTS[font] ?? USUAL).find(([letters]) => letters.includes(letter))?.[1]
  return text.replace(isSymbol ? /[!-ÿ\uf020-\uf0ff]/g : /[\uf020-\uf0ff]/g, written => {
    return signFor(String.fromCharCode(written.charCodeAt(0) & 0xff)) ?? written
  })
}
