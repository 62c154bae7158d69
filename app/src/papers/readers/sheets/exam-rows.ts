// A log may have a line for each examination of a weld, and the weld itself on the first of them only.
import { fold } from '../cell-kinds.ts'
import { inEnglish } from './headings.ts'

const WELD = /^(?:(?:field|shop) )?(?:weld|joint|jt|seam)\b\.?(?: ?(?:no\b\.?|number|#|id))?$/i
const METHOD = /\b(?:nd[et]|exam\w*|inspection|test)? ?(?:method|type)$|^nd[et]$/i
const RESULT = /\bresult|\bacc|\bstatus/i

/** `rows`, each of a weld's further lines with what its first one says of the weld. */
export function withWelds(headers: readonly string[], rows: unknown[][]): unknown[][] {
  const names = headers.map(inEnglish)
  const [weld, result] = [WELD, RESULT].map(label => names.findIndex(name => label.test(name))) as [number, number]
  const method = names.findLastIndex((name, at) => METHOD.test(name) && at < result)
  const isFurther = (row: unknown[]) => fold(row[weld]) === '' && fold(row[method]) !== '' && fold(row[result]) !== ''
  // Where the first has no weld, its name stands beside the middle of its lines: nobody can tell then whose they are.
  if (weld < 0 || method <= weld || !rows.some(isFurther) || isFurther(rows[0]!)) return rows
  const ofExams = new Set(rows.filter(isFurther).flatMap(row => row.flatMap((cell, at) => (fold(cell) ? at : []))))
  let first: unknown[] = []
  return rows.map(row => {
    if (!isFurther(row)) first = row
    return row === first ? row : headers.map((_, at) => (ofExams.has(at) ? row[at] : first[at]))
  })
}
