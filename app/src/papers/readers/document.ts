// What a reader is given, and what it answers. The host reads a file into a
// ReadDocument; a reader turns that into proposed values for a person to check.
// Nothing is stored before that person saves the review.

export interface ReadDocument {
  file: string
  /** Path of the stored copy, relative to the documents folder. */
  stored?: string
  /** Pages are parted by a form feed on a line of its own. */
  text?: string | null
  pages?: number
  /** Not of long documents. */
  layout?: PageLayout | null
  ocr?: boolean
  sheets?: ReaderSheet[] | null
  error?: string
  skipped?: boolean
}

export type PageLayout = LayoutPage[]

export interface LayoutPage {
  page: number
  ocr?: boolean
  /** Mean confidence of the OCR engine, 0 to 100. */
  confidence?: number
  lines: LayoutLine[]
}

export interface LayoutLine {
  text: string
  cells?: LayoutCell[]
  /** Points from the foot of the page; a reader uses it only when both lines it compares carry it. */
  y?: number
  h?: number
  /** Tells the drawn tables of a page apart; none for a line that stands in none. */
  table?: number
  /** Where a scan has something that could not be read, in points from the left; nothing where nobody can tell. */
  unread?: number[]
}

/** Edges in points from the left of the page. */
export interface LayoutCell {
  s: string
  x0: number
  x1: number
  /** Its place in a drawn table, where a merged cell takes several columns and rows. */
  grid?: { table: number; columns: Span; rows: Span }
  /** The drawn table that it goes across. */
  table?: number
}

type Span = [first: number, last: number]

export interface ReaderSheet {
  name: string
  /** Records keyed by the header cells' texts. */
  rows?: Record<string, string>[]
  /** The raw grid, blank rows left out. */
  aoa?: string[][]
}

/** `found` has one mark for each value that the reader reports on; `empty`: there was nothing to read. */
export interface ReaderResult<Mark extends string = string> {
  found: Record<Mark, boolean>
  empty: boolean
}
