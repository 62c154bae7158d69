// The fields of the shown sheet, while no joint is selected. They count as one types.
import { askConfirm } from '../../../base/page/dialogs.ts'
import { ACTIONS, INPUTS } from '../../../base/page/events.ts'
import { field } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { shown } from './frame.ts'
import { keyList } from './keys.ts'
import { editProject, editSheet, project } from './open-project.ts'
import { currentSheet } from './selection.ts'

/** What the sheet takes from each field. */
const TAKEN: Record<string, (text: string, isTicked: boolean) => Partial<WeldMapDrawing>> = {
  // A sheet has a number.
  number: text => (text ? { number: text } : {}),
  // Unlike the number, this and the other plain fields accept empty text, so clearing one stores
  // '' over the old value.
  rev: text => ({ rev: text }),
  sheetLabel: text => ({ sheetLabel: text }),
  line: text => ({ line: text }),
  system: text => ({ system: text }),
  material: text => ({ material: text }),
  // One name for each line. The empty array makes flatMap drop blank lines: 'A', a blank line and
  // ' B ' become ['A', 'B'].
  spools: text => ({ spools: text.split('\n').flatMap(name => name.trim() || []) }),
  // A checkbox has the same value whether ticked or not, so only the tick counts.
  excluded: (_, isTicked) => ({ excluded: isTicked }),
}

/**
 * Needs an open project. The name of each input has to be a key of TAKEN, because the input
 * handler looks up there what to change.
 */
export function sheetPanel(sheet: WeldMapDrawing): Html {
  // A sheet may lack lineBySize and spools; without these defaults, Object.values and join below
  // would throw.
  const { id, number, rev, sheetLabel, line, lineBySize = {}, system, material, spools = [], excluded } = sheet
  const { settings } = project!
  // The hint is only a placeholder: a project-wide system or material shows in the empty field
  // without being stored in the sheet.
  const text = (name: string, value = '', hint = '') =>
    html`<input data-input="sheet" name="${name}" value="${value}" placeholder="${hint}" autocomplete="off" spellcheck="false">`
  return html`<div class="panel" id="sheet-facts-${id}" data-id="${id}">
    <h2>Drawing</h2>
    <div class="fields">
      ${field('Drawing number', text('number', number), true)}
      ${field('Rev', text('rev', rev))}${field('Sheet', text('sheetLabel', sheetLabel))}
      ${field('Line number (when not read from the drawing)', text('line', line, Object.values(lineBySize).join(', ')), true)}
      ${field('System', text('system', system, settings.system))}${field('Material', text('material', material, settings.material))}
      ${field(
        'Spools on sheet (one per line)',
        html`<textarea data-input="sheet" name="spools" rows="3">${spools.join('\n')}</textarea>`,
        true,
      )}
      <label class="tick wide"><input type="checkbox" data-input="sheet" name="excluded" ${excluded && html`checked`}>Leave this sheet out of the package</label>
    </div>
    <div class="buttons"><button class="button small danger" data-act="remove-sheet" data-id="${id}">Remove sheet</button></div>
    <p class="muted">Select a joint on the drawing to edit it. Use <b>Add joints</b> to click in joints the engine missed (or on a scanned sheet).</p>
    ${keyList()}
  </div>`
}

async function removeSheet(id: string): Promise<void> {
  const sheet = project?.drawings.find(one => one.id === id)
  // An unknown id or a refused question changes nothing.
  if (!sheet || !(await askConfirm(`Remove ${sheet.number} from this project?`))) return
  editProject(state => {
    // By id, not by position, as the list may have changed while the question was open.
    state.drawings = state.drawings.filter(one => one.id !== id)
  })
  // Otherwise these would go on naming a sheet, and perhaps a joint, that no longer exists.
  Object.assign(shown, { sheet: '', joint: '' })
}

export function installSheetPanel(): void {
  INPUTS.sheet = ({ name, value, checked }) => {
    const sheet = currentSheet()
    // Merges only what the TAKEN entry returns: an emptied number gives {}, so the old one stays.
    if (sheet) editSheet(sheet.id, edited => void Object.assign(edited, TAKEN[name]!(value.trim(), checked)), name)
  }
  ACTIONS['remove-sheet'] = ({ dataset }) => removeSheet(dataset.id!)
}
