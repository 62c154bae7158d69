// From a rejected weld to its NCR, and from any weld to those that it has.
import { db, mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { openRejects } from '../../welding/common/results.ts'
import { concession } from '../../welding/window/weld-flags.ts'
import { weldDrawerExtras } from '../../welding/window/weld-form.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { concessions } from '../common/concessions.ts'
import { isNamedIn, isNumberIn } from '../common/ncr-welds.ts'
import type { NcrRecord } from '../common/ncrs.ts'
import { editNcr, placeOf } from './ncrs.ts'

/** "RT rejected, report RT-1187", a line for each rejection that nobody has repaired yet. */
function rejections(weld: WeldRecord): string[] {
  const { fitUp, fitUpReason, visual, visualReason } = weld
  // Fit-up, visual inspection and tests are brought into one shape, so that a single rule below
  // can word them. A test with a report and readings gets "report RT-1187: " followed by the
  // readings; with neither, the text is empty.
  const found = [
    { what: 'Fit-up', result: fitUp, more: fitUpReason },
    { what: 'Visual inspection', result: visual, more: visualReason },
    ...openRejects(weld).map(({ method, result, report, readings }) => ({
      what: method || 'NDE',
      result,
      more: [report && `report ${report}`, readings].filter(Boolean).join(': '),
    })),
  ]
  // Fit-up and visual inspection are listed above whatever their result, so the accepted ones drop
  // out here. Without a reason the line is just "Fit-up rejected", with no comma.
  return found.flatMap(({ what, result, more }) =>
    result === 'Reject' ? [`${what} rejected${more ? `, ${more}` : ''}`] : [],
  )
}

/** Each drawing may have a weld 4. */
const ncrsOf = (weld: WeldRecord): NcrRecord[] =>
  mine('ncrs').filter(ncr => isNumberIn(ncr)(weld) && (!weld.drawing || isNamedIn(ncr.location, weld.drawing)))

export function installWeldNcr(): void {
  // The function that concessions builds from all NCRs and welds is kept under one key, and then
  // asked about a single weld and exam.
  concession.extend(
    () => (weld, exam) => memoData('concessions', () => concessions(mine('ncrs'), pWelds()))(weld, exam),
  )
  weldDrawerExtras.add((weld, isNew) => {
    // A new weld is not stored yet: its button would find nothing in db.welds, and its number
    // might match NCRs of another weld.
    const [ncrs, isRejected] = isNew ? [[], false] : [ncrsOf(weld), rejections(weld).length > 0]
    return (
      (isRejected || ncrs.length > 0) &&
      html`<div class="wide buttons">
        ${ncrs.map(({ id, ref, status }) => html`<button type="button" class="button small" data-act="weld-ncr" data-ncr="${id}">${ref} · ${status}</button>`)}
        ${isRejected && html`<button type="button" class="button small" data-act="weld-ncr" data-id="${weld.id}">Raise NCR</button>`}
      </div>`
    )
  })
  // One action serves both buttons: data-ncr opens that NCR, data-id raises one for the weld.
  EXT.actions['weld-ncr'] = ({ dataset }) => {
    if (dataset.ncr) return editNcr(dataset.ncr)
    const weld = db.welds.find(({ id }) => id === dataset.id)
    // A weld deleted meanwhile opens nothing. The description alone satisfies checkNcr, so no
    // title is proposed.
    return (
      weld &&
      editNcr(undefined, { weldNo: weld.weldNo, location: placeOf(weld), description: rejections(weld).join('\n') })
    )
  }
}
