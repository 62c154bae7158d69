// The Weld Map builder has a window of its own. From the main window this screen opens it.
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'

const draw = (): Html => html`${screenHead(
  'Weld map builder',
  'Turn piping isometrics (PDF) into numbered weld maps. Joints are found on the drawing automatically, and numbered your way.',
)}
  <section class="card"><button class="button main-action" data-act="wm-open">Open the Weld Map builder</button>
    <p>The builder opens in its own window.</p></section>`

export function installWeldMaps(): void {
  EXT.views.weldmap = { draw, label: 'Weld maps', icon: 'drawings', section: 'Welding QC', place: 25 }
  EXT.actions['wm-open'] = () => askHost('weldmap:open')
}
