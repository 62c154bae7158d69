// What a heat's mill test report says, typed or corrected beside the limits of its specification.
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { cancelButton, closeModal, modal, redrawDialog } from '../../../base/page/dialogs.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { field, textInput } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { toast } from '../../../base/page/toast.ts'
import { ELEMENTS, type Limits, specificationOf } from '../../../trade/material-limits.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'
import { type CheckedHeat, checkHeat } from '../common/check-heat.ts'

/** How the heat compares with its specification, in a word. */
export function heatTag(heat: CheckedHeat): Html {
  const { spec, specName, issues, checked } = checkHeat(heat)
  if (!spec) return html`<span class="muted" title="Spec not recognised for automatic checks">—</span>`
  if (checked === 0) return html`<span class="tag" title="${specName}">no values</span>`
  if (issues.length > 0)
    return html`<span class="tag bad" title="${issues.join('\n')}">${issues.length} out of spec</span>`
  return html`<span class="tag good" title="${specName}: ${checked} values checked">✓ ${spec}</span>`
}

let editing = ''

const edited = (): MaterialRecord | undefined => mine('materials').find(({ id }) => id === editing)

function editValues(id: string): Promise<void> {
  editing = id
  return modal(() => {
    const heat = edited()
    if (!heat) return null
    const known = specificationOf(heat.spec)
    const range = ([least, most]: Limits) => ` (${least ?? ''}–${most ?? ''})`
    const least = (limits?: Limits) => (limits ? ` (min ${limits[0]})` : '')
    return {
      title: `MTR values — heat ${heat.heat}`,
      body: html`<p class="muted">${heat.spec || 'no spec'} · ${known ? `checked against ${known.name}` : 'spec not recognised for automatic checks'}</p>
        <form id="mtrValues" class="fields" data-draft data-submit="mtr-save">
          ${ELEMENTS.map(element => {
            const limits = known?.chem[element]
            return field(html`${element} %${limits && range(limits)}`, textInput(element, heat.chem?.[element]))
          })}
          ${field(html`Yield (ksi or MPa)${least(known?.ys)}`, textInput('ys', heat.ys))}
          ${field(html`Tensile (ksi or MPa)${least(known?.ts)}`, textInput('ts', heat.ts))}
          ${field('Elongation %', textInput('elong', heat.elong))}
        </form>
        ${findings(typed(heat))}`,
      foot: html`${heat.doc && html`<button class="button apart" data-act="open-doc" data-doc="${heat.doc}">Open MTR</button>`}
        ${cancelButton}<button class="button main-action" data-act="mtr-save" form="mtrValues">Save</button>`,
    }
  })
}

/** The values as they stand in the form, once it is there. */
function typed(heat: MaterialRecord): Pick<MaterialRecord, 'spec' | 'chem' | 'ys' | 'ts' | 'elong'> {
  const form = document.getElementById('mtrValues')
  if (!form) return heat
  const { ys, ts, elong, ...chem } = formData(form as HTMLFormElement) as Record<string, string>
  return {
    spec: heat.spec,
    chem: Object.fromEntries(Object.entries(chem).filter(([, value]) => value)),
    ys,
    ts,
    elong,
  }
}

function findings(heat: CheckedHeat): Html | false {
  const { issues, checked, specName, ce } = checkHeat(heat)
  if (issues.length > 0) return html`${issues.map(issue => html`<p class="problem">${issue}</p>`)}`
  return (
    checked > 0 &&
    html`<p>✓ ${checked} values within ${specName}${ce && ` · ${ce.formula === 'IIW' ? 'CE(IIW)' : ce.formula} ${ce.value}`}</p>`
  )
}

function save(): void {
  const heat = edited()
  if (!heat) return
  const { spec: _, ...values } = typed(heat)
  Object.assign(heat, values)
  settle(part('mtrValues'))
  closeModal()
  commit(heat)
  toast(`Heat ${heat.heat} MTR values saved`)
}

export function installMtrValues(): void {
  EXT.actions['mat-values'] = button => editValues(button.dataset.id ?? '')
  EXT.actions['mtr-save'] = save
  document.addEventListener('input', event => {
    if ((event.target as Element).closest('#mtrValues')) redrawDialog()
  })
}
