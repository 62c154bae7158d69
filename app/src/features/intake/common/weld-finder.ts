// Which weld on record a row of a log means.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { mayBeOnSheet, numberOnDrawing, weldIdentity } from '../../welding/common/weld-identity.ts'
import { goOnOverSheets } from './sheets-of-drawings.ts'
import type { ImportedRow } from './weld-rows.ts'

type WeldFinder = ((row: ImportedRow) => WeldRecord | undefined) & { add(weld: WeldRecord): void }

/**
 * By drawing and number; a log without drawings means the only weld of that number. An isometric may call 4 what the
 * log calls W-04: that is one weld, unless either has two of them.
 */
export function* weldFinder(
  welds: readonly WeldRecord[],
  rows: readonly ImportedRow[],
  isExact = false,
): Steps<WeldFinder> {
  const known = yield* grouped(welds, numberOnDrawing)
  const asked = yield* grouped(rows, numberOnDrawing)
  const goOn = yield* goOnOverSheets(welds, rows)
  const byIdentity = new Map<string, WeldRecord[]>()
  const byNumber = new Map<string, WeldRecord[]>()
  const add = (weld: WeldRecord) => {
    addTo(byIdentity, weldIdentity(weld), weld)
    addTo(byNumber, weldIdentity({ weldNo: weld.weldNo }), weld)
  }
  for (const part of inParts(welds)) {
    part.forEach(add)
    yield
  }
  const find = (row: ImportedRow) => {
    const isOnSheet = (other: WeldRecord | ImportedRow) => mayBeOnSheet(row, other) || goOn(row.drawing)
    const found = byIdentity.get(weldIdentity(row))?.filter(isOnSheet) ?? []
    if (found.length > 0) return onItsSheet(found, row)
    if (isExact && row.drawing) return undefined
    if (row.drawing) {
      const [alike, ...others] = known.get(numberOnDrawing(row))?.filter(isOnSheet) ?? []
      const isAskedOnce = asked.get(numberOnDrawing(row))?.filter(isOnSheet).length === 1
      return others.length > 0 || !isAskedOnce ? undefined : alike
    }
    if (row.drawing !== undefined) return undefined
    const [only, other] = byNumber.get(weldIdentity(row)) ?? []
    return other ? undefined : only
  }
  return Object.assign(find, { add })
}

/** Of a row without a sheet nobody can tell which of two sheets it means. */
function onItsSheet(welds: readonly WeldRecord[], { sheet }: ImportedRow): WeldRecord | undefined {
  const own = welds.findLast(weld => sheetKey(weld.sheet) === sheetKey(sheet))
  return own ?? (sheet || welds.every(weld => mayBeOnSheet(weld, welds[0]!)) ? welds.at(-1) : undefined)
}

function* grouped<Item>(items: readonly Item[], keyOf: (item: Item) => string): Steps<Map<string, Item[]>> {
  const groups = new Map<string, Item[]>()
  for (const part of inParts(items)) {
    for (const item of part) addTo(groups, keyOf(item), item)
    yield
  }
  return groups
}
