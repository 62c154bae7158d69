// Spools come from the weld log, or are added by hand. Which optional steps they go through, the project says.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { bringBack } from '../../../base/kernel/window/changes.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { idsByName } from '../../../base/kernel/window/ids.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { modal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { spoolsOfLog } from '../common/new-spools.ts'
import type { SpoolRecord } from '../common/records.ts'
import { spoolKeys } from '../common/spool-welds.ts'
import { SP_STAGES, type StageKey, spStages } from '../common/stages.ts'
import { shown } from './travelers.ts'

/**
 * A function rather than a constant, so that the drawings offered are read from the weld log each
 * time the fields are asked for.
 */
export const spoolFields = (): FieldDef<SpoolRecord>[] => [
  { k: 'spoolNo', label: 'Spool number' },
  { k: 'drawing', label: 'Drawing / iso', list: drawings() },
  { k: 'system', label: 'System' },
  { k: 'lineClass', label: 'Line class' },
  { k: 'size', label: 'Size (NPS)' },
  { k: 'material', label: 'Material' },
  { k: 'coating', label: 'Coating system (blank = none)' },
  { k: 'weight', label: 'Weight (lb)' },
  { k: 'location', label: 'Shop location / bay' },
  { k: 'priority', label: 'Priority', type: 'select', options: ['', 'Normal', 'High', 'Hot'] },
  { k: 'needBy', label: 'Need by (ship date)', type: 'date' },
  { k: 'shipTo', label: 'Ship to (site / area)' },
  { k: 'notes', label: 'Notes', type: 'textarea', full: true },
]

/**
 * Each drawing once, without the blank that stands in for welds lacking one.
 */
const drawings = (): string[] => [...new Set(pWelds().map(({ drawing }) => drawing ?? ''))].filter(Boolean).sort()

/**
 * Without an id this adds a spool. With an id that the current project does not have, it ends
 * silently instead of opening an empty form.
 */
async function editSpool(id?: string): Promise<void> {
  const spool = mine('spools').find(one => one.id === id)
  if (id && !spool) return
  const saved = await editRecord({
    list: 'spools',
    id,
    title: spool ? `Spool ${spool.spoolNo}` : 'New spool',
    fields: spoolFields(),
    preset: { created: today() },
    extra: () =>
      html`<p class="muted">Welds join the spool by spool number (the Spool column in the weld log). Leave the coating system blank if the spool ships bare — the coating steps can then be marked N/A.</p>`,
    deleted: 'Spool deleted',
    // The typed values are laid over the record as it was, so the check sees the spool as it would
    // be saved. Numbers are compared through the same keys that join welds to spools: if the log
    // counts spools anew on each drawing, SP-1 on ISO-1 and SP-1 on ISO-2 may both exist,
    // otherwise the second is refused. The spool's own id is skipped, or no edit could be saved.
    check(values, before) {
      const { spoolNo, drawing } = { ...before, ...values } as SpoolRecord
      if (!spoolNo) return { spoolNo: 'Give the spool a number' }
      const keyOf = spoolKeys(pWelds())
      const isKnown = mine('spools').some(other => other.id !== id && keyOf(other) === keyOf({ spoolNo, drawing }))
      return isKnown ? { spoolNo: `Spool ${spoolNo} is already in the traveler` } : undefined
    },
  })
  // A cancelled form and an edit both end here; only a new spool is brought on screen, and that is
  // set before the commit.
  if (!saved || spool) return
  shown.spool = saved.id
  commit()
}

/** What the weld log names and nobody has added yet. */
export const spoolsOnlyInLog = () => memoData('spools only in the log', () => spoolsOfLog(pWelds(), mine('spools')))

function addFromLog(): void {
  const projectId = proj().id
  // The id is asked for by project, drawing and number. The drawing belongs in it, because the
  // number alone can occur on several drawings.
  const idOf = idsByName(db.spools)
  const spools = spoolsOnlyInLog().map(spool => ({
    ...spool,
    id: idOf(projectId, spool.drawing, spool.spoolNo),
    projectId,
    created: today(),
  }))
  // Leaves before the undo step is taken, so that a click with nothing to add does not create one.
  if (spools.length === 0) return toast('Every spool in the weld log is already here')
  const said = `Added ${plural(spools.length, 'spool')} from the weld log`
  // Comes before the push, while the list is still without the new spools.
  takeUndo(said)
  db.spools.push(...spools)
  bringBack(() => commit(spools))
  showUndo(said)
}

const chooseSteps = (): Promise<void> =>
  modal(() => {
    // The set is asked by identity, so spStages has to return the very objects of SP_STAGES; with
    // copies no box would be ticked.
    const used = new Set(spStages(proj().settings))
    return {
      title: 'Spool traveler steps',
      body: html`<p class="muted">Optional steps for this project. Switched-off steps leave every traveler.</p>
        <div class="ticks">${SP_STAGES.filter(({ optional }) => optional).map(
          stage =>
            html`<label class="tick"><input type="checkbox" data-input="sp-step" data-k="${stage.k}" ${used.has(stage) && html`checked`}>${stage.label}</label>`,
        )}</div>`,
      foot: html`<button class="button main-action" data-act="close-modal">Done</button>`,
    }
  })

export function installEditSpool(): void {
  // Called without the element that the action receives, because an argument would be taken for
  // the id of a spool.
  EXT.actions['sp-new'] = () => editSpool()
  EXT.actions['sp-edit'] = ({ dataset }) => editSpool(dataset.id)
  EXT.actions['sp-fromlog'] = addFromLog
  EXT.actions['sp-settings'] = chooseSteps
  // A tick takes effect at once, and the Done button merely closes the dialog. The other steps
  // keep their choice through the spread, and a switched-off step is stored as false rather than
  // removed. Sign-offs on the spools are not touched here, so they count again when the step is
  // switched back on.
  EXT.inputs['sp-step'] = ({ dataset, checked }) => {
    const { settings } = proj()
    settings.spoolSteps = { ...settings.spoolSteps, [dataset.k as StageKey]: checked }
    commit(proj())
  }
}
