// The coating reports that name a spool, and what they say of it.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { checkCoating, coatingStage, newestFirst } from '../../coatings/common/check-coating.ts'
import type { CoatingReportRecord } from '../../coatings/common/records.ts'
import type { SpoolRecord } from './records.ts'
import type { StepStatus } from './steps-from-log.ts'

/** Where drawings count their spools anew, a report has to name the drawing as well. */
export function spCoatReports(
  reports: readonly CoatingReportRecord[],
  isOnDrawing: boolean,
): (spool: Pick<SpoolRecord, 'spoolNo' | 'drawing'>) => CoatingReportRecord[] {
  const byName = new Map<string, CoatingReportRecord[]>()
  for (const report of reports)
    for (const name of namesIn(nameKey(`${report.item} ${report.location}`))) addTo(byName, name, report)
  const naming = (name: string) => byName.get(nameKey(name)) ?? []
  return ({ spoolNo, drawing }) =>
    isOnDrawing ? naming(spoolNo).filter(report => naming(drawing).includes(report)) : naming(spoolNo)
}

/** A report may list all spools of a day: what is longer than any of their names is none. */
const MOST_WORDS = 10

/** All that a text may call by name. Letters and digits end with the name: "SP-10" is not about SP-1. */
function namesIn(text: string): Set<string> {
  const words = [...text.matchAll(/[\p{L}\p{N}]+/gu)]
  const named = words.flatMap((first, at) =>
    words.slice(at, at + MOST_WORDS).map(last => text.slice(first.index, last.index + last[0].length)),
  )
  return new Set([...named, ...[...text.matchAll(FROM_TO)].flatMap(between)])
}

/** "FGS-001 to 004", "SP-101-1 thru SP-101-3" */
const FROM_TO =
  /(?<![\p{L}\p{N}])([\p{L}\p{N}]\S*?)(\d+)\s*(?:\b(?:TO|THRU|THROUGH)\b|[–…]|\s-\s)\s*\1?(\d+)(?![\p{L}\p{N}])/gu

const MOST_BETWEEN = 200

function between([, prefix = '', from = '', to = '']: RegExpExecArray): string[] {
  const count = Math.min(Number(to) - Number(from) + 1, MOST_BETWEEN)
  return Array.from(
    { length: Math.max(0, count) },
    (_, at) => prefix + String(Number(from) + at).padStart(from.length, '0'),
  )
}

/**
 * Of several reports on one item the newest counts: a repaired coat is inspected again. The first report may have named
 * all spools of a day, and the next the repaired one alone.
 */
export function coatingStatus(reports: readonly CoatingReportRecord[]): StepStatus {
  const sorted = newestFirst(reports)
  const accepted = sorted.findIndex(report => coatingStage(report).state === 'good')
  const isRepaired = (report: CoatingReportRecord, at: number) =>
    accepted >= 0 && at > accepted && coatingStage(report).state === 'bad'
  const standing = sorted.filter((report, at) => !isRepaired(report, at)).reverse()
  const items = new Map(standing.map(report => [nameKey(report.item), report]))
  const newest = [...items.values()]
  for (const report of newest) {
    const problem = checkCoating(report)[0] ?? (coatingStage(report).state === 'bad' && report.result)
    if (problem) return { state: 'bad', text: `${report.ref}: ${problem}` }
  }
  return { state: 'partial', text: `${newest.map(({ ref }) => ref).join(', ')} clear — sign to release` }
}
