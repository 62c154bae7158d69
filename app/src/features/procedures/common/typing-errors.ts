// What cannot be right as it is typed. Nobody shall take it for a limit that holds.
import { readAt } from '../../../base/kernel/common/field-path.ts'
import { filler } from '../../../trade/fillers.ts'
import { inches } from '../../../trade/lengths.ts'
import { fahrenheit, fmtIn } from '../../../trade/measures.ts'
import { found, type Problem } from './problems.ts'
import type { Coupon, ProcedureRecord, ProcessRow } from './records.ts'

export const typingErrors = (record: ProcedureRecord): Problem[] =>
  found([...unreadValues(record), ...record.processes.map(wrongFiller), tooMuchWeldMetal(record)])

function wrongFiller({ process, filler: cls }: ProcessRow, at: number): Problem | false {
  const known = filler(cls)
  return (
    known !== undefined &&
    !known.procs.includes(process) && {
      text: `${known.cls} is a filler for ${known.procs.join(' and ')}, not for ${process}.`,
      field: `processes.${at}.filler`,
    }
  )
}

/** May be counted in with the weld metal. */
export const REINFORCEMENT = 1 / 8

/** A deposit of 1/2 in. makes a welder's thickness unlimited: it has to fit into the coupon. */
function tooMuchWeldMetal({ coupon, processes }: ProcedureRecord & { coupon?: Coupon }): Problem | false {
  const thickness = inches(coupon?.thk)
  const deposits = processes.reduce((sum, { deposit }) => sum + (inches(deposit) ?? 0), 0)
  if (!thickness || deposits <= thickness + REINFORCEMENT) return false
  const at = processes.findLastIndex(({ deposit }) => inches(deposit))
  return {
    text: `Deposits of ${fmtIn(deposits)} are more than the coupon holds (${fmtIn(thickness)}).`,
    field: `processes.${at}.deposit`,
  }
}

function unreadValues(record: ProcedureRecord): Problem[] {
  const lengths = [
    'coupon.od',
    'coupon.thk',
    'thkMin',
    'thkMax',
    ...record.processes.map((_, at) => `processes.${at}.deposit`),
  ]
  return [
    ...lengths.flatMap(path => [...unread(record, path, inches, 'a length in inches'), ...withoutUnit(record, path)]),
    ...unread(record, 'preheat', fahrenheit, 'a temperature in °F'),
  ]
}

function unread(
  record: ProcedureRecord,
  field: string,
  read: (typed: string) => number | undefined,
  what: string,
): Problem[] {
  const typed = String(readAt(record, field) ?? '').trim()
  return typed && read(typed) === undefined ? [{ text: `“${typed}” is not ${what}.`, field }] : []
}

/** No coupon has more inches, and no procedure more than its coupon of 1-1/2 in. qualifies. */
const MOST = { od: 60, thk: 4, ofProcedure: 8 }

/** Millimetres taken for inches would qualify far more than was tested. */
function withoutUnit(record: ProcedureRecord & { coupon?: Coupon }, field: string): Problem[] {
  const typed = String(readAt(record, field) ?? '').trim()
  const length = inches(typed) ?? 0
  const ofPipe = field === 'coupon.thk' ? (inches(record.coupon?.od) ?? Infinity) / 2 : Infinity
  const isQualified = !record.coupon && field !== 'thkMin'
  const most = field === 'coupon.od' ? MOST.od : isQualified ? MOST.ofProcedure : Math.min(MOST.thk, ofPipe)
  return length > most && length < Infinity
    ? [{ text: `“${typed}” counts as inches: write millimetres as “${typed} mm”.`, field }]
    : []
}
