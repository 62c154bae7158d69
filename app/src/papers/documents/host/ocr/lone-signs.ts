// Ticks and dashes that stand alone in a cell. The engine takes a tick for another sign, or for none.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'

const INK = 170
/** In points. */
const [LEAST, MOST] = [2, 16]

export function loneSign(picture: GreyPicture, box: Box): '✓' | '-' | undefined {
  const ink = inkIn(picture, box)
  if (!ink) return undefined
  const [x0, y0, x1, y1] = ink
  const [wide, high] = [(x1 - x0) / picture.scale, (y1 - y0) / picture.scale]
  if (wide < LEAST || wide > MOST || high > MOST) return undefined
  if (high < wide / 2.2) return '-'
  return high > LEAST && high < 2 * wide && isTick(picture, ink) ? '✓' : undefined
}

/** The long arm comes down from the top right, alone, to a foot at the left that is wider than a stroke. */
function isTick({ width, grey }: GreyPicture, [x0, y0, x1, y1]: Box): boolean {
  const wide = x1 - x0
  /** Where the ink of a row begins and ends, in parts of the sign. */
  const rows = Array.from({ length: y1 - y0 }, (_, at) => {
    const row = grey.subarray((y0 + at) * width + x0, (y0 + at) * width + x1)
    return { from: row.findIndex(isInk) / wide, to: (row.findLastIndex(isInk) + 1) / wide }
  })
  const [upper, lower] = [rows.slice(0, rows.length / 2), rows.slice(rows.length * 0.55)]
  return (
    upper.every(({ from }) => from > 0.35) &&
    rows.slice(rows.length * 0.75).every(({ to }) => to < 0.75) &&
    lower.some(({ from, to }) => from < 0.2 && to - from > 0.38)
  )
}

const isInk = (shade: number): boolean => shade < INK

function inkIn({ width, height, grey }: GreyPicture, [left, top, right, foot]: Box): Box | undefined {
  const ink: Box = [width, height, 0, 0]
  for (let y = Math.max(0, Math.floor(top)); y < Math.min(height, foot); y++)
    for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++)
      if (isInk(grey[y * width + x]!)) {
        ink[0] = Math.min(ink[0], x)
        ink[1] = Math.min(ink[1], y)
        ink[2] = Math.max(ink[2], x + 1)
        ink[3] = Math.max(ink[3], y + 1)
      }
  return ink[0] < ink[2] ? ink : undefined
}
