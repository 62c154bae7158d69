// How much of something is done, as a bar with its figure.
import { type Html, html, type Value } from './html.ts'

export const shareBar = (percent: number, figure: Value = `${percent}%`, tip = ''): Html =>
  html`<span class="share" ${tip && html`title="${tip}"`}><span class="bar ${percent < 100 && 'short'}"><i style="width: ${percent}%"></i></span>
    <span>${figure}</span></span>`
