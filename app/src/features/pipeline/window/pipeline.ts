// Pipeline work to API 1104: which share of the girth welds is examined, and each joint with its station and position.
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { redrawWhenLeft, render, screenHead } from '../../../base/kernel/window/screen.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { girthWeldShare } from '../../../trade/girth-weld-nde.ts'
import { methodTyped } from '../../../trade/nde-methods.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { selectMore } from '../../welding/window/auto-select.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import { pipelineFindings } from '../common/pipeline-findings.ts'
import { girthWeldsToSelect } from '../common/pipeline-selection.ts'
import { GIRTH_WELD_METHODS, type PipelineSettings } from '../common/records.ts'

/**
 * Stands in for a project without settings of its own, and its `code` fills the field when that
 * was emptied.
 */
const DEFAULTS: PipelineSettings = { on: false, system: 'gas', classLocation: 1, code: 'API 1104', method: 'RT' }

/**
 * Without stored settings this hands out the shared DEFAULTS object itself, so callers must copy
 * it and never write to it.
 */
const settings = (): PipelineSettings => proj().settings.pipeline ?? DEFAULTS

/** An empty one has room for what will stand there, too. */
const cell = (key: 'station' | 'gps', label: string, characters: number): Column<WeldRecord> => ({
  label,
  // `data-k` names the field of the weld that `setJoint` will write, and `data-input` leads the
  // typed value there.
  cell: weld =>
    html`<input data-input="pipeline-weld" data-k="${key}" value="${weld[key]}" aria-label="${label}" spellcheck="false"
      style="min-width: ${characters}ch; max-width: none">`,
})

/**
 * Like `cell`, but `setJoint` knows it by its type and stores true or false instead of text. These
 * two ticks decide whether `pipelineFindings` wants the joint examined at 100% or counts it
 * towards a share.
 */
const tick = (key: 'crossing' | 'tieIn', label: string): Column<WeldRecord> => ({
  label,
  cell: weld =>
    html`<input type="checkbox" data-input="pipeline-weld" data-k="${key}" ${weld[key] && html`checked`} aria-label="${label}">`,
})

/**
 * A selected weld reads "RT pending" until it has a result, and just "pending" without a method.
 * Table and exported sheet share this text.
 */
const ndeOf = ({ ndeSelected, ndeMethod, ndeResult }: WeldRecord): string =>
  ndeSelected ? [ndeMethod, ndeResult || 'pending'].filter(Boolean).join(' ') : ''

const COLUMNS: readonly Column<WeldRecord>[] = [
  {
    label: 'Weld',
    cell: ({ id, weldNo }) => html`<button class="link" data-act="open-weld" data-id="${id}"><b>${weldNo}</b></button>`,
  },
  { label: 'Drawing / alignment sheet', cell: ({ drawing }) => drawing, style: 'whole' },
  cell('station', 'Station', 9),
  cell('gps', 'GPS (lat, long)', 18),
  tick('crossing', 'Crossing'),
  tick('tieIn', 'Tie-in'),
  {
    label: 'Welder',
    // The eight of a joint would push its NDE out of sight.
    cell: ({ welders }) => html`<div class="cell-text" style="max-width: 18ch">${welders}</div>`,
    // Shows the full list of stamps, since the cell is held to 18 characters.
    tip: ({ welders }) => welders,
  },
  { label: 'Welded', cell: ({ weldDate }) => weldDate },
  { label: 'NDE', cell: ndeOf },
]

/** Along the line; those without a station come last. */
const joints = (): WeldRecord[] =>
  memoData('pipeline joints', () => {
    // A station of blanks counts as none, just as in the findings. `filter` makes new arrays, so
    // the sorting in place below leaves the weld list in its own order.
    const placed = pWelds().filter(({ station }) => station?.trim())
    const others = pWelds().filter(({ station }) => !station?.trim())
    return [
      ...placed.sort((a, b) => NUMCMP(a.station, b.station) || NUMCMP(a.weldNo, b.weldNo)),
      ...others.sort((a, b) => NUMCMP(a.weldNo, b.weldNo)),
    ]
  })

/**
 * The settings are drawn even while the pipeline is off, as the tick that turns it on is among
 * them; share and joints appear only when it is on.
 */
