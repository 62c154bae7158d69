// Filler metal on the welds: which lots a weld took, and what is wrong with them.
import { validDate } from '../../../base/kernel/common/days.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { listed, nameKey } from '../../../base/kernel/common/text.ts'
import { awsClasses, classText, isSuited } from '../../../trade/fillers.ts'
import type { WpsDocRecord } from '../../procedures/common/records.ts'
import type { WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { wpsNamed } from '../../welding/common/registers.ts'
import { revisionFor } from '../../welding/common/wps-revisions.ts'
import type { FillerLotRecord } from './records.ts'

export const FILLER_CLASSES = [
  ...['E6010', 'E7010-P1', 'E7018', 'E7018-1', 'E8018-B2', 'E9018-B3', 'E309L-16', 'E316L-16'],
  ...['ER70S-2', 'ER70S-6', 'ER80S-B2', 'ER90S-B3', 'ER308L', 'ER309L', 'ER316L', 'ERNiCr-3'],
  ...['E71T-1C', 'E71T-8', 'E81T1-Ni1C'],
]

/**
 * Coverings that take up moisture: EXX15, 16, 18, 28 and 48, whatever carries a hydrogen designator, and the basic ones
 * of ISO 2560-A, "E 42 5 B 42 H5".
 */
const LOW_HYDROGEN =
  /^E\d\d(?:15|16|18|28|48)(?:$|-)|^E\d{3}1[568]|(?:[789]|1[01])018|-H[48]|^E\d\d\w*(?<!R)B\d\d(?:H\d+)?$/

export const isLowHyd = (cls: string | undefined): boolean => LOW_HYDROGEN.test(nameKey(cls).replace(/\s/g, ''))

export const weldLots = ({ fillerLots }: Pick<WeldRecord, 'fillerLots'>): string[] => listed(fillerLots)

/** Tells the welds whose lot nobody recorded. An orbital weld may melt the tubes alone, as its WPS says: it has none. */
export function lotMissing(register: readonly WpsRecord[]): (weld: Pick<WeldRecord, 'fillerLots' | 'wps'>) => boolean {
  const wpsOf = wpsNamed(register)
  const takesFiller = remember((wps: string | undefined) => !NO_FILLER.test(wpsOf(wps)?.fillers ?? ''))
  const hasLots = remember((lots: string | undefined) => listed(lots).length > 0)
  return ({ fillerLots, wps }) => !hasLots(fillerLots) && takesFiller(wps)
}

const NO_FILLER = /^\W*(?:none|no filler|without|autogenous|n\/?a|ohne|kein)\b/i

/** The first lot of a number holds. */
export function lotFinder(lots: readonly FillerLotRecord[]): (number: string) => FillerLotRecord | undefined {
  const byNumber = new Map(lots.toReversed().map(lot => [nameKey(lot.lot), lot]))
  return number => byNumber.get(nameKey(number))
}

export interface FillerRecords {
  consumables: readonly FillerLotRecord[]
  wps: readonly WpsRecord[]
  wpsdocs: readonly Pick<WpsDocRecord, 'number' | 'processes'>[]
}

/**
 * The AWS classes that the WPS of a weld calls for, in the revision that it was made to or the present one; none when it
 * names no filler.
 */
function wpsFillers({ wps, wpsdocs }: Omit<FillerRecords, 'consumables'>): (weld: WeldRecord) => string[] {
  const wpsOf = wpsNamed(wps)
  const classesOf = remember((number: string | undefined) => {
    const registered = wpsOf(number)
    const key = nameKey(registered?.number ?? number)
    const written = wpsdocs.filter(paper => nameKey(paper.number) === key).flatMap(({ processes }) => processes)
    const named = [registered?.fillers, ...written.map(({ filler }) => filler)]
    return remember((then: string | undefined) => [...new Set([...named, then].flatMap(awsClasses))])
  })
  return weld => {
    const registered = wpsOf(weld.wps)
    return classesOf(weld.wps)(registered && revisionFor(registered, weld).fillers)
  }
}

export interface LotProblem {
  text: string
  /** The weld may have been made with the wrong metal, or a spoilt one. */
  isGrave: boolean
}

/** What is wrong with the lots of a weld, in their order. */
export function lotChecker(records: FillerRecords): (weld: WeldRecord) => LotProblem[] {
  const fillersOf = wpsFillers(records)
  const lotOf = lotFinder(records.consumables)
  const lotsOf = remember((lots: string | undefined) => listed(lots).map(number => checkedLot(number, lotOf(number))))
  const suits = remember((called: string[]) =>
    remember((cls: string) => {
      const own = awsClasses(cls)
      return !called.length || !own.length || own.some(one => called.some(other => isSuited(one, other)))
    }),
  )
  return weld => {
    const { fillerLots, wps, weldDate = '' } = weld
    const called = fillersOf(weld)
    const found: LotProblem[] = []
    for (const { number, cls, expires, problem } of lotsOf(fillerLots)) {
      if (!suits(called)(cls))
        found.push({
          text: `Lot ${number} is ${cls}; WPS ${wps} calls for ${called.map(classText).join(' / ')}`,
          isGrave: true,
        })
      if (expires && weldDate > expires && validDate(weldDate))
        found.push({ text: `Lot ${number} expired ${expires}, before the weld on ${weldDate}`, isGrave: true })
      if (problem) found.push(problem)
    }
    return found
  }
}

/** What is known of a lot whatever the weld; `problem` is what stands against it on every one. */
function checkedLot(number: string, lot: FillerLotRecord | undefined) {
  const missing = lot ? 'has no certificate on file' : 'is not in the lot register'
  const isPapered = lot?.certDoc || lot?.certNo
  return {
    number,
    cls: nameKey(lot?.cls),
    expires: validDate(lot?.expires) ? lot?.expires : undefined,
    problem: isPapered ? undefined : { text: `Lot ${number} ${missing}`, isGrave: false },
  }
}
