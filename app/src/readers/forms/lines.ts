// Reads a form line by line and cell by cell: what stands beside a label, and
// the row that carries one value for each welding process.

/** Two cells of a line are parted by a wide gap, which the host writes as three blanks. */
const GAP = /\s{3,}|\t|\s\|\s/

/**
 * Trimmed lines, blank ones left out. Tabs, upright bars and the lines to write on ("____", "....")
 * become gaps, and no run of blanks is longer than a gap; so one pattern fits every way a form is set.
 */
export const formLines = (text: unknown): string[] =>
  String(text ?? '')
    .replaceAll('\r', '')
    .split('\n')
    .map(line =>
      line
        .replace(/[¼-¾⅐-⅞]/g, sign => ` ${sign.normalize('NFKC').replace('\u2044', '/')}`)
        .replace(/_{2,}|\.{4,}|(?<!\S)\|(?!\S)/g, ' ')
        .replace(/\s+/g, run => (run.includes('\t') ? '   ' : ' '.repeat(Math.min(run.length, 3))))
        .trim(),
    )
    .filter(line => line !== '')

/** In these patterns a blank stands for any number of blanks, none included, and letters match in either case. */
export const spaced = (pattern: RegExp): RegExp => new RegExp(pattern.source.replaceAll(' ', '\\s*'), 'i')

export const cols = (line: string): string[] =>
  line
    .split(GAP)
    .map(cell => cell.trim())
    .filter(cell => cell !== '')

export const lineOf = (lines: string[], pattern: RegExp): string => lines.find(line => pattern.test(line)) ?? ''

/** What follows the pattern in the first line that holds it. */
export function restOf(lines: string[], pattern: RegExp): string | undefined {
  for (const line of lines) {
    const found = pattern.exec(line)
    if (found) return line.slice(found.index + found[0].length)
  }
  return undefined
}

/**
 * Word tables and some PDFs put a label and its value on successive lines: each label without a
 * digit or colon is joined with the line below it, unless that is a label too.
 */
export function joinLabelLines(lines: string[], headings?: RegExp): string[] {
  const isBareLabel = (line: string) => /^[a-z][a-z\s()./#-]{2,40}$/i.test(line)
  return lines.map((line, at) => {
    const next = lines[at + 1]
    const joins = next !== undefined && isBareLabel(line) && !isBareLabel(next) && !headings?.test(line)
    return joins ? `${line}   ${next}` : line
  })
}

const REMARK = '(\\([^()]{0,60}\\)|,?\\s?(?:mm|°\\s?[CF]|in\\.)(?!\\w))?'
/** Between label and value; a single blank will do before a number with its unit. */
const SEPARATOR = '(?:\\s*:|\\s*-(?=\\s)|(?=\\s{2})|(?=\\s-?\\d[\\d.,/]{0,9}\\s?(?:[°º"”″]|(?:mm|in|[CF])\\b)))'
/** Beyond a gap a text with a colon is the next label, and this one was left empty. */
const TO_VALUE = '(?:\\s?|\\s{2,}(?!(?:(?!\\s{3})[^:]){1,40}:))'

/** The text beside a label, from the first line on which it is there and passes the test; empty without one. */
export function after(lines: string[], labels: RegExp, accept: (value: string) => boolean = Boolean): string {
  const place = new RegExp(
    `(?:^|\\s{2}|\\|)\\s*(?:${spaced(labels).source})\\s*${REMARK}${SEPARATOR}${TO_VALUE}(\\S.*?)(?=\\s{3}|$)`,
    'i',
  )
  for (const line of lines) {
    const found = place.exec(line)
    const value = found?.at(-1)?.trim().replace(/[;,]$/, '')
    const isHeading = value && /QW-?4\d\d/.test(value)
    if (value && !isHeading && accept(value)) return withUnit(value, found?.at(-2))
  }
  return ''
}

/** The cell after the one that is the label, in lines that are rows of a table. */
export function cellAfter(lines: string[], label: RegExp, accept: (value: string) => boolean = notLabel): string {
  const whole = new RegExp(`^(?:${spaced(label).source})\\s*:?$`, 'i')
  for (const line of lines) {
    const cells = cols(line)
    const value = cells.find(
      (cell, at) => at > 0 && cells[at - 1]!.length < 40 && whole.test(cells[at - 1]!) && accept(cell),
    )
    if (value) return value
  }
  return ''
}

/** False for a text that is the next label rather than a value. */
export const notLabel = (value: string): boolean =>
  !/^(?:test|date|rev|id|stamp|wps|wpq|name|number|no|record|division|company|qualification)\.?(?:\s|$)|:$/i.test(value)

/**
 * The cells of a line that carries one value for each process, such as "F-No.   6   4". With `n`,
 * the last n: forms print the values of the test before the qualified ranges.
 */
export function procRow(lines: string[], label: RegExp, n?: number): string[] {
  const cells = valueCells(cols(untilNextLabel(restOf(lines, label) ?? '')))
  return n ? cells.slice(-n) : cells
}

export const CLASSIFICATION_ROW = spaced(
  /(?:^|\s{3})(?:AWS no\.?|AWS class(?:ification)?|filler metal classification|classification) (?:\(class\)|\(AWS\))?/,
)

/** Filler metal lines hold several fields: "F-No.: 6   A-No.: 1   SFA 5.18". */
const untilNextLabel = (row: string): string =>
  /^.*?\d.*?(?=\b(?:[AF]-?\s?No\b|SFA\b|AWS\b|Spec|Size)|$)/i.exec(row.replace(/^\s*:/, ''))?.[0] ?? row

/** Cells without those that only name their unit; "(mm)" is handed on to the numbers beside it. */
export function valueCells(cells: string[]): string[] {
  const isUnit = (cell: string) => /^\((?:in|mm)\.?\)$/i.test(cell)
  const unit = cells.find(isUnit)
  return cells.filter(cell => !isUnit(cell)).map(cell => withUnit(cell, unit))
}

/** A unit that is printed with the label holds for each number that has none: "Thickness (mm): 12.7". */
export function withUnit(value: string, label = ''): string {
  const unit = /°\s?F|\bin\b(?!\s*mm)/i.test(label) ? undefined : /mm|°\s?C|(?<=^\(|\d\s?)C(?!\w)/i.exec(label)?.[0]
  if (!unit || /\d\s*(?:mm|in\b|["”″]|[°º]|[CF]\b)/i.test(value)) return value
  return value.replace(/\d+(?:[.,]\d+|\s\d+\/\d+|\/\d+)?/g, number => `${number} ${unit}`)
}
