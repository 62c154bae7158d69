// Where a report does not tell on which drawing its welds are, the user names it once for all of them.
import { memoData } from '../../../base/kernel/window/flags.ts'
import { type KnownWeld, weldFinder } from '../../../papers/readers/nde/known-welds.ts'
import { drawingKey } from '../../../papers/readers/nde/name-words.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { drawingText } from '../../welding/common/named-weld.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { Item, Row } from './nde-item.ts'

const weldsByNumber = () => memoData('welds by number', () => Map.groupBy(pWelds(), ({ weldNo }) => weldKey(weldNo)))

/** Whether the weld log has such a number, on whatever drawing. */
export const isNumberOfLog = (token: string): boolean => weldsByNumber().has(weldKey(token))

/** Those that have one of the welds in question. */
export const drawingsFor = (items: readonly Item[]): string[] => {
  const tokens = items.flatMap(({ unmatched, matchedByName = [] }) =>
    [...unmatched, ...matchedByName].map(({ token }) => weldKey(token)),
  )
  return [...new Set(tokens.flatMap(token => weldsByNumber().get(token)?.map(drawingText) ?? []))]
    .filter(Boolean)
    .sort()
}

/** A number that several sheets of the drawing have is that of the sheet named. */
function weldsOn(name: string, known: readonly KnownWeld[]): KnownWeld[] {
  const onSheet = known.filter(weld => name && drawingKey(drawingText(weld)) === name)
  const numbers = new Set(onSheet.map(({ weldNo }) => weldKey(weldNo)))
  const onOthers = known.filter(
    ({ drawing, weldNo }) => name && drawingKey(drawing) === name && !numbers.has(weldKey(weldNo)),
  )
  return [...onSheet, ...onOthers]
}

/**
 * Answers the rows that the drawing brings: `readAgain` gives what the report says where the log has these welds alone.
 * Another name takes back what the last one brought.
 */
export function nameDrawing(item: Item, readAgain: (known: readonly KnownWeld[]) => Item): Row[] {
  const name = drawingKey(item.data.drawing)
  item.rows = item.rows.filter(({ isOfNamed }) => !isOfNamed)
  item.unmatched = [...item.unmatched, ...(item.matchedByName ?? [])]
  const welds = weldsOn(name, item.known)
  const taken = new Set(item.rows.map(({ weldId }) => weldId))
  const findWeld = weldFinder(welds)
  const found = new Map(
    item.unmatched.flatMap(one => {
      const weld = findWeld(one.token)
      return weld && !taken.has(weld.id) ? [[one, weld.id]] : []
    }),
  )
  const ids = new Set(found.values())
  const rows = readAgain(welds).rows.filter(({ weldId }) => ids.has(weldId))
  const read = new Set(rows.map(({ weldId }) => weldId))
  item.matchedByName = item.unmatched.filter(one => read.has(found.get(one) ?? ''))
  item.unmatched = item.unmatched.filter(one => !item.matchedByName!.includes(one))
  const added = rows.map(row => ({ ...row, isOfNamed: true, include: row.result !== '' }))
  item.rows.push(...added)
  if (name && !added.length) item.doubts.set('drawing', 'has none of these welds')
  return added
}
