// Activities and sections of a plan are dragged into place by their handles.
import { commit } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { ItpRow } from '../common/records.ts'
import { dropRow, moveSection, sectionsOf } from '../common/sections.ts'
import { isEditable, itpById } from './itp-state.ts'

type Place = 'row' | 'section' | 'gap'

/** Where something can be dropped: a row by its id, a section or the gap before it by its number. */
export const dropPlace = (place: Place, at: string | number): Html => html`data-drop="${place}" data-at="${at}"`

export const dragHandle = (tip: string): Html =>
  html`<span class="handle" draggable="true" title="${tip}" aria-hidden="true">⠿</span>`

/**
 * Shared by all four listeners. It is set only when a handle is dragged, so dragged files or
 * selected text are ignored. It is also needed because browsers hide the carried data during
 * dragover.
 */
let dragged: { place: Place; at: string } | undefined

const placeOf = (target: EventTarget | null): HTMLElement | null =>
  (target as Element).closest<HTMLElement>('[data-drop]')

/**
 * Returns the rows in their new order and leaves storing them to the caller.
 */
function dropped(rows: ItpRow[], onto: HTMLElement): ItpRow[] {
  const { drop = '', at = '' } = onto.dataset
  const sections = sectionsOf(rows)
  const indexOf = (id: string) => rows.findIndex(row => row.id === id)
  if (dragged?.place === 'section') {
    // A section dropped on a row goes to the section that contains it, the first whose end lies
    // beyond the row. With ends at 3 and 7, row index 3 fails 3 < 3 and passes 3 < 7, giving
    // section 1.
    const to = drop === 'row' ? sections.findIndex(({ end }) => indexOf(at) < end) : Number(at)
    return moveSection(rows, Number(dragged.at), to)
  }
  // Gaps take sections only, so a single row dropped there changes nothing.
  if (drop === 'gap' || !dragged) return rows
  // A row dropped on a section heads for the index where that section starts.
  return dropRow(rows, indexOf(dragged.at), drop === 'row' ? indexOf(at) : (sections[Number(at)]?.start ?? -1))
}

/**
 * Removes the old mark first, so one place at most is highlighted. Null just clears it.
 */
function mark(place: HTMLElement | null): void {
  for (const marked of document.querySelectorAll('.drops-here')) marked.classList.remove('drops-here')
  place?.classList.add('drops-here')
}

export function installDragRows(): void {
  document.addEventListener('dragstart', event => {
    // Dragging selected text can start from a text node, which has no matches method, hence the
    // optional call.
    const place = (event.target as Element).matches?.('.handle') ? placeOf(event.target) : null
    if (!place) return
    dragged = { place: place.dataset.drop as Place, at: place.dataset.at ?? '' }
    event.dataTransfer?.setDragImage(place, 0, 0)
    event.dataTransfer?.setData('text/plain', '')
  })
  document.addEventListener('dragover', event => {
    if (dragged) mark(placeOf(event.target))
  })
  document.addEventListener('drop', event => {
    const place = dragged && placeOf(event.target)
    const itp = itpById()
    // Checked at the drop, since the plan may have been locked while the drag was under way.
    if (!place || !itp || !isEditable(itp)) return
    itp.rows = dropped(itp.rows, place)
    commit(itp)
  })
  // The browser sends this after a drop and after a cancelled drag alike, so one cleanup serves
  // both.
  document.addEventListener('dragend', () => {
    dragged = undefined
    mark(null)
  })
}
