// Finds what a report says that its codes mean: "1 = accepted, 2 = repair", "A akceptowany / accepted", "○ Accepted".
import { wordsInEnglish } from './other-languages.ts'
import { resultInWords } from './results.ts'
import { LEFT_OUT } from './text/said.ts'
import { type Verdict, verdictOf } from './verdicts.ts'

export type Legend = ReadonlyMap<string, Verdict>

const SIGN = '[○◯×△▲✓✗✔✘●+÷–-]'
const CODE = String.raw`(?:[\p{L}\d](?:[\p{L}\d./]{0,6}|[.]?)|${SIGN}|blank|[\p{L}.]{2,10}(?= ?=))`
/** A code with its mark, "A =", "A:", "A –", or a sign alone */
const BEGINS = new RegExp(
  String.raw`(?<![\p{L}\d./-])(?<!\bnot )(?<!\b(?:weld|joint|seam|item) )(?!re-\p{L})(?:(${CODE}) ?(?:(=)|[:–-](?= ?\p{L}))|(${SIGN})(?= \p{L}))`,
  'giu',
)

interface Definition {
  code: string
  verdict: Verdict
  isMarked: boolean
}

/** By code as printed; those of defects have no meaning here. */
export function legendIn(written: readonly string[]): Legend {
  // Chinese and Japanese signs
  const lines = written.map(line =>
    line
      .replace(/[：]/g, ': ')
      .replace(/[＝]/g, '=')
      // A dash in quotation marks
      .replace(/["“”]([–-]|\p{L}{1,3})["“”](?= ?=)/gu, '$1')
      // "/A acceptable   /R rejectable" ends the codes of defects.
      .replace(/(?<=^|\s)\/(?=\p{Lu} \p{Ll}{3})/gu, '')
      // "○   Accept"
      .replace(/^([○◯×△▲✓✗✔✘●+–]) {2,}(?=\p{L})/u, '$1 '),
  )
  const all = lines.flatMap(line => [...definitionsIn(line), ...listed(line), ...sharedIn(line)])
  const says = (wanted: Verdict) => all.some(({ verdict }) => verdict === wanted)
  const isList = says('Accept') && (says('Reject') || says('Retake'))
  const legend = new Map<string, Verdict>([...polarityIn(lines), ...gradesIn(lines), ...ratingsIn(lines)])
  const marked = new Set(all.flatMap(({ code, isMarked }) => (isMarked ? [code] : [])))
  for (const { code, verdict, isMarked } of all) {
    // "– = not selected" says more than a dash before a word.
    if (!isMarked && (!isList || marked.has(code))) continue
    const before = legend.get(code)
    legend.set(code, before === undefined || before === verdict ? verdict : 'Unclear')
  }
  // Of "C" and "NC" a report may explain one.
  for (const [code, verdict] of [...legend])
    if (/^N\p{L}/u.test(code) && verdict === 'Reject' && !legend.has(code.slice(1))) legend.set(code.slice(1), 'Accept')
  return legend
}

/** In Spain "Calificación exigida: 1 y 2" tells which of five grades are good. */
function ratingsIn(lines: readonly string[]): [string, Verdict][] {
  const [, first, second = first] =
    /calificaci[oó]n(?:es)? (?:exigida|admisible|aceptable|requerida)s? ?: ?([1-4])(?: ?[yoa,-] ?([1-4]))?(?!\d)/i.exec(
      lines.join('\n').replace(/ +/g, ' '),
    ) ?? []
  return second ? ['1', '2', '3', '4', '5'].map(grade => [grade, grade <= second ? 'Accept' : 'Reject']) : []
}

const GRADES = [
  ['Ⅰ', '1', 'I'],
  ['Ⅱ', '2', 'II'],
  ['Ⅲ', '3', 'III'],
  ['Ⅳ', '4', 'IV'],
] as const

/**
 * Chinese offices grade each film from Ⅰ to Ⅳ, and tell in the heading the last grade that is accepted: "合格级别 Ⅱ级",
 * "Qualified level: Level II".
 */