function pipelineView(): Html {
  const { on, system, classLocation, code, method } = settings()
  const { pct, ref } = girthWeldShare(settings())
  // The key doubles as the name of the setting, by which `setPipeline` stores the choice.
  const choice = (key: string, choices: Parameters<typeof options>[0], chosen: string): Html =>
    html`<select data-input="pipeline" data-k="${key}">${options(choices, chosen)}</select>`
  return html`${screenHead(
    'Pipeline',
    'Cross-country and station pipeline work to API 1104: joints by station and GPS, NDE share from 49 CFR 192 class location or 195 rules, crossings and tie-ins at 100 %. The inspector phone app captures station and GPS at the joint.',
  )}
  <section class="card"><div class="fields">
    <label class="tick wide"><input type="checkbox" data-input="pipeline" data-k="on" ${on && html`checked`}>This project is a pipeline</label>
    ${field('System', choice('system', SYSTEMS, system))}
    ${field('Class location', choice('classLocation', ['1', '2', '3', '4'], String(classLocation)))}
    ${field('Welding standard', html`<input data-input="pipeline" data-k="code" value="${code || DEFAULTS.code}">`)}
    ${field('NDE method', choice('method', GIRTH_WELD_METHODS, method))}
    <p class="wide">${
      on
        ? html`Minimum NDE: <b>${pct}%</b> — ${ref}. Crossings and tie-ins: 100%.`
        : 'Turn on to add pipeline checks to the dashboard flags.'
    }</p>
  </div></section>
  ${
    on &&
    html`<h2 class="between">Joints (${pWelds().length.toLocaleString('en')})</h2>
    ${register({
      id: 'pipelineJoints',
      label: 'Joints',
      columns: COLUMNS,
      rows: joints(),
      isGrid: true,
      empty: { text: 'No welds yet.' },
    })}`
  }`
}

/**
 * The first of each pair is stored as `system`, the second is what the user reads. It may stand
 * below `pipelineView`, which reads it only when drawing, after the module has loaded.
 */
const SYSTEMS = [
  ['gas', 'Gas (49 CFR 192)'],
  ['liquid', 'Hazardous liquid (49 CFR 195)'],
] as const

/**
 * Takes the changes of all fields marked `data-input="pipeline"`, selects included; `data-k` says
 * which setting is meant.
 */
function setPipeline(typed: HTMLInputElement): void {
  const { k = '' } = typed.dataset
  // A select gives text, but the class location is kept as a number: "3" becomes 3.
  const value = k === 'on' ? typed.checked : k === 'classLocation' ? Number(typed.value) : typed.value.trim()
  // A new object is built instead of changing the old one, which could be DEFAULTS itself.
  proj().settings.pipeline = { ...settings(), [k]: value }
  persist(proj())
  // The other settings change what the screen shows and are redrawn at once. A redraw during
  // typing would replace the field, so the standard waits until it is left.
  if (k === 'code') redrawWhenLeft(typed)
  else render()
}

/** The row keeps its place while stations are typed down the list. */
function setJoint(typed: HTMLInputElement): void {
  // The row carries the id of its weld; if no weld has that id, nothing is written.
  const weld = weldsById().get(typed.closest('tr')?.dataset.id ?? '')
  if (!weld) return
  // Trimming turns a station of blanks into an empty one.
  Object.assign(weld, { [typed.dataset.k ?? '']: typed.type === 'checkbox' ? typed.checked : typed.value.trim() })
  persist(weld)
}

/**
 * The keys become the column headings of the exported sheet.
 */
const jointRow = (weld: WeldRecord): SheetRow => ({
  Weld: weld.weldNo,
  Drawing: weld.drawing,
  Station: weld.station,
  GPS: weld.gps,
  Crossing: weld.crossing ? 'Yes' : '',
  'Tie-in': weld.tieIn ? 'Yes' : '',
  Welders: weld.welders,
  Welded: weld.weldDate,
  NDE: ndeOf(weld),
})

/** By the method of the project's girth welds. */
function selectGirthWelds(): WeldRecord[] {
  // Empty while the pipeline is off, so nothing is marked then.
  const welds = girthWeldsToSelect(settings(), pWelds())
  // Marks the records in place but does not save them; they are returned for the caller. A method
  // that a weld already has is kept, and the project's method only fills the gap.
  for (const weld of welds)
    Object.assign(weld, { ndeSelected: true, ndeTier: 0, ndeMethod: weld.ndeMethod || methodTyped(settings().method) })
  return welds
}

/**
 * Hooks the pipeline into the app's registries; until this has run, neither screen, flags nor
 * sheet exist for it.
 */
export function installPipeline(): void {
  // The selection installed before runs first, and the girth welds are appended to its result.
  selectMore.extend(next => () => [...next(), ...selectGirthWelds()])
  EXT.views.pipeline = { draw: pipelineView, label: 'Pipeline', icon: 'pipeline', section: 'Field QC', place: 60 }
  // A project with settings keeps them; any other gets its own copy, so that projects don't share
  // one object.
  EXT.projects.push(project => {
    project.settings.pipeline ??= { ...DEFAULTS }
  })
  // These two names must match the `data-input` values in the markup above.
  EXT.inputs.pipeline = setPipeline
  EXT.inputs['pipeline-weld'] = setJoint
  EXT.flags.push(() => pipelineFindings(settings(), pWelds()))
  // The rows follow the weld list, not the order along the line that the screen shows.
  EXT.sheets.push(() => (settings().on ? [{ name: 'Pipeline Joints', rows: pWelds().map(jointRow) }] : []))
}
