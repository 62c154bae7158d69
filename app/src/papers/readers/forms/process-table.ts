// Tables of a form with a line for each process: "Process   AWS class   F-No.   Deposit" above GTAW and SMAW.
import { processesInField } from '../../../trade/processes.ts'
import type { Cell } from './cell-labels.ts'
import { type Form, isLabelled, type Wording } from './fields.ts'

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
    const process = columnOf(heading, PROCESS)
    if (heading.length < 3 || process < 0) return []
    const below = lines.slice(at + 1, at + 1 + MOST_ROWS)
    const end = below.findIndex(
      row => row.length !== heading.length || processesInField(row[process]!.text).length !== 1,
    )
    const rows = below.slice(0, end < 0 ? undefined : end).map(
      (row): TableRow => ({
        process: processesInField(row[process]!.text)[0]!,
        under: wordings => written(row[columnOf(heading, wordings)]),
      }),
    )
    return rows.length > 0 ? [rows] : []
  })
}

const columnOf = (heading: Cell[], wordings: readonly Wording[]): number =>
  heading.findIndex(({ labels: [label] }) => label && !label.values.length && isLabelled(label.words, wordings))

/** A dash stands for an empty cell. */
const written = (cell: Cell | undefined): string => (/^[—–-]*$/.test(cell?.text ?? '') ? '' : cell!.text)
