// Pipe sizes are shown and typed as NPS or as an outside diameter: each computer picks its unit. Whoever picks
// millimetres has walls and qualified diameters in them, too.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import type { AsText } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { wallInMm, withInchMark, withMm } from '../../../trade/lengths.ts'
import { label, type Sized, type SizeUnit, show, UNITS } from '../../../trade/pipe-sizes.ts'
import { num, wallOf } from '../../../trade/typed-values.ts'

const chosen = remembered<SizeUnit>('tolvex-sizeunit', 'nps')

export const sizeUnit = (): SizeUnit => (UNITS.some(([unit]) => unit === chosen.get()) ? chosen.get() : 'nps')

export const showSize = (record: Sized): string => show(record, sizeUnit())

/** As a form shows it: a reducing size with both its ends, since what the form shows is saved. */
export const sizeToEdit = (record: Sized, unit = sizeUnit()): string =>
  (unit === 'nps' && record.size?.trim()) || show(record, unit)

/** The column heading of a size. */
export const sizeHead = (): string => label(sizeUnit())

export const isMetric = (): boolean => sizeUnit() === 'odmm'

/** "Thickness (in)" or "Thickness (mm)" */
export const lengthLabel = (label: string): string => (isMetric() ? `${label.replace(' (in)', '')} (mm)` : label)

/** A weld's wall, which is kept in inches. */
export function showWall(wall: string | undefined, unit = sizeUnit()): string | undefined {
  const inches = unit === 'odmm' ? wallOf(wall) : undefined
  return inches === undefined ? wall : wallInMm(inches)
}

/** A wall or a limit as it was typed, with its unit where that is not the inch. */
export const lengthTyped = (typed: string, unit = sizeUnit()): string => (unit === 'odmm' ? withMm(typed) : typed)

/** Limits of walls and diameters are kept as they were typed, or in inches where a paper told them. */
export const LIMIT: AsText = {
  show(limit) {
    const text = String(limit ?? '')
    if (!isMetric()) return text
    return /^\d*[.,]?\d+$/.test(text) ? `${wallInMm(num(text)!)} mm` : withInchMark(text)
  },
  read: typed => (isMetric() ? withMm(typed.trim()).replace(/^([^a-z"]*)"$/i, '$1') : typed.trim()),
}

/** A record with some of its fields as LIMIT shows or reads them. */
export const withLimits = <Item extends object>(way: keyof AsText, item: Item, ...keys: (keyof Item)[]): Item => ({
  ...item,
  ...Object.fromEntries(keys.map(key => [key, LIMIT[way](String(item[key] ?? ''))])),
})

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
