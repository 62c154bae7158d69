// "Getting started": what a new user does first. It ticks itself off from the data.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { afterHeading, go, render } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { toast } from '../../../base/page/toast.ts'

/**
 * False until the user hides it, so a newcomer sees the checklist without any setting.
 */
const hidden = remembered('tolvex-checklist-hidden', false)

/**
 * Asks every registered step anew at each drawing, so no progress is stored that could go stale.
 * Without any steps 0 equals 0, which returns early and keeps the share from dividing by zero.
 */
function checklist(): Html | '' {
  const steps = EXT.firstSteps.toSorted((a, b) => a.place - b.place)
  // Runs parallel to the sorted `steps`: the template reads `done[at]` by the same index, so both
  // must keep one order.
  const done = steps.map(step => step.isDone())
  const count = done.filter(Boolean).length
  if (hidden.get() || count === steps.length) return ''
  // 2 of 7 steps gives 28.57, shown as 29%.
  const share = Math.round((count / steps.length) * 100)
  return html`<section class="card checklist">
    <div class="section-head"><div><h2>Getting started</h2>
        <p>${count} of ${steps.length} done · about an hour for your first project</p></div>
      <div class="bar" role="img" aria-label="${share}% done"><i style="width: ${share}%"></i></div>
      <button class="button small" data-act="gs-hide" title="Hide the checklist (bring it back from ${home()})">Hide</button></div>
    <ol>${steps.map(
      ({ title, text, act = 'go', screen }, at) =>
        html`<li><button class="step${done[at] && ' done'}" data-act="${act}" data-v="${screen}"><span class="number">${done[at] ? '✓' : at + 1}</span><b>${title}</b><small class="muted">${text}</small></button></li>`,
    )}</ol>
  </section>`
}

/** Where a hidden checklist is brought back. */
const HOME = 'data'
/**
 * Looked up at each call, so a view that is registered after this module loads is still found.
 */
const home = (): string => EXT.views[HOME]?.label ?? ''

const hiddenNote = (): Html | '' =>
  hidden.get()
    ? html`<section class="card danger"><span><b>Getting started checklist</b> is hidden.</span>
        <span class="buttons"><button class="button small" data-act="gs-show">Show it again</button>
          <button class="button small" data-act="g-shortcuts">Keyboard shortcuts</button></span></section>`
    : ''

export function installChecklist(): void {
  afterHeading.add(screen => (screen === 'dashboard' ? checklist() : screen === HOME ? hiddenNote() : ''))
  EXT.actions['gs-hide'] = () => {
    // Set before render(), which reads it back; the other way round the checklist would be drawn
    // once more.
    hidden.set(true)
    render()
    toast(`Checklist hidden — bring it back from ${home()}`)
  }
  EXT.actions['gs-show'] = () => {
    // Cleared before the dashboard is drawn, for the same reason.
    hidden.set(false)
    go('dashboard')
  }
}
