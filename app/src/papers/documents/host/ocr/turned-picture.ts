// A picture turned clockwise by quarters.
import type { GreyPicture } from './page-picture.ts'

/**
 * Each call turns once and counts down, so quarters must be a whole number from 0 up.
 */
export function turned(picture: GreyPicture, quarters: number): GreyPicture {
  if (quarters === 0) return picture
  const { width, height, grey, scale } = picture
  const next = new Uint8Array(grey.length)
  // The top left pixel of a 3 by 2 picture goes to index 1, the top right.
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) next[x * height + (height - 1 - y)] = grey[y * width + x]!
  return turned({ width: height, height: width, grey: next, scale }, quarters - 1)
}
