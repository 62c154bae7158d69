// Turns the words of an NDE report into a weld's result. Which words count in a report is told here;
// what they mean is decided where a weld log's words are read, so that both always agree.
import type { ExamResult } from '../../welding/common/records.ts'
import { normResult } from '../../welding/common/results.ts'
import { fold } from '../cell-kinds.ts'
import { tickedChoices } from './choices.ts'

/**
 * What is written where a result stands. "Retake": the film must be shot again, which says nothing of the weld.
 * "Unclear": something else; until a person has looked, the weld is not accepted.
 */
export type Verdict = ExamResult | 'Retake' | 'Unclear'

const ACCEPT =
  'no (?:recordable|rejectable|relevant|reportable) (?:indications?|defects?|discontinuit(?:y|ies))|acc|accpt|acpt|accept|accepted|acceptable|sat|satisfactory|pass|passed|ok|nri|good'
const REJECT = 'rej|reject|rejects|rejected|rejectable|unsat|unsatisfactory|unacceptable|fail|fails|failed'

/** Each with the words around it that turn its meaning: "not acceptable", "to be repaired", "accepted after repair". */
const RESULT_WORDS = new RegExp(
  `(?:\\b(?:not?|non|never|cannot|to|be|failed to)[ -](?:\\w+ ){0,2})?\\b(?:` +
    `(?:${ACCEPT})\\b(?:(?: after| following| -)? \\(?repair(?:ed)?\\b)?|(?:${REJECT}|repair|repairs|repaired)\\b)`,
  'gi',
)

/** What has the look of a result and is none. */
const NO_RESULT = new RegExp(
  [
    // Printed choices: "accepted/rejected" with the wrong word to be struck out, boxes without a tick.
    '\\bacc\\w*\\.? ?/ ?rej\\w*',
    '\\ba ?/ ?r\\b',
    '\\bpass ?/ ?fail\\b',
    '[□☐] ?(?:conditionally )?\\w+',
    '\\b(?:root|hot|fill|filler|cap|cover|weld|first|second|last|\\d(?:st|nd|rd|th)) pass\\b',
    '\\bno (?:\\w+ )?repairs?\\b',
    '\\b(?:accepted|rejected) by\\b',
    '\\b(?:film|side|type|method|class|grade|gr|group|view|rev|section|part|point|zone)\\.? [a-z]\\b',
  ].join('|'),
  'gi',
)

/** The result that the text gives; empty when it gives none. Of an accept and a reject word, the later one holds. */
export const resultOf = (text: unknown): ExamResult => resultInWords(text) || loneLetter(plainWords(text))

/** In remarks a letter alone is none: R is also a rounded indication. */
export function resultInWords(text: unknown): ExamResult {
  const plain = plainWords(text)
  const words = Array.from(plain.matchAll(RESULT_WORDS), found => found[0])
  const results = words.map(normResult)
  if (!words.length || results.at(-1) === 'Reject') return results.at(-1) ?? ''
  if (words.some(word => /repair/i.test(word))) return normResult(words.join(', '))
  if (results.indexOf('Accept') < results.lastIndexOf('Reject')) return 'Reject'
  const isReshotAfterRepair = /\bR\d*\b/.test(plain) && /\bre-?(?:shot|test)/i.test(plain)
  return isReshotAfterRepair ? 'Repaired - Accept' : 'Accept'
}

/** What was seen: "NRI", "no defects found". It accepts a weld where it stands for the result. */
const SEEN =
  /\bnrd\b|\bnad\b|\bnsd\b|\bnsi\b|\bndd\b|\bndf\b|\bno (?:significant |visible |surface )?(?:defects?|indications?|discontinuit(?:y|ies))(?: (?:found|noted|observed|detected|seen))?\b/gi

