// Test packs for a whole project at once, from the weld log: one for each system, line class or drawing.
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { TEST_TYPES } from '../../../trade/test-pressures.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { weldsOfPacks } from '../common/pack-welds.ts'
import type { TestPackRecord } from '../common/records.ts'
import { CODES, newPack, newPackNumber } from './edit-pack.ts'
import { packsOfWelds } from './pack-welds.ts'

/**
 * Each pair holds the weld field that grouped reads and its label in the dialog. The order counts
 * as well: firstNamed offers the first field that has a value on some free weld.
 */
const GROUPINGS = [
  ['system', 'System'],
  ['lineClass', 'Line class'],
  ['drawing', 'Drawing'],
] as const

/**
 * What the dialog gives back. The type of "by" comes from GROUPINGS, so a new grouping also asks
 * for its entry in the description map of makePacks.
 */
interface Choice {
  by: (typeof GROUPINGS)[number][0]
  code: string
  type: string
}

/**
 * A weld without a drawing is left out, because packs take up their welds by drawing number. The
 * list is worked out on every call and shrinks as soon as packs are stored.
 */
const freeWelds = (): WeldRecord[] => pWelds().filter(({ id, drawing }) => drawing && !packsOfWelds().has(id))

/**
 * Name of the group for welds whose field is blank or missing. makePacks compares with it, so that
 * it does not end up as the system of a pack.
 */
const NONE = '(none)'

/**
 * Trimmed first, so "Lube Oil" and "Lube Oil " make one group, and a field of mere spaces falls
 * under NONE.
 */
const grouped = (by: Choice['by']): Map<string, WeldRecord[]> =>
  Map.groupBy(freeWelds(), weld => weld[by]?.trim() || NONE)

/** Without any system, that choice would make one pack of the whole project. */
const firstNamed = (): Choice['by'] =>
  GROUPINGS.map(([by]) => by).find(by => [...grouped(by).keys()].some(name => name !== NONE)) ?? 'system'

async function makePacks(): Promise<void> {
  const asked = await askFields<Choice>({
    title: 'Create test packs from the weld log',
    fields: [
      {
        ...{ k: 'by', label: 'One pack per', type: 'select' },
        options: GROUPINGS.map(([by, label]) => [by, `${label} (${grouped(by).size})`] as const),
      },
      { k: 'code', label: 'Code', type: 'select', options: CODES },
      { k: 'type', label: 'Test type', type: 'select', options: TEST_TYPES },
    ],
    values: { by: firstNamed(), code: newPack().code, type: 'Hydrostatic' },
    extra: html`<p class="muted">${plural(freeWelds().length, 'weld')} with a drawing are not in any pack yet. One pack is made per group, listing its drawings; edit each pack afterwards for limits, design pressure and gauges.</p>`,
    saveLabel: 'Create packs',
  })
  if (!asked) return
  const { by, code, type } = asked
  // Colleagues may have made packs meanwhile: what is free is looked up again.
  const groups = grouped(by)
  // One text serves as the name of the undo step and as the start of the message shown at the end.
  const made = `${plural(groups.size, 'test pack')} created`
  // Leaves before takeUndo, so a run that creates nothing adds no undo step.
  if (groups.size === 0) return toast(made)
  // Has to come before the first push below, while the list is still without the new packs.
  takeUndo(made)
  const heldBy = weldsOfPacks(pWelds())
  const packs = [...groups].map(([name, welds]) => {
    // Later spreads win: the code and type chosen in the dialog replace those newPack proposes,
    // and the medium follows the type. A pack per system needs no description, since its system
    // names it.
    const pack: TestPackRecord = {
      ...{ id: uid(), projectId: proj().id, number: newPackNumber() },
      ...newPack(),
      ...{ code, type, medium: type === 'Pneumatic' ? 'Air / nitrogen' : 'Water' },
      system: by === 'system' && name !== NONE ? name : '',
      description: { system: '', lineClass: `Line class ${name}`, drawing: name }[by],
      drawings: [...new Set(welds.map(({ drawing }) => drawing))].join(', '),
    }
    // Where two systems meet on a drawing, each weld is tested with its own.
    const others = new Set(heldBy(pack)).difference(new Set(welds))
    // Example: drawing D-1 has one weld of system A and one of system B. The pack for A lists D-1
    // and so would hold both; the difference leaves the weld of B, which is excluded by its id.
    // The pack for B does the reverse.
    if (others.size > 0) pack.excludeWelds = [...others].map(({ id }) => id)
    // Stored within the loop on purpose: newPackNumber reads the stored packs, so the next round
    // would get the same number again if all were pushed at the end.
    db.testPacks.push(pack)
    return pack
  })
  // Called once for the whole batch, after every pack is stored and has its excluded welds.
  commit(packs)
  showUndo(`${made} — open each to set limits, design pressure and gauges`)
}

export function installBulkPacks(): void {
  EXT.actions['tp-bulk'] = makePacks
}
