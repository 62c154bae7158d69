// The editor of a test pack, in which the test itself is recorded as well.
import { nextRef } from '../../../base/kernel/common/references.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { deleteRecords, editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { $ } from '../../../base/page/dom.ts'
import { datalist } from '../../../base/page/fields.ts'
import { html } from '../../../base/page/html.ts'
import { inUnitOf } from '../../../trade/pressures.ts'
import { TEST_CODES, TEST_TYPES } from '../../../trade/test-pressures.ts'
import { instruments } from '../../quality/window/instruments.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { isAt, NOT_RELEASED, PACK_STATUS, type TestPackRecord } from '../common/records.ts'
import { packById, showPack } from './packs.ts'

/**
 * Shared with the dialog that creates packs in bulk. Its order decides in newPack which code is
 * taken when a project is governed by several.
 */
export const CODES = TEST_CODES.map(([code]) => code)

/**
 * Also provides the labels of the list in install.ts. The names packSystems, packDrawings and
 * staffNames refer to lists of suggestions that editPack puts beside the form, so they must be
 * renamed in both places. A function, so the instruments are asked for anew with each form.
 */
export const packFields = (): FieldDef<TestPackRecord>[] => [
  { k: 'number', label: 'Test pack no.' },
  { k: 'system', label: 'System', list: 'packSystems' },
  { k: 'description', label: 'Description / limits', full: true },
  {
    k: 'drawings',
    label: 'Drawings / isos in the pack (comma separated)',
    full: true,
    list: 'packDrawings',
    holdsSeveral: true,
  },
  { k: 'code', label: 'Code', type: 'select', options: CODES },
  { k: 'type', label: 'Test type', type: 'select', options: TEST_TYPES },
  { k: 'medium', label: 'Test medium' },
  { k: 'design', label: 'Design pressure / MAOP (psig)', hint: 'e.g. 150, 10 bar' },
  { k: 'ratio', label: 'Stress ratio ST/S (B31.3 hydro)' },
  { k: 'classLocation', label: 'Class location (gas pipeline)', type: 'select', options: ['1', '2', '3', '4'] },
  { k: 'pwht', label: 'PWHT required before test', type: 'select', options: ['No', 'Yes'] },
  { k: 'gauges', label: 'Test gauges / recorders (IDs, comma separated)', list: instruments(), holdsSeveral: true },
  { k: 'planned', label: 'Planned test date', type: 'date' },
  { k: 'walkdown', label: 'Line walkdown before test', type: 'select', options: ['Required', 'Not required'] },
  { k: 'status', label: 'Status', type: 'select', options: PACK_STATUS },
  { k: 'testDate', label: 'Date tested', type: 'date', section: 'Test record' },
  { k: 'testPressure', label: 'Pressure held (psig)' },
  { k: 'holdMin', label: 'Hold (minutes)' },
  { k: 'result', label: 'Result', type: 'select', options: ['', 'Pass', 'Fail'] },
  { k: 'witness', label: 'Tested / witnessed by', list: 'staffNames' },
  { k: 'clientRep', label: 'Client / AI witness' },
  { k: 'notes', label: 'Notes', type: 'textarea', full: true },
]

/**
 * Reads the stored packs of the current project, so a pack has to be stored before the number for
 * the next one is asked for.
 */
export const newPackNumber = (): string =>
  nextRef(
    'TP',
    mine('testPacks').map(({ number }) => ({ ref: number })),
  )

