// What a heat's mill test report says, typed or corrected beside the limits of its specification.
import { mine } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { ELEMENTS, type Limits, specificationOf } from '../../../trade/material-limits.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'
import { type CheckedHeat, checkHeat } from '../common/check-heat.ts'

/** How the heat compares with its specification, in a word. */
export function heatTag(heat: CheckedHeat): Html {
  // The order of the cases matters. A heat with a known specification but no values has no issues
  // either, and would get the green tick if `checked === 0` were not asked first.
  const { spec, specName, issues, checked } = checkHeat(heat)
  if (!spec) return html`<span class="muted" title="Spec not recognised for automatic checks">—</span>`
  if (checked === 0) return html`<span class="tag" title="${specName}">no values</span>`
  if (issues.length > 0)
    return html`<span class="tag bad" title="${issues.join('\n')}">${issues.length} out of spec</span>`
  return html`<span class="tag good" title="${specName}: ${checked} values checked">✓ ${spec}</span>`
}

/**
 * Opens the editor for one heat of the open project and does nothing if the id is not found. The
 * limits in the labels come from the specification as stored when the editor opens.
 */
async function editValues(id: string): Promise<void> {
  const heat = mine('materials').find(one => one.id === id)
  if (!heat) return
  const known = specificationOf(heat.spec)
  // Limits of 0.6 and 0.9 read " (0.6–0.9)"; with only an upper limit of 0.3 it is " (–0.3)". `??`
  // keeps a limit of 0 visible.
  const range = ([least, most]: Limits) => ` (${least ?? ''}–${most ?? ''})`
  const least = (limits?: Limits) => (limits ? ` (min ${limits[0]})` : '')
  const elements = ELEMENTS.map((element): FieldDef<MaterialRecord> => {
    // Undefined where the specification is not recognised or sets no limit for this element; the
    // label is then just the element.
    const limits = known?.chem[element]
    return { k: `chem.${element}`, label: `${element} %${limits ? range(limits) : ''}` }
  })
  const saved = await editRecord({
    list: 'materials',
    id,
    title: `MTR values — heat ${heat.heat}`,
    about: `${heat.spec || 'no spec'} · ${known ? `checked against ${known.name}` : 'spec not recognised for automatic checks'}`,
    fields: [
      ...elements,
      { k: 'ys', label: `Yield (ksi or MPa)${least(known?.ys)}` },
      { k: 'ts', label: `Tensile (ksi or MPa)${least(known?.ts)}` },
      { k: 'elong', label: 'Elongation %' },
    ],
    result: findings,
    extra: stored =>
      html`${stored?.doc && html`<p><button type="button" class="button small" data-act="open-doc" data-doc="${stored.doc}">Open MTR</button></p>`}`,
    check(values) {
      // Removes elements whose field is empty, so that `chem` holds only entered values. `&&=`
      // leaves values without any `chem` as they are.
      values.chem &&= Object.fromEntries(Object.entries(values.chem).filter(([, value]) => value))
      return undefined
    },
  })
  if (saved) toast(`Heat ${saved.heat} MTR values saved`)
}

/**
 * Issues come first and hide the summary. Without issues it counts the checked values, and it is
 * `false` when there were none, so that an empty form does not claim to be within its
 * specification.
 */
function findings(heat: CheckedHeat): Html | false {
  const { issues, checked, specName, ce } = checkHeat(heat)
  if (issues.length > 0) return html`${issues.map(issue => html`<p class="problem">${issue}</p>`)}`
  return (
    checked > 0 &&
    html`<p>✓ ${checked} values within ${specName}${ce && ` · ${ce.formula === 'IIW' ? 'CE(IIW)' : ce.formula} ${ce.value}`}</p>`
  )
}

export function installMtrValues(): void {
  // A button without an id passes an empty one, for which `editValues` finds no heat and returns.
  EXT.actions['mat-values'] = button => editValues(button.dataset.id ?? '')
}
