// Texts in the fonts that every PDF reader has. They know the letters of Western Europe alone.
import type { PDFFont } from '@cantoo/pdf-lib'

const known = new WeakMap<PDFFont, Set<number>>()

/** A letter that the font lacks would end the whole file: a question mark stands for it. */
export function drawable(text: string, font: PDFFont): string {
  const letters = known.get(font) ?? new Set(font.getCharacterSet())
  known.set(font, letters)
  return [...text.normalize('NFC').replace(/\s/g, ' ')]
    .map(letter => (letters.has(letter.codePointAt(0)!) ? letter : '?'))
    .join('')
}

/** As it is drawn: the library counts a kerning that it does not draw. */
export const widthIn = (font: PDFFont, text: string, size: number): number =>
  [...text].reduce((sum, letter) => sum + font.widthOfTextAtSize(letter, size), 0)
