// Which welds a test pack holds: those on its drawings and those put into it by hand, without those taken out by hand.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { listed, nameKey } from '../../../base/kernel/common/text.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { TestPackRecord } from './records.ts'

export const isOnDrawingOf = ({ drawings }: TestPackRecord, { drawing }: WeldRecord): boolean =>
  listed(drawings).some(one => nameKey(one) === nameKey(drawing))

/** For many packs of one project. The welds come in the order of the weld log. */
export function weldsOfPacks(welds: readonly WeldRecord[]): (pack: TestPackRecord) => WeldRecord[] {
  const keyOf = remember(nameKey)
  const onDrawing = new Map<string, number[]>()
  const byHand = new Map<string, number[]>()
  for (const [at, { drawing, testPack }] of welds.entries()) {
    if (drawing) addTo(onDrawing, keyOf(drawing), at)
    if (testPack) addTo(byHand, testPack, at)
  }
  return ({ id, drawings, excludeWelds }) => {
    const fromDrawings = listed(drawings).flatMap(drawing => onDrawing.get(nameKey(drawing)) ?? [])
    const places = new Set([...fromDrawings, ...(byHand.get(id) ?? [])])
    const excluded = new Set(excludeWelds)
    return [...places]
      .sort((a, b) => a - b)
      .map(at => welds[at]!)
      .filter(weld => !excluded.has(weld.id))
  }
}
