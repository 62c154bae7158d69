// What the shop needs to make each spool: its welds, and the pipe and fittings of the sheets that it is drawn on.
import type { BomItem, CutPiece } from '../../../papers/isometrics/common/records.ts'
import type { WeldMapDrawing, WeldMapProject } from './records.ts'
import { cutsFor, isField, materialsFor, type Spool, spoolList, type ToConfirm } from './spools.ts'
import type { NumberedRow } from './weld-numbers.ts'

/** With the number of the drawing that lists it. */
type FromSheet<Item> = ToConfirm<Item> & { drawing: string }

export interface SpoolSheet extends Spool {
  drawings: Pick<WeldMapDrawing, 'id' | 'number' | 'rev' | 'sheetLabel'>[]
  materials: FromSheet<BomItem>[]
  cuts: FromSheet<CutPiece>[]
  /** One of its sheets holds other spools too. */
  shared: boolean
}

export function spoolSheets(project: WeldMapProject, rows: NumberedRow[]): SpoolSheet[] {
  const spools = spoolList(project, rows)
  // What is welded in the field alone is no part of the spool's material.
  const holds = ({ rows }: Spool, id: string) => rows.some(row => row.drawingId === id && !isField(row.kind))
  return spools.map(spool => {
    const drawings = spool.drawingIds.map(id => project.drawings.find(drawing => drawing.id === id)!)
    const held = drawings
      .filter(({ id }) => holds(spool, id))
      .map(drawing => ({
        drawing,
        names: spools.filter(other => holds(other, drawing.id)).map(({ spool }) => spool),
      }))
    const from = <Item>(list: (drawing: WeldMapDrawing, spool: string, spoolsOnSheet: string[]) => Item[]) =>
      held.flatMap(({ drawing, names }) =>
        list(drawing, spool.spool, names).map(item => ({ ...item, drawing: drawing.number })),
      )
    return {
      ...spool,
      drawings: drawings.map(({ id, number, rev, sheetLabel }) => ({ id, number, rev, sheetLabel })),
      materials: from(materialsFor),
      cuts: from(cutsFor),
      shared: held.some(({ names }) => names.length > 1),
    }
  })
}
