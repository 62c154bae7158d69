// The page from which every printed report is made: one style, a header with project and document number, and
// the blocks that reports share. The host prints it, with the title and page numbers at the foot.
import { today } from '../../kernel/common/days.ts'
import { proj } from '../../kernel/window/database.ts'
import { askHost } from '../../kernel/window/host.ts'
import { Html, html, type Value } from '../../page/html.ts'
import { showFailure, toast } from '../../page/toast.ts'
import { PRODUCT } from '../../product.ts'
import type { Report } from '../common/channels.ts'
import { exportName } from '../common/file-name.ts'
import { PAPER_FONTS } from './column-widths.ts'

interface ReportPage {
  title: string
  docNo: string
  /** Beside the document number: revision, date … An empty value shows as a dash. */
  meta?: readonly (readonly [label: string, value: Value])[]
  body: Html
  /** The header fills a sheet of its own, as on a manual. */
  cover?: boolean
  /** Above and below the title, where the document is not about the open project. */
  subject?: readonly [above: string, below: string]
}

/** A complete page. */
export function rptShell({ title, docNo, meta = [], body, cover, subject }: ReportPage): string {
  const { name, client, site } = proj()
  const [above, below] = subject ?? [[client, site].filter(Boolean).join(' · '), name]
  const row = ([label, value]: readonly [string, Value]) =>
    html`<tr><td>${label}</td><td><b>${value || '—'}</b></td></tr>`
  // The host prints it at the foot of each page: a loose page of a controlled document still tells its revision.
  const revision = meta.find(([label]) => label === 'Revision')?.[1]
  const number = !title.includes(docNo) && docNo
  const foot = [[below, title].filter(Boolean).join(' — '), number, revision && `rev ${revision}`]
  return html`<!doctype html><html lang="en"><head><meta charset="utf-8"><title>${foot.filter(Boolean).join(' · ')}</title>
    <style>${new Html(RPT_CSS)}</style></head><body>
    <header ${cover && html`class="cover"`}><div>
        <p class="client">${above}</p>
        <h1>${title}</h1><p class="project">${below}</p></div>
      <div class="document"><b>${PRODUCT}</b><table class="meta"><tbody>${[['Document', docNo] as const, ...meta].map(row)}</tbody></table></div>
    </header>${body}</body></html>`.toString()
}

/**
 * Many reports as one page, which prints in a fraction of the time. Each keeps its own foot, but for the page numbers.
 * The element of the first has the id `r0`.
 */
export function reportsTogether(pages: readonly string[]): string {
  const parts = pages.map(page => /<title>(.*?)<\/title>[\s\S]*?<body>([\s\S]*)<\/body>/.exec(page)!.slice(1))
  const feet = parts.map(([title = ''], at) => {
    const text = new DOMParser().parseFromString(title, 'text/html').documentElement.textContent
    return `@page r${at} { @bottom-left { content: ${JSON.stringify(text)} } }`
  })
  return html`<!doctype html><html lang="en"><head><meta charset="utf-8"><style>${new Html(RPT_CSS)}
      @page { margin: 0.5in 0.5in 0.6in; color: #777; font: 8px sans-serif }
      @page { @bottom-right { content: "Prepared with ${PRODUCT}" } }
      section + section { break-before: page }
      ${new Html(feet.join('\n').replaceAll('<', '\\3c '))}</style></head>
    <body>${parts.map(([, body = ''], at) => html`<section id="r${at}" style="page: r${at}"><a href="#r${at}"></a>${new Html(body)}</section>`)}</body></html>`.toString()
}

/** Free text: each block between blank lines is a paragraph that keeps its line breaks. */
export function paras(text: string | undefined): Html {
  const blocks = (text ?? '').split(/\n\s*\n/).map(block => block.trim())
  const written = blocks.filter(Boolean)
  return written.length > 0 ? html`${written.map(block => html`<p class="pre">${block}</p>`)}` : NOT_WRITTEN
}

