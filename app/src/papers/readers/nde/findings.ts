// What a report says of each weld, gathered row by row, and the one result that comes of it.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { isMeasured, type Measured, together } from '../measurements/measured.ts'
import type { KnownWeld } from './known-welds.ts'
import { isRepair as namesRepair } from './known-welds.ts'
import { wordsInEnglish } from './other-languages.ts'
import type { Facts } from './tables/examinations.ts'
import { standing, type Verdict } from './verdicts.ts'

/** One view of a weld: its number as written, and the project's weld when there is one. */
export interface Finding {
  token: string
  weld: KnownWeld | undefined
  verdict: Verdict
  /** The film or length that the row is about. */
  view?: string
  /** The weld is listed among the results, so it stays in sight even when none was read. */
  isListed?: boolean
  measured?: Measured
  line: string
  /** Said below the table */
  isNote?: boolean
  /** Where a table tells of several examinations */
  facts?: Facts
}

const isRepair = (token: string, weld?: KnownWeld): boolean =>
  namesRepair(token) && (!weld || !namesRepair(weld.weldNo ?? '') || /R\d$/i.test(token.trim()))

type View = Pick<Finding, 'token' | 'weld' | 'verdict' | 'view'> & { line?: string }

/** A result matched to a weld of the project. */
export interface NdeRow extends Measured {
  weldId: string
  weldNo: string
  drawing: string
  /** The weld number as the report writes it. */
  token: string
  result: ExamResult
  /** The report names the weld, but no sure result was read: a review starts with this row unticked. */
  pending: boolean
  /** The source text. */
  line: string
  /** Where a sheet has columns for several methods, each has a row with its own. */
  method?: string
  reportNo?: string
  date?: Day
}

export type UnmatchedNdeRow = Pick<NdeRow, 'token' | 'result' | 'line'>

/** One row for each weld, in the order of the report. */
export function settle(findings: readonly Finding[]): { rows: NdeRow[]; unmatched: UnmatchedNdeRow[] } {
  const rows: NdeRow[] = []
  const unmatched: UnmatchedNdeRow[] = []
  const byWeld = Map.groupBy(findings, ({ weld, token, facts }) =>
    [facts?.method, facts?.reportNo || facts?.date, weld ? `id ${weld.id}` : weldKey(token)].join('|'),
  )
  for (const views of byWeld.values()) {
    const { weld, facts } = views[0]!
    const verdict = verdictOfViews(views)
    const isListed = views.some(view => view.isListed || isMeasured(view.measured))
    if (verdict === '' && !(isListed && views.some(view => view.weld))) continue
    const result = verdict === 'Unclear' || verdict === 'Retake' ? '' : verdict
    const { token } = views.find(view => view.verdict === verdict) ?? views[0]!
    const line = [...new Set(views.map(view => view.line))].join(' | ')
    if (!weld) unmatched.push({ token, result, line })
    else {
      const { id, weldNo = '', drawing = '' } = weld
      const measured = measuredLast(views)
      rows.push({ weldId: id, weldNo, drawing, token, result, pending: result === '', line, ...measured, ...facts })
    }
  }
  return { rows, unmatched }
}

/** Of a weld that was repaired or treated again in the same report, what was measured before no longer counts. */
function measuredLast(views: readonly Finding[]): Measured {
  const again = views.filter(({ token, weld, measured }) => isMeasured(measured) && isRepair(token, weld))
  return together((again.length > 0 ? again : views).map(({ measured }) => measured))
}

/** A reject in any view rejects the weld. A film that must be shot again leaves it undecided until that is done. */
function verdictOfViews(views: readonly View[]): Verdict {
  return views
    .filter(({ verdict, view }, at) => {
      const isRetaken = (later: View) =>
        /Accept/.test(later.verdict) &&
        (RETAKEN.test(`${later.view} ${later.token}`) ||
          RESHOT.test(later.line ?? '') ||
          isFilmAgain(filmOf(later), filmOf({ view })) ||
          // Without a column of films, nobody can tell which of three it was.
          (filmOf(later) === filmOf({ view }) && (filmOf({ view }) !== '' || views.length < 3)))
      return verdict !== 'Retake' || !views.slice(at + 1).some(isRetaken)
    })
    .map(({ token, weld, verdict, line = '' }, at, all) => {
      // A film of the repair itself was rejected.
      const isOfRepair = verdict === 'Accept' && isRepair(token, weld)
      if (isOfRepair && all.some(other => other.token === token && isReject(other))) return verdict
      const isAgain = verdict === 'Accept' && REWORKED.test(line) && all.slice(0, at).some(isReject)
      return isAgain ? 'Repaired - Accept' : repairedResult(token, verdict, weld)
    })
    .reduce(standing, '')
}

