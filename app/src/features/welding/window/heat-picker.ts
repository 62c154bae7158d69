// Heat numbers are picked from the project's mill test reports, those of the weld's size first;
// one that is not there yet can be typed.
import { NUMCMP, nameKey } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { $, typeInto } from '../../../base/page/dom.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patch } from '../../../base/page/patch.ts'
import { isReducing, odOfRec, sizeText } from '../../../trade/pipe-sizes.ts'
import type { MaterialRecord, WeldRecord } from '../common/records.ts'
import { showSize, sizeUnit } from './size-unit.ts'

type HeatField = 'heat1' | 'heat2'

/**
 * Value of the last option of the list. It is a command and not a heat, so the handler of the
 * choice tests for it before anything else.
 */
const TYPE_IT = '*type*'
/**
 * Outside diameters closer than this count as one size: 4.5 and 4.51 match, 4.5 and 4.55 do not.
 */
const SAME_OD = 0.02

/** Of the project, and only those with a heat number. */
const pMaterials = (): MaterialRecord[] => mine('materials').filter(({ heat }) => heat?.trim())

/** Without a weld it serves the bulk edit, where no choice leaves the heats as they are. */
export function heatPicker(name: HeatField, label: string, heat: string, weld?: WeldRecord): Html {
  // The redraw finds its place by data-heat-field, reads the field's name from it, and takes the
  // label from the first span inside. Both have to stay for the picker to change its form.
  return html`<div class="field" data-heat-field="${name}" data-whole><span>${label}</span>${control(name, heat, weld)}</div>`
}

/**
 * Draws one of three forms: a plain text field when the project has no reports with a heat, a text
 * field with suggestions when the user types or the heat is unknown, and otherwise a list. Each
 * carries the same name, so the form finds the heat in the same place.
 */
function control(name: HeatField, heat: string, weld?: WeldRecord, typing = false): Html {
  const named = html`name="${name}" aria-label="${name === 'heat1' ? 'Heat number 1 (pipe)' : 'Heat number 2 (fitting)'}"`
  // The bulk edit gets a list id of its own, heat1BulkList beside heat1List, so that the two do
  // not clash on one page.
  const list = `${name}${weld ? '' : 'Bulk'}List`
  const materials = pMaterials()
  if (materials.length === 0) {
    const hint = weld ? 'No MTRs in the log yet — type the heat' : ''
    return html`<input ${named} value="${heat}" autocomplete="off" placeholder="${hint}" title="${hint}">`
  }
  // This is the first report with that heat. The options compare with it by identity, so among
  // several reports of one heat only this one is marked as selected.
  const known = heat && materials.find(material => sameHeat(material, heat))
  if (typing || (heat && !known)) {
    return html`<div class="buttons"><input ${named} value="${heat}" autocomplete="off" list="${list}" placeholder="Heat number">
        <button type="button" class="button small" data-act="heat-list" title="Pick from the MTR log">MTR log ▾</button></div>
      ${heat && html`<small class="muted">Not in the MTR log</small>`}
      <datalist id="${list}">${materials.map(material => html`<option value="${material.heat}">${heatTxt(material)}</option>`)}</datalist>`
  }
  const option = (material: MaterialRecord) =>
    html`<option value="${material.heat}" ${material === known && html`selected`}>${heatTxt(material)}</option>`
  // Thousands of heats take longer to draw than the rest of the drawer: they come with the keyboard or the mouse.
  const isInUse = $(`[data-heat-field="${name}"] select:focus`) !== null
  // Until the list has the focus it holds only the chosen heat and the two fixed options, which is
  // enough to show and submit the right value.
  return html`<select ${named} data-input="heat-choice">
    <option value="">${weld ? '— none —' : '— leave —'}</option>
    ${
      isInUse
        ? groups(name, materials, weld).map(
            ([title, members]) => html`<optgroup label="${title}">${members.map(option)}</optgroup>`,
          )
        : known && option(known)
    }
    <option value="${TYPE_IT}">Type a heat not in the MTR log…</option>
  </select>`
}

