// A new weld starts as the next one of the weld entered last, so that most of it only needs confirming.
import { today } from '../../../base/kernel/common/days.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { nextWeldNo } from '../../../trade/next-weld-number.ts'
import { lineRule, ndeRule } from '../common/nde-rules.ts'
import type { WeldRecord } from '../common/records.ts'
import { repeatedFields } from '../common/weld-entry.ts'
import { pWelds } from './weld-list.ts'

/** A weld being made; it has the id "new" until it is stored. */
export type NewWeld = WeldRecord & { prefilledFrom?: string }

export function newWeldDefaults(): NewWeld {
  const welds = pWelds()
  const last = welds.at(-1)
  const weld: NewWeld = { id: 'new', projectId: proj().id, visual: '', weldDate: today() }
  if (last) {
    Object.assign(weld, repeatedFields(last))
    weld.prefilledFrom = last.weldNo
    weld.weldNo = nextNumber(welds, last)
  }
  weld.ndeMethod = methodByRule(weld)
  return weld
}

/** Also of an excluded weld, whose exclusion may be taken back. */
export function methodByRule(weld: Partial<WeldRecord>): string {
  const rule = ndeRule(proj(), weld)
  return rule.excluded ? lineRule(proj(), weld.lineClass).method : rule.method
}

/** The next number on the drawing, or after all of the project's when that one is taken there. */
function nextNumber(welds: WeldRecord[], last: WeldRecord): string {
  const onDrawing = welds.filter(weld => (weld.drawing ?? '') === (last.drawing ?? ''))
  const next = nextWeldNo(onDrawing.map(weld => weld.weldNo))
  const isTaken = onDrawing.some(weld => weld.weldNo?.toLowerCase() === next.toLowerCase())
  return isTaken ? nextWeldNo(welds.map(weld => weld.weldNo)) : next
}
