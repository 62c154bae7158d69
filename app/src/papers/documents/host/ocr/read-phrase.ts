// Reads the letters of a phrase, each with its place.
import type { Box } from '../../common/drawn-page.ts'
import { type GreyPicture, shadeAt } from './page-picture.ts'
import { readModel, SIGNS } from './phrase-models.ts'

export interface Letter {
  sign: string
  /** Its middle, in pixels of the picture. */
  x: number
  /** 0 to 1. */
  sure: number
}

const HEIGHT = 48
/** As the pictures from which the model learned. In a narrower one "VT" becomes "S", and "Z9" becomes "29". */
const LEAST_WIDTH = 320

/** What papers of this trade hold, with what stands for it in the model's own letters. */
const ALLOWED = new Map(
  SIGNS.flatMap((sign, at): [number, string][] => {
    const plain = sign === '×' ? 'x' : sign.normalize('NFKC')
    return /^(?:[\x20-\x7e°±≤≥µØäüÜéè√]|°[CF])$/.test(plain) ? [[at, plain]] : []
  }),
)
/** The places of "x", "X" and "×" among the model's letters, which are hard to tell apart where one stands alone. */
const ALIKE = Map.groupBy(ALLOWED.keys(), at => ALLOWED.get(at)!.toLowerCase())
/** With less, the model sees something else. */
const LEAST = 0.2

export async function readPhrase(picture: GreyPicture, box: Box): Promise<Letter[]> {
  const enlarged = HEIGHT / (box[3] - box[1])
  const width = Math.max(LEAST_WIDTH, Math.ceil((box[2] - box[0]) * enlarged))
  const { values, sizes } = await readModel(cut(picture, box, enlarged, width), width, HEIGHT)
  const [, steps = 0, signs = 0] = sizes
  const letters: Letter[] = []
  let last = ''
  for (let step = 0; step < steps; step++) {
    const chances = values.subarray(step * signs, (step + 1) * signs)
    const sign = chances[0]! < 0.5 ? likeliest(chances) : ''
    if (sign && !isSameLetter(last, sign)) {
      const sure = ALIKE.get(sign.toLowerCase())!.reduce((sum, at) => sum + chances[at]!, 0)
      letters.push({ sign, x: box[0] + ((step + 0.5) * width) / steps / enlarged, sure })
    }
    last = sign
  }
  return letters
}

/** Two steps in a row without a gap between them see one letter, even if they take it for different ones. */
const isSameLetter = (last: string, sign: string): boolean =>
  last.toLowerCase() === sign.toLowerCase() || /^[Il1|]{2}$/.test(last + sign)

/** Nothing where the model sees none of the allowed signs. */
function likeliest(chances: Float32Array): string {
  let [sign, most] = ['', LEAST]
  for (const [at, allowed] of ALLOWED)
    if (chances[at]! > most) {
      sign = allowed
      most = chances[at]!
    }
  return sign
}

/** The phrase as the model takes it. */
function cut({ width, height, grey }: GreyPicture, [x0, y0, x1]: Box, enlarged: number, wide: number): Float32Array {
  const size = wide * HEIGHT
  const picture = new Float32Array(3 * size)
  const end = Math.min(wide, Math.ceil((x1 - x0) * enlarged))
  const clamp = (value: number, side: number) => Math.min(Math.max(0, value), side - 1.001)
  for (let row = 0; row < HEIGHT; row++) {
    const y = clamp(y0 + (row + 0.5) / enlarged - 0.5, height)
    for (let column = 0; column < end; column++) {
      const x = clamp(x0 + (column + 0.5) / enlarged - 0.5, width)
      picture[row * wide + column] = shadeAt(grey, width, x, y) / 127.5 - 1
    }
  }
  picture.copyWithin(size, 0, size)
  picture.copyWithin(2 * size, 0, size)
  return picture
}
