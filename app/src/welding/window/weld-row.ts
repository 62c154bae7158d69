// One weld as a row of the weld log.
import { proj } from '../../kernel/window/database.ts'
import { flagsFor, worst } from '../../kernel/window/flags.ts'
import { type Html, html } from '../../page/html.ts'
import { ndeRule } from '../common/nde-rules.ts'
import type { ExamEntry, WeldRecord } from '../common/records.ts'
import { isReject } from '../common/results.ts'
import { showSize } from './size-unit.ts'
import { ui } from './ui.ts'

/**
 * The position is the tier stored in the weld, so the order must not change.
 */
const TIERS = ['random', 'progressive 1', 'progressive 2', '100% lot']

/**
 * A missing tier reads as tier 0, random; a number beyond the list gives an empty text.
 */
export const tierName = (tier: number | undefined): string => TIERS[tier ?? 0] ?? ''

/**
 * The row's class combines up to three marks, as a weld can be open, picked and reached by the
 * arrow keys at once; those that do not apply are `false` and are filtered out. Ranges picked with
 * Shift read the ids from `data-id`. The first cell has its own action, so that ticking a weld
 * does not have to open it.
 */
export function weldRow(weld: WeldRecord): Html {
  const marks = [weld.id === ui.drawerWeld && 'open', ui.sel.has(weld.id) && 'picked', weld.id === ui.at && 'at']
  return html`<tr id="weld-${weld.id}" class="${marks.filter(Boolean).join(' ')}" data-act="open-weld" data-id="${weld.id}">
    <td data-act="pick-weld"><input type="checkbox" data-pick="${weld.id}" aria-label="Select weld ${weld.weldNo}" ${
      ui.sel.has(weld.id) && html`checked`
    }></td>
    <td>${flagDot(weld)}${weld.hold && html` <span class="tag">HOLD</span>`}</td>
    <td><b>${weld.weldNo}</b></td>
    <td class="c-dwg">${weld.drawing}</td>
    <td class="c-sht">${weld.sheet}</td>
    <td class="c-sys">${weld.system}</td>
    <td class="c-spool">${weld.spool}</td>
    <td class="c-cls">${weld.lineClass}</td>
    <td class="c-joint">${weld.jointType}</td>
    <td class="c-size number">${showSize(weld)}</td>
    <td class="c-thk number">${weld.thk}</td>
    <td class="c-heats" title="Heat 1 (pipe) / heat 2 (fitting)">${[weld.heat1, weld.heat2].filter(Boolean).join(' / ')}</td>
    <td class="c-wps">${weld.wps}</td>
    <td class="c-welder">${weld.welders}</td>
    <td class="c-date day">${weld.weldDate}</td>
    <td class="c-vis">${weld.visual && html`<span class="tag ${weld.visual === 'Reject' ? 'bad' : 'good'}">${weld.visual}</span>`}</td>
    <td class="c-nde">${selection(weld)}</td>
    <td class="c-res">${result(weld)}${(weld.exams ?? []).map(examTag)}</td>
    <td class="c-rep">${weld.ndeReport}</td>
  </tr>`
}

function flagDot(weld: WeldRecord): Html | '' {
  // Flags of severity "info" neither show a dot nor count in it. Two high flags and one info flag
  // give a dot with the number 2, and its tooltip has one message per line.
  const serious = flagsFor(weld.id).filter(flag => flag.severity !== 'info')
  if (serious.length === 0) return ''
  const messages = serious.map(flag => flag.message).join('\n')
  return html`<span class="count-dot ${worst(serious)}" title="${messages}">${serious.length}</span>`
}

/**
 * The two parts are independent: a weld that was selected and has a result keeps its method and
 * tier beside the "No NDE" tag after it is excluded. The lot's method is shown only when a
 * joint-type rule decides and the weld is not selected yet. A selected weld without a method reads
 * as RT.
 */
function selection(weld: WeldRecord): Html {
  const rule = ndeRule(proj(), weld)
  return html`${weld.ndeSelected && html`${weld.ndeMethod || 'RT'} <span class="muted">${tierName(weld.ndeTier)}</span> `}${
    rule.excluded
      ? html`<span class="tag" title="${rule.reason}">No NDE</span>`
      : rule.source === 'joint' &&
        !weld.ndeSelected &&
        html`<span class="muted" title="Joint-type rule">${rule.method} lot</span>`
  }`
}

/**
 * A result is shown even if the weld is no longer selected; "pending" needs a selection. The space
 * at the end separates the tag from those of the additional examinations.
 */
function result(weld: WeldRecord): Html | '' {
  if (weld.ndeResult) return html`<span class="tag ${isReject(weld) ? 'bad' : 'good'}">${weld.ndeResult}</span> `
  return weld.ndeSelected ? html`<span class="muted">pending</span> ` : ''
}

function examTag(exam: ExamEntry): Html {
  // Empty parts are filtered out, so that the tooltip has no stray separators.
  const details = [exam.method, exam.result || 'pending', exam.report, exam.date].filter(Boolean).join(' · ')
  // No result gives "…" without a colour, "Reject" a red mark, and any other result counts as
  // good.
  const [mark, state] = !exam.result ? ['…', ''] : exam.result === 'Reject' ? ['✕', 'bad'] : ['✓', 'good']
  return html`<span class="tag ${state}" title="${details}">${exam.method} ${mark}</span> `
}
