// Tells the title block above a table from the names of groups of columns, which stand there as well.
import { fold, isDate, isName } from './cell-kinds.ts'
import { dateLike } from './dates.ts'

/** "Weld log", "Lomond Ltd", "Page 2": no label of a column, but "Report No." and "Log date" are. */
export const isTitle = (text: string): boolean =>
  /\b(?:reports?|record|log|sheet|certificate|(?:map|weld|summary) table|ltd|limited|inc|llc|gmbh|page)\b(?! ?(?:no|n[uo]m|#|date|ref))(?<!^(?:report|sheet|page))/i.test(
    text,
  )

/** "Date 2026-03-12", "Report No. RT-0417" and "Isometric 6-PG-40" are labels with their values; "March 2026" heads a column. */
export const holdsValue = (text: string): boolean =>
  dateLike(text) !== '' ||
  (/ (?!20\d\d$)\S*\d{3}\S*$/.test(text) && !IMPERFECTION.test(text)) ||
  /\b(?:no|number)\b\.? (?=\S*[a-z])(?=\S*\d)\S+$/i.test(text) ||
  OF_ALL_ROWS.test(text)

/** "Porosity 2011", "Root 504/515": the numbers that ISO 6520 gives them. */
const IMPERFECTION = /^(?!report|order|job)\p{L}[\p{L}. ]{3,} (?:(?:[1-36]0\d|20[12]\d|40\d\d?|5\d\d\d?)(?:\/|$))+$/iu

/** What a log is of stands once above it. */
const OF_ALL_ROWS =
  /^(?:iso(?:metric)?|drawing|dwg|(?:line |pip(?:e|ing) )?class|line|project|job|unit|area|system|spool|sheet|page|rev(?:ision)?|issue)\b\.? (?:no\b\.? ?)?(?=\S*\d)\S+(?: (?:sheet|sht|sh|page)\b\.? ?\d+)?(?: of \d+)?$/i

/** Whether a row of a workbook has a log's title, or labels with their values: no names of groups. */
export function isTitleBlock(row: readonly unknown[]): boolean {
  const cells = row.map(fold)
  return cells.some((text, at) => {
    const next = cells[at + 1] ?? ''
    const isCode = /\d.*\d/.test(text) && !/%/.test(text) && isName(text)
    const isField = OF_PROJECT.test(text) || (PARTY.test(text) && next !== '' && !PARTY.test(next))
    return isField || isCode || isDate(text) || /:/.test(text) || isTitle(text) || holdsValue(text)
  })
}

const OF_PROJECT = /^(?:project|job|contract|location|site|plant|facility)\b/i

/** Each may have a group of columns for his signature. */
const PARTY = /^(?:client|customer|owner|purchaser|(?:sub-?)?contractor|tpi|third party)\b/i
