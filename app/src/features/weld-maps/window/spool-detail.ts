// The picked spool: its welds, and what it needs of the material on its sheets. Where a sheet holds several spools,
// somebody has to say what belongs to which.

import { INPUTS } from '../../../base/page/events.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import type { Spool } from '../common/spools.ts'
import { editSheet, inWork, project } from './open-project.ts'

/** `holding` are the names of the spools on each sheet, by its id. */
export function spoolDetail(chosen: Spool, holding: ReadonlyMap<string, string[]>): Html {
  const { spool, system, line, material, rows, drawingIds } = chosen
  // Both assertions are preconditions: a project is open, and each id in `drawingIds` is found in
  // it. An id without a sheet would put undefined into the list, and `materialsOf` would throw on
  // taking it apart.
  const sheets = drawingIds.map(id => project!.drawings.find(sheet => sheet.id === id)!)
  return html`<h2>${spool}</h2><p class="muted">${[system, line, material].filter(Boolean).join(' · ')}</p>
    <div class="table-box between"><table><thead>${headings('Weld', 'Client ID', 'Size', 'Shop / field', 'Drawing')}</thead>
    <tbody>${rows.map(
      ({ id, weldNo, clientId, size, shopField, drawing }) =>
        html`<tr data-act="show-joint" data-id="${id}" tabindex="0">${cells(html`<b>${weldNo}</b>`, clientId, size && `${fmtNps(size)}"`, shopField, drawing)}</tr>`,
    )}</tbody></table></div>
    ${sheets.map(sheet => materialsOf(sheet, holding.get(sheet.id) ?? []))}`
}

/**
 * A label given as false yields false in place of a heading cell, so a caller can leave out a
 * column by a condition. Its rows must then leave out the same cell.
 */
const headings = (...labels: (string | false)[]): Html =>
  html`<tr>${labels.map(label => label && html`<th>${label}</th>`)}</tr>`

const cells = (...values: Value[]): Html => html`${values.map(value => html`<td>${value}</td>`)}`

/**
 * `bom` has three states here: missing shows just the button for reading, an empty array says that
 * nothing could be read, and a filled one gives the table. `cuts` has two, since a missing list is
 * taken as empty.
 */
function materialsOf(sheet: WeldMapDrawing, spools: string[]): Html {
  const { id, number, bom, cuts = [] } = sheet
  const isShared = spools.length > 1
  const read = (label: string) =>
    html`<button class="button small" data-act="read-materials" data-id="${id}" data-once ${inWork.has(id) && html`disabled`}>${label}</button>`
  const heading = html`<h3>${number} — bill of materials ${isShared && html`<span class="tag warn">sheet holds ${spools.length} spools: assign each item</span>`}</h3>`
  if (!bom) return html`${heading}<p>Not read yet. ${read('Read the bill of materials')}</p>`
  // The list name travels as the name of the select and comes back in `installAssigning` as the
  // property to write, so it has to be a key of the sheet. Without sharing this gives false, in
  // step with the heading.
  const choice = (list: 'bomSpool' | 'cutSpool', item: string) =>
    isShared && html`<td>${spoolChoice(sheet, list, item, spools)}</td>`
  return html`${heading}
    ${
      bom.length > 0
        ? html`<div class="table-box between"><table><thead>${headings('Mark', 'Size', 'Qty', 'Description', isShared && 'Spool')}</thead><tbody>${bom.map(
            ({ mark, size, qty, desc, pipe }) =>
              html`<tr>${cells(mark, size, qty)}<td class="wrap">${desc}${pipe && html` <small class="muted">pipe</small>`}</td>${choice('bomSpool', mark)}</tr>`,
          )}</tbody></table></div>`
        : html`<p>No bill of materials could be read on this sheet. The cut sheet leaves material to be written in.</p>`
    }
    ${
      cuts.length > 0
        ? html`<h3>Cut pieces read from the sheet</h3>
          <div class="table-box between"><table><thead>${headings('Piece', 'Size', 'Length', isShared && 'Spool')}</thead><tbody>${cuts.map(
            ({ piece, size, length, check }) =>
              html`<tr>${cells(piece, size, check ? `${length} (check)` : length)}${choice('cutSpool', piece)}</tr>`,
          )}</tbody></table></div>`
        : html`<p class="muted">No cut-piece list on this sheet: the cut sheet lists the pipe items with a cut length to fill in.</p>`
    }
    <div class="buttons between">${read('Read again')}</div>`
}

function spoolChoice(sheet: WeldMapDrawing, list: 'bomSpool' | 'cutSpool', item: string, spools: string[]): Html {
  // A stored name that is not among the sheet's spools, say SP-004 where SP-001 and SP-002 are
  // left, shows as not assigned; drawing does not change what is stored. The key is the mark or
  // piece, so two rows with the same mark share one assignment.
  const assigned = sheet[list]?.[item] ?? ''
  return html`<select data-input="assign-spool" name="${list}" data-sheet="${sheet.id}" data-item="${item}" aria-label="Spool of ${item}">${options(
    [['', 'Not assigned (shows on every spool)'], ...spools],
    spools.includes(assigned) ? assigned : '',
  )}</select>`
}

export function installAssigning(): void {
  INPUTS['assign-spool'] = ({ name, value, dataset }) =>
    editSheet(dataset.sheet!, sheet => {
      const list = name as 'bomSpool' | 'cutSpool'
      // Takes the item out of a copy first, so that choosing the empty option removes its key
      // instead of storing an empty name: { 1: 'SP-002', 2: 'SP-001' } with item 1 set to ''
      // becomes { 2: 'SP-001' }.
      const { [dataset.item!]: _, ...others } = sheet[list] ?? {}
      sheet[list] = value ? { ...others, [dataset.item!]: value } : others
    })
}
