// The channels of the frame itself: the data file, backups, and what only the operating system can do.
import type { Database } from '../../database.ts'

export interface AppChannels {
  'db:load': () => Database | null
  'db:save': (db: Database) => true
  'db:location': () => string
  'db:reveal': () => void
  'backup:save': (db: Database) => string | null
  /** Whatever the chosen file holds: the window looks whether it is a backup. */
  'backup:open': () => unknown
  'app:version': () => string
  'open:web': (address: string) => void
  /** A stored document, by its path in the documents folder; false when it is not there. */
  'doc:open': (stored: string) => boolean
  'doc:reveal': (stored: string) => boolean
}

export interface AppNotices {
  /** What the host is busy with, such as writing a workbook; empty when it is done. */
  working: (what: string) => void
}

/** What the page of every window answers. */
export interface ClosingQuestions {
  /** Before the window closes: write what is not saved yet; false when that failed. */
  'save-now': () => boolean
  /** That failed: whether the user closes the window all the same, and loses the last changes. */
  'close-unsaved': () => boolean
}
