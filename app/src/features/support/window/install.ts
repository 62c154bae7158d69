// Help & updates: the state of the updates, a letter to the maker's support, and what it answered.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { PRODUCT, SUPPORT_MAIL } from '../../../base/product.ts'
import type { UpdateStatus } from '../common/channels.ts'
import { installSupportFile } from './support-file.ts'
import { helpForm, installTickets, tickets } from './tickets.ts'
import { timeText } from './time-text.ts'
import { installUpdates, news, SCREEN, UPD } from './updates.ts'

/**
 * The record is keyed by the phase type, so a phase that is added there fails to compile until it
 * has a sentence here. Each entry gets the whole status, because the details sit in different
 * fields.
 */
const PHASES: Record<UpdateStatus['phase'], (status: UpdateStatus) => string> = {
  idle: () => 'Not checked yet.',
  checking: () => 'Checking…',
  current: () => 'You have the latest version.',
  downloading: ({ available }) => `Downloading ${available?.version}…`,
  ready: ({ ready }) => `Version ${ready?.version} is downloaded and ready.`,
  // An error without a text falls back to the general sentence.
  error: ({ error }) => error || 'Could not check.',
}

/**
 * Everything is read from UPD while drawing, so a new status shows at the next render and nothing
 * is kept here.
 */
const helpView = (): Html => html`${screenHead('Help & updates', `${PRODUCT} ${UPD.version}`)}
  <div class="cards">
    <section class="card"><h2>Updates</h2>${updates()}</section>
    <section class="card"><h2>Get help</h2>
      <p>Describe what went wrong. Tolvex support replies by email and here, and can send back a corrected copy of your data if something needs fixing.</p>
      ${helpForm()}</section>
  </div>
  <div class="section-head"><h2>Your support requests</h2></div>
  ${tickets()}
  <p class="muted between">Email <button class="link" data-act="web" data-url="mailto:${SUPPORT_MAIL}">${SUPPORT_MAIL}</button> any time.
    <button class="link" data-act="sf-open">Tolvex staff: open a support file</button></p>`

/**
 * The id of the progress element is a contract with takeStatus, which finds it and sets its value
 * without a redraw while a download runs. A download at 40 draws the element with value 40 of 100,
 * and later steps move only that value.
 */
function updates(): Html {
  const { phase, progress, available, auto, lastCheck } = UPD
  // A second check cannot be started from here while one runs or a version is coming down.
  const isBusy = phase === 'checking' || phase === 'downloading'
  return html`<p>${PHASES[phase](UPD)}</p>
    ${phase === 'downloading' && html`<progress id="updateProgress" max="100" value="${progress}"></progress>`}
    ${available?.notes && html`<div class="note between"><b>What’s new in ${available.version}</b><p class="written">${available.notes}</p></div>`}
    <div class="buttons between">${phase === 'ready' && html`<button class="button main-action" data-act="upd-install">Restart & update</button>`}
      <button class="button" data-act="upd-check" ${isBusy && html`disabled`}>Check now</button></div>
    <label class="tick"><input type="checkbox" data-input="upd-auto" ${auto && html`checked`}>Check for updates automatically (needs internet; nothing else about your data is sent)</label>
    <p class="muted small between">Last checked ${timeText(lastCheck)}. Updates are signed by Tolvex and install in under a minute; your data is not touched.</p>`
}

/**
 * The view is registered with the function news itself, not its result, so the mark can follow UPD
 * as it changes.
 */
export function installSupport(): void {
  EXT.views[SCREEN] = { draw: helpView, label: 'Help & updates', icon: 'help', section: 'Data', place: 40, news }
  installUpdates()
  installSupportFile()
  installTickets()
}
