// Finds the heat number of a table's row.
import { colFor, type LayoutToken, type TableColumn } from './columns.ts'
import { specsIn } from './specs.ts'
import { isHeatLike, numOf } from './values.ts'

/** The nearest: the end of a long description can reach under the column of heats too. */
export function heatUnderItsColumn(tokens: LayoutToken[], columns: TableColumn[]): LayoutToken | undefined {
  const column = columns.find(({ key }) => key === 'heat')
  if (!column) return undefined
  const distance = ({ x0, x1 }: LayoutToken) => Math.abs(x0 + x1 - column.x0 - column.x1)
  const heats = tokens.filter(token => isHeatLike(token.s) && colFor(columns, token) === column && !isGrade(token))
  return heats.sort((a, b) => distance(a) - distance(b))[0]
}

/** The X52 of "API 5L X52" */
const isGrade = ({ s, cell }: LayoutToken) => specsIn(cell.s).some(spec => spec.endsWith(` ${s.toUpperCase()}`))

/** Where the header is set off from its column, a code with letters before at least two values is the heat. */
export function heatBesideItsColumn(tokens: LayoutToken[]): LayoutToken | undefined {
  const heat = tokens.find(token => isHeatLike(token.s) && !/^\d+$/.test(token.s))
  return tokens.filter(token => token !== heat && numOf(token.s) !== undefined).length > 1 ? heat : undefined
}
