// Reads what stands in the cell of a result: a result, a film to be shot again, or something that a person must see.
import { translator } from '../../../trade/languages/in-english.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { isDoubtful } from '../../../trade/result-words.ts'
import { fold } from '../cell-kinds.ts'
import { tickedChoices } from './choices.ts'
import { wordsInEnglish } from './other-languages.ts'
import { namesPlanarDefect, resultOf } from './results.ts'
import { tickOrCross } from './ticks.ts'

/**
 * What is written where a result stands. "Retake": the film must be shot again, which says nothing of the weld.
 * "Unclear": something else; until a person has looked, the weld is not accepted.
 */
export type Verdict = ExamResult | 'Retake' | 'Unclear'

const RETAKE =
  /\bre-? ?(?:sho(?:o?t)|take|scan|x-?ray|expos|radiograph|exam|test|inspect|run)\w*|\bre-?do(?:ne|ing)?\b|\br\/?s\b|^r\/t$|\bfilm (?:rej\w*|fault|quality|artefact|artifact)|\brej\w* film/i

/** "Re]ect" and "REJ." are scanned as they look, "ACCEPTED" as "ACCEPTEO". */
const withoutScanErrors = (text: string) =>
  text
    .replace(/(?<=\bre)[\]}!](?=[e.])|(?<=\bre)[iy](?=ect)/gi, 'j')
    .replace(/(?<=\b(?:a[co][co]?e[pn]t|re[j1]ect)e)[o0]\b/gi, 'd')
    .replace(/\ba(?:cc|oc|co|ce|c)e(?:pt|ot|pl|pi)(?=\b|a\w|ed)/gi, 'accept')

/** Of a weld or an alloy, also in Chinese and Indian yards */
const GOOD =
  'fit|suitable|qualified|approved|clear(?:ed)?|permi(?:tted|ssible)|allow(?:ed|able)|adm(?:itted|issible)|sound|match(?:es|ed|ing)?'

/** Short forms that mean something else in running text: a client's rep., a company. */
const REJECT_CELL = new RegExp(
  `^(?:(?:not?[nt]?[ -]?|un|dis|mis-?|in)(?:${GOOD})|not accept|defective|bad|exceeds|cut|(?:cut & )?re-?weld|re?jc?td?|reject|rep|rpr?|n\\.? ?g|n\\.? ?o\\.? ?k|n/?c|c[/.]?o|leak(?:s|ed|ing|age)?|(?:too )?high|too (?:hard|soft))\\.?$`,
  'i',
)
const ACCEPT_CELL = new RegExp(
  `^(?:${GOOD}|(?:below|under|within) (?:the )?(?:recording |acceptance |rejection |reporting )?(?:limit|level|threshold)(?: \\d)?|a|ac|accept|acc[dpt]|within|no repairs?(?: required| needed| necessary)?|(?:no|without) (?:visible )?(?:leak\\w*|bubbles?)|(?:nil|free (?:from|of)(?: \\w+)?) (?:defects?|indications?|discontinuities))\\.?$`,
  'i',
)

/** "Approved after repair" is "accepted after repair". */
const GOOD_AFTER = new RegExp(`^(?:${GOOD})(?= after )`, 'i')

/** "Accept   Repair   Accept" of three films in one cell, but "Repaired, accepted" */
const OF_EACH_FILM =
  /^acc\w*\.?(?: acc\w*\.?)* (?:rej\w*|repair|rep|not acc\w*)\.?(?: (?:acc|rej|rep(?!aired))\w*\.?)*$/i

/** "REJ 4/8 R1 OK 4/12", "OK (R1)" */
const REPAIRED = /^(?:ok|acc\w*)\.? \(?R[1-3]\)?$|\bR[1-3]:?(?: [–-])? (?:ok|acc\w*)\b\.?(?: \d[\d./-]*)?$/i
/** "A   RS" */
const ONE_AGAIN = /^(?:a(?:cc\w*)?\.? )+(?:r\/?s|re-?sho+t|re-?take)(?: (?:a(?:cc\w*)?\.?|r\/?s|re-?sho+t|re-?take))*$/i

const inEnglish = translator('cells')
/** Of a cell that says no more than that nothing was found */
const LONGEST = 60

