// From a rejected weld to its NCR.
import { db } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { html } from '../../page/html.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weldDrawerExtras } from '../../welding/window/weld-form.ts'
import { editNcr, placeOf } from './ncrs.ts'

/**
 * One "Reject" among these results is enough; a weld without exams is judged by the other three.
 */
const isRejected = ({ fitUp, visual, ndeResult, exams = [] }: WeldRecord): boolean =>
  [fitUp, visual, ndeResult, ...exams.map(({ result }) => result)].includes('Reject')

/**
 * Button and action meet through the name "weld-ncr", and the button carries only the weld's id.
 */
export function installWeldNcr(): void {
  weldDrawerExtras.add(
    (weld, isNew) =>
      !isNew &&
      isRejected(weld) &&
      html`<div class="wide"><button type="button" class="button small" data-act="weld-ncr" data-id="${weld.id}">Raise NCR</button></div>`,
  )
  EXT.actions['weld-ncr'] = ({ dataset }) => {
    // Looked up at the click, so the NCR starts from the weld's current number; an unknown id
    // opens nothing.
    const weld = db.welds.find(({ id }) => id === dataset.id)
    return weld && editNcr(undefined, { weldNo: weld.weldNo, location: placeOf(weld) })
  }
}
