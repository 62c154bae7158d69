// The text of a form as its readers take it: what a Word file keeps in tables comes first, a row on each line.
import type { ReadDocument } from '../../readers/document.ts'

export function formText({ text, wordTables }: ReadDocument): string {
  const rows = (wordTables ?? [])
    .flat()
    .map(row => row.filter(cell => cell.trim()).join('   '))
    .filter(Boolean)
  return [...rows, text ?? ''].join('\n')
}
