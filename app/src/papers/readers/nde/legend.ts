// Finds what a report says that the letters of its results mean: "e = acceptable, ne = not acceptable".
import { lines } from '../labelled-values.ts'
import { wordsInEnglish } from './other-languages.ts'
import { resultOf } from './results.ts'
import { type Verdict, verdictOf } from './verdicts.ts'

const EXPLAINED =
  /(?<![\p{L}\d/.-]|\bnot )([\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}]{1,4}|[\p{L}.]{2,15}(?= ?=)|[○◯×✕△]|\d(?= ?=)) ?[=:–-] ?(?:[^=:;,/]{1,25}\/ ?)?(?:(?:result|weld|joint) )?((?:not? |non[- ]?|un-?|does not )?(?:acc|rej|sat|unsat|pass|fail|compl|conf|repair|re-?sho+t|re-?expos|re-?take|cut|fulfil)[a-z]*(?: (?:indic|defect|discont|imperf|flaw|required|needed|necess)[a-z]*)?)/giu

/** "AC accettabile / acceptable – NA non accettabile / not acceptable", "AC accept RP repair" */
const WITHOUT_MARK =
  /(?<=^|[–;,-] ?|\p{Ll} |\s{2})([A-Z]{1,3}) (?:[^–;,/]{1,25}\/ ?)?((?i:(?:(?:does )?not |non[- ]?|un)?(?:acc|rej|sat|conf|compl|repair|reshoot)[a-z]*))(?: (?:not )?satisfactory| (?:not )?accept\w*)?(?=$| ?[–;,-]| [A-Z]{1,3} | \(|\s{2})/gu

/** "K   Kabul / Accept" over "T   Tamir / Repair", in columns of their own */
const IN_COLUMNS =
  /(?<=^|\s{2})([A-Z]{1,3}) {2,}(\p{L}[\p{L} ]{1,24}\/ ?(?:accept|reject|repair|re-?sho+t)\w*)(?=$|\s{2})/gimu

/** By letter as printed; of what was not tested, no result. One that is explained twice differently is unclear. */
export function legendOf(text: unknown): Map<string, Verdict> {
  const legend = new Map<string, Verdict>()
  // "G: Grieta. AC:" goes on with "Aceptable. RE: Rechazable".
  for (const line of lines(String(text).replace(/(?<=\b[A-Z]{1,3} ?[:=]) *\n/g, ' ')).map(wordsInEnglish)) {
    const beside = Array.from(line.matchAll(WITHOUT_MARK))
    const explained = beside.length > 1 ? beside : Array.from(line.matchAll(EXPLAINED))
    // "VT: accepted" alone is a result.
    if (explained.length < 2 && !/=/.test(line)) continue
    for (const [, letter = '', words = ''] of explained) {
      // "i.O. = in Ordnung", in English already; "OK" is never anything else
      if (letter.length > 1 && (letter.length > 3 ? resultOf(letter) : resultOf(letter) === 'Accept')) continue
      const meaning = verdictOf(words.replace(/\bfulfil\w*/i, 'accept').replace(/^cut$/i, 'cut out'))
      const other = legend.get(letter)
      legend.set(letter, other === undefined || other === meaning ? meaning : 'Unclear')
    }
  }
  for (const [, letters = ''] of wordsInEnglish(String(text)).matchAll(NOT_TESTED))
    if (!legend.has(letters)) legend.set(letters, '')
  // "ACC" and "REJ" say it themselves.
  for (const [letter, meaning] of listed(String(text)))
    if (!legend.has(letter) && !(letter.length > 1 && resultOf(letter))) legend.set(letter, meaning)
  const inColumns = Array.from(String(text).matchAll(IN_COLUMNS))
  for (const [, letter = '', words = ''] of inColumns.length > 1 ? inColumns : [])
    if (!legend.has(letter)) legend.set(letter, verdictOf(words.split('/').at(-1)))
  for (const [, accept = '', reject = ''] of String(text).matchAll(ACCEPT_OR_REJECT)) {
    if (!legend.has(accept)) legend.set(accept, 'Accept')
    if (!legend.has(reject)) legend.set(reject, 'Reject')
  }
  if (PLUS_OR_MINUS.test(String(text)))
    for (const [sign, meaning] of [
      ['+', 'Accept'],
      ['–', 'Reject'],
      ['-', 'Reject'],
    ] as const)
      legend.set(sign, meaning)
  const meaning = meaningOfPositive(text)
  for (const [word] of meaning ? String(text).matchAll(/\b(?:posi|nega)tiv[eoi]\b/gi) : [])
    legend.set(word, /^p/i.test(word) === (meaning === 'Accept') ? 'Accept' : 'Reject')
  return legend
}

/**
 * "S satisfactory", and elsewhere "U unsatisfactory"; "1 Godkjent / Accepted" over "2 Reparasjon / Repair". One that
 * accepts and one that rejects make a list.
 */
function listed(text: string): [string, Verdict][] {
  const entries = lines(text).flatMap(line =>
    line.split(/\s{2,}|[;·•]/).flatMap((part): [string, Verdict][] => {
      const [, code = '', said = ''] = CODE.exec(part.trim()) ?? []
      const meanings = said.split(/ ?\/ ?/).map(words => verdictOf(wordsInEnglish(words)))
      const meaning = meanings.find(one => /Accept|Reject|Retake/.test(one))
      return code && meaning ? [[code, meaning]] : []
    }),
  )
  const ofKind = (kind: RegExp) => {
    const all = entries.filter(([code]) => kind.test(code))
    const isList = /^[01]*$/.test(all[0]?.[0] ?? '') || kind !== DIGIT
    const says = (verdict: Verdict) => all.some(([, meaning]) => meaning === verdict)
    return isList && says('Accept') && says('Reject') ? all : []
  }
  return [...ofKind(DIGIT), ...ofKind(/^\p{Lu}+$/u)]
}

const DIGIT = /^\d$/
/** No counts, "8 accepted", and no words: "ALL accepted". */
const CODE =
  /^(?:\p{L}+:? )?(?!(?:ALL|NO|NOT|IS|ARE|WAS|BE|TO|AND|OR|THE|IF|FOR|ANY|ONE|TWO|SIX|TEN|OK)\b)(\d|\p{Lu}{1,3}) (?!.* \p{Lu}{1,3}(?: |$))(\p{L}[^\d,]{1,60})$/u

/** "N.E. - Não exigido": under "Root" and "Final", one of the two may not be asked for. */
const NOT_TESTED =
  /(?<![\p{L}\d/.-])(?!RE|RP|AC)(\p{Lu}[\p{Lu}./]{1,4}) ?[=:–-] ?(?i:not (?:required|applicable|requested|examined|tested|inspected|performed|carried out))\b/gu

/** "P / F" and "S/U" as a heading */
const ACCEPT_OR_REJECT = /(?:^|\s{2})(?:\p{Lu}[\p{L} ]+ )?(P(?= ?\/ ?F)|S(?= ?\/ ?U)) ?\/ ?([FU])(?=\s{2}|$)/gmu

/** "Ergebnis + / –" */
const PLUS_OR_MINUS = /(?:^|\s)\+ ?\/ ?[–-](?=\s|$)/m

/** Italian and Polish offices call a sound weld positive; elsewhere a positive test shows a defect. */
function meaningOfPositive(text: unknown): Verdict {
  if (/\besit[oi]\b/i.test(String(text))) return 'Accept'
  const ofSound = lines(text).filter(line => NOTHING_SEEN.test(line))
  const [isPositive, isNegative] = [/\bpositive\b/i, /\bnegative\b/i].map(word => ofSound.some(line => word.test(line)))
  return isPositive === isNegative ? '' : isPositive ? 'Accept' : 'Reject'
}

/** In a cell of its own */
const NOTHING_SEEN = /(?:^|\s{2})(?:none|nil|no (?:relevant |recordable )?(?:indications?|defects?))(?=\s{2}|$)/i