/** What offices write in place of accept and reject. */
const OTHER_WORDS: [RegExp, string][] = [
  [/\b(un|non)-? ?(?=acc|sat)/gi, 'un'],
  [
    /\b(?:do(?:es)?|did) ?n(?:o|['’])t (?:fully )?(?:comply|conform|meet|satisfy|pass)\b|\bfail(?:s|ed)? to (?:comply|conform|meet)\b/gi,
    'Reject',
  ],
  [/\bDNC\b|\bNG\b|\bNOK\b|(?<!\S)REP(?:R|\b)/g, 'Reject'],
  [/\br\/?w\b|\bcut[- ]?out\b|\brework\b|\brj\b/gi, 'Reject'],
  [/\bn\/?c\b|\bnon-? ?(?:conform|compl[iy])\w*|\bnot (?:in )?(?:conform|compl[iy])\w*/gi, 'Reject'],
  [SEEN, 'NRI'],
  [
    /\b(?:conform(?:s|ing)?|compl(?:y|ies|iant)|fulfil+(?:s|ed)|meets (?:the )?(?:req|spec|acc|code|crit)\w*|within (?:the )?(?:limits?|tolerances?))\b/gi,
    'Accept',
  ],
]

/** In a row whose columns are unknown, "NRI" may stand beside a tick that rejects. */
export const statedInWords = (text: string): ExamResult =>
  resultInWords(text.replace(SEEN, ' ').replace(/\bnri\b/gi, ' '))

const plainWords = (text: unknown) =>
  OTHER_WORDS.reduce((plain, [word, meaning]) => plain.replace(word, meaning), fold(text).replace(NO_RESULT, ' '))

/** Of several views, "A  A  R", one reject rejects the weld. An A before a word or number is an article or a material. */
function loneLetter(text: string): ExamResult {
  const letters: string[] = text.match(/(?<!\S)(?:R|A(?! [a-z\d]))(?!\S)/g) ?? []
  if (letters.includes('R')) return 'Reject'
  return letters.length ? 'Accept' : ''
}

const RETAKE =
  /\bre-? ?(?:sho(?:o?t)|take|scan|x-?ray|radiograph|exam|test|inspect|run|do)\w*|\bRS\b|\bfilm (?:rej\w*|fault|quality|artefact|artifact)|\brej\w* film/i

/** "Accepted subject to …", "Acceptable?" */
const DOUBT =
  /\?|\b(?:condition|subject to|pending|provisional|hold|await|tb[adc]\b|information|info\b|doubt|unless|except)/i

/** "Re]ect" and "REJ." are scanned as they look, "ACCEPTED" as "ACCEPTEO". */
const withoutScanErrors = (text: string) =>
  text
    .replace(/(?<=\bre)[\]}!](?=[e.])|(?<=\bre)[iy](?=ect)/gi, 'j')
    .replace(/(?<=\b(?:a[co][co]?e[pn]t|re[j1]ect)e)[o0]\b/gi, 'd')
    .replace(/\ba(?:cc|oc|co|ce|c)e(?:pt|ot|pl|pi)(?=\b|a|ed)/gi, 'accept')

/** Short forms that mean something else in running text: a client's rep., a company. */
const REJECT_CELL = /^(?:rep|rpr?|n\.? ?g|n\.? ?o\.? ?k|n\/?c|c[/.]?o)\.?$/i

/** Reads the cell of a result column. `legend`: what the report says that its letters mean. */
export function verdictOf(cell: unknown, legend?: ReadonlyMap<string, Verdict>): Verdict {
  const text = withoutScanErrors(fold(cell))
  if (isBlank(text)) return ''
  const explained = legend?.get(text) ?? legend?.get(text.replace(/\.$/, ''))
  if (explained) return explained
  const chosen = tickedChoices(text)
  if (chosen !== undefined) return chosen === '' ? 'Unclear' : verdictOf(chosen, legend)
  if (REJECT_CELL.test(text)) return 'Reject'
  const result = resultOf(text)
  if (result === 'Accept' && DOUBT.test(text)) return 'Unclear'
  if (result !== 'Accept' && result !== 'Repaired - Accept' && RETAKE.test(text)) return 'Retake'
  return result || 'Unclear'
}

/** An empty field often holds a dash, a zero, a box or "N/A". */
export const isBlank = (text: string): boolean =>
  /^(?:|n\.?\/a\.?|[-–—._~*|/\\]+|0|[□☐]|\[ ?\]|\( ?\))$/i.test(text.trim())

/** What holds for a weld that is listed twice: a reject outlives a plain accept, and a later repair replaces it. */
export function standing(earlier: Verdict, later: Verdict): Verdict {
  if (later === '' || earlier === '') return later || earlier
  if (later === 'Reject' || later === 'Repaired - Accept') return later
  return later === 'Accept' || earlier === 'Reject' ? earlier : later
}
