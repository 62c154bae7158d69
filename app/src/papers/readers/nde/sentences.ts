// Reads the results that a report tells in sentences: of the weld that its sheet is about, or of all welds that it lists.
import { isDoubtful } from '../../../trade/result-words.ts'
import { withBoxes } from './choices.ts'
import { resultInWords } from './results.ts'
import { standing, type Verdict } from './verdicts.ts'

/** A single cell of several words: it may stand between the rows of a table. */
export const isSentence = (cells: readonly string[]): boolean =>
  cells.filter(Boolean).length === 1 && /\S \S+ \S/.test(cells.join(''))

/** "Observations" over or before "Not acceptable, undercut"; of a weld that is named it needs no label. */
export function verdictOfObservation(text: string, isBelowLabel: boolean): Verdict {
  const [, label = '', said = ''] = OBSERVED.exec(text) ?? []
  return (label || isBelowLabel ? resultInWords(said) : '') || sentencesOf(text).map(ofWeld).reduce(standing, '')
}

/** "This weld is acceptable per ASME B31.3.", "The weld does not comply." */
function ofWeld(sentence: string): Verdict {
  // "Acceptable per ASME B31.3 after repair"
  const said = (OF_WELD.exec(sentence)?.[1] ?? '').replace(/\bper (?:[\w./-]+ ){1,6}?(?=after\b)/i, '')
  const result = RULE.test(said) ? '' : resultInWords(said)
  const isSure =
    result === 'Reject' || (result === 'Accept' && !isDoubtful(said) && !LIMITED.test(said) && ACCEPTS.test(said))
  return isSure ? result : ''
}

const OF_WELD =
  /^(?:(?:the|this) )?(?:(?:weld|joint|seam)s?|examined area|area examined) ((?:is|are|was|were|has|have|does|did|found|considered|(?:not |un)?accept\w*|(?:un)?satisf\w*|reject\w*|pass\w*|fail\w*|conform\w*|compl(?:y|ies)|meets?)\b.*)/i
const RULE = /\b(?:shall|must|will|if|may|when|yet)\b/i

/** By its code or without a limit: "acceptable for radiography" and "passed to the next stage" accept no weld. */
const ACCEPTS = new RegExp(
  `\\b(?:${[
    'accept(?:ed|able)|satisfactory|pass(?:ed|es)|conforms?|compl(?:y|ies)|meets',
    'free (?:of|from) (?:\\w+ ){0,3}(?:indications?|defects?|discontinuities|imperfections?|flaws?)',
  ].join('|')})(?:\\.?$| (?:(?:(?:as )?per|to|with|in accordance with) )?(?:the )?(?:${[
    'acceptance|requirements|criteria|code|section|clause|table|standard|spec\\w*',
    'asme|aws|api|ansi|astm|bs|en|iso|as|csa',
  ].join('|')})\\b)`,
  'i',
)

export const labelsObservations = (text: string): boolean => new RegExp(`^${OBSERVATIONS}\\W*$`, 'i').test(text)

const OBSERVATIONS = '(?:observations?|remarks?|comments?|findings?|(?:(?:test|exam\\w*|inspection) )?results?)'
const OBSERVED = new RegExp(
  String.raw`^(${OBSERVATIONS}\s*:?\s+)?((?:not |un)?accept(?:able|ed)|(?:un)?satisfactory|rejected)\s*(?:[.,;]|$)`,
  'i',
)

/**
 * "No indications were found in W-1. Weld W-2 was rejected.", but "Weld 4: crater crack. Rejected." is one. Those in English from another language begin in small letters.
 */
export const sentencesOf = (text: string): string[] =>
  text.split(/(?<=[A-Za-z]{2}\.|\)\.|[A-Za-z]-?\d{1,5}\.) (?=[A-Z]\S* )|(?<=[a-z]{5}\.) (?=[a-z])/)

/** Of a sentence that may go on in the next line, in letters. */
const PROSE = { least: 50, most: 500 }

/** "Weld W-4 was found" and "rejectable due to a crack." are one sentence. */
export const withoutWraps = (written: string[]): string[] =>
  written.reduce<string[]>((whole, line) => {
    const above = whole.at(-1) ?? ''
    const isProse = above.length >= PROSE.least && above.length <= PROSE.most && !/\S {2}|[.:;]$/.test(above.trim())
    if (isProse && /^[a-z]{2,}(?: \S+)*$/.test(line.trim())) whole.push(`${whole.pop()!.trimEnd()} ${line.trim()}`)
    else whole.push(line)
    return whole
  }, [])

export const acceptsAll = (line: string): boolean => sentencesOf(line).some(accepts)

const accepts = (sentence: string): boolean =>
  OF_ALL.some(words => words.test(sentence.replace(INTRODUCED, ''))) &&
  !LIMITED.test(sentence) &&
  !/[☐☒]/.test(withBoxes(sentence)) &&
  resultInWords(sentence) === 'Accept'

/** "We hereby certify that …", "Conclusion: …" */
const INTRODUCED = /^(?:we (?:hereby )?certify that |[a-z]+(?: [a-z]+){0,2} ?: )/i

/** "All welds were found acceptable except W-3, which …" answers what stands behind "except", to the end of the sentence. */
export function exceptionsOf(text: string): string {
  const [, said = '', exceptions = ''] = ALL_BUT.exec(text) ?? []
  return resultInWords(said) === 'Accept' && !isDoubtful(said) ? exceptions : ''
}

const ALL_BUT =
  /\ball (?:\w+ ){0,4}(?:welds|joints|seams)\b((?:[^.]|\.(?=\S)){0,100}?)\b(?:except(?:ing)?|excluding|other than|apart from|with the exception of)\b((?:[^.]|\.(?=\S)){1,300})/i

/** "All welds listed above were found acceptable.", "No relevant indications were found." */
const OF_ALL = [
  /^all (?:are|were) (?:(?:found|considered|judged|to be) )*accept/i,
  /^all (?:\w+ ){0,4}(?:welds|joints|seams)\b/i,
  /^(?:welds|joints|seams) accept(?:ed|able)?\W*$/i,
  /^the (?:above |listed |examined |inspected )?(?:welds|joints|seams) (?:(?:listed|shown|above|below|examined|inspected|tested) )*(?:are|were|have been) (?:(?:all|found|considered|deemed|judged|to be) )*accept/i,
  /^the (?:(?:above|following|listed) )*(?:items?|welds|joints|seams|components?|parts) (?:has|have|was|were) (?:been )?(?:stress relieved|heat treated|examined|tested|inspected|radiographed) satisfactorily\b/i,
  /^the (?:(?:above|following|listed) )*(?:welds|joints|seams) (?:have|were) (?:been )?(?:stress relieved|heat treated)\b.{1,80}\b(?:satisfactory|acceptable)\b/i,
  /^(?:heat treatment|pwht|examination|inspection|testing) of (?:the )?(?:(?:above|listed) )?(?:welds|joints|seams) (?:is|was) accept/i,
  /^no (?:relevant|recordable|rejectable|reportable) (?:indications?|defects?|discontinuit\w+) (?:(?:was|were) )?(?:found|noted|observed|detected|seen|recorded)\b/i,
]
const LIMITED =
  /\b(?:except|excluding|unless|other|others|remaining|rest|apart from|but|if|shall|must|after|once|repair\w*|to be (?!accept|free)|on [a-z]+-?\d)/i