const isReject = ({ verdict }: View): boolean => verdict === 'Reject'

/** "26   Fail   pinhole at stop", and further down "26   Pass   re-test after blending out" */
const REWORKED = /\bafter (?:the )?(?:blending|grinding|dressing|excavation|rework\w*|re-?weld\w*|correction)\b/i

/** "A-B RS" is film A-B, shot again. */
const RETAKEN = /[\s(/-]?\b(?:R\/?S|RT|R|re-?(?:sho+t|take|scan|test)\w*)\d?\)?$/i
const RESHOT = /\bre-?(?:sho+t|take)\b/i
/** "0863-07N" is film 0863-07, shot again. */
const isFilmAgain = (later: string, film: string) =>
  /\d$/.test(film) && later.startsWith(film) && /^[ -]?[a-z]$/.test(later.slice(film.length))
const filmOf = ({ view = '' }: Pick<View, 'view'>) => view.replace(RETAKEN, '').trim().toLowerCase()

/** "W-12-R1 Accept" says that W-12 was repaired. */
const repairedResult = <Read extends Verdict>(token: string, result: Read, weld?: KnownWeld) =>
  result === 'Accept' && isRepair(token, weld) ? 'Repaired - Accept' : result

/** Whether a row with this first cell closes a table of results, and says nothing of the weld above it. */
export const isFooter = (lead: string): boolean =>
  FOOTER.test(lead) ||
  EXPLAINED.test(lead) ||
  SIGNED.test(lead) ||
  (/^\p{L}[\p{L} ./'’]*:/u.test(lead) && !VIEW.test(lead))

/** Of a row by its headings: "Contractor A   W-1   Reject" under "Contractor" is about a weld. */
export function isFooterOf(row: Readonly<Record<string, unknown>>): boolean {
  const filled = Object.entries(row).flatMap(([heading, cell]) => {
    const text = String(cell ?? '').trim()
    return text ? [{ heading, text }] : []
  })
  const [lead] = filled
  const isFoot = lead && [lead.text, wordsInEnglish(lead.text)].some(isFooter)
  if (headsSignatures(filled.map(({ text }) => text))) return true
  return isFoot === true && !(filled.length > 2 && isFooter(lead!.heading))
}

/** "Total joints   7   Repair films   2", "Soudures 6   à réparer : 1" */
export const isTally = (text: string): boolean => {
  const counts = text.match(/(?:^|\s{3})\p{L}[\p{L} ().]*(?: ?: ?| +)\d{1,4}(?= {3}|$)/gu) ?? []
  return /^\W*(?:total|sum)\b.*\d/i.test(text) || (counts.length > 1 && counts.some(count => COUNTS.test(count)))
}
const COUNTS = /\b(?:total|films|repairs?|rejects?|rejected|accepted|welds|joints|spools)\b/i

/** "NDT Subcontractor   Contractor QC   Client / TPI", "Examined by   Reviewed by", "HBP   AIA   Client" */
export const headsSignatures = (cells: readonly string[]): boolean =>
  !/\d/.test(cells.join('').replace(/\([^()]*\)/g, '')) &&
  (cells.filter(cell => PARTY.test(cell)).length > 1 ||
    (cells.includes('Signature') && cells.includes('Name')) ||
    (cells.length > 1 && /^(?:client|customer|owner|contractor)$/i.test(cells.at(-1)!)))

const PARTY =
  /\b(?:client|customer|owner|(?:sub-?)?contractor|consultant|third party|tpia?|inspector|examiner|technician|operator|supervisor|(?:film )?interpreter|radiographer|q[ac]|level i{2,3}|\p{L}{2,12}ed by)\b/iu

/** "RS = Reshoot", "A - acceptable; NA - not acceptable" */
const EXPLAINED = /^[a-z][a-z.]{0,6} ?(?:=|[–-] ?\p{L}{3}.*[;,] ?[a-z]{1,4} ?[–-]) ?\p{L}{3}/iu

/**
 * "P porosity, IF incomplete fusion", "P Porosity   IF Incomplete fusion   A Accept", "1. Porosity 2. Slag 3. Undercut",
 * "P – porosity C/O – cut out"
 */
export function isLegend(cells: readonly string[]): boolean {
  const [only = '', ...others] = cells.filter(Boolean)
  return (
    (others.length === 0 && /^[A-Z]{1,4} \p{Ll}{3}[^,;]*[,;] ?[A-Z]{1,4} \p{Ll}{3}/u.test(only)) ||
    (cells.join(' ').match(/(?<!\S)(?![RUMPV]T\b)[A-Z][A-Z/]{0,3} ?[=–-] ?\p{Ll}{3}/gu) ?? []).length > 1 ||
    (cells.join(' ').match(/(?<!\S)[A-Z][A-Z\d/]{0,3} ?= ?\p{L}{3}/gu) ?? []).length > 1 ||
    // "NSD – No Significant Defect, L.O.P. – Lack of Penetration"
    (cells.join(' ').match(/(?<!\S)[A-Z](?:\.?[A-Z]){1,4}\.? – ?\p{Lu}\p{Ll}[^,;]*(?:[,;]|$)/gu) ?? []).length > 1 ||
    // "Rating: 5 sound, 4 minor flaws, 2 to be repaired"
    (cells.join(' ').match(/(?<![\d.,])\d \p{L}{3}[^,;\d]*[,;]/gu) ?? []).length > 2 ||
    /(?:^|\s)1 ?[.=:)–-] ?\p{L}{3}.*\s2 ?[.=:)–-] ?\p{L}{3}/u.test(cells.join(' ')) ||
    explainsNumbers(cells) ||
    cells.some(explainsInitials) ||
    cells.filter(cell => /^([A-Z])[A-Z]{0,4} \1[a-z]{2}/.test(cell) || isShort(cell)).length > 1
  )
}

