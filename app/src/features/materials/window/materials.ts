// The material register: the heats of a project with their mill test reports. Cells are stored as they are typed.
import { today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { NUMCMP, nameKey } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { docLink } from '../../../base/kernel/window/documents.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, render, screenHead } from '../../../base/kernel/window/screen.ts'
import { options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, enterRecord, register } from '../../../base/page/register.ts'
import { ELEMENTS } from '../../../trade/material-limits.ts'
import type { MaterialRecord, WeldRecord } from '../../welding/common/records.ts'
import { sizeFields } from '../../welding/common/weld-entry.ts'
import { showSize, sizeSel, sizeUnit } from '../../welding/window/size-unit.ts'
import { weldPapers } from '../../welding/window/weld-drawer.ts'
import { openWelds, pWelds } from '../../welding/window/weld-list.ts'
import { checkHeat } from '../common/check-heat.ts'
import { heatFindings, unreportedHeats } from '../common/heat-findings.ts'
import { FORMS } from '../common/save-heat.ts'
import { heatsOf, unreported } from '../common/weld-heats.ts'
import { installMaterialDemo } from './demo.ts'
import { installMtrReview } from './mtr-review.ts'
import { heatTag, installMtrValues } from './mtr-values.ts'
import { weldsOfHeats } from './welds-of-heats.ts'

/**
 * The input carries its field name in data-k, from which edit() knows what to write. A size is
 * shown through showSize, so edit() has to read it back in the same unit.
 */
const cell = (key: keyof MaterialRecord, label: string): Column<MaterialRecord> => ({
  label,
  cell: row =>
    html`<input data-input="material" data-k="${key}" value="${key === 'size' ? showSize(row) : String(row[key] ?? '')}" aria-label="${label}" spellcheck="false">`,
})

function columns(): Column<MaterialRecord>[] {
  // Fetched once for each set of columns and shared by the cells of all rows.
  const welds = weldsOfHeats()
  return [
    cell('heat', 'Heat no.'),
    {
      label: 'Form',
      // The blank first choice lets a heat go without a form.
      cell: ({ form }) =>
        html`<select data-input="material" data-k="form" aria-label="Form">${options(['', ...FORMS], form)}</select>`,
    },
    cell('spec', 'Spec / grade'),
    cell('size', 'Size'),
    cell('schedule', 'Sch'),
    cell('manufacturer', 'Manufacturer'),
    cell('certNo', 'MTR no.'),
    cell('poNo', 'PO'),
    { label: 'Spec check', cell: heatTag },
    {
      label: 'Welds',
      cell({ heat }) {
        // The map has its heats in the form that nameKey gives, so a heat typed in another way is
        // found only through nameKey. A heat on no weld shows a plain 0 instead of a link.
        const count = welds.get(nameKey(heat))?.length ?? 0
        return count > 0 ? toWelds(nameKey(heat), count) : 0
      },
      style: 'number',
    },
    {
      label: 'Values, MTR and removal',
      unseen: true,
      style: 'number',
      cell: ({ id, doc }) =>
        html`<button class="button small" data-act="mat-values" data-id="${id}" title="Chemistry and strengths">Values</button>
          ${docLink(doc)}${removeButton('mat-del', html`data-id="${id}"`)}`,
    },
  ]
}

/**
 * The heat must come in its nameKey form, because the heat-welds action looks up data-v in the map
 * as it stands.
 */
const toWelds = (heat: string, text: string | number): Html =>
  html`<button class="link" data-act="heat-welds" data-v="${heat}" title="Show the welds of this heat">${text}</button>`

/** A project that begins with its weld log lacks thousands. */
const MOST_NAMED = 30

/**
 * Set by the heats-all action and not set back, so the full list stays open through later draws.
 */
let showsAll = false

function heatsInShort(heats: readonly string[]): Html {
  // With 34 heats more is 4: the first 30 are named and a button offers the other 4. With 12 it is
  // -18, and all are named without a button.
  const more = showsAll ? 0 : heats.length - MOST_NAMED
  const named = more > 0 ? heats.slice(0, MOST_NAMED) : heats
  return html`${named.map((heat, at) => html`${at > 0 && ', '}${toWelds(heat, heat)}`)}${
    more > 0 && html` and <button class="link" data-act="heats-all">${more.toLocaleString('en')} more</button>`
  }`
}

function materialsView(): Html {
  // Sorting a copy leaves the records in their own order, on which heatFindings relies when a
  // later record replaces an earlier one.
  const rows = mine('materials').toSorted((a, b) => NUMCMP(a.heat, b.heat))
  // The keys are the heats found on welds, so a heat that is in the register but on no weld is not
  // asked for here.
  const missing = unreported(weldsOfHeats().keys(), rows)
  return html`${screenHead(
    'Materials & MTRs',
    'Each heat with its mill test report. The heats of every weld trace to it, and its values are checked against their specification.',
    html`<button class="button" data-act="mat-add">Add heat</button><button class="button main-action" data-act="mtr-upload">Upload MTRs</button>`,
  )}
  ${missing.length > 0 && html`<p class="problem">Heat numbers on welds with no MTR here: ${heatsInShort(missing)}. Upload their MTRs, or check the heat numbers on those welds.</p>`}
  ${rows.length > 0 && html`<div class="toolbar"><label class="apart">Sizes ${sizeSel()}</label></div>`}
  ${register({
    id: 'materials',
    label: 'Materials & MTRs',
    columns: columns(),
    rows,
    isGrid: true,
    empty: {
      text: 'No materials yet. Upload mill test reports and their heat numbers are read for you.',
      buttons: [
        ['Upload MTRs', 'mtr-upload'],
        ['Add heat', 'mat-add'],
      ],
    },
  })}`
}

function edit(field: HTMLInputElement): void {
  // The table row carries the id of the record; a field whose record is gone is ignored.
  const heat = mine('materials').find(({ id }) => id === field.closest('tr')?.dataset.id)
  if (!heat) return
  const { k = '' } = field.dataset
  const value = field.value.trim()
  // A size goes through sizeFields together with the unit now chosen for display, the counterpart
  // of showSize in the cell. Other fields keep their trimmed text, a heat number in capitals.
  if (k === 'size') Object.assign(heat, sizeFields(value, sizeUnit()))
  else Object.assign(heat, { [k]: k === 'heat' ? value.toUpperCase() : value })
  persist(heat)
}

/**
 * "Spec Check" lists the issues, or says "Within" and the specification if at least one value was
 * compared. It stays blank for an unknown specification, where checked is 0, so that an unchecked
 * heat does not read as a good one. Each element gets its column even when the heat has no value
 * for it, which keeps the columns alike in all rows.
 */
const sheetRow = (heat: MaterialRecord): SheetRow => {
  const { specName, issues, checked } = checkHeat(heat)
  return {
    'Heat No': heat.heat,
    Form: heat.form,
    Spec: heat.spec,
    'Size (NPS)': heat.size,
    'OD (in)': heat.od,
    Schedule: heat.schedule,
    Manufacturer: heat.manufacturer,
    'MTR No': heat.certNo,
    PO: heat.poNo,
    ...Object.fromEntries(ELEMENTS.map(element => [`${element} %`, heat.chem?.[element]])),
    Yield: heat.ys,
    Tensile: heat.ts,
    'Spec Check': issues.join('; ') || (checked > 0 ? `Within ${specName}` : ''),
  }
}

/** From a weld to the mill test reports of its heats. */
function reportLinks(weld: WeldRecord): Html[] {
  const heats = heatsOf(weld)
  // A heat recorded twice gives a button for each record that has a document; a record without one
  // gives none.
  return mine('materials').flatMap(({ heat, doc }) =>
    doc && heats.includes(nameKey(heat))
      ? html`<button class="button small" data-act="open-doc" data-doc="${doc}">MTR ${heat}</button>`
      : [],
  )
}

/**
 * Hooks the register into the app: its view, flags, sheet, inputs and actions. Call it once, since
 * several hooks are pushed onto lists and a second call would add them again.
 */
export function installMaterials(): void {
  weldPapers.add(reportLinks)
  EXT.lists.materials = {
    ofProject: 'heat',
    sometimes: { heat: '', spec: '', chem: {}, chemProduct: {}, ys: '', ts: '' },
  }
  // heatsOf reads heat1 and heat2 alone, so welds with the older single field must be split before
  // their heats can be traced.
  EXT.ensure.push(({ welds }) => {
    for (const weld of welds) splitHeats(weld)
  })
  EXT.views.materials = {
    draw: materialsView,
    label: 'Materials & MTRs',
    icon: 'materials',
    section: 'Welding QC',
    place: 80,
  }
  // Both are functions, so each run takes the heats and welds of that moment.
  EXT.flags.push(
    () => unreportedHeats(mine('materials'), pWelds()),
    () => heatFindings(mine('materials'), pWelds()),
  )
  EXT.sheets.push(() => [{ name: 'Materials', rows: mine('materials').map(sheetRow) }])
  EXT.inputs.material = edit
  EXT.actions['mat-add'] = () => {
    // The record starts with a blank heat and specification, to be typed into its cells. It has to
    // be in db.materials before its id is handed to enterRecord.
    const heat: MaterialRecord = { id: uid(), projectId: proj().id, heat: '', spec: '', added: today() }
    db.materials = [...(db.materials ?? []), heat]
    commit(heat)
    enterRecord('materials', heat.id)
  }
  EXT.actions['heats-all'] = () => {
    showsAll = true
    render()
  }
  // A heat that is no longer on any weld opens an empty list.
  EXT.actions['heat-welds'] = ({ dataset: { v = '' } }) => openWelds('Heat', v, weldsOfHeats().get(v) ?? [])
  EXT.actions['mat-del'] = button => deleteRecords('materials', [button.dataset.id ?? ''], 'Heat deleted')
  installMtrValues()
  installMaterialDemo()
  installMtrReview()
}

/** Older data held both heats in one field. */
function splitHeats(weld: { heats?: string; heat1?: string; heat2?: string }): void {
  // A weld without the old field is left alone, which makes it harmless to run this again on split
  // data.
  if (weld.heats === undefined) return
  // Heats already in the new fields win, and the old field is then just dropped.
  if (!weld.heat1 && !weld.heat2) {
    // "K1, K2/K3" gives K1 as heat1 and "K2, K3" as heat2, which heatsOf later takes apart again.
    const [first = '', ...others] = weld.heats.split(/[,;/\s]+/).filter(Boolean)
    Object.assign(weld, { heat1: first, heat2: others.join(', ') })
  }
  delete weld.heats
}
