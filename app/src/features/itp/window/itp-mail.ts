// The plan's correspondence with the client, and the marked-up workbooks that come with it.
import { proj } from '../../../base/kernel/window/database.ts'
import { showGone } from '../../../base/kernel/window/documents.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { go, render } from '../../../base/kernel/window/screen.ts'
import { html } from '../../../base/page/html.ts'
import { attachmentButtons, threadBlock } from '../../mail/window/thread-block.ts'
import { threadKind, threadOf } from '../../mail/window/threads.ts'
import type { ItpRecord } from '../common/records.ts'
import { itpMarkupFrom } from './client-markup.ts'
import { itpTabs, showItp } from './itp-state.ts'

/**
 * Ties the plans to the mail threads. The key of a thread is "itp:" plus the plan's id, the same
 * that the issue of a plan logs its draft under.
 */
export function installItpMail(): void {
  threadKind<ItpRecord>('itp', {
    list: 'itps',
    // The thread counts as open until the plan is approved, so a returned plan still has an open
    // one.
    name: ({ docNo, rev, title, status }) => ({
      ref: docNo,
      word: 'ITP',
      label: 'ITP',
      title: `ITP Rev ${rev}: ${title}`,
      isOpen: status !== 'approved',
    }),
    // Goes to the plans' view, picks the plan with its correspondence tab, and only then draws.
    open(id) {
      go('itp')
      showItp(id, 'mail')
      render()
    },
    contact: ({ clientEmail }) => clientEmail,
    letter: ({ docNo, rev }) => ({ subject: `${docNo} Rev ${rev} — ${proj().name}`, paragraphs: [] }),
  })
  itpTabs.push({
    key: 'mail',
    // The count is left out at zero: "Correspondence", then "Correspondence (2)".
    label({ id }) {
      const { length } = threadOf(`itp:${id}`)
      return `Correspondence${length > 0 ? ` (${length})` : ''}`
    },
    draw: ({ id }) => html`<section class="card">${threadBlock(`itp:${id}`)}</section>`,
  })
  // Offered only on incoming mail of a plan, for names ending in .xls, .xlsx or .xlsm in any case;
  // a PDF gets no button.
  attachmentButtons.add(
    ({ recKey, dir }, { name, stored }) =>
      recKey.startsWith('itp:') &&
      dir === 'in' &&
      /\.xls[xm]?$/i.test(name) &&
      html`<button type="button" class="button small" data-act="mail-markup" data-doc="${stored}">Import as client markup</button>`,
  )
  // The host reads the stored attachment. If it returns nothing, the user is told through showGone
  // and no markup dialog opens.
  EXT.actions['mail-markup'] = async ({ dataset }) => {
    const file = await askHost('itp:markup', dataset.doc)
    if (file) itpMarkupFrom(file)
    else showGone(dataset.doc)
  }
}
