// Where the user brings documents in: Import / export, the screens that keep them, the palette and the first steps.
import { command } from '../../../base/kernel/window/commands.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { headButtons } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { icon } from '../../../base/page/icons.ts'
import { buttonRow, dataSection, uploadSections } from '../../../base/reports/window/data-screen.ts'
import { firstWeld } from '../../welding/window/weld-log.ts'
import { firstWelder } from '../../welding/window/welders.ts'
import { firstWps } from '../../welding/window/wps-register.ts'

/**
 * The action ends up in data-act, or goes to buttonRow. It is the same string that command() takes
 * as a name further down, so a rename has to reach both.
 */
type Buttons = [label: string, action: string][]

/**
 * Each entry becomes one line of the card that uploads() builds. Both NDE buttons carry
 * nde-upload, so there the label does not decide what is started.
 */
const UPLOADS: [title: string, hint: string, buttons: Buttons][] = [
  [
    'Weld log',
    'Tolvex or any weld log, or straight from the isometrics',
    [
      ['Excel / CSV…', 'weldlog-upload'],
      ['Isometric PDFs…', 'iso-upload'],
    ],
  ],
  [
    'NDE results',
    'RT, UT, MT, PT reports or an NDE log',
    [
      ['Excel / CSV…', 'nde-upload'],
      ['Report PDFs…', 'nde-upload'],
    ],
  ],
  ['Mill test reports', 'Heat numbers for material traceability', [['MTRs (PDF, scan or Excel)…', 'mtr-upload']]],
  ['Certificates', 'CWI, API, NACE, NDT, ACI cards', [['Certificate PDFs…', 'cert-upload']]],
  [
    'WPS',
    'Procedures and their ranges',
    [
      ['Excel / CSV…', 'wpslog-upload'],
      ['PDF forms…', 'wps-upload'],
    ],
  ],
  ['PQR', 'Procedure qualification records', [['PDF / Word / scan…', 'pqr-upload']]],
  [
    'WPQ',
    'Welder qualifications',
    [
      ['Excel / CSV…', 'wpqlog-upload'],
      ['PDF forms…', 'wpq-upload'],
    ],
  ],
  ['Continuity log', 'Dates welders used each process', [['Excel / CSV…', 'continuity-upload']]],
]

/**
 * Handed to uploadSections as a function, not as finished markup.
 */
const uploads = (): Html =>
  dataSection(
    'Upload records',
    'Excel or CSV files are matched by column header, and you can adjust the matching. PDF forms (ASME QW-482 WPS, QW-484 WPQ) are read and shown for review before saving. You can also drop any of them, or a whole folder, anywhere on the window.',
    html`<div class="card tight">${UPLOADS.map(
      ([title, hint, buttons]) =>
        html`<div class="line"><div><b>${title}</b><p class="muted">${hint}</p></div>${buttonRow(buttons)}</div>`,
    )}</div>`,
  )

const IMPORT_MENU: Buttons = [
  ['Weld log (Excel / CSV)…', 'weldlog-upload'],
  ['Isometric PDFs…', 'iso-upload'],
  ['NDE reports…', 'nde-upload'],
]

/**
 * Looked up by the name of the screen. The welds screen has no entry, as it gets a menu instead; a
 * screen that is not listed gives undefined and so no buttons from here.
 */
const HEADS: Record<string, Buttons> = {
  lots: [['Upload NDE reports', 'nde-upload']],
  welders: [
    ['Upload WPQ PDFs', 'wpq-upload'],
    ['Upload WPQ log (Excel)', 'wpqlog-upload'],
    ['Upload continuity log', 'continuity-upload'],
  ],
  wps: [
    ['Upload WPS PDFs', 'wps-upload'],
    ['Upload WPS register (Excel)', 'wpslog-upload'],
  ],
  team: [['Upload certificates', 'cert-upload']],
}

/**
 * data-menu repeats the id of the hidden list below the button, so the two have to be changed
 * together.
 */
const importMenu = (): Html => html`<div class="with-menu">
    <button class="button" data-act="menu" data-menu="weldImport" aria-expanded="false">Import ${icon('chev')}</button>
    <div class="menu" id="weldImport" hidden>${IMPORT_MENU.map(
      ([label, action]) => html`<button data-act="${action}">${label}</button>`,
    )}</div>
  </div>`

/**
 * Hooks the sections, buttons and commands into the screens that show them. Loading this module
 * adds none of them: until this has run, the lists above are plain data.
 */
export function installEntries(): void {
  uploadSections.add(uploads)
  headButtons.add(screen =>
    screen === 'welds'
      ? importMenu()
      : HEADS[screen]?.map(([label, action]) => html`<button class="button" data-act="${action}">${label}</button>`),
  )
  // Takes over only the buttons of the version it wraps, behind its own two; heading and text are
  // its own, and anything else that next() answers is dropped. proj() is read in the inner
  // function, so the heading has the name of the project that is open when it is asked for.
  firstWeld.extend(next => () => ({
    heading: `No welds in ${proj().name} yet`,
    text: 'Bring in the weld log you already have — any Excel or CSV layout, the columns are matched for you — or read the welds straight off the isometrics.',
    buttons: [
      ['Import a weld log (Excel / CSV)', 'weldlog-upload'],
      ['Read isometric PDFs', 'iso-upload'],
      ...(next().buttons ?? []),
    ],
  }))
  // Keeps the heading of the wrapped version. The spread has to stand first, or it would write its
  // own text and buttons over those given here.
  firstWelder.extend(next => () => ({
    ...next(),
    text: 'Welders are shared by every project. Upload the WPQ PDFs, or your WPQ and continuity logs from Excel.',
    buttons: [['Upload WPQ PDFs', 'wpq-upload'], ['WPQ log (Excel)', 'wpqlog-upload'], ...(next().buttons ?? [])],
  }))
  // Same pattern as for welders: the uploads come before the buttons that were there, and a
  // missing list of buttons counts as an empty one.
  firstWps.extend(next => () => ({
    ...next(),
    text: 'Every weld is checked against its WPS: process, P-Nos and thickness range. Upload the WPS PDFs or your WPS register.',
    buttons: [['Upload WPS PDFs', 'wps-upload'], ['WPS register (Excel)', 'wpslog-upload'], ...(next().buttons ?? [])],
  }))
  // Six of the upload actions are commands as well. The others, such as mtr-upload or
  // wpqlog-upload, are reached from here through buttons only.
  command({ name: 'wps-upload', label: 'Upload WPS PDFs', icon: 'wps', place: 40, screen: 'wps' })
  command({ name: 'wpq-upload', label: 'Upload WPQ PDFs', icon: 'welders', place: 50, screen: 'welders' })
  command({ name: 'nde-upload', label: 'Upload NDE reports', icon: 'lots', place: 70, screen: 'welds' })
  command({ name: 'iso-upload', label: 'Upload isometric drawings', icon: 'welds', place: 80, screen: 'welds' })
  command({
    name: 'cert-upload',
    label: 'Upload certificates (CWI, NDT, API…)',
    icon: 'team',
    place: 100,
    screen: 'team',
  })
  // The one command of these that names no screen.
  command({ name: 'weldlog-upload', label: 'Import a weld log', icon: 'data', place: 110 })
}
