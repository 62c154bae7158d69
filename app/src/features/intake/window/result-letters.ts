// What the letters in the result columns of a log stand for, from its legend and from those that it uses.

import type { ReaderSheet } from '../../../papers/readers/document.ts'
import { type Legend, legendIn as legendOf } from '../../../papers/readers/nde/legend.ts'
import type { SortedDocument } from '../common/channels.ts'
import type { SheetRows } from './sheet-rows.ts'

/** The legend of a log, printed or in a workbook. */
export const legendIn = ({ text, sheets }: Pick<SortedDocument, 'text' | 'sheets'>): Legend =>
  legendOf(text ? text.split('\n') : (sheets ?? []).flatMap(aboveAndBelow))

/** Where a workbook explains its letters. */
const aboveAndBelow = ({ aoa = [] }: ReaderSheet): string[] =>
  [...aoa.slice(0, 20), ...aoa.slice(20).slice(-20)].map(row => row.join('   '))

/** "P" is an accept where the log says below that it stands for "positive / acceptable", and beside an "F" for "fail". */
export function resultsInWords(
  rows: SheetRows['rows'],
  columns: Record<string, string>,
  legend: Legend,
): SheetRows['rows'] {
  const results = Object.entries(columns).flatMap(([key, heading]) => (RESULT.test(key) ? heading : []))
  const written = new Set(rows.flatMap(row => results.map(heading => row[heading])))
  const isPassOrFail = (written.has('P') && written.has('F')) || results.some(heading => /\bP ?\/ ?F\b/i.test(heading))
  // Pozytywny, negatywny
  const isPolish = written.has('P') && written.has('N') && results.some(heading => /\b(?:wynik|ocena)\b/i.test(heading))
  // Conforme, non conforme
  const isFrench =
    written.has('C') && results.some(heading => /contr[ôo]le|visuel|r[ée]sultat|\blaudo\b/i.test(heading))
  const letters = [
    ['P', 'Accept'],
    [isPolish ? 'N' : 'F', 'Reject'],
  ] as const
  const words = new Map([
    ...(isPassOrFail || isPolish ? letters : []),
    ...(isFrench ? [['C', 'Accept'] as const] : []),
    ...legend,
  ])
  if (words.size === 0) return rows
  const inFull = (row: Record<string, string>) =>
    results.map(heading => [heading, words.get(row[heading] ?? '') ?? row[heading] ?? ''])
  return rows.map(row => ({ ...row, ...Object.fromEntries(inFull(row)) }))
}

const RESULT = /^(?:fitUp|visual|ndeResult|x_[A-Z/]+)$/
