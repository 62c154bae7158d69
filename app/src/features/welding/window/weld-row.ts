// One weld as a row of the weld log.
import { flagsFor, worst } from '../../../base/kernel/window/flags.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { WeldRecord } from '../common/records.ts'
import { picked } from './selection.ts'
import { cells } from './weld-columns.ts'
import { openedWeld } from './weld-drawer.ts'

/**
 * The id `weld-` plus the weld's id is what markReached and weldRows look the row up by, so all
 * must change together. The hidden rows that weldRows draws for the column widths come through
 * here too, under ids such as widest0.
 */
export function weldRow(weld: WeldRecord): Html {
  const marks = [weld.id === openedWeld && 'open', picked.has(weld.id) && 'picked']
  return html`<tr id="weld-${weld.id}" class="${marks.filter(Boolean).join(' ')}" data-act="open-weld" data-id="${weld.id}">
    <td data-act="pick-weld"><input type="checkbox" data-pick="${weld.id}" aria-label="Select weld ${weld.weldNo}" ${
      picked.has(weld.id) && html`checked`
    }></td>
    <td>${flagDot(weld)}${weld.hold && html` <span class="tag">HOLD</span>`}</td>
    <td><b>${weld.weldNo}</b></td>
    ${cells(weld)}
  </tr>`
}

/**
 * Flags of severity info count neither in the number nor in the tooltip: one high and two info
 * flags give a dot with 1.
 */
function flagDot(weld: WeldRecord): Html | '' {
  const serious = flagsFor(weld.id).filter(flag => flag.severity !== 'info')
  if (serious.length === 0) return ''
  const messages = serious.map(flag => flag.message).join('\n')
  return html`<span class="count-dot ${worst(serious)}" title="${messages}">${serious.length}</span>`
}
