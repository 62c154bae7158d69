// Updates as the user meets them: a bar once one is ready, and a mark at the screen that tells more.
import { askHost, onNotice } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { saveNow } from '../../../base/kernel/window/saving.ts'
import { render, view, windowBars } from '../../../base/kernel/window/screen.ts'
import { leaving } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, toast, toLearn } from '../../../base/page/toast.ts'
import { PRODUCT } from '../../../base/product.ts'
import type { UpdateStatus } from '../common/channels.ts'

/**
 * Names the view, the target of the bar's link and the screen on which no notice of a fix is
 * needed.
 */
export const SCREEN = 'help'

/** As the host told last. */
export let UPD: UpdateStatus = {
  phase: 'idle',
  version: '',
  available: null,
  progress: 0,
  error: '',
  lastCheck: null,
  auto: true,
  tickets: [],
  ready: null,
}

/**
 * One message from support with a fix that is not applied yet is enough.
 */
const isFixWaiting = (): boolean =>
  UPD.tickets.some(({ messages }) =>
    messages.some(({ author, fixUrl, fixApplied }) => author === 'support' && fixUrl && !fixApplied),
  )

export const news = (): string | false => (UPD.phase === 'ready' || isFixWaiting()) && 'Update or support reply waiting'

/**
 * The one place where UPD is replaced. Notices, checks, replies and the first question to the host
 * all end here. The old status is kept to tell what has changed.
 */
export function takeStatus(status: UpdateStatus): void {
  const before = UPD
  UPD = status
  const bar = $<HTMLProgressElement>('#updateProgress')
  // Between two steps of a download only the bar moves, without a redraw. The first step comes
  // from another phase, goes on to render and so draws the bar. On other screens there is no bar,
  // but UPD is up to date for the next draw.
  if (status.phase === 'downloading' && before.phase === 'downloading') {
    if (bar) bar.value = status.progress
    return
  }
  // Told on the change to ready alone, not again with each later status.
  if (status.phase === 'ready' && before.phase !== 'ready')
    toLearn(`Update ${status.ready?.version} downloaded — restart when convenient`)
  // Compared as text, since a new status brings new objects even when nothing in them differs.
  const isOther = JSON.stringify(before.tickets) !== JSON.stringify(status.tickets)
  if (isOther && view !== SCREEN && isFixWaiting()) toLearn('Tolvex support sent a fix — open Help to apply it')
  render()
}

let isAsked = false

function updateBar(): Html | '' {
  // The first screen is drawn: from now on there is something to redraw.
  if (!isAsked) void askHost('update:status').then(takeStatus)
  // Set without waiting for the answer: takeStatus renders, which calls this again, and an unset
  // flag would ask the host once more each time.
  isAsked = true
  if (UPD.phase !== 'ready' || !UPD.ready) return ''
  return html`<div class="note window-bar"><span>${PRODUCT} ${UPD.ready.version} is ready to install.</span>
    <button class="button small" data-act="go" data-v="${SCREEN}">What’s new</button>
    <button class="button small main-action" data-act="upd-install">Restart & update</button></div>`
}

/** What is typed or not saved yet comes first. */
const install = (): void =>
  leaving(document.body, async () => {
    // Data that could not be saved stop the installation.
    if (!(await saveNow())) return
    toast('Installing the update — Tolvex ZOD will reopen in a moment')
    await askHost('update:install').catch(({ message }: Error) => showFailure(message))
  })

export function installUpdates(): void {
  windowBars.add(updateBar)
  onNotice('update:status', takeStatus)
  EXT.actions['upd-check'] = async () => takeStatus(await askHost('update:check'))
  EXT.actions['upd-install'] = install
  // Only tells the host; UPD.auto follows with a later status.
  EXT.inputs['upd-auto'] = ({ checked }) => askHost('update:auto', checked)
}
