// Editing all selected welds at once: only the fields that are filled in change.
import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { cancelButton, closeModal, modal } from '../../../base/page/dialogs.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { field, fieldError, hasHalfDay, select, textInput } from '../../../base/page/fields.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { isSchedule } from '../../../trade/lengths.ts'
import { nps, wallThickness } from '../../../trade/pipe-walls.ts'
import { stampsForNames } from '../../../trade/typed-values.ts'
import type { WeldRecord } from '../common/records.ts'
import { pNoFor, sizeFields, thicknessTyped, wallInSize, withoutUnit } from '../common/weld-entry.ts'
import { heatPicker } from './heat-picker.ts'
import { changeSelected, picked, selectedWelds } from './selection.ts'
import { lengthLabel, lengthTyped, sizeSel, sizeUnit } from './size-unit.ts'
import { pickLists } from './weld-form.ts'

/**
 * Opens a form for the selected welds, turns what was filled in into one set of changes, and
 * applies it to all of them. Blank fields are dropped early, so the presence of a key in `changes`
 * means that the field is to be written. Sizes, schedules and welder names are translated before
 * that, and the result is tried on the welds before the dialog closes. The edit itself can be
 * cancelled, so success is reported only when it says that it is done.
 */
const VISUAL = [['', '— leave —'], 'Accept', 'Reject', 'Clear'] as const
const HOLD = [
  ['', '— leave —'],
  ['on', 'Place on HOLD'],
  ['off', 'Release HOLD'],
] as const

/**
 * The count is taken when the dialog opens and stands in its title and button. With nothing
 * selected no dialog opens.
 */
function editSelected(): void {
  const count = plural(picked.size, 'weld')
  if (picked.size === 0) return
  void modal(() => ({
    title: `Edit ${count}`,
    body: html`<p>Only the fields you fill in are changed; blank fields are left as they are on each weld.</p>
      <form class="fields" id="bulkForm" data-draft data-submit="bulk-go">
        ${field('Weld date', textInput('weldDate', '', { type: 'date' }))}
        ${field('Welder stamp(s)', textInput('welders', '', { list: 'bulkStamps' }))}
        ${field('WPS', textInput('wps', '', { list: 'bulkWps' }))}
        ${field('Drawing / iso', textInput('drawing', ''))}
        ${field('Line class', textInput('lineClass', ''))}
        <div class="field"><span>Size ${sizeSel(true)}</span>${textInput('size', '', { label: 'Size' })}</div>
        ${field(lengthLabel('Thickness (in)'), textInput('thk', ''))}
        ${field('Material', textInput('material', ''))}
        ${heatPicker('heat1', 'Heat no. 1 (pipe)', '')}
        ${heatPicker('heat2', 'Heat no. 2 (fitting)', '')}
        ${field('Joint type', textInput('jointType', ''))}
        ${field('Visual', select('visual', VISUAL))}
        ${field('Hold', select('hold', HOLD))}
        ${field('System', textInput('system', ''))}
        ${field('Spool', textInput('spool', ''))}
        ${pickLists('bulk')}
      </form>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="bulk-go" form="bulkForm">Apply to ${count}</button>`,
  }))
}

async function applyToSelected(): Promise<void> {
  const form = part<HTMLFormElement>('bulkForm')
  if (hasHalfDay(form)) return
  const { visual, hold, size, thk: typed, ...texts } = formData(form) as Record<string, string>
  // What is typed as thickness comes first; only without it is a wall looked for in the size text.
  const thk = lengthTyped(typed ?? '') || wallInSize(size)
  // Without this filter a blank field would overwrite the value of all the selected welds.
  const changes: Partial<WeldRecord> = Object.fromEntries(Object.entries(texts).filter(([, value]) => value))
  if (size) Object.assign(changes, sizeFields(size, sizeUnit()))
  if (changes.welders) changes.welders = stampsForNames(db.welders)(changes.welders)
  // "Clear" has to be a choice of its own, since the blank choice already means to leave the
  // result alone.
  if (visual) changes.visual = visual === 'Clear' ? '' : (visual as 'Accept' | 'Reject')
  // Releasing writes `false`, which is still a change: the key is there, unlike with the blank
  // choice.
  if (hold) changes.hold = hold === 'on'

  const schedule = isSchedule(thk) ? thk : undefined
  // The selected welds may differ in size, and a schedule is a different wall in each: schedule 40
  // is 0.237 in size 4 but 0.154 in size 2.
  if (schedule && nps(changes.size) === undefined) {
    return toast('Give a size too, so the schedule can be turned into a wall thickness')
  }
  // A wall that the standards do not list leaves each weld's thickness as it was.
  const wall = schedule ? wallThickness(changes.size, schedule)?.toFixed(3) : thicknessTyped(thk, '')
  if (wall) changes.thk = wall
  if (Object.keys(changes).length === 0) return toast('Nothing to change — fill in at least one field')

  const welds = selectedWelds()
  // What stood wrong in a weld before keeps nobody from changing another field.
  const isMeasured = 'size' in changes || 'thk' in changes
  // Tries the changes on copies of the welds and stops at the first problem that counts. With a
  // size typed any problem does; otherwise only one in a field that is being changed. Where no
  // wall was typed, the weld's own thickness is used for the test.
  const wrong = (isMeasured ? welds : [])
    .values()
    .map(weld => withoutUnit({ ...weld, ...changes }, thk || weld.thk))
    .find(found => found && (size || found[0] in changes))
  // Returns before the dialog closes, so that the entries stay and the message can stand at its
  // field.
  if (wrong) return fieldError(form, ...wrong)
  closeModal()
  // The P-No. is worked out weld by weld from the new material. It is spread first, so a value in
  // `changes` would win over it.
  const isDone = await changeSelected('Bulk edit', weld => ({
    ...(changes.material && { pNo: pNoFor(changes.material, weld) }),
    ...changes,
  }))
  if (isDone) showUndo(`${plural(welds.length, 'weld')} updated`)
}

export function installBulkEdit(): void {
  EXT.actions['sel-edit'] = editSelected
  EXT.actions['bulk-go'] = applyToSelected
}
