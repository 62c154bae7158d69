// What the words of a result mean, in weld logs and NDE reports of many languages. A doubtful weld is never accepted.
import { translator } from './languages/in-english.ts'

/** Result of an examination; empty while it is pending. The last two both count as rejects. */
export type ExamResult = '' | 'Accept' | 'Reject' | 'Repaired - Accept'

/** The result that a weld log's words mean; empty (pending) when they name none. */
export function normResult(words: unknown): ExamResult {
  const text = resultInEnglish(String(words ?? ''))
    .toLowerCase()
    .replace(/\s+/g, ' ')
  const verdicts = [...text.matchAll(ANY_WORD)]
    .map(([, ...found]) => WORDS[found.findIndex(Boolean)]![0])
    .filter(verdict => verdict !== 'none')

  const mentionsRepair = verdicts.some(verdict => verdict === 'repair' || verdict === 'repaired')
  if (mentionsRepair) {
    // "Rejected, repaired, accepted" ends well; "repair required" and "repaired, rejected again" do not.
    const outcome = verdicts.findLast(verdict => verdict !== 'repair')
    return (outcome === 'accept' || outcome === 'repaired') && !DOUBT.test(text) ? 'Repaired - Accept' : 'Reject'
  }
  if (verdicts.includes('reject')) return 'Reject'
  return verdicts.includes('accept') && !DOUBT.test(text) ? 'Accept' : ''
}

type Verdict = 'none' | 'accept' | 'repaired' | 'repair' | 'reject'

const GOOD = '(?:acc(?!ess|ord)|acpt|pass|ok|sat(?!ur)|good)'

/** What each word says of the weld. Of two that begin at one place, the upper row holds. */
const WORDS: [Verdict, string][] = [
  // Not applicable, not required, and a film that is shot again.
  ['none', '\\bn[./ ]?[ar]\\b|\\br/?s\\b|\\breport'],
  // No rejectable indication, no significant or apparent defect.
  [
    'accept',
    '\\bn(?:ri|[sa][di])\\b|\\bno (?:(?:rejectable|recordable|relevant|reportable|significant|visible) )?(?:indication|defect|discontinuit)',
  ],
  ['none', '\\bnot? (?:been )?rejec\\w+'],
  // German for fulfilled and not fulfilled, French for not conforming.
  ['accept', '^e$'],
  // In India and China.
  ['accept', '^(?:cleared|qualified)$'],
  ['reject', '^(?:not cleared|(?:un|dis|not )qualified)$'],
  ['reject', '^n[ceg]$|^n[. ]ok\\b|\\bnok\\b'],
  ['reject', `\\b(?:not?|non|never|cannot)[ -]+(?:(?:yet|been|be|to|fully|found|considered|deemed|longer) )*${GOOD}`],
  ['reject', '\\b(?:un|in|dis)(?:acc|sat)'],
  ['repair', '\\b(?:not|to|be)(?: yet| be| been)* repaired|\\bunrepaired'],
  // "Not all accepted", "exceeds acceptable limits": whatever else it says, it accepts no weld.
  [
    'none',
    `\\b(?:not|never|cannot|unable|far from|exceed\\w*|beyond|outside) (?:(?!rej|rep|fail)\\p{L}+ ){0,3}${GOOD}`,
  ],
  // "ACC (R1)" and "R2 accepted": after the first or second repair.
  ['repaired', `\\b${GOOD}\\w*\\W{1,3}(?:after )?r ?[1-4]\\b|^r ?[1-4]\\W{1,3}${GOOD}`],
  ['repaired', '\\brepaired'],
  ['repair', '\\brep|\\brework'],
  // "C/O" and "RW" of pipelines: cut out, and to be welded anew.
  ['reject', 'rej|fail|\\br\\b|\\bcut[- ]?out|^c ?/? ?o$|^rw$'],
  // The letter alone is a result; before another word it is an article: "awaiting a report".
  ['accept', `\\b${GOOD}|\\ba\\b(?! [a-z])`],
]

const ANY_WORD = new RegExp(WORDS.map(([, words]) => `(${words})`).join('|'), 'gu')

/** "Accepted subject to …", "Acceptable?" */
export const isDoubtful = (text: string): boolean => DOUBT.test(resultInEnglish(text))

const DOUBT =
  /\?|\d of \d|\b(?:part(?:ial)?ly|condition|subject to|to be (?:accepted|reviewed|confirmed|examined)|to (?:confirm|review)|pending|provisional|hold|await|tb[adc]\b|info|doubt|if\b|would|unless|until|except|void\b|cancel|supersed|(?:in|by) (?:error|mistake))/i

const inEnglish = translator('results')

/** "Goedgekeurd" and "à réparer" as "accept" and "repair", "isn't" as "is not", "Accepted: No" as "not Accepted". */
export const resultInEnglish = (text: string): string =>
  inEnglish(text.replace(/n['’]t\b/gi, ' not'))
    // "n.akz." of a German film
    .replace(/(?<!\p{L})n\. ?(?=(?:acc|sat|ok|pass)\w*)/giu, 'not ')
    // Turkish; in a sentence it is a colour.
    .replace(/^\s*re[dt]\s*$/i, 'reject')
    // "Accepted: N/A"
    .replace(/\b(?:acc|ok|pass|sat)\w* ?[:=?] ?(?=n[./]a\b)/gi, '')
    .replace(/\b((?:acc|ok|pass|sat)\w*)(?: ?[:=?] ?|(?<=^\w+)\W+)(?:n|non?)\b(?!\.? ?[\p{L}\d])/iu, 'not $1')
