// What an import changes, line by line: first where it replaces a result or a welder that the log has now.
import { chips } from '../../page/chips.ts'
import { type Html, html, type Value } from '../../page/html.ts'
import type { ImportLine } from '../common/import-trial.ts'
import type { ImportKind } from './import-kinds.ts'
import { type RowColumn, reviewRows } from './review-card.ts'
import { whatStands } from './what-stands.ts'

/** Lines with one thing in common, behind a chip of their own. */
export interface LineGroup {
  key: string
  label: string
  lines: ImportLine[]
  /** The fields that differ in any of them. */
  fields: string[]
}

/** The fields of which the user is told, by their keys. */
export const labelsOf = ({ fields, others = {} }: ImportKind): Record<string, string> => ({
  ...Object.fromEntries(fields.filter(({ key }) => !key.startsWith('x_')).map(({ key, label }) => [key, label])),
  ...others,
})

export function lineGroups(kind: ImportKind, lines: readonly ImportLine[]): LineGroup[] {
  const labels = labelsOf(kind)
  const order = [...new Set([...kind.watched, ...Object.keys(labels)])]
  const replaced = new Map(lines.map(line => [line, line.differs.filter(key => isReplaced(line, key))]))
  const isEmptied = ({ differs, after }: ImportLine) => differs.some(key => !after[key])
  const tests: [key: string, label: string, isOne: (line: ImportLine) => boolean][] = [
    ...order.map((key): (typeof tests)[number] => [key, labels[key]!, line => replaced.get(line)!.includes(key)]),
    ['?', 'Not understood', ({ unread }) => Object.keys(unread).length > 0],
    ['-', 'Emptied', line => line.before !== undefined && isEmptied(line)],
    ['+', 'Filled in', line => line.before !== undefined && replaced.get(line)!.length === 0],
    ['new', 'New', ({ before }) => !before],
  ]
  const groups = tests.map(([key, label, isOne]) => ({ key, label, lines: lines.filter(isOne) }))
  const found = groups.filter(group => group.lines.length > 0)
  // Each line stands where the first thing to be said of it does.
  const all = { key: '', label: 'All', lines: [...new Set(found.flatMap(group => group.lines))] }
  return [all, ...found].map(group => {
    const differing = new Set(group.lines.flatMap(({ differs, unread }) => [...differs, ...Object.keys(unread)]))
    const fields = order.filter(key => differing.has(key) && !kind.names.includes(key))
    return { ...group, fields: [...new Set([group.key, ...fields])].filter(key => fields.includes(key)) }
  })
}

/** One more examination replaces none. */
const isReplaced = ({ before, after }: ImportLine, key: string): boolean =>
  Boolean(before?.[key]) && !(key === 'exams' && after[key]!.startsWith(before![key]!))

export function changedLines(at: number, kind: ImportKind, groups: readonly LineGroup[], shown: LineGroup): Html {
  const labels = labelsOf(kind)
  const columns = [...kind.names, ...shown.fields].map(
    (key): RowColumn<ImportLine> => ({
      label: labels[key]!,
      cell: line => cellOf(line, key, kind.names.includes(key)),
    }),
  )
  return html`${chips(
    'import-group',
    shown.key,
    groups.map(({ key, label, lines }) => [key, label, lines.length]),
  )}
    ${reviewRows(at, 'Changes', shown.lines, columns)}`
}

function cellOf({ before, after, differs, unread }: ImportLine, key: string, isName: boolean): Value {
  const value = after[key] ?? ''
  const text = isName ? html`<b>${value}</b>` : value
  const doubt = unread[key] && html`<span class="tag high" title="This could not be understood">${unread[key]}</span> `
  if (!before) return html`${doubt}${text}`
  if (!differs.includes(key)) return html`${doubt}${isName ? text : html`<span class="muted">${value}</span>`}`
  return html`${doubt}${value ? text : html`<span class="bad-value">blank</span>`} ${whatStands({ before, after }, key, value)}`
}
