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
    if (named !== -1 && !/^item(?: no\b\.?)?$/i.test(headers[named]!)) return table
    const holdsWelds = (at: number) => {
      const cells = rows.flatMap(row => (row[at] ? [weldsOfCell(row[at], prefixes)] : []))
      const named = cells.filter(tokens => tokens.length > 0 && tokens.every(isKnown))
      return named.length > 1 && named.length > 0.6 * cells.length
    }
    // Beside 1, 2, 3 of the items, 28, 29 and 34 are the welds, whatever the heading calls them.
    const items = rows.flatMap(row => row[named] || [])
    const areCounted = items.length > 2 && items.every((item, at) => Number(item) === Number(items[0]) + at)
    const holdsNumbers = (at: number) => {
      const cells = new Set(rows.flatMap(row => row[at] || []))
      const areKnown = Array.from(cells).every(cell => /^\d{1,4}$/.test(cell) && numbers.has(weldKey(cell)))
      return at !== named && areCounted && cells.size === items.length && areKnown && !OF_OTHERS.test(headers[at]!)
    }
    const isWeld = (at: number) => holdsWelds(at) || holdsNumbers(at)
    return { ...table, headers: headers.map((header, at) => (isWeld(at) ? 'Weld No' : header)) }
  }
}

const OF_OTHERS =
  /size|dia|length|width|depth|thick|thk|wall|qty|quantity|count|film|density|temp|time|date|heat|weld(?:er|or)|stamp|report|chart|read|value|\d|\b(?:mm|мм|in|min|h[vb]w?|hrc)\b|[%°]/i
