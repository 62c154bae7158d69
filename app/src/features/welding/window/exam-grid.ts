// Additional examinations of a weld, each with its own result. The grid edits a draft,
// which becomes the weld's only when the weld is saved.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { $, part } from '../../../base/page/dom.ts'
import { inputType, options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { icon } from '../../../base/page/icons.ts'
import { noteTyping, patch } from '../../../base/page/patch.ts'
import { EXAM_METHODS } from '../../../trade/nde-methods.ts'
import type { ExamEntry, WeldRecord } from '../common/records.ts'

const EXAM_RESULTS = [['', 'pending'], 'Accept', 'Reject', 'Repaired - Accept'] as const

const asText = (exam: ExamEntry): string => JSON.stringify(exam)

/** Added with one click; the rest through "other method". */
const COMMON = ['PT', 'MT', 'PMI', 'HT']

export function examEditor(weld: WeldRecord, lotMethod: string): Html {
  keepDraft(weld)
  return html`<h3>Additional NDE</h3>
    <p class="wide muted">PT, MT, PMI, hardness, PWHT or a second volumetric method — each with its own result. The lot's random ${lotMethod} stays in the fields above.</p>
    <div class="wide" id="examRows">${examRows()}</div>
    <div class="wide buttons">${COMMON.map(
      method =>
        html`<button type="button" class="button small" data-act="ex-add" data-v="${method}">+ ${method}</button>`,
    )}<button type="button" class="button small" data-act="ex-add" data-v="UT">+ other method</button></div>`
}

/** The examinations as edited, and those that the weld had when the editing began. */
let draft: { weldId: string; list: ExamEntry[]; known: Set<string>; touched: boolean } | undefined

export const dropExamDraft = (): void => {
  draft = undefined
}

/** A draft that nobody touched follows the record, to which a report may add an examination meanwhile. */
function keepDraft(weld: WeldRecord): void {
  if (draft?.weldId === weld.id && draft.touched) return
  const exams = weld.exams ?? []
  draft = {
    weldId: weld.id,
    list: exams.map(exam => ({ ...exam })),
    known: new Set(exams.map(asText)),
    touched: false,
  }
}

function examRows(): Html | '' {
  const list = draft?.list ?? []
  if (list.length === 0) return ''
  return html`<div class="table-box"><table class="grid">
    <thead><tr><th>Method</th><th>Result</th><th>Report no.</th><th>Date</th><th><span class="unseen">Report and removal</span></th></tr></thead>
    <tbody>${list.map(
      (exam, at) => html`<tr>
        <td><select data-input="exam" data-exam="${at}" data-k="method" aria-label="Method">${options(EXAM_METHODS, exam.method)}</select></td>
        <td><select data-input="exam" data-exam="${at}" data-k="result" aria-label="Result">${options(EXAM_RESULTS, exam.result)}</select></td>
        <td><input data-input="exam" data-exam="${at}" data-k="report" value="${exam.report}" placeholder="Report no." aria-label="Report number"></td>
        <td><input ${inputType('date')} data-input="exam" data-exam="${at}" data-k="date" value="${exam.date}" aria-label="Date"></td>
        <td>${
          exam.doc &&
          html`<button type="button" class="button small quiet only-icon" data-act="open-doc" data-doc="${exam.doc}" title="Open report">${icon('document')}</button>`
        }${removeButton('ex-del', html`data-i="${at}"`)}</td>
      </tr>`,
    )}</tbody></table></div>`
}

function redrawRows(): void {
  const place = $('#examRows')
  if (place) patch(place, html`${examRows()}`)
}

/** The draft as the weld's examinations, with those that the record gained since the drawer was opened. */
export function takeExams(weld: WeldRecord): ExamEntry[] | undefined {
  const edited = draft
  dropExamDraft()
  if (!edited?.touched) return undefined
  const exams = weld.exams ?? []
  const stored = new Set(exams.map(asText))
  const gained = exams.filter(exam => !edited.known.has(asText(exam)))
  // A line as the user found it, which the record no longer has: a report has changed it meanwhile.
  const isOutdated = (exam: ExamEntry) => edited.known.has(asText(exam)) && !stored.has(asText(exam))
  return [...edited.list.filter(exam => exam.method && !isOutdated(exam)), ...gained]
}

export function installExams(): void {
  const change = (edit: (list: ExamEntry[]) => void) => {
    if (!draft) return
    edit(draft.list)
    draft.touched = true
    noteTyping(part('examRows'))
    redrawRows()
  }
  EXT.actions['ex-add'] = button => {
    const method = button.dataset.v ?? ''
    change(list => list.push({ method, result: '', report: '', date: '' }))
    $(`#examRows tr:last-child [data-k="${COMMON.includes(method) ? 'result' : 'method'}"]`)?.focus()
  }
  EXT.actions['ex-del'] = button => change(list => list.splice(Number(button.dataset.i), 1))
  EXT.inputs.exam = field => {
    const exam = draft?.list[Number(field.dataset.exam)]
    if (!exam || !draft) return
    Object.assign(exam, { [field.dataset.k ?? '']: field.value })
    draft.touched = true
  }
}