function gradesIn(lines: readonly string[]): [string, Verdict][] {
  const text = lines.join('\n')
  const [, accepted = ''] =
    /(?:合格|验收)(?:级别|等级|级)[\s:：]{0,9}([ⅠⅡⅢ]|I{1,3}|[123]) ?级/u.exec(text) ??
    // The line below holds the values of all its labels.
    /(?:合格|验收)(?:级别|等级)\n(?:[^\n]* {3})?([ⅠⅡⅢ]|I{1,3})\n/u.exec(text) ??
    (/\b(?:evaluat|assess|rat)\w* (?:level|grade|class)\b|(?:^|\s)[ⅠⅡⅢⅣ]$|合格级别/im.test(text)
      ? QUALIFIED.exec(text)
      : undefined) ??
    []
  const last = GRADES.findIndex(signs => signs.some(sign => sign === accepted))
  return last === -1
    ? []
    : GRADES.flatMap(([sign, , letters], at) =>
        [sign, letters].map((grade): [string, Verdict] => [grade, at <= last ? 'Accept' : 'Reject']),
      )
}
const QUALIFIED =
  /\b(?:qualified|accept\w*|passing) (?:level|grade|class)\b[\s:]{0,9}(?:level|grade|class)?[\s-]{0,3}([ⅠⅡⅢ]|I{1,3})(?![\p{L}\d])/iu

/** Italian and Polish offices call a sound weld positive; elsewhere a positive test shows a defect. */
function polarityIn(lines: readonly string[]): [string, Verdict][] {
  // "NEGATIVE – new test necessary"
  const [, bad = ''] = /\b(positive|negative)\b ?[–-] ?(?:new |repeat|repair|to be )/i.exec(lines.join('\n')) ?? []
  if (bad) return polarity(/^neg/i.test(bad))
  const sound = lines
    .map(line => wordsInEnglish(line))
    .filter(line =>
      /(?:^|\s{2})(?:none|nil|no (?:relevant |recordable )?(?:indications?|defects?))(?=\s{2}|$)/i.test(line),
    )
  const [isPositive, isNegative] = [/\bpositive\b/i, /\bnegative\b/i].map(word => sound.some(line => word.test(line)))
  if (isPositive === isNegative) return []
  return polarity(isPositive === true)
}

function polarity(isPositiveSound: boolean): [string, Verdict][] {
  const meanings = isPositiveSound ? (['Accept', 'Reject'] as const) : (['Reject', 'Accept'] as const)
  return ['Positive', 'Negative'].flatMap((word, at) =>
    [word, word.toLowerCase(), word.toUpperCase()].map((word): [string, Verdict] => [word, meanings[at]!]),
  )
}

/** "1 Negro · 2 Azul · 3 Verde: ACEPTABLE", "1, 2 = accepted" */
const sharedIn = (line: string): Definition[] =>
  line.split(/\s{3,}/).flatMap(part => {
    const [, codes = '', meaning = ''] =
      /^((?:\d(?: \p{L}+)? ?[·,/&–-] ?)+\d(?: \p{L}+)?) ?[:=] ?(\p{L}.+)$/u.exec(part) ?? []
    const verdict = codes ? meaningOf(meaning) : undefined
    return verdict ? (codes.match(/\d/g) ?? []).map(code => ({ code, verdict, isMarked: true })) : []
  })

function definitionsIn(line: string): Definition[] {
  const begins = Array.from(line.matchAll(BEGINS), found => {
    // "APTO: acceptable NO APTO: not acceptable"
    const [not = ''] = DENIES.exec(line.slice(0, found.index)) ?? []
    return { found, not, start: found.index - not.length }
  })
  return begins.flatMap(({ found, not }, at) => {
    const code = not + (found[1] ?? found[3] ?? '')
    // "Root: clear" is a finding.
    if (!found[2] && /\p{Ll}{3}/u.test(code)) return []
    const meaning = line
      .slice(found.index + found[0].length, begins[at + 1]?.start)
      .split(/\s{3,}|[;|·]|(?<=\p{Ll}{2})\. |, (?=(?:[Nn]o[nt]|NO[NT]) \S+ ?=)/u)[0]!
    const verdict = meaningOf(meaning)
    const codes = /^blank$/i.test(code) ? [''] : /^\p{Lu}\/\p{Lu}{2}$/u.test(code) ? [code, ...code.split('/')] : [code]
    return verdict === undefined ? [] : codes.map(code => ({ code, verdict, isMarked: found[2] === '=' }))
  })
}

