// What stands between a test pack and its pressure test. Nothing is pressurised before its welds are done and
// examined, its line is walked down, and nobody holds anything of it up. The checks stand in a table, in their order.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { listed, plural } from '../../../base/kernel/common/text.ts'
import { isOnOldRev } from '../../drawings/common/drawings.ts'
import { isTreated } from '../../heat-treatment/common/heat-treatment.ts'
import { type CalibrationStatus, calibrationOn } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import { isUnfinished } from '../../welding/common/cut-out.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { openRejects } from '../../welding/common/results.ts'
import { type IndexedRecords, indexed, type ReadinessRecords } from './pack-records.ts'
import { weldsOfPacks } from './pack-welds.ts'
import { isAt, isOpenPunch, type PackWaiver, type TestPackRecord } from './records.ts'

export interface PackReadiness {
  /** Every check passes or is waived. */
  ready: boolean
  checks: ReadinessCheck[]
  /** In the order of the weld log. */
  welds: WeldRecord[]
  /** How many were taken out by hand. */
  excluded: number
}

export interface ReadinessCheck {
  key: string
  label: string
  ok: boolean
  /** "2 on hold: W-1 (ISO-1), W-2 (ISO-1)" */
  detail: string
  /** What holds it up, and how many of what that is: "2 on hold". Empty where a sentence says it. */
  open: OpenItem[]
  counted: string
  /** Only while the check fails. */
  waived?: PackWaiver
}

export interface OpenItem {
  name: string
  /** The action that opens its record, and the record's id. */
  opens?: readonly [action: string, id: string]
  /** Tells whether a waiver covers it: the record, and how it stood. */
  key: string
  /** The day since when a punch item is open. */
  since?: Day
}

interface PackCase {
  pack: TestPackRecord
  welds: readonly WeldRecord[]
  today: Day
  /** It was raised or issued after the test, which it cannot have held up. */
  isLater: (day: Day | undefined) => boolean
  records: IndexedRecords
}

interface PackCheck {
  key: string
  label: string
  /** What the open items are: "2 on hold". */
  noun: string
  /** Always without it. */
  applies?: (subject: PackCase) => boolean
  /** In a sentence where no record is to blame. */
  open: (subject: PackCase) => OpenItem[] | string
  /** Said when it passes. */
  done?: (pack: TestPackRecord) => string
}

const welds = (found: readonly WeldRecord[], how: (weld: WeldRecord) => string = () => ''): OpenItem[] =>
  found.map(weld => {
    const state = how(weld)
    return { name: weldName(weld), opens: ['open-weld', weld.id], key: `${weld.id} ${state}`.trim() }
  })

/** Other features add theirs. */
export const PACK_CHECKS: PackCheck[] = [
  {
    key: 'welds',
    label: 'All welds complete and visually accepted',
    noun: 'not welded or no visual accept',
    open: ({ welds: all }) => (all.length > 0 ? welds(all.filter(isUnfinished)) : 'no welds in this pack yet'),
  },
  {
    // A drawing whose number is misspelt would leave its welds out of the pack, and nobody would see it.
    key: 'listed',
    label: 'Welds logged for every drawing of the pack',
    noun: 'without welds in the log',
    applies: subject => subject.welds.length > 0 && drawingsWithoutWelds(subject).length > 0,
    open: subject =>
      drawingsWithoutWelds(subject).map(name => ({ name, opens: ['tp-edit', subject.pack.id], key: name })),
  },
  {
    key: 'nde',
    label: 'NDE results in and accepted',
    noun: 'awaiting or rejected NDE',
    open: ({ welds: all, records }) =>
      welds(all.filter(records.nde.isOpen), weld => (openRejects(weld).length > 0 ? 'rejected' : '')),
  },
  {
    key: 'pwht',
    label: 'PWHT recorded',
    noun: 'without accepted PWHT',
    applies: ({ pack }) => pack.pwht === 'Yes',
    open: ({ welds: all }) => welds(all.filter(weld => !isTreated(weld))),
  },
  {
    key: 'holds',
    label: 'No welds on hold',
    noun: 'on hold',
    open: ({ welds: all }) => welds(all.filter(({ hold }) => hold)),
  },
  {
    key: 'ncr',
    label: 'No open NCRs on these welds',
    noun: 'open NCR',
    open: ({ pack, welds: all, records, isLater }) =>
      records
        .ncrsOf(pack, all)
        .filter(({ date }) => !isLater(date))
        .map(({ id, ref, title }) => ({ name: ref || title || 'NCR', opens: ['ncr-edit', id], key: id })),
  },
  {
    key: 'punch',
    label: 'No open A-punch items',
    noun: 'open A item',
    open: ({ pack, records, isLater }) =>
      records
        .punchOf(pack)
        .filter(item => item.category === 'A' && isOpenPunch(item) && !isLater(item.raised))
        .map(({ id, number, description = '', raised }) => ({
          name: number || description,
          opens: ['punch-edit', id],
          key: id,
          since: raised || '?',
        })),
  },
  {
    key: 'gauges',
    label: 'Test gauges in calibration',
    noun: 'gauge problem',
    applies: ({ pack }) => listed(pack.gauges).length > 0,
    open: ({ pack, records, today }) =>
      listed(pack.gauges).flatMap(gauge => {
        const item = records.instrument(gauge)
        const { ok, text } = gaugeStatus(pack, item, today)
        const opens = item ? (['equipment-edit', item.id] as const) : (['equipment-add', gauge] as const)
        return ok ? [] : [{ name: item ? text : `${gauge} ${text}`, opens, key: `${gauge} ${text}` }]
      }),
  },
  {
    key: 'heat',
    label: 'PWHT, hardness and PMI done where the rules require',
    noun: 'still due',
    applies: ({ welds: all, records }) => all.some(weld => records.needsHeat(weld)),
    open: ({ welds: all, records }) =>
      all.flatMap(weld => {
        const due = records.heatDue(weld)
        if (due.length === 0) return []
        const what = due.join('/')
        return [
          { name: `${weldName(weld)} ${what}`, opens: ['open-weld', weld.id] as const, key: `${weld.id} ${what}` },
        ]
      }),
    done: () => 'all clear',
  },
  {
    key: 'drawings',
    label: 'Drawings at current revision, none on hold',
    noun: 'drawing issue',
    applies: ({ records }) => records.hasDrawings,
    open: drawingIssues,
    done: () => 'all clear',
  },
  {
    key: 'walkdown',
    label: 'Line walkdown done and signed',
    noun: '',
    applies: ({ pack }) => pack.walkdown !== 'Not required',
    open: ({ pack }) => (pack.walkdownSig ? [] : 'not yet walked down'),
    done: ({ walkdownDate }) => `walked down ${walkdownDate ?? ''}`.trim(),
  },
]