/** What every new pack begins with, by the kind of work. */
export function newPack() {
  const { settings, governingCodes = [], plan } = proj()
  const { pipeline, testCode = '' } = settings
  // EN 13480 in the plan goes before the governing codes. The word boundaries accept "EN 13480-5"
  // but not a longer number such as 134801. Otherwise a code is looked up by its key: "B31.3"
  // matches "asme-b31.3".
  const governing = /\b13480\b/.test(plan?.codes ?? '')
    ? 'EN 13480'
    : CODES.find(code => governingCodes.includes(`asme-${code.toLowerCase()}`))
  // The code set for the project counts first, provided it is one of CODES; an unknown or empty
  // one falls through to the governing code and then to B31.3.
  const ofProject = CODES.find(code => code === testCode) ?? governing ?? 'B31.3'
  // A pipeline overrides all of that: B31.4 for liquid, B31.8 for anything else. The class
  // location is made a string because the options of its select field are strings.
  return {
    code: pipeline?.on ? (pipeline.system === 'liquid' ? 'B31.4' : 'B31.8') : ofProject,
    classLocation: String(pipeline?.classLocation ?? 1),
    ...({ type: 'Hydrostatic', medium: 'Water', ratio: '1', pwht: 'No' } as const),
    ...({ walkdown: 'Required', status: 'Planned' } as const),
  }
}

/**
 * Without an id a new pack is made from the preset, and it is opened once saved. With an id the
 * user stays where the editor was opened.
 */
async function editPack(id?: string): Promise<void> {
  const pack = packById(id)
  const saved = await editRecord({
    list: 'testPacks',
    id,
    title: pack ? `Test pack ${pack.number}` : 'New test pack',
    fields: packFields(),
    preset: { number: newPackNumber(), ...newPack() },
    wide: true,
    extra: () => html`${staffNames()}
      ${datalist('packDrawings', namesIn('drawing'))}${datalist('packSystems', namesIn('system'))}
      <p class="muted">The minimum test pressure is worked out from the code, type and design pressure when you save. Welds join the pack by drawing number.</p>`,
    deleted: 'Record deleted',
    // Runs on saving. An object names the field that is wrong and stops the save, undefined lets
    // it pass, and what is written into values is saved along with the entries.
    check(values, before) {
      // The stored pack with the new entries on top, so the rules below also see fields that were
      // not touched. For a new pack "before" is undefined, which spreads to nothing.
      const now = { ...before, ...values }
      if (!now.number) return { number: 'Give the pack a number' }
      const held = inUnitOf(now.design, now.testPressure ?? '')
      if (held !== (before?.testPressure ?? '')) values.testPressure = held
      // "Fail" may have been a slip.
      if (now.result === 'Pass' && isAt(now, 'Planned', 'Failed')) values.status = 'Tested'
      // Written over the entries, so with the result Fail the status is saved as Failed whatever
      // was picked in the form. NOT_RELEASED goes along with it, so the next test needs its own
      // release.
      if (now.result === 'Fail') Object.assign(values, { status: 'Failed', ...NOT_RELEASED })
      return undefined
    },
  })
  if (saved && !id) showPack(saved.id)
}

/**
 * Each name once, without blanks, in plain order, from the welds of the project; these are
 * suggestions for typing.
 */
const namesIn = (field: 'drawing' | 'system'): string[] =>
  [...new Set(pWelds().map(weld => weld[field] ?? ''))].filter(Boolean).sort(plainOrder)

export function installPackEditor(): void {
  EXT.actions['tp-edit'] = ({ dataset }) => {
    // Not awaited: editPack runs up to its first await at once, so the form can be found right
    // afterwards. Awaiting it would move the focus only after the editor has closed.
    const closed = editPack(dataset.id)
    // Who records the test goes on where the test is.
    if (dataset.k) $(`#recordForm [name="${dataset.k}"]`)?.focus()
    return closed
  }
  // Nobody could find its punch items any more.
  deleteRecords.extend(next => (list, ids, said) => {
    // Items without a pack stay. The list is replaced rather than changed in place, so a reference
    // to the old array no longer follows it.
    if (list === 'testPacks') db.punch = db.punch.filter(({ packId }) => !packId || !ids.includes(packId))
    // Carries out the deletion itself, for every list, so it must run whatever the condition above
    // says.
    next(list, ids, said)
  })
}
