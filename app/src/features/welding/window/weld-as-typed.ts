// The weld as it stands in the drawer's form: what was typed there, and what follows from it.
import { db, proj } from '../../../base/kernel/window/database.ts'
import { formData } from '../../../base/page/dom.ts'
import { changedIn } from '../../../base/page/patch.ts'
import { stampsForNames } from '../../../trade/typed-values.ts'
import type { NdeTier, WeldRecord } from '../common/records.ts'
import { lineClassFromRef, pNoFor, sizeFields, thicknessTyped, wallInSize } from '../common/weld-entry.ts'
import { methodByRule } from './new-weld.ts'
import { lengthTyped, sizeUnit } from './size-unit.ts'

/** Also shows what follows, as if the weld had been drawn with it: nobody typed it. */
export function weldAsTyped(form: HTMLFormElement, weld: WeldRecord): WeldRecord {
  const typed = { ...weld, ...readForm(form, weld) }
  for (const name of following(weld, changedIn(form))) {
    const field = form.elements.namedItem(name)
    if (field instanceof HTMLInputElement) field.defaultValue = field.value = typed[name] ?? ''
    else if (field instanceof HTMLSelectElement)
      for (const option of field.options) option.defaultSelected = option.selected = option.value === typed[name]
  }
  return typed
}

/**
 * A field that nobody changed keeps what the record says: its text does not always give that back, as with a size in
 * another unit, or a day that was stored as 12/05/2026.
 */
export function readForm(form: HTMLFormElement, weld: WeldRecord): Partial<WeldRecord> {
  const changed = changedIn(form)
  const follows = following(weld, changed)
  const typed = Object.fromEntries(
    Object.entries(formData(form)).map(([name, value]) => [
      name,
      changed.has(name) ? value : weld[name as keyof WeldRecord] || value,
    ]),
  ) as Record<string, string>
  const wall = changed.has('size') && !changed.has('thk') ? wallInSize(typed.size) : ''
  const { size = '', od = '' } = changed.has('size') ? sizeFields(typed.size, sizeUnit()) : weld
  const lineClass = typed.lineClass || lineClassFromRef(proj(), typed.drawing)
  return {
    ...typed,
    size,
    od,
    lineClass,
    pNo: follows.has('pNo') ? pNoFor(typed.material, weld) : typed.pNo,
    welders: stampsForNames(db.welders)(typed.welders ?? ''),
    thk: wall || changed.has('thk') ? thicknessTyped(wall || lengthTyped(typed.thk ?? ''), size) : typed.thk,
    ndeMethod: follows.has('ndeMethod') ? methodByRule({ ...typed, lineClass }) : typed.ndeMethod,
    ndeTier: Number(typed.ndeTier) as NdeTier,
  }
}

/** Of what was read, only what the user changed and what follows from it: a colleague may have changed the rest. */
export function onlyChanged(form: HTMLFormElement, weld: WeldRecord, whole: Partial<WeldRecord>): Partial<WeldRecord> {
  const changed = changedIn(form)
  const saved = new Set<string>([...changed, ...following(weld, changed), 'lineClass'])
  if (changed.has('size')) saved.add('od').add('thk')
  return Object.fromEntries(Object.entries(whole).filter(([name]) => saved.has(name)))
}

/** Which fields follow from others, until somebody fills them in: the P-No from the material, the method from the rules. */
function following(weld: WeldRecord, changed: ReadonlySet<string>): Set<'pNo' | 'ndeMethod'> {
  const follows = (from: string[]) => weld.id === 'new' || from.some(name => changed.has(name))
  const found = new Set<'pNo' | 'ndeMethod'>()
  if (!changed.has('pNo') && follows(['material'])) found.add('pNo')
  // A weld that is selected, or examined, keeps its method.
  const isFree = !weld.ndeSelected && !weld.ndeResult && !changed.has('ndeMethod')
  if (isFree && follows(['lineClass', 'jointType'])) found.add('ndeMethod')
  return found
}
