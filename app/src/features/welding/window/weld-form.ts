// Every field of a weld, as the drawer shows it: in parts that open where the weld stands.
import { validDate } from '../../../base/kernel/common/days.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { flagsFor } from '../../../base/kernel/window/flags.ts'
import { datalist, field, formSection, select, textInput, tickBox } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { slot } from '../../../base/page/slot.ts'
import { NDE_METHODS, surfaceMethod } from '../../../trade/nde-methods.ts'
import { wallOf } from '../../../trade/typed-values.ts'
import { ndeRule } from '../common/nde-rules.ts'
import { tierName } from '../common/progressive.ts'
import type { WeldRecord } from '../common/records.ts'
import { examEditor } from './exam-grid.ts'
import { heatPicker } from './heat-picker.ts'
import { lengthLabel, showSize, showWall, sizeSel, sizeToEdit, sizeUnit } from './size-unit.ts'
import { WELD_FIELDS } from './weld-list.ts'

/** Fields that other features add; those with a name are stored with the weld. */
export const weldDrawerExtras = slot<[weld: WeldRecord, isNew: boolean]>()

/** The same right after one of the first fields, such as the WPS. */
export const afterWeldField = slot<[weld: WeldRecord, field: (typeof WELD_FIELDS)[number][0]]>()

/**
 * The order of WELD_FIELDS decides the split: all before the WPS goes under Joint, the WPS and the
 * rest under Welding. The list must hold a 'wps' entry, because an index of -1 would leave just
 * the last field under Welding.
 */
const FIRST_OF_WELDING = WELD_FIELDS.findIndex(([key]) => key === 'wps')
const JOINT_FIELDS = WELD_FIELDS.slice(0, FIRST_OF_WELDING)
const WELDING_FIELDS = WELD_FIELDS.slice(FIRST_OF_WELDING)

/**
 * One pipe in the three units: NPS 2 has an outside diameter of 2.375 inches or 60.3 mm.
 */
const SIZE_HINT = { nps: 'e.g. 2, 1-1/2', od: 'e.g. 2.375', odmm: 'e.g. 60.3' }
const WALL_IN_INCHES = 'e.g. 0.237, 6.02 mm, sch 40'
/**
 * A bare number is in inches under both inch units, where millimetres need their unit written out;
 * under odmm a bare number is in millimetres.
 */
const WALL_HINT = { nps: WALL_IN_INCHES, od: WALL_IN_INCHES, odmm: 'e.g. 3.2, sch 40' }
/**
 * The empty choice stands for an inspection without an outcome yet; weldForm tests it as false
 * when it decides which sections to open.
 */
const INSPECTION = ['', 'Accept', 'Reject']
const RESULTS = ['', 'Accept', 'Reject', 'Repaired - Accept']

/** The part of the form where what a check found is put right. */
const MENDED_IN: Record<string, number> = { 'Weld log': 0, WPS: 1, Welder: 1, Visual: 2 }

/**
 * Inputs carry the names of WeldRecord fields. The sections are numbered 0 Joint, 1 Welding, 2
 * Fit-up and visual, 3 NDE; `stage` and MENDED_IN both refer to these numbers, so moving a section
 * means changing them too.
 */
