// A row of buttons of which one is chosen: the filters of a register, or the tabs of a screen.
import { type Html, html } from './html.ts'

/** With a count the chip tells how much it would show. */
export type Chip = readonly [key: string, label: string, count?: number]

/** The action finds the key in `data-v`. */
export const chips = (action: string, chosen: string, choices: readonly Chip[]): Html =>
  html`<div class="chips">${choices.map(
    ([key, label, count]) =>
      html`<button type="button" class="chip" data-act="${action}" data-v="${key}" aria-pressed="${String(key === chosen)}">${label}${
        count !== undefined && html` <small>${count.toLocaleString('en')}</small>`
      }</button>`,
  )}</div>`
