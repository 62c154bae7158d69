// A sheet that is in the package twice, since its later revision was added: one click puts that in place of the first.
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { keepNewest, type SheetTwice, sheetsTwice } from '../common/revised-sheets.ts'
import { shown } from './frame.ts'
import { editProject, inWork, project } from './open-project.ts'

/**
 * Keyed by the drawings array itself, so the search runs once per array however often the notes
 * are drawn. Another array is searched anew; one changed in place would still be answered with its
 * old pairs.
 */
const known = new WeakMap<readonly WeldMapDrawing[], SheetTwice[]>()

/**
 * Needs an open project.
 */
function twice(): SheetTwice[] {
  const { drawings } = project!
  const found = known.get(drawings) ?? sheetsTwice({ drawings })
  known.set(drawings, found)
  return found
}

/** Above the drawing of such a sheet. */
export function sheetTwiceNote(sheet: WeldMapDrawing): Html | undefined {
  // Matched by identity: the sheet has to be the very object that stands in the pair, not a copy
  // of it.
  const pair = twice().find(one => one.includes(sheet))
  if (!pair) return undefined
  // Revisions 0 and 1 read ", as revision 0 and 1". Two equal ones, or two blank ones that both
  // become the dash, tell the sheets apart for nobody and are left out.
  const [first, again] = pair.map(({ rev }) => rev || '–')
  const revisions = first === again ? '' : `, as revision ${first} and ${again}`
  // Both sheets of a pair offer the id of the first, since that is the one keep() looks for.
  return html`<p class="note warn">This sheet is in the package twice${revisions}: its welds would be there twice. ${button('Keep the newest', pair[0].id)}</p>`
}

/** Their numbers, in short; empty when there are none. */
export const namesTwice = (): string => inShort(twice().map(([{ number }]) => number))

/** Above what leaves the builder. */
export function packageTwiceNote(): Html | undefined {
  const names = namesTwice()
  if (!names) return undefined
  return html`<p class="note warn between">In the package twice, with all welds: ${names}. ${button('Keep the newest')}</p>`
}

/**
 * Without an id the button stands for all pairs.
 */
const button = (label: string, id = ''): Html =>
  html`<button class="button small" data-act="keep-newest" data-id="${id}" title="What you entered on its joints stays">${label}</button>`

/**
 * All pairs are replaced in one edit.
 */
function keep(id = ''): void {
  const pairs = twice().filter(([first]) => !id || first.id === id)
  if (pairs.length === 0) return
  // One sheet still in work holds back the whole click, before anything is changed.
  if (pairs.flat().some(sheet => inWork.has(sheet.id))) return toast('Wait a moment: the sheet is being read')
  editProject(edited => {
    for (const pair of pairs) keepNewest(edited, pair)
  })
  if (id) Object.assign(shown, { sheet: id, joint: '' })
  toast(`${plural(pairs.length, 'sheet')} replaced — Ctrl+Z to undo`)
}

export function installRevisedSheets(): void {
  ACTIONS['keep-newest'] = ({ dataset }) => keep(dataset.id)
}
