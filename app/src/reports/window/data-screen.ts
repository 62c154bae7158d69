// Import / export: what leaves the app, the user's own copies, the demo project, and deletions in bulk.
import { PRODUCT } from '../../kernel/common/product.ts'
import { plural } from '../../kernel/common/text.ts'
import { db, proj, pWelds } from '../../kernel/window/database.ts'
import { addAction } from '../../kernel/window/palette.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { screenHead } from '../../kernel/window/screen.ts'
import { type Html, html } from '../../page/html.ts'
import { installExports } from './export.ts'

/**
 * The optional value goes into data-v and tells apart buttons that share an action:
 * "clear-register" is sent with "welders" by one and with "wps" by another.
 */
type Button = [label: string, action: string, value?: string]

/**
 * A button does nothing by itself here: it only carries the name of an action in data-act. The
 * names that begin with "export-" must match the keys that installExports puts into EXT.actions,
 * or the click finds no export.
 */
const buttons = (...list: Button[]): Html =>
  html`<div class="buttons">${list.map(
    ([label, action, value]) => html`<button class="button" data-act="${action}" data-v="${value}">${label}</button>`,
  )}</div>`

const section = (title: string, note: string, content: Html): Html =>
  html`<div class="section-head"><div><h2>${title}</h2><p>${note}</p></div></div>${content}`

/**
 * Names and counts are read anew at each call, so they are as old as the last drawing. The weld
 * count comes from pWelds, while welders and WPSs are counted over the whole database, because all
 * projects share those registers.
 */
function dataView(): Html {
  const name = proj().name
  return html`${screenHead('Import / export', 'All data stays on this computer.')}
  ${section(
    'Export reports',
    'Excel workbooks for the client or turnover package.',
    buttons(
      ['Weld log', 'export-log'],
      ['Flag report', 'export-flags'],
      ['Welder continuity', 'export-welders'],
      ['Continuity log', 'export-cont'],
      ['Full QC workbook', 'export-all'],
    ),
  )}
  ${section(
    'Backup',
    'Save a copy of every project to a file, or restore one. Restoring replaces current data.',
    buttons(['Save backup…', 'backup'], ['Restore backup…', 'restore'], ['Show data file', 'reveal']),
  )}
  ${section(
    'Demo project',
    'Adds a sample powerhouse piping project with welders, WPSs and welds that include common problems, so you can see every check working.',
    buttons(['Load demo project', 'demo']),
  )}
  <div class="section-head"><h2>Delete in bulk</h2></div>
  <div class="card tight">
    ${deletion('Clear the weld log', `All ${plural(pWelds().length, 'weld')} in “${name}”. The project and its rules stay.`, ['Clear weld log…', 'clear-welds'])}
    ${deletion('Delete this project', `“${name}”, its welds, specs, ITPs, quality plan, audits and actions.`, ['Delete project…', 'del-project'])}
    ${deletion('Clear the welder register', `All ${plural(db.welders.length, 'welder')}, their WPQs and the continuity log (shared by every project).`, ['Clear welders…', 'clear-register', 'welders'])}
    ${deletion('Clear the WPS register', `All ${plural(db.wps.length, 'WPS')} (shared by every project).`, ['Clear WPSs…', 'clear-register', 'wps'])}
  </div>
  <p class="between muted">Each delete asks you to type a word to confirm and can be undone right after. Save a backup first if you may need the data later.</p>
  <p class="muted">${PRODUCT} · <button class="link" data-act="about">About</button></p>`
}

/**
 * This constant stands below dataView, which uses it. That works because dataView runs only when
 * the view is drawn, after the module has been evaluated; calling it while the module loads would
 * throw. It takes the same tuple as buttons, but exactly one, and marks it as dangerous.
 */
const deletion = (title: string, text: string, [label, action, value]: Button): Html =>
  html`<div class="line"><div><b>${title}</b><p class="muted">${text}</p></div>
    <button class="button danger" data-act="${action}" data-v="${value}">${label}</button></div>`

/**
 * The export actions go in first, and both the view's button and the palette entry then refer to
 * "export-log" by name, so the two start the same export.
 */
export function installReports(): void {
  installExports()
  EXT.views.data = { draw: dataView, label: 'Import / export', icon: 'data', section: 'Data', place: 10 }
  addAction(120, { label: 'Export weld log to Excel', action: 'export-log', icon: 'data' })
}
