// The sections of the turnover book, in the order in which they come unless the user moves them. Each tells what it
// holds of the scope; its pages are made only once the book is built.
import { today } from '../../../base/kernel/common/days.ts'
import { inParts } from '../../../base/kernel/common/steps.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { pause } from '../../../base/kernel/window/steps.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { registry } from '../../../base/page/registry.ts'
import { columnWidths, type TableLook } from '../../../base/reports/window/column-widths.ts'
import { reportTable, rptShell, withWholeNumbers } from '../../../base/reports/window/report-page.ts'
import type { BookDocument } from '../common/records.ts'
import type { TurnoverScope } from '../common/scope.ts'

interface TurnoverSection {
  /** Its name on the screen. */
  label: string
  /** Each has its own bookmark. One without a page and without documents is left out of the book. */
  parts: (scope: TurnoverScope) => SectionPart[]
}

export interface SectionPart {
  title: string
  /** "214 welds" */
  holds?: string
  /** Long ones are made in parts, between which keys and clicks get through. */
  page?: () => string | Promise<string>
  landscape?: true
  docs: BookDocument[]
}

/** By their keys. The cover stands before all of them. */
export const TO_SECTIONS = registry<TurnoverSection>('section of the turnover book')

export const bookNumber = (): string => `TOP-${today()}`

export const sectionPage = ({ label }: TurnoverScope, title: string, body: Html): string =>
  rptShell({ title, docNo: bookNumber(), meta: [['Scope', label]], body })

/** Each document once, however many records name it. */
export function filed(docs: readonly { title: string; stored: string | undefined }[]): BookDocument[] {
  const found = new Map<string, BookDocument>()
  for (const { title, stored } of docs) if (stored && !found.has(stored)) found.set(stored, { title, stored })
  return [...found.values()]
}

/** What a row is about. A number is not parted at its hyphen. */
export const nameCell = (name = ''): Html =>
  html`<b>${name.length < 15 ? html`<span class="short">${name}</span>` : withWholeNumbers(name)}</b>`

/** A table of thousands of rows. */
export async function longTable<Item>(
  headings: readonly string[],
  items: readonly Item[],
  row: (item: Item) => Value[],
  /** Of a table with many columns. */
  look?: TableLook,
): Promise<Html> {
  const tables: Html[] = []
  const widths = look && items.length > 0 ? columnWidths(headings, items, row, look) : undefined
  for (const part of inParts(items)) {
    tables.push(reportTable(headings, part.map(row), widths))
    await pause()
  }
  return tables.length > 0 ? html`${tables}` : reportTable(headings, [])
}

interface OnePage {
  title: string
  heading: string
  /** What its rows are: "weld". */
  noun: string
  many?: string
  rows: readonly unknown[]
  body: () => Html | Promise<Html>
  docs?: readonly { title: string; stored: string | undefined }[]
  landscape?: true
  /** Its page comes also without rows: that there is nothing is an answer as well. */
  always?: boolean
}

/** A section of one page with a register, and its filed documents. */
export function onePage(scope: TurnoverScope, given: OnePage): SectionPart[] {
  const { title, heading, noun, many, rows, body, docs = [], landscape, always } = given
  const hasPage = always || rows.length > 0
  return [
    {
      title,
      holds: plural(rows.length, noun, many),
      docs: filed(docs),
      ...(landscape && { landscape }),
      ...(hasPage && { page: async () => sectionPage(scope, heading, await body()) }),
    },
  ]
}
