// The first page of a weld map package: what it is, what it holds, how to read it, and who signed it.
// It is laid out 1224 units wide and printed as large as the isometrics.
import { readFile } from 'node:fs/promises'
import { PDFDocument } from '@cantoo/pdf-lib'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { Html, html } from '../../../base/page/html.ts'
import type { CoverInfo } from '../common/package-texts.ts'
import { SHARED_STYLE } from './printed-styles.ts'

/**
 * The width of the layout in its own units, whatever the paper. `sized` derives the zoom from it,
 * and the widths in `COLUMNS` and `STYLE` are meant for it.
 */
const WIDTH = 1224
/**
 * Found relative to this module, so moving either file breaks the path.
 */
const ICON = new URL('../../../base/page/icon.svg', import.meta.url)

/**
 * `size` is in points. The default of 2448 by 1584 is 34 by 22 inches, at 72 points to the inch.
 */
export async function coverSheet(info: CoverInfo, size = { width: 2448, height: 1584 }): Promise<Uint8Array> {
  const page = html`<!doctype html><html lang="en"><head><meta charset="utf-8"><title>${info.title || 'Weld Map Package'}</title>
    <style>${SHARED_STYLE}${STYLE}${sized(size)}</style></head><body>
    ${band(info, await logo(info.logoPath))}
    <main>
      <div class="two">
        <section><h2>PROJECT</h2><table class="facts"><tbody>${info.project.map(
          ([name, value]) => html`<tr><th class="label">${name}</th><td>${value}</td></tr>`,
        )}</tbody></table></section>
        <section><h2>SUMMARY</h2><div class="tiles">${info.tiles.map(
          ({ label, value, isWarning }) =>
            html`<div class="${isWarning && 'warning'}"><b>${value}</b><span class="label">${label}</span></div>`,
        )}</div></section>
      </div>
      <section class="index"><h2>DRAWING INDEX</h2>${drawingIndex(info.index)}</section>
      <div class="two">
        <section><h2>HOW TO READ THE WELD MAPS</h2>${info.howTo.map(line => html`<p>${line}</p>`)}</section>
        <section><h2>SIGN-OFF</h2>${info.signOff.map(signature)}</section>
      </div>
    </main>
    <footer><span>${info.footer[0]}</span><span>${info.footer[1]}</span></footer></body></html>`
  // The printed PDF is loaded once more only to set its author and creator.
  const document = await PDFDocument.load(await renderPdf(page.toString(), false, true))
  document.setAuthor(info.brand || 'Tolvex')
  document.setCreator('Tolvex Weld Map')
  return document.save()
}

/**
 * The `logo` may be false, and the band then begins with the brand.
 */
const band = ({ brand, subtitle, packageNo, rev, status }: CoverInfo, logo: Html | false): Html =>
  html`<header class="band">${logo}
    <div class="brand"><b>${brand || 'Tolvex'}</b><p class="accent">QUALITY MANAGEMENT  |  WELD MAPPING  |  WELD LOGS</p></div>
    <div class="right"><b>WELD MAP & WELD LOG PACKAGE</b><p>${subtitle}</p>
      <p class="accent">Package ${packageNo}   Rev ${rev}   ${status}</p></div></header>`

/** The company's own, or that of the app. A picture that cannot be read is left out. */
async function logo(file: string | undefined): Promise<Html | false> {
  // The app's icon goes in as SVG markup and a company's picture as an `img`, which is why the
  // styles name both.
  if (!file) return new Html(await readFile(ICON, 'utf8'))
  // A failed read counts like an empty file: both give an empty string, and the next line then
  // returns false instead of stopping the export.
  const picture = await readFile(file, 'base64').catch(() => '')
  return picture !== '' && html`<img alt="" src="data:image/png;base64,${picture}">`
}

/**
 * In the order of the cells of an index row. The widths add up to 1128, which is 1224 less the
 * padding of 24 on both sides of `body` and again of `main`. The styles pick the second and the
 * eighth column by position, so moving a column means changing them too.
 */
const COLUMNS: [name: string, width: number][] = [
  ['Page', 50],
  ['Isometric', 220],
  ['Rev', 50],
  ['Joints', 60],
  ['Sizes', 110],
  ['Shop / FW / FFW', 130],
  ['Tolvex weld nos.', 140],
  ['Client weld IDs', 250],
  ['Notes', 118],
]
/** More would not end above the next section. */
const MOST_ROWS = 6

/**
 * Each row must hold its cells in the order of `COLUMNS`. The eighth column runs right to left, so
 * that a long text is cut at its start; `bdi` keeps that direction from reordering the text
 * itself.
 */
