// The card of a report: its fields, the results of its welds, and what the weld log says now.
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { drawingText, weldNamed } from '../../welding/common/named-weld.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import { effectOf, lotMethod, nameOfResult, type Reason } from '../common/nde-results.ts'
import { measuredColumns, overruled } from './measured-rows.ts'
import { isNumberOfLog } from './nde-drawing.ts'
import { daysOfMeasuring, examOf, type Header, type Item, type Row, rejectsLeft, resultsRead } from './nde-item.ts'
import { ndeOverlooked } from './nde-overlooked.ts'
import { otherProject } from './other-project.ts'
import { addRowButton, type RowColumn, reviewCard, reviewField, reviewRows } from './review-card.ts'

/**
 * The empty value stands for a row from which no sure result was read, and is shown as a dash.
 */
const RESULTS = [['', '—'], 'Accept', 'Reject', 'Repaired - Accept'] as const

/** In letters; the remarks below may speak of other jobs. */
const HEADING = 1500

/** `contradicted`: results that another report of this upload gives differently. */
export function ndeCard(item: Item, at: number, contradicted: ReadonlySet<string>): Html {
  const { data, document, rows, otherDrawing, unread, said } = item
  // Counts welds, not rows: rows with the ids a, a and an empty one make 1, since an added row
  // without a weld is dropped.
  const { size } = new Set(rows.flatMap(({ weldId }) => weldId || []))
  const status = html`<span class="tag ${size > 0 && 'good'}">${plural(size, 'weld')} matched</span>`
  // A row without a method of its own has that of the header. With RT in the header, a row without
  // one and a row of PT give "RT, PT"; without rows the header's method stands alone.
  const methods = [...new Set(rows.map(({ method }) => method || data.method))].join(', ') || data.method
  return reviewCard(
    item,
    at,
    [methods, data.reportNo].filter(Boolean).join(' '),
    status,
    html`${otherProject([document.file, (document.text ?? '').slice(0, HEADING)])}<div class="fields">
        ${reviewField(item, at, 'method', 'Method', { list: 'ndeMethods' })}
        ${reviewField(item, at, 'reportNo', 'Report no.')}
        ${reviewField(item, at, 'revision', 'Revision')}
        ${reviewField(item, at, 'date', 'Exam date', { type: 'date' })}
        ${reviewField(item, at, 'technician', 'Technician')}
        ${daysOfMeasuring(item).size > 0 && reviewField(item, at, 'equip', 'Instrument', { list: 'ndeInstruments' })}
      </div>
      ${
        otherDrawing &&
        html`<p class="problem">This report is on drawing ${otherDrawing}, which the weld log does not have. Tick the results only if these are the same welds.</p>`
      }
      ${
        item.areNumbersUnsure &&
        html`<p class="problem">Welds of this report were numbered anew since, and nothing tells which numbers it has. Tick the results that stand beside the right weld.</p>`
      }
      ${overruled(rows)}
      ${
        rows.length > 0
          ? reviewRows(at, 'Results', rows, columns(item, contradicted))
          : html`<p class="muted">No welds from this project were found in this report.</p>`
      }
      ${
        unread > 0 &&
        html`<p class="problem">The scan seems to have ${plural(unread, 'more row', 'more rows')} of results than could be read. Compare the page, and add the welds that are missing.</p>`
      }
      ${ndeOverlooked(at, said, resultsRead(item))}
      ${notApplied(item, at)}
      ${addRowButton(at, 'Add a weld')}`,
  )
}

/**
 * Splits the unmatched numbers by whether the log has them on any drawing. Those it has can still
 * be matched by naming the drawing, the others cannot.
 */
