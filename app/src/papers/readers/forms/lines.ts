// The lines of a form and their cells.
import { normResult } from '../../../trade/result-words.ts'

/** Two cells of a line are parted by a wide gap, which the host writes as three blanks. */
const GAP = /\s{3,}|\t|\s\|\s/

/**
 * Trimmed lines, blank ones left out. Tabs, upright bars and the lines to write on ("____", "....")
 * become gaps, "[ ]" and "[X]" boxes, and no run of blanks is longer than a gap; so one pattern fits every way a form is set.
 */
export const formLines = (text: unknown): string[] =>
  String(text ?? '')
    .replaceAll('\r', '')
    .split('\n')
    .map(line =>
      line
        .replace(/[¼-¾⅐-⅞]/g, sign => ` ${sign.normalize('NFKC').replace('\u2044', '/')}`)
        .replace(/[℃℉]/g, sign => (sign === '℃' ? '°C' : '°F'))
        .replace(/(?<![a-z\d])N0(?![a-z\d])/gi, 'No')
        .replace(/(?<![\p{L}\d])N ?[°º]\.?(?= |:|$)/giu, 'No.')
        .replace(/(?<![\w.])([PFA])\. ?No(s?)\b/gi, '$1-No$2')
        .replace(/(?<![\w.] ?)([PFA]) (?=N[oO]s?\b)/g, '$1-')
        .replace(/\[\s{0,5}\]|\(\s{1,5}\)/g, '☐')
        .replace(/\[\s?[x✓✔]\s?\]|\([x✓✔]\)|\|[x✓✔]\|/gi, '☒')
        // "Dicke [mm]"
        .replace(/\[ ?(mm|in\.?|°[CF]|MPa|N\/mm[²2]) ?\]/gi, '($1)')
        // "..8.."
        .replace(/(?<!\S)\.{2,}(?=[^\s.])|(?<=[^\s.])\.{2,}(?!\S)/g, '   ')
        .replace(/_{2,}|\.{4,}|(?<!\S)\|(?!\S)/g, '   ')
        .replace(/\s+/g, run => (run.includes('\t') ? '   ' : ' '.repeat(Math.min(run.length, 3))))
        .replace(/\bGr\b\.? ?(?=No\b)/gi, 'Group ')
        .replace(/\b(?<=(?:WPS|PQR|Cert\w*|Certificat\w*) )N\.(?=:|$| {3}|\t)/gi, 'No.')
        // "Weld deposit t"
        .replace(/(?<=\bdeposit(?:ed)?(?: metal)?) t(?= {3}|:|$)/i, ' thickness')
        // "Process        : GTAW"
        .replace(/ {1,3}:(?= )/g, ':')
        .trim(),
    )
    .filter(line => line !== '')

/** Those of welding forms. In the sentences of a letter "ISO-204 Rev 3, then" tells something. */
export const weldingLines = (text: unknown): string[] =>
  formLines(text).map(line =>
    withoutOtherScript(line)
      // "Todas / All"
      .replace(/\b(?:tod[oa]s|tou(?:s|tes)|tutt[ei]|alle|wszystkie)(?: ?\/ ?all)?(?=$| {3})/gi, 'All')
      .replace(/\bAll \/ All\b/g, 'All')
      // "1.6 mm à/to 12.7 mm"
      .replace(/ (?:[aà]|hasta|bis|do) ?\/ ?to /gi, ' to ')
      // "PQR-12 Rev.0 & PQR-19 Rev.1"
      .replace(/(?<=\d) \(?rev\.? ?[\dA-Z]{1,2}\)?(?= ?(?:[,;&/]|and\b))/gi, ''),
  )

const LETTERS = String.raw`(?:[/·]? ?[\p{Script=Han}\p{Script=Hangul}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Cyrillic}\p{Script=Thai}\p{Script=Arabic}\p{Cc}\p{Co}]){1,40}`
const OTHER_SCRIPT = new RegExp(`(?<=^| {3})${LETTERS} ?/? ?(?=[A-Za-z])|(?<=[A-Za-z.)]) ?${LETTERS}(?=$|:| {3})`, 'gu')
/** "용접자세 Position" without the words for those who read no English. Names and answers stand alone in their cell, but for "RT 不合格". */
export const withoutOtherScript = (line: string): string =>
  line.replace(OTHER_SCRIPT, words => (normResult(words) ? words : ''))

export const cols = (line: string): string[] =>
  line
    .split(GAP)
    .map(cell => cell.trim())
    .filter(cell => cell !== '')

/** Cells without those that only name their unit; "(mm)" is handed on to the numbers beside it. */
export function valueCells(cells: string[]): string[] {
  const isUnit = (cell: string) => /^\((?:in|mm)\.?\)$/i.test(cell)
  const unit = cells.find(isUnit)
  return cells.filter(cell => !isUnit(cell)).map(cell => withUnit(cell, unit))
}

/** A unit that is printed with the label holds for each number that has none: "Thickness (mm): 12.7". */
export function withUnit(value: string, label = ''): string {
  const unit = /°\s?F|\bin\b(?!\s*mm)/i.test(label) ? undefined : /mm|°\s?C|(?<=^\(|\d\s?)C(?!\w)/i.exec(label)?.[0]
  if (!unit || /\d\s*(?:mm|in\b|["”″]|[°º]|[CF]\b)|\bNPS|\bsch/i.test(value)) return value
  // "2t" is twice the coupon's thickness, "141: 3.0" that of a process.
  return value.replace(/\d+(?:[.,]\d+|\s\d+\/\d+|\/\d+)?(?![.,]?\d| ?t\b| ?: )/gi, number => `${number} ${unit}`)
}

/** Whether a paper gives its measures in millimetres. Pipe of 6" is called so everywhere. */
export const isMetric = (text: string): boolean => /\d ?mm\b|\(mm\)/i.test(text) && !IN_INCHES.test(text)

const IN_INCHES =
  /[.,]\d+ ?(?:["”″]|in(?:ch(?:es)?)?\b)|\d\/(?:16|32) ?["”″]|\d in(?:\.|ch)|\(in(?:ch(?:es)?)?\.?\)|° ?F\b/i
