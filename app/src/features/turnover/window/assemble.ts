// Puts the book together: the ticked sections in the user's order and under the user's names, behind a cover with the
// contents, what is still open, and room to sign.
import { today } from '../../../base/kernel/common/days.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { pause } from '../../../base/kernel/window/steps.ts'
import { Html, html } from '../../../base/page/html.ts'
import {
  type BookPart,
  MOST_DOCUMENTS,
  MOST_PARTS,
  type PrintedTogether,
} from '../../../base/reports/common/channels.ts'
import { paras, reportsTogether, reportTable, rptShell, signBlock } from '../../../base/reports/window/report-page.ts'
import { sigTable } from '../../quality/window/signatures.ts'
import { outstanding } from '../common/completeness.ts'
import { COVER } from '../common/layout.ts'
import type { CustomSection } from '../common/records.ts'
import { bookNumber, type SectionPart, sectionPage } from './sections.ts'
import {
  chosen,
  completeness,
  customSection,
  defaultName,
  layout,
  partsOf,
  scopeNow,
  sectionKeys,
} from './turnover-state.ts'

/** A part whose pages are not made yet. */
interface PlannedPart extends SectionPart {
  key: string
  /** Reports that have no part of their own. */
  reports?: readonly SectionPart[]
}

/** What the signatures under a turnover book are about: the book of a project, whatever its scope. */
export const signedId = (): string => `to|${proj().id}`

/** The cover first. */
export async function toParts(): Promise<BookPart[]> {
  const { id } = proj()
  const keys = sectionKeys().filter(key => !chosen.without.has(key))
  const hasCover = keys[0] === COVER
  const parts: BookPart[] = []
  for (const part of fitting(keys.flatMap(plan), MOST_PARTS - Number(hasCover))) {
    parts.push(await written(part))
    // Its name would stand on the pages of this one.
    if (proj().id !== id) throw new Error('another project was opened meanwhile.')
  }
  return hasCover ? [cover(parts), ...parts] : parts
}

/** The user's name is that of a section's only part; several keep their own. */
function plan(key: string): PlannedPart[] {
  const own = customSection(key)
  const parts = own ? customParts(own) : partsOf(key)
  const name = layout().names[key]
  const [only] = parts
  const named = name && only && parts.length === 1 ? [{ ...only, title: name }] : parts
  return named.flatMap(part => inTurns({ ...part, key }))
}

export function customParts({ title, note, docs }: CustomSection): SectionPart[] {
  const filed = docs.filter(({ stored }) => stored)
  const page = note.trim() && (() => sectionPage(scopeNow(), title, paras(note)))
  return page || filed.length > 0 ? [{ title, docs: filed, ...(page && { page }) }] : []
}

/** With more documents than a part of the book holds, a section has several. */
function inTurns(part: PlannedPart): PlannedPart[] {
  const turns = Math.max(1, Math.ceil(part.docs.length / MOST_DOCUMENTS))
  return Array.from({ length: turns }, (_, at) => ({
    ...(at === 0 ? part : { key: part.key, title: `${part.title} (${at + 1})` }),
    docs: part.docs.slice(at * MOST_DOCUMENTS, (at + 1) * MOST_DOCUMENTS),
  }))
}

/** Hundreds of test packs or coating reports become the documents of one part, until the book can hold all. */
function fitting(parts: PlannedPart[], most: number): PlannedPart[] {
  if (parts.length <= most) return parts
  const sections = [...Map.groupBy(parts, ({ key }) => key)]
  const [key, largest] = sections.reduce((one, other) => (other[1].length > one[1].length ? other : one))
  if (largest.length === 1) return parts
  const together: PlannedPart = {
    ...{ key, title: layout().names[key] || defaultName(key) },
    reports: largest.filter(({ page }) => page),
    docs: largest.flatMap(({ docs }) => docs),
  }
  const others = parts.flatMap(part => (part === largest[0] ? [together] : part.key === key ? [] : [part]))
  return fitting(others, most)
}

async function written({ title, page, landscape, reports = [], docs }: PlannedPart): Promise<BookPart> {
  const html = await page?.()
  const printed: PrintedTogether[] = []
  for (let at = 0; at < reports.length; at += MOST_TOGETHER)
    printed.push(await together(reports.slice(at, at + MOST_TOGETHER)))
  return { title, html, landscape, docs: [...printed, ...docs] }
}

const MOST_TOGETHER = 50

/** Between two of them keys and clicks get through. */
async function together(reports: readonly SectionPart[]): Promise<PrintedTogether> {
  const pages: string[] = []
  for (const { page } of reports) {
    pages.push((await page?.()) ?? '')
    await pause()
  }
  return { html: reportsTogether(pages), reports: reports.map(({ title }, at) => ({ id: `r${at}`, title })) }
}

function cover(parts: readonly BookPart[]): BookPart {
  const { label, welds } = scopeNow()
  const open = completeness().filter(({ missing }) => missing.length > 0)
  const filed = ({ docs = [] }: BookPart) => docs.filter(doc => 'stored' in doc).length || ''
  const page = rptShell({
    title: 'Turnover package',
    docNo: bookNumber(),
    meta: [
      ['Scope', label],
      ['Date', today()],
      ['Welds', welds.length.toLocaleString('en')],
    ],
    body: html`<h2>Contents</h2>
      ${reportTable(
        ['#', 'Section', 'Filed documents', 'Page'],
        parts.map((part, at) => [at + 1, part.title, filed(part), html`<i data-page-of="${at + 1}"></i>`]),
        ['6%', '64%', '18%', '12%'],
      )}
      ${
        open.length > 0
          ? html`<h2>Open items at issue</h2><ul>${open.map(check => html`<li>${check.label}: ${outstanding(check)}</li>`)}</ul>`
          : html`<p class="good">All completeness checks met at issue.</p>`
      }
      <h2>Acceptance</h2>
      ${signBlock([['Prepared by (QC)', '', today()], ['Reviewed by (QC manager)'], ['Accepted by (client)']])}
      ${sigTable('turnover', signedId())}
      <h2>Filed documents left out</h2>
      <table><thead><tr><th>Document</th><th>Reason</th></tr></thead>${new Html('<tbody data-left-out></tbody>')}</table>`,
  })
  return { title: layout().names[COVER] || defaultName(COVER), html: page, hasContents: true, docs: [] }
}
