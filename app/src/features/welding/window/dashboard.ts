// The first screen: the project in numbers, what needs attention, and all welds at a glance.
import type { Severity } from '../../../base/kernel/common/records.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { counts, grouped, isChecking } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, screenHead, tile, view, whenDrawn } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { summary } from '../common/evaluate.ts'
import { repairLimit } from '../common/lot-checks.ts'
import { flagWithDrawing } from './flag-line.ts'
import { pWelds } from './weld-list.ts'
import { drawSquares, installWeldMap, weldMap } from './weld-map.ts'

const CHIPS: [Severity | 'all', string][] = [
  ['all', 'All'],
  ['critical', 'Critical'],
  ['high', 'High'],
  ['medium', 'Medium'],
  ['info', 'Info'],
]

/** The chip that is chosen. */
let severity: Severity | 'all' = 'all'

/** Findings that are drawn at a time: where a weld log lacks a column, each of its welds has one. */
const BATCH = 200
/**
 * Lives outside the drawing function so that it survives a redraw. For 450 findings it goes 200,
 * 400, 600, and at 600 the "Show more" button is gone.
 */
let drawn = BATCH

/**
 * Builds the whole screen anew from the grouped findings at each draw; the chosen chip and the
 * number of lines drawn are the only state kept here between draws.
 */
function dashboard(): Html {
  const project = proj()
  const lines = grouped()
  // Counted before the chip filters, so the numbers on the chips and tiles stay the same whichever
  // chip is chosen.
  const found = counts(lines)
  const shown = lines.filter(flag => severity === 'all' || flag.severity === severity)
  const severities = CHIPS.map(([key, label]) => [key, label, key === 'all' ? lines.length : found[key]] as const)
  return html`${screenHead(
    project.name,
    [project.client, project.site].filter(Boolean).join(' · ') || 'Quality status from the local weld log',
    html`<button class="button" data-act="export-flags">Export flag report</button>
      <button class="button main-action" data-act="autoselect">Auto-select NDE</button>`,
  )}
  ${tiles(found)}
  <div class="section-head"><h2>What needs attention</h2>${chips('sev', severity, severities)}</div>
  <div class="card tight findings">${shown.length > 0 ? shown.slice(0, drawn).map(flagWithDrawing) : html`<p class="empty">${nothingFound(lines.length)}</p>`}
    ${shown.length > drawn && html`<div class="after-table">Showing ${drawn} of ${shown.length.toLocaleString('en')} <button class="button small" data-act="more-flags">Show more</button></div>`}</div>
  ${weldMap()}`
}

/**
 * The repair rate turns bad only above the limit, not at it. The unrounded rate is compared, while
 * the tile shows one decimal.
 */
function tiles(found: Record<Severity, number>): Html {
  const numbers = summary(db, proj().id)
  const limit = repairLimit(proj())
  return html`<div class="tiles">
    ${tile('Welds in log', numbers.total)}
    ${tile('Welded', numbers.welded)}
    ${tile('Selected for NDE', numbers.selected)}
    ${tile('Examined', numbers.examined)}
    ${tile('Repair rate', `${numbers.repairRate.toFixed(1)}%`, numbers.repairRate > limit ? 'bad' : '')}
    ${tile('Critical flags', found.critical, found.critical ? 'bad' : '')}
    ${tile('High flags', found.high, found.high ? 'warn' : '')}
    ${tile('Welds on hold', numbers.holds)}
    ${EXT.tiles.map(more => more())}
  </div>`
}

/** Says that all is well only when it is, not when a chip hides what was found. */
function nothingFound(hidden: number): string {
  // Comes first because an empty list proves nothing until the checks are through.
  if (isChecking) return 'Still checking…'
  // Called only when no line is shown, so a count above zero means that the chip hides them. With
  // "all" chosen this cannot happen, as nothing is filtered out then.
  if (hidden > 0) return `No ${severity} flags.`
  // An empty project has no findings either, so the welds are looked at before the checks are said
  // to have passed.
  return pWelds().length > 0
    ? 'No issues found. Everything checked passes the project rules.'
    : 'No welds yet. Add welds, import a weld log, or load the demo project from Import / export.'
}

export function installDashboard(): void {
  EXT.views.dashboard = { draw: dashboard, label: 'Dashboard', icon: 'dashboard', section: '' }
  // The squares are drawn after next(), once the rest of the drawing step has run. The hook runs
  // for other screens too, hence the test of the view; the drawing is not waited for.
  whenDrawn.extend(next => () => {
    next()
    if (view === 'dashboard') void drawSquares()
  })
  installWeldMap()
  // Another chip starts again at the first batch, or a list lengthened under one chip would stay
  // long under the next.
  EXT.actions.sev = chip => {
    severity = (chip.dataset.v ?? 'all') as Severity | 'all'
    drawn = BATCH
    render()
  }
  EXT.actions['more-flags'] = () => {
    // Has no upper bound: slice stops at the end of the list by itself.
    drawn += BATCH
    render()
  }
}
