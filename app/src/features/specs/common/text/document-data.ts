// A specification's number, revision, title and date, from its first two pages. Many documents carry them only in
// the header of each page, so they are read before headers are taken out.
import type { SpecMeta } from '../records.ts'
import { documentNumber } from './document-number.ts'
import { revisionAndDate } from './document-revision.ts'
import { titleOf } from './document-title.ts'
import type { PageLine } from './pages.ts'

/** How far down a title page and the first page of text may carry them. */
const HEAD_LINES = 40

export function documentData(pages: readonly PageLine[][]): SpecMeta {
  const top = pages
    .slice(0, 2)
    .flat()
    .filter(line => line.text !== '')
    .slice(0, HEAD_LINES)
  const docNo = documentNumber(top, pages)
  return { docNo, ...revisionAndDate(top), title: titleOf(top, docNo) }
}
