// Opening the papers that records point to.
import { type Html, html } from '../../page/html.ts'
import { showFailure } from '../../page/toast.ts'
import { askHost } from './host.ts'
import { EXT } from './registry.ts'

/** In a row of a table: a click on it opens the paper, not the row. */
export const docLink = (stored: string | undefined): Html | '' =>
  stored
    ? html`<button type="button" class="button small" data-act="open-doc" data-doc="${stored}" title="Open the uploaded PDF">PDF</button>`
    : ''

export const showGone = (stored = ''): void => showFailure(`That file is no longer in the documents folder: ${stored}`)

export function installDocuments(): void {
  EXT.actions['open-doc'] = async ({ dataset: { doc = '' } }) => {
    if (!(await askHost('doc:open', doc))) showGone(doc)
  }
}
