// The weld repair rate by week as a picture, on the screen and on paper.
import { tipAt, withTips } from '../../../base/page/chart-tips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { TrendWeek } from '../common/repair-trend.ts'

/**
 * Units of the viewBox, not pixels: the drawing scales to the width of its card. The plot leaves
 * 44 units on the left for the percentages, 76 on the right for the target's label and 30 below
 * for the weeks.
 */
const [WIDTH, HEIGHT] = [760, 230]
const PLOT = { left: 44, right: 684, top: 16, bottom: 200 }

const SCREEN = {
  line: 'var(--accent)',
  bad: 'var(--critical)',
  grid: 'var(--line)',
  text: 'var(--muted)',
}
/**
 * Needs the same keys as `SCREEN`, since `trendSvg` hands either of them to `dot` as its ink.
 */
const PRINT = { line: '#d97818', bad: '#b3261e', grid: '#d5d9df', text: '#444c57' }

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

/** "Mar 4" */
const shortDay = (day: string): string => `${MONTHS[Number(day.slice(5, 7)) - 1]} ${Number(day.slice(8))}`

export function trendSvg(weeks: readonly TrendWeek[], target: number, forPrint = false): Html {
  const ink = forPrint ? PRINT : SCREEN
  // The axis reaches at least 10 % and half as much again as the target, so that the target's line
  // stays clear of the upper edge: a target of 8 asks for 12 and gets 15. A target that is NaN
  // counts as 0 here, as does a week without a rate.
  const { top, step } = scale(Math.max(10, 1.5 * (target || 0), ...weeks.map(({ rate }) => rate ?? 0)))
  // Five weeks stand 160 units apart, from 44 to 684. A single week stands at the left edge, as 0
  // / 0 would give no place.
  const x = (at: number) => PLOT.left + (weeks.length > 1 ? (at / (weeks.length - 1)) * (PLOT.right - PLOT.left) : 0)
  // SVG counts downwards: 0 % lies at 200 and `top` at 16.
  const y = (rate: number) => PLOT.bottom - (rate / top) * (PLOT.bottom - PLOT.top)
  const line = weeks.map(({ rate }, at) => {
    if (rate === undefined) return ''
    // A week without a rate leaves a gap, and the next one begins a new stretch with M: rates of
    // 2, none, 4 and 6 give M, nothing, M, L. A week alone between two gaps shows as its dot only.
    return `${weeks[at - 1]?.rate === undefined ? 'M' : 'L'}${x(at).toFixed(1)} ${y(rate).toFixed(1)}`
  })
  // NaN stands for no target. No dot is bad then either, for no rate compares as greater than NaN.
  const hasTarget = !Number.isNaN(target)
  // One more than the steps, to have both ends: a top of 15 in steps of 5 gives 0, 5, 10 and 15.
  const ticks = Array.from({ length: top / step + 1 }, (_, at) => at * step)
  // What comes later is painted over what came before, so the bands stand last, where the pointer
  // meets them first. Week labels are counted back from the latest, which thus has one even when
  // every second is left out.
  return html`<svg viewBox="0 0 ${WIDTH} ${HEIGHT}" role="img" aria-label="Weekly weld repair rate against target" style="width: 100%; font-size: ${forPrint ? 11 : 10}px">
    ${ticks.map(
      value => html`<line x1="${PLOT.left}" x2="${PLOT.right}" y1="${y(value)}" y2="${y(value)}" stroke="${ink.grid}" />
        <text x="${PLOT.left - 8}" y="${y(value) + 4}" text-anchor="end" fill="${ink.text}">${value}%</text>`,
    )}
    ${weeks.map(
      ({ week }, at) =>
        (weeks.length - 1 - at) % 2 === 0 &&
        html`<text x="${x(at)}" y="${PLOT.bottom + 18}" text-anchor="${at === weeks.length - 1 ? 'end' : 'middle'}" fill="${ink.text}">${shortDay(week)}</text>`,
    )}
    ${hasTarget && html`<line x1="${PLOT.left}" x2="${PLOT.right}" y1="${y(target)}" y2="${y(target)}" stroke="${ink.text}" stroke-dasharray="5 4" />`}
    <path d="${line.join('')}" fill="none" stroke="${ink.line}" stroke-width="2" />
    ${weeks.map(({ rate }, at) => rate !== undefined && dot(x(at), y(rate), rate > target, ink))}
    ${hasTarget && html`<text x="${PLOT.right + 8}" y="${y(target) + 4}" fill="${ink.text}">Target ≤ ${target}%</text>`}
    ${!forPrint && weeks.map((week, at) => band(week, x(at), y(week.rate ?? 0), weeks.length))}
  </svg>`
}

/** Above the target a dot is red, and a square for those who see no red. */
const dot = (x: number, y: number, isBad: boolean, ink: typeof PRINT): Html =>
  isBad
    ? html`<rect x="${x - 4}" y="${y - 4}" width="8" height="8" fill="${ink.bad}" />`
    : html`<circle cx="${x}" cy="${y}" r="3.5" fill="${ink.line}" />`

/** Where the pointer asks for a week's figures. */
function band({ week, examined, rejects, rate }: TrendWeek, x: number, y: number, count: number): Html {
  // As wide as the distance between two weeks, so that neighbouring bands touch without
  // overlapping.
  const width = (PLOT.right - PLOT.left) / Math.max(1, count - 1)
  const figures = rate === undefined ? 'no welds examined' : `${rate}% (${rejects} of ${examined} rejected)`
  // The tip's place is given as a share of the whole drawing, which holds at whatever size it is
  // shown.
  return html`<rect x="${x - width / 2}" y="${PLOT.top}" width="${width}" height="${PLOT.bottom - PLOT.top}" fill="transparent"
    ${tipAt(x / WIDTH, y / HEIGHT, `Week of ${shortDay(week)}: ${figures}`)} />`
}

/** An axis that ends above the highest value, in round steps. */
function scale(highest: number): { top: number; step: number } {
  const step = highest <= 10 ? 2 : highest <= 25 ? 5 : highest <= 50 ? 10 : 20
  // A whole number of steps, on which the count of ticks in `trendSvg` relies: 12 gives steps of 5
  // and a top of 15, while 50 gives steps of 10 and stays 50.
  return { top: Math.ceil(highest / step) * step, step }
}

/** The chart with its table for those who rather read. */
export const trendCard = (weeks: readonly TrendWeek[], target: number): Html =>
  html`<section class="card trend-chart">${withTips(trendSvg(weeks, target))}
    <details><summary>Show as table</summary><div class="table-box"><table>
      <thead><tr><th>Week of</th><th class="number">Examined</th><th class="number">Rejected</th><th class="number">Repair rate</th></tr></thead>
      <tbody>${weeks.map(
        ({
          week,
          examined,
          rejects,
          rate,
        }) => html`<tr><td>${week}</td><td class="number">${examined}</td><td class="number">${rejects}</td>
          <td class="number">${rate === undefined ? '—' : `${rate}%`}</td></tr>`,
      )}</tbody></table></div></details></section>`
