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

// biome-ignore lint/suspicious/noEmptyInterface: the frame pushes no notice yet; features add theirs
export interface AppNotices {}

export interface AppQuestions {
  /** Before the window closes: write what is not saved yet; false when that failed. */
  'save-now': () => boolean
  /** That failed: whether the user closes the window all the same, and loses the last changes. */
  'close-unsaved': () => boolean
}