function drawingsWithoutWelds({ pack, records }: PackCase): string[] {
  return listed(pack.drawings).filter(drawing => !records.isInLog(drawing))
}

function drawingIssues({ welds: all, records, isLater }: PackCase): OpenItem[] {
  const onDrawing = Map.groupBy(
    all.filter(({ drawing }) => drawing),
    ({ drawing }) => drawing!,
  )
  return [...onDrawing].flatMap(([name, own]): OpenItem[] => {
    const drawing = records.drawing(name)
    if (!drawing) return [{ name: `${name} not in register`, opens: ['go', 'drawings'], key: name }]
    const { id, rev, status, revDate } = drawing
    const old = isLater(revDate) ? 0 : own.filter(weld => isOnOldRev(weld, drawing)).length
    const issues = [
      (status === 'Hold' || status === 'Void') && `${name} ${status}`,
      old > 0 && `${name}: ${plural(old, 'weld')} on rev ≠ ${rev}`,
    ]
    return issues.flatMap(issue => (issue ? [{ name: issue, opens: ['drawings-edit', id], key: issue }] : []))
  })
}

/** For the packs of one project; all that they share is worked out once. */
export function readinessOfPacks(
  given: ReadinessRecords,
  weldsOf = weldsOfPacks(given.welds),
): (pack: TestPackRecord, today: Day) => PackReadiness {
  const records = indexed(given)
  return (pack, today) => {
    const tested = dayOfTest(pack)
    const own = weldsOf(pack)
    const subject: PackCase = {
      pack,
      welds: own,
      today,
      isLater: day => tested !== undefined && validDate(day) && day! > tested,
      records,
    }
    const checks = PACK_CHECKS.filter(({ applies }) => applies?.(subject) ?? true).map(check => run(check, subject))
    return {
      ready: checks.every(({ ok, waived }) => ok || waived),
      checks,
      welds: own,
      excluded: pack.excludeWelds?.length ?? 0,
    }
  }
}

/** None before a test that counts: what is tested again is judged as it is now. */
export const dayOfTest = (pack: TestPackRecord): Day | undefined =>
  validDate(pack.testDate) && (pack.result === 'Pass' || isAt(pack, 'Tested', 'Accepted')) ? pack.testDate : undefined

/** As it was on the day of the test. Before it, a gauge that was put aside for evaluation may not be used either. */
export function gaugeStatus(pack: TestPackRecord, gauge: EquipmentRecord | undefined, today: Day): CalibrationStatus {
  const tested = dayOfTest(pack)
  return !tested && gauge?.status === 'Quarantined'
    ? { ok: false, text: `${gauge.number} is quarantined` }
    : calibrationOn(gauge, tested ?? today)
}

/** The first of the open items stand in a check's detail. */
export const MOST_NAMED = 8

function run({ key, label, noun, open, done }: PackCheck, subject: PackCase): ReadinessCheck {
  const found = open(subject)
  const items = typeof found === 'string' ? [{ name: found, key: found }] : found
  if (items.length === 0) return { key, label, ok: true, detail: done?.(subject.pack) ?? 'done', open: [], counted: '' }
  const counted = typeof found === 'string' ? '' : `${items.length} ${noun}`
  const names = items.slice(0, MOST_NAMED).map(({ name }) => name)
  const detail = `${counted && `${counted}: `}${names.join(', ')}${items.length > MOST_NAMED ? '…' : ''}`
  const waiver = subject.pack.waivers?.[key]
  const waived = waiver && items.every(item => isCovered(item, waiver)) ? waiver : undefined
  return { key, label, ok: false, detail, open: items, counted, ...(waived && { waived }) }
}

/** Who waives a check lets pass what is open that day, and nothing that is found later. */
function isCovered({ key, since }: OpenItem, { date, covers }: PackWaiver): boolean {
  if (since !== undefined) return validDate(since) && since <= date
  return !covers || covers.includes(key)
}
