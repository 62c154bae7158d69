// What the screens of inspection and test plans ask of the host.
import type { Sheet } from '../../../base/kernel/common/records.ts'

export interface IssueRequest {
  to: string
  cc: string
  subject: string
  body: string
  /** Name of the folder that keeps what was sent. */
  folder: string
  pdf: { name: string; html: string }
  workbook: { name: string; sheets: Sheet[]; project: string; client: string }
}

export interface IssuedFiles {
  /** Full path of the draft. */
  eml: string
  /** Where all of it lies, relative to the documents folder. */
  dir: string
  files: string[]
}

export interface MarkupFile {
  file: string
  sheets: Pick<Sheet, 'name' | 'rows'>[]
}

export interface ItpChannels {
  /** Writes the plan as PDF and workbook, with an e-mail that holds both, and opens the e-mail. */
  'itp:issue': (request: IssueRequest) => IssuedFiles
  /** Asks for the workbook that the client returned, or reads the one that came with an e-mail. */
  'itp:markup': (stored?: string) => MarkupFile | null
}
