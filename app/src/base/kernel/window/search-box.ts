// A box that a screen's table is searched with. The screen follows when the typing pauses.
import { INPUTS } from '../../page/events.ts'
import { type Html, html } from '../../page/html.ts'
import { icon } from '../../page/icons.ts'
import { render } from './screen.ts'

const PAUSE_MS = 140

/** `name` is that of its handler, `label` what is read aloud. */
export const searchBox = (name: string, text: string, hint: string, label: string): Html =>
  html`<label class="search">${icon('search')}<input type="search" data-input="${name}" value="${text}"
    placeholder="${hint}" aria-label="${label}"></label>`

/** `search` notes what is looked for. */
export function installSearch(name: string, search: (text: string) => void): void {
  let pause: ReturnType<typeof setTimeout> | undefined
  INPUTS[name] = ({ value }) => {
    search(value)
    clearTimeout(pause)
    pause = setTimeout(render, PAUSE_MS)
  }
}
