// What this program is, its version, and where it keeps the data.
import { modal } from '../../page/dialogs.ts'
import { type Html, html } from '../../page/html.ts'
import { PRODUCT, SUPPORT_MAIL, WEB_SITE } from '../../product.ts'
import { askHost } from './host.ts'
import { EXT } from './registry.ts'

async function showAbout(): Promise<void> {
  const [version, file] = await Promise.all([askHost('app:version'), askHost('db:location')])
  await modal(() => ({
    title: html`<svg class="mark" viewBox="0 0 26 26" aria-hidden="true"><use href="#mark"/></svg>${PRODUCT}`,
    body: html`<p>Quorvane for piping and industrial construction</p>
      <p>Version ${version}</p>
      <p>Weld and NDE control, client spec review, code minimums, ITPs and hold points, and quality management — all on this computer, no internet needed.</p>
      <p>${webLink(WEB_SITE, WEB_SITE.replace('https://', ''))} · ${webLink(`mailto:${SUPPORT_MAIL}`, SUPPORT_MAIL)}</p>
      <p class="small muted">Code requirements in the library are short summaries with clause references, not code text — read the clause in your purchased edition; the contract edition governs.</p>
      <p class="small muted">Your data file: ${file}</p>`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>Close</button>`,
  }))
}

/** A button: the middle click on a real link would open a second window, which saves over the first one's changes. */
const webLink = (address: string, text: string): Html =>
  html`<button class="link" data-act="web" data-url="${address}">${text}</button>`

export function installAbout(): void {
  EXT.actions.about = showAbout
  EXT.actions.web = link => askHost('open:web', link.dataset.url ?? '')
}
