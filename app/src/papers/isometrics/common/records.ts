// What is read off an isometric drawing, and what a weld map project keeps of it.
// Sizes are NPS as a number (1.5 for 1 1/2"), places are page points (drawn-page.ts).
import type { Point, Segment } from '../../documents/common/drawn-page.ts'

/** A shop weld, a field weld, or a field-fit weld, whose pipe is cut to length on site. */
export type JointKind = 'Shop' | 'FW' | 'FFW'

/** What marked the joint on the sheet: a weld dot, a numbered bubble, or a label that points at the pipe. */
export type JointSource = 'dot' | 'bubble' | 'label'

export interface DetectedJoint {
  /** Centre of its mark. */
  pt: Point
  /** Radius of its mark. */
  r: number
  source: JointSource
  kind: JointKind
  /** Where a bubble's leader meets the pipe. */
  at?: Point
  /** The weld number drawn on the sheet. */
  existing?: string
  /** The FW or FFW tag that points at it, as drawn. */
  tag?: string
  size: number | null
  sizeSure: boolean
  /** Why the size is not sure. */
  sizeNote?: string
  /** The large end of a reducer. */
  reducerEnd?: boolean
  hold?: boolean
  holdNote?: string
  /** The drawing on which the pipe goes on from here. */
  tieIn?: string
}

/** What one sheet shows. */
export interface Detection {
  mode: 'dots' | 'bubbles'
  /** How the pipe is drawn: as a wide line, as filled shapes, or as a band of strokes. Empty when none was found. */
  format: '' | 'stroked' | 'solid-fill' | 'one-pen'
  pipeWidth: number | null
  /** In the order in which a welder walking the pipe meets them. */
  joints: DetectedJoint[]
  /** Ascending. */
  sizesOnSheet: number[]
  warnings: string[]
  /** Centre lines of the pipe, breaks at valves and fittings bridged. */
  pipe: Segment[]
  /** Where the pipe ends on this sheet. */
  ends: Point[]
  /** A cover, an index, notes or a plan. */
  notIso: boolean
  hasBom: boolean
  sizeLabels: { text: string; size: number; traced: boolean }[]
}

/** How offices write what the engine looks for. Patterns ignore case. */
export interface DetectionProfile {
  mode: 'auto' | 'dots' | 'bubbles'
  fwPattern: string
  ffwPattern: string
  /** A weld number in a bubble. */
  bubblePattern: string
  holdPattern: string
  /** A line number; its first group is the size. */
  linePattern: string
  /** A size written beside the pipe. */
  npdPattern: string
  /** The widest break in the pipe that is bridged, in points. */
  gap: number
  /** Upper and lower line of a weld label in two lines. */
  weldLabelPrefix: string
  weldLabelNumber: string
  weldLabelOneLine: string
}

/** One row of the bill of materials. */
export interface BomItem {
  /** Its number on the drawing. */
  mark: string
  /** As printed, without the inch mark. */
  size: string
  sizeNum: number
  desc: string
  qty: string
  pipe: boolean
}

/** One row of the list of cut pipe pieces. */
export interface CutPiece {
  piece: string
  size: string
  /** As printed: 1'-3 1/4", or millimetres. */
  length: string
  /** A figure of it may be misread. */
  check?: boolean
}

/** One page of an isometric, read for the weld log. Pages that could not be read have only the first five. */
export interface IsoSheet {
  /** From 1. */
  page: number
  iso: boolean
  /** Has lines and text; false for a scan. */
  vector: boolean
  welds: IsoWeld[]
  warnings: string[]
  format?: Detection['format']
  drawing?: string
  revision?: string
  /** "1 of 3" */
  sheet?: string
  line?: string
  sizes?: number[]
}

export interface IsoWeld {
  /** Its place, as parts of the width and the height of the page. */
  at: Point
  /** The weld number drawn on the sheet. */
  drawn: string
  tag: string
  kind: JointKind
  size: number | null
  sizeSure: boolean
  hold: boolean
  tieIn: string
  note: string
}