export function weldForm(weld: WeldRecord, isNew: boolean): Html {
  const text = (name: keyof WeldRecord, label: string, hint?: string) =>
    field(label, textInput(name, weld[name] as string, { hint }))
  const date = (name: keyof WeldRecord, label: string) =>
    field(label, textInput(name, weld[name] as string, { type: 'date' }))
  const inTheField = [
    weld.addedBy && `Added in the field by ${weld.addedBy}`,
    weld.fitUpBy && `Fit-up by ${weld.fitUpBy}`,
    weld.visualBy && `Visual by ${weld.visualBy}`,
  ].filter(Boolean)

  // Builds three fields from one name: 'visual' gives visual, visualDate and visualReason. The
  // record's fields have to keep this pattern.
  const inspection = (name: 'fitUp' | 'visual', label: string, hint?: string) => html`
    ${field(label, select(name, INSPECTION, weld[name]))}
    ${date(`${name}Date`, `${label} date`)}
    <div class="wide reason">${text(`${name}Reason`, `${label} reject reason`, hint)}</div>`
  // The lowest section that starts open. A new weld, or one without a valid weld date, gets 0 and
  // shows everything. With a date but no visual it is 2, which folds Joint and Welding. With any
  // visual outcome, a reject included, it is 3 and only NDE stays open.
  const stage = isNew || !validDate(weld.weldDate) ? 0 : weld.visual ? 3 : 2
  // Sections with a finding open whatever the stage: at stage 3 a flag of category WPS opens
  // section 1 again. A category that MENDED_IN does not list gives undefined, which matches no
  // section.
  const toMend = new Set(flagsFor(weld.id).map(({ category }) => MENDED_IN[category]))
  // What is done is folded: the next entry stands on top.
  const section = (at: number, heading: string, fields: Html, ...inShort: unknown[]) =>
    formSection(heading, fields, at >= stage || toMend.has(at), inShort.filter(Boolean).join(' · '))

  return html`<form id="weldForm" data-draft data-submit="save-weld">
    ${section(
      0,
      'Joint',
      html`${JOINT_FIELDS.map(([key, label]) => [firstField(weld, key, label), afterWeldField(weld, key)])}`,
      weld.drawing,
      showSize(weld),
      weld.material,
      weld.jointType,
    )}
    ${section(
      1,
      'Welding',
      html`${WELDING_FIELDS.map(([key, label]) => [firstField(weld, key, label), afterWeldField(weld, key)])}
        <div class="suggestions wide" id="suggestions" aria-live="polite" data-drawn-apart></div>`,
      weld.wps,
      weld.welders,
      weld.weldDate,
    )}
    ${section(
      2,
      'Fit-up and visual',
      html`${inspection('fitUp', 'Fit-up')}${inspection('visual', 'Visual', 'e.g. undercut, porosity')}
        ${inTheField.length > 0 && html`<p class="wide muted">${inTheField.join(' · ')}</p>`}`,
      weld.visual,
      weld.visualDate,
    )}
    ${section(3, 'NDE', ndeFields(weld, isNew))}
    <div class="fields">
      <div class="wide">${tickBox('hold', 'On HOLD', weld.hold)}</div>
      ${weldDrawerExtras(weld, isNew)}
      ${field('Notes', html`<textarea name="notes" rows="3">${weld.notes}</textarea>`, true)}
    </div>
    ${pickLists('weld')}
    ${datalist(
      'weldLineClass',
      (proj().settings.lineClasses ?? []).map(row => [row.lineClass, row.description ?? '']),
    )}
  </form>`
}

/**
 * The method falls back from the stored one to the rule's and then to RT, so the list is never
 * without a choice. The tests use ||, so a stored empty string falls through too. The examiner's
 * name is shown as text and cannot be edited here.
 */
const ndeFields = (weld: WeldRecord, isNew: boolean): Html => html`
  <p class="wide muted" id="ndeNote">${ndeNote(weld, isNew)}</p>
  <div class="wide">${tickBox('ndeExcluded', 'Excluded from NDE', weld.ndeExcluded)}</div>
  <div class="wide reason">${field(
    'Exclusion reason / client reference',
    textInput('ndeExcludeReason', weld.ndeExcludeReason, { hint: 'e.g. vent connection — spec 4.2' }),
  )}</div>
  <div class="wide">${tickBox('ndeSelected', 'Selected for NDE', weld.ndeSelected)}</div>
  ${field('Method', select('ndeMethod', NDE_METHODS, weld.ndeMethod || ruleMethod(weld) || 'RT'))}
  ${field(
    'Selection',
    select(
      'ndeTier',
      [0, 1, 2, 3].map(tier => [String(tier), tierName(tier)]),
      String(weld.ndeTier ?? 0),
    ),
  )}
  ${field('Result', select('ndeResult', RESULTS, weld.ndeResult))}
  ${field('Report no.', textInput('ndeReport', weld.ndeReport))}
  ${field('NDE date', textInput('ndeDate', weld.ndeDate, { type: 'date' }))}
  ${weld.ndeTech && html`<div class="field"><span>Examined by</span><p>${weld.ndeTech}</p></div>`}
  ${examEditor(weld, ruleMethod(weld) || 'RT')}`