const DENIES = /(?<![\p{L}\d])(?:NON?|NICHT|NIET|IKKE|EJ|NIE|NÃO) $/u

/** "A akceptowany   N nieakceptowany", "1 Accepted" */
const listed = (line: string): Definition[] =>
  // "1   no relevant indications, accepted"
  line
    .replace(/^(\p{Lu}{1,3}|\d) {2,}(?=\p{L}[^\s]*(?: \S+)*$)/u, '$1 ')
    // "C conforme NC no conforme" in one cell
    .replace(/(?<=\p{Ll}) (?=(?:\p{Lu}{1,3}|[✓✗×○]) \p{Ll}{2})/gu, '   ')
    .split(
      /\s{3,}|[;·•|]|, (?=\p{Lu}{1,3} \p{Ll}{3})| [-–] (?=[\p{Lu}\d/]{1,6} \p{L})|: (?=(?:\d|\p{Lu}{1,2}) \p{L}{3})/u,
    )
    .flatMap(part => {
      const [, code = '', said = ''] =
        /^(?:\p{L}{3,}(?: ?:)? )?(\p{Lu}{1,3}(?:\/\p{Lu}{1,3})?|\d) (\p{L}[^\d]{2,80})$/u.exec(part.trim()) ?? []
      // "SAT UNSAT" heads two columns.
      const isCode =
        code !== '' && !/^(?:ALL|NO|NOT|THE|ONE)$/.test(code) && !/^\p{Lu}+$/u.test(said.replace(code, '').trim())
      const meant = isCode ? meaningOf(said) : undefined
      const verdict = code === 'OK' && meant !== 'Accept' ? undefined : meant
      return verdict ? code.split('/').map(code => ({ code, verdict, isMarked: false })) : []
    })

/** Nothing where it explains something else, as a defect. */
function meaningOf(written: string): Verdict | undefined {
  const meaning = wordsInEnglish(written.trim().replace(/ ?[/,]$/, ''))
  if (!meaning || meaning.length > 100) return undefined
  if (NOT_EXAMINED.test(meaning) || LEFT_OUT.test(written)) return ''
  const [isTold, not] = /^(not )?in (?:accordance|compliance|conformity|order)\b/i.exec(meaning) ?? []
  if (isTold) return not ? 'Reject' : 'Accept'
  if (/^(?:to (?:be )?)?cut(?: ?-?out)?$/i.test(meaning)) return 'Reject'
  if (OF_REPAIR.test(meaning) && !/\baccept/i.test(meaning)) return undefined
  const said = resultInWords(meaning)
  // "Repair and x-ray again" is of the weld.
  if (RETAKE.test(meaning) && !/\brepair|\bre-?weld/i.test(meaning)) return 'Retake'
  if (said) return said
  // In "C complies / NC" another code follows.
  const verdict = verdictOf(meaning.split(/ ?[/,] ?/).findLast(part => !/^\p{Lu}{1,3}$/u.test(part)))
  return verdict === 'Unclear' || verdict === '' ? undefined : verdict
}

const NOT_EXAMINED =
  /\bnot (?:examined|tested|inspected|selected|required|applicable|welded)\b|\bno access\b|\bdoes not exist\b|\bpending\b/i
/** "R1 = shot after the first repair" is no result. */
const OF_REPAIR = /\b(?:after|first|1st|second|2nd)\b.*\brepair/i
const RETAKE =
  /\bre-?(?:sho+t|take|x-?ray|expos|repeat|radiograph)\w*|\bfilm (?:to be )?(?:repeated|re\w+|not valid|invalid)|\bno (?:judge?ment|decision)\b/i
