// What was welded, by day, week and month, by whom, and when the rest will be.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { savesSetting } from '../../../base/kernel/window/project-setting.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Choice, field, inputType, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { repairRate } from '../../welding/common/lot-checks.ts'
import { welderByStamp } from '../../welding/common/registers.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import {
  averages,
  dailyTarget,
  forecast,
  type Grouping,
  outputBy,
  type Period,
  type Production,
  periodDays,
  production,
  type Range,
  type WelderOutput,
  welderAverages,
} from '../common/production.ts'
import type { ProductionSettings } from '../common/records.ts'
import { productionChart } from './production-chart.ts'
import { rounded } from './rounded.ts'

/**
 * The first of each pair goes to `periodDays`, which reads '7', '30' and '90' as a number of days,
 * today included.
 */
const RANGES: readonly (readonly [Range, string])[] = [
  ['week', 'This week'],
  ['month', 'This month'],
  ['7', 'Last 7 days'],
  ['30', 'Last 30 days'],
  ['90', 'Last 90 days'],
  ['all', 'Whole job'],
  ['custom', 'Custom…'],
]
const UNITS = [
  ['di', 'Diameter inches'],
  ['li', 'Linear inches (π × OD)'],
] as const
/**
 * `production` and `welderAverages` ask for 'workdays' and 'calendar' by name and take any other
 * value as days with welding.
 */
const BASES = [
  ['welded', 'Days with welding'],
  ['workdays', 'Working days (Mon–Fri)'],
  ['calendar', 'Calendar days'],
] as const
const SPLITS = [
  ['share', 'Share the inches'],
  ['full', 'Full inches to each'],
] as const
const GROUPINGS = [
  ['day', 'Day'],
  ['week', 'Week'],
  ['month', 'Month'],
] as const

/**
 * Projects get a copy of this when they have no settings; the object itself is only read.
 */
const DEFAULTS: ProductionSettings = { unit: 'di', split: 'share', basis: 'welded', target: '' }

/** What the screen covers. `from` and `to` are those of a custom period. */
const shown = { range: '30' as Range, from: '', to: '', lineClass: '', system: '', group: 'week' as Grouping }

const settings = (): ProductionSettings => proj().settings.production ?? DEFAULTS

/**
 * The computed days replace the `from` and `to` of `shown`, which are only the user's own dates.
 * The range and the grouping come along as extra fields.
 */
const shownPeriod = (): Period => ({ ...shown, ...periodDays(shown.range, shown, pWelds(), today()) })

/**
 * Every value of the period is part of the key, since two periods under one key would share one
 * result.
 */
const produced = (period: Period): Production =>
  memoData(`production ${Object.values(period).join('|')}`, () => production(pWelds(), period, settings()))

/**
 * One `job` feeds the tiles, the chart, the forecast and the table, so their figures agree. The
 * unit only changes names here; the inches were already counted in it by `production`.
 */
function productionView(): Html {
  const { unit, basis } = settings()
  const name = unit === 'li' ? 'linear in' : 'dia-in'
  const period = shownPeriod()
  const job = produced(period)
  const average = averages(job.inches, job)
  // Undefined when no target above zero is set: then the tile gives no warning and the chart has
  // no line. With a target of 40, an average of 38 a day warns.
  const target = dailyTarget(settings())
  return html`${screenHead(
    'Production',
    `Weld inches from the weld log by weld date: averages per day, week and month for the job and for each welder. ${
      unit === 'li'
        ? 'Linear inches = π × outside diameter.'
        : 'Diameter inches = nominal pipe size per weld (tubing and odd sizes by OD).'
    }`,
    html`<button class="button" data-act="prod-export">Export</button>`,
  )}
  ${controls(name)}
  <p class="muted between">${period.from} to ${period.to} · ${plural(job.days, 'day')} counted (${job.byDay.size} with welding, ${job.workDays} working, ${job.calendarDays} calendar)${
    job.sizeless > 0 && html` · <b>${plural(job.sizeless, 'weld')} with no size</b> count as 0`
  }</p>
  <div class="tiles between">${tile(`Total (${name})`, rounded(job.inches))}${tile('Welds', job.welds)}
    ${tile('Average per day', rounded(average.day), target && average.day < target ? 'warn' : '')}
    ${tile('Average per week', rounded(average.week))}${tile('Average per month', rounded(average.month))}${tile('Welders', job.welders.length)}</div>
  ${leftToWeld(period, job, name)}
  <section class="card"><div class="section-head"><h2>Weld inches by ${shown.group}</h2>${chips('prod-group', shown.group, GROUPINGS)}</div>
    ${
      job.welds > 0
        ? productionChart(outputBy(shown.group, period, job), shown.group, name, target)
        : html`<p class="empty">No welds with a weld date in this period.</p>`
    }</section>
  <div class="section-head"><h2>By welder</h2></div>
  ${register({
    id: 'welderOutput',
    label: 'By welder',
    columns: columns(job, name),
    rows: job.welders.map(welder => ({ ...welder, id: welder.stamp })),
    empty: { text: 'No welder stamps on welds in this period.' },
  })}
  <p class="muted between">${footnote(basis)} Welds count on their weld date; add weld dates to the weld log (or from the field app) to see production.</p>`
}

