// The list of documents that a transmittal sends, from the tables on its pages.
import type { LayoutCell, PageLayout } from '../document.ts'
import { tables } from '../layout-tables.ts'

export interface TransmittedDocument {
  docNo: string
  rev: string
  title: string
}

const NUMBER_HEADING =
  /\b(?:doc\.?|document|drawing|dwg\.?)\s*(?:no|#)|\bdocument\s*number|(?:^|\s)(?:document|number)$/i

/** "Copies | Date | No. | Description"; elsewhere a bare "No." counts the rows. */
const BARE_NUMBER = /^no\.?$/i
const COPIES = /^(?:copies|qty|quantity)$/i

/** Remarks follow below the list. */
const isDocumentNumber = (text: string): boolean => /\d/.test(text) && !/: |\p{Ll}{3,} \p{Ll}{2,}/u.test(text)

/** The boxes above the list ("☒ Drawings   ☐ Samples") are no heading. */
function isHeader(cells: LayoutCell[]): boolean | undefined {
  if (cells.some(({ s }) => /[☐☒]|: /.test(s))) return false
  const isHeading = (heading: RegExp) => cells.some(({ s }) => heading.test(s))
  const hasNumber = isHeading(NUMBER_HEADING) || (isHeading(BARE_NUMBER) && isHeading(COPIES))
  return (hasNumber && isHeading(/^(?:rev|title|description)/i)) || undefined
}

export function transmittedDocuments(layout?: PageLayout | null): TransmittedDocument[] {
  return tables(layout, { isHeader }).flatMap(({ headers, rows }) => {
    const column = (heading: RegExp) => headers.findIndex(header => heading.test(header))
    const number = column(NUMBER_HEADING)
    const docNo = number < 0 ? column(BARE_NUMBER) : number
    const [rev, title] = [column(/\brev(?:ision)?\b/i), column(/title|description/i)]
    return rows
      .filter(row => isDocumentNumber(row[docNo] ?? ''))
      .map(row => ({ docNo: row[docNo]!, rev: row[rev] ?? '', title: row[title] ?? '' }))
  })
}