/**
 * An empty heat matches nothing.
 */
const sameHeat = (material: MaterialRecord, heat: string): boolean =>
  heat !== '' && nameKey(material.heat) === nameKey(heat)

function groups(name: HeatField, materials: MaterialRecord[], weld?: WeldRecord): [string, MaterialRecord[]][] {
  // Without a weld there is no diameter to compare, so the bulk edit has no group for matching
  // sizes.
  const od = weld && odOfRec(weld)
  const own = name === 'heat1' ? 'Pipe' : 'Fittings and flanges'
  // Size is tested before form, so a pipe of the weld's size is listed under the size and not
  // again under pipes. For heat 2, any form but Pipe is its own kind; a report without a form
  // falls to the other heats.
  const group = (material: MaterialRecord): string => {
    const heatOd = odOfRec(material)
    if (od !== undefined && heatOd !== undefined && Math.abs(od - heatOd) < SAME_OD) return 'Size matches this weld'
    return material.form && (material.form === 'Pipe') === (name === 'heat1') ? own : 'Other heats'
  }
  // Grouping keeps the order of its input, so sorting once beforehand leaves each group sorted by
  // heat.
  const found = Map.groupBy(
    materials.toSorted((a, b) => NUMCMP(a.heat, b.heat)),
    group,
  )
  // The map holds its groups in the order they were first met; the fixed titles put the likeliest
  // first and drop those without members.
  return ['Size matches this weld', own, 'Other heats'].flatMap(title => {
    const members = found.get(title)
    return members ? [[title, members] as [string, MaterialRecord[]]] : []
  })
}

/** "K207 · Pipe · A106 Gr B · 4″ · Sch 40" */
function heatTxt(material: MaterialRecord): string {
  return [
    material.heat,
    material.form,
    material.spec,
    sizeText(material, sizeUnit()),
    material.schedule && `Sch ${material.schedule}`,
  ]
    .filter(Boolean)
    .join(' · ')
}

export function installHeatPicker(weldTyped: () => WeldRecord | undefined): void {
  // Draws the picker anew in place and moves the focus into it. The weld is read from the form as
  // typed, so a size entered but not yet saved already decides the groups.
  const redraw = (within: HTMLElement, heat = '', typing = false) => {
    const place = within.closest<HTMLElement>('[data-heat-field]')
    if (!place) return
    const weld = place.closest('#weldForm') ? weldTyped() : undefined
    const label = place.querySelector('span')?.textContent
    patch(place, html`<span>${label}</span>${control(place.dataset.heatField as HeatField, heat, weld, typing)}`)
    $('input, select', place)?.focus()
  }
  // Unlike focus, focusin bubbles, so one listener also serves pickers drawn later. The test for a
  // group ends the cycle: the redraw sets the focus again, but by then the groups are there.
  document.addEventListener('focusin', ({ target }) => {
    const list = target as HTMLSelectElement
    if (list.matches('[data-heat-field] select') && !$('optgroup', list)) redraw(list, list.value)
  })
  // No heat is passed on, so the typed one is dropped and the list starts without a choice.
  // Focusing the list then brings its groups.
  EXT.actions['heat-list'] = button => redraw(button)
  EXT.inputs['heat-choice'] = field => {
    const { value, form } = field
    if (value === TYPE_IT) redraw(field, '', true)
    else if (value && form?.id === 'weldForm') fillFrom(form, value)
  }
}

/** The heat's report knows the material and the size; what is typed already stays. */
function fillFrom(form: HTMLFormElement, heat: string): void {
  const material = pMaterials().find(candidate => sameHeat(candidate, heat))
  if (!material) return
  const fill = (name: string, value: string | undefined) => {
    const field = form.elements.namedItem(name) as HTMLInputElement
    if (value && !field.value.trim()) typeInto(field, value)
  }
  fill('material', material.spec)
  if (!isReducing(material.size)) fill('size', showSize(material))
}
