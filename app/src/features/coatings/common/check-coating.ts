// What is wrong in a coating report, and how far the coating of an item has come.
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { checkAmbient, degreesOf } from '../../../trade/coating-weather.ts'
import { averageOf, checkFilm, filmUnit, inMicrons, thicknessIn } from '../../../trade/film-thickness.ts'
import { num } from '../../../trade/typed-values.ts'
import type { CoatingReportRecord } from './records.ts'

/** No blast is 15 mils deep: who enters its microns without the unit means microns of the film, too. */
export function inItsUnit<Report extends Pick<CoatingReportRecord, 'profile' | 'coats'>>(report: Report): Report {
  const { min, max, readings } = report.profile
  const isMetric = [min, max, ...readings].some(isDeep)
  if (!isMetric) return report
  const named = (text: string) => (isDeep(text) ? inMicrons(text) : text)
  return {
    ...report,
    profile: { min: named(min), max: named(max), readings: readings.map(named) },
    coats: report.coats.map(coat => ({
      ...coat,
      ...{ min: named(coat.min), max: named(coat.max), spots: coat.spots.map(spot => spot.map(named)) },
    })),
  }
}

const isDeep = (text: string): boolean => (num(text) ?? 0) >= 15

/** Nothing when all is well. */
export function checkCoating(report: CoatingReportRecord): string[] {
  const { ambient, limits, coats, holiday, profile } = inItsUnit(report)
  return [
    ...ambient.flatMap(reading =>
      checkAmbient(reading, limits, degreesOf(ambient)).issues.map(issue => `${reading.time || 'Ambient'}: ${issue}`),
    ),
    ...coats
      .filter(({ spots }) => spots.length > 0)
      .flatMap(coat => checkFilm(coat).issues.map(issue => `${coat.name || 'Coat'}: ${issue}`)),
    ...(holiday.result === 'Fail' ? [`Holiday test failed${holiday.count && ` (${holiday.count} holidays)`}`] : []),
    ...profileIssues(profile),
  ]
}

function profileIssues({ min, max, readings }: CoatingReportRecord['profile']): string[] {
  const unit = filmUnit(readings, min, max)
  const [least, most, average] = [thicknessIn(unit, min), thicknessIn(unit, max), averageOf(readings)]
  if (least === undefined || average === undefined) return []
  return average < least || (most !== undefined && average > most)
    ? [`Surface profile average ${average} ${unit} is outside ${least}–${most ?? '…'} ${unit}`]
    : []
}

/** Of two reports of one day the later one counts as newer: a retest may follow within hours. */
export const newestFirst = (reports: readonly CoatingReportRecord[]): CoatingReportRecord[] =>
  reports.toReversed().sort((a, b) => plainOrder(b.date, a.date))

interface Stage {
  text: string
  state: '' | 'good' | 'bad'
}

/** From the newest report of an item. */
export function coatingStage({ result, holiday, coats }: CoatingReportRecord): Stage {
  const hasHolidays = holiday.result === 'Fail'
  if (result === 'Accept' && !hasHolidays) return { text: 'Accepted', state: 'good' }
  if (result === 'Reject' || result === 'Repair and retest' || hasHolidays)
    return { text: 'Repair / retest', state: 'bad' }
  return { text: `In progress — ${coats.findLast(({ name }) => name)?.name ?? 'surface prep'}`, state: '' }
}
