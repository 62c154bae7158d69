// A weld map: the package of isometrics, its numbering, and the joints that were found and checked.
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import type {
  BomItem,
  CutPiece,
  Detection,
  DetectionProfile,
  JointKind,
  JointSource,
} from '../../../papers/isometrics/common/records.ts'

declare module '../../welding/common/records.ts' {
  interface WeldRecord {
    /** Name of the weld map that the weld came from. */
    wmProject?: string
    /** What else brought it into the log. */
    source?: string
  }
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
  /** When it was last saved: ISO date and time. */
  updated?: string
  /** Of the last package: its folder, and how many joints it holds. */
  lastExport?: { at: string; dir: string; rows: number; numbers?: JointNumbers }
  lastCutSheets?: { at: string; pdf: string; numbers?: JointNumbers }
  /** The last time that joints went to a weld log: whose it was, and how many. */
  lastQmsSend?: {
    at: string
    to: string
    rows: number
    numbers?: JointNumbers
  }
  /** When the client was last asked to rate the job. */
  ratingRequested?: string
  /** Other programs may add to them, in the project's file. */
  aiDrafts?: WeldMapAiDraft[]
}

/** The weld number of each joint when it left the builder, by its id. */
export type JointNumbers = Readonly<Record<string, string>>

/** A change of a joint that somebody's AI proposes. */
export interface WeldMapAiDraft {
  id: string
  status: 'pending' | 'approved' | 'rejected'
  /** When: ISO date and time. */
  decided?: string
  jointId?: string
  weldNo?: string
  /** New values by the name of the joint's field. */
  change?: Record<string, unknown>
  reason?: string
  by?: string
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
  /** The number by which the weld log knows the joints. */
  qmsNumberBy?: 'weldNo' | 'clientId' | 'epcId'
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
