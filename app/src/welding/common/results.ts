// Results of examinations: how words from weld logs become results, and how the rules count a weld.
import { validDate } from '../../kernel/common/days.ts'
import { withoutAccents } from '../../kernel/common/text.ts'
import type { ExamEntry, ExamResult, WeldRecord } from './records.ts'

/** A repaired weld stays a reject: for its welder's repair rate, and for the progressive examination it set off. */
export function isReject(weld: Pick<WeldRecord, 'ndeResult'>): boolean {
  return weld.ndeResult === 'Reject' || weld.ndeResult === 'Repaired - Accept'
}

/** Only a complete weld belongs to an NDE lot. */
export function isComplete(weld: Pick<WeldRecord, 'weldDate' | 'visual'>): boolean {
  return validDate(weld.weldDate) && weld.visual !== 'Reject'
}

/** Only an examined weld counts for the repair rate. */
export function isExamined(weld: Pick<WeldRecord, 'ndeSelected' | 'ndeResult'>): boolean {
  return Boolean(weld.ndeSelected) && (weld.ndeResult === 'Accept' || isReject(weld))
}

/** A result that replaces a reject leaves it in the weld's history, with its report: an audit asks for both. */
export function ndeHistoryAfter(weld: WeldRecord, next: Partial<WeldRecord>): WeldRecord['ndeHistory'] {
  const { ndeResult = '', ndeReport = '', ndeHistory } = weld
  // The number of a report that was not written yet comes with the same result.
  const isOtherReport = ndeReport && (next.ndeReport ?? '') !== ndeReport
  const isReplaced = next.ndeResult && (next.ndeResult !== ndeResult || isOtherReport)
  if (ndeResult !== 'Reject' || !isReplaced) return ndeHistory
  const reject = { method: weld.ndeMethod ?? '', result: ndeResult, report: ndeReport, date: weld.ndeDate ?? '' }
  return [...(ndeHistory ?? []), reject]
}

/** "PT Accept PT-101", or "PT pending". */
export const examText = ({ method, result, report }: ExamEntry): string =>
  [method, result || 'pending', report].filter(Boolean).join(' ')

/** Of Spanish and Portuguese, French, Italian, German, Dutch and Scandinavian logs, without accents. */
const GOOD_ABROAD = [
  'conformes?|acc?eptad[oa]s?|aceptables?|apro[vb]ad[oa]s?|satisfatori[oa]',
  'accepte[es]?|satisfaisante?',
  'accettat[oa]|accettabile',
  'erfue?llt|zulassig|in ordnung|bestanden',
  'goedgekeurd',
  'godkjent|godkendt|godkand',
].join('|')
const BAD_ABROAD = [
  'rechazad[oa]s?|repro[vb]ad[oa]s?|rejeitad[oa]s?|inac?ceptables?',
  'refusee?s?|rejetee?s?',
  'rifiutat[oa]|respint[oa]|scartat[oa]|inaccettabile',
  'abgelehnt|unzulassig',
  'afgekeurd',
  'avvist|forkastet|underkand',
].join('|')
const NOT_ABROAD = 'non?|nao|pas|nicht|n\\.?|niet|ikke|inte|ej'

const ABROAD: readonly [RegExp, string][] = [
  [new RegExp(`\\b(?:(?:${NOT_ABROAD}) ?(?:${GOOD_ABROAD})|${BAD_ABROAD})\\b`, 'gi'), 'reject'],
  [new RegExp(`\\b(?:${GOOD_ABROAD})\\b`, 'gi'), 'accept'],
  [/\b(?:[ad]a? )?r[ei]par(?:ar|are|er|ieren|eren|eres|eras)\b/gi, 'repair'],
]

/** "Non conforme", "goedgekeurd" and "à réparer" as "reject", "accept" and "repair". */
export const resultInEnglish = (text: string): string =>
  ABROAD.reduce((words, [abroad, english]) => words.replace(abroad, english), withoutAccents(text))

type Verdict = 'none' | 'accept' | 'repaired' | 'repair' | 'reject'

const GOOD = '(?:acc(?!ess|ord)|pass|ok|sat(?!ur)|good)'

const IN_ORDER = '(?:i\\. ?o\\b|io$)'

/** What each word says of the weld. Of two that begin at one place, the upper row holds. */
const WORDS: [Verdict, string][] = [
  ['none', '\\bn[./ ]?a\\b|\\breport'],
  ['accept', '\\bnri\\b|\\bno (?:rejectable|recordable|relevant|reportable) (?:indication|defect|discontinuit)'],
  // German logs: in order, and not so.
  ['reject', `\\b(?:n\\.?|nicht) ?${IN_ORDER}|^ne$|\\bnok\\b|^ng$`],
  ['accept', `\\b${IN_ORDER}|^e$`],
  ['reject', `\\b(?:not?|non|never|cannot)[ -]+(?:(?:yet|been|be|to|fully) )*${GOOD}`],
  ['reject', '\\b(?:un|in|dis)(?:acc|sat)'],
  ['repair', '\\b(?:not|to|be)(?: yet| be| been)* repaired|\\bunrepaired'],
  ['repaired', '\\brepaired'],
  ['repair', '\\brep'],
  ['reject', 'rej|fail|\\br\\b'],
  // The letter alone is a result; before another word it is an article: "awaiting a report".
  ['accept', `\\b${GOOD}|\\ba\\b(?! [a-z])`],
]

const ANY_WORD = new RegExp(WORDS.map(([, words]) => `(${words})`).join('|'), 'g')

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
    return outcome === 'accept' || outcome === 'repaired' ? 'Repaired - Accept' : 'Reject'
  }
  if (verdicts.includes('reject')) return 'Reject'
  return verdicts.includes('accept') ? 'Accept' : ''
}
