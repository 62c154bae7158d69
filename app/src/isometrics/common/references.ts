// Notes that name other drawings: their line numbers and drawing numbers are not those of this sheet.
import type { TextRun } from './drawn-page.ts'

const REFERENCE = /^(?:CONT|CONTINUED|CONN|CONNECT|CONNECTED)\b\.?|^(?:MATCH|SEE)\b/i

/** The note itself, or a text right under one. */
export function isReference(run: TextRun, runs: TextRun[]): boolean {
  if (REFERENCE.test(run.str.trim())) return true
  return runs.some(
    note =>
      note !== run &&
      note.y1 - run.y0 <= 2 &&
      run.y0 - note.y1 < 14 &&
      note.x0 - 4 < run.x1 &&
      run.x0 < note.x1 + 4 &&
      REFERENCE.test(note.str.trim()),
  )
}
