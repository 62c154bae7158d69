// The Settings & numbering tab. Everything counts as one types, except the patterns: half of one would match the wrong
// texts.
import { INPUTS } from '../../../base/page/events.ts'
import { type Choice, field, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { DEFAULT_PROFILE } from '../../../papers/isometrics/common/profile.ts'
import type { WeldMapSettings } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { redraw, TABS, tabHead } from './frame.ts'
import { countsOf, rowsOf } from './numbers.ts'
import { editProject, project } from './open-project.ts'

/**
 * The settings that a plain field can hold under their own name. The profile is an object, edited
 * through the patterns and the detection mode.
 */
type Key = Exclude<keyof WeldMapSettings, 'profile' | 'startAtFFW'>
/**
 * With choices the setting becomes a list, without them an input that shows the hint while it is
 * empty.
 */
type Setting = readonly [key: Key, label: Value, hint?: string, choices?: readonly Choice[]]

/**
 * Each key is both the name of the control and the property that is written, and the fields appear
 * in this order.
 */
const PROJECT: Setting[] = [
  ['client', 'Client'],
  ['clientContact', 'Client contact name'],
  ['clientEmail', 'Client contact email'],
  ['owner', 'Owner'],
  ['site', 'Site / unit'],
  ['engineer', 'Engineer of record'],
  ['system', 'System', 'e.g. Feed water'],
  ['code', 'Code', 'e.g. ASME B31.3'],
  ['material', 'Material', 'e.g. A106 Gr B'],
  ['jointType', 'Joint type', 'Butt weld'],
  [
    'recordColumns',
    'Field record columns',
    '',
    [
      ['weld', 'Welding (welder, WPS, NDE)'],
      ['fusion', 'HDPE fusion (operator, heater, pressure)'],
      ['none', 'None'],
    ],
  ],
]

/**
 * The third entries are placeholders: they show in an empty field and are not stored by it.
 */
const NUMBERING: Setting[] = [
  ['weldPrefix', 'Tolvex weld no. prefix', 'W-'],
  ['weldDigits', 'Digits', '3'],
  ['weldStart', 'Start at', '1'],
  ['clientTemplate', 'Drawing-based (client) ID', '{short}-{n2}'],
  ['shortStrip', 'Remove from drawing no. for {short}', 'e.g. 12-ISO-'],
  ['mapLine2', 'Second line on each tag', 'J-{n2}'],
]

/**
 * The two sizes are also listed in NUMBERS, which makes their inputs numeric.
 */
const PACKAGE: Setting[] = [
  ['fontSize', 'Tag text size (pt)', '18'],
  ['circle', 'Circle radius (pt)', '15'],
  ['packageNo', 'Package no.'],
  ['rev', 'Package rev', '0'],
  ['status', 'Status', 'Issued for review'],
  ['preparedBy', 'Prepared by'],
  ['company', 'Company name on cover', 'Tolvex'],
  ['footer', 'Cover footer (contact line)'],
]

/** The most that each can sensibly be. */
const NUMBERS: Partial<Record<Key, number>> = { weldDigits: 9, weldStart: 999_999, fontSize: 99, circle: 99 }

/**
 * Constant, so that takePattern can derive the permitted profile keys from it.
 */
const PATTERNS = [
  ['fwPattern', 'Field weld tag pattern'],
  ['ffwPattern', 'Field-fit weld tag pattern'],
  ['bubblePattern', 'Weld bubble number pattern'],
  ['holdPattern', 'HOLD pattern'],
] as const

const MODES: Choice[] = [
  ['auto', 'Detect automatically'],
  ['dots', 'Weld dots on the pipe'],
  ['bubbles', 'Numbered weld bubbles'],
]

const code = (text: string): Html => html`<code>${text}</code>`

/**
 * Needs an open project. The tables above become fields through control(), while name, mode and
 * patterns are written out here because they are stored by handlers of their own.
 */
function draw(): Html {
  const { name, settings } = project!
  const { profile } = settings
  // Help goes below the fields, outside their grid.
  const box = (title: string, fields: Value, ...help: Html[]) =>
    html`<section class="card"><h2>${title}</h2><div class="fields">${fields}</div>${help}</section>`
  return html`${tabHead('Settings & numbering', 'What stands on the weld maps, the weld log and the cover sheet.')}
  <div class="cards two">
    ${box('Project', html`${field('Project name', html`<input data-input="project-name" value="${name}" autocomplete="off">`, true)}${PROJECT.map(control)}`)}
    ${box(
      'Numbering',
      NUMBERING.map(control),
      html`<p class="muted between">Tokens: ${code('{drawing}')} drawing no. · ${code('{short}')} drawing no. with the text above removed · ${code('{sheet}')} · ${code('{n}')} ${code('{n2}')} ${code('{n3}')} joint on sheet · ${code('{seq}')} running number. Joint 1 on each sheet is the field-fit weld end where there is one; use <b>Make this joint 1</b> to change it.</p>`,
      preview(),
    )}
    ${box(
      'Markups and package',
      PACKAGE.map(control),
      html`<p class="muted between">Sizes are in drawing points (1/72 in). 18 pt reads well on a 34 × 22 sheet; use 10–12 for 17 × 11. Tags, circles and leaders are always placed clear of the drawing’s text.</p>`,
    )}
    ${box(
      'Detection',
      html`${field('Joints are drawn as', html`<select data-input="detection-mode">${options(MODES, profile.mode || 'auto')}</select>`, true)}
        ${PATTERNS.map(([key, label]) =>
          field(
            label,
            html`<input name="${key}" data-pattern value="${profile[key]}" autocomplete="off" spellcheck="false">`,
            true,
          ),
        )}`,
      html`<p class="muted between">Patterns are regular expressions. Changes apply the next time you add a sheet or press Re-detect.</p>`,
    )}
  </div>`
}

/**
 * Both kinds of control carry data-input="setting", so a single handler stores them by name.
 */
function control([key, label, hint = '', choices]: Setting): Html {
  // Only a missing value becomes blank; a stored 0 is shown as 0.
  const value = project!.settings[key] ?? ''
  if (choices)
    return field(label, html`<select data-input="setting" name="${key}">${options(choices, String(value))}</select>`)
  // Undefined for settings that are text, which leaves the input without type and limits.
  const most = NUMBERS[key]
  return field(
    label,
    html`<input data-input="setting" name="${key}" value="${value}" placeholder="${hint}" autocomplete="off" spellcheck="false" ${
      most && html`type="number" min="0" max="${most}"`
    }>`,
  )
}

/**
 * Built from the real rows of the project, so the numbering settings can be judged on its own
 * joints.
 */
function preview(): Html {
  const rows = firstRows(4)
  if (rows.length === 0) return html`<p>Add isometrics to see the numbering.</p>`
  // Padding lines up the columns: W-001 is filled to ten characters. An empty second line drops
  // out of the tag together with its slash.
  const lines = rows.map(({ weldNo, clientId, label2 }) => {
    const tag = [weldNo, label2].filter(Boolean).join(' / ')
    return `${weldNo.padEnd(10)} ${clientId.padEnd(32)} tag: ${tag}`
  })
  return html`<pre class="preview">${lines.join('\n')}</pre>`
}

/**
 * Stops at the first sheet that brings enough rows, so a large package is not numbered in full for
 * the preview. Sheets of 3 and 5 joints give 8 rows, cut to 4 at the end.
 */
function firstRows(count: number): NumberedRow[] {
  const rows: NumberedRow[] = []
  for (const sheet of project!.drawings) {
    if (rows.length >= count) break
    if (countsOf(sheet).joints > 0) rows.push(...rowsOf(sheet))
  }
  return rows.slice(0, count)
}

/**
 * Checks before it stores: an invalid pattern gets a message and the stored one stays.
 */
function takePattern({ name, value }: HTMLInputElement): void {
  const key = name as (typeof PATTERNS)[number][0]
  try {
    // Built just to see whether it throws; the pattern is stored as text.
    new RegExp(value, 'i')
  } catch {
    return toast('That pattern is not a valid regular expression')
  }
  editProject(({ settings }) => {
    // An empty one would match every text.
    settings.profile[key] = value.trim() || DEFAULT_PROFILE[key]
  })
}

/**
 * The inputs handled through INPUTS store what they hold, whereas patterns wait for the change
 * event.
 */
export function installSettings(): void {
  TABS.settings = { label: 'Settings & numbering', place: 50, draw }
  INPUTS.setting = ({ name, value }) => {
    // Only settings listed in NUMBERS are converted; the rest are stored as the text that was
    // typed.
    const most = NUMBERS[name as Key]
    // For weldDigits, 12 becomes 9 and -3 becomes 0. Text that is no number, and an empty field,
    // also become 0, so NaN is never stored.
    const taken = most ? Math.min(most, Math.max(0, Number(value) || 0)) : value
    editProject(({ settings }) => void Object.assign(settings, { [name]: taken }), { field: name })
  }
  INPUTS['project-name'] = ({ value }) =>
    editProject(
      edited => {
        // A blank name leaves the last one in place, so the project always keeps a name while the
        // field is being emptied.
        edited.name = value.trim() || edited.name
      },
      { field: 'name' },
    )
  INPUTS['detection-mode'] = ({ value }) =>
    editProject(({ settings }) => {
      settings.profile.mode = value as typeof settings.profile.mode
    })
  // Listens on the document, so it also serves inputs that a later redraw puts there.
  document.addEventListener('change', ({ target }) => {
    // Patterns carry no data-input, which is why they are picked out here.
    if (target instanceof HTMLInputElement && target.matches('[data-pattern]')) takePattern(target)
    // A name that was emptied is the old one again.
    void redraw()
  })
}