/** One item on each line. */
export function bullets(text: string | undefined): Html {
  const items = (text ?? '').split('\n').filter(line => line.trim())
  return items.length > 0 ? html`<ul>${items.map(item => html`<li>${item.trim()}</li>`)}</ul>` : NOT_WRITTEN
}

const NOT_WRITTEN = html`<p class="muted">Not yet written.</p>`

/** Room for signatures by hand. */
export const signBlock = (rows: readonly (readonly [role: string, name?: string, date?: string])[]): Html =>
  html`<table class="sign"><thead><tr><th>Role</th><th>Name</th><th>Signature</th><th>Date</th></tr></thead>
    <tbody>${rows.map(([role, name, date]) => html`<tr><td>${role}</td><td>${name}</td><td></td><td>${date}</td></tr>`)}</tbody></table>`

/** A table of the report. One of thousands of rows is cut into several, which print in a fraction of the time. */
export function reportTable(
  headings: readonly Value[],
  rows: readonly (readonly Value[])[],
  widths?: readonly string[],
): Html {
  const parts = Array.from({ length: Math.max(1, Math.ceil(rows.length / ROWS_AT_ONCE)) }, (_, at) =>
    rows.slice(at * ROWS_AT_ONCE, (at + 1) * ROWS_AT_ONCE),
  )
  return html`${parts.map(
    part => html`<table class="${widths && 'fixed'}">${widths && html`<colgroup>${widths.map(width => html`<col style="width: ${width}">`)}</colgroup>`}
      <thead><tr>${headings.map(heading => html`<th>${heading}</th>`)}</tr></thead>
      <tbody>${part.map(row => html`<tr>${row.map(cell => html`<td ${!widths && isShort(cell) && html`class="short"`}>${withWholeNumbers(inWholeNames(cell))}</td>`)}</tr>`)}</tbody></table>`,
  )}`
}

const ROWS_AT_ONCE = 500

/** A day, with its time, or a number of a document, such as "ISO-002 sh. 2", which nobody wants to read in two lines. */
const isShort = (cell: Value): boolean =>
  typeof cell === 'string' && /^\S{1,14}(?: sh\. \S{1,3}| \d\d:\d\d)?$/.test(cell)

/** "5 (12-P-1001)" is parted at its blank alone. */
export function withWholeNumbers(cell: Value): Value {
  if (typeof cell !== 'string' || !/\s/.test(cell) || !/\d-|-\d/.test(cell)) return cell
  const isNumber = (word: string) => word.length < 16 && /-/.test(word) && /\d/.test(word)
  return cell.split(/(\s+)/).map(word => (isNumber(word) ? html`<span class="short">${word}</span>` : word))
}

/** The eight welders of a pipeline joint, "PL-11/PL-12/PL-13/…", stand several to a line, and none in two. */
function inWholeNames(cell: Value): Value {
  if (typeof cell !== 'string' || !/^[^\s/]{1,14}(?:\/[^\s/]{1,14}){2,}$/.test(cell)) return cell
  const lines = cell.match(/(?:[^/]+\/?){1,3}/g) ?? []
  return lines.map(names => html`<span class="short">${names}</span><wbr>`)
}

/** Saves a report on the project as a PDF. */
export const savePdf = (what: string, page: string, landscape = false): Promise<void> =>
  savePaper(exportName(proj().name, what, today(), 'pdf'), page, landscape)

/** The same for a paper that is filed under its own number. */
export const savePaper = (suggestedName: string, page: string, landscape = false): Promise<void> =>
  print({ suggestedName, html: page, landscape }, 'PDF saved')

/** For sheets that go with the work, such as labels: their own style lays them out to the edge of the paper. */
export const saveSheets = (suggestedName: string, page: string, said: string): Promise<void> =>
  print({ suggestedName, html: page, bare: true }, said)

async function print(report: Report, said: string): Promise<void> {
  try {
    if (await askHost('report:pdf', report)) toast(said)
  } catch (failure) {
    showFailure(`Could not save the PDF: ${(failure as Error).message}`)
  }
}

