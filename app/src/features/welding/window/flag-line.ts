// One finding as a line that leads to what it is about.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { drawingText } from '../common/named-weld.ts'
import { weldsById } from './weld-list.ts'

/** Among the findings of other welds: each drawing may have a weld 4. */
export const flagWithDrawing = (flag: QcFlag): Html => flagItem(flag, drawingOf(flag))

/**
 * Only a finding that leads somewhere becomes a button; the others are plain lines that take no
 * focus.
 */
export function flagItem(flag: QcFlag, drawing: Html | '' = ''): Html {
  const line = html`<span class="tag ${flag.severity}">${flag.severity}</span><span class="category">${flag.category}</span><span>${flag.message}${drawing}</span>`
  const target = leadsTo(flag)
  return target ? html`<button class="flag" ${target}>${line}</button>` : html`<div class="flag">${line}</div>`
}

function drawingOf({ weldId, weldNo }: QcFlag): Html | '' {
  // Nothing is added without both a weld and its number. A weld that is no longer in the list is
  // looked up as an empty record.
  const drawing = weldId && weldNo && drawingText(weldsById().get(weldId) ?? {})
  return drawing ? html` <small class="muted">${drawing}</small>` : ''
}

/**
 * The first match wins: a finding with both a weld and a lot opens the weld, and one with a lot
 * and a stamp, but no view, goes to the lots.
 */
function leadsTo({ weldId, view, lot, stamp, opens }: QcFlag): Html | undefined {
  if (opens) return html`data-act="${opens[0]}" data-id="${opens[1]}"`
  if (weldId) return html`data-act="open-weld" data-id="${weldId}"`
  if (lot === 'pending') return html`data-act="go-welds" data-v="nde"`
  const screen = view || (lot && 'lots') || (stamp && 'welders')
  return screen ? html`data-act="go" data-v="${screen}"` : undefined
}
