// The project as JSON text. What is written of a sheet is kept until somebody changes the sheet: so a package of 300
// sheets is saved as quickly as one sheet.
import { pause } from '../../../base/kernel/window/steps.ts'
import type { WeldMapDrawing, WeldMapProject } from '../common/records.ts'

const texts = new WeakMap<WeldMapDrawing, Blob>()

/** Whoever moves the drawing meanwhile notices nothing. */
const SLICE_MS = 4

export async function written({ drawings, ...facts }: WeldMapProject): Promise<Blob[]> {
  let end = performance.now() + SLICE_MS
  for (const sheet of drawings) {
    if (texts.has(sheet)) continue
    texts.set(sheet, new Blob([JSON.stringify(sheet)]))
    if (performance.now() < end) continue
    await pause()
    end = performance.now() + SLICE_MS
  }
  const comma = new Blob([','])
  const sheets = drawings.flatMap(sheet => [comma, texts.get(sheet)!]).slice(1)
  return [new Blob([JSON.stringify(facts).slice(0, -1), ',"drawings":[']), ...sheets, new Blob([']}'])]
}
