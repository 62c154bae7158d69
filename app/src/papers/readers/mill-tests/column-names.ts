// Tells what a word in the heading of a table names: an element, a strength, the heat or something else.
import { translator } from '../../../trade/languages/in-english.ts'
import { type AnalysisKey, EL_ALIAS, ELS } from './chemistry.ts'
import { unitOf } from './values.ts'

type StrengthKey = 'ys' | 'ts'
type ItemKey = 'size' | 'sch' | 'desc' | 'grade' | 'qty'
/** "?" is a word that was not recognised: it keeps the values under it out of its neighbours. */
export type ColumnKey =
  AnalysisKey | StrengthKey | ItemKey | 'elong' | 'hard' | 'ratio' | 'type' | 'impact' | 'heat' | '?'

const HEADER_WORDS: [ColumnKey, string][] = [
  ['Pcm', 'PCM'],
  ['CE', 'CE CEQ CEV CEIIW CET'],
  ['ys', 'YIELD YLD YS Y/S YP PS ΣS Σ02 REH REL RE RS RP RP02 RT05 PROOF'],
  ['ts', 'TENSILE TENS TEN ΣB TS T/S UTS ULTIMATE RM TENSION'],
  ['elong', 'Δ Δ5 ELONG ELONGATION ELONGN ELON ELN ELG EL EI AF A5 A50 A50MM A80 A565 A2 A% E% %A %E %EL'],
  ['hard', 'HARDNESS HARD HB HRB HRC HV HV5 HV10 HBW BHN'],
  ['ratio', 'Y/T YT YR RATIO YS/TS YS/UTS REH/RM RP02/RM RT05/RM'],
  ['type', 'TYPE ANAL ANALYSIS H/P'],
  ['size', 'SIZE DIMENSION DIMENSIONS OD NPS'],
  ['sch', 'SCHEDULE SCHED SCH'],
  ['desc', 'DESCRIPTION ITEM PRODUCT ARTICLE'],
  ['grade', 'MATERIAL GRADE SPEC'],
  ['qty', 'QTY QUANTITY PCS PIECES LENGTH WIDTH THICKNESS WEIGHT'],
  ['impact', 'IMPACT CVN KV KV1 KV2 KV3 KV8 CHARPY AVE AVG'],
  // The 1 % proof strength of stainless steel and the reduction of area stand beside what counts.
  ['?', 'RP10 RP1 RA ROA REDUCTION Z Ψ'],
]

const ELEMENT_NAMES: [ColumnKey, string][] = [
  ['C', 'CARBON'],
  ['Mn', 'MANGANESE MANG'],
  ['P', 'PHOSPHORUS PHOSPHOROUS PHOS'],
  ['S', 'SULPHUR SULFUR SULPH'],
  ['Si', 'SILICON SL S1 5I'],
  ['Cr', 'CHROMIUM CHROME'],
  ['Ni', 'NICKEL NL N1'],
  ['Mo', 'MOLYBDENUM MOLY M0'],
  ['Cu', 'COPPER'],
  ['V', 'VANADIUM'],
  ['Nb', 'NIOBIUM COLUMBIUM NB/CB CB/NB NB+TA CB+TA'],
  ['Ti', 'TITANIUM'],
  ['Al', 'ALUMINUM ALUMINIUM ALT AL-T AL-TOT ALTOT TAL T-AL A1 AI ALS AL-S S-AL SAL SOLAL SOL-AL'],
  ['N', 'NITROGEN N2'],
  ['B', 'BORON'],
]

const KEYS = new Map<string, ColumnKey>([
  ...ELS.map((symbol): [string, ColumnKey] => [symbol.toUpperCase(), symbol]),
  ...Object.entries(EL_ALIAS),
  ...[...HEADER_WORDS, ...ELEMENT_NAMES].flatMap(([key, words]) =>
    words.split(' ').map((word): [string, ColumnKey] => [word, key]),
  ),
])

/** The column that a heading's word names. An "A" is the elongation when "%" follows it, an "R" a strength with its unit. */
export function keyOf(word: string, next = ''): ColumnKey | undefined {
  if (/^A$/i.test(word) && /^[[(]?%/.test(next)) return 'elong'
  if (/^l[ií]m(?:ite|\.)?$/i.test(word) && /^(?:d['’])?[ée]l[aá]st/i.test(next)) return 'ys'
  if (word === 'R' && unitOf(next)) return 'ts'
  // Elbows are LR, too.
  if (/^L[ER]$/.test(word) && unitOf(next)) return word === 'LE' ? 'ys' : 'ts'
  if (isTitle(word, next)) return undefined
  return named(word) ?? named(word.replace(/(?<=.)[[(].*$/, '')) ?? named(withoutUnit(word)) ?? translated(word)
}

/** "LE/YS", "Dureza/Hardness", but not the ratio "YP/TS" */
function translated(word: string): ColumnKey | undefined {
  const [own = '', other = '', more] = word.split('/')
  const key = other.length > 1 && more === undefined ? named(other) : undefined
  return [undefined, key].includes(named(own)) ? key : undefined
}

/** "Tensile test" stands over all strengths, "Yield ratio" and the "Proof load" of a nut beside them. */
const isTitle = (word: string, next: string) =>
  (/^tensi(?:le|on)$/i.test(word) && /^(?:test|propert|result)/i.test(next)) ||
  (/^yield$/i.test(word) && /^ratio/i.test(next)) ||
  (/^proof$/i.test(word) && /^load/i.test(next))

function named(word: string): ColumnKey | undefined {
  const name = word.replace(/[.:,*()[\]=|\\'"`~_]|-$/g, '').toUpperCase()
  const latin = /[A-Z]/.test(name) ? name.replace(/[぀-鿿]/g, '') : name
  return (
    KEYS.get(latin) ??
    KEYS.get(latin.replaceAll('%', '')) ??
    KEYS.get(inEnglish(latin).toUpperCase()) ??
    unscanned(latin) ??
    BEGINNINGS.find(([, start]) => start.test(latin))?.[0]
  )
}

const inEnglish = translator('mills')

/** "YIE1D", "TENSI1E", "Cc": what a scan makes of letters. */
const unscanned = (name: string) =>
  /^([CPSVW])\1$/.test(name)
    ? KEYS.get(name[0]!)
    : /^[A-Z]*[01][A-Z]+$/.test(name)
      ? KEYS.get(name.replace(/1/g, 'L').replace(/0/g, 'O'))
      : undefined

/** Words run together or broken over two lines: "YieldStrength", "Elonga-". */
const BEGINNINGS: [ColumnKey, RegExp][] = [
  ['ys', /^YIELD(?:ST|PO)/],
  ['ts', /^(?:ULTIMATE)?TENSILEST/],
  ['elong', /^E[L1]ONG|^ELN|^ALARG|^ALLONG|^ALONG/],
]

/** "Rm/MPa", "YS0.2%" */
const withoutUnit = (word: string): string =>
  word
    .replace(/(?<=\p{L})(?:0[.,]2 ?%?|[x×*]10+)$/iu, '')
    .replace(/(?<=.)[/-][^/-]+$/, unit => (unitOf(unit) || /%/.test(unit) ? '' : unit))
