// Corrects what was read of a specification's title page, or removes the specification.
import { db } from '../../kernel/window/database.ts'
import { type FieldDef, fieldsHtml } from '../../kernel/window/record-editor.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { commit } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { cancelButton, closeModal, modal } from '../../page/dialogs.ts'
import { formData, part } from '../../page/dom.ts'
import { html } from '../../page/html.ts'
import { showUndo } from '../../page/toast.ts'
import { reinstateEarlier } from '../common/new-spec.ts'
import type { SpecMeta } from '../common/records.ts'
import { openSpec, sp } from './spec-state.ts'

const FIELDS: readonly FieldDef<SpecMeta>[] = [
  { k: 'docNo', label: 'Document no.' },
  { k: 'rev', label: 'Revision' },
  { k: 'title', label: 'Title', full: true },
  { k: 'date', label: 'Date' },
]

/**
 * Looks up the open specification while the dialog is being built, and answers null when there is
 * none.
 */
const edit = (): Promise<void> =>
  modal(() => {
    const spec = openSpec()
    return (
      (spec && {
        title: 'Specification details',
        body: html`<form class="fields" id="specForm" data-draft data-submit="spec-save">${fieldsHtml(FIELDS, spec.meta)}</form>`,
        foot: html`<button class="button danger apart" data-act="spec-delete">Delete</button>
          ${cancelButton}<button class="button main-action" data-act="spec-save" form="specForm">Save</button>`,
      }) ??
      null
    )
  })

/**
 * The form is read before the dialog closes, while it is still on the page. Object.assign
 * overwrites just the submitted fields, so other members of the metadata stay. Proposals are
 * dropped, since they were made before the correction.
 */
function save(): void {
  const spec = openSpec()
  if (!spec) return
  Object.assign(spec.meta, formData(part<HTMLFormElement>('specForm')))
  sp.proposals = undefined
  closeModal()
  commit(spec)
}

/**
 * Order matters: the undo point comes before any change, and reinstateEarlier runs while the list
 * still holds the specification being deleted. The filter compares the objects themselves, so
 * another revision with the same document number stays.
 */
function remove(): void {
  const spec = openSpec()
  closeModal()
  if (!spec) return
  takeUndo('Specification deleted')
  reinstateEarlier(spec, db.specs)
  db.specs = db.specs.filter(other => other !== spec)
  commit()
  showUndo('Specification deleted')
}

export function installEditSpec(): void {
  EXT.actions['spec-edit'] = edit
  EXT.actions['spec-save'] = save
  EXT.actions['spec-delete'] = remove
}
