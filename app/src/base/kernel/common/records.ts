// What the kernel itself keeps: the projects, and which of them is open.

/** ISO day text, "2026-05-01", or empty. Days are compared as text. */
export type Day = string

export interface Project {
  id: string
  name: string
  client: string
  site: string
  created: Day
}

export interface Database {
  /** Always 1: older data is completed when it is loaded, never converted by steps. */
  version: number
  projects: Project[]
  currentProjectId: string
}

export type Severity = 'critical' | 'high' | 'medium' | 'info'

/** One sheet of a workbook. */
export interface Sheet {
  name: string
  rows: SheetRow[]
  /** Widths of its columns in characters; without them they suit their texts. */
  widths?: readonly number[]
  /** Columns in which nothing stands are left out. */
  onlyFilled?: true
}

/** Thousands of rows can be worked out while they are written, one after the other. */
export type ExportedSheet = Omit<Sheet, 'rows'> & { rows: Iterable<SheetRow> }

/** From column heading to value. */
export type SheetRow = Record<string, string | number | boolean | null | undefined>

/** One finding of the QC checks, whichever feature makes it. */
export interface QcFlag {
  severity: Severity
  /** A short area name shown before the message: "WPS", "Welder", "NDE %". */
  category: string
  message: string
  weldId?: string
  weldNo?: string
  stamp?: string
  /** Key of the NDE lot concerned. */
  lot?: string
  /** The screen that deals with the finding; one of a weld leads to that weld, several of a group here. */
  view?: string
  /** The action that opens the one record that it is about, and the record's id. */
  opens?: readonly [action: string, id: string]
  /** Flags that share a group show as one line when there are several… */
  group?: string
  /** …and this is that line, with {n} where the count goes. */
  groupMsg?: string
  /** …which leads there, in place of the first flag's weld. */
  groupTo?: Pick<QcFlag, 'lot' | 'view'>
  /** Concerns several welds, and leads to none of them, even alone. */
  spansWelds?: true
}
