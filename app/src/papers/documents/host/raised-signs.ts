// Small figures above the line, as in 10⁻² and N/mm², are texts of their own in a PDF: they go on with the word before them.
import type { Piece } from './pieces.ts'

export function withRaisedSigns(pieces: readonly Piece[]): Piece[] {
  const signs = pieces.filter(({ text }) => /^[-−–]?\d{1,2}$/.test(text.trim()))
  const raised = new Map(signs.map(sign => [sign, pieces.find(word => isRaised(sign, word))]))
  return pieces.map(piece => ({ ...piece, y: raised.get(piece)?.y ?? piece.y }))
}

/** A fraction behind a size, 1¹⁄₂, is no power. */
const isRaised = (sign: Piece, word: Piece): boolean =>
  sign.height < 0.9 * word.height &&
  Math.abs(sign.x - word.x - word.width) < 0.15 * word.height + 0.5 &&
  sign.y > word.y &&
  sign.y - word.y < word.height &&
  /\p{L}$|[x×*] ?10$/iu.test(word.text.trim())
