// Turns the words of an NDE report into a weld's result. Which words count in a report is told here;
// what they mean is decided where a weld log's words are read, so that both always agree.
import type { ExamResult } from '../../../trade/result-words.ts'
import { normResult, resultInEnglish } from '../../../trade/result-words.ts'
import { fold } from '../cell-kinds.ts'
import { tickedChoices } from './choices.ts'
import { withoutPoints } from './methods.ts'

const ACCEPT =
  'no (?:recordable|rejectable|relevant|reportable) (?:indications?|defects?|discontinuit(?:y|ies))|acc|accep|acc?ptd?|accept|acceptd|accepted|acceptable|sat|satisf?|satisfactory|satisfactorily|pass|passe[ds]|ok|nri|good'
const REJECT = 'rej|reject|rejects|rejected|rejectable|fail|fails|failed'

/** Each with the words around it that turn its meaning: "not acceptable", "to be repaired", "accepted after repair". */
const RESULT_WORDS = new RegExp(
  `(?:\\b(?:not?|non|never|cannot|to|be|failed to)[ -](?:[\\p{L}\\d]+ ){0,3})?\\b(?:` +
    `(?:${ACCEPT})\\b(?:[.,]? \\(?(?:(?:after|following|-) \\(?(?:the )?(?:(?:\\d(?:st|nd|rd)|first|second) )?)?repair(?:ed)?\\b)?|(?:${REJECT}|repair|repairs|repaired)\\b)`,
  'giu',
)

