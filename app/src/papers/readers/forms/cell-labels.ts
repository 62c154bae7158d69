// Tells the labels of a form's cell from the values behind them: "Preheat Temp., Min. 150 °F", or several in one
// cell, "WPS No. HW-12 Revision 2 Date 3/4/21", where a form leaves no gap between its fields.
import type { Vocabulary } from './vocabulary.ts'

export interface Label {
  /** What the label is made of: "Min. Preheat Temp. (°C)" is min, pre, heat, temp. */
  words: string[]
  /** Units and brackets within the label: "(°C)". */
  remark: string
  /** What stands behind it, at first in its own cell. */
  values: string[]
}

const TOKEN = /:|\([^()]{0,80}\)|\[[^[\]]{0,80}\]|[^\s:()[\]]+|[()[\]]/g
/** "1 in. O.D. and over" is no paragraph 1. */
const NUMBERING =
  /^(?:\*+\s*|(?:part|section) [a-z\d]{1,2}\s*[-–—:.]\s*|\d{1,2}(?:\.\d{1,2}){0,2}(?:[.)]\s+|\s+(?!(?:date|rev|by)\b))(?=[a-z]{2})(?!(?:in|mm)\b)|[a-z]\)\s+)/i
const UNIT = /^(?:[°º˚][CF]|mm|in\.|inch(?:es)?|deg\.?)[,.]?$/i
const PARAGRAPH = /^QW-?\d{3}(?:\.\d+)*$/i
const LIMIT = /^m(?:in|ax)(?:imum|\.)?:?$/i
const BETWEEN = /^[-–—&/,*.]+$/
/** Names of processes that begin as a label does, "Gas metal arc", or stand before what is theirs: "GTAW: 6, SMAW: 4". */
const PROCESS = /^(?:flux[- ]?core|gas[- ](?:tungsten|metal)[- ]arc|(?:[GS]MAW|GTAW|FCAW|SAW): ?\S)/i

interface Token {
  word: string
  start: number
  end: number
  words: string[] | null
}

const isRemark = ({ word }: Token) => /^[([].+[)\]]$/.test(word) || UNIT.test(word) || PARAGRAPH.test(word)
const isPart = (token: Token) => token.words !== null || isRemark(token) || BETWEEN.test(token.word)
const wordsOf = (tokens: Token[]) => tokens.flatMap(({ words }) => words ?? [])

export interface Cell {
  text: string
  /** What stands before the first label: the value of a label to the left, or above. */
  value: string
  labels: Label[]
}

export function readCell(cell: string, vocabulary: Vocabulary): Cell {
  const { wordsOf: labelWords, isSmall } = vocabulary
  const text = withoutTranslation(cell.replace(NUMBERING, ''), vocabulary)
    // "D. DISPOSITION", but not "D. Whitlock"
    .replace(/^[A-H]\. (?=(\S+))/, (letter, word) => (labelWords(word) ? '' : letter))
    .replace(/^(?:[A-Z] ){2,5}[A-Z](?= )/, spread => spread.replaceAll(' ', ''))
    .replace(/(?<=\b(?:no|rev|min|max|temp))\.(?=\d)/gi, '. ')
  if (text.length > 400 || PROCESS.test(text)) return { text: cell, value: cell, labels: [] }
  const tokens: Token[] = Array.from(text.matchAll(TOKEN), ({ 0: word, index }) => ({
    word,
    start: index,
    end: index + word.length,
    words: labelWords(ofMetal(text, word, index)),
  }))
  const places = labelPlaces(text, tokens, vocabulary)
  const labels = places.map(({ from, to }, at) => {
    const label = tokens.slice(from, to)
    const value = text.slice(label.at(-1)!.end, tokens[places[at + 1]?.from ?? tokens.length]?.start)
    const behind = value.replace(/^\s*:?\s*(?:[–—-]+(?=\s)\s*)?/, '').replace(/[;,]?\s*$/, '')
    // "Temperature: Minimum   125 °C"
    const [limit] = LIMIT.exec(behind) ?? []
    const words = label.flatMap(token =>
      isRemark(token) || BETWEEN.test(token.word) ? [] : (token.words ?? [token.word.toLowerCase()]),
    )
    return {
      words: [...new Set([...words, ...(limit ? (labelWords(limit) ?? []) : [])])].filter(
        // "F No." is one word, as "F-No." is.
        (word, _, all) => !isSmall(word) && !(word === 'no' && all.some(other => /^[pfa]-no$/.test(other))),
      ),
      remark: label
        .filter(isRemark)
        .map(({ word }) => word)
        .join(' '),
      values: !behind || limit || /^\([^()]*\)$/.test(behind) ? [] : [behind],
    }
  })
  const value = places[0] ? text.slice(0, tokens[places[0].from]!.start).replace(/^\W+$|[\s,;]+$/, '') : cell
  return { text: cell, value, labels }
}

