// Whatever its heading, "Costura" or "Penetration", a column is that of the welds when it holds the project's.
import { weldKey } from '../../../trade/weld-key.ts'
import type { LayoutTable } from '../layout-tables.ts'
import { type KnownWeld, weldPrefixes, withoutRepair } from './known-welds.ts'
import { weldColumn } from './result-columns.ts'
import { weldsOfCell } from './weld-cell.ts'

/** Names it where no heading does. Numbers without letters may count anything. */
export function withWeldColumn(known: readonly KnownWeld[]): (table: LayoutTable) => LayoutTable {
  const prefixes = weldPrefixes(known)
  const numbers = new Set(known.map(({ weldNo }) => weldKey(weldNo)))
  const isKnown = (token: string) => /^[A-Z]|\/\d/.test(token) && numbers.has(weldKey(withoutRepair(token)))
  return table => {
    const { headers, rows } = table
    // "Item   Component" over "1   W-16"
    const named = weldColumn(headers)
    if (named !== -1 && !/^item$/i.test(headers[named]!)) return table
    const holdsWelds = (at: number) => {
      const cells = rows.flatMap(row => (row[at] ? [weldsOfCell(row[at], prefixes)] : []))
      const named = cells.filter(tokens => tokens.length > 0 && tokens.every(isKnown))
      return named.length > 1 && named.length > 0.6 * cells.length
    }
    return { ...table, headers: headers.map((header, at) => (holdsWelds(at) ? 'Weld No' : header)) }
  }
}
