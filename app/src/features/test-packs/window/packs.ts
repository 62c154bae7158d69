// The open project's test packs, with what is worked out of each: its welds, its readiness and its least test pressure.
import { today, validDate } from '../../../base/kernel/common/days.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { byName } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { drawFromTop, go, view } from '../../../base/kernel/window/screen.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type TestRequirement, testPressure } from '../../../trade/test-pressures.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { weldsOfPacks } from '../common/pack-welds.ts'
import { type PackReadiness, readinessOfPacks } from '../common/readiness.ts'
import type { TestPackRecord } from '../common/records.ts'

/** The pack that the screen shows in place of the list. */
let opened: string | undefined

export const packsInOrder = (): TestPackRecord[] => byName(mine('testPacks'), ({ number }) => number)

export const openedPack = (): TestPackRecord | undefined => mine('testPacks').find(({ id }) => id === opened)

/** Shows a pack, or the list without an id, from its top. */
export function showPack(id?: string): void {
  opened = id
  if (view === 'testpacks') drawFromTop()
  else go('testpacks')
}

export const packById = (id: string | undefined): TestPackRecord | undefined =>
  db.testPacks.find(pack => pack.id === id)

/** Its welds in the order of the weld log, without those taken out by hand. */
export const packWelds = (pack: TestPackRecord): WeldRecord[] =>
  memoData('welds of packs', () => remember(weldsOfPacks(pWelds())))(pack)

/** What stands between the pack and its test, as the records are now. */
export const readiness = (pack: TestPackRecord): PackReadiness =>
  memoData('readiness of packs', () => {
    const records = {
      ...{ project: proj(), welds: pWelds(), ncrs: mine('ncrs'), punch: mine('punch'), drawings: mine('drawings') },
      equipment: db.equipment,
    }
    const readinessOf = readinessOfPacks(records, packWelds)
    return remember((pack: TestPackRecord) => readinessOf(pack, today()))
  })(pack)

/** By the code, and by what others make of it. None without a design pressure. */
export const packReq = extendable((pack: TestPackRecord): TestRequirement | undefined =>
  testPressure(pack, validDate(pack.testDate) ? pack.testDate : today()),
)

/** Where the pack stands, in one tag. */
export function packTag(pack: TestPackRecord): Html {
  const { status, result } = pack
  if (status === 'Accepted') return html`<span class="tag good">accepted</span>`
  if (status === 'Failed' || result === 'Fail') return html`<span class="tag bad">failed</span>`
  if (status === 'Tested') return html`<span class="tag">tested</span>`
  if (status === 'Released') return html`<span class="tag good">released for test</span>`
  return readiness(pack).ready
    ? html`<span class="tag good">ready to test</span>`
    : html`<span class="tag">not ready</span>`
}