/** "Name des Schweißers / Welder's name" is the label "Welder's name"; before a colon it may stand first. */
function withoutTranslation(cell: string, { wordsOf }: Vocabulary): string {
  const [whole = '', ...names] = /^([^\d:/]{3,60}?) ?\/ ?([^\d:/]{3,60})(?=:|$)/u.exec(cell) ?? []
  // "From (Company / Name)"
  if (names.some(name => /\([^)]*$|^[^(]*\)/.test(name))) return cell
  // "Joint No./Mối hàn:", but "Type/Grade" is one label.
  if (!whole.includes(' / ') && !/[^\0-\u024f’]|[^\0-\x7f’].*[^\0-\x7f’]/u.test(whole)) return cell
  const isLabel = (text: string) => text.split(' ').every(word => wordsOf(word) !== null || isRemarkOf(word))
  const [label, other] = names.filter(isLabel)
  const isName = label && !other && (label === names[1] || cell[whole.length] === ':')
  // "Geschweißte Dicke (mm) / Deposited thickness"
  const [unit = ''] = / \((?:mm|in\.?|°[CF])\)/.exec(whole.replace(label ?? '', '')) ?? []
  return isName ? label + unit + cell.slice(whole.length) : cell
}

const isRemarkOf = (word: string) => /^\(.*\)$|^\[.*\]$/.test(word) || UNIT.test(word)

interface Place {
  from: number
  to: number
}

function labelPlaces(text: string, tokens: Token[], vocabulary: Vocabulary): Place[] {
  const unknown = unknownLabel(text, tokens, vocabulary)
  const places = unknown ? [unknown] : []
  for (let at = unknown?.to ?? 0; at < tokens.length; ) {
    let to = at
    while (to < tokens.length && isPart(tokens[to]!)) to++
    const next = Math.max(to, at + 1)
    while (to > at + 1 && BETWEEN.test(tokens[to - 1]!.word)) to--
    // "No. WPS 12-FC": the number begins with these letters.
    if (to > at + 1 && /^(?:WPS|PQR|WPQ)$/.test(tokens[to - 1]!.word) && /^no\.?$/i.test(tokens[to - 2]!.word)) to--
    let from = at
    // "Min. Interpass Temp." behind a value: the limit belongs to that value.
    while (from < to && !startsLabel(tokens[from]!, at === 0, vocabulary)) from++
    if (isLabel(tokens, { from, to }, places, vocabulary)) places.push({ from, to })
    at = next
  }
  return places
}

const startsLabel = ({ word, words }: Token, isFirst: boolean, { isSmall }: Vocabulary): boolean =>
  words !== null && (isFirst || (!words.every(isSmall) && !LIMIT.test(word) && !/^(?:qualified|by)$/.test(word)))

