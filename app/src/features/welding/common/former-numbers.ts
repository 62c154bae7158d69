// A drawing that is numbered anew gives the numbers of its welds to others. Papers of before name the welds by those that
// they had then.
import { today } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import type { WeldRecord } from './records.ts'
import { numberOnDrawing } from './weld-identity.ts'

export function renumber(weld: WeldRecord, weldNo: string, until: Day = today()): void {
  const { weldNo: before = '', formerNumbers = [] } = weld
  const isoRev = numberedIn(weld)
  const former = { weldNo: before, until, ...(isoRev && { isoRev }) }
  Object.assign(weld, { weldNo, formerNumbers: [...formerNumbers, former] })
}

/** The revision of its drawing that gave a weld its number, though it was checked against a later one since. */
export function numberedIn({ isoRev, isoRevInLog, isoRevChecked = '', formerNumbers }: WeldRecord): string | undefined {
  if (isoRevInLog) return isoRevInLog
  const [before, after] = isoRevChecked.split('→')
  return after && formerNumbers?.at(-1)?.isoRev !== before ? before : isoRev
}

/** The number of each weld on a day; nothing where another weld had it. Without a day, the first that it had. */
export function numbersOn(day: Day, welds: readonly WeldRecord[]): (weld: WeldRecord) => string | undefined {
  const former = new Map(
    welds.flatMap(weld => {
      const then = weld.formerNumbers?.find(({ until }) => day < until)
      return then ? [[weld, then.weldNo] as const] : []
    }),
  )
  const nameOf = (weld: WeldRecord, weldNo = weld.weldNo) =>
    `${numberOnDrawing({ ...weld, weldNo })} ${sheetKey(weld.sheet)}`
  const taken = new Set(Array.from(former, ([weld, weldNo]) => nameOf(weld, weldNo)))
  return weld => former.get(weld) ?? (taken.size > 0 && taken.has(nameOf(weld)) ? undefined : weld.weldNo)
}
