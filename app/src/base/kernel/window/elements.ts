// Every element of the visual language on one page, light beside dark. New screens are put together
// from what is here:  npm run shot -- elements elements.png --size 1400x1900
import { chips } from '../../page/chips.ts'
import { field, formSection, options, severalOf, textInput, tickBox } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { ICONS, type IconName, icon } from '../../page/icons.ts'
import { emptyCard, register } from '../../page/register.ts'
import { shareBar } from '../../page/share-bar.ts'
import { EXT } from './registry.ts'
import { tile } from './screen.ts'

/**
 * The array is built once, when the module is imported, and not at each draw. So a sample has to
 * be made of fixed values: `db` is still unset at that time, and anything read from it would fail
 * or stay as it was. Where a sample calls a helper such as `field`, `tile` or `register`, it
 * follows when the helper changes its markup. Where the markup is written out, as for the drawer
 * or the menu, it has to be changed here by hand. The icons come from the keys of `ICONS`, so a
 * new one appears by itself.
 */
const SAMPLES: [title: string, sample: Html][] = [
  [
    'Headings and text',
    html`<h1>Screen</h1><h2>Section</h2><h3>Part of a section</h3>
      <p>Text, <span class="muted">muted text</span>, <button class="link">a link</button>, <kbd>Ctrl</kbd> <kbd>K</kbd></p>`,
  ],
  [
    'Buttons',
    html`<div class="buttons"><button class="button main-action">Main action</button><button class="button">Action</button>
      <button class="button danger">Delete</button><button class="button" disabled>Disabled</button>
      <button class="button small">Small</button><button class="button quiet only-icon" aria-label="Close">${icon('close')}</button>
      <label class="button">Choose a photo<input type="file"></label><input type="color" value="#e11d48" aria-label="Colour"></div>`,
  ],
  [
    'Chips',
    chips('none', 'all', [
      ['all', 'All', 20],
      ['critical', 'Critical', 12],
    ]),
  ],
  [
    'Fields',
    html`<div class="fields">${field('Weld no.', textInput('', 'W-014'))}${field('Hint', textInput('', '', { hint: 'e.g. 2 or 1-1/2' }))}
      ${field('Choice', html`<select>${options(['RT', 'UT'], 'RT')}</select>`)}${field('Needs a value', html`<input class="needs-value" placeholder="default 5">`)}
      <div class="wide">${tickBox('', 'On HOLD', true)}</div>${severalOf('', 'Approved to supply', ['Pipe', 'Fittings', 'Flanges'], ['Pipe'])}</div>`,
  ],
  [
    'Sections of a form',
    html`<form>${formSection(
      'Qualification',
      html`<label class="field"><span>Process</span><input value="GTAV"><span class="field-error">GTAV is no welding process</span></label>
        ${field('F-No', textInput('', '', { hint: 'e.g. 6' }))}`,
    )}${formSection('Papers', '', false)}</form>`,
  ],
  [
    'Tags',
    html`<div class="buttons"><span class="tag critical">critical</span><span class="tag high">high</span><span class="tag medium">medium</span>
      <span class="tag">info</span><span class="tag good">Accept</span><span class="tag bad">Reject</span><span class="tag warn">12 days</span>
      <span class="count-dot critical">2</span><span class="count-dot high">1</span><span class="count-dot">3</span></div>`,
  ],
  [
    'Tiles',
    html`<div class="tiles">${tile('Welds in log', 108)}${tile('Repair rate', '12.5%', 'bad')}${tile('High flags', 6, 'warn')}</div>`,
  ],
  [
    'Table',
    html`<div class="table-box"><table><thead><tr><th>Weld</th><th>Drawing</th><th class="number">Thk</th><th>Visual</th></tr></thead><tbody>
      <tr><td><b>W-014</b></td><td>LOM-ISO-001</td><td class="number">0.237</td><td><span class="tag good">Accept</span></td></tr>
      <tr class="picked"><td><b>W-015</b></td><td>selected</td><td class="number">0.280</td><td></td></tr>
      <tr class="open"><td><b>W-016</b></td><td>open in the drawer</td><td class="number">0.216</td><td></td></tr></tbody></table></div>`,
  ],
  [
    'Register',
    register({
      id: 'sampleHeats',
      label: 'Heats',
      columns: [
        { label: 'Heat', cell: heat => heat.id },
        { label: 'Material', cell: heat => heat.material },
        { label: 'Wall (in)', cell: heat => heat.wall, style: 'number' },
      ],
      rows: [
        { id: 'H-4471', material: 'A106 GR B', wall: 0.237 },
        { id: 'H-4472', material: 'A335 P11, normalized and tempered, seamless', wall: 0.5 },
      ],
      open: 'none',
      empty: { text: '' },
    }),
  ],
  ['Empty register', emptyCard({ text: 'No heats yet.', buttons: [['Add heat', 'none']] })],
  [
    'Grid of fields',
    html`<div class="table-box"><table class="grid"><thead><tr><th>Process</th><th>P-Nos</th></tr></thead><tbody>
      <tr><td>${textInput('', 'GTAW', { label: 'Process' })}</td><td>${textInput('', '1, 8', { label: 'P-Nos' })}</td></tr></tbody></table></div>`,
  ],
  [
    'Findings',
    html`<div class="card tight"><button class="flag"><span class="tag critical">critical</span><span class="category">Welder</span>
        <span>Weld W-003: welder D199 is not in the welder register</span></button>
      <div class="flag"><span class="tag">info</span><span class="category">NDE</span><span>A line that leads nowhere</span></div></div>`,
  ],
  [
    'Cards and lines',
    html`<div class="card tight"><div class="line"><div><b>Clear the weld log</b><p class="muted">All 108 welds.</p></div>
      <button class="button danger">Clear…</button></div><p class="empty">Nothing here yet.</p></div>`,
  ],
  [
    'Menu and message',
    html`<div class="buttons"><div class="menu"><button>Choose columns…</button><hr><button class="danger">Clear…</button></div>
      <div class="toast">Weld deleted <button class="button small">Undo</button></div></div>
      <p class="failure"><span>log.xlsx is open in another program. Close it there and export again.</span>
        <button class="button quiet small only-icon" aria-label="Close">${icon('close')}</button></p>`,
  ],
  [
    'Dialog',
    html`<dialog open><div class="dialog-head"><h2>New project</h2></div>
      <div class="dialog-body">${field('Project name', textInput('', 'Unit 5'))}</div>
      <div class="dialog-foot"><button class="button">Cancel</button><button class="button main-action">Create</button></div></dialog>`,
  ],
  [
    'Drawer',
    html`<aside class="drawer"><div class="drawer-head"><div><h2>Weld W-014</h2><p class="muted">LOM-ISO-001</p></div>
        <button class="button quiet only-icon" aria-label="Close">${icon('close')}</button></div>
      <div class="drawer-body">Fields and findings of one record</div>
      <div class="drawer-foot"><button class="button danger apart">Delete</button><button class="button main-action">Save</button></div></aside>`,
  ],
  [
    'Progress',
    html`<div class="buttons"><div class="bar"><i style="width: 100%"></i></div><div class="bar short"><i style="width: 40%"></i></div> ${shareBar(40, '4 of 10')}</div>`,
  ],
  ['Icons', html`<div class="buttons">${Object.keys(ICONS).map(name => icon(name as IconName))}</div>`],
]

