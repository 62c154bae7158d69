// The percentages of welds that a sentence wants examined, each with its own words: "Butt welds shall receive
// 10% RT and socket welds 100% PT" sets two.
import { methodsIn } from './nde-words.ts'
import { plainNumbers } from './numbers.ts'

export interface Percentage {
  pct: number
  /** What the sentence says with this percentage. */
  words: string
}

/** Not the 25% of "1.25% chromium". */
const PERCENTAGE = /(?<![\d.,])(\d{1,3})\s?%/g

/** Percentages of something else. */
const OTHER_SUBJECT =
  /repair rate|\bcoupons?\b|\b(?:test|examination|sample) pieces?\b|\blaminations?\b|\b(?:castings?|forgings?)\b|reserves? the right|\bchanged from\b|\bmay replace\b|\bmay be (?:replaced|released|omitted)\b|\bwaived?\b|\b(?:on|at) the (?:request|discretion|option) of\b|\bcosts? of\b/i
/** Examinations of other things, which may stand beside those of welds. */
const OTHER_EXAMINATION = /hardness|\bPMI\b|positive material/i
const OF_SOMETHING_ELSE =
  /^(?:\s(?:or|and)\s(?:more|less|greater|above|over))?(?:\sof)?\s(?:the\s|its\s|a\s|any\s)?(?:(?!when|where|if|for|welds?\b|joints?\b)[\w-]+\s){0,3}?(?:wall|thickness|SMYS|yield|strength|stress|pressure|MOP|MAOP|MAWP|diameter|radius|width|density|humidity|elongation|oxygen|chromium|nickel|molybdenum|carbon(?! steel)|ferrite|moisture|overlap|sensitivity|argon|spares?|radiographs|films?|reports?|records|NDE reports)(?![\w-])/i
const SOMETHING_ELSE_IS =
  /(?:stress|strength|yield|pressure|humidity|elongation|sensitivity|density|moisture|ferrite|content|overlap)(?:\s(?:level|of|at|by|to|is|be|shall|not|or|above|over|below|exceed\w*|equal|greater|less|more|than|least|a|minimum|maximum)){1,8}\s$/i
/** "Undercut up to 5%", "when more than 4% need repair"; but "not less than 10%" and "over 100% of its length" are extents. */
const LIMIT =
  /(?:\b(?:more|greater|higher) than|(?<!\bno[tr]?\s)\b(?:less|lower) than|\b(?:above|below|beyond|under|up to|exceed\w*|limited to|maximum(?: of)?)|\bover(?= (?!100)))\s\d+\s?%$/i

/** "100% by PT": no welds are named beside it. */
export const isWithoutWelds = (words: string): boolean =>
  /^\d+\s?%(?:[\s/.,]|(?:by|radiography|volumetric|surface|examination|[RUMP]T|MPI|[DL]?P[TI])\b)*$/.test(words)

/** "Where 100% radiography is specified, …", "If more than 5% of the welds fail", "For 100% RT classes, …" */
const CONDITION = /\b(?:[Ww]here|[Ww]hen|[Ii]f|[Uu]nless)\s(?:\w+\s){0,3}$|(?:^|[.;]\s)For\s$/

/** After a reject more welds are examined; that is not the extent that a lot starts with. */
const AFTER_REJECT = /\breject|\bfail(?:s|ed|ure|ing)?\b|\bdefective\b|\badditional\b(?! to\b)|\bincreas/i

/** "Full radiography", "fully radiographed" */
const FULL = /\bfull(?:y)?\s(?=(?:radiograph|x-?ray|ultrason))(\w+)/gi

/** "Radiographed over their full length", where no percentage says of how many */
const FULL_LENGTH =
  /^([^%]*\b)((?:radiographed|x-rayed)\s(?:for|over|along|in)\s(?:its|their|the)\s(?:full|entire|whole)\s(?:length|circumference)[^%]*)$/i

/** "All butt welds shall be radiographed.", and nothing more that would limit it */
const ALL_WELDS =
  /^((?:[^%:;]*:\s)?(?:all|every|each)\s[^%:;,]*\b(?:welds?|joints?|seams?)\b[^%:;,]*?\b(?:be|are|is|gets?)\s)((?:fully\s)?(?:radiographed|x-rayed|shot|ultrasonically tested|(?:dye |liquid )?penetrant tested|magnetic particle tested))\.?$/i

/** "Line class A1: 10%; line class C1: full" */
const FULL_ALONE = /(?<=:\s?)full(?=[.,;]|$)/gi

export function percentages(sentence: string): Percentage[] {
  const text = plainNumbers(sentence)
    .replace(FULL, '100% $1')
    .replace(FULL_LENGTH, '$1100% $2')
    .replace(ALL_WELDS, '$1100% $2')
    .replace(FULL_ALONE, '100%')
  if (OTHER_SUBJECT.test(text)) return []
  const matches = Array.from(text.matchAll(PERCENTAGE))
  const reject = text.search(AFTER_REJECT)
  const found: Percentage[] = []
  let start = 0
  for (const [at, { 0: written, 1: pct, index }] of matches.entries()) {
    const after = index + written.length
    // What stands before "90% of the flange rating" is a condition of the next percentage.
    if (!isOfWelds(text.slice(Math.max(0, index - 200), index), written, text.slice(after, after + 200))) continue
    const end = borderOf(text, after, matches[at + 1]?.index)
    const words = text
      .slice(start, end)
      .replace(/,?(?: shall be)? (?:increased|raised) to\s*$/, '')
      .replace(/^[\s,;]+(?:(?:and|plus)\s)?|[\s,;]+$/g, '')
    start = end
    const isAfterReject = reject >= 0 && (reject < index || at === matches.length - 1)
    const isOfOther = OTHER_EXAMINATION.test(words)
    if (!isAfterReject && !isOfOther && Number(pct) <= 100) found.push({ pct: Number(pct), words })
  }
  return found
}

const isOfWelds = (before: string, written: string, after: string): boolean =>
  !OF_SOMETHING_ELSE.test(after) &&
  !LIMIT.test(before + written) &&
  ![SOMETHING_ELSE_IS, CONDITION].some(words => words.test(before))

/** Where the words of one percentage end and those of the next begin. */
function borderOf(text: string, from: number, to: number | undefined): number {
  if (to === undefined) return text.length
  const between = text.slice(from, to)
  // "5% in line classes A1, B1 and 10% in line class C1"
  const last = between.lastIndexOf(' and ')
  if (last >= 0 && between.slice(last + 5).trim() === '') return from + last
  const mark = Math.max(between.lastIndexOf(';'), between.lastIndexOf(', '), between.lastIndexOf(' + '))
  if (mark >= 0) return from + mark
  // "10% RT and socket and fillet welds 100% PT"
  return last < 0 ? to : from + between.indexOf(' and ')
}

/** "10% of butt welds are radiographed" asks for something without a "shall". */
export const isExtent = (sentence: string): boolean =>
  (methodsIn(sentence) !== '' || /examin|inspect/i.test(sentence)) && percentages(sentence).length > 0
