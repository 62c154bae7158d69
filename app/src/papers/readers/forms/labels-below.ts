// Forms to fill in by hand have the name of each field in small print below its line.
import { isLabel } from './label-words.ts'
import { cols } from './lines.ts'

/** "Marlon Fitch   MF-8" over "Welder name   Stamp" as "Welder name   Marlon Fitch   Stamp   MF-8". */
export function withLabelsFirst(lines: string[]): string[] {
  const rows = lines.map(cols)
  const areLabels = (at: number) => (rows[at]?.length ?? 0) > 1 && rows[at]!.every(isLabel)
  const areValues = (at: number) => (rows[at]?.length ?? 0) > 1 && !rows[at]!.some(isLabel)
  const isPair = (at: number) => areValues(at) && areLabels(at + 1) && rows[at]!.length === rows[at + 1]!.length
  const read: string[] = []
  for (let at = 0; at < lines.length; ) {
    let end = at
    while (isPair(end)) end += 2
    // Labels above the first values or below the last ones head the next line, as in a table.
    if (end === at || areLabels(at - 1) || areValues(end)) {
      read.push(lines[at]!)
      at++
      continue
    }
    for (; at < end; at += 2) read.push(rows[at]!.map((value, cell) => `${rows[at + 1]![cell]}   ${value}`).join('   '))
  }
  return read
}