/** Reads the cell of a result column. `legend`: what the report says that its letters mean. */
export function verdictOf(cell: unknown, legend?: ReadonlyMap<string, Verdict>): Verdict {
  // "1) Not acceptable 2) Acceptable" of two indications
  const each = String(cell ?? '').split(/(?<=\S) ?(?=\b[2-9]\) )/)
  if (each.length > 1 && /^\W*1\) /.test(each[0]!)) {
    const verdicts = each.map(part => verdictOf(part.replace(/^\W*\d\) /, ''), legend))
    return (['Reject', 'Unclear', 'Retake'] as const).find(verdict => verdicts.includes(verdict)) ?? verdicts[0]!
  }
  const text = withoutScanErrors(fold(cell)).replace(GOOD_AFTER, 'accepted')
  // "0 = accept"
  const explained = legend?.get(text) ?? legend?.get(text.replace(/\.$/, ''))
  if (explained !== undefined) return explained
  if (isBlank(text)) return ''
  // "✓ KB 14/3": the inspector's initials, and the day
  const [, sign = ''] = /^([✓✔√✗✘]) (?=\p{Lu}{2,3} \d)/u.exec(text) ?? []
  if (sign) return legend?.get(sign) ?? tickOrCross(sign)
  if (REPAIRED.test(text)) return 'Repaired - Accept'
  // "G RT-1907", "Acc (JB 11-02)": the report, or who tested it and when
  const [, code = ''] = /^(\p{L}{1,4}\.?) \(?(?=\S*\d|\p{Lu}{2,3} \d)[\p{Lu}\d./ -]+\)?$/u.exec(text) ?? []
  const ofCode = legend?.get(code)
  if (ofCode) return ofCode
  // "e   ne   e" of three films
  const films = text.split(' ').flatMap(code => legend?.get(code) || [])
  if (films.length > 1 && films.length === text.split(' ').length) return worst(films)
  const chosen = tickedChoices(text)
  if (chosen !== undefined) return chosen === '' ? 'Unclear' : verdictOf(chosen, legend)
  const english = inEnglish(text)
  if (OF_EACH_FILM.test(english)) return 'Reject'
  if (ONE_AGAIN.test(text)) return 'Retake'
  if (REJECT_CELL.test(english)) return 'Reject'
  if (ACCEPT_CELL.test(english)) return 'Accept'
  // Printed to be struck out, and the line over one of them is not read.
  if (/^rej\w*\.? acc\w*\.?$/i.test(text)) return 'Unclear'
  const result = resultOf(text)
  if (/Accept/.test(result) && (isDoubtful(text) || namesPlanarDefect(english))) return 'Unclear'
  // "Reject, grind and re-test" rejects the weld, not its film.
  const isOfWeld =
    result === 'Reject' &&
    /\b(?:grind|ground|excavat|repair|weld|unsat|unaccept|pwht)|^not accept\w*[.,;] .*\bre-?test/i.test(text)
  if (!isOfWeld && result !== 'Accept' && result !== 'Repaired - Accept' && RETAKE.test(text)) return 'Retake'
  // "ACEP" for "acep."
  if (result) return result
  // "Sin indicaciones", "Bez vad"
  if (text.length < LONGEST && /^no indications\W*$/i.test(wordsInEnglish(text))) return 'Accept'
  return /^\p{Lu}{3,6}$/u.test(text) ? verdictOf(`${text}.`, legend) : 'Unclear'
}

/** "Accept   Reject", "Leak / No leak": one of them says yes, and another no. */
export function sayBoth(texts: readonly string[]): boolean {
  const told = texts.map(text => verdictOf(text))
  return told.includes('Accept') && told.includes('Reject')
}

/** Nothing where a person has to decide */
export const decided = (verdict: Verdict): Verdict => (verdict === 'Unclear' ? '' : verdict)

/** An empty field often holds a dash, a zero, a box or "N/A". */
export const isBlank = (text: string): boolean =>
  /^(?:|n\.?\/[ar]\.?|not (?:required|applicable|req\.?|reqd|req['’]d)|[-–—._~*|/\\]+|0 ?%?|[□☐]|\[ ?\]|\( ?\))$/i.test(
    text.trim(),
  )

/** Nobody examined the weld so: "NR", "N/A". In some reports "NA" is "not acceptable". */
export const isLeftOut = (cell: string, legend: ReadonlyMap<string, Verdict>): boolean =>
  isBlank(cell) || (!legend.get(cell) && /^(?:n[ar]|n\.[ar]\.?|not req\w*)$/i.test(cell.trim()))

/** Of several films, each of which must be good */
export const worst = (told: readonly Verdict[]): Verdict =>
  (['Reject', 'Retake', 'Unclear', 'Accept'] as const).find(verdict => told.includes(verdict)) ?? ''

/** What holds for a weld that is listed twice: a reject outlives a plain accept, and a later repair replaces it. */
export function standing(earlier: Verdict, later: Verdict): Verdict {
  if (later === '' || earlier === '') return later || earlier
  if (later === 'Reject' || later === 'Repaired - Accept') return later
  return later === 'Accept' || earlier === 'Reject' ? earlier : later
}
