// NDE reports: the results that they give for the project's welds, checked beside what the weld log says now.
import { plural } from '../../../base/kernel/common/text.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { datalist } from '../../../base/page/fields.ts'
import { html } from '../../../base/page/html.ts'
import { overlooked } from '../../../papers/readers/nde/overlooked.ts'
import { NDE_METHODS } from '../../../trade/nde-methods.ts'
import type { ExamResult } from '../../../trade/result-words.ts'
import { instruments } from '../../quality/window/instruments.ts'
import { weldChoices } from '../../welding/common/named-weld.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import type { SortedDocument } from '../common/channels.ts'
import { contradicted, isCorrection } from '../common/nde-results.ts'
import { settleDays } from './day-or-month.ts'
import { dayOrder } from './day-order.ts'
import { PAPERS_AND_SHEETS, takeDocuments } from './kinds.ts'
import { applyRules } from './measured-rows.ts'
import { ndeCard } from './nde-card.ts'
import { drawingsFor, nameDrawing } from './nde-drawing.ts'
import { examOf, hasResult, type Item, type Row, resultsOf, resultsRead } from './nde-item.ts'
import { readReport } from './nde-reading.ts'
import { saveNde } from './nde-saving.ts'
import { checkInstrument, follow } from './nde-typing.ts'
import { readByNumbersThen } from './numbers-then.ts'
import { eachInTurn } from './pauses.ts'
import { counted, review } from './review.ts'

async function reviewNde(documents: readonly SortedDocument[]): Promise<void> {
  // Taken over all documents together, since a date like 25/03 in one tells how 05/03 in another
  // is meant.
  const order = dayOrder(documents)
  const items = await eachInTurn(documents, document =>
    readByNumbersThen(known => readReport(document, { known, ...order })),
  )
  // Has to come before the checks: the calibration of an instrument is compared with the days of
  // measuring.
  await settleDays(items, order.isDayFirst)
  for (const item of items) {
    checkInstrument(item)
    check(item, item.rows)
  }

  await review<Item, ReadonlySet<string>>({
    title: () => `Review NDE results (${plural(items.length, 'file')})`,
    intro:
      "Weld numbers, results, report numbers and dates were read from the reports and matched to this project's weld log. Check them against each report, untick anything wrong, then apply. A copy of each report is kept with the welds.",
    items,
    // Only ticked files are compared, so unticking one also ends its contradictions with the
    // others.
    inCommon: () => contradicted(items.filter(({ include }) => include).flatMap(resultsOf)),
    card: ndeCard,
    saveLabel: () => `Apply ${plural(counted(items, hasResult), 'result')}`,
    save: saveNde,
    // Whoever gives a result means it to be applied.
    edited(item, key, row) {
      // A drawing typed for the whole report has the document read anew, and the rows that this
      // gives need the same checks as at the start.
      if (key === 'drawing' && !row)
        check(
          item,
          nameDrawing(item, known => readReport(item.document, { known, ...order })),
        )
      // A change in a row concerns that row. A new method for the report can change which rules
      // hold, so it goes through all rows; other fields of the head reach only the instrument
      // check.
      for (const one of row ? [row as Row] : key === 'method' ? item.rows : []) follow(item, key, one)
      checkInstrument(item)
    },
    newRow,
    extra: () =>
      html`${datalist('ndeDrawings', drawingsFor(items))}${datalist('ndeMethods', NDE_METHODS)}${datalist('ndeWelds', weldChoices(pWelds()))}${datalist('ndeInstruments', instruments())}`,
  })
}

/** Leaves to the user what the report, the limits of the project or the weld log put in doubt. */
function check(item: Item, rows: readonly Row[]): void {
  const welds = weldsById()
  const { rejects } = overlooked(item.said, resultsRead(item))
  // Welds named in lines that tell of a reject which no row accounts for.
  const doubted = new Set(rejects.flatMap(said => said.welds.map(({ id }) => id)))
  for (const row of rows) {
    const weld = welds.get(row.weldId)
    // The report used a former number: weld 3 that was once 2 shows as "3 (then 2)". Run this once
    // per row, as a second pass would find the text different again and wrap it twice.
    if (weld && weld.weldNo !== row.weldNo) row.weldNo = `${weld.weldNo} (then ${row.weldNo})`
    const hadResult = hasResult(row)
    applyRules(row, weld, examOf(item, row))
    // The tick changes only if the rules gave or took away a result. A lost result unticks the
    // row; a new one ticks it, unless the report is of another drawing and the row is not of the
    // named one.
    if (hasResult(row) !== hadResult) row.include = !hadResult && (!item.otherDrawing || row.isOfNamed === true)
    // Stands last so that a doubt wins over any tick set before.
    if (doubted.has(row.weldId) || (weld && isCorrection(weld, examOf(item, row)))) row.include = false
  }
}

/** `preset`: a weld of which the report was found to tell more than was read, and its result. */
function newRow({ rows, data }: Item, { weld: weldId = '', result = '' }: DOMStringMap): Row {
  const said = { result: result as ExamResult, include: result !== '' && weldId !== '' }
  // A weld that has a row already gets the result there, in place, so that it is not listed twice.
  const own = rows.find(row => weldId && row.weldId === weldId)
  if (own) return Object.assign(own, said)
  const { weldNo = '', drawing = '' } = weldsById().get(weldId) ?? {}
  // Where each row has a method of its own, this one needs one, too.
  const method = rows.some(row => row.method) && { method: data.method }
  // The order matters: `said` comes after `NEW_ROW` and replaces its `include`. Where no row has a
  // method, `method` is false and adds nothing.
  return { ...NEW_ROW, id: uid(), weldId, weldNo, drawing, ...said, ...method }
}

const NEW_ROW = { include: false, isAdded: true }

export function installNdeReview(): void {
  takeDocuments('nde', {
    name: 'NDE report',
    title: 'Upload NDE reports',
    extensions: PAPERS_AND_SHEETS,
    take: reviewNde,
  })
}
