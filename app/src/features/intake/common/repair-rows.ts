// A log may give the repair of a weld a row of its own: 12R1 below 12, or 12 once more with a later day. It tells how
// weld 12 ended, and is no other weld.
import { filled } from '../../../base/kernel/common/filled.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { withoutRepair } from '../../../papers/readers/nde/known-welds.ts'
import { normResult } from '../../../trade/result-words.ts'
import { stationAndNumber } from '../../../trade/weld-key.ts'
import { whereItWent } from '../../welding/common/cut-out.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { isReject } from '../../welding/common/results.ts'
import { mayBeOnSheet, numberOnDrawing, weldIdentity } from '../../welding/common/weld-identity.ts'
import { isMadeAnew, isMadeByOthers } from './cut-outs.ts'
import type { ImportedRow } from './weld-rows.ts'

/** The row as one of the weld that was repaired. */
export const ofRepaired = (row: ImportedRow): ImportedRow => ({ ...row, weldNo: withoutRepair(row.weldNo) })

/** Those whose weld is on record or in the log itself. What is on record as a weld of its own stays one. */
export function* repairRows(
  rows: readonly ImportedRow[],
  welds: readonly WeldRecord[],
): Steps<ReadonlySet<ImportedRow>> {
  const byWeld = new Map<string, ImportedRow[]>()
  for (const part of inParts(rows)) {
    for (const row of part) if (row.weldNo) addTo(byWeld, numberOnDrawing(row), row)
    yield
  }
  const repairs = new Set([...byWeld.values()].flatMap(madeAgain))
  // Some logs put the welder and the day of the repair in place of those of the weld.
  for (const weld of welds.filter(isReject))
    for (const row of byWeld.get(numberOnDrawing(weld)) ?? [])
      if (mayBeOnSheet(row, weld) && isRepaired(row) && isMadeByOthers(weld, { ...row, weldDate: dayOf(row) }))
        repairs.add(row)
  const isNamed = ({ weldNo = '' }: ImportedRow) => !isMadeAnew(weldNo) && withoutRepair(weldNo) !== weldNo.trim()
  const named = rows.filter(isNamed)
  if (named.length === 0) return repairs
  const own = new Set(welds.map(weldIdentity))
  const known = new Set(welds.map(numberOnDrawing))
  for (const row of named) {
    const repaired = numberOnDrawing(ofRepaired(row))
    if (!own.has(weldIdentity(row)) && (known.has(repaired) || byWeld.has(repaired))) repairs.add(row)
  }
  return repairs
}

/** Of the rows of one number, those that were welded after another was rejected. */
const madeAgain = (rows: readonly ImportedRow[]): ImportedRow[] =>
  rows.length < 2
    ? []
    : rows.filter(row =>
        rows.some(
          other => mayBeOnSheet(row, other) && isRejected(other) && dayOf(other) !== '' && dayOf(other) < dayOf(row),
        ),
      )

const dayOf = ({ weldDate = '' }: ImportedRow): string => normDate(weldDate)

const isRejected = (row: ImportedRow): boolean =>
  Object.entries(row).some(([key, text]) => EXAMINED.test(key) && normResult(text) === 'Reject')

/** Who repaired it, and when, stays in the notes: the weld keeps who made it. */
export function repairOf(row: ImportedRow, { weldNo = '', drawing = '', notes = '' }: WeldRecord): ImportedRow {
  const results = Object.entries(filled(row)).filter(
    ([key]) => /^(?:nde(?!Selected|Tier|Excl)|visual|x_(?!line))/.test(key) && !isOfBefore(row, key),
  )
  const who = [row.welders, row.wps, dayOf(row)].filter(Boolean).join(', ')
  // Without a day it would be the test of the weld before.
  const tested = row.x_HT && !row.x_HT_date && (row.x_PWHT_date || row.weldDate)
  const note = who && `Repair ${stationAndNumber(row.weldNo ?? '')[1]}: ${who}`
  return {
    ...Object.fromEntries(results.map(([key, text]) => [key, EXAMINED.test(key) ? afterRepair(text!) : text])),
    ...(tested && { x_HT_date: tested }),
    ...(note && !notes.includes(note) && { notes: [notes, note].filter(Boolean).join('; ') }),
    weldNo,
    drawing,
  }
}

/** Who copies the weld's row for its repair leaves the examinations in it that were made before. */
function isOfBefore(row: ImportedRow, key: string): boolean {
  const [method] = /^x_[^_]+/.exec(key) ?? ['nde']
  const examined = normDate(row[method === 'nde' ? 'ndeDate' : `${method}_date`])
  return !key.startsWith('visual') && examined !== '' && examined < dayOf(row)
}

/** What another log told of repairs and earlier numbers outlives the remarks of one that knows nothing of them. */
export function keepRepairs(weld: WeldRecord, before: string): void {
  const { notes = '' } = weld
  const lost = before
    .split('; ')
    .filter(
      note =>
        (/^Repair .+: | (?:up to Rev\.|until \d{4}-)/.test(note) || whereItWent({ notes: note })) &&
        !notes.includes(note),
    )
  if (lost.length > 0) weld.notes = [notes, ...lost].filter(Boolean).join('; ')
}

const isRepaired = ({ ndeResult }: ImportedRow): boolean => normResult(ndeResult) === 'Repaired - Accept'

const EXAMINED = /^(?:ndeResult|x_(?:RT|PT|MT|PT\/MT|UT|PAUT))$/

const afterRepair = (words: string): string => (normResult(words) === 'Accept' ? 'Repaired - Accept' : words)
