// Bars of what was welded in each day, week or month, with the daily target as a line.
import { tipAt, withTips } from '../../../base/page/chart-tips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { Grouping } from '../common/production.ts'
import { rounded } from './rounded.ts'

/** What a daily target asks of each bar. */
const TARGET_DAYS: Record<Grouping, number> = { day: 1, week: 5, month: 21.7 }

const HEIGHT = 130
const TOP = 14
const LEFT = 36
const GAP = 4
const BASE = TOP + HEIGHT
/** With the labels below. */
const ROOM = BASE + 18

export function productionChart(
  bars: readonly (readonly [key: string, inches: number])[],
  grouping: Grouping,
  unit: string,
  dailyTarget: number | undefined,
): Html {
  // Stays undefined without a target. A target of 40 a day asks 200 of a week's bar.
  const target = dailyTarget && dailyTarget * TARGET_DAYS[grouping]
  // The target counts too, so its line stays inside the chart; at least 1 keeps `height` from
  // dividing by zero.
  const top = Math.max(1, target ?? 0, ...bars.map(([, inches]) => inches))
  // Five bars get the full 40, sixty get 11 - 4 = 7.
  const width = Math.max(6, Math.min(40, Math.floor(680 / bars.length) - GAP))
  const whole = Math.max(280, LEFT + bars.length * (width + GAP))
  const height = (inches: number) => (HEIGHT * inches) / top
  // At most twelve labels fit: with sixty bars each fifth has one.
  const labelled = Math.ceil(bars.length / 12)

  // The second rectangle spans the full height and half the gap on both sides. It carries the tip,
  // so that a day with nothing welded can be pointed at too.
  const bar = ([key, inches]: readonly [string, number], at: number) => {
    const x = LEFT + at * (width + GAP)
    // The tip's place is given as fractions of the drawing, which hold at whatever size it is
    // shown.
    const tip = tipAt((x + width / 2) / whole, (BASE - height(inches)) / ROOM, `${key}: ${rounded(inches)} ${unit}`)
    return html`<rect x="${x}" y="${BASE - height(inches)}" width="${width}" height="${height(inches)}"/>
      <rect class="place" x="${x - GAP / 2}" y="${TOP}" width="${width + GAP}" height="${HEIGHT}" ${tip}/>
      ${at % labelled === 0 && html`<text x="${x}" y="${BASE + 13}">${grouping === 'month' ? key.slice(2) : key.slice(5)}</text>`}`
  }
  const line = target && BASE - height(target)
  return withTips(html`<svg class="production-chart" viewBox="0 0 ${whole} ${ROOM}" width="${whole * 1.5}" role="img"
      aria-label="Weld inches by ${grouping}">
    <text x="0" y="${TOP}">${rounded(top)}</text>
    <line class="base" x1="${LEFT}" x2="${whole}" y1="${BASE}" y2="${BASE}"/>
    ${bars.map(bar)}
    ${line !== undefined && html`<line class="target" x1="${LEFT}" x2="${whole}" y1="${line}" y2="${line}"/><text class="target" x="${whole}" y="${line - 4}">target</text>`}
  </svg>`)
}
