// Labels as they are printed: 30 to a Letter page, in the places of Avery 5160 stock.
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { whileWorking } from '../../../base/kernel/window/working.ts'
import { Html, html } from '../../../base/page/html.ts'
import { qrSvg } from '../../../base/page/qr-code.ts'
import type { LabelItem } from '../common/label-items.ts'

/**
 * Three columns of ten rows. It must agree with the grid in STYLE: ten rows of 1 in below a top
 * margin of .5 in fit the 11 in of a Letter page.
 */
const ON_SHEET = 30

/** A complete page. The codes of a whole weld log take a while, in which the window stays usable. */
export async function labelSheets(items: readonly LabelItem[]): Promise<string> {
  // Filled by drawLabels while whileWorking runs its steps, so the sheets can be cut only after
  // the wait.
  const labels: Html[] = []
  // Read once before the wait, so that all labels of a run carry the same project.
  const project = proj().name
  await whileWorking('Drawing the codes…', drawLabels(items, project, labels))
  // 31 labels make two sheets, the second with a single label; no labels make none.
  const sheets = Array.from({ length: Math.ceil(labels.length / ON_SHEET) }, (_, at) =>
    labels.slice(at * ON_SHEET, (at + 1) * ON_SHEET),
  )
  return html`<!doctype html><html lang="en"><head><meta charset="utf-8"><title>Labels</title>
    <style>${new Html(STYLE)}</style></head><body>${sheets.map(sheet => html`<section>${sheet}</section>`)}</body></html>`.toString()
}

/**
 * Pauses after each label, which gives the window its turn. The results go into the array that was
 * passed in, as the steps return nothing.
 */
function* drawLabels(items: readonly LabelItem[], project: string, labels: Html[]): Steps<void> {
  for (const { code, big, small } of items) {
    labels.push(html`<div>${qrSvg(code)}<p><b>${big}</b>${small && html`${small}<br>`}${project}</p></div>`)
    yield
  }
}

/**
 * Across the page, two sides of .1875, three columns of 2.625 and two gaps of .125 make 8.5 in,
 * the full width of Letter. A change to one measure moves labels off their places on the stock.
 */
const STYLE = `
  @page { size: letter; margin: 0 }
  body { margin: 0; color: #000; background: #fff; font: 7.5pt/1.25 Inter, "Segoe UI", "Helvetica Neue", Arial, sans-serif }
  section { display: grid; grid-template-columns: repeat(3, 2.625in); grid-auto-rows: 1in; column-gap: .125in; padding: .5in .1875in 0 }
  section:not(:last-child) { break-after: page }
  div { display: flex; align-items: center; gap: .08in; box-sizing: border-box; padding: .06in .1in; overflow: hidden }
  svg { flex: none; width: .85in; height: .85in }
  p { min-width: 0; max-height: 100%; margin: 0; overflow: hidden; overflow-wrap: anywhere; text-wrap: pretty }
  b { display: block; font-size: 12pt; line-height: 1.15 }
`