export const RPT_CSS = `
  body { margin: 0; color: #1a1f26; background: #fff; font: 10.5pt/1.4 ${PAPER_FONTS}; overflow-wrap: break-word }
  header { display: flex; justify-content: space-between; gap: 24pt; padding-bottom: 9pt; margin-bottom: 12pt; border-bottom: 2.25pt solid #1a1f26 }
  header .client { font-size: 8.5pt; letter-spacing: .06em; text-transform: uppercase; color: #667080 }
  header p, header h1 { margin: 0 }
  header .project { margin-top: 2pt }
  /* Beside a long value the title keeps its room, and beside a long title numbers and days stay in one line. */
  header .document { flex: none; max-width: 45%; text-align: right; font-size: 8.5pt }
  h1 { font-size: 18pt; line-height: 1.2 }
  .cover { flex-direction: column; height: 9.6in; margin: 0; border: 0; break-after: page }
  .cover > :first-child { margin: auto 0; padding-left: 18pt; border-left: 4.5pt solid #d97818 }
  .cover .client { font-size: 12pt }
  .cover h1 { margin: 12pt 0; font-size: 32pt }
  .cover .project { font-size: 15pt }
  .cover .document { max-width: none; text-align: left; font-size: 10pt }
  .cover .meta { margin: 6pt 0 0 }
  .cover .meta td { padding: 2pt 18pt 2pt 0 }
  h2 { font-size: 12.5pt; margin: 18pt 0 6pt; padding-bottom: 3pt; border-bottom: 1pt solid #d97818; break-after: avoid }
  h3 { font-size: 11pt; margin: 12pt 0 4pt; break-after: avoid }
  p { margin: 0 0 7pt; orphans: 3; widows: 3 }
  p:has(+ table) { break-after: avoid }
  .pre { white-space: pre-line }
  .muted { color: #667080 }
  .small { font-size: 8.5pt; break-before: avoid }
  .legend span { margin-right: 14pt }
  .legend svg { vertical-align: -1.5pt }
  .good { color: #1d7a3e; font-weight: 700 }
  .bad { color: #b3261e; font-weight: 700 }
  ul { margin: 0 0 7pt; padding-left: 16pt }
  a { color: inherit; text-decoration: none }
  .contents { padding: 0; list-style: none }
  .contents li { display: flex; justify-content: space-between; gap: 12pt; padding: 2pt 0; border-bottom: .75pt dotted #c4cad2 }
  [data-page-of] { font-style: normal }
  table { width: 100%; border-collapse: collapse; margin: 0 0 9pt; font-size: 9.5pt }
  table.fixed { table-layout: fixed; overflow-wrap: anywhere }
  th, td { border: .75pt solid #c4cad2; padding: 3pt 5pt; text-align: left; vertical-align: top }
  th { background: #f1f3f6; font-weight: 600 }
  tr { break-inside: avoid }
  /* No row of a table stands alone on its page. */
  tbody tr:first-child:not(:last-child), tbody tr:nth-last-child(2) { break-after: avoid }
  thead { display: table-header-group }
  .number { text-align: right }
  .short, td > .good, td > .bad { white-space: nowrap }
  table.fixed span.short { display: inline-block; max-width: 100%; white-space: normal }
  /* Logs of thousands of rows with many columns. */
  .dense table { font-size: 7.5pt; line-height: 1.3 }
  .dense :is(th, td) { padding: 2pt 3pt }
  .meta { width: auto; margin: 4pt 0 0 auto }
  .meta td { border: 0; padding: 1pt 0 1pt 13pt; color: #667080 }
  .meta td:first-child { white-space: nowrap }
  .meta b { color: #1a1f26 }
  .sign { margin-top: 12pt; break-inside: avoid }
  /* Electronic signatures stand with what they approve. */
  .sign:has(+ h2) { break-after: avoid }
  .sign th:first-child { width: 20% }
  .sign th:last-child { width: 16% }
  .sign td { height: 34pt }
  /* Nobody signs a page that does not tell what for. */
  h2:has(+ .sign) { break-before: avoid }
`
