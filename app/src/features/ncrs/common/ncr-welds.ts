// Which welds an NCR is about. It names them as people do: by number, and by drawing among other words.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { stationAndNumber } from '../../../trade/weld-key.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { NcrRecord } from './ncrs.ts'

/** For finding one name among others. */
export const asWords = (text: string): string =>
  ` ${nameKey(text)
    .split(/[\s,;/]+/)
    .join(' ')} `

/** "ISO-100 / S3" names ISO-100, but not ISO-10. */
export const isNamedIn = (location: string, place: string | undefined): boolean =>
  Boolean(place?.trim()) && asWords(location).includes(asWords(place!))

/** "W-4, W-5 and W-6" names three. */
const numbersIn = ({ weldNo }: NcrRecord): string[] =>
  [weldNo, ...nameKey(weldNo).split(/[,;/&\n]|\sAND\s/)].map(nameKey).filter(Boolean)

/** KP12+350 J-0412 is J-0412, too, and a weld that was numbered anew has the number that an earlier NCR knows. */
const namesOf = ({ weldNo = '', formerNumbers = [] }: WeldRecord, raised = ''): string[] =>
  [weldNo, ...formerNumbers.filter(({ until }) => raised <= until).map(former => former.weldNo)]
    .flatMap(name => [name, stationAndNumber(name)[1]])
    .map(nameKey)

/** Whether it names a weld by its number, on whatever drawing. */
export function isNumberIn(ncr: NcrRecord): (weld: WeldRecord) => boolean {
  const own = new Set(numbersIn(ncr))
  return weld => namesOf(weld, ncr.date).some(name => own.has(name))
}

/** "W-4 (ISO-100 / S3)", as each drawing may have a weld 4. */
export const placedWeld = ({ weldNo, location }: NcrRecord): string =>
  weldNo && location ? `${weldNo} (${location})` : weldNo

/** For all NCRs of a project. Each drawing may have a weld 4: without one in its location an NCR is about all of them. */
export function weldsOfNcrs(
  ncrs: readonly NcrRecord[],
  welds: readonly WeldRecord[],
): ReadonlyMap<NcrRecord, readonly WeldRecord[]> {
  const numbers = new Set(ncrs.flatMap(numbersIn))
  const named = numbers.size > 0 ? welds.filter(weld => namesOf(weld).some(name => numbers.has(name))) : []
  return new Map(
    ncrs.map(ncr => {
      const possible = named.filter(isNumberIn(ncr))
      const onDrawing = possible.filter(({ drawing }) => isNamedIn(ncr.location, drawing))
      return [ncr, onDrawing.length > 0 ? onDrawing : possible]
    }),
  )
}

/** Whether an NCR is about some welds of a project, or, where it names no weld at all, about one of these places. */
export function ncrsAbout(
  ncrs: readonly NcrRecord[],
  welds: readonly WeldRecord[],
): (isOwn: (weld: WeldRecord) => boolean, places: Iterable<string>) => NcrRecord[] {
  const all = weldsOfNcrs(ncrs, welds)
  return (isOwn, places) => {
    const names = [...places].filter(Boolean).map(asWords)
    return ncrs.filter(ncr => {
      const about = all.get(ncr) ?? []
      if (about.length > 0) return about.some(isOwn)
      const location = asWords(ncr.location)
      return names.some(name => location.includes(name))
    })
  }
}
