// A screen of several registers, one behind each tab. They can share a workbook.
import type { Sheet } from '../../kernel/common/records.ts'
import { EXT, type Screen } from '../../kernel/window/registry.ts'
import { render, screenHead } from '../../kernel/window/screen.ts'
import { chips } from '../../page/chips.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import { exportX } from './export.ts'

export interface Tab {
  key: string
  /** With its count: "Rod ovens (2)". */
  label: () => string
  draw: () => Html
  /** Those of the heading that stand there while it is open. */
  buttons?: () => Html
}

interface TabbedScreen extends Omit<Screen, 'draw'> {
  /** Its key among the screens. */
  screen: string
  heading: string
  text: string
  /** The heading's buttons after "Export", the main one last. */
  buttons?: Html
  /** The first is open at first. */
  tabs: readonly Tab[]
  /** Beside the tabs. */
  beside?: () => Value
  workbook?: { what: string; sheets: () => Sheet[] }
}

/** Answers what opens one of its tabs; the caller draws. */
export function tabbedScreen(given: TabbedScreen): (key: string) => void {
  const { screen, heading, text, buttons, tabs, beside, workbook } = given
  let open = tabs[0]!
  const show = (key: string) => {
    open = tabs.find(tab => tab.key === key) ?? open
  }
  EXT.views[screen] = {
    ...given,
    draw: () => html`${screenHead(
      heading,
      text,
      html`${workbook && html`<button class="button" data-act="${screen}-export">Export</button>`}${buttons}${open.buttons?.()}`,
    )}
    <div class="toolbar">${chips(
      `${screen}-tab`,
      open.key,
      tabs.map(({ key, label }) => [key, label()]),
    )}<span class="apart">${beside?.()}</span></div>
    ${open.draw()}`,
  }
  EXT.actions[`${screen}-tab`] = ({ dataset }) => {
    show(dataset.v ?? '')
    render()
  }
  if (workbook) EXT.actions[`${screen}-export`] = () => exportX(workbook.what, workbook.sheets())
  return show
}
