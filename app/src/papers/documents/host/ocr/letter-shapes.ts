// Mends signs that look alike when they are read one by one, such as "s" and "S": how far their ink reaches up and
// down, beside that of the others in the phrase, tells them apart.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'
import type { Letter } from './read-phrase.ts'

/** A letter with the ink that is its own, in pixels of the picture. */
interface Inked extends Letter {
  runs: Box[]
  top: number
  foot: number
}

/** Paler pixels are paper, or the blur between two letters. */
const INK = 160

export function withShapes(picture: GreyPicture, box: Box, letters: readonly Letter[]): Letter[] {
  const runs = inkRuns(picture, box)
  const inked = withInk(runs, box, letters).map(withRoundSign)
  const line = lineOf(inked)
  if (!line) return inked.map(({ sign, x, sure }) => ({ sign, x, sure }))
  const likely = inked.map((letter, at): Letter => {
    const isWithin = [letters[at - 1], letters[at + 1]].some(beside => /[a-z]/.test(beside?.sign ?? ''))
    return { sign: likelySign(letter, line, isWithin), x: letter.x, sure: letter.sure }
  })
  return levelsOf(runs, line).reduce((read, bars) => withLevel(read, bars, line), likely)
}

/** An O is nearly as wide as it is high, a zero of no usual font; those between tell nothing. */
function withRoundSign(letter: Inked): Inked {
  const { sign, runs, top, foot } = letter
  if (!/[O0]/.test(sign) || runs.length !== 1) return letter
  const [[x0, , x1]] = runs as [Box]
  const shape = (x1 - x0) / (foot - top)
  return { ...letter, sign: shape > 0.86 && shape < 1.2 ? 'O' : shape < 0.74 ? '0' : sign }
}

/** Where the letters of a phrase reach to: capitals, small ones, and all that have no tail. */
interface Line {
  capital: number
  small?: number
  foot: number
}

function lineOf(letters: readonly Inked[]): Line | undefined {
  const median = (some: RegExp, edge: 'top' | 'foot') => {
    const all = letters.filter(({ sign, runs }) => runs.length > 0 && some.test(sign)).map(letter => letter[edge])
    return all.sort((a, b) => a - b)[all.length >> 1]
  }
  const foot = median(/[A-PR-Za-fhik-or-xz\d]/, 'foot')
  const capital = median(/[ABDEFGHKLMNPRTbdfhkl1-9]/, 'top')
  const small = median(/[aemnr]/, 'top')
  if (foot === undefined || capital === undefined) return undefined
  return { capital, foot, ...(small !== undefined && small > capital && { small }) }
}

/** `isWithin`: a small letter stands beside it. */
function likelySign({ sign, top, foot, runs }: Inked, line: Line, isWithin: boolean): string {
  const height = line.foot - line.capital
  if (runs.length === 0) return sign
  if (/[cosuvwxz]/i.test(sign)) {
    const isCapital = top < (line.capital + (line.small ?? line.capital + 0.25 * height)) / 2
    // The dots of "ü" reach up as well.
    if (isCapital && isWithin && /[ou]/.test(sign)) return sign
    return isCapital ? sign.toUpperCase() : sign.toLowerCase()
  }
  if (/[.,;]/.test(sign)) {
    if (sign === ';' && top < line.foot - height / 2) return sign
    const below = (foot - line.foot) / height
    return below > 0.1 || sign === ';' ? ',' : below < 0.04 ? '.' : sign
  }
  return sign
}

/** "II" and "III" alone, as in "Level II": the engine takes them for one letter, or for none. */
function levelsOf(runs: readonly Box[], { capital, foot }: Line): Box[][] {
  const height = foot - capital
  const isBar = ([x0, y0, x1, y1]: Box) => x1 - x0 < 0.24 * height && y1 - y0 > 0.85 * height
  const words: Box[][] = []
  for (const [at, run] of runs.entries()) {
    if (at > 0 && run[0] - runs[at - 1]![2] < 0.3 * height) words.at(-1)!.push(run)
    else words.push([run])
  }
  return words.filter(word => word.length > 1 && word.length < 4 && word.every(isBar))
}

function withLevel(letters: readonly Letter[], bars: readonly Box[], { capital, foot }: Line): Letter[] {
  const [from, to] = [bars[0]![0], bars.at(-1)![2]]
  const edge = 0.35 * (foot - capital)
  const before = letters.filter(({ x }) => x < from - edge)
  const after = letters.filter(({ x }) => x > to + edge)
  return [...before, ...bars.map(([x0, , x1]) => ({ sign: 'I', x: (x0 + x1) / 2, sure: 1 })), ...after]
}

/** Columns with ink that stand together belong to the letter whose middle is nearest. */
function withInk(runs: readonly Box[], box: Box, letters: readonly Letter[]): Inked[] {
  const inked = letters.map((letter): Inked => ({ ...letter, runs: [], top: box[3], foot: box[1] }))
  const signs = inked.filter(({ sign }) => sign !== ' ')
  for (const run of runs) {
    const within = signs.filter(({ x }) => x >= run[0] && x <= run[2])
    // Letters that touch tell nothing.
    if (within.length > 1) continue
    const middle = (run[0] + run[2]) / 2
    const own =
      within[0] ?? signs.reduce((a, b) => (Math.abs(a.x - middle) < Math.abs(b.x - middle) ? a : b), signs[0]!)
    if (!own || Math.abs(own.x - middle) > 0.3 * (box[3] - box[1])) continue
    own.runs.push(run)
    own.top = Math.min(own.top, run[1])
    own.foot = Math.max(own.foot, run[3])
  }
  return inked
}

/** What reaches into the box from the lines above and below is left out. */
function inkRuns({ width, height, grey }: GreyPicture, [left, top, right, foot]: Box): Box[] {
  const runs: Box[] = []
  const [y0, y1] = [Math.max(0, Math.round(top)), Math.min(height, Math.round(foot))]
  let run: Box | undefined
  for (let x = Math.max(0, Math.round(left)); x < Math.min(width, right); x++) {
    let [first, last] = [y1, y0]
    for (let y = y0; y < y1; y++)
      if (grey[y * width + x]! < INK) {
        first = Math.min(first, y)
        last = Math.max(last, y + 1)
      }
    if (first >= last) run = undefined
    else if (run) run.splice(0, 4, run[0], Math.min(run[1], first), x + 1, Math.max(run[3], last))
    else {
      run = [x, first, x + 1, last]
      runs.push(run)
    }
  }
  return runs
}