/**
 * Two kinds of input stand side by side. Those marked prod-shown go through `choose` and change
 * only what the screen covers; the others save a setting of the project, which counts for the
 * figures everywhere.
 */
function controls(unit: string): Html {
  const chosen = settings()
  // The values come from the whole weld log, not from the period, so a choice stays on the list
  // when the dates change. Empty ones are dropped because the empty value already means all.
  const distinct = (key: 'lineClass' | 'system'): Choice[] => [
    ['', 'All'],
    ...memoData(`distinct ${key}`, () => [...new Set(pWelds().map(weld => weld[key] ?? ''))].filter(Boolean).sort()),
  ]
  // The name must be a key of `shown`, as `choose` stores the value under it.
  const choice = (key: 'range' | 'lineClass' | 'system', choices: readonly Choice[]) =>
    html`<select data-input="prod-shown" name="${key}">${options(choices, shown[key])}</select>`
  const day = (key: 'from' | 'to') =>
    html`<input ${inputType('date')} data-input="prod-shown" name="${key}" value="${shown[key]}">`
  const setting = (key: 'unit' | 'basis' | 'split', choices: readonly Choice[]) =>
    html`<select ${savesSetting('production', key)}>${options(choices, chosen[key])}</select>`
  return html`<div class="figure-settings">
    ${field('Period', choice('range', RANGES))}
    ${shown.range === 'custom' && html`${field('From', day('from'))}${field('To', day('to'))}`}
    ${field('Line class', choice('lineClass', distinct('lineClass')))}
    ${field('System', choice('system', distinct('system')))}
    ${field('Count', setting('unit', UNITS))}
    ${field('Averages over', setting('basis', BASES))}
    ${field('Two or more welders on a weld', setting('split', SPLITS))}
    ${field(`Daily target (${unit}/day, job)`, html`<input ${savesSetting('production', 'target')} value="${chosen.target}" placeholder="optional" inputmode="decimal">`)}
  </div>`
}

/**
 * The dates of the period set the pace, while its line class and system also limit what is left.
 * With 300 inches in 30 days, 120 left take 12 more. Without a foreseeable date only that part of
 * the sentence goes; with nothing left the whole line does.
 */
function leftToWeld(period: Period, job: Production, unit: string): Html | false {
  const { inches, welds, done } = memoData(`left to weld ${Object.values(period).join('|')}`, () =>
    forecast(pWelds(), period, job, settings().unit, today()),
  )
  return (
    welds > 0 &&
    html`<p class="between">Still to weld: <b>${plural(welds, 'weld')}</b>, ${rounded(inches)} ${unit}${
      done && html` — done by <b>${done}</b> at the pace of this period`
    }.</p>`
  )
}

/**
 * The register's rows take the stamp as their id; `production` keeps one entry for each stamp, so
 * it is unique.
 */
type Row = WelderOutput & { id: string }

function columns(job: Production, unit: string): Column<Row>[] {
  const { basis, split } = settings()
  const welders = welderByStamp(db.welders)
  // With full inches to each, a 4-inch weld by two welders credits 8, so shares are taken of the
  // credits: 4 of 8 is 50%. When inches are shared, the job's total serves, and welds without a
  // stamp leave the shares short of 100%.
  const all = split === 'full' ? job.welders.reduce((sum, { inches }) => sum + inches, 0) : job.inches
  const average = (label: string, key: 'day' | 'week' | 'month'): Column<Row> => ({
    label,
    cell: row => rounded(welderAverages(row, job, basis)[key]),
    style: 'number',
  })
  return [
    { label: 'Welder', cell: ({ stamp }) => html`<b>${stamp}</b>` },
    { label: 'Name', cell: ({ stamp }) => welders.get(stamp)?.name },
    { label: 'Welds', cell: ({ welds }) => welds, style: 'number' },
    { label: `Total ${unit}`, cell: ({ inches }) => rounded(inches), style: 'number' },
    average('Avg / day', 'day'),
    average('Avg / week', 'week'),
    average('Avg / month', 'month'),
    { label: 'Days welded', cell: ({ days }) => days.size, style: 'number' },
    {
      label: 'Repair rate',
      // A dash tells a welder with no examined weld from one with a rate of 0%, and avoids
      // dividing by zero.
      cell: ({ rejects, examined }) => (examined > 0 ? `${rounded(repairRate(rejects, examined))}%` : '—'),
      style: 'number',
    },
    {
      label: 'Share',
      cell: ({ inches }) => {
        // The cap keeps the bar within its frame should added fractions make a share slightly more
        // than the whole.
        const share = all > 0 ? Math.min(100, (100 * inches) / all) : 0
        return html`<div class="bar" title="${rounded(share)}%"><i style="width: ${share}%"></i></div>`
      },
    },
  ]
}

