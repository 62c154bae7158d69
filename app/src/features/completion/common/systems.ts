// How far each system of a project is from mechanical completion.

import { validDate } from '../../../base/kernel/common/days.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'

type SystemRecords = Pick<Database, 'welds' | 'testPacks' | 'punch' | 'systemsMc'>

/** All that welds, test packs and completion records name. */
export const systemsOf = ({ welds, testPacks, systemsMc }: Omit<SystemRecords, 'punch'>): string[] =>
  [...new Set([...welds, ...testPacks, ...systemsMc].map(({ system }) => system ?? ''))]
    .filter(Boolean)
    .sort(plainOrder)

export interface Progress {
  open: number
  total: number
}

const progress = <Item>(items: readonly Item[], isOpen: (item: Item) => boolean): Progress => ({
  open: items.filter(isOpen).length,
  total: items.length,
})

export function systemProgress(system: string, { welds, testPacks, punch }: SystemRecords) {
  const inSystem = <Item extends { system?: string }>(items: readonly Item[]) =>
    items.filter(item => item.system === system)
  const ownWelds = inSystem(welds)
  return {
    /** Welded and visually accepted. */
    welds: progress(ownWelds, ({ weldDate, visual }) => !validDate(weldDate) || visual !== 'Accept'),
    nde: progress(
      ownWelds.filter(({ ndeSelected }) => ndeSelected),
      ({ ndeResult }) => !ndeResult || ndeResult === 'Reject',
    ),
    packs: progress(inSystem(testPacks), ({ status }) => status !== 'Accepted'),
    punchA: progress(
      inSystem(punch).filter(({ category }) => category === 'A'),
      ({ status }) => status !== 'Closed',
    ),
  }
}
