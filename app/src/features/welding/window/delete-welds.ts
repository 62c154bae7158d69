// Deleting welds: one, the ticked ones, or the whole log.
import { plural } from '../../../base/kernel/common/text.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { confirmTyped } from '../../../base/page/typed-confirmation.ts'
import { selectedWelds } from './selection.ts'
import { pWelds } from './weld-list.ts'

/** More welds than this are deleted only after a typed word. */
const DELETE_AT_ONCE = 5

/** The drawer of a weld that is gone closes by itself, and the weld is ticked no more. */
export const deleteWelds = (ids: string[], message = `${plural(ids.length, 'weld')} deleted`): void =>
  deleteRecords('welds', ids, message)

/**
 * Five ticked welds go at once, six need the typed word. With nothing ticked it ends without a
 * message.
 */
function deleteSelected(): void {
  const ids = selectedWelds().map(weld => weld.id)
  if (ids.length === 0) return
  if (ids.length <= DELETE_AT_ONCE) return deleteWelds(ids)
  confirmTyped({
    title: `Delete ${plural(ids.length, 'weld')}`,
    body: html`Deletes the ${ids.length} selected welds and their results from “${proj().name}”.`,
    word: 'DELETE',
    button: `Delete ${plural(ids.length, 'weld')}`,
    // Uses the ids gathered before the dialog opened, so exactly the welds counted in its title
    // are deleted, even if the ticks have changed since.
    run: () => deleteWelds(ids),
  })
}

/**
 * Takes the welds listed by pWelds, not the ticked ones, and asks for the typed word however few
 * there are, even for a single weld.
 */
function clearWelds(): void {
  const ids = pWelds().map(weld => weld.id)
  if (ids.length === 0) return toast('The weld log is already empty')
  confirmTyped({
    title: 'Clear the weld log',
    body: html`Deletes all <b>${plural(ids.length, 'weld')}</b> in “${proj().name}”, with their visual and NDE results. The project, its rules, welders, WPSs and quality records stay.`,
    word: 'DELETE',
    button: `Delete ${plural(ids.length, 'weld')}`,
    // As with the ticked welds, the list is fixed before the question, so the number shown and the
    // number deleted agree.
    run: () => deleteWelds(ids),
  })
}

/**
 * Deleting the ticked welds is an action for a button to name; clearing the log is a command tied
 * to the welds screen.
 */
export function installDeletion(): void {
  EXT.actions['del-selected'] = deleteSelected
  command({
    name: 'clear-welds',
    label: 'Clear the weld log',
    icon: 'welds',
    place: 150,
    screen: 'welds',
    run: clearWelds,
  })
}