/**
 * The last sentence also serves any unknown basis, just as the averages do.
 */
function footnote(basis: string): string {
  if (basis === 'workdays') return 'Per-welder averages use the same working days as the job.'
  if (basis === 'calendar') return 'Per-welder averages use the same calendar days as the job.'
  return "Per-welder averages use each welder's own days, weeks and months with welding."
}

/**
 * Takes the same period and the same result as the screen, so the export follows the filters
 * chosen there.
 */
function exportProduction(): Promise<void> {
  const period = shownPeriod()
  const { from, to } = period
  const job = produced(period)
  const { basis, unit } = settings()
  const name = unit === 'li' ? 'Linear in' : 'Dia-in'
  // Rounded to one decimal but still a number, not text: 40 / 21 is exported as 1.9.
  const inches = (value: number) => Math.round(value * 10) / 10
  // Spread into the rows of both the summary and the welders, so their columns have the same
  // headings.
  const perPeriod = ({ day, week, month }: ReturnType<typeof averages>) => ({
    'Avg per day': inches(day),
    'Avg per week': inches(week),
    'Avg per month': inches(month),
  })
  const welders = welderByStamp(db.welders)
  return exportX(`Production ${from} to ${to}`, [
    {
      name: 'Summary',
      rows: [
        {
          Period: `${from} to ${to}`,
          [`Total ${name}`]: inches(job.inches),
          Welds: job.welds,
          'Days counted': job.days,
          ...perPeriod(averages(job.inches, job)),
          'Averages over': basis,
        },
      ],
    },
    {
      name: 'By welder',
      rows: job.welders.map(welder => ({
        Welder: welder.stamp,
        Name: welders.get(welder.stamp)?.name ?? '',
        Welds: welder.welds,
        [`Total ${name}`]: inches(welder.inches),
        'Days welded': welder.days.size,
        ...perPeriod(welderAverages(welder, job, basis)),
        'Repair rate %': welder.examined > 0 ? inches(repairRate(welder.rejects, welder.examined)) : '',
      })),
    },
    {
      name: 'By day',
      rows: [...job.byDay.keys()].sort().map(day => {
        // The day is one of the map's own keys, so there is an entry for it. Days without welding
        // get no row, unlike in the chart.
        const { inches: sum, welds } = job.byDay.get(day)!
        return { Date: day, [name]: inches(sum), Welds: welds }
      }),
    },
  ])
}

/**
 * Covers the whole job whatever the screen is set to. The weld list can be empty here, as
 * `periodDays` looks at it only for the whole job and custom periods.
 */
function lastSevenDays(): Html | '' {
  const period = { lineClass: '', system: '', ...periodDays('7', { from: '', to: '' }, [], today()) }
  const { welds, inches } = produced(period)
  return welds > 0 ? tile(`${settings().unit === 'li' ? 'Linear-in' : 'Dia-in'}, last 7 days`, rounded(inches)) : ''
}

function choose(key: string, value: string): void {
  if (key === 'range') {
    if (value === 'custom') {
      // Must come before the new range is stored: the date fields then open with the days just
      // shown, say 1 to 30 May after the last 30 days.
      const { from, to } = shownPeriod()
      Object.assign(shown, { from, to })
    }
    // Each new range resets the grouping to one that suits its length; the user can change it
    // afterwards.
    shown.group = value === 'week' || value === '7' ? 'day' : value === 'all' ? 'month' : 'week'
  }
  // Comes after the steps above, which still need the old range.
  Object.assign(shown, { [key]: value })
  render()
}

export function installProduction(): void {
  EXT.projects.push(project => {
    // Settings already there are kept. The copy gives each project an object of its own, so that a
    // change in one does not reach the others or the defaults.
    project.settings.production ??= { ...DEFAULTS }
  })
  EXT.views.production = {
    draw: productionView,
    label: 'Production',
    icon: 'production',
    section: 'Welding QC',
    place: 120,
  }
  EXT.tiles.push(lastSevenDays)
  EXT.inputs['prod-shown'] = ({ name, value }) => choose(name, value)
  // The action has the name that the view gives to its chips, and `v` holds the chosen grouping.
  EXT.actions['prod-group'] = ({ dataset }) => choose('group', dataset.v ?? 'week')
  EXT.actions['prod-export'] = exportProduction
}