/**
 * Draws the whole list for one theme. The theme goes nowhere but into `data-theme` of the section,
 * and both halves get the very same samples, so a difference between them can come only from the
 * styles. Each entry becomes one block with its title above it: the 18 entries give 18 blocks here
 * and 36 on the screen. As everything is in the document twice, an `id` attribute written into a
 * sample would no longer be unique. The sample dialog has just the `open` attribute, so it is not
 * modal, and the search for `dialog:modal` in `isOverScreen` passes it by.
 */
const page = (theme: 'light' | 'dark'): Html =>
  html`<section class="elements" data-theme="${theme}">${SAMPLES.map(
    ([title, sample]) => html`<div class="element"><p class="muted small">${title}</p>${sample}</div>`,
  )}</section>`

/**
 * Importing the module builds the samples but registers no screen; that happens only in this call.
 * It has to run before anything looks the screen up in `EXT.views`. A second call does no harm, as
 * it puts an equal entry in the place of the first.
 */
export function installElements(): void {
  // The key is the name under which the screen is found, while `label` is just the text for
  // people. Renaming the key means changing whatever names the screen, such as the command in the
  // head of this file.
  EXT.views.elements = {
    // Runs at each draw, but only wraps the finished samples again, light first and then dark. It
    // reads no records, so a change of the data leaves the result as it was.
    draw: () => html`<div class="both-themes">${page('light')}${page('dark')}</div>`,
    label: 'Elements',
    icon: 'dashboard',
  }
}
