// Parts the letters of a phrase into words. The model drops many blanks: the gaps between the letters tell them.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'
import type { Letter } from './read-phrase.ts'
import type { Word } from './recognise.ts'

/** Paler pixels are paper. */
const PAPER = 205
/** Of a column through the thinnest sign, such as a point, in heights of the line. Specks have less. */
const LEAST_INK = 0.05

export function partWords(picture: GreyPicture, box: Box, read: readonly Letter[]): Word[] {
  const letters = read.filter(({ sign }) => sign !== ' ')
  const height = box[3] - box[1]
  const ink = inkOf(picture, box)
  const gaps = letters.slice(1).map(({ x }, at) => {
    const before = letters[at]!.x
    const { width, end } = widestGap(ink, before, x)
    const isBlankRead = read.some(letter => letter.sign === ' ' && letter.x > before && letter.x < x)
    return { width: width / height, from: end - width, end, isBlankRead }
  })
  const usual = gaps.map(({ width }) => width).sort((a, b) => a - b)[gaps.length >> 1] ?? 0
  const least = leastBlank(usual)

  /** "Reject / replace" has blanks on both sides, "N/mm2" on none. */
  const isBesideSlash = (at: number) =>
    [at - 1, at].some(
      slash => letters[slash]?.sign === '/' && [slash - 1, slash].every(gap => (gaps[gap]?.width ?? 0) > usual + SLASH),
    )

  const words: { text: string; x0: number; x1: number }[] = []
  for (const [at, { sign }] of letters.entries()) {
    const word = words.at(-1)
    const gap = gaps[at - 1]
    if (word && gap && !isBlank(gap, least, letters, at) && !isBesideSlash(at)) word.text += sign
    else {
      if (word && gap) word.x1 = gap.from
      words.push({ text: sign, x0: gap?.end ?? box[0], x1: box[2] })
    }
  }
  return onOneLine(
    words.flatMap(({ text, x0, x1 }) => {
      const bbox = aroundInk(picture, [x0, box[1], x1, box[3]])
      return bbox ? { text, bbox } : []
    }),
  )
}

/** Letters with a tail, colons and dashes do not show where a line stands: those beside them do. */
function onOneLine(words: readonly Word[]): Word[] {
  const plain = words.filter(({ text }) => /[A-Zbdfhkl\d]/.test(text) && !/[gjpqyQ,;/()[\]{}|$@]/.test(text))
  if (plain.length === 0) return [...words]
  const middle = (edge: 'y0' | 'y1') => plain.map(({ bbox }) => bbox[edge]).sort((a, b) => a - b)[plain.length >> 1]!
  const [y0, y1] = [middle('y0'), middle('y1')]
  return words.map(({ text, bbox }) => ({ text, bbox: { ...bbox, y0, y1 } }))
}

/** More than the usual gap, in heights of the line. */
const SLASH = 0.1

/** By the usual gap between two letters, in heights of the line. */
function leastBlank(usual: number): number {
  // Letters that are set wide, as in "C H E M I C A L".
  if (usual > 0.3) return 1.7 * usual
  return Math.min(0.4, Math.max(0.25, 0.13 + 1.4 * usual))
}

/** Before the letter at this place. A 1 has room of its own at its sides. */
function isBlank(
  { width, isBlankRead }: { width: number; isBlankRead: boolean },
  least: number,
  letters: readonly Letter[],
  at: number,
): boolean {
  if (width > WIDE) return true
  const ones = [letters[at - 1], letters[at]].filter(letter => letter?.sign === '1').length
  // The comma of "52,300" stands apart where all letters are as wide.
  const comma = /^\d,\d$/.test([at - 2, at - 1, at].map(one => letters[one]?.sign).join('')) ? 0.12 : 0
  return (width > least + 0.14 * ones + comma || (isBlankRead && width > least / 2)) && !isWithin(letters, at)
}

/** In heights of the line: no word has such a gap, and the next cell of a table may stand no further. */
const WIDE = 0.7

/** Neither "0.035" nor "N/mm2" has blanks, however wide its gaps are. */
function isWithin(signs: readonly Letter[], at: number): boolean {
  const [a = '', b = '', c = '', d = ''] = [-2, -1, 0, 1].map(step => signs[at + step]?.sign)
  return (
    (/\d/.test(a) && b === '.' && /\d/.test(c)) ||
    (/\d/.test(b) && /[.,]/.test(c) && /\d/.test(d)) ||
    b === '/' ||
    c === '/'
  )
}

/** For each column of the box whether a letter stands there. */
function inkOf({ width, height, grey }: GreyPicture, [x0, y0, x1, y1]: Box): { from: number; columns: boolean[] } {
  const from = Math.max(0, Math.floor(x0))
  const columns = Array.from({ length: Math.min(width, Math.ceil(x1)) - from }, (_, column) => {
    let dark = 0
    for (let y = Math.max(0, Math.floor(y0)); y < Math.min(height, y1); y++)
      if (grey[y * width + from + column]! < PAPER) dark++
    return dark >= LEAST_INK * (y1 - y0)
  })
  return { from, columns }
}

function widestGap(
  { from, columns }: ReturnType<typeof inkOf>,
  x0: number,
  x1: number,
): { width: number; end: number } {
  let widest = { width: 0, end: (x0 + x1) / 2 }
  let blank = 0
  for (let x = Math.floor(x0); x <= x1; x++) {
    blank = columns[x - from] ? 0 : blank + 1
    if (blank > widest.width) widest = { width: blank, end: x + 1 }
  }
  return widest
}

/** The box of a word without the blank around it, nor what reaches in from the lines above and below. */
function aroundInk({ width, height, grey }: GreyPicture, [left, top, right, foot]: Box): Word['bbox'] | undefined {
  const [x0, x1] = [Math.max(0, Math.floor(left)), Math.min(width, Math.ceil(right))]
  const [y0, y1] = [Math.max(0, Math.floor(top)), Math.min(height, Math.ceil(foot))]
  const has = (x: number, y: number) => grey[y * width + x]! < PAPER
  const rowHas = (y: number) => {
    for (let x = x0; x < x1; x++) if (has(x, y)) return true
    return false
  }
  const middle = (y0 + y1) >> 1
  const most = (y1 - y0) * 0.15
  const edge = (step: number, end: number) => {
    let found = middle
    for (let y = middle; y !== end && Math.abs(y - found) <= most; y += step) if (rowHas(y)) found = y
    return found
  }
  const [upper, lower] = [edge(-1, y0 - 1), edge(1, y1)]
  let [from, to] = [x1, x0]
  for (let y = upper; y <= lower; y++)
    for (let x = x0; x < x1; x++)
      if (has(x, y)) {
        from = Math.min(from, x)
        to = Math.max(to, x + 1)
      }
  return from < to ? { x0: from, y0: upper, x1: to, y1: lower + 1 } : undefined
}
