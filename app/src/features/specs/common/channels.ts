// What the screens of specifications and codes ask of the host.
import type { ParsedSpec } from './records.ts'

export interface SpecFile {
  /** Its name. */
  file: string
  /** Path of the copy in the documents folder. */
  stored: string
  /** Pages parted by form feeds. */
  text?: string | null
  /** Pages that are pictures: their words were recognised, with the errors that come with it. */
  scans?: number[]
  /** Why it could not be read; empty otherwise. */
  error?: string
}

export interface SpecChannels {
  /** Asks for files, keeps copies and reads their text. */
  'specs:pick': () => SpecFile[] | null
  /** Reads a document that is kept already, such as a dropped one, as specifications need it. */
  'specs:read': (kept: Pick<SpecFile, 'file' | 'stored'>) => SpecFile
  /** Works out the requirements of a text, beside the window. */
  'specs:parse': (text: string) => ParsedSpec
  /** A file to share changes of the code library between computers. Answers its path. */
  'library:save': (library: object) => string | null
  /** Whatever the chosen file holds: the window looks whether it is a code library. */
  'library:open': () => unknown
}
