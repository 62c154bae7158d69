// Coating reports that found something wrong, or were measured with gauges out of calibration.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { listed } from '../../../base/kernel/common/text.ts'
import { calibrationOn, instrumentFinder } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import { checkCoating } from './check-coating.ts'
import type { CoatingReportRecord } from './records.ts'

const about = ({ id }: CoatingReportRecord) =>
  ({ category: 'Coatings', view: 'coatings', opens: ['coat-edit', id] }) as const

/** The first findings tell what it is about. */
const MOST_NAMED = 3

/**
 * Gives up to one finding for what a report's checks turned up, then one for each listed gauge
 * that was out of calibration. A gauge number the register doesn't hold yields nothing.
 */
export function coatingFindings(
  reports: readonly CoatingReportRecord[],
  equipment: readonly EquipmentRecord[],
  today: Day,
): QcFlag[] {
  const instrument = instrumentFinder(equipment)
  return reports.flatMap(report => [
    ...issueFinding(report),
    ...listed(report.gauges).flatMap((gauge): QcFlag[] => {
      const item = instrument(gauge)
      // Calibration is judged on the day of the report, so a gauge that expired later doesn't
      // count against it. A date that isn't valid falls back to today.
      const { ok, text } = calibrationOn(item, validDate(report.date) ? report.date : today)
      const message = `Coating report ${report.ref}: gauge ${item?.number} — ${text}`
      return item && !ok ? [{ ...about(report), severity: 'high', message }] : []
    }),
  ])
}

/** A rejected report has said so itself. */
function issueFinding(report: CoatingReportRecord): QcFlag[] {
  const { ref, item, result } = report
  const issues = checkCoating(report)
  // Only 'Reject' silences the issues: a report marked 'Repair and retest', or one without a
  // result, still gets its finding, of medium severity.
  if (issues.length === 0 || result === 'Reject') return []
  const isAccepted = result === 'Accept'
  // Five issues give the first three and an ellipsis; exactly three are named in full, without
  // one.
  const named = `${issues.slice(0, MOST_NAMED).join('; ')}${issues.length > MOST_NAMED ? '…' : ''}`
  const message = `Coating report ${ref} (${item})${isAccepted ? ' accepted with' : ':'} ${named}`
  return [{ ...about(report), severity: isAccepted ? 'high' : 'medium', message }]
}
