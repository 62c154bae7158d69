// Marks up sheets on the background threads, several at a time.
import { inBackground } from '../../../base/kernel/host/background.ts'
import type { WeldMapDrawing, WeldMapProject } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import type { SheetTag } from './mark-sheet.ts'

export const { markSheet: markInBackground } = inBackground<typeof import('./mark-sheet.ts')>(
  import.meta.resolve('./mark-sheet.ts'),
)

export interface SheetMap {
  /** A PDF with this sheet alone. */
  bytes: Uint8Array
  /** Its place in the file that it came from, from 0. */
  page: number
}

/** The weld map that goes with the spools of a sheet: its tags name them. */
export async function mapBytesFor(
  { settings }: Pick<WeldMapProject, 'settings'>,
  drawing: WeldMapDrawing,
  rows: NumberedRow[],
): Promise<SheetMap> {
  const tags = rows.filter(({ drawingId }) => drawingId === drawing.id).map(row => tagOf(row, row.spool || row.label2))
  const { bytes } = await markInBackground(drawing, tags, settings)
  return { bytes, page: drawing.page }
}

/** The lines of a joint's tag: its number, what the second line shows, and whether it is on hold. */
export const tagOf = ({ id, pt, kind, weldNo, hold }: NumberedRow, second: string): SheetTag => ({
  id,
  pt,
  kind,
  lines: [weldNo, second, hold ? 'HOLD' : ''].filter(Boolean),
})

/** As many sheets as there are threads. */
export const AT_A_TIME = 4
