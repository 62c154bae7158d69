// The weld map: every weld of the project as one square, in rows by line class.
// The squares of a large project are drawn in steps, after the rest of the screen.
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { NUMCMP, nameKey, plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { flags } from '../../../base/kernel/window/flags.ts'
import { workOn } from '../../../base/kernel/window/steps.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patchIfOther } from '../../../base/page/patch.ts'
import { lineRule } from '../common/nde-rules.ts'
import type { WeldRecord } from '../common/records.ts'
import { weldsInOrder } from './weld-list.ts'
import { type WeldState, WSTATE, weldStates } from './weld-state.ts'

/** The map of more welds is folded until somebody wants it. */
const MOST_OPEN = 500
/** Squares that are drawn in a millisecond or two. */
const PART = 250
const FRAME_SHARE_MS = 4

/** The squares appear one after another the first time only, and unless moving so many would hold up the window. */
let mapShown = false
const MOST_MOVED = 1000
const DELAY_MS = 5
const LONGEST_DELAY_MS = 700

/** What each part of the map shows once it is drawn, by the id of its element. */
let parts = new Map<string, () => Html>()

export function weldMap(): Html | '' {
  parts = new Map()
  const welds = weldsInOrder()
  if (welds.length === 0) return ''
  const project = proj()
  const stateOf = weldStates(project)
  const states = new Set(welds.map(stateOf))
  const flagged = new Set(
    flags.flatMap(({ severity, weldId }) => (severity === 'critical' || severity === 'high' ? (weldId ?? []) : [])),
  )
  const appearing = !mapShown && welds.length <= MOST_MOVED
  mapShown = true

  let count = 0
  const partOf = (members: WeldRecord[]): Html => {
    const [id, first] = [`squares${parts.size}`, count]
    count += members.length
    parts.set(id, () => {
      const delayOf = (at: number) => appearing && Math.min(DELAY_MS * (first + at), LONGEST_DELAY_MS)
      return html`${members.map((weld, at) => square(weld, stateOf(weld), flagged.has(weld.id), delayOf(at)))}`
    })
    return html`<div id="${id}" data-drawn-apart></div>`
  }

  const groups = [...Map.groupBy(welds, weld => nameKey(weld.lineClass))].sort(([a], [b]) => NUMCMP(a, b))
  const rows = groups.map(([key, members]) => {
    const { pct, method } = lineRule(project, key)
    const starts = Array.from({ length: Math.ceil(members.length / PART) }, (_, part) => part * PART)
    return html`<h3>Line class ${key ? members[0]?.lineClass : '—'} <small class="muted">${plural(members.length, 'weld')} · ${pct}% ${method}</small></h3>
      <div class="weld-row">${starts.map(start => partOf(members.slice(start, start + PART)))}</div>`
  })
  return html`<details class="card weld-map" ${welds.length <= MOST_OPEN && html`open`}>
    <summary><h2>Weld map</h2></summary>
    <div class="legend">${(Object.keys(WSTATE) as WeldState[])
      .filter(state => states.has(state))
      .map(state => html`<span><i class="weld ${state}"></i>${WSTATE[state]}</span>`)}
      ${flagged.size > 0 && html`<span><i class="weld flagged"></i>Has a critical or high flag</span>`}</div>
    ${rows}
  </details>`
}

function square(weld: WeldRecord, state: WeldState, isFlagged: boolean, delay: number | false): Html {
  const name = [weld.weldNo, weld.welders || 'no welder', WSTATE[state], isFlagged && 'flagged']
    .filter(Boolean)
    .join(' · ')
  return html`<button class="weld ${state}${isFlagged ? ' flagged' : ''}" data-act="open-weld" data-id="${weld.id}"
    title="${name}"${delay !== false && html` style="animation: appear 200ms ${delay}ms backwards"`}></button>`
}

/** Belongs after each redraw. A large map grows from frame to frame, since its squares must be laid out too. */
export async function drawSquares(): Promise<void> {
  if (!$('.weld-map[open]')) return
  const wanted = parts
  const steps = drawParts(wanted)
  while (parts === wanted && !workOn(steps, FRAME_SHARE_MS)) await new Promise(requestAnimationFrame)
}

function* drawParts(wanted: Map<string, () => Html>): Steps<void> {
  for (const [id, draw] of wanted) {
    const place = $(`#${id}`)
    if (!place) return
    patchIfOther(place, draw())
    yield
  }
}

export function installWeldMap(): void {
  // The event of a part that folds does not bubble.
  document.addEventListener('toggle', event => (event.target as Element).matches('.weld-map') && drawSquares(), {
    capture: true,
  })
}
