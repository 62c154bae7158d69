// Draws texts, boxes and lines on the printed sheets of a weld map package, in the colours that they share.
import { type PDFDocument, type PDFFont, type PDFPage, rgb, StandardFonts } from '@cantoo/pdf-lib'
import { drawable, widthIn } from './printed-text.ts'

/**
 * These colours repeat the variables of `SHARED_STYLE` as parts of 1: #1f2429 is 31, 36 and 41 of
 * 255, or 0.122, 0.141 and 0.161. A change here needs the same change there.
 */
export const INK = rgb(0.122, 0.141, 0.161)
export const ORANGE = rgb(0.886, 0.443, 0.114)
export const GREY = rgb(0.357, 0.396, 0.439)
export const PALE = rgb(0.957, 0.945, 0.925)
export const LINE = rgb(0.79, 0.81, 0.84)
export const WHITE = rgb(1, 1, 1)

type Color = typeof INK

export interface Fonts {
  bold: PDFFont
  regular: PDFFont
}

/**
 * Embedded fonts belong to their document, so each document needs a pair of its own.
 */
export const standardFonts = async (document: PDFDocument): Promise<Fonts> => ({
  bold: await document.embedFont(StandardFonts.HelveticaBold),
  regular: await document.embedFont(StandardFonts.Helvetica),
})

interface TextLook {
  size: number
  bold?: boolean
  color?: Color
  /** `x` is where it ends. */
  right?: boolean
}

/**
 * Callers give all lengths in units of their own, and each method turns them into points just
 * before it draws. As in PDF itself, y grows upwards.
 */
export class PrintedPage {
  readonly page: PDFPage
  readonly #fonts: Fonts
  /** Points of the page in one unit of all lengths here. */
  readonly #scale: number

  constructor(page: PDFPage, fonts: Fonts, scale = 1) {
    this.page = page
    this.#fonts = fonts
    this.#scale = scale
  }

  text(text: string, x: number, y: number, { size, bold = false, color = INK, right = false }: TextLook): void {
    const font = bold ? this.#fonts.bold : this.#fonts.regular
    // The width is taken from the text as it is drawn, after letters were replaced. A
    // right-aligned text of width 60 at x 200 starts at 140, or at 280 points with a scale of 2.
    const drawn = drawable(text, font)
    const left = right ? x - widthIn(font, drawn, size) : x
    this.page.drawText(drawn, { ...this.#sizes({ x: left, y, size }), font, color })
  }

  box(
    x: number,
    y: number,
    width: number,
    height: number,
    look: { fill?: Color; border?: Color; line?: number },
  ): void {
    this.page.drawRectangle({
      ...this.#sizes({ x, y, width, height, borderWidth: look.border ? (look.line ?? 1) : 0 }),
      color: look.fill,
      borderColor: look.border,
    })
  }

  /** A level line. */
  rule(x: number, end: number, y: number, width: number, color: Color): void {
    const start = this.#sizes({ x, y })
    // The end keeps the scaled y of the start, so only its x is scaled here.
    this.page.drawLine({ start, end: { ...start, x: end * this.#scale }, thickness: width * this.#scale, color })
  }

  /**
   * Every entry is multiplied, so only lengths may go in: fonts and colours are added outside.
   */
  #sizes<Sizes extends Record<string, number>>(sizes: Sizes): Sizes {
    return Object.fromEntries(Object.entries(sizes).map(([name, value]) => [name, value * this.#scale])) as Sizes
  }
}
