// Pipe sizes as drawings write them: in inches, or DN in millimetres.
import { npsOfDn } from '../../welding/common/pipe-sizes.ts'

/** 6, 1.5, 1 1/2, 1-1/2, 3/4. */
export const SIZE = String.raw`(?:\d{1,2}[\s-]+)?\d/\d{1,2}|\d+(?:\.\d+)?`

/** One size, or two for what joins them: 8 X 4. */
export const SIZE_CELL = new RegExp(
  String.raw`^(?:DN\s*)?(${SIZE})\s*["”″]?(?:\s*[X×]\s*(?:DN\s*)?(?:${SIZE})\s*["”″]?)?$`,
  'i',
)

/** NPS as a number; nothing for what is no pipe's size. */
export function sizeNumber(text: string): number | undefined {
  if (/^\s*DN/i.test(text)) return npsOfDn(text)
  const [, whole, fraction, over, plain] =
    /^\s*(?:(?:(\d{1,2})[\s-]*)?(\d)\/(\d{1,2})|(\d+(?:\.\d+)?))/.exec(text) ?? []
  const size = fraction ? Number(whole ?? 0) + Number(fraction) / Number(over) : Number(plain)
  return size > 0 && size < 200 ? size : undefined
}

/** Whether sizes without a unit are DN: there is no pipe of 25, 80 or 150 inches. */
export const areMetric = (sizes: string[]): boolean => sizes.some(size => /^(?:15|25|50|65|80|90|\d{3,4})\b/.test(size))
