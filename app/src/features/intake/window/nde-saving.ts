// Brings the ticked results into the weld log.
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { showFailure, showUndo } from '../../../base/page/toast.ts'
import { lotCase } from '../../welding/common/lot-checks.ts'
import { lotsInOrder } from '../../welding/window/lots.ts'
import { endCutOuts } from '../common/cut-outs.ts'
import { applyTicked } from '../common/nde-results.ts'
import { examOf, hasResult, type Item, rejectsLeft } from './nde-item.ts'
import { closeReview, type Problem } from './review.ts'

/**
 * Either returns a problem and has changed nothing, or applies the ticked rows, closes the review
 * and returns undefined.
 */
export function saveNde(items: Item[]): Problem<Item> | undefined {
  const included = items.map(item => ({ item, rows: item.rows.filter(row => row.include && hasResult(row)) }))
  // A method in the row is enough; the report's own is needed only if a row to be applied has
  // none.
  const nameless = included.find(({ item, rows }) => !item.data.method && rows.some(({ method }) => !method))
  // Under the wrong method a hardness test would stand as the weld's radiograph.
  if (nameless) {
    const { item } = nameless
    return { item, key: 'method', text: `${item.document.file}: give the examination method first` }
  }
  // After the last check that can stop the save and before the first change, so that undo brings
  // back the log as it was.
  takeUndo('NDE results')
  const welds = new Map(db.welds.map(weld => [weld.id, weld]))
  const applied = included.flatMap(({ item, rows }) =>
    rows.flatMap(row => {
      // A row whose weld is not in the log is left out here and so is missing from the count in
      // the message, too.
      const weld = welds.get(row.weldId)
      const exam = examOf(item, row)
      return weld ? { weld, exam } : []
    }),
  )
  applyTicked(proj(), applied)
  const examined = applied.map(({ weld }) => weld)
  // Works on welds that already have their new results, so it must follow `applyTicked`; what it
  // returns is committed with them.
  const ended = endCutOuts(proj(), examined, db.welds)
  const rejects = applied.filter(({ exam }) => exam.result === 'Reject')
  closeReview()
  commit([...examined, ...ended])
  // A rejected hardness calls for no more radiographs, and a lot that is examined whole has none left.
  const rejected = new Set(rejects.map(({ weld }) => weld.id))
  // Looks only at lots with a weld rejected just now. A full lot counts while it has unselected
  // welds, another while one of its needs misses some.
  const isProgressive = lotsInOrder()
    .filter(lot => lot.welds.some(({ id }) => rejected.has(id)))
    .map(lotCase)
    .some(({ needs, fullLot, unselected }) => (fullLot && unselected > 0) || needs.some(({ missing }) => missing > 0))
  showUndo(
    `NDE: ${plural(applied.length, 'weld result')} applied${
      rejects.length > 0 ? ` — ${plural(rejects.length, 'reject')}` : ''
    }${isProgressive ? ': progressive examination is now flagged' : ''}`,
  )
  // Rejects without a weld cannot be saved, so they are told after the save, for ticked reports
  // only.
  for (const item of items.filter(({ include }) => include)) {
    const left = rejectsLeft(item)
    if (left.length > 0)
      showFailure(
        `${item.data.reportNo || item.document.file} rejects ${inShort(left)}, which the weld log does not have.`,
      )
  }
  return undefined
}
