// The Weld Map builder has a window of its own. From the main window this screen opens it.
import { plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { go, screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { installWeldLog } from './weld-log.ts'

function draw(): Html {
  const welds = pWelds().filter(({ wmProject }) => wmProject)
  const names = [...new Set(welds.map(({ wmProject }) => wmProject))]
  return html`${screenHead(
    'Weld map builder',
    'Turn piping isometrics (PDF) into numbered weld maps and a weld log. Joints are found on the drawing automatically, tagged clear of the drawing’s text, and numbered your way. Spool the package and print spool cut sheets, check any weld log against the weld maps, export the client package (marked-up isos, Excel weld log and cover sheet), and send the joints — with their spools — straight into this project’s weld log.',
  )}
  <section class="card"><div class="buttons"><button class="button main-action" data-act="wm-open">Open the Weld Map builder</button></div>
    <p class="between">The builder opens in its own window. When the weld maps are done, use <b>Export → Send to the Tolvex ZOD weld log</b> there: the joints land in <b>${proj().name}</b> (the project open here).</p></section>
  ${
    welds.length > 0 &&
    html`<section class="card"><h2>In this project’s weld log</h2>
      <p>${plural(welds.length, 'weld')} came from the builder (${names.join(', ')}).</p>
      <div class="buttons between"><button class="button" data-act="wm-log">Open the weld log</button></div></section>`
  }`
}

export function installWeldMaps(): void {
  EXT.views.weldmap = { draw, label: 'Weld maps', icon: 'drawings', section: 'Welding QC', place: 25 }
  Object.assign(EXT.actions, { 'wm-open': () => askHost('weldmap:open'), 'wm-log': () => go('welds') })
  installWeldLog()
}
