// Small figures above the line, as in 10⁻² and N/mm², are texts of their own in a PDF: they go on with the word before them.
import type { Piece } from './pieces.ts'

export function withRaisedSigns(pieces: readonly Piece[]): Piece[] {
  const raised = raisedOver(pieces, /\p{L}$|[x×*] ?10$/iu)
  return pieces.map(piece => ({ ...piece, y: raised.get(piece)?.y ?? piece.y }))
}

/** The signs of footnotes, too, as a text writes them: "20 %¹", "10²". */
export function withFootnoteSigns(pieces: readonly Piece[]): Piece[] {
  const raised = raisedOver(pieces, FIGURE_OR_WORD)
  return pieces.map(piece => {
    const word = raised.get(piece)
    if (!word) return piece
    const text = pieces.some(next => isFractionBar(next, piece))
      ? ` ${piece.text.trim()}`
      : piece.text.replace(/\d/g, figure => '⁰¹²³⁴⁵⁶⁷⁸⁹'[Number(figure)]!)
    return { ...piece, y: word.y, text }
  })
}

/** None of W-12, 6G and other names: with a sign behind them nobody would know them. */
const FIGURE_OR_WORD = /(?<!\S)(?:[^\s\p{L}]*[\d%)]|[^\s\d]*[\p{L})]|\S*(?:m|[x×*]10))$/u

/** The size 1¹/₂ is "1 1/2". */
const isFractionBar = (bar: Piece, above: Piece): boolean =>
  /^[/⁄]/.test(bar.text) && isBehind(bar, above) && Math.abs(bar.y - above.y) < bar.height

function raisedOver(pieces: readonly Piece[], endsWith: RegExp): Map<Piece, Piece> {
  const signs = pieces.filter(({ text }) => /^[-−–]?\d{1,2}$/.test(text.trim()))
  return new Map(
    signs.flatMap(sign => {
      const word = pieces.find(word => isRaised(sign, word) && endsWith.test(word.text.trim()))
      return word ? [[sign, word]] : []
    }),
  )
}

/** A fraction behind a size, 1¹⁄₂, is no power. */
const isRaised = (sign: Piece, word: Piece): boolean =>
  sign.height < 0.9 * word.height && isBehind(sign, word) && sign.y > word.y && sign.y - word.y < word.height

const isBehind = (next: Piece, piece: Piece): boolean =>
  Math.abs(next.x - piece.x - piece.width) < 0.15 * Math.max(next.height, piece.height) + 0.5
