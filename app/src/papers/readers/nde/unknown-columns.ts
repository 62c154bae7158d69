// Tells whether an accept is that of the weld, in a row of which nobody knows what its columns hold.
import { isAnswer, isDate, isName } from '../cell-kinds.ts'
import { statedInWords } from './results.ts'
import { isTickOrAnswer } from './ticks.ts'

/**
 * "ok   ok   none   V" tells of undercut and porosity as well, and before "crack 4 mm" an accept may be that of the
 * surface, while the weld's own result is blank.
 */
export function isOfWeld(cells: readonly string[]): boolean {
  const accepts = cells.filter(isOwnAccept)
  const isChecklist = new Set(accepts.map(cell => cell.toLowerCase())).size < accepts.length
  const behind = cells.slice(cells.lastIndexOf(accepts.at(-1)!) + 1)
  return !isChecklist && !cells.some(isTickOrAnswer) && !behind.some(isFinding)
}

/** "surface OK" is a remark, but "No defects – acceptable" is meant of the weld. */
export const isOwnAccept = (cell: string): boolean =>
  /^(?:no (?:\w+ ){1,4}[–,;:-] ?acc|acc(?!eptance)|sat|pass|ok|good|compl|conf|meet|\[x|☒|☑)/i.test(cell) &&
  statedInWords(cell) === 'Accept'

const isFinding = (cell: string) =>
  /\p{L}{2}/u.test(cell) && !isAnswer(cell) && !isName(cell) && !isDate(cell) && !PERSON.test(cell)

/** "J. Doe" */
const PERSON = /^\p{Lu}[\p{L}.]* ?\p{Lu}[\p{L}.-]+$/u