/** Behind a value only what surely is a label ends it: "Base metal" may be where a specimen broke. */
function isLabel(tokens: Token[], { from, to }: Place, places: Place[], vocabulary: Vocabulary): boolean {
  const { isSubject, isSmall, hasSentences } = vocabulary
  const words = wordsOf(tokens.slice(from, to))
  if (hasSentences && tokens[to]?.word === ':') return words.length > 0
  if (hasSentences) return words.length > 0 && from === 0 && isClosed(tokens, to, words.some(isSubject))
  if (!words.some(isSubject)) return false
  if (from === 0 || tokens[to]?.word === ':') return true
  // "Thickness: Groove   1/8 to 1 in.", "PWHT: Temperature Range   None"
  if (tokens[from - 1]!.word === ':' && places.at(-1)?.to === from - 1) return words.some(word => SUB_LABEL.has(word))
  const own = new Set(words.filter(word => !isSmall(word)))
  // "Calder Testing Laboratory, Newport" is a name with its place.
  const isSure = (own.size > 1 || words.some(word => ALONE.has(word))) && !tokens[to - 1]!.word.endsWith(',')
  return isSure && to < tokens.length && /^[A-Z]/.test(tokens[from]!.word)
}

/** "NCR No. 12", "Disposition ☐ Repair", or all of the cell; "Weld No. 12 was cut out" is a sentence. */
function isClosed(tokens: Token[], to: number, hasSubject: boolean): boolean {
  const [next, ...others] = tokens.slice(to, to + 3).map(({ word }) => word)
  // The end of a sentence on a line of its own: "joint."
  const isEndOfSentence =
    next === undefined && /^\p{Ll}/u.test(tokens[0]!.word) && /\p{L}{4}\.$/u.test(tokens.at(-1)!.word)
  if (isEndOfSentence) return false
  // "DISPOSITION (circle one) Use-as-is Repair"
  const isPrint = tokens.slice(0, to).every(token => isRemark(token) || /^[A-Z]{5,}$/.test(token.word))
  if (isPrint && /^\p{Lu}\p{Ll}/u.test(next ?? '')) return hasSubject
  if (next === undefined || /^[☐☒☑□■]/.test(next)) return hasSubject
  // "NCR No. 12", "Weld ID 3-W5"
  return (
    /[.#°º]$|^(?:no|id|number)$/i.test(tokens[to - 1]!.word) &&
    /\d/.test(next) &&
    !others.some(word => /^\p{Ll}{2,}$/u.test(word))
  )
}

const SUB_LABEL = new Set(['groove', 'fillet', 'temp', 'time', 'range', 'pqr'])
const ALONE = new Set([
  'id',
  'process',
  'date',
  'rev',
  'stamp',
  'fillet',
  'f-no',
  'a-no',
  'p-no',
  'sfa',
  'pqr',
  'thk',
  'dia',
  'position',
])

/** "Type of lineup clamp:" and "Expiry date:" are labels, though not all of their words are known. */
function unknownLabel(text: string, tokens: Token[], vocabulary: Vocabulary): Place | undefined {
  const colon = tokens.findIndex(({ word }) => word === ':')
  const opening = tokens.findIndex(token => !isPart(token))
  const isWhole = colon > opening && colon <= 8 && !/\d/.test(text.slice(0, tokens[colon]!.start))
  if (vocabulary.hasSentences && !isHeading(text, tokens.slice(0, colon), vocabulary)) return undefined
  return isWhole && (opening === 0 || !isPart(tokens[colon - 1]!)) ? { from: 0, to: colon } : undefined
}

/** "Lessons learned:", "Probable cause: …"; "We found the following:" and "Travel too fast: amps …" are sentences. */
function isHeading(text: string, label: Token[], { isSubject }: Vocabulary): boolean {
  const isShort = /^\p{Lu}[^\s:]*(?: [^\s:]+){0,4} ?:(?:\s|$)/u.test(text)
  const isSentence = label.some(({ word }) => /^(?:is|are|was|were|has|have|following|follows)$/i.test(word))
  // "Kimball Engineering – Attn: R. Valdez"
  const isValue = label.some(({ word }, at) => /^[–—-]$/.test(word) && label.slice(at + 1).every(isPart))
  return isShort && !isSentence && !isValue && (text.trimEnd().endsWith(':') || wordsOf(label).some(isSubject))
}

/** "P No." is the P-number; a P alone is no label. */
const ofMetal = (text: string, word: string, index: number): string =>
  /^[PFA]$/.test(word) && /^[PFA][ -](?:No|Num|#)/i.test(text.slice(index, index + 6)) ? `${word}-No` : word
