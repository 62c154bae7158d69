// From a record of material to the welds that it went into, in one click.
import { plural } from '../../../base/kernel/common/text.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { leaveDialog } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { WeldRecord } from '../common/records.ts'
import { openWeld } from './weld-drawer.ts'

/** So many fit below a form; `all` leads to the rest. */
const MOST = 40

export const usedOn = (welds: readonly WeldRecord[], all: Html | '' = ''): Html =>
  html`<div class="used-on"><h3>Used on ${plural(welds.length, 'weld')}</h3>
    <div class="buttons">${welds
      .slice(0, MOST)
      .map(
        ({ id, weldNo, drawing }) =>
          html`<button type="button" class="button small" data-act="used-on" data-id="${id}" title="${drawing}">${weldNo}</button>`,
      )}${welds.length > MOST && all}</div></div>`

export function installUsedOn(): void {
  EXT.actions['used-on'] = ({ dataset }) => leaveDialog(() => openWeld(dataset.id ?? ''))
}
