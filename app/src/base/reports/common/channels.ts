// What leaves the app: printed reports, workbooks, web pages and the turnover book.
import type { WrittenJson } from '../../desktop/common/bridge.ts'

export interface ReportChannels {
  /** Asks where to save, prints the page and opens the file. Answers its path. */
  'report:pdf': (report: Report) => string | null
  /**
   * The book is sent by `buildBook` and read by `receivedBook`: as JSON its pages would hold up the window and the
   * host for seconds. Null when the user cancels, whether the dialog or the work.
   */
  'turnover:build': (book: WrittenJson, planLength: number) => BuiltBook | null
  /** Project and client stand over each printed page. */
  'export:xlsx': (
    sheets: WrittenJson,
    workbook: { suggestedName: string; project: string; client: string },
  ) => string | null
  /** Asks where to save a text file, and opens it when it is a web page. `label` says what kind of file it is. */
  'file:saveText': (file: { suggestedName: string; content: string; ext: string; label: string }) => {
    path: string
  } | null
}

export interface Report {
  suggestedName: string
  /** A complete page with its styles inside. Its scripts do not run, and nothing is loaded from outside. */
  html: string
  landscape?: boolean
  /** For labels and travelers, whose own layout fills the sheet: portrait, without margins and footer. */
  bare?: boolean
}

/** Its pages are text in the window, and bytes in the host. */
export interface TurnoverBook<Page = string> {
  suggestedName: string
  title: string
  parts: BookPart<Page>[]
}

export interface BookPart<Page = string> {
  title: string
  /** Printed as the first pages of the section. */
  html?: Page
  landscape?: boolean
  docs?: PartDocument<Page>[]
  /**
   * The first part of a book can hold its contents: `<i data-page-of="2"></i>` gets the page on which the part begins that
   * stands second after it, and `<tbody data-left-out></tbody>` a row for each thing that the book lacks.
   */
  hasContents?: boolean
}

/** So many a book takes at most, and so many documents each of them; what goes beyond is listed as left out. */
export const MOST_PARTS = 60
export const MOST_DOCUMENTS = 2000

/** A filed document, by its path in the documents folder; or reports that are printed together, each with its own bookmark. */
export type PartDocument<Page = string> = { title: string; stored: string } | PrintedTogether<Page>

export interface PrintedTogether<Page = string> {
  html: Page
  /** By the ids of their elements. */
  reports: { id: string; title: string }[]
}

export interface BuiltBook {
  path: string
  pages: number
  /** Those that gave at least one page. */
  sections: number
  skipped: Skipped[]
}

/** What the book lacks, and why. */
export interface Skipped {
  title: string
  reason: string
}
