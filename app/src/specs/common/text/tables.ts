// Tables of examinations, as most specifications have one: each row becomes a requirement of its own.
import type { PageLine } from './pages.ts'

export interface Column {
  heading: string
  value: string
}

export interface TableRow {
  text: string
  columns: Column[]
}

const COUNTS =
  /\b(?:RT|UT|PAUT|MT|PT|VT|NDE|NDT)\b|%|(?:^|\b)(?:radiograph|ultrason|magnetic|penetrant|visual|volumetric|surface test|examination|extent|per\s?cent)/i

export class ExaminationTable {
  private headings: string[]
  /** The last row with a cell for each column. */
  private whole: string[] | undefined

  private constructor(headings: string[]) {
    this.headings = headings
  }

  /** When its headings, its caption or its first row name an examination, an extent or a percentage. */
  static at({ cells }: PageLine, caption: string, next: PageLine | undefined): ExaminationTable | undefined {
    const isHeading = (cell: string) =>
      cell.length <= 45 && !/^\d|\d\s?%|[.:;]$/.test(cell) && !/\b(?:shall|must)\b/.test(cell)
    const below = next?.cells ?? []
    const counts = [caption, ...cells].some(text => COUNTS.test(text)) || below.some(cell => /\d\s?%/.test(cell))
    return cells.length > 1 && below.length > 1 && counts && cells.every(isHeading)
      ? new ExaminationTable(cells)
      : undefined
  }

  /** The second line of the headings, "class | pressure | (%)", or the same headings on the next page. */
  isHeading({ cells }: PageLine): boolean {
    if (cells.join() === this.headings.join()) return true
    if (this.whole || !cells.length || !cells.every(cell => /^[a-z(%]/.test(cell))) return false
    const missing = this.headings.length - cells.length
    if (missing === 0) this.headings = this.headings.map((heading, at) => `${heading} ${cells[at]}`)
    else
      this.headings = this.headings.map((heading, at) => (cells[at - missing] === '(%)' ? `${heading} (%)` : heading))
    return true
  }

  row({ cells }: PageLine): TableRow | undefined {
    if (cells.length < 2 || cells.some(cell => cell.length > 160)) return undefined
    const whole = cells.length === this.headings.length ? cells : this.completed(cells)
    if (!whole) {
      // Nobody can tell which cell is missing, so all headings stand before the row.
      const columns = cells.map(value => ({ heading: '', value }))
      return { text: `${this.headings.join(' / ')}: ${cells.join(' / ')}`, columns }
    }
    this.whole = whole
    const columns = whole.map((value, at) => ({ heading: this.headings[at]!, value }))
    return { text: columns.map(({ heading, value }) => `${heading}: ${value}`).join(' · '), columns }
  }

  /** The first cells of a row can stand for those below it too: then figures and words still meet their columns. */
  private completed(cells: readonly string[]): string[] | undefined {
    const missing = (this.whole?.length ?? 0) - cells.length
    const above = this.whole?.slice(missing) ?? []
    const fits =
      missing > 0 && cells.some(isFigure) && cells.every((cell, at) => isFigure(cell) === isFigure(above[at]!))
    return fits ? [...this.whole!.slice(0, missing), ...cells] : undefined
  }
}

const isFigure = (cell: string): boolean => /^[<>≤≥±\s]*\d/.test(cell) || /^(?:-|–|—|n\/?a|nil|none)$/i.test(cell)
