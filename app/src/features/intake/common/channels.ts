// What the intake of documents asks of the host.
import type { ReadDocument } from '../../../papers/readers/document.ts'
import type { DocumentKind } from '../../../papers/readers/kinds/document-kind.ts'

export interface KeptFile {
  /** Its name. */
  file: string
  /** Path of the copy in the documents folder. */
  stored: string
}

/** A document as it was read, and what it is; without a kind nobody can tell. */
export interface SortedDocument extends ReadDocument {
  stored: string
  kind: DocumentKind | ''
  /** Scanned pages that were too many, or could not be recognised. */
  unread?: number
}

interface PickRequest {
  /** Under which the copies are kept: "nde". */
  kind: string
  title: string
  /** Ends of the files' names. */
  extensions: string[]
}

export interface IntakeChannels {
  /** Asks for files and keeps copies of them. */
  'documents:pick': (request: PickRequest) => KeptFile[] | null
  /** Reads a kept file; what went wrong stands in its `error`. `progress` shows until it is read. */
  'documents:read': (kept: KeptFile, progress: string) => SortedDocument
}
