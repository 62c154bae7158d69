// Whether 05/03/2026 on an NDE report is of March or of May, where its own dates do not tell: its welds do, as nothing
// is examined before it is welded, and so do earlier papers of the same office.
import { today } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { daysComeFirst, tellDayOrder } from '../../../papers/readers/date-order.ts'
import type { ExamEntry } from '../../welding/common/records.ts'
import { lotResult } from '../../welding/common/results.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'

interface DatedReport {
  data: { date: Day; reportNo: string; technician: string }
  rows: readonly { weldId: string }[]
  doubts?: Map<string, string>
}

/** Corrects the date, or leaves it marked. `isDayFirst`: how it was read. */
export async function settleDays(reports: readonly DatedReport[], isDayFirst: boolean): Promise<void> {
  const ofOffice = new Map<string, boolean | undefined>()
  for (const { data, rows, doubts } of reports) {
    if (!doubts?.has('date')) continue
    const possible = [data.date, withDayAsMonth(data.date)].filter(day => isPossible(day, rows))
    let date = possible.length === 1 ? possible[0] : undefined
    if (!date) {
      const office = `${seriesOf(data.reportNo)} ${data.technician}`
      if (!ofOffice.has(office)) ofOffice.set(office, await orderInEarlierPapers(data))
      const order = ofOffice.get(office)
      if (order !== undefined) date = order === isDayFirst ? data.date : withDayAsMonth(data.date)
    }
    if (!date) continue
    data.date = date
    doubts.delete('date')
  }
}

const withDayAsMonth = (day: Day): Day => day.replace(/-(\d\d)-(\d\d)$/, '-$2-$1')

function isPossible(day: Day, rows: DatedReport['rows']): boolean {
  const welds = weldsById()
  return day <= today() && rows.every(({ weldId }) => (welds.get(weldId)?.weldDate ?? '') <= day)
}

/** Of examinations that each have a day of their own. */
export const arePossible = (rows: readonly { weldId: string; date: Day }[]): boolean =>
  rows.every(row => !row.date || isPossible(row.date, [row]))

/** "RT-0117" and "RT-0118" are of one office. */
const seriesOf = (reportNo: string): string => reportNo.toUpperCase().replace(/\d+/g, '0')

const MOST_READ = 3

/** Whether days come first there; nothing where they do not tell. */
async function orderInEarlierPapers({ reportNo, technician }: DatedReport['data']): Promise<boolean | undefined> {
  const isOfOffice = ({ report, tech }: ExamEntry) =>
    (/[A-Z]/i.test(reportNo) && seriesOf(report) === seriesOf(reportNo)) || (technician !== '' && tech === technician)
  const exams = pWelds().flatMap(weld => [lotResult(weld), ...(weld.exams ?? []), ...(weld.ndeHistory ?? [])])
  const papers = new Map(
    exams.flatMap(exam => (exam.doc && isOfOffice(exam) ? [[exam.doc, exam.docName ?? exam.doc] as const] : [])),
  )
  for (const [stored, file] of [...papers].slice(-MOST_READ)) {
    const { text } = await askHost('documents:read', { file, stored }, 'Looking at earlier reports…')
    if (text && tellDayOrder([text])) return daysComeFirst([text])
  }
  return undefined
}
