// The spools of the open project, each with how far it is, and which of them the screen shows.
import { NUMCMP, nameKey } from '../../../base/kernel/common/text.ts'
import { mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { countsOnEachDrawing, drawingsOf } from '../common/spool-welds.ts'
import type { StageKey } from '../common/stages.ts'
import { type Traveler, travelersOf } from '../common/travelers.ts'

export const travelers = (): readonly Traveler[] =>
  memoData('travelers', () => travelersOf(mine('spools'), pWelds(), mine('coatings'), proj()))

const inOrder = (): readonly Traveler[] =>
  memoData('travelers in order', () => {
    // The spools of a drawing stay together where each drawing has its own SP-1.
    const drawingOf = countsOnEachDrawing(pWelds()) ? ({ spool }: Traveler) => spool.drawing : () => ''
    return travelers().toSorted(
      (a, b) => NUMCMP(drawingOf(a), drawingOf(b)) || NUMCMP(a.spool.spoolNo, b.spool.spoolNo),
    )
  })

export const travelerOf = (id: string | undefined): Traveler | undefined => travelers().find(one => one.id === id)

/** None of it is saved. */
export const shown = {
  /** The spool that is open; the list without one. */
  spool: undefined as string | undefined,
  /** Where the spools of the list are now; all without it. */
  at: '' as StageKey | typeof SHIPPED | '',
  search: '',
  onHold: false,
}

export const SHIPPED = '_shipped'

/** Where a spool is, as the filter names it. */
export const placeOf = ({ isShipped, now }: Traveler): typeof shown.at => (isShipped ? SHIPPED : (now?.k ?? ''))

/** Those that the list shows after its filters, by their numbers. */
export function shownTravelers(): Traveler[] {
  const wanted = nameKey(shown.search)
  return inOrder().filter(traveler => {
    const { spoolNo, drawing, system, location, st_ship, hold } = traveler.spool
    const texts = [spoolNo, drawing || drawingsOf(traveler.welds), system, location, st_ship?.truck]
    return (
      (!shown.at || placeOf(traveler) === shown.at) &&
      (!shown.onHold || hold?.on) &&
      (!wanted || nameKey(texts.join(' ')).includes(wanted))
    )
  })
}
