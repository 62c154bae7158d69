// What an import changes, line by line: first where it replaces a result or a welder that the log has now.
import { chips } from '../../../base/page/chips.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { LIMIT, lengthLabel } from '../../welding/window/size-unit.ts'
import type { ImportLine } from '../common/import-trial.ts'
import type { ImportKind } from './import-kinds.ts'
import { type RowColumn, reviewRows } from './review-card.ts'
import { whatStands } from './what-stands.ts'

/** Lines with one thing in common, behind a chip of their own. */
export interface LineGroup {
  key: string
  label: string
  lines: readonly ImportLine[]
  /** The fields that differ in any of them. */
  fields: string[]
}

const WALLS: ReadonlySet<string> = new Set(['thk', 'thkMin', 'thkMax', 'minThk', 'maxThk'])

/** The fields of which the user is told, by their keys. */
export const labelsOf = ({ fields, others = {} }: ImportKind): Record<string, string> => ({
  ...Object.fromEntries(
    fields
      .filter(({ key }) => !key.startsWith('x_'))
      .map(({ key, label }) => [key, WALLS.has(key) ? lengthLabel(label) : label]),
  ),
  ...others,
})

const ANOTHER = 'Another weld?'

/** The other groups whose label is no field's. */
const OTHERS: [label: string, isOne: (line: ImportLine, replaced: readonly string[]) => boolean][] = [
  ['Not understood', ({ unread }) => Object.keys(unread).length > 0],
  ['Emptied', ({ before, after, differs }) => before !== undefined && differs.some(key => !after[key])],
  ['Filled in', ({ before, differs }, replaced) => before !== undefined && differs.length > replaced.length],
  ['New', ({ before }) => !before],
]

/** First all lines, in the order of the groups behind them: each where the first thing to be said of it stands. */
export function lineGroups(kind: ImportKind, lines: readonly ImportLine[]): LineGroup[] {
  const labels = labelsOf(kind)
  const order = [...new Set([...kind.watched, ...Object.keys(labels)])]
  const keys = [ANOTHER, ...order, ...OTHERS.map(([label]) => label)]
  const groups = new Map(keys.map(key => [key, [] as ImportLine[]]))
  for (const line of lines) {
    if (line.isUnsure) groups.get(ANOTHER)!.push(line)
    const replaced = line.differs.filter(key => isReplaced(line, key))
    const others = OTHERS.filter(([, isOne]) => isOne(line, replaced)).map(([label]) => label)
    for (const key of [...replaced, ...others]) groups.get(key)!.push(line)
  }
  const found = [...groups].filter(([, ofGroup]) => ofGroup.length > 0)
  const all = ['', [...new Set(found.flatMap(([, ofGroup]) => ofGroup))]] as const
  return [all, ...found].map(([key, ofGroup]) => {
    const differing = new Set(ofGroup.flatMap(({ differs, unread }) => [...differs, ...Object.keys(unread)]))
    const fields = order.filter(field => differing.has(field) && !kind.names.includes(field))
    return {
      ...{ key, label: key ? (labels[key] ?? key) : 'All', lines: ofGroup },
      // What the group is about stands first.
      fields: fields.toSorted((a, b) => Number(b === key) - Number(a === key)),
    }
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
      cell: line => cellOf(WALLS.has(key) ? inUnitOfUser(line, key) : line, key, kind.names.includes(key)),
    }),
  )
  return html`${chips(
    'import-group',
    shown.key,
    groups.map(({ key, label, lines }) => [key, label, lines.length]),
  )}
    ${reviewRows(at, 'Changes', shown.lines, columns)}`
}

/** Whoever has walls in millimetres compares them with his log. */
function inUnitOfUser(line: ImportLine, key: string): ImportLine {
  const { before, after } = line
  const shown = { [key]: LIMIT.show(after[key]) }
  return { ...line, after: { ...after, ...shown }, before: before && { ...before, [key]: LIMIT.show(before[key]) } }
}

function cellOf({ before, after, differs, unread }: ImportLine, key: string, isName: boolean): Value {
  const value = after[key] ?? ''
  const text = isName ? html`<b>${value}</b>` : value
  const doubt = unread[key] && html`<span class="tag high" title="This could not be understood">${unread[key]}</span> `
  if (!before) return html`${doubt}${text}`
  if (!differs.includes(key)) return html`${doubt}${isName ? text : html`<span class="muted">${value}</span>`}`
  return html`${doubt}${value ? text : html`<span class="bad-value">blank</span>`} ${whatStands({ before, after }, key, value)}`
}
