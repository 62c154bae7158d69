// What the checks find on spools: those on hold, late, loaded out too early, or released with welds still open.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { type Check, runChecks } from '../../welding/common/checks.ts'
import { hasFailedVisual } from '../../welding/common/cut-out.ts'
import { shopWelds } from './spool-welds.ts'
import { isComplete, type Traveler } from './travelers.ts'

/** Past the day on which it had to ship. */
export const isLate = ({ spool, isShipped }: Traveler, day: Day): boolean =>
  !isShipped && validDate(spool.needBy) && spool.needBy < day

/** Those after which the loadout came too early. */
const leftOpen = ({ steps, isShipped }: Traveler): string =>
  isShipped
    ? steps
        .filter(step => !isComplete(step))
        .map(({ stage }) => stage.short)
        .join(', ')
    : ''

/** Welds that a QC release cannot have seen in order. One that was signed as an override says so itself. */
function notReleasable({ spool, welds }: Traveler): number {
  const { st_qc: release } = spool
  if (!release?.done || release.waived) return 0
  return shopWelds(welds).filter(weld => !validDate(weld.weldDate) || hasFailedVisual(weld) || weld.hold).length
}

const category = 'Spool'

const SPOOL_CHECKS: Check<Traveler & { day: Day }>[] = [
  {
    basis: 'Work on what is held would have to be done again',
    severity: 'high',
    category,
    when: ({ spool }) => spool.hold?.on,
    message: ({ name, spool }) => `Spool ${name} on hold: ${spool.hold?.reason || 'no reason given'}`,
  },
  {
    basis: 'On site nobody makes up for what the shop left out',
    severity: 'high',
    category,
    when: leftOpen,
    message: traveler => `Spool ${traveler.name} was loaded out with steps still open: ${leftOpen(traveler)}`,
  },
  {
    basis: 'The site waits for it',
    severity: 'medium',
    category,
    when: traveler => isLate(traveler, traveler.day),
    message: ({ name, spool, now }) =>
      `Spool ${name} is past its need-by date (${spool.needBy}) — next step: ${now!.label}`,
  },
  {
    basis: 'The release states that all weld records are complete',
    severity: 'medium',
    category,
    when: notReleasable,
    message: traveler => {
      const welds = notReleasable(traveler)
      return `Spool ${traveler.name} is QC released but ${plural(welds, 'weld')} on it ${welds === 1 ? 'is' : 'are'} unwelded, rejected or on hold`
    },
  },
]

export function spoolFlags(travelers: readonly Traveler[], day: Day): QcFlag[] {
  const flags: QcFlag[] = []
  for (const traveler of travelers) {
    const about = { view: 'spools', opens: ['sp-open', traveler.id] } as const
    runChecks(flags, SPOOL_CHECKS, { ...traveler, day }, about)
  }
  return flags
}
