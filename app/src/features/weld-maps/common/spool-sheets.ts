// What the shop needs to make each spool: its welds, and the pipe and fittings of the sheets that it is drawn on.
import type { BomItem, CutPiece } from '../../../papers/isometrics/common/records.ts'
import { nominalSize } from '../../../trade/pipe-sizes.ts'
import type { WeldMapDrawing, WeldMapProject } from './records.ts'
import { cutsFor, isField, materialsFor, type Spool, spoolList, type ToConfirm } from './spools.ts'
import type { NumberedRow } from './weld-numbers.ts'

/** With the number of the drawing that lists it. */
type FromSheet<Item> = ToConfirm<Item> & { drawing: string }

export interface SpoolSheet extends Spool {
  drawings: Pick<WeldMapDrawing, 'id' | 'number' | 'rev' | 'sheetLabel'>[]
  /** Pipe is among them where no list says how it is cut. */
  materials: FromSheet<BomItem>[]
  cuts: FromSheet<CutPiece & { desc: string }>[]
  /** Material was read on its sheets, though perhaps all of it for other spools. */
  hasBom: boolean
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
      materials: from((drawing, ...spools) => {
        return materialsFor(drawing, ...spools).filter(item => !(item.pipe && isCut(item, drawing)))
      }),
      cuts: from((drawing, ...spools) => {
        const pipeOf = (cut: CutPiece) => drawing.bom?.find(item => item.pipe && isOfSize(item, cut))
        return cutsFor(drawing, ...spools).map(cut => ({ ...cut, desc: pipeOf(cut)?.desc ?? 'Pipe' }))
      }),
      hasBom: drawings.some(({ bom = [], cuts = [] }) => bom.length + cuts.length > 0),
      shared: held.some(({ names }) => names.length > 1),
    }
  })
}

/** 1 1/2 in one list is 1-1/2 in the other. */
const isOfSize = (one: { size: string }, other: { size: string }): boolean =>
  nominalSize(one.size) === nominalSize(other.size)

/** Where the lists write sizes that have nothing in common, such as DN in one alone, nothing tells which pipe is left. */
function isCut(pipe: BomItem, { bom = [], cuts = [] }: WeldMapDrawing): boolean {
  const isComparable =
    cuts.every(({ size }) => size) && cuts.some(cut => bom.some(item => item.pipe && isOfSize(item, cut)))
  return isComparable ? cuts.some(cut => isOfSize(cut, pipe)) : cuts.length > 0
}
