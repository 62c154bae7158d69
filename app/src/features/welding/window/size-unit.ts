// Pipe sizes are shown and typed as NPS or as an outside diameter: each computer picks its unit.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { label, type Sized, type SizeUnit, show, UNITS } from '../../../trade/pipe-sizes.ts'

const chosen = remembered<SizeUnit>('tolvex-sizeunit', 'nps')

export const sizeUnit = (): SizeUnit => (UNITS.some(([unit]) => unit === chosen.get()) ? chosen.get() : 'nps')

export const showSize = (record: Sized): string => show(record, sizeUnit())

/** As a form shows it: a reducing size with both its ends, since what the form shows is saved. */
export const sizeToEdit = (record: Sized, unit = sizeUnit()): string =>
  (unit === 'nps' && record.size?.trim()) || show(record, unit)

/** The column heading of a size. */
export const sizeHead = (): string => label(sizeUnit())

/** In a form the Tab key passes it by: it stands between two fields that are filled for every weld. */
export const sizeSel = (isInForm = false): Html =>
  html`<select data-input="size-unit" data-size-unit ${isInForm && html`tabindex="-1"`} aria-label="Size unit" title="Show and enter pipe sizes as nominal pipe size or outside diameter">${UNITS.map(
    ([unit, name]) => html`<option value="${unit}" ${unit === sizeUnit() && html`selected`}>${name}</option>`,
  )}</select>`

/** Told the old and the new unit before the redraw, so that a size being typed can be turned into the new one. */
type UnitWatcher = (from: SizeUnit, to: SizeUnit) => void
const watchers: UnitWatcher[] = []
export const onSizeUnit = (watcher: UnitWatcher): void => void watchers.push(watcher)

export function installSizeUnit(): void {
  EXT.inputs['size-unit'] = field => {
    const next = field.value as SizeUnit
    const before = sizeUnit()
    chosen.set(next)
    for (const watch of watchers) watch(before, next)
    render()
  }
}
