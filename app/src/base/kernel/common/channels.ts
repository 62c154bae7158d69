// The channels of the frame itself: the data file, backups, and what only the operating system can do.
// Each feature adds its own in `channels.ts` beside the floors.
import type { ClosingQuestions, WrittenJson } from '../../desktop/common/bridge.ts'
import type { Database } from './records.ts'

export interface AppChannels {
  'db:load': () => Database | null
  /** Fails when another computer has written the data file since: `db:other` tells when. */
  'db:save': (db: WrittenJson) => true
  /** What the last load made up for; null when the data file was sound. */
  'db:damaged': () => DamagedFile | null
  /** The state before the last save, when the data file itself is gone. */
  'db:copy': () => SavedState | null
  /** When another computer wrote the data file, since this one last read or wrote it. */
  'db:other': () => Time | null
  /** Lets the next save go over what the other computer wrote, which stays in a dated file. */
  'db:replace-other': () => void
  /** Keeps a state that is about to be replaced in a dated file beside the data file. Answers its path. */
  'db:keep': (db: WrittenJson) => string
  'db:location': () => string
  'db:reveal': () => void
  'backup:save': (db: WrittenJson) => string | null
  /** The `SavedState` in lines, as `backup-lines.ts` writes them. */
  'backup:open': () => Uint8Array<ArrayBuffer> | null
  'app:version': () => string
  'open:web': (address: string) => void
  /** A stored document, by its path in the documents folder; false when it is not there. */
  'doc:open': (stored: string) => boolean
  'doc:reveal': (stored: string) => boolean
  /** The folder of all stored documents; null while there are none. */
  'doc:location': () => string | null
  /** Asks for a file and keeps a copy among the documents of its kind; null when the user cancels. */
  'doc:attach': (kind: string) => AttachedFile | null
  'doc:attach-several': (kind: string) => AttachedFile[]
  /** Ends the long work that the window shows. */
  'working:cancel': () => void
}

interface AttachedFile {
  /** The file's own name. */
  name: string
  stored: string
}

/** ISO text with date and time. */
type Time = string

export interface SavedState {
  /** The file's own name. */
  file: string
  saved: Time
  /** Whatever the file holds: the window looks whether it is a database. */
  data: unknown
}

export interface DamagedFile {
  file: string
  /** The name under which it stays, beside the data file. */
  kept: string
  /** When the state was saved that is shown in its place. */
  shown: Time
}

/** What the host asks the main window. Features add their own as they add channels. */
export interface AppQuestions extends ClosingQuestions {}

export interface AppNotices {
  /** What the host is busy with, such as writing a workbook; empty when it is done. */
  working: (what: string, canCancel: boolean) => void
  /** What the user must know, though the window's request may have gone well. */
  failed: (sentence: string) => void
}
