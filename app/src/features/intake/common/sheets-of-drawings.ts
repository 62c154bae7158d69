// Some offices count the welds of each sheet of a drawing from 1, others go on over all its sheets.
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import { plainName, weldIdentity } from '../../welding/common/weld-identity.ts'

interface OnSheet {
  drawing?: string
  sheet?: string
  spool?: string
  weldNo?: string
}

/**
 * Tells the drawings whose numbers go on over their sheets, in either list: a weld that a log has on another sheet than
 * before is the same, moved there. Elsewhere it is one more weld.
 */
export function* goOnOverSheets(...lists: (readonly OnSheet[])[]): Steps<(drawing: string | undefined) => boolean> {
  const goingOn = new Set<string>()
  const startingAnew = new Set<string>()
  for (const list of lists) {
    const sheetsOf = new Map<string, Set<string>>()
    const sheetOf = new Map<string, string>()
    for (const part of inParts(list)) {
      for (const weld of part.filter(({ sheet }) => sheet)) {
        const [drawing, sheet] = [plainName(weld.drawing), sheetKey(weld.sheet)]
        const sheets = sheetsOf.get(drawing) ?? new Set()
        sheetsOf.set(drawing, sheets.add(sheet))
        const number = weldIdentity(weld)
        if ((sheetOf.get(number) ?? sheet) !== sheet) startingAnew.add(drawing)
        sheetOf.set(number, sheet)
      }
      yield
    }
    for (const [drawing, sheets] of sheetsOf) if (sheets.size > 1) goingOn.add(drawing)
  }
  return drawing => goingOn.has(plainName(drawing)) && !startingAnew.has(plainName(drawing))
}

const WITH_REVISION =
  /^(\S.*?)(?:[\s,;/(–-]+(?:sheet|sht|sh)\b\.? ?(\d{1,3})(?: ?(?:of|\/) ?\d+)?)?[\s,;/(–-]+rev(?:ision)?\b\.? ?[A-Z\d]{1,3}\)?$/i

/**
 * "KI-22 Sht 1 Rev 3" is sheet 1 of KI-22: with the next revision its welds are the same ones. A drawing stays as written
 * where the log has it so.
 */
export function withoutRevisions<Row extends OnSheet>(rows: readonly Row[], welds: readonly OnSheet[]): readonly Row[] {
  if (!rows.some(({ drawing = '' }) => WITH_REVISION.test(drawing))) return rows
  const known = new Set(welds.map(({ drawing }) => plainName(drawing)))
  return rows.map(row => {
    const [, drawing, sheet = ''] = WITH_REVISION.exec(row.drawing ?? '') ?? []
    if (!drawing || known.has(plainName(row.drawing))) return row
    return { ...row, drawing, ...((row.sheet || sheet) && { sheet: row.sheet || sheet }) }
  })
}

/** Many a shop counts the welds of each spool from 1: its spools part the welds of a drawing as sheets do. */
export function partedBySpool<Row extends OnSheet>(rows: readonly Row[], welds: readonly OnSheet[]): readonly Row[] {
  const isKnown = welds.some(({ sheet, spool }) => sheet && sheet === spool)
  if (!isKnown && !countsOnEachSpool(rows)) return rows
  // In a log without isometrics the spool is the drawing.
  return rows.map(row => (row.spool && row.spool !== row.drawing ? { ...row, sheet: row.spool } : row))
}

function countsOnEachSpool(rows: readonly OnSheet[]): boolean {
  const spools = new Map<string, Set<string>>()
  for (const row of rows) {
    if (!row.spool) continue
    const number = `${weldIdentity(row)}#${sheetKey(row.sheet)}`
    spools.set(number, (spools.get(number) ?? new Set()).add(plainName(row.spool)))
  }
  // A weld between two spools may stand under both.
  const repeated = [...spools.values()].filter(({ size }) => size > 1).length
  return repeated > 1 && repeated > spools.size / 4
}