/** What has the look of a result and is none. */
const NO_RESULT = new RegExp(
  [
    '\\ba ?/ ?r\\b',
    // Boxes without a tick.
    '[□☐] ?(?:conditionally )?\\w+',
    '\\b(?:root|hot|fill|filler|cap|cover|weld|first|second|last|\\d(?:st|nd|rd|th)) pass\\b',
    '\\bno (?:\\w+ )?repairs?\\b',
    // "Rejectable indications: none", "Repair required: No", but not "Rejected: no penetration"
    '\\b(?:rej\\w*(?: (?:indications?|defects?|welds?|joints?))?|repairs?(?: required| needed)?|non-? ?conform\\w*) ?[:=] ?(?:0|none|nil|no|n/a)(?=$|[,;)])',
    '\\bno non-? ?conformit\\w+',
    '\\brepair area\\b',
    // Of an earlier report
    '\\b(?:ref|see|vide|as per)\\.? rep\\b\\.?',
    '\\b0 (?:joints? |welds? |films? )?(?:rej|acc)\\w*',
    // Of a signature, but "Rejected by client" is a result.
    '\\baccepted by\\b|\\brejected by\\b(?! (?:the )?(?:client|owner|customer|tpi|third party)\\b(?!.{0,20}[:/]))',
    '\\b(?:exceed\\w*|beyond|outside) (?:the )?accept\\w*',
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
  if (results.includes('')) return ''
  return isReshotAfterRepair ? 'Repaired - Accept' : 'Accept'
}

/** What was seen: "NRI", "no defects found". It accepts a weld where it stands for the result. */
const SEEN =
  /\bnrd\b|\bno entries\b|\bnad\b|\bnsd\b|\bnsi\b|\bnd[di]\b|\bndf\b|\bno (?:significant |visible |detectable |apparent |surface(?:[ -]breaking)? |relevant \w+ )?(?:defects?|indications?|discontinuit(?:y|ies)|imperfections?)(?: (?:found|noted|observed|detected|seen|visible))?\b/gi

/** What offices write in place of accept and reject. */
const OTHER_WORDS: [RegExp, string][] = [
  [
    /\b(?:no|without) (?:any )?(?:rejectable|unacceptable) (?:\w+ )?(?:indications?|defects?|discontinuit(?:y|ies)|imperfections?|flaws?)\b/gi,
    'NRI',
  ],
  // "Free of defects?" asks.
  [
    /(?<!not )\bfree (?:of|from) (?:any )?(?:\w+ ){0,2}(?:indications?|defects?|discontinuities|imperfections?|flaws?)\b(?! ?[:?])/gi,
    'NRI',
  ],
  [/\bno rej\.? ?(?:ind|def|disc)\w*/gi, 'NRI'],
  [/\bo\. ?k\b\.?/gi, 'OK'],
  [/\b(?:un|non)-? ?(?=acc|sat)/gi, 'not '],
  [
    /\b(?:do(?:es)?|did) not (?:fully )?(?:comply|conform|meet|satisfy|pass)\b|\bfail(?:s|ed)? to (?:comply|conform|meet)\b/gi,
    'Reject',
  ],
  [/\b(?:is|are) (?:now )?in order\b/gi, 'Accept'],
  [/\bnot (?:fully |been )?(?:fulfil+ed|met)\b/gi, 'Reject'],
  [
    /\b(?:is|are|was|were|found) (?:above|outside|beyond|out of) (?:the )?(?:\w+ )?(?:limits?|maximum|range)\b/gi,
    'Reject',
  ],
  [/\bDNC\b|\bNG\b(?!-?\d)|\bNOK\b|(?<!\S)REP(?:R|\b)/g, 'Reject'],
  [/\br\/?w\b|\bcut[- ]?out\b|\brework\b|\brj\b/gi, 'Reject'],
  [/\bn\/?c\b|\bnon-? ?(?:conform|compl[iy])\w*|\bnot (?:in )?(?:conform|compl[iy])\w*/gi, 'Reject'],
  [SEEN, 'NRI'],
  // In China, and elsewhere of a welder
  [/(?<=\b(?:weld|joint|seam)s? (?:is|are|was|were) )(?:un|not )qualified\b/gi, 'rejected'],
  [/(?<=\b(?:weld|joint|seam)s? (?:is|are|was|were) )qualified\b/gi, 'accepted'],
  [/(?<=\b(?:is|are|was|were|found) )sound\b/gi, 'accepted'],
  [
    /\b(?:conform(?:s|ing)?|compl(?:y|ies|iant)|fulfil+(?:s|ed)|meets? (?:the )?(?:(?:above|applicable) )?(?:req|spec|acc|code|crit|standard|limit)\w*|within (?:the )?(?:limits?|tolerances?|spec(?:s|ification)?|acceptance))\b/gi,
    'Accept',
  ],
]

/** In a row whose columns are unknown, "NRI" may stand beside a tick that rejects. */
export const statedInWords = (text: string): ExamResult =>
  resultInWords(text.replace(SEEN, ' ').replace(/\bnri\b/gi, ' '))

/** "N.S.D.   N.S.D.   Lack of penetration" of three films: two of them show nothing, and no word judges the third. */
export const namesPlanarDefect = (text: string): boolean =>
  statedInWords(withoutPoints(text)) === '' && PLANAR.test(text.replace(DENIED, ' '))
const PLANAR =
  /\b(?:cracks?|(?:lack|incomplete|inadequate) (?:of )?(?:\w+ )?(?:fusion|penetration))\b(?! ?:? ?(?:none|nil|no)\b)/i
const DENIED = /\b(?:no|not|without|free|nil)\b[^.;]*/gi

function plainWords(text: unknown): string {
  const words = withoutPoints(resultInEnglish(fold(tickedChoices(String(text ?? '')) ?? text))).replace(NO_RESULT, ' ')
  return OTHER_WORDS.reduce((plain, [word, meaning]) => plain.replace(word, meaning), words).replace(CHOICES, said =>
    new Set(said.split('/').map(normResult)).size > 1 ? ' ' : said,
  )
}

const CHOICE = '\\b(?:not )?(?:acc|rej|sat|pass|fail|ok|rep)\\w*\\.?'
/** Printed with the wrong word to be struck out: "accepted/rejected", "Fail / Pass". */
const CHOICES = new RegExp(`${CHOICE}(?: ?/ ?${CHOICE})+`, 'gi')

/** Of several views, "A A R", one reject rejects the weld. Before a word or number an A is an article or a material. */
function loneLetter(text: string): ExamResult {
  const letters: string[] = text.match(/(?<!\S)(?:R|A(?! [a-z\d]))(?!\S)/g) ?? []
  if (letters.includes('R')) return 'Reject'
  return letters.length ? 'Accept' : ''
}