/** "NSD : No significant defect" */
const explainsInitials = (cell: string): boolean => {
  const [, code = '', meaning = ''] = /^([A-Z](?:\.?[A-Z]){1,5})\.? ?[:=–-] ?(\p{L}.+)$/u.exec(cell) ?? []
  const initials = meaning.split(' ').map(word => word[0])
  return code !== '' && code.replaceAll('.', '') === initials.join('').toUpperCase()
}

/** "1 incomplete penetration   2 porosity   3 slag" below a table whose films have these numbers */
const explainsNumbers = (cells: readonly string[]): boolean =>
  /(?<!\S)1 \p{Ll}{3}\D* 2 \p{Ll}{3}\D* 3 \p{Ll}{3}/u.test(cells.join(' '))

/** "SO soufflure / porosity" */
const isShort = (cell: string): boolean => {
  const [, letter = '', word = ''] = /^([A-Z])[A-Z]{1,3} ([a-z])[a-z]{3}/.exec(cell) ?? []
  return letter !== '' && letter.toLowerCase() === word
}

/** Behind another language: "Badanie wykonał / Tested by: J. Wrona" */
const SIGNED = /\/ ?(?:test|examin|inspect|approv|review|check|interpret|perform|verifi)ed by\b/i

const VIEW = /^(?:view|film|side|station|location|area|zone|section)(?: ?no\.?)? ?:/i

const FOOTER = new RegExp(
  `^(?:${[
    '\\W*continue\\w*|(?:end of|last) (?:list|table|entry)|repairs|retakes|cut ?outs|(?:films?|welds|joints) (?:shot|used|accepted|rejected)|abbreviations?|legend|key|notes?|comments?|remarks?|results?|conclusion|(?:sub-?|grand )?totals?|summary|page|form|client ?rep|level|name|date|signature|signed|stamp',
    '(?:sub-?)?contractors?|clients?|owners?|customers?|purchasers?|consultants?|third part(?:y|ies)|tpi?a',
    'technician|operator|radiographer|examiner|inspector|interpreter|evaluator|reviewer|witness|q[ac]',
    '(?:examin|test|inspect|interpret|evaluat|review|perform|approv|check|verifi|prepar|witness)ed|(?:accept|reject)ed by',
  ].join('|')})\\b`,
  'i',
)
