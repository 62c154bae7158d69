// Tables of examinations, as most specifications have one: each row becomes a requirement of its own.
import type { PageLine } from './pages.ts'

export interface Column {
  heading: string
  value: string
}

const COUNTS =
  /\b(?:RT|UT|PAUT|MT|PT|VT|NDE|NDT)\b|%|(?:^|\b)(?:radiograph|ultrason|magnetic|penetrant|examination|extent|per\s?cent)/i

/** The column headings, when they, the caption or the first row name an examination, an extent or a percentage. */
export function headingRow({ cells }: PageLine, caption: string, next: PageLine | undefined): string[] | undefined {
  const isHeading =
    cells.length > 1 &&
    cells.every(cell => cell.length <= 45 && !/^\d|\d\s?%|[.:;]$/.test(cell) && !/\b(?:shall|must)\b/.test(cell)) &&
    (next?.cells.length ?? 0) > 1 &&
    (cells.some(cell => COUNTS.test(cell)) || COUNTS.test(caption) || next!.cells.some(cell => /\d\s?%/.test(cell)))
  return isHeading ? cells : undefined
}

/** Without a cell for each column nobody can tell which one is missing: then all headings stand before the row. */
export function tableRow(
  { cells }: PageLine,
  headings: readonly string[],
): { text: string; columns: Column[] } | undefined {
  if (cells.length < 2 || cells.some(cell => cell.length > 160)) return undefined
  if (cells.length !== headings.length) {
    const columns = cells.map(value => ({ heading: '', value }))
    return { text: `${headings.join(' / ')}: ${cells.join(' / ')}`, columns }
  }
  const columns = cells.map((value, at) => ({ heading: headings[at]!, value }))
  return { text: columns.map(({ heading, value }) => `${heading}: ${value}`).join(' · '), columns }
}
