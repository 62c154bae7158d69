// The pages of a document as lines, without the headers and footers that run through it.
import { fold } from '../../../../papers/readers/cell-kinds.ts'
import { asksInWords } from './cues.ts'

export interface PageLine {
  text: string
  /** Pieces that stand far apart: the columns of a table. */
  cells: string[]
  /** What stands above it across the whole table: "Hydrocarbon service". */
  group?: string
}

const EMPTY: PageLine = { text: '', cells: [] }

/** The host writes a wide gap as three blanks; Word and text files may part columns otherwise. */
const GAP = /\s{3,}|\t+|\s\|\s/

export const pagesOf = (text: string): PageLine[][] =>
  withoutUnticked(plainLetters(text))
    .split('\f')
    .map(page => page.split('\n').map(lineOf))

/** Typesetting has letters that no word is found by: joined ones, hyphens that only show where a line breaks. */
const plainLetters = (text: string): string =>
  text
    .replace(/[\r\u00AD\u200B-\u200D\uFEFF]/g, '')
    .replace(/[\u2010\u2011]/g, '-')
    .replace(/[\uFB00-\uFB06]/g, joined => joined.normalize('NFKC'))

/** "☐ 5% ☒ 10% ☐ 100%": what a form offers and nobody ticked is not asked. Elsewhere an empty box begins a list item. */
function withoutUnticked(text: string): string {
  const boxes = text
    .replace(/\[[xX]\]/g, '☒')
    .replace(/\[ ?\]/g, '☐')
    // In a cell of its own a box is a mark.
    .replace(/(?<=^|\s{3}|\t)[☐□☒☑](?=\s{3}|\t|$)/gm, box => (/[☐□]/.test(box) ? '-' : 'X'))
  if (!/[☒☑]/.test(boxes)) return text
  return boxes.replace(/[☐□]\s?(?:[^☐□☒☑.\n]|\.(?=\d))*/g, '').replace(/[☒☑]\s?/g, '')
}

/** Rules of stars or dashes, and "-- End of Section --". */
const NO_TEXT = /^[\W_]*(?:end of (?:section|document|specification)[\W_]*)?$/i

/** Word sets the text of a list item off from its mark. */
const LIST_MARK = /^(?:[-–•▪◦●■□]|\(?[a-z]{1,3}\))$/

function lineOf(line: string): PageLine {
  if (NO_TEXT.test(line)) return EMPTY
  const cells = line.trim().split(GAP).map(fold).filter(Boolean)
  const text = cells.join(' ')
  return { text, cells: cells.length === 2 && LIST_MARK.test(cells[0]!) ? [text] : cells }
}

/** Blanks the lines that stand on half of the pages or more, two at least. */
export function cleanPages(pages: PageLine[][]): PageLine[][] {
  if (pages.length < 2) return pages
  const keys = pages.map(keysOf)
  const onPages = new Map<string, number>()
  for (const key of keys.flatMap(page => Array.from(new Set(page)))) onPages.set(key, (onPages.get(key) ?? 0) + 1)
  const many = Math.max(2, Math.ceil(pages.length / 2))
  const isRunning = (text: string, key: string) => text !== '' && text.length < 140 && onPages.get(key)! >= many
  return pages.map((page, at) =>
    page.map((line, row) =>
      isRunning(line.text, keys[at]![row]!) && !isAboveFigures(line, page[row + 1]) ? EMPTY : line,
    ),
  )
}

/** The headings of a table that fills several pages come again on each. */
const isAboveFigures = ({ cells }: PageLine, next: PageLine | undefined): boolean =>
  cells.length > 2 &&
  !cells.some(cell => /\b(?:rev|page|sheet|doc|date|issue)/i.test(cell)) &&
  cells.length === next?.cells.length &&
  next.cells.slice(1).some(cell => /^(?:\d{1,3}\s?%?|\d{1,3}\s?%.*|[HWRS])$/.test(cell))

/**
 * "Page 3 of 12" and "Page 4 of 12" are one line. Requirements, percentages and numbered clauses that differ in
 * their figures alone are not; nor is a figure within the page, which is the number of a section: "3 Tests", "7 Tests".
 */
function keysOf(page: readonly PageLine[]): string[] {
  const written = page.flatMap(({ text }, row) => (text ? [row] : []))
  const [top = 0, foot = 0] = [written[2], written.at(-3)]
  return page.map(({ text }, row) => {
    const isOwn = asksInWords(text) || /%|per\s?cent|^\d{1,2}\.\d|^(?:line|pipe|piping) class\b/i.test(text)
    const isWithin = row >= top && row <= foot
    return isOwn || (isWithin && /^\d+(?:\.?\s[A-Z]|$)/.test(text)) ? text : text.toLowerCase().replace(/\d+/g, '#')
  })
}

/** A line across a table belongs to the rows below it, up to the next such line. */
export function withGroups(page: readonly PageLine[]): PageLine[] {
  let group = ''
  return page.flatMap((line, at) => {
    const [above, below] = [page[at - 1], page[at + 1]]
    const isWithin = above && below && above.cells.length > 2 && above.cells.length === below.cells.length
    if (isWithin && line.cells.length === 1 && /^[A-Z][^.,;:]{3,40}$/.test(line.text)) {
      group = line.text
      return []
    }
    if (line.cells.length < 3) group = ''
    return group ? { ...line, group } : line
  })
}

/** "6.2 Radiography ........ 14" */
export const CONTENTS = /(?:\.{4,}|(?:\s\.){4,}|…{2,})\s*\d{0,3}$/
