// A weld as people name it: by its number, and by its drawing where several repeat the number.
import { byName, nameKey } from '../../../base/kernel/common/text.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import type { WeldRecord } from './records.ts'

const MOST_OFFERED = 3000

/**
 * "ISO-4 sh. 2", "ISO-4 / SP-2": each sheet of a drawing may count its welds from 1, or each spool. The first sheet goes
 * without saying.
 */
export function drawingText({ drawing = '', sheet }: Pick<WeldRecord, 'drawing' | 'sheet'>): string {
  const number = sheetKey(sheet)
  if (!drawing || !number || number === '1') return drawing
  return `${drawing} ${/^\d/.test(number) ? 'sh.' : '/'} ${number}`
}

/** "12 (ISO-4)" */
export const weldName = (weld: Pick<WeldRecord, 'weldNo' | 'drawing' | 'sheet'>): string =>
  `${weld.weldNo ?? ''}${weld.drawing ? ` (${drawingText(weld)})` : ''}`

/** Drawing by drawing; on each they keep their order. */
export const byDrawing = (welds: readonly WeldRecord[]): WeldRecord[] =>
  byName([...Map.groupBy(welds, ({ drawing = '' }) => drawing)], ([drawing]) => drawing).flatMap(([, own]) => own)

const inFull = (weld: WeldRecord): string => `${weld.weldNo} · ${drawingText(weld)}`

/** What the user picks from, each with a hint. */
export function weldChoices(welds: readonly WeldRecord[]): (readonly [name: string, hint: string])[] {
  const drawings = new Map<string, string>()
  const repeated = new Set<string>()
  for (const weld of welds) {
    const [number, drawing] = [nameKey(weld.weldNo), drawingText(weld)]
    if (!drawings.has(number)) drawings.set(number, drawing)
    else if (drawings.get(number) !== drawing) repeated.add(number)
  }
  return welds
    .slice(0, MOST_OFFERED)
    .map(weld => (repeated.has(nameKey(weld.weldNo)) ? [inFull(weld), ''] : [weld.weldNo ?? '', drawingText(weld)]))
}

/** Neither where no weld is named. */
export function weldNamed(name: string, welds: readonly WeldRecord[]): { weld?: WeldRecord; problem?: string } {
  const key = nameKey(name)
  if (!key) return {}
  const [weld, ...others] = welds.filter(one => nameKey(one.weldNo) === key || nameKey(inFull(one)) === key)
  if (!weld) return { problem: `Weld ${name} is not in this project` }
  return others.some(other => drawingText(other) !== drawingText(weld))
    ? { problem: `Several drawings have a weld ${name}: choose one from the list` }
    : { weld }
}
