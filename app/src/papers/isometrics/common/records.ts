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

/** A package of isometrics whose welds are numbered and mapped. */
export interface WeldMapProject {
  id: string
  name: string
  /** ISO date and time. */
  created: string
  settings: WeldMapSettings
  /** In the order of the package. */
  drawings: WeldMapDrawing[]
}

export interface WeldMapSettings {
  client: string
  clientContact: string
  clientEmail: string
  projectName: string
  owner: string
  site: string
  engineer: string
  /** Holds for drawings that name none. */
  system: string
  code: string
  /** Holds for drawings that name none. */
  material: string
  /** Holds for joints that name none. */
  jointType: string
  /** Columns for the field records of a welder or of a fusion operator. */
  recordColumns: 'weld' | 'fusion' | 'none'
  weldPrefix: string
  weldDigits: number
  weldStart: number
  /** With tokens such as {short} and {n2}. */
  clientTemplate: string
  /** What {short} leaves out of the drawing number. */
  shortStrip: string
  /** Second line of each tag on the map. */
  mapLine2: string
  /** Of the tags, in points. */
  fontSize: number
  /** Largest radius of a joint's circle, in points. */
  circle: number
  /** Joint 1 of a sheet is its field-fit weld where it has one. */
  startAtFFW: boolean
  spoolPrefix: string
  spoolDigits: number
  spoolStart: number
  packageNo: string
  rev: string
  status: string
  preparedBy: string
  footer: string
  company: string
  /** A PNG for the cover sheet. */
  logoPath?: string
  profile: DetectionProfile
}

/** One sheet of a package. */
export interface WeldMapDrawing {
  id: string
  /** Path of the stored copy. */
  file: string
  fileName: string
  /** From 0. */
  page: number
  number: string
  rev: string
  /** "2 of 4" */
  sheetLabel: string
  sheetNo?: string
  width: number
  height: number
  /** In weld order. */
  joints: WeldMapJoint[]
  warnings: string[]
  vector: boolean
  /** Left out of the package; absent until somebody or the engine decided. */
  excluded?: boolean
  autoExcluded?: boolean
  line?: string
  /** The first line number of each pipe size. */
  lineBySize?: Record<string, string>
  system?: string
  material?: string
  mode?: Detection['mode']
  format?: Detection['format']
  sizes?: number[]
  /** ISO date and time. */
  analysedAt?: string
  materialsReadAt?: string
  bom?: BomItem[]
  cuts?: CutPiece[]
  /** Spool of each item and cut piece that somebody assigned, by its mark. */
  bomSpool?: Record<string, string>
  cutSpool?: Record<string, string>
  /** Spool names typed for the sheet. */
  spools?: string[]
}

export type WeldMapStatus = 'Open' | 'Fused' | 'Welded' | 'Accepted' | 'Rejected' | 'Cut out'

export interface WeldMapJoint {
  id: string
  pt: Point
  kind: JointKind
  tag: string
  size: number | null
  sizeSure: boolean
  sizeNote: string
  sizeConfirmed?: boolean
  hold?: boolean
  holdNote?: string
  tieIn?: string
  existing?: string
  source?: JointSource
  /** Placed by a person, or by AI assist. */
  manual?: boolean
  ai?: boolean
  /** Of AI assist, 0 to 1. */
  confidence?: number
  /** Kept so that it can come back; skipped everywhere. */
  deleted?: boolean
  /** Numbers that somebody typed in place of the counted ones. */
  weldNoOverride?: string
  clientIdOverride?: string
  /** Absent: open. */
  status?: WeldMapStatus
  jointType?: string
  line?: string
  notes?: string
  spool?: string
  /** Typed by hand. */
  spoolManual?: boolean
  /** A new spool starts here. */
  spoolBreak?: boolean
}
