// Electrodes between the oven and the weld: how long they were out, and how warm the ovens are.

import { hoursBetween, momentOf, validDate } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { num } from '../../../trade/typed-values.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { type FillerRecords, isLowHyd, lotChecker, lotFinder, lotMissing } from './filler-metal.ts'
import type { ConsumableSettings, OvenReadingRecord, OvenRecord, RodIssueRecord } from './records.ts'

export const CONSUMABLE_DEFAULTS: ConsumableSettings = {
  lowHydExposureHrs: 4,
  otherExposureHrs: 0,
  ovenMinF: 250,
  ovenMaxF: 300,
  requireLotOnWeld: false,
}

export const issuedAt = ({ date, time }: RodIssueRecord): string => momentOf(date, time) ?? ''

/** From the issue to the return, or to `now` while they are still out. */
export const hoursOut = (issue: RodIssueRecord, now?: string): number | undefined =>
  hoursBetween(issuedAt(issue), issue.retDate ? momentOf(issue.retDate, issue.retTime) : now)

export const latestFirst =
  <Item>(moment: (item: Item) => string) =>
  (a: Item, b: Item): number =>
    plainOrder(moment(b), moment(a))

interface HoldingRange {
  min: number
  max: number
}

/** Of the oven, or of the project where the oven has none. */
export const holdingRange = ({ minF, maxF }: OvenRecord, settings: ConsumableSettings): HoldingRange => ({
  min: num(minF) || num(settings.ovenMinF) || 0,
  max: num(maxF) || num(settings.ovenMaxF) || Number.POSITIVE_INFINITY,
})

export function isOutOfRange({ tempF }: OvenReadingRecord, { min, max }: HoldingRange): boolean {
  const temperature = num(tempF)
  return temperature !== undefined && (temperature < min || temperature > max)
}

/** The latest first; of two in one minute, the one that was entered last. */
export const readingsOf = (oven: OvenRecord, readings: readonly OvenReadingRecord[]): OvenReadingRecord[] =>
  readings
    .filter(({ ovenId }) => ovenId === oven.id)
    .reverse()
    .sort(latestFirst(({ date, time }) => momentOf(date, time) ?? ''))

interface ConsumableRecords extends FillerRecords {
  ovens: readonly OvenRecord[]
  /** Of the project, like the issues. */
  readings: readonly OvenReadingRecord[]
  issues: readonly RodIssueRecord[]
}

const category = 'Consumables'

export function* consumableFlags(
  welds: readonly WeldRecord[],
  records: ConsumableRecords,
  settings: ConsumableSettings,
): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  const problemsOf = lotChecker(records)
  const keepsRegister = records.consumables.length > 0
  const lacksLot = lotMissing(records.wps)
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      if (!validDate(weld.weldDate)) continue
      const { id: weldId, weldNo } = weld
      // Many name the lots in the weld log alone: only who keeps the register misses one in it.
      for (const { text, isGrave } of keepsRegister ? problemsOf(weld) : []) {
        const severity = isGrave ? 'high' : 'medium'
        const flag: QcFlag = { severity, category, message: `Weld ${weldNo}: ${text}`, weldId, weldNo }
        // What a lot lacks is one finding, however many welds took it.
        flags.push(isGrave ? flag : { ...flag, group: `lot|${text}`, groupMsg: `${text} ({n} welds)` })
      }
      if (settings.requireLotOnWeld && lacksLot(weld)) {
        flags.push({
          severity: 'info',
          category,
          message: `Weld ${weldNo} has no filler lot recorded`,
          weldId,
          weldNo,
          group: 'lot-none',
          groupMsg: '{n} welded joint(s) have no filler lot recorded',
        })
      }
    }
  }
  const messages = [...exposures(records, num(settings.lowHydExposureHrs)), ...coldOvens(records, settings)]
  return [
    ...flags,
    ...messages.map(message => ({ severity: 'medium' as const, category, message, view: 'consumables' })),
  ]
}

/** Without a limit nothing is too long. */
function exposures({ issues, consumables }: ConsumableRecords, limit: number | undefined): string[] {
  const lotOf = lotFinder(consumables)
  return issues.flatMap(issue => {
    const { lot, stamp, date, disposition = '' } = issue
    const hours = issue.retDate && isLowHyd(lotOf(lot)?.cls) ? hoursOut(issue) : undefined
    const isTreated = /re-?baked|scrap/i.test(disposition)
    if (!limit || !hours || hours <= limit || isTreated) return []
    return `Electrodes lot ${lot} issued to ${stamp} on ${date} were out ${hours.toFixed(1)} h (limit ${limit} h) and went back to use — re-bake or scrap`
  })
}

function coldOvens({ ovens, readings }: ConsumableRecords, settings: ConsumableSettings): string[] {
  return ovens.flatMap(oven => {
    const [last] = readingsOf(oven, readings)
    const range = holdingRange(oven, settings)
    if (!last || !isOutOfRange(last, range)) return []
    return `Rod oven ${oven.name} read ${last.tempF} °F on ${last.date}, outside ${range.min}–${range.max} °F`
  })
}
