// Each welder's repair rate by month and process, an alert when the latest welds are poor, and what was decided then.
import { today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { savesSetting } from '../../../base/kernel/window/project-setting.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, render, screenHead } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { type Choice, field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { procsOf } from '../../../trade/processes.ts'
import { myName } from '../../quality/window/user.ts'
import type { WelderRecord } from '../../welding/common/records.ts'
import { welderByStamp } from '../../welding/common/registers.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { untilWelded } from '../../welding/window/weld-log.ts'
import {
  alertLimits,
  type LatestWelds,
  latestWelds,
  type Performance,
  performance,
  performanceFlags,
  type Rejects,
  rejectRate,
  type WelderFigures,
} from '../common/performance.ts'

/**
 * Offered in the dialog in this order. 'Active' and 'Suspended' are also compared as text in
 * isActive and statusTag, so a new wording has to be changed there too.
 */
const STATUSES = ['Active', 'Retraining', 'Retest scheduled', 'Suspended']

/** What the user chose for the table. */
const shown: { months?: number; process: string } = { process: '' }

/**
 * The key names both months and process, so that the figures of one choice are not served for
 * another.
 */
const figuresOf = (months: number, process: string): Performance =>
  memoData(`welder performance ${months} ${process}`, () =>
    atOnce(performance(pWelds(), db.wps, { months, process, today: today() })),
  )

/**
 * What the table, its month columns and the export share, so that all three follow the choice in
 * shown.
 */
const figures = (): Performance => figuresOf(monthsShown(), shown.process)

/**
 * Read from the settings at each call, so that an edited limit counts at the next drawing.
 */
const limits = () => alertLimits(proj().settings.perf)

/** The alerts of the dashboard look at twelve months: whom they name must stand in the table that they lead to. */
function monthsShown(): number {
  // Counted over all processes, whatever process the table is narrowed to.
  const alerts = (months: number) =>
    figuresOf(months, '').welders.filter(one => latestWelds(one, limits()).isAlert).length
  // The user's own choice wins. Without one, twelve months are taken only if they bring out more
  // alerts: 3 against 2 gives 12, while 2 against 2 stays at 6.
  return shown.months ?? (alerts(12) > alerts(6) ? 12 : 6)
}

/**
 * The figures of one stamp, joined with its record; welder is missing when the stamp on the welds
 * is not in the register.
 */
interface Row extends WelderFigures {
  id: string
  last: LatestWelds
  welder?: WelderRecord
}

/**
 * Alerts come first, then the higher rate over the latest welds. A welder without such a rate
 * counts as 0 and sinks within his group. The sort works on the new array from map, so the
 * remembered figures keep their own order.
 */
function rows(): Row[] {
  const welders = welderByStamp(db.welders)
  return figures()
    .welders.map(one => ({ ...one, id: one.stamp, last: latestWelds(one, limits()), welder: welders.get(one.stamp) }))
    .sort((a, b) => Number(b.last.isAlert) - Number(a.last.isAlert) || (b.last.rate ?? 0) - (a.last.rate ?? 0))
}

/**
 * No rate is a dash and not 0%, which would read as a good result. A rate of 4.5454 gives "5%", or
 * "4.5%" with one decimal.
 */
const percent = (rate: number | undefined, decimals = 0): string =>
  rate === undefined ? '—' : `${rate.toFixed(decimals)}%`

/**
 * Built anew at each drawing, because one heading holds the window from the limits and the month
 * columns depend on the period shown.
 */
const columns = (): readonly Column<Row>[] => [
  {
    label: 'Welder',
    cell: ({ stamp, welder }) =>
      html`<b>${stamp}</b> <small class="muted">${welder ? welder.name : 'not in register'}</small>`,
  },
  {
    label: 'Status',
    cell: ({ welder, last }) => html`${statusTag(welder, last)} <small class="muted">${welder?.statusNote}</small>`,
    tip: ({ welder }) =>
      [welder?.statusNote, welder?.statusUntil && `Review on ${welder.statusUntil}`].filter(Boolean).join('\n'),
  },
  { label: 'Welds', cell: ({ welds }) => welds, style: 'number' },
  { label: 'Examined', cell: ({ examined }) => examined, style: 'number' },
  { label: 'Rejects', cell: ({ rejects }) => rejects, style: 'number' },
  { label: 'Repair rate', cell: row => percent(rejectRate(row), 1), style: 'number' },
  {
    label: `Last ${limits().window}`,
    // The heading tells how many welds are asked for, the cell how many the rate really rests on.
    cell: ({ last }) =>
      last.rate === undefined ? '—' : html`<b>${percent(last.rate, 1)}</b> <small>of ${last.examined}</small>`,
    style: 'number',
  },
  ...figures().months.map(month => ({ label: month.slice(2), cell: (row: Row) => monthCell(row.months.get(month)) })),
  {
    label: 'By process',
    cell: ({ processes }) =>
      [...processes].map(([process, count]) => `${process} ${percent(rejectRate(count))}`).join(' · '),
    style: 'wide',
  },
  {
    label: 'Action',
    unseen: true,
    stays: true,
    // A stamp without a record gets no button: changeStatus needs the id of a welder in the
    // register.
    cell: ({ welder }) =>
      welder &&
      html`<button class="button small" data-act="perf-action" data-id="${welder.id}">${isActive(welder) ? 'Action…' : 'Change status'}</button>`,
  },
]

/**
 * A record without a status counts as active.
 */
const isActive = ({ status }: WelderRecord): boolean => !status || status === 'Active'

/**
 * A decision outranks the figures: a welder in retraining shows that status even while his latest
 * welds are an alert. The tags "alert" and "ok" are left for active welders and for stamps outside
 * the register.
 */
function statusTag(welder: WelderRecord | undefined, { isAlert }: LatestWelds): Html {
  if (welder && !isActive(welder))
    return html`<span class="tag ${welder.status === 'Suspended' ? 'bad' : 'warn'}">${welder.status}</span>`
  return isAlert ? html`<span class="tag bad">alert</span>` : html`<span class="tag good">ok</span>`
}

/**
 * Gives a dash both for a month that has no count and for a count that yields no rate.
 */
function monthCell(count?: Rejects): Html {
  const rate = count && rejectRate(count)
  if (rate === undefined) return html`<span class="muted">—</span>`
  // The limit itself is not yet bad. With a limit of 5, a rate of 0 is good, 3 and 5 are a
  // warning, and 6 is bad.
  const look = rate > limits().alertPct ? 'bad' : rate > 0 ? 'warn' : 'good'
  return html`<span class="tag ${look}" title="${count?.rejects} of ${count?.examined} rejected">${percent(rate)}</span>`
}

function performanceView(): Html {
  const { window, alertPct } = limits()
  // The inputs show the settings as they are stored, whereas the heading uses the limits worked
  // out from them.
  const { perf } = proj().settings
  // Taken from the procedures and not from the welds, so a process can be chosen before anything
  // was welded with it. The Set leaves one entry where several procedures share a process.
  const processes = [...new Set(db.wps.flatMap(procsOf))].sort()
  const number = (key: 'alertPct' | 'window' | 'minExamined', label: string) =>
    field(label, html`<input type="number" min="0" ${savesSetting('perf', key)} value="${perf?.[key]}">`)
  return html`${screenHead(
    'Welder performance',
    `Repair rate from NDE, per welder, by process and month. A welder whose last ${window} examined welds run above ${alertPct}% gets an alert; you decide the action — retraining, a retest, or suspension (suspended welders are flagged on any new weld).`,
    html`<button class="button" data-act="perf-export">Export</button>`,
  )}
  <div class="figure-settings">
    ${field('Months shown', choice('months', ['3', '6', '12', '24'], String(monthsShown())))}
    ${field('Process', choice('process', [['', 'All'], ...processes], shown.process))}
    ${number('alertPct', 'Alert above (%)')}
    ${number('window', 'Over the last … examined welds')}
    ${number('minExamined', 'Only once examined welds ≥')}
  </div>
  ${register({
    id: 'welderFigures',
    label: 'Welder performance',
    columns: columns(),
    rows: rows(),
    mark: ({ last }) => (last.isAlert ? 'alert' : ''),
    empty: untilWelded('No welds in this period.'),
  })}
  ${actionsTaken()}`
}

/**
 * The name of the select is a key of shown, and the handler of perf-shown writes the value under
 * that name. A choice with another name would be stored where nothing reads it.
 */
const choice = (key: keyof typeof shown, choices: readonly Choice[], chosen: string): Html =>
  html`<select data-input="perf-shown" name="${key}">${options(choices, chosen)}</select>`

/**
 * One entry of a welder's statusLog, together with the stamp of the welder it belongs to.
 */
interface Decision {
  id: string
  stamp: string
  date: string
  status: string
  note: string
  by: string
}

const DECISIONS: readonly Column<Decision>[] = [
  { label: 'Date', cell: ({ date }) => date },
  { label: 'Welder', cell: ({ stamp }) => html`<b>${stamp}</b>` },
  { label: 'Action', cell: ({ status }) => status },
  { label: 'Reason', cell: ({ note }) => note, style: 'wide' },
  { label: 'By', cell: ({ by }) => by },
]

/**
 * Newest first. Logs grow at their end and the sort is stable, so reversing beforehand puts the
 * later of two decisions on the same day on top; without it they would stand in the order of
 * entry.
 */
function actionsTaken(): Html {
  // The row id joins the welder's id and the place in his log, such as "w1-0" and "w1-1", which
  // keeps several decisions on one welder apart.
  const decisions = db.welders
    .flatMap(({ id, stamp, statusLog = [] }) => statusLog.map((one, at) => ({ ...one, id: `${id}-${at}`, stamp })))
    .reverse()
    .sort((a, b) => plainOrder(b.date, a.date))
  return html`<div class="section-head"><h2>Actions taken</h2></div>
    ${register({
      id: 'welderDecisions',
      label: 'Actions taken',
      columns: DECISIONS,
      rows: decisions,
      empty: { text: 'None yet.' },
    })}`
}

/**
 * The answers of the dialog; its keys are the k of the fields asked for in changeStatus.
 */
interface StatusChange {
  status: string
  note: string
  until: string
}

/**
 * Asks for the new status, then writes it to the record and adds it to the log. Nothing changes if
 * the id is unknown, the dialog gives no answer, or the welder is gone by then.
 */
async function changeStatus(id = ''): Promise<void> {
  const find = () => db.welders.find(welder => welder.id === id)
  const now = find()
  if (!now) return
  const change = await askFields<StatusChange>({
    title: `Welder ${now.stamp} — status`,
    fields: [
      { k: 'status', label: 'Status', type: 'select', options: STATUSES },
      { k: 'note', label: 'Reason / what was agreed', type: 'textarea', full: true },
      { k: 'until', label: 'Review on', type: 'date' },
    ],
    values: { status: now.status || 'Active' },
    isThere: () => find() !== undefined,
    extra: html`<p class="muted">Suspended: every weld entered for this welder is flagged critical until the status is set back to Active. Retest scheduled: a reminder stays on the dashboard until the date.</p>`,
  })
  // Looked up again after the wait, since the record may have been removed or replaced while the
  // dialog was open. Writing to the one found earlier could then change an object that the list no
  // longer holds.
  const welder = find()
  if (!change || !welder) return
  const { status, note, until } = change
  // The review date is left out of the log; only the record holds it, and the next change
  // overwrites it.
  const entry = { date: today(), status, note, by: myName() }
  const said = `Welder ${welder.stamp}: ${status}`
  // Has to come before the assignment, while the welder still has the state to go back to.
  takeUndo(said)
  // The new entry goes to the end of a copied log, the order on which actionsTaken relies.
  Object.assign(welder, {
    status,
    statusNote: note,
    statusUntil: until,
    statusLog: [...(welder.statusLog ?? []), entry],
  })
  commit(welder)
  showUndo(said)
}

/**
 * Exports the months and the process that are chosen on screen, but in the order of the figures,
 * without putting alerts first.
 */
function performanceRows(): SheetRow[] {
  const welders = welderByStamp(db.welders)
  const { months, welders: all } = figures()
  return all.map(one => {
    const rate = rejectRate(one)
    // Each month becomes a column with the counts themselves: "2/14" is two rejects among fourteen
    // examined, and a month without a count stays empty.
    const byMonth = months.map(month => {
      const count = one.months.get(month)
      return [month, count ? `${count.rejects}/${count.examined}` : ''] as const
    })
    // The rate is a number with one decimal, not text with a percent sign: 4.5454 becomes 4.5.
    // Without a rate the cell is empty, so it cannot be taken for zero.
    return {
      Welder: one.stamp,
      Name: welders.get(one.stamp)?.name ?? '',
      Welds: one.welds,
      Examined: one.examined,
      Rejects: one.rejects,
      'Repair %': rate === undefined ? '' : Math.round(rate * 10) / 10,
      ...Object.fromEntries(byMonth),
    }
  })
}

/**
 * Has to be called once for the screen to exist: it registers the view, its flags, the buttons and
 * the handler of the two selects.
 */
export function installWelderPerformance(): void {
  // Only a project without these settings gets the defaults; one that has them keeps them, even if
  // a value is missing.
  EXT.projects.push(({ settings }) => {
    settings.perf ??= { alertPct: 5, window: 20, minExamined: 5, action: 'retrain' }
  })
  EXT.views.welderperf = {
    draw: performanceView,
    label: 'Welder performance',
    icon: 'performance',
    section: 'Welding QC',
    place: 50,
  }
  EXT.flags.push(() => performanceFlags(pWelds(), db, proj().settings.perf, today()))
  EXT.actions['perf-action'] = ({ dataset }) => changeStatus(dataset.id)
  EXT.actions['perf-export'] = () => exportX('Welder performance', [{ name: 'Welders', rows: performanceRows() }])
  // A select gives text, so "12" is turned into a number before monthsShown hands it on. The
  // choice lives in memory and not in the project, hence a plain render without a commit.
  EXT.inputs['perf-shown'] = ({ name, value }) => {
    Object.assign(shown, { [name]: name === 'months' ? Number(value) : value })
    render()
  }
}
