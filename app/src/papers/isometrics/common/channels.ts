// What the window asks about isometric drawings.
import type { IsoSheet } from './records.ts'

export interface IsometricChannels {
  /**
   * Reads the welds off stored PDFs, a record for each page. Why a page could not be read stands among its warnings.
   * Null for what is no stored PDF.
   */
  'iso:read': (stored: string[]) => (IsoSheet[] | null)[]
}
