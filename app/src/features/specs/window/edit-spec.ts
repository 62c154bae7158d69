// Corrects what was read of a specification's title page, or removes the specification.
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
import type { FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { closeModal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { reinstateEarlier } from '../common/new-spec.ts'
import type { SpecMeta } from '../common/records.ts'
import { openSpec, specView } from './spec-state.ts'

const FIELDS: readonly FieldDef<SpecMeta>[] = [
  { k: 'docNo', label: 'Document no.' },
  { k: 'rev', label: 'Revision' },
  { k: 'title', label: 'Title', full: true },
  { k: 'date', label: 'Date' },
]

/**
 * Opens the dialog on the title page values of the open specification. The record is looked up by
 * id again after the answer, because the wait leaves time for it to go. With no specification open
 * the id is undefined, nothing is found and nothing is changed.
 */
async function edit(): Promise<void> {
  const { id, meta } = openSpec() ?? {}
  const values = await askFields<SpecMeta>({
    title: 'Specification details',
    fields: FIELDS,
    values: meta,
    apart: html`<button class="button danger apart" data-act="spec-delete">Delete</button>`,
  })
  const spec = db.specs.find(spec => spec.id === id)
  if (!values || !spec) return
  // Members of the title page that the answer does not hold keep their old value; the typed ones
  // win.
  spec.meta = { ...spec.meta, ...values }
  // The set-up tab keeps its proposals per specification id, and that id has not changed, so
  // without this line it would go on showing the list worked out from the old details.
  specView.proposals = undefined
  commit(spec)
}

function remove(): void {
  const spec = openSpec()
  closeModal()
  if (!spec) return
  // The undo step comes before both changes below, so that it still covers the specification.
  // reinstateEarlier also has to run first, while the deleted record is still in the list it is
  // given.
  takeUndo('Specification deleted')
  reinstateEarlier(spec, db.specs)
  db.specs = db.specs.filter(other => other !== spec)
  commit()
  showUndo('Specification deleted')
}

export function installEditSpec(): void {
  EXT.actions['spec-edit'] = edit
  EXT.actions['spec-delete'] = remove
}