function drawingIndex(rows: string[][]): Html {
  // With 9 rows this is 3: six are shown and the line below says '+ 3 more'. With six rows or
  // fewer it is zero or negative, and there is no such line.
  const more = rows.length - MOST_ROWS
  return html`<table><colgroup>${COLUMNS.map(([, width]) => html`<col style="width: ${width}px">`)}</colgroup>
    <thead><tr>${COLUMNS.map(([name]) => html`<th class="label">${name}</th>`)}</tr></thead>
    <tbody>${rows.slice(0, MOST_ROWS).map(cells => html`<tr>${cells.map(cell => html`<td><bdi>${cell}</bdi></td>`)}</tr>`)}</tbody></table>
    ${more > 0 && html`<p class="more">+ ${more} more isometrics — full list in the weld log (Drawing Register tab)</p>`}`
}

/**
 * Its three parts fill the three columns of the `.signature` grid: role and name, the line to sign
 * on, and the date.
 */
const signature = ([role, name]: [role: string, name: string]): Html =>
  html`<div class="signature"><div><span class="label">${role}</span><p>${name}</p></div>
    <span class="label">Signature</span><span class="label">Date</span></div>`

/**
 * Fits the fixed layout to the paper. A width of 2448 points is 3264 pixels, and divided by 1224
 * that gives a zoom of about 2.67. The height is not stretched on its own but expressed in the
 * same units.
 */
const sized = ({ width, height }: { width: number; height: number }): Html => {
  // In points, of which 72 are an inch; a unit of the page's styles is 1/96.
  const scale = (width * 96) / 72 / WIDTH
  // 1584 points are 2112 pixels, or 792 units at that zoom.
  const high = (height * 96) / 72 / scale
  // The page takes the real size, while the body is given in units and zoomed up to it. It stays
  // one unit short, 791 of 792, which leaves some room before a second page would begin.
  return new Html(`@page { size: ${width}pt ${height}pt; margin: 0 }
    body { width: ${WIDTH}px; height: ${high - 1}px; zoom: ${scale} }`)
}

/**
 * The body hides what does not fit, so longer content is cut off and makes no second page; that is
 * why the index has a limit of rows. The automatic margin pushes the last section of `main` down
 * to the footer. These rules follow `SHARED_STYLE` and win over its rules of equal weight.
 */
const STYLE = new Html(`
  body { display: flex; flex-direction: column; overflow: hidden; padding: 24px; font-size: 11px }
  body::before { content: ""; position: absolute; inset: 24px; border: 1.5px solid var(--ink) }
  header { flex: none; height: 126px; padding: 0 24px }
  header p { white-space: pre }
  header img, header svg { width: 102px; height: 102px; margin-right: 20px; object-fit: contain }
  header .brand { flex: 1; font-size: 15px }
  header .brand b { font-size: 40px; line-height: 1.1 }
  header .right { font-size: 13px }
  header .right b { font-size: 22px }
  main { flex: 1; display: flex; flex-direction: column; gap: 28px; padding: 26px 24px 14px }
  main > :last-child { margin-top: auto }
  .two { display: grid; grid-template-columns: 512px 1fr; gap: 60px }
  h2 { margin-bottom: 12px; padding-bottom: 3px; border-width: 0 0 2px; font-size: 14px }
  .facts td { padding-bottom: 6px; font-size: 13px; font-weight: 700 }
  .facts th { width: 110px; padding-top: 2px; font-size: 10px }
  .tiles { display: grid; grid-template-columns: repeat(4, 1fr); gap: 10px }
  .tiles > div { padding: 10px 12px; background: var(--pale) }
  .tiles b { display: block; font-size: 30px; line-height: 1.15 }
  .tiles .warning b { color: var(--orange) }
  .index th { padding: 0 4px 6px; font-size: 10px; font-weight: 700 }
  .index td { padding: 3px 4px; overflow: hidden; white-space: nowrap; text-overflow: ellipsis }
  .index td:nth-child(2) { font-weight: 700 }
  /* Long numbers differ at their end, which stays. */
  .index td:nth-child(8) { direction: rtl; text-align: left }
  .index tr:nth-child(even) td { background: var(--pale) }
  .more { padding: 4px; color: var(--grey); font-size: 10px }
  h2 + p { font-weight: 700 }
  section > p { margin-bottom: 4px }
  .signature { display: grid; grid-template-columns: 140px 1fr 150px; gap: 20px; align-items: end; min-height: 40px }
  .signature > span { padding-top: 2px; border-top: 1px solid var(--line); font-size: 8px }
  .signature > div { align-self: start }
  footer { flex: none; display: flex; justify-content: space-between; padding: 0 16px 6px; color: var(--grey); font-size: 9px }
`)
