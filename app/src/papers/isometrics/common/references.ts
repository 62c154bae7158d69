// Notes that name other drawings: their line numbers and drawing numbers are not those of this sheet.
import type { TextRun } from '../../documents/common/drawn-page.ts'

const REFERENCE = /^(?:FOR\s+)?(?:CONT(?:['’]?D|INUED|INUATION)?|CONN(?:ECT(?:ED|ION)?)?|MATCH|SEE|TIE-?\s?IN)\b/i

/** Tells of a text whether it is such a note, or stands right under one. */
export function referencesIn(runs: TextRun[]): (run: TextRun) => boolean {
  const notes = runs.filter(({ str }) => REFERENCE.test(str.trim()))
  const isUnder = (run: TextRun, note: TextRun) =>
    note.y1 - run.y0 <= 2 && run.y0 - note.y1 < 14 && note.x0 - 4 < run.x1 && run.x0 < note.x1 + 4
  return run => notes.some(note => note === run || isUnder(run, note))
}
