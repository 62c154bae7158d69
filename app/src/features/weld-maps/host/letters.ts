// The letters of the markups. Every PDF reader has those of Western Europe; a sheet with others brings its own.
import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type PDFDocument, PDFHexString, type PDFObject, type PDFRef, PDFString, StandardFonts } from '@cantoo/pdf-lib'
import { partOfFont } from './part-of-font.ts'

/**
 * Good for the texts that `lettersFor` was given: a font made by `ownLetters` holds the glyphs of
 * those texts and no others, so collect every line before asking for it.
 */
export interface Letters {
  ref: PDFRef
  /** What the font lacks is a question mark. */
  written(text: string): PDFObject
  widthOf(text: string, size: number): number
}

const FONTS = join(dirname(fileURLToPath(import.meta.resolve('pdfjs-dist/package.json'))), 'standard_fonts')

/** For all of these texts. */
export async function lettersFor(document: PDFDocument, lines: string[], isBold: boolean): Promise<Letters> {
  const font = await document.embedFont(isBold ? StandardFonts.HelveticaBold : StandardFonts.Helvetica)
  const known = new Set(font.getCharacterSet())
  const isKnown = (letter: string) => known.has(letter.codePointAt(0)!)
  // Goes through `plain` just as `written` and `widthOf` do, so that the letters tested here are
  // the ones drawn later.
  const text = plain(lines.join(' '))
  if ([...text].every(isKnown)) {
    return {
      ref: font.ref,
      written: line => font.encodeText(plain(line)),
      // The library counts a kerning that it does not draw.
      widthOf: (line, size) => [...plain(line)].reduce((sum, letter) => sum + font.widthOfTextAtSize(letter, size), 0),
    }
  }
  // The leading question mark puts its glyph into the font even if no text has one; `glyphs` falls
  // back on it.
  return ownLetters(document, `?${text}`, isBold)
}

/**
 * NFC joins a letter and its combining accent into one sign, which then needs one glyph. Line
 * breaks and tabs become plain spaces.
 */
const plain = (text: string): string => text.normalize('NFC').replace(/\s/g, ' ')

function ownLetters({ context }: PDFDocument, text: string, isBold: boolean): Letters {
  const name = isBold ? 'LiberationSans-Bold' : 'LiberationSans'
  const source = readFileSync(join(FONTS, `${isBold ? name : `${name}-Regular`}.ttf`))
  const { file, letters, box, ascent, descent } = partOfFont(source, text)
  const glyphs = (line: string) => [...plain(line)].map(letter => letters.get(letter) ?? letters.get('?')!)
  // By the PDF standard the name of a font that holds only some of its glyphs begins with six
  // capitals and a plus sign.
  const BaseFont = `TOLVEX+${name}`
  const descriptor = context.obj({
    Type: 'FontDescriptor',
    FontName: BaseFont,
    Flags: 32,
    FontBBox: box,
    ItalicAngle: 0,
    Ascent: ascent,
    Descent: descent,
    CapHeight: ascent,
    StemV: isBold ? 140 : 80,
    FontFile2: context.register(context.flateStream(file, { Length1: file.length })),
  })
  // Pairs of a glyph and a list with its width, as the `W` entry wants them: glyph 36 with a width
  // of 667 becomes `36 [667]`.
  const widths = [...letters.values()].flatMap(({ glyph, width }) => [glyph, [width]])
  const font = context.obj({
    Type: 'Font',
    Subtype: 'CIDFontType2',
    BaseFont,
    CIDSystemInfo: {
      Registry: PDFString.of('Adobe'),
      Ordering: PDFString.of('Identity'),
      Supplement: 0,
    },
    FontDescriptor: context.register(descriptor),
    CIDToGIDMap: 'Identity',
    W: widths,
  })
  const whole = context.obj({
    Type: 'Font',
    Subtype: 'Type0',
    BaseFont,
    Encoding: 'Identity-H',
    DescendantFonts: [context.register(font)],
  })
  return {
    ref: context.register(whole),
    // Identity-H reads two bytes for each glyph, so every number is padded to four hex digits:
    // glyph 36 is written as 0024.
    written: line =>
      PDFHexString.of(
        glyphs(line)
          .map(({ glyph }) => glyph.toString(16).padStart(4, '0'))
          .join(''),
      ),
    // Widths are in thousandths of the font size: two letters of 600 and 500 at size 10 take 1100
    // * 10 / 1000 = 11 points.
    widthOf: (line, size) => (glyphs(line).reduce((sum, { width }) => sum + width, 0) * size) / 1000,
  }
}
