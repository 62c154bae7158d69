// Texts in the fonts that every PDF reader has. They know the letters of Western Europe alone.
import type { PDFFont } from '@cantoo/pdf-lib'

const known = new WeakMap<PDFFont, Set<number>>()

/** Without a base and a mark of their own in Unicode. */
const PLAIN: Record<string, string> = { Ł: 'L', ł: 'l', Đ: 'D', đ: 'd', ı: 'i', Ħ: 'H', ħ: 'h' }

/**
 * A letter that the font lacks would end the whole file: it loses its mark, so that Łódź is Lódz. For one of another
 * script stands a question mark. The markup's own text, which PDF readers show and find, keeps them all.
 */
export function drawable(text: string, font: PDFFont): string {
  const letters = known.get(font) ?? new Set(font.getCharacterSet())
  known.set(font, letters)
  const isKnown = (letter: string) => letters.has(letter.codePointAt(0)!)
  return [...text.normalize('NFC').replace(/\s/g, ' ')]
    .map(letter => [letter, PLAIN[letter] ?? letter.normalize('NFD')[0]!].find(isKnown) ?? '?')
    .join('')
}

/** As it is drawn: the library counts a kerning that it does not draw. */
export const widthIn = (font: PDFFont, text: string, size: number): number =>
  [...text].reduce((sum, letter) => sum + font.widthOfTextAtSize(letter, size), 0)
