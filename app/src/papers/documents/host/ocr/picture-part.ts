// Cuts a part out of a picture.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'

/** With the pixels that the box touches. */
export function partOf({ width, height, grey, scale }: GreyPicture, box: Box): GreyPicture {
  const [x0, y0] = [Math.max(0, Math.floor(box[0])), Math.max(0, Math.floor(box[1]))]
  const [x1, y1] = [Math.min(width, Math.ceil(box[2])), Math.min(height, Math.ceil(box[3]))]
  const part = new Uint8Array((x1 - x0) * (y1 - y0))
  for (let y = y0; y < y1; y++) part.set(grey.subarray(y * width + x0, y * width + x1), (y - y0) * (x1 - x0))
  return { width: x1 - x0, height: y1 - y0, grey: part, scale }
}

const DARK = 140
/** In points: room around the ink, which helps to find letters. */
const ROOM = 8

/** Without the blank margins, which take time; nothing for a blank page. */
export function inkedPart({ width, height, grey, scale }: GreyPicture): Box | undefined {
  const [rows, columns] = [new Uint32Array(height), new Uint32Array(width)]
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      if (grey[y * width + x]! < DARK) {
        rows[y]!++
        columns[x]!++
      }
  // A speck has less than the stroke of a letter.
  const hasInk = (dots: number) => dots > scale / 2
  const [left, top] = [columns.findIndex(hasInk), rows.findIndex(hasInk)]
  if (left < 0 || top < 0) return undefined
  const room = Math.ceil(ROOM * scale)
  const [right, foot] = [columns.findLastIndex(hasInk) + room, rows.findLastIndex(hasInk) + room]
  return [Math.max(0, left - room), Math.max(0, top - room), Math.min(width, right), Math.min(height, foot)]
}
