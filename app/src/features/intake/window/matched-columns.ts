// The columns that the user matched by hand: a log with the same headings is matched as the last time.
import { remembered } from '../../../base/page/remembered.ts'
import type { ImportKind } from './import-kinds.ts'
import type { ImportTable } from './import-tables.ts'

type Columns = ImportTable['columns']

const matched = remembered<[headings: string, Columns][]>('tolvex-matched-columns', [])

/** The logs of a hundred subcontractors. */
const MOST = 100

const nameOf = ({ title }: ImportKind, headers: readonly string[]): string =>
  JSON.stringify([title, ...headers.toSorted()])

export const lastMatched = (kind: ImportKind, headers: readonly string[]): Columns | undefined => {
  const found = matched.get().find(([name]) => name === nameOf(kind, headers))
  return found && { ...found[1] }
}

export function keepMatched(kind: ImportKind, { headers, columns }: ImportTable): void {
  const name = nameOf(kind, headers)
  const others = matched.get().filter(([other]) => other !== name)
  matched.set([[name, { ...columns }] as const, ...others].slice(0, MOST) as [string, Columns][])
}
