// Reads the letters of a phrase, each with its place.
import type { Box } from '../common/drawn-page.ts'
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
/** A single figure in a narrower picture becomes another sign. */
const LEAST_WIDTH = 96

/** What papers of this trade hold, with what stands for it in the model's own letters. */
const ALLOWED = new Map(
  SIGNS.flatMap((sign, at): [number, string][] => {
    const plain = sign.normalize('NFKC')
    return /^[\x20-\x7e°±≤≥µØäüÜéè√]$/.test(plain) ? [[at, plain]] : sign === '' ? [[at, '']] : []
  }),
)

export async function readPhrase(picture: GreyPicture, box: Box): Promise<Letter[]> {
  const enlarged = HEIGHT / (box[3] - box[1])
  const width = Math.max(LEAST_WIDTH, Math.ceil((box[2] - box[0]) * enlarged))
  const { values, sizes } = await readModel(cut(picture, box, enlarged, width), width, HEIGHT)
  const [, steps = 0, signs = 0] = sizes
  const letters: Letter[] = []
  let last = 0
  for (let step = 0; step < steps; step++) {
    let best = 0
    for (const at of ALLOWED.keys()) if (values[step * signs + at]! > values[step * signs + best]!) best = at
    const sign = ALLOWED.get(best)!
    if (best !== last && sign)
      letters.push({
        sign,
        x: box[0] + ((step + 0.5) * width) / steps / enlarged,
        sure: values[step * signs + best]!,
      })
    last = best
  }
  return letters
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
