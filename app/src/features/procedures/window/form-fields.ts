// Fields of a paper's form. Each is bound to its place in the record, which it changes as one types,
// and says what is wrong with it.
import { readAt } from '../../../base/kernel/common/field-path.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { type Choice, datalist, inputType, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { FILLERS } from '../../../trade/fillers.ts'
import { STEELS } from '../../../trade/steels.ts'
import type { Problem } from '../common/problems.ts'

interface FieldOptions {
  /** Stands behind the label: "(in)". */
  unit?: string
  hint?: string
  /** Id of the datalist that it suggests from. */
  list?: string
  type?: 'date' | 'textarea'
  choices?: readonly Choice[]
  /** Shown in place of what is stored. */
  value?: string
  wide?: boolean
  /** What follows from the value, shown under it. */
  derived?: Value
}

export interface Form {
  /** A field, by its path in the record. */
  entry: (path: string, label: string, given?: FieldOptions) => Html
  /** The control alone, as in the cell of a table. */
  control: (path: string, label: string, given?: FieldOptions) => Html
  /** A step of the form, which folds; what it holds stands beside its heading. */
  step: (title: string, summary: Value, content: Value, note?: string) => Html
}

/** Yes and no are stored as true and false. */
export const FLAGS = new Set(['toughness', 'singlePassOver12', 'multiple', 'swps.listed', 'swps.accepted'])

export function formOf(record: object, problems: readonly Problem[]): Form {
  let steps = 0
  /** Fields with a problem since the last step. */
  let marked = 0
  const problemOf = (path: string) => problems.find(({ field }) => field === path)?.text

  const control: Form['control'] = (path, label, { hint, list, type, choices, value = textAt(record, path) } = {}) => {
    const problem = problemOf(path)
    if (problem) marked++
    const bound = html`data-input="paper" data-path="${path}" aria-label="${label}" ${
      problem && html`aria-invalid="true" class="needs-value"`
    }`
    if (choices) return html`<select ${bound}>${options(choices, value)}</select>`
    if (type === 'textarea') return html`<textarea ${bound} rows="3">${value}</textarea>`
    return html`<input ${bound} ${inputType(type)} value="${value}" autocomplete="off" spellcheck="false" ${
      hint && html`placeholder="${hint}"`
    } ${list && html`list="${list}"`}>`
  }

  return {
    control,
    entry(path, label, given = {}) {
      const problem = problemOf(path)
      return html`<label class="field${given.wide && ' wide'}"><span>${label}${given.unit && ` (${given.unit})`}</span>
        ${control(path, label, given)}
        ${problem ? html`<small class="problem">${problem}</small>` : given.derived && html`<small>${given.derived}</small>`}</label>`
    },
    step(title, summary, content, note) {
      steps++
      const problems = marked
      marked = 0
      // What is filled in is folded away behind its summary. Later on the user's choice holds.
      const isOpen = steps === 1 || !summary || problems > 0
      return html`<details class="form-section" ${isOpen && html`open`}><summary><b role="heading" aria-level="2">${steps}. ${title}</b>
          <span class="muted" title="${summary}">${summary}</span>${problems > 0 && html`<span class="count-dot high" title="${plural(problems, 'problem')}">${problems}</span>`}</summary>
        ${note && html`<p class="muted">${note}</p>`}${content}</details>`
    },
  }
}

function textAt(record: object, path: string): string {
  const stored = readAt(record, path)
  return stored === true ? 'yes' : stored ? String(stored) : ''
}

export const fields = (...entries: Value[]): Html => html`<div class="fields">${entries}</div>`

/** What the fields suggest that do not depend on the project. */
export const libraryLists = (): Html =>
  html`${datalist(
    'materials',
    STEELS.map(({ spec, form, p }) => [spec, `${form} · P-No ${p || '—'}`]),
  )}${[...new Set(FILLERS.flatMap(({ procs }) => procs))].map(process =>
    datalist(
      `fillers-${process}`,
      FILLERS.filter(({ procs }) => procs.includes(process)).map(({ cls, sfa, f, a }) => [
        cls,
        `SFA ${sfa} · F-No ${f} · A-No ${a}`,
      ]),
    ),
  )}`
