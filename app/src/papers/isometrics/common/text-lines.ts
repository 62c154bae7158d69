// Drawing programs write a text at once, word by word or letter by letter. Here it becomes phrases again.
import type { CharBox, Point, TextPiece, TextRun } from '../../documents/common/drawn-page.ts'
import { boxOf } from '../../documents/common/geometry.ts'

// In type sizes. Between words a blank of 0.25 to 0.6 is usual, between the columns of a table more than one.
const BLANK = 0.15
const APART = 0.7
const ASCENT = 0.78
const DESCENT = 0.22

export function joinTexts(pieces: TextPiece[]): { runs: TextRun[]; chars: CharBox[] } {
  const runs: TextRun[] = []
  const chars: CharBox[] = []
  for (const phrase of phrases(pieces)) {
    runs.push(runOf(phrase))
    for (const char of phrase.chars) {
      if (char.text.trim()) chars.push({ c: char.text, ...slice(phrase, char.from, char.to) })
    }
  }
  return { runs, chars }
}

interface Placed extends TextPiece {
  /** In the order of the page. */
  order: number
  degrees: number
  /** Distance of the baseline from the page's corner, and where on it the text starts. */
  across: number
  along: number
}

/** Texts that follow each other on one baseline, joined; in the order of the page. */
function phrases(pieces: TextPiece[]): TextPiece[] {
  const placed = pieces.map((piece, order): Placed => {
    const [[x, y], [ux, uy]] = [piece.base, piece.dir]
    const degrees = Math.round((Math.atan2(uy, ux) * 180) / Math.PI)
    return { ...piece, order, degrees, across: ux * y - uy * x, along: ux * x + uy * y }
  })
  const joined: Placed[] = []
  for (const line of baselines(placed)) {
    let last: Placed | undefined
    for (const piece of line.sort((a, b) => a.along - b.along || a.order - b.order)) {
      const gap = last ? piece.along - last.along - widthOf(last) : Infinity
      if (last && isRepeated(last, piece)) continue
      if (last && gap > -0.5 * piece.size && gap < APART * piece.size && isAlike(last.size, piece.size))
        append(last, piece, gap)
      else {
        last = { ...piece, chars: [...piece.chars] }
        joined.push(last)
      }
    }
  }
  return joined.sort((a, b) => a.order - b.order)
}

function baselines(pieces: Placed[]): Placed[][] {
  const lines: Placed[][] = []
  let last: Placed | undefined
  for (const piece of pieces.toSorted((a, b) => a.degrees - b.degrees || a.across - b.across)) {
    const isSame = last?.degrees === piece.degrees && piece.across - last.across < 0.1 * piece.size
    if (isSame) lines.at(-1)!.push(piece)
    else lines.push([piece])
    last = piece
  }
  return lines
}

const widthOf = ({ chars }: TextPiece): number => chars.at(-1)!.to

const isAlike = (a: number, b: number): boolean => Math.abs(a - b) < 0.1 * Math.max(a, b)

/** Bold type is often the same text written twice, a little apart. */
function isRepeated(last: Placed, piece: Placed): boolean {
  const start = piece.along - last.along
  const under = last.chars.filter(({ from }) => from >= start - 0.3 * piece.size).slice(0, piece.chars.length)
  return (
    under.length === piece.chars.length &&
    under.every(({ text, from }, i) => {
      const char = piece.chars[i]!
      return text === char.text && Math.abs(from - char.from - start) < 0.2 * piece.size
    })
  )
}

function append(last: Placed, piece: Placed, gap: number): void {
  const end = widthOf(last)
  const needsBlank = gap > BLANK * piece.size && last.chars.at(-1)!.text !== ' ' && piece.chars[0]!.text !== ' '
  if (needsBlank) last.chars.push({ text: ' ', from: end, to: end + gap })
  const start = piece.along - last.along
  for (const { text, from, to } of piece.chars) last.chars.push({ text, from: start + from, to: start + to })
}

function runOf(phrase: TextPiece): TextRun {
  const parts = partedByBlanks(phrase)
  const ends = [parts[0]![0]!, parts.at(-1)!.at(-1)!] as const
  const whole = partOf(phrase, phrase.chars.slice(phrase.chars.indexOf(ends[0]), phrase.chars.lastIndexOf(ends[1]) + 1))
  return parts.length > 1 ? { ...whole, parts: parts.map(chars => partOf(phrase, chars)) } : whole
}

type Chars = TextPiece['chars']

/** Where two blanks or more stand, or as much room. */
function partedByBlanks({ chars, size }: TextPiece): Chars[] {
  const parts: Chars[] = []
  let blanks: Chars = []
  for (const char of chars) {
    if (!char.text.trim()) {
      blanks.push(char)
      continue
    }
    const last = parts.at(-1)
    if (last && blanks.length < 2 && char.from - last.at(-1)!.to < 1.2 * size) last.push(...blanks, char)
    else parts.push([char])
    blanks = []
  }
  return parts
}

function partOf({ base: [x, y], dir, size }: TextPiece, chars: Chars): TextRun {
  const [start, end] = [chars[0]!.from, chars.at(-1)!.to]
  const base: Point = [x + dir[0] * start, y + dir[1] * start]
  const angle = (Math.atan2(dir[1], dir[0]) * 180) / Math.PI
  const sides = slice({ base, dir, size }, 0, end - start)
  return { str: chars.map(({ text }) => text).join(''), ...sides, angle, size, base, dir }
}

/** The upright box around a part of a text. */
function slice({ base: [x, y], dir: [ux, uy], size }: Omit<TextPiece, 'chars'>, from: number, to: number) {
  const corner = (along: number, up: number): Point => [x + ux * along + uy * up, y + uy * along - ux * up]
  const [low, high] = [-DESCENT * size, ASCENT * size]
  const [x0, y0, x1, y1] = boxOf([corner(from, low), corner(to, low), corner(to, high), corner(from, high)])
  return { x0, y0, x1, y1 }
}
