// The joints of a weld map as they go to the weld log, and what the user should know of them first.
import { sheetKey } from '../../../trade/weld-key.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weldIdentity } from '../../welding/common/weld-identity.ts'
import type { JointNumbers, WeldMapDrawing, WeldMapSettings } from './records.ts'
import { type NumberedRow, printedNo } from './weld-numbers.ts'

export type NumberKind = NonNullable<WeldMapSettings['qmsNumberBy']>

type Taken = 'clientId' | 'drawing' | 'sheet' | 'system' | 'spool' | 'size' | 'material' | 'jointType' | 'line'

export interface HandOffRow extends Pick<NumberedRow, Taken | 'id' | 'shopField' | 'notes' | 'hold'> {
  /** As the log is to have it. */
  weldNo: string
  /** By which the log knows it, where it is to have the new number. */
  sentAs?: string
  /** The builder's own. */
  tolvexNo: string
  /** On the drawing. */
  printedNo: string
  /** On the drawing, as parts of the page's width and height. */
  isoPlace: [x: number, y: number]
}

export interface HandOff {
  /** Id of the project whose weld log the user was shown. */
  to: string
  /** Name of the weld map. */
  from: string
  numberBy: NumberKind
  rows: HandOffRow[]
}

/** Empty when the joint has none of that kind. */
export const numberOf = (row: NumberedRow, kind: NumberKind): string =>
  (kind === 'epcId' ? printedNo(row) : row[kind]).trim()

/** A joint without a number of the chosen kind goes by the builder's own. */
export function handOffRows(
  rows: readonly NumberedRow[],
  numberBy: NumberKind,
  drawings: readonly Pick<WeldMapDrawing, 'id' | 'width' | 'height'>[],
): HandOffRow[] {
  const sizes = new Map(drawings.map(({ id, width, height }) => [id, [width, height] as const]))
  return rows.map(row => {
    const { id, weldNo, clientId, drawing, sheet, system, spool, size, material, jointType, line } = row
    const { shopField, notes, hold, pt } = row
    const [width, height] = sizes.get(row.drawingId)!
    return {
      ...{ id, clientId, drawing, sheet, system, spool, size, material, jointType, line, shopField, notes, hold },
      weldNo: numberOf(row, numberBy) || weldNo,
      tolvexNo: weldNo,
      printedNo: printedNo(row),
      isoPlace: [part(pt[0], width), part(pt[1], height)],
    }
  })
}

const part = (length: number, whole: number): number => Number((length / whole).toFixed(4))

/** Joints that would be one weld with another, since they share its sheet and number. */
export const countShared = (rows: readonly HandOffRow[]): number =>
  [...Map.groupBy(rows, keyOf).values()].filter(({ length }) => length > 1).flat().length

export const keyOf = (weld: Pick<WeldRecord, 'drawing' | 'weldNo' | 'sheet'>): string =>
  `${weldIdentity(weld)} ${sheetKey(weld.sheet)}`

/** Joints that others know by the numbers that they had when they last left the builder, as "W-012 → W-013". */
export const renumberedSince = (
  rows: readonly Pick<HandOffRow, 'id' | 'weldNo'>[],
  sent: JointNumbers = {},
): string[] => rows.flatMap(({ id, weldNo }) => (sent[id] && sent[id] !== weldNo ? `${sent[id]} → ${weldNo}` : []))
