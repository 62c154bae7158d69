// Tells which welds a cell names: "W-12", "Weld No. 13 R1", "W-1, W-2 & 5", "W-4 thru W-9", "KP12+350 J-0412".
import { stationAndNumber } from '../../../trade/weld-key.ts'

const WELD = /^([A-Z]{0,4}[-#]?)(\d{1,5})([A-Z]?(?:-?R\d?)?)$/

/** The numbers in capitals; more than one only when every part of the cell is one. None when the cell names no weld. */
export function weldsOfCell(cell: string, prefixes: ReadonlySet<string>): string[] {
  const [station, number] = stationAndNumber(cell)
  if (station) return weldsOfCell(number, prefixes).map(weld => station + weld)
  const text = cell
    .toUpperCase()
    // "9Р1" in Russian letters is the first repair of 9.
    .replace(/(?<=\d)[ -]?Р(?=\d?$)/, ' R')
    .replace(/[АВСЕНКМОРТХ]/g, letter => 'ABCEHKMOPTX'['АВСЕНКМОРТХ'.indexOf(letter)]!)
    // "ISO 0033, 8" butt welds J2, J3 & J4"
    .replace(/^.* (?:WELD|JOINT)S (?=[A-Z]{1,4}-?\d+[A-Z]?(?:, ?| & | AND |$))/, '')
    // "#1", or what scanning left of the line beside it.
    .replace(/^[#\\|_'"“”‘’]+(?=\w)/, '')
    .replace(/^(?:WELD|WLD|JOINT|JT)S?\b\W*(?:NOS?\b)?\W*/, '')
    // "S1 – S2 – S5" is no range.
    .replace(/^([A-Z]{1,4}-?)\d+[A-Z]?(?: [-–] \1\d+[A-Z]?){2,}$/, list => list.replace(/ [-–] /g, ', '))
    // "W1 W2 W3"
    .replace(/^([A-Z]{1,4}-?)\d+[A-Z]?(?: \1\d+[A-Z]?)+$/, list => list.replaceAll(' ', ', '))
    // "W1 – 4"
    .replace(/^([A-Z]{1,4}-?)(\d{1,4}) [-–] (?=\d{1,4}$)/, '$1$2 TO ')
    // "60112-07 thru -10"
    .replace(/^(\S+-)(\d+) (THRU|THROUGH|TO|BIS|[–-]) -(\d+)$/, '$1$2 $3 $1$4')
    // "FW-1 à/to FW-5"
    .replace(/ (?:À|A|AU|BIS|T\/M|TOT|DO)\/(?=TO )/, ' ')
    // "Da 16 a 22"
    .replace(/^(?:DAL?|DEL?|VON|VAN|FROM|OD) (?=\S+ (?:A|AL|BIS|TOT|TO|DO) )/, '')
    // "W8, W9 & W10 - support lugs"
    .replace(/(?<=\d[A-Z]?)(?: [-–—] |, ?)(?!AND\b)[A-Z]{3,}(?![A-Z]*[-#]?\d).*$/, '')
    // "FW119 thru FW121, 10"", "W1, W2 & W3 10" pipe to flange"
    .replace(/(?<=\d[A-Z]?)(?: [-–—] |, ?| )\d+(?:[-./]\d+)*["”″].*$/, '')
    // "Butt weld 552/1", "Set-on branch 552/5"
    .replace(/^(?:[A-Z][A-Z-]+ ){1,3}(?=\d{3}\/\d{1,2}$)/, '')
    // "19 - 24 (6 pcs.)", "1 t/m 8 (100 %)"
    .replace(/(?<=\d) \(\d+ ?(?:\p{L}+\.?|%)\)$/u, '')
    // "ISO 4-2207 WELD 1A"
    .replace(/^(?:[A-Z]+ )?(?=\S*\d)[\w./"-]+ (?:WELD|WLD|JOINT|JT) ?(?:NO\b|#)?\W*(?=[A-Z]{0,4}-?\d+[A-Z]?$)/, '')
    // "W- 13" and "W·13" are scanned; in "W-13 R1" a repair follows.
    .replace(/(?<=^|[\s,;&])([A-Z]{1,4})\s?[-–·]\s?(?=\d)/g, '$1-')
    .replace(/(?<=\d[A-Z]?|\d-[A-Z](?=[ (]))[ (./-]{1,3}R(?:EP(?:AIR)?)?[ .#-]{0,2}(\d)\)?(?!\d)/g, '-R$1')
    // In Poland "23 N1" is the first repair of 23, "23 O1" among the Czechs and "23 K1" in Finland.
    .replace(/(?<=\d[A-Z]?) [NOK]([1-3])$/, '-R$1')
    // "J 1"
    .replace(/^([A-Z]{1,3}) (?=\d{1,4}[A-Z]?$)/, '$1')
    // "J3 (rep.)", "3 rep.", "FW 7 (after repair)"
    .replace(/(?<=\d[A-Z]?) \(?(?:AFTER )?REP(?:AIR)?\b\.?\)?$/, '-R1')
    // "2 & 3 (weldolets)"
    .replace(/(?<=\d) \((?!REP|AFTER)[A-Z]{4,}\)$/, '')
    // "119/6 op." of the Czechs, "V9 jav." of the Hungarians
    .replace(/(?<=\d[A-Z]?) (?:OPR?|JAV)\.$/, '-R1')
    // "SD14 R"
    .replace(/(?<=\d) R$/, '-R1')
    // Welded anew after a cut-out.
    .replace(/(?<=\d[A-Z]?)[ (./-]{1,2}(RW\d?)\)?(?!\w)/g, '$1')
    // A slash parts two numbers of one kind; in "S2/W-1" it parts a spool from its weld.
    .replace(/(?<![A-Z\d])(([A-Z]{1,4}-?)\d{1,5}[A-Z]?)\/(?=\2\d)/g, '$1,')
  const several: string[] = []
  let prefix = ''
  for (const part of text.split(AND).filter(Boolean)) {
    // In "W-1, 2" both are of the same kind.
    const own = /^\d+[A-Z]?(?:-?R\d?)?$|^\d+ /.test(part) ? prefix + part : part
    const welds = rangeOf(own) ?? [own.replace(' ', '')]
    prefix = /^(.*?\D|)\d+[A-Z]?(?:-?R\d?)?$/.exec(welds[0]!)?.[1] ?? ''
    several.push(...welds)
  }
  // "PS118-1, PS118-2"
  const isAlike = (weld: string) => /\d/.test(weld) && withoutNumber(weld) === withoutNumber(several[0]!)
  if (several.length > 1 && (several.every(weld => WELD.test(weld)) || several.every(isAlike))) return several

  // "FW-22, 8" pipe to elbow"
  const [first = '', second = ''] = text.replace(/^(\S+),(?= )/, '$1').split(' ')
  // "1 hr 15 min", "4 mm", "6" NB feed line"
  if ((/^\d+$/.test(first) && UNIT.test(second)) || /^\d+["”″]$/.test(first)) return []
  const weld = prefixes.has(first) ? first + second : first
  // Scanning may leave no digit of a number: W-IO is a weld all the same.
  const letters = /^[A-Z]+(?=-)/.exec(weld)?.[0]
  return /\d/.test(weld) || (letters && prefixes.has(letters)) ? [weld] : []
}

/** "S1 y S2", "W-1, W-2 & 5" */
const AND =
  /\s*(?:[,;&+]|\bAND\b)\s*|(?<=\d[A-Z]?) (?:Y|E|ET|UND|U\.|EN|OG|OCH|I|ORAZ|ȘI|ŞI|SI|VE|JA|ÉS|DAN|И|ТА) (?=[A-Z]{0,4}-?\d)/

export const UNIT = /^(?:HRS?|H|MINS?|SEC|MM|CM|LBS?|KGF?|IN|INCH(?:ES)?|PCS?|OFF|%|°[CF]?)\.?$/i

const withoutNumber = (weld: string) => weld.replace(/\d+[A-Z]?$/, '')

const MOST_IN_RANGE = 100

/** "W-4 THRU W-9", "4 TO 9", "J7-J9": each weld of it. */
export function rangeOf(part: string): string[] | undefined {
  const ends = part
    .replace(SAME_KIND, '$1$2 TO $1$3')
    .split(
      /\s*(?:\b(?:THRU|THROUGH|(?:UP )?TO)\b|\.{2,}|…|\bT\/M\b|\bT\.?E\.?M\b\.?|(?<=\s)(?:A|À|AU|AL|BIS|AŽ|DO|ДO|TOT|TILL?|ATÉ|ILA|ΈΩΣ|ΕΩΣ|FINO A)(?=\s)|[~～÷])\s*/,
    )
  if (ends.length !== 2) return undefined
  const [, prefix = '', from = ''] = numberIn(ends[0]!.replace(' ', '')) ?? []
  const [, otherPrefix = '', to = ''] = numberIn(ends[1]!.replace(' ', '')) ?? []
  const count = Number(to) - Number(from) + 1
  if (!from || !to || (otherPrefix && otherPrefix !== prefix) || count < 2 || count > MOST_IN_RANGE) return undefined
  return Array.from({ length: count }, (_, at) => prefix + String(Number(from) + at).padStart(from.length, '0'))
}

/** Also of "HB14-5" and "FJ/17" */
const numberIn = (weld: string) => WELD.exec(weld) ?? /^([A-Z][A-Z\d]{0,9}[-/]|\d{4,6}-)(\d{1,5})$/.exec(weld)

/** Two numbers with the same letters and a hyphen between them. */
const SAME_KIND = /^([A-Z]{1,4}[- ]?)(\d{1,5})\s?[-–]\s?\1(\d{1,5})$/
