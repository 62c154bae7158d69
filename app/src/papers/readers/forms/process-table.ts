// Tables of a form with a line for each process: "Process   AWS class   F-No.   Deposit" above GTAW and SMAW.
import { processesInField } from '../../../trade/processes.ts'
import type { Cell } from './cell-labels.ts'
import { type Form, isLabelled, type Wording } from './fields.ts'
import { labelWords } from './label-words.ts'

/** The process, and what stands under another heading; empty where the table has no such column. */
export interface TableRow {
  process: string
  under: (wordings: readonly Wording[]) => string
}

const PROCESS: readonly Wording[] = [['process', 'weld type no followed qualified']]
const MOST_ROWS = 40

/** Each table in its order; one that names no process is none. */
export function processTables({ lines }: Form): TableRow[][] {
  return lines.flatMap((heading, at) => {
    if (heading.length < 3 || columnOf(heading, PROCESS) < 0) return []
    const grouped = withGroup(heading, lines[at + 1], lines[at + 2])
    const start = at + (grouped ? 2 : 1)
    return tableBelow(grouped ?? heading, lines.slice(start, start + MOST_ROWS))
  })
}

/** "Thickness, in." over "Deposit   Qualified" makes the headings as many as the cells of a row. */
function withGroup(heading: Cell[], below: Cell[] = [], row: Cell[] = []): Cell[] | undefined {
  const at = heading.findIndex(({ labels: [label] }) => label?.words.includes('thk'))
  const group = heading[at]?.labels[0]
  const names = below.map(({ text }) => text.split(' ').map(labelWords))
  const areLabels = names.length > 1 && names.flat().every(words => words !== null)
  if (!group || !areLabels || row.length !== heading.length - 1 + names.length) return undefined
  const columns = names.map(name => ({ ...group, words: [...group.words, ...name.flatMap(words => words ?? [])] }))
  return heading.toSpliced(at, 1, ...columns.map(label => ({ text: '', value: '', labels: [label] })))
}

function tableBelow(heading: Cell[], below: Cell[][]): TableRow[][] {
  const process = columnOf(heading, PROCESS)
  const end = below.findIndex(row => row.length !== heading.length || processesInField(row[process]!.text).length !== 1)
  const rows = below.slice(0, end < 0 ? undefined : end).map(
    (row): TableRow => ({
      process: processesInField(row[process]!.text)[0]!,
      under: wordings => written(row[columnOf(heading, wordings)]),
    }),
  )
  return rows.length > 0 ? [rows] : []
}

const columnOf = (heading: Cell[], wordings: readonly Wording[]): number =>
  heading.findIndex(({ labels: [label] }) => label && !label.values.length && isLabelled(label.words, wordings))

/** A dash stands for an empty cell. */
const written = (cell: Cell | undefined): string => (/^[—–-]*$/.test(cell?.text ?? '') ? '' : cell!.text)
