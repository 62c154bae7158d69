// Requests for inspection: when each party has to know, and how soon it answered. All times are local.
import { daysBetween, hoursBetween, momentOf, validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import type { InspectionRequest, ItpRow } from './records.ts'

export const REQ_ST = ['Requested', 'Confirmed', 'Done', 'Waived', 'Postponed', 'Cancelled'] as const

export const isOpen = ({ status }: InspectionRequest): boolean => !['Done', 'Waived', 'Cancelled'].includes(status)

export const plannedAt = ({ date, time }: Pick<InspectionRequest, 'date' | 'time'>): string | undefined =>
  momentOf(date, time)

const IN_HOURS = 'h|hrs?|hours?|std|stunden|godz|godzin'
const IN_DAYS = 'd|days?|wd|working|business|calendar|tage?|werktage?|arbeitstage?|dni'
const NOTICE = new RegExp(String.raw`(\d+(?:[.,]\d+)?)\s*(?:(${IN_HOURS})|(?:${IN_DAYS}))\b`, 'i')

/** Hours of a notice: "2 days", "24 h", "5 working days (§4.6)", "5 Werktage". */
export function noticeHrs(notice: string): number | undefined {
  const [, number, isInHours] = NOTICE.exec(notice) ?? []
  return number === undefined ? undefined : Number(number.replace(',', '.')) * (isInHours ? 1 : 24)
}

/** Sent later than the ITP asks. */
export function isShortNotice(request: InspectionRequest): boolean {
  const notice = noticeHrs(request.notice)
  const given = hoursBetween(request.sentAt, plannedAt(request))
  return Boolean(notice) && given !== undefined && given < notice!
}

/** Today and the fourteen days after it. */
export function isSoon({ date }: Pick<InspectionRequest, 'date'>, today: Day): boolean {
  if (!validDate(date)) return false
  const days = daysBetween(today, date)
  return days >= 0 && days <= 14
}

/** Who has to be there. A hold of either party comes before a witness point of the client. */
export function partyPoint({ client, tpi }: ItpRow): string | undefined {
  if (client === 'H') return 'Client H'
  if (tpi === 'H') return 'TPI H'
  return client === 'W' ? 'Client W' : undefined
}

/** What is still to do with the open requests, at this local moment. */
export function requestFlags(requests: readonly InspectionRequest[], now: string): QcFlag[] {
  return requests.filter(isOpen).flatMap(request => {
    const { ref, activity, date, notice, sentAt } = request
    const about = { category: 'Inspection requests', view: 'requests' }
    const flags: QcFlag[] = []
    const left = hoursBetween(now, plannedAt(request))
    if (!sentAt && left !== undefined && left < (noticeHrs(notice) || 24)) {
      const message = `${ref} (${activity}) on ${date} has not been sent and the ${notice || '24 h'} notice period has started`
      flags.push({ severity: 'medium', message, ...about })
    }
    if (validDate(date) && date < now.slice(0, 10)) {
      const message = `${ref} (${activity}) was planned for ${date} — record the result`
      const groupMsg = '{n} inspection request(s) past their date without a result'
      flags.push({ severity: 'info', message, group: 'req-past', groupMsg, ...about })
    }
    return flags
  })
}
