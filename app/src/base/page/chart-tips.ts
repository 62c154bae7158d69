// The figure at the pointer, on the charts of the screen.
import { type Html, html } from './html.ts'

/** A chart with room for the text that belongs to the place under the pointer. */
export const withTips = (svg: Html): Html =>
  html`<div class="chart">${svg}<span class="chart-tip" data-drawn-apart hidden></span></div>`

/** The attributes of such a place. Its text stands at x and y, as parts of the chart's width and height. */
export const tipAt = (x: number, y: number, text: string): Html => html`data-tip="${text}" data-x="${x}" data-y="${y}"`

export function installChartTips(): void {
  document.addEventListener('pointermove', event => {
    const place = (event.target as Element).closest<SVGElement>('.chart [data-tip]')
    const chart = place?.closest('.chart')
    for (const tip of document.querySelectorAll<HTMLElement>('.chart-tip')) {
      tip.hidden = tip.parentElement !== chart
      if (tip.hidden || !place) continue
      const { tip: text = '', x, y } = place.dataset
      tip.textContent = text
      tip.style.left = `${Number(x) * 100}%`
      tip.style.top = `${Number(y) * 100}%`
      // At the edges it stands beside its place, so that it stays within the chart.
      tip.style.transform = `translate(-${Number(x) * 100}%, -130%)`
    }
  })
}
