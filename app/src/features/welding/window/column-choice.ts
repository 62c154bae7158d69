// The choice of the weld log's columns that this computer hides.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import { closeModal, modal } from '../../../base/page/dialogs.ts'
import { $ } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { WL_COLS } from './weld-columns.ts'

/**
 * Remembers the keys of the hidden columns and turns them into a style sheet that hides their
 * cells by class. The dialog changes the stored list tick by tick, and the style on the page is
 * exchanged each time, so there is nothing to confirm at the end.
 */
const stored = remembered<string[]>('tolvex-wl-hidden', [])

/**
 * Goes through the known columns, not the stored list, so a stored key that no column has any more
 * is ignored.
 */
const wlHidden = (): string[] => WL_COLS.map(({ key }) => key).filter(key => stored.get().includes(key))

/** Stands beside the table, so that a column hides at once, in rows drawn later too. */
export const columnStyle = (): Html =>
  html`<style id="hiddenColumns">${wlHidden().map(key => `.weld-log .${key} { display: none }`)}</style>`

function chooseColumns(): void {
  void modal(() => ({
    title: 'Weld log columns',
    body: html`<p>Untick the columns you don't need. The weld number always shows. Saved on this computer.</p>
      <div class="fields">${WL_COLS.map(
        ({ key, label }) =>
          html`<label class="tick"><input type="checkbox" data-input="column" data-column="${key}" ${
            !wlHidden().includes(key) && html`checked`
          }>${label}</label>`,
      )}</div>`,
    foot: html`<button class="button apart" data-act="wl-cols-all">Show all</button>
      <button class="button main-action" data-act="close-modal" autofocus>Done</button>`,
  }))
}

export function installColumns(): void {
  EXT.actions['wl-cols'] = chooseColumns
  EXT.actions['wl-cols-all'] = () => {
    stored.set([])
    closeModal()
    render()
  }
  EXT.inputs.column = field => {
    const key = field.dataset.column ?? ''
    // The key is taken out first and added back only when unticked, so it cannot be stored twice.
    const others = wlHidden().filter(other => other !== key)
    stored.set(field.checked ? others : [...others, key])
    // Exchanges only the style element; the table is not drawn again and the dialog stays open.
    $('#hiddenColumns')?.replaceWith(document.createRange().createContextualFragment(columnStyle().toString()))
  }
}