function notApplied(item: Item, at: number): Html {
  const tokens = item.unmatched.map(({ token }) => token)
  const several = tokens.filter(isNumberOfLog)
  const unknown = tokens.filter(token => !isNumberOfLog(token))
  // The list shrinks all at once: with two rejects unmatched and one rejected row added, both are
  // still named; with the second added, neither is.
  const rejected = rejectsLeft(item)
  return html`${unknown.length > 0 && html`<p class="problem">Not in this project's weld log, so not applied: ${unknown.join(', ')}.</p>`}
    ${several.length > 0 && html`<p class="problem">The weld log has them on other drawings or sheets, and nothing tells which are meant, so not applied: ${several.join(', ')}.</p>`}
    ${rejected.length > 0 && html`<p class="problem"><b>Rejected: ${rejected.join(', ')}.</b> Add the weld here, or its reject is not in the weld log.</p>`}
    ${(several.length > 0 || item.data.drawing) && html`<div class="fields">${reviewField(item, at, 'drawing', 'Drawing of these welds', { list: 'ndeDrawings' })}</div>`}`
}

function columns(item: Item, contradicted: ReadonlySet<string>): RowColumn<Row>[] {
  // Gives a column only where some row that was read has its own value, as otherwise the header
  // speaks for all. Added rows are not asked, so typing in one does not bring up a column. The
  // result is a list, empty or of one, to be spread among the others.
  const own = (key: keyof Header, label: string, typed: Partial<RowColumn<Row>> = {}): RowColumn<Row>[] =>
    item.rows.some(row => row[key] && !row.isAdded) ? [{ label, cell: row => row[key], ...typed }] : []
  const isTyped = ({ isAdded = false }) => isAdded
  const welds = weldsById()
  return [
    {
      label: 'Weld',
      key: 'weldNo',
      cell: ({ weldNo }) => html`<b>${weldNo}</b>`,
      isTyped,
      list: 'ndeWelds',
      // Asked only while the row has no weld id. The problem found with the typed number comes
      // first, and the plain question stands in where there is none.
      doubt: ({ weldNo, weldId }) => !weldId && (weldNamed(weldNo, pWelds()).problem ?? 'Which weld is it?'),
    },
    { label: 'Drawing', cell: ({ weldId, drawing }) => drawingText(weldsById().get(weldId) ?? { drawing }) },
    ...own('method', 'Method', { key: 'method', isTyped, list: 'ndeMethods' }),
    ...own('reportNo', 'Report'),
    ...own('date', 'Date'),
    ...measuredColumns(
      item.rows,
      new Set(item.rows.map(row => nameKey(row.method || item.data.method))),
      row => welds.get(row.weldId),
      row => examOf(item, row),
    ),
    {
      label: 'Result',
      key: 'result',
      choices: RESULTS,
      doubt: row => !row.result && 'No sure result was read: look at the report',
    },
    {
      label: 'In the log now',
      style: 'wide',
      // Stays empty until the row has a weld. The lookup in the contradicted set works only if its
      // entries were made by nameOfResult from the same fields, so both sides have to change
      // together.
      cell: row =>
        row.weldId &&
        html`${inTheLog(welds.get(row.weldId), examOf(item, row))} ${
          contradicted.has(nameOfResult({ weldId: row.weldId, ...examOf(item, row) })) &&
          html`<span class="tag warn" title="Another report in this upload gives this weld another result. The later examination counts: untick the report that was replaced.">two results</span>`
        }`,
    },
  ]
}

/**
 * Tells beforehand what applying the row would do, as effectOf works it out from the rules of the
 * open project. A weld can be missing here although the row has its id, when it was deleted while
 * the card was open.
 */
function inTheLog(weld: WeldRecord | undefined, found: ExamEntry): Html | string {
  if (!weld) return 'deleted meanwhile'
  const { isOfLot, before, after, visual, stays } = effectOf(proj(), weld, found)
  // Nothing on record would be replaced, so the cell tells what the result adds to.
  if (!before) {
    if (isOfLot) return weld.ndeSelected ? 'pending' : 'not selected'
    // Undefined means that the visual result is not touched, and the lot's method is named
    // instead; an empty string means that it becomes open. PT on a weld whose lot asks for RT
    // reads "adds PT to the weld (lot NDE is RT)".
    const beside = visual === undefined ? `lot NDE is ${lotMethod(proj(), weld)}` : `visual becomes ${visual || 'open'}`
    return html`<span class="tag">adds ${found.method} to the weld</span> <span class="muted">(${beside})</span>`
  }
  const { method, result, report, revision, date } = before
  // Report R-1 with revision 2 gives "R-1 rev 2"; without either the name is empty, and the date
  // or "the log" takes its place below.
  const name = [report, revision && `rev ${revision}`].filter(Boolean).join(' ')
  // What is on record outlasts the row, and the reason is the key to the explanation in the title.
  if (stays)
    return html`<span class="tag warn" title="${WHY_IT_STAYS[stays]}">${result} of ${name || date || 'the log'} stays</span>`
  // The method is named only outside the lot: "was Reject · R-1 rev 2" for the lot, "was PT Accept
  // · R-1 rev 2" beside it.
  const was = `was ${[isOfLot ? result : `${method} ${result}`, name].filter(Boolean).join(' · ')}`
  // The weld would get another result than the row has. A row without a result is left out, as it
  // would differ from any.
  const isRepair = after.result !== found.result && found.result !== ''
  return html`${was}${isRepair && html` <span class="tag" title="The weld was rejected before">becomes ${after.result}</span>`}`
}

/**
 * Typed by Reason, so a new reason does not compile until it has its text here. It may stand below
 * inTheLog because that reads it only when a card is drawn.
 */
const WHY_IT_STAYS: Readonly<Record<Reason, string>> = {
  rejected: 'The same report has rejected this weld. Tick the row if that is corrected.',
  revised: 'This is an earlier revision of the report. It joins the history of the weld.',
  later: 'The weld has a later examination, which stays. This one joins its history.',
  unsure:
    'Nothing tells which came later, so the reject stays. If this is of the repaired weld, choose Repaired - Accept.',
  alike: 'Nothing tells which came later. This one joins the history of the weld.',
}
