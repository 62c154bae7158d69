// Numbers the welds of a weld map project, each with all that weld log, map and cut sheet say of it.
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import type { JointKind } from '../../../papers/isometrics/common/records.ts'
import type { WeldMapDrawing, WeldMapJoint, WeldMapProject, WeldMapSettings, WeldMapStatus } from './records.ts'

/** One joint of the package. Texts that nobody gave are empty. */
export interface NumberedRow {
  /** Of its joint. */
  id: string
  drawingId: string
  /** Continuous across the package. */
  weldNo: string
  /** Made of the drawing number; begins again on each sheet. */
  clientId: string
  /** Second line of its tag on the map. */
  label2: string
  /** As drawn on the sheet. */
  epcId: string
  drawing: string
  rev: string
  sheet: string
  /** Place on its sheet, from 1. */
  n: number
  system: string
  spool: string
  line: string
  size: number | ''
  material: string
  jointType: string
  shopField: 'Shop' | 'Field' | 'Field fit'
  kind: JointKind
  status: WeldMapStatus | 'HOLD'
  hold: boolean
  notes: string
  pt: Point
  /** Somebody has to look at it. */
  check: boolean
}

/** The joints of all sheets in the package, in its order. */
export function numbered({ settings, drawings }: Pick<WeldMapProject, 'settings' | 'drawings'>): NumberedRow[] {
  let seq = firstNumber(settings)
  return drawings.flatMap(drawing => {
    const rows = numberedSheet(drawing, settings, seq)
    seq += rows.length
    return rows
  })
}

export const firstNumber = ({ weldStart }: WeldMapSettings): number => Number(weldStart) || 1

export const runningNo = ({ weldPrefix, weldDigits }: WeldMapSettings, seq: number): string =>
  weldPrefix + pad(seq, Number(weldDigits) || 3)

/** What counts on a sheet: none, where it is left out of the package. */
export const liveJoints = ({ excluded, joints }: WeldMapDrawing): WeldMapJoint[] =>
  excluded ? [] : joints.filter(({ deleted }) => !deleted)

/** The joints of one sheet, the first of which has the running number `first`. */
export const numberedSheet = (drawing: WeldMapDrawing, settings: WeldMapSettings, first: number): NumberedRow[] =>
  liveJoints(drawing).map((joint, at) => {
    const n = at + 1
    const seq = first + at
    const values = { ...drawingTokens(drawing, settings.shortStrip), n, n2: pad(n, 2), n3: pad(n, 3), seq }
    const clientId = joint.clientIdOverride || fill(settings.clientTemplate, values)
    return {
      id: joint.id,
      drawingId: drawing.id,
      weldNo: joint.weldNoOverride || runningNo(settings, seq),
      clientId,
      label2: fill(settings.mapLine2, { ...values, client: clientId }),
      epcId: joint.tag || joint.existing || '',
      drawing: drawing.number,
      rev: drawing.rev || '',
      sheet: drawing.sheetLabel || '1 of 1',
      n,
      system: drawing.system || settings.system || '',
      spool: joint.spool || '',
      line: joint.line || drawing.lineBySize?.[String(joint.size)] || drawing.line || onlyLine(drawing),
      size: joint.size || '',
      material: drawing.material || settings.material || '',
      jointType: joint.jointType || settings.jointType || '',
      shopField: SHOP_FIELD[joint.kind] ?? 'Shop',
      kind: joint.kind,
      status: joint.hold ? 'HOLD' : joint.status || 'Open',
      hold: Boolean(joint.hold),
      notes: notesOf(joint),
      pt: joint.pt,
      check: needsCheck(joint),
    }
  })

/** Somebody has to look at it: at its size, at what AI assist placed, or at a HOLD that stands on the drawing. */
export const needsCheck = (joint: WeldMapJoint): boolean => isSizeOpen(joint) || Boolean(joint.ai || joint.holdNote)

/** Branches belong to the line of their sheet, where that names one alone. */
function onlyLine({ lineBySize = {} }: WeldMapDrawing): string {
  const [line = '', ...others] = Object.values(lineBySize)
  return others.length ? '' : line
}

/** What a template can say of a drawing. */
export function drawingTokens({ number, sheetNo, sheetLabel }: WeldMapDrawing, shortStrip: string) {
  return {
    drawing: number,
    short: shortStrip ? number.replaceAll(shortStrip, '') : number,
    sheet: sheetNo || (/\d+/.exec(sheetLabel ?? '')?.[0] ?? ''),
  }
}

/** The number on the drawing. "FW" alone says what weld it is, and not which. */
export const printedNo = ({ epcId }: Pick<NumberedRow, 'epcId'>): string => (/^[FSW.\s]*$/i.test(epcId) ? '' : epcId)

/** Puts values in place of tokens such as {n2}. A token without a value stays as it is written. */
export const fill = (template: string | undefined, values: Record<string, string | number>): string =>
  (template ?? '').replace(/\{(\w+)\}/g, (token, name) => String(Object.hasOwn(values, name) ? values[name] : token))

export const pad = (number: number, width: number): string => String(number).padStart(width, '0')

const SHOP_FIELD: Record<JointKind, NumberedRow['shopField']> = { Shop: 'Shop', FW: 'Field', FFW: 'Field fit' }

const isSizeOpen = ({ sizeSure, sizeConfirmed }: WeldMapJoint): boolean => !(sizeSure || sizeConfirmed)

const notesOf = (joint: WeldMapJoint): string =>
  [
    joint.notes,
    joint.tieIn && `Tie-in to ${joint.tieIn}`,
    joint.hold && (joint.holdNote ? `HOLD (${joint.holdNote})` : 'HOLD'),
    joint.kind === 'FFW' && 'Field fit weld',
    isSizeOpen(joint) && joint.sizeNote && `Size: ${joint.sizeNote}`,
    joint.ai && 'Placed by AI assist — confirm',
  ]
    .filter(Boolean)
    .join('; ')
