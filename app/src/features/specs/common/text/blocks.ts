// What a specification consists of, once its lines are put together.
import type { Heading } from './headings.ts'
import type { TableRow } from './tables.ts'

export interface Paragraph {
  text: string
  page: number
  /** The clause that it stands in; empty before the first one. */
  clause: string
  /** It begins with that clause's number. */
  isNumbered: boolean
  isItem: boolean
  /** The title of a clause, or a line of the contents: it asks for nothing. */
  isTitle: boolean
  /** The title that it stands under, beside the section's own. */
  title: string
  /** What a list item belongs to: "The following welds shall be radiographed:". */
  lead?: Paragraph
  /** The clause that its own number is below, 3.2 for 3.2.1, or that an item stands in. */
  under?: Paragraph
  /** It was a row of a table. */
  row?: TableRow
  /** The words that lead to that table: "The extent of radiography shall be as follows:". */
  above?: string
  /** It stands below a table and says what its marks mean. */
  isNote?: boolean
}

export type Block = { heading: Heading; page: number } | { paragraph: Paragraph }

/** What stands before it and holds for it as well: "Minimum radiography shall be as follows:" above its percentages. */
export const openingOf = ({ lead, under, title }: Paragraph): string =>
  lead?.text ?? [under?.text ?? '', title].find(text => OPENS.test(text) || OF_EXTENTS.test(text)) ?? ''

const OPENS = /:$|\bas follows\.?$/
/** "Percentage of examination for butt welds (RT)" is no sentence. */
const OF_EXTENTS =
  /\b(?:extent|percentages?|scope|coverage|amount)\b.*(?:examin|radiog|test|\bND[ET]\b|\b[RUMP]T\b).*(?<![.;])$/i
