// An empty screen says what to do next.
import { db, proj, pWelds } from '../../kernel/window/database.ts'
import { afterHeading } from '../../kernel/window/screen.ts'
import { type Html, html } from '../../page/html.ts'

interface NextStep {
  isEmpty: () => boolean
  heading: () => string
  text: string
  buttons: [label: string, action: string][]
}

const EMPTY: Record<string, NextStep> = {
  welds: {
    isEmpty: () => pWelds().length === 0,
    heading: () => `No welds in ${proj().name} yet`,
    text: 'Add the first one by hand; every further weld starts as the next one of the last.',
    buttons: [['Add a weld by hand', 'add-weld']],
  },
  wps: {
    isEmpty: () => db.wps.length === 0,
    heading: () => 'No WPSs yet',
    text: 'Every weld is checked against its WPS: process, P-Nos and thickness range.',
    buttons: [['Add a WPS', 'add-wps']],
  },
}

function nextStep(screen: string): Html | '' {
  const step = EMPTY[screen]
  if (!step?.isEmpty()) return ''
  return html`<section class="card next-step"><h2>${step.heading()}</h2><p class="muted">${step.text}</p>
    <div class="buttons">${step.buttons.map(
      ([label, action], at) =>
        html`<button class="button${at === 0 && ' main-action'}" data-act="${action}">${label}</button>`,
    )}</div></section>`
}

export const installNextSteps = (): void => afterHeading.add(nextStep)
