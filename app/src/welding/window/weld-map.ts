// The weld map: every weld of the project as one square, in rows by line class.
import { NUMCMP } from '../../kernel/common/text.ts'
import { proj, pWelds } from '../../kernel/window/database.ts'
import { flags } from '../../kernel/window/flags.ts'
import { type Html, html } from '../../page/html.ts'
import { lineRule } from '../common/nde-rules.ts'
import type { WeldRecord } from '../common/records.ts'
import { type WeldState, WSTATE, weldState } from './weld-state.ts'

/** The squares appear one after another the first time only. */
let mapShown = false
/**
 * The delay grows by 5 ms per square and reaches its limit of 700 ms at the 141st, so a large
 * project does not keep the user waiting.
 */
const DELAY_MS = 5
const LONGEST_DELAY_MS = 700

export function weldMap(): Html | '' {
  const welds = pWelds().sort((a, b) => NUMCMP(a.weldNo, b.weldNo))
  if (welds.length === 0) return ''
  const project = proj()
  // Flags without a weld contribute an empty list, which `flatMap` drops.
  const flagged = new Set(
    flags.flatMap(({ severity, weldId }) => (severity === 'critical' || severity === 'high' ? (weldId ?? []) : [])),
  )
  const states = new Set<WeldState>()
  // Noted after the return for an empty project, so that a map without welds does not use up the
  // one animation.
  const appearing = !mapShown
  mapShown = true
  let count = 0

  // Besides drawing, it records the weld's state for the legend and advances the counter for the
  // delay. It must therefore run once per weld, in the order of display.
  const square = (weld: WeldRecord): Html => {
    const state = weldState(project, weld)
    states.add(state)
    const isFlagged = flagged.has(weld.id)
    const name = [weld.weldNo, weld.welders || 'no welder', WSTATE[state], isFlagged && 'flagged']
      .filter(Boolean)
      .join(' · ')
    const delay = Math.min(DELAY_MS * count++, LONGEST_DELAY_MS)
    return html`<button class="weld ${state}${isFlagged ? ' flagged' : ''}" data-act="open-weld" data-id="${weld.id}"
      title="${name}" aria-label="${name}"${appearing && html` style="animation: appear 200ms ${delay}ms backwards"`}></button>`
  }

  // Welds without a line class share the group "—". The sign is only for display and is turned
  // back into an empty string before the rule is looked up.
  const groups = [...Map.groupBy(welds, weld => weld.lineClass || '—')].sort(([a], [b]) => NUMCMP(a, b))
  const rows = groups.map(([lineClass, members]) => {
    const { pct, method } = lineRule(project, lineClass === '—' ? '' : lineClass)
    return html`<h3>Line class ${lineClass} <small class="muted">${members.length} welds · ${pct}% ${method}</small></h3>
      <div class="weld-row">${members.map(square)}</div>`
  })
  // The rows have to be built before this point, because the legend lists only the states that
  // `square` has met.
  return html`<section class="card weld-map">
    <div class="legend"><h2>Weld map</h2>${(Object.keys(WSTATE) as WeldState[])
      .filter(state => states.has(state))
      .map(state => html`<span><i class="weld ${state}"></i>${WSTATE[state]}</span>`)}
      ${flagged.size > 0 && html`<span><i class="weld flagged"></i>Has a critical or high flag</span>`}</div>
    ${rows}
  </section>`
}
