// What quality cost in each month as a picture, on the screen and on paper.
import { tipAt } from '../../../base/page/chart-tips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { CATEGORIES, type Category, type CostOfQuality, total } from '../common/cost.ts'

/** Whole dollars. */
export const money = (value: number): string => `$${Math.round(value).toLocaleString('en')}`

/**
 * Colours by CSS variable, so the chart on the screen follows the page's theme without being drawn
 * again.
 */
const SCREEN = {
  prevention: 'var(--good)',
  appraisal: 'var(--accent)',
  internal: 'var(--high)',
  external: 'var(--critical)',
  base: 'var(--line-strong)',
  text: 'var(--muted)',
  back: 'var(--surface)',
}
/**
 * Fixed colours for paper. The type makes the compiler demand the same keys as in `SCREEN`.
 */
const PRINT: typeof SCREEN = {
  prevention: '#1c6b3c',
  appraisal: '#0f5f73',
  internal: '#a14a00',
  external: '#b3261e',
  base: '#9aa3ae',
  text: '#444c57',
  back: '#fff',
}

/** From the bottom up. The strokes over the colour tell the categories apart without it. */
const STROKES: Record<Category, string> = {
  prevention: '',
  appraisal: 'M0 3H6',
  internal: 'M0 6L6 0',
  external: 'M0 6L6 0M0 0L6 6',
}

/**
 * This order is the stacking order of the bars and that of the legend; it comes from the order of
 * the keys in `CATEGORIES`.
 */
const LIST = Object.keys(CATEGORIES) as Category[]

/**
 * Bars stand on y = 212 and reach up to 16 at most, so the highest is 196 units. The 28 units
 * below the base hold the month labels.
 */
const [WIDTH, HEIGHT, TOP, BASE] = [760, 240, 16, 212]

export function costChart({ months }: CostOfQuality, forPrint = false): Html {
  const ink = forPrint ? PRINT : SCREEN
  // At least 1, so that months without any cost do not divide by zero.
  const highest = Math.max(1, ...months.map(({ costs }) => total(costs)))
  const step = WIDTH / months.length
  const bar = ({ month, costs }: (typeof months)[number], at: number) => {
    const x = (at + 0.5) * step
    const width = Math.min(48, step * 0.6)
    // Moves up as the parts are stacked. With a highest month of 1,000, a cost of 250 is 250 /
    // 1,000 × 196 = 49 units high, and the next part ends at 163. Afterwards `y` is the top of the
    // bar, where the tip belongs.
    let y = BASE
    const parts = LIST.map(category => {
      const height = (costs[category] / highest) * (BASE - TOP)
      y -= height
      return height > 0 && area(category, ink, html`x="${x - width / 2}" y="${y}" width="${width}" height="${height}"`)
    })
    const text = `${month}: ${LIST.map(category => `${category} ${money(costs[category])}`).join(', ')}`
    // A month written 2025-03 is labelled 25-03. The transparent area comes last and spans the
    // full height, so that even a low or empty bar shows its tip.
    return html`${parts}<text x="${x}" y="${BASE + 18}" text-anchor="middle" font-size="${Math.min(11, step * 0.3)}" fill="${ink.text}">${month.slice(2)}</text>
      ${
        !forPrint &&
        html`<rect x="${at * step}" y="0" width="${step}" height="${HEIGHT}" fill="transparent" ${tipAt(x / WIDTH, Math.max(y, 30) / HEIGHT, text)} />`
      }`
  }
  return html`<svg viewBox="0 0 ${WIDTH} ${HEIGHT}" role="img" aria-label="Cost of quality by month" style="width: 100%; font-size: 11px">
    <defs>${LIST.map(
      category => html`<pattern id="ink-${category}" width="6" height="6" patternUnits="userSpaceOnUse">
        <path d="${STROKES[category]}" stroke="${ink.back}" fill="none" /></pattern>`,
    )}</defs>
    ${months.map(bar)}<line x1="0" x2="${WIDTH}" y1="${BASE}" y2="${BASE}" stroke="${ink.base}" /></svg>`
}

/**
 * Two rectangles in the same place: the colour, then the strokes over it.
 */
const area = (category: Category, ink: typeof SCREEN, place: Html): Html =>
  html`<rect ${place} fill="${ink[category]}" stroke="${ink.back}" /><rect ${place} fill="url(#ink-${category})" />`

/** Which colour and strokes stand for what. It uses the strokes of the chart beside it. */
export const costLegend = (forPrint = false): Html =>
  html`<p class="legend">${LIST.map(
    category =>
      html`<span><svg width="14" height="14">${area(category, forPrint ? PRINT : SCREEN, html`width="14" height="14"`)}</svg>
        ${CATEGORIES[category]}</span>`,
  )}</p>`
