// The project's own sections of the book: design calculations, client forms, as-builts … with their filed documents.
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { field } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, showUndo } from '../../../base/page/toast.ts'
import type { BookDocument, CustomSection } from '../common/records.ts'
import { customSection, layout } from './turnover-state.ts'

/**
 * Asks for title and text first and files nothing yet; documents are added later through
 * editFiles.
 */
async function add(): Promise<void> {
  const values = await askFields<Pick<CustomSection, 'title' | 'note'>>({
    title: 'Custom turnover section',
    fields: [
      { k: 'title', label: 'Section title', full: true },
      { k: 'note', label: 'Introduction page text (optional)', type: 'textarea', full: true },
    ],
    check: ({ title }) => (title ? undefined : { title: 'Give the section a title' }),
  })
  // No values means that the user left the form, and the project stays untouched.
  if (!values) return
  layout().custom.push({ id: uid(), docs: [], ...values })
  commit(proj())
}

function remove(key: string): void {
  const section = customSection(key)
  if (!section) return
  // Before the splice, so that the undo state still contains the section.
  takeUndo('Section removed')
  // indexOf compares identity, so customSection has to return the very object that stands in this
  // list. A copy would give -1, and splice would then take the last section.
  layout().custom.splice(layout().custom.indexOf(section), 1)
  commit(proj())
  showUndo('Section removed')
}

/** All that is typed is saved at once, so no way out of the dialog loses it. */
async function editFiles(key: string): Promise<void> {
  // The section is looked up inside the function, not before it, so that each drawing shows the
  // current documents and text. If the section is gone, null is returned in place of a dialog.
  await modal(() => {
    const section = customSection(key)
    return (
      (section && {
        title: section.title,
        wide: true,
        body: files(key, section),
        foot: html`<button class="button apart" data-act="to-cdoc-add" data-k="${key}">Add PDF files…</button>
          <button class="button main-action" data-act="close-modal">Done</button>`,
      }) ||
      null
    )
  })
  // Edits inside the dialog are saved with persist as they happen; the commit follows once, when
  // the dialog has ended.
  commit(proj())
}

const files = (key: string, { note, docs }: CustomSection): Html => html`
  ${field('Introduction page text', html`<textarea rows="3" data-input="to-note" data-k="${key}">${note}</textarea>`, true)}
  <div class="table-box"><table><thead><tr><th>Document title (in the index)</th><th>File</th><th><span class="unseen">Open or remove</span></th></tr></thead>
    <tbody>${
      docs.length > 0
        ? docs.map(doc => documentRow(key, doc))
        : html`<tr><td colspan="3" class="muted">No documents filed yet.</td></tr>`
    }</tbody></table></div>`

/**
 * The stored path identifies a document in the row id and in both buttons, because titles can be
 * edited and may repeat. The file column shows what follows the last slash, or the whole path if
 * there is none.
 */
const documentRow = (key: string, { title, stored }: BookDocument): Html =>
  html`<tr id="doc-${stored}"><td><input data-input="to-doc-title" data-k="${key}" data-v="${stored}" value="${title}" aria-label="Document title"></td>
    <td class="muted wrap">${stored.slice(stored.lastIndexOf('/') + 1)}</td>
    <td><button class="button small" data-act="open-doc" data-doc="${stored}">Open</button>
      <button class="button small quiet only-icon" data-act="to-cdoc-del" data-k="${key}" data-v="${stored}" title="Take this document out of the section">✕</button></td></tr>`

async function attach(key: string): Promise<void> {
  try {
    const files = await askHost('doc:attach-several', 'turnover')
    // The title starts as the file name without its last extension: 'pump.calc.pdf' becomes
    // 'pump.calc'. The user can change it in the table.
    const added = files.map(({ name, stored }) => ({ title: name.replace(/\.[a-z\d]+$/i, ''), stored }))
    // Looked up after the wait, since the section may have been removed while files were being
    // picked. In that case the files are not listed anywhere.
    customSection(key)?.docs.push(...added)
    changed()
  } catch (failure) {
    showFailure(`Could not file the documents: ${(failure as Error).message}`)
  }
}

/** Its stored copy stays. */
function takeOut(key: string, stored: string | undefined): void {
  const section = customSection(key)
  // An undefined path equals none of the stored ones, so nothing is taken out then.
  if (section) section.docs = section.docs.filter(doc => doc.stored !== stored)
  changed()
}

/**
 * For changes that add or remove rows. Typing goes through persist alone, as a redraw would
 * replace the field that is being typed in.
 */
function changed(): void {
  persist(proj())
  redrawDialog()
}

/**
 * The keys are the data-act and data-input names in the markup, and data-k carries the section's
 * key. Renaming one side alone leaves a dead button or field.
 */
export function installCustomSections(): void {
  EXT.actions['to-cadd'] = add
  EXT.actions['to-cdel'] = ({ dataset }) => remove(dataset.k ?? '')
  EXT.actions['to-cfiles'] = ({ dataset }) => editFiles(dataset.k ?? '')
  EXT.actions['to-cdoc-add'] = ({ dataset }) => attach(dataset.k ?? '')
  EXT.actions['to-cdoc-del'] = ({ dataset }) => takeOut(dataset.k ?? '', dataset.v)
  EXT.inputs['to-note'] = ({ dataset, value }) => {
    // If the section is gone, the text lands on a throwaway object and the project stays as it is.
    Object.assign(customSection(dataset.k ?? '') ?? {}, { note: value })
    persist(proj())
  }
  EXT.inputs['to-doc-title'] = ({ dataset, value }) => {
    // Found by path, not by row position, so a row removed earlier cannot shift the title onto
    // another document.
    const doc = customSection(dataset.k ?? '')?.docs.find(({ stored }) => stored === dataset.v)
    Object.assign(doc ?? {}, { title: value })
    persist(proj())
  }
}
