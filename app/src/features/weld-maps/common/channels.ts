// What passes between the host and the Weld Map builder, which has a window of its own.
import type { ClosingQuestions } from '../../../base/desktop/common/bridge.ts'
import type { AppChannels, AppNotices } from '../../../base/kernel/common/channels.ts'
import type { JointKind } from '../../../papers/isometrics/common/records.ts'
import type { ExportedCutSheets, ExportedPackage } from './exported.ts'
import type { HandOff } from './hand-off.ts'
import type { OwnWeldLog } from './own-weld-log.ts'
import type { WeldMapAiDraft, WeldMapDrawing, WeldMapProject, WeldMapSettings } from './records.ts'
import type { CheckResult } from './weld-log-check.ts'
import type { WeldLogFile } from './weld-log-table.ts'

/** Asked of the main window, whose open project has the weld log. */
export interface WeldMapQuestions {
  'weld-log:target': () => LogTarget
  'weld-log:rows': () => OwnWeldLog
  /** Answers what is said of it, or fails with a sentence. */
  'weld-log:take': (handOff: HandOff) => string
}

export interface LogTarget {
  id: string
  name: string
  /** How many are in its log. */
  welds: number
}

/** For the main window. */
export interface WeldMapChannels {
  /** Brings the builder to the front, or opens it. */
  'weldmap:open': () => void
}

/**
 * For the builder's own window, which holds the open project: what the host reads off a sheet comes back as that sheet
 * alone, so that it replaces nothing that was changed meanwhile.
 */
export interface BuilderChannels extends Pick<AppChannels, 'app:version' | 'open:web' | 'working:cancel'> {
  /** The latest first. */
  'wm:project:list': () => ProjectSummary[]
  'wm:project:create': (name: string) => WeldMapProject
  'wm:project:load': (id: string) => WeldMapProject
  /** Answers the proposals that another program has added to the file since. */
  'wm:project:save': (project: WeldMapProject) => WeldMapAiDraft[]
  'wm:project:delete': (id: string) => void
  'wm:project:duplicate': (id: string) => WeldMapProject
  /** None when the user cancels. */
  'wm:iso:pick': () => string[]
  /** Keeps a copy of a PDF in the project, and answers its sheets, whose joints are still to be found. */
  'wm:iso:add': (project: string, file: string) => WeldMapDrawing[]
  'wm:iso:detect': (drawing: WeldMapDrawing, settings: WeldMapSettings) => WeldMapDrawing
  /** Numbers the joints along the pipe, from the given one or the usual start. */
  'wm:iso:reorder': (drawing: WeldMapDrawing, settings: WeldMapSettings, startJointId?: string) => WeldMapDrawing
  'wm:iso:ai-merge': (
    drawing: WeldMapDrawing,
    reading: AiReading,
    width: number,
    height: number,
  ) => { drawing: WeldMapDrawing; added: number }
  /** The sheet as it was when its bill of materials cannot be read. */
  'wm:iso:materials': (drawing: WeldMapDrawing) => WeldMapDrawing
  /** Nothing while the main window is closed. */
  'wm:qms:target': () => LogTarget | null
  'wm:qms:log': () => OwnWeldLog | null
  'wm:qms:send': (handOff: HandOff) => string
  /** Asks for a folder, and writes the package into one of its own there. Null when the user cancels, as below. */
  'wm:export:run': (project: WeldMapProject) => ExportedPackage | null
  /** Beside the last package; without one it asks for a folder. */
  'wm:cutsheets:export': (project: WeldMapProject) => (ExportedCutSheets & { read: ReadMaterials[] }) | null
  'wm:log:pick': () => WeldLogFile | null
  /** Answers the file. */
  'wm:check:export': (result: CheckResult, names: { project: string; source: string }) => string | null
  'wm:assist:status': () => AssistStatus
  'wm:assist:configure': (change: AssistChange) => AssistStatus
  /** Sends a PNG in Base64 to the user's AI account. */
  'wm:assist:read': (picture: { pngBase64: string; width: number; height: number }) => AiReading
  'wm:prefs:get': () => BuilderPrefs
  'wm:prefs:set': (change: BuilderPrefs) => BuilderPrefs
  /** Writes an unsent e-mail, beside the papers that it is about, and opens it in the user's mail program. */
  'wm:mail:draft': (letter: Letter) => { eml: string }
  /** With the program that the user set for it. */
  'wm:open:path': (file: string) => void
  'wm:open:folder': (file: string) => void
}

export type BuilderNotices = Pick<AppNotices, 'working' | 'failed'>

export type BuilderQuestions = ClosingQuestions

/** The bill of materials of a sheet, which nobody had read before. */
export type ReadMaterials = Pick<WeldMapDrawing, 'id' | 'bom' | 'cuts' | 'materialsReadAt'>

/** One entry in the list of projects. */
export interface ProjectSummary {
  id: string
  name: string
  client: string
  drawings: number
  /** On the sheets of the package. */
  joints: number
  updated: string
  /** Proposals that wait for a decision. */
  drafts: number
}

/** What AI assist read off a picture of the sheet. Places are pixels. */
export interface AiReading {
  joints: { x: number; y: number; kind: JointKind; tag: string; size: number | null; confidence: number }[]
  drawing: { number: string; rev: string; sheet: string; lineNumbers: string[]; material: string; system: string }
}

/** What the next request for a rating begins with. */
export interface BuilderPrefs {
  reviewLink?: string
  signature?: string
}

export interface Letter {
  to: string
  subject: string
  body: string
  folder?: string
}

/** Of the AI account that reads scanned sheets. */
export interface AssistStatus {
  provider: string
  model: string
  hasKey: boolean
  providers: { key: string; name: string; model: string }[]
}

export interface AssistChange {
  provider?: string
  /** Empty: the provider's usual one. */
  model?: string
  /** Empty: the one that is saved stays. */
  key?: string
  clearKey?: boolean
}
