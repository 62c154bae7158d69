// Finds the point of ".13", which both OCR engines drop.
import type { Word } from './recognise.ts'

const DARK = 128

export const isDecimal = (text: string) => /^\d{1,4}$/.test(text)

/** It stands alone before the word, or within its box. */
export function startsWithPoint(grey: Uint8Array, width: number, { x0, y0, y1 }: Word['bbox']): boolean {
  const height = y1 - y0
  const foot = Math.round(y1 - height * 0.3)
  const hasInk = (x: number, from: number, to: number) => {
    for (let y = from; y < to; y++) if (grey[y * width + x]! < DARK) return true
    return false
  }
  /** Columns of pixels: blank ones before the point, its own, and blank ones behind it. */
  let [before, point, behind] = [0, 0, 0]
  for (let x = Math.max(0, Math.round(x0 - height * 0.8)); x < x0 + height * 0.7; x++) {
    if (hasInk(x, y0, foot)) {
      if (x >= x0 - 1) return behind > 0
      ;[before, point, behind] = [0, 0, 0]
    } else if (hasInk(x, foot, y1 + 1)) {
      // A 2 or 5 begins with its foot, too: only behind a blank column it is another sign.
      if (behind > 0 && x >= x0 - 1) return true
      if (behind > 0) [before, point, behind] = [behind, 0, 0]
      point = point > 0 || before > height * 0.2 ? point + 1 : 0
    } else if (point > 0) behind++
    else before++
  }
  return false
}
