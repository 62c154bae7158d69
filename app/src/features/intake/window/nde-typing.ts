// What follows from what is typed into a report under review.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { calibrationProblem } from '../../quality/window/instruments.ts'
import { weldNamed } from '../../welding/common/named-weld.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import { applyRules } from './measured-rows.ts'
import { daysOfMeasuring, examOf, hasResult, type Item, type Row } from './nde-item.ts'

/** One whose calibration had expired measured nothing. */
export function checkInstrument(item: Item): void {
  const { data, doubts } = item
  const problems = Array.from(daysOfMeasuring(item), day => data.equip && calibrationProblem(data.equip, day))
  const problem = problems.find(Boolean)
  if (problem) doubts.set('equip', problem)
  else doubts.delete('equip')
}

export function follow(item: Item, key: string, row: Row): void {
  if (key === 'include') return
  const isHardness = nameKey(row.method || item.data.method) === 'HT'
  if (key === 'weldNo') nameWeld(row, item)
  if (key === 'result') {
    delete row.said
    // Whoever sees the numbers may decide otherwise, but not over the limit of the project's rules.
    if (isHardness) delete row.specified
  }
  const isDecided = key === 'result' && !isHardness
  if (!isDecided) applyRules(row, weldsById().get(row.weldId), examOf(item, row))
  if (key !== 'method') row.include = hasResult(row)
}

/** Of a row that the user adds, such as one that the scan did not show well. */
function nameWeld(row: Row, { rows }: Item): void {
  const drawings = new Set(rows.flatMap(other => (other === row ? [] : (weldsById().get(other.weldId)?.drawing ?? []))))
  // Where several drawings have the number, that of the report's other welds is meant.
  const besides = drawings.size === 1 ? pWelds().filter(({ drawing }) => drawings.has(drawing ?? '')) : []
  const weld = weldNamed(row.weldNo, pWelds()).weld ?? weldNamed(row.weldNo, besides).weld
  row.weldId = weld?.id ?? ''
  row.drawing = weld?.drawing ?? ''
}
