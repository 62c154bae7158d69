// Headings of sections, and titles of the clauses below them.
import { asksInWords } from './cues.ts'

export interface Heading {
  num: string
  title: string
}

/** "5 WELDING", "5.0 Welding", "Section 5 – Welding", "PART 3 – EXECUTION", "1.05.00 WELDING", not "5.1 Welding". */
const HEADING =
  /^(?:(?:SECTION|PART|ARTICLE|CHAPTER)\s+|(?:Section|Part|Chapter)\s+(?=\d{1,2}\s?[-–—:]\s))?(\d{1,2}(?:(?:\.\d\d)*\.00)?)(?:\.0)?\.?\s?[-–—:]?\s+([A-Z][\w ,&/'’()–-]{2,80})$/

const SMALL_WORD = /^(?:and|of|the|for|to|in|on|or|by|with|a)$/

export function isHeading(line: string): Heading | undefined {
  const [, num, title = ''] = HEADING.exec(line) ?? []
  const text = title.trim()
  return num && !asksInWords(text) && isCapitalised(text) ? { num, title: text } : undefined
}

/** In capitals, or at most seven words with a capital each. */
function isCapitalised(title: string): boolean {
  const words = title.split(' ')
  return (
    title === title.toUpperCase() ||
    (words.length <= 7 && words.every(word => /^[A-Z(&]/.test(word) || SMALL_WORD.test(word)))
  )
}

/** "Appendix A – Report Forms": what follows belongs to none of the clauses before it. */
export const isAppendix = (line: string): boolean =>
  /^(?:appendix|annex(?:ure)?|attachment|exhibit)[\s-][A-Z\d]{1,3}\b(?:\.\s(?=[A-Z]))?[^.;]{0,100}$/i.test(line) &&
  !asksInWords(line)

/** What stands below is about that class alone: "PIPING CLASS A1A" */
export const isClassTitle = (line: string): boolean =>
  /^(?:line|pipe|piping) (?:class|spec(?:ification)?)\s?:?\s(?=\S*\d)[A-Z\d-]{2,9}$/i.test(line)

/** A line of capitals that stands by itself: "RADIOGRAPHIC EXAMINATION", "HOLD POINT 2A". */
export const isTitleInCapitals = (line: string): boolean =>
  /^[A-Z][A-Z ,&/'’()–-]{5,80}$|^(?:HOLD|WITNESS) POINT [\dA-Z.]{1,5}$/.test(line) && !asksInWords(line)