/** What the fields for WPS and welders suggest; each form has its own. */
export const pickLists = (form: string): Html =>
  html`${datalist(`${form}Wps`, [...new Set(db.wps.map(row => row.number))].filter(Boolean))}${datalist(
    `${form}Stamps`,
    db.welders.map(welder => [welder.stamp, welder.name]),
  )}`

/**
 * The ids must match the lists drawn at the end of weldForm: pickLists('weld') makes weldWps and
 * weldStamps, and weldLineClass is made beside it. A field without an entry simply gets no list.
 */
const SUGGESTED: Partial<Record<keyof WeldRecord, string>> = {
  wps: 'weldWps',
  welders: 'weldStamps',
  lineClass: 'weldLineClass',
}

/**
 * Size, heats, wall and weld date need their own inputs; every other key falls through to a plain
 * text input, with suggestions if SUGGESTED names a list for it.
 */
function firstField(weld: WeldRecord, key: (typeof WELD_FIELDS)[number][0], label: string): Html {
  if (key === 'size') {
    // The size is shown in the unit set now, not necessarily the one it was typed in. The unit
    // selector shares the heading, so the input gets its own label.
    const size = textInput('size', sizeToEdit(weld), { hint: SIZE_HINT[sizeUnit()], label: 'Size' })
    return html`<div class="field"><span>Size ${sizeSel(true)}</span>${size}</div>`
  }
  if (key === 'heat1' || key === 'heat2') return heatPicker(key, label, weld[key] ?? '', weld)
  if (key === 'thk') {
    // An empty wall is merely missing and raises no doubt; only text that wallOf cannot read does.
    const isUnread = weld.thk && wallOf(weld.thk) === undefined
    const doubt =
      isUnread &&
      'Not understood as a wall: no check can use it. Give inches, millimetres (6.02 mm) or a schedule with a size.'
    return field(lengthLabel(label), textInput(key, showWall(weld.thk), { doubt, hint: WALL_HINT[sizeUnit()] }))
  }
  if (key === 'weldDate') return field(label, textInput(key, weld[key], { type: 'date' }))
  return field(label, textInput(key, weld[key], { list: SUGGESTED[key] }))
}

/**
 * Undefined for a weld that the rule excludes, so the callers fall back to RT. Otherwise the
 * rule's method is adjusted to the weld's P-number by surfaceMethod.
 */
function ruleMethod(weld: WeldRecord): string | undefined {
  const rule = ndeRule(proj(), weld)
  return rule.excluded ? undefined : surfaceMethod(rule.method, weld.pNo)
}

/** Which NDE rule applies to the weld, in a sentence. */
function ndeNote(weld: WeldRecord, isNew: boolean): Html | string {
  // Until a joint type is chosen, a joint-type rule may still take the place of the line class
  // rule, so a new weld gets no note yet.
  if (isNew && !weld.jointType) return ''
  const rule = ndeRule(proj(), weld)
  if (rule.excluded) {
    // An exclusion set on the weld itself has a fixed wording; one that comes from elsewhere
    // brings its own reason.
    const why = rule.source === 'weld' ? 'Excluded on this weld record' : rule.reason
    return `${why}. It is not counted in any NDE lot.`
  }
  // Any source other than 'joint' is worded as the line class rule. A joint-type rule also says
  // that its welds form a lot of their own.
  return rule.source === 'joint'
    ? html`${rule.jointType} joints on this project need <b>${rule.method}</b> at ${rule.pct}% (joint-type rule), in their own lot.`
    : html`Line class rule: <b>${rule.method}</b> at ${rule.pct}%.`
}
