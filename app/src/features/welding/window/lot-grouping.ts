// How a project groups its welds into NDE lots; a change counts the lots anew at once.
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { LOT_DIMS, lotBy } from '../common/nde-lots.ts'
import type { LotDimension } from '../common/records.ts'

/**
 * Each value is the dimensions joined by commas. They have to stand in the order of LOT_DIMS, the
 * order in which ticking stores them, or the same grouping made by ticks would not show as a
 * preset.
 */
const LOT_PRESETS = [
  ['lineClass,welder', 'Line class + welder (B31.3 practice)'],
  ['welder', 'Welder only'],
  ['wps', 'WPS only'],
  ['process', 'Process only'],
  ['lineClass', 'Line class only'],
  ['welder,wps', 'Welder + WPS'],
  ['lineClass,welder,process', 'Line class + welder + process'],
] as const

export function lotByBar(chosen: LotDimension[]): Html {
  // An exact comparison, order included. A grouping that fits no preset, or an empty one, shows
  // the heading option.
  const preset = LOT_PRESETS.find(([value]) => value === chosen.join())?.[0] ?? ''
  return html`<div class="card lot-by">
    <div class="toolbar"><span>Group NDE lots by</span>
      ${LOT_DIMS.map(
        ([key, label]) =>
          html`<label class="tick"><input type="checkbox" data-input="lot-by" data-lot-by="${key}" ${chosen.includes(key) && html`checked`}>${label}</label>`,
      )}
      <select data-input="lot-by" data-lot-preset aria-label="Common groupings">${options([['', 'Common groupings…'], ...LOT_PRESETS], preset)}</select>
    </div>
    <p class="muted">Every lot is also split by NDE method. ${
      chosen.length === 0 && html`<b>Nothing ticked: the whole project is one lot per method.</b> `
    }Changing the grouping re-counts the lots and the NDE % checks straight away; existing selections and results are kept.</p>
  </div>`
}

/** "line class, per welder" */
export const dimensionNames = (chosen: LotDimension[], joint: string): string =>
  chosen.map(key => LOT_DIMS.find(([other]) => other === key)?.[1].toLowerCase()).join(joint)

export function installLotGrouping(): void {
  // Serves both the ticks and the list of presets; only a tick names a dimension.
  EXT.inputs['lot-by'] = ({ value, dataset }) => {
    const dimension = dataset.lotBy
    const isPreset = dimension === undefined
    // The heading option is no grouping; splitting its empty value would store one blank
    // dimension.
    if (isPreset && !value) return
    const chosen = lotBy(proj())
    // A tick flips its own dimension and keeps the rest, going by the stored grouping and not by
    // the box. With line class and welder stored, ticking WPS gives all three, and clicking welder
    // leaves line class alone.
    const wanted = isPreset
      ? value.split(',')
      : LOT_DIMS.map(([key]) => key).filter(key => chosen.includes(key) !== (key === dimension))
    const grouping = wanted as LotDimension[]
    proj().settings.lotBy = grouping
    commit(proj())
    // With nothing chosen the names join to an empty text, and the message says that only the
    // method splits the lots.
    toast(`NDE lots now grouped by ${dimensionNames(grouping, ' + ') || 'NDE method only'}`)
  }
}
