// NDE reports: the results that they give for the project's welds, checked beside what the weld log says now.
import { today } from '../../../base/kernel/common/days.ts'
import { filled } from '../../../base/kernel/common/filled.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { parseNDEReport } from '../../../papers/readers/nde/report.ts'
import { parseNDESheet } from '../../../papers/readers/nde/sheet.ts'
import { asPages } from '../../../papers/readers/sheets/as-pages.ts'
import { NDE_METHODS } from '../../../trade/nde-methods.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { calibrationProblem, instrumentIn, instruments } from '../../quality/window/instruments.ts'
import { lotCase } from '../../welding/common/lot-checks.ts'
import { drawingText, weldChoices, weldNamed } from '../../welding/common/named-weld.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { lotsInOrder } from '../../welding/window/lots.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import type { SortedDocument } from '../common/channels.ts'
import {
  applyTicked,
  contradicted,
  effectOf,
  isCorrection,
  lotMethod,
  nameOfResult,
  type Reason,
} from '../common/nde-results.ts'
import { titleFacts } from '../common/title-facts.ts'
import { settleDays } from './day-or-month.ts'
import { dayOrder } from './day-order.ts'
import { PAPERS_AND_SHEETS, takeDocuments } from './kinds.ts'
import {
  applyRules,
  isMeasuring,
  type MeasuredRow,
  measuredColumns,
  measuredValues,
  overruled,
} from './measured-rows.ts'
import { eachInTurn } from './pauses.ts'
import { closeReview, counted, type Problem, review } from './review.ts'
import {
  addRowButton,
  type ReviewItem,
  type ReviewRow,
  type RowColumn,
  reviewCard,
  reviewField,
  reviewRows,
} from './review-card.ts'
import { sheetRows } from './sheet-rows.ts'

interface Header {
  method: string
  reportNo: string
  revision: string
  date: string
  technician: string
  /** That measured. */
  equip: string
}

/** What a row does not say itself, the report's header says for all. */
interface Row extends ReviewRow, MeasuredRow, Partial<Header> {
  /** Empty while the user has not named the weld of an added row. */
  weldId: string
  isAdded?: boolean
  weldNo: string
  drawing: string
}

interface Item extends ReviewItem<Header, Row> {
  doubts: Map<string, string>
  rows: Row[]
  /** Weld numbers that are not in the log. */
  unmatched: string[]
  /** The report names it, and the project has no such drawing. */
  otherDrawing: string
  /** Rows of a scan that may be of further welds. */
  unread: number
}

const RESULTS = [['', '—'], 'Accept', 'Reject', 'Repaired - Accept'] as const
const COLUMN_NAMES = [
  ...['weld', 'weld no', 'weld #', 'joint', 'drawing', 'iso'],
  ...['result', 'report', 'date', 'method', 'nde', 'technician'],
]

async function reviewNde(documents: readonly SortedDocument[]): Promise<void> {
  const known = pWelds().map(({ id, weldNo, drawing, sheet }) => ({ id, weldNo, drawing, sheet }))
  const { isDayFirst, doubts } = dayOrder(documents)
  const items = await eachInTurn(documents, (document): Item => {
    return { document, include: true, ...(document.sheets ? fromSheets(document) : fromReport(document)) }
  })
  await settleDays(items, isDayFirst)
  const welds = weldsById()
  for (const item of items) {
    checkInstrument(item)
    for (const row of item.rows) {
      const weld = welds.get(row.weldId)
      const hadResult = hasResult(row)
      applyRules(row, weld, examOf(item, row))
      if (hasResult(row) !== hadResult) row.include = !hadResult && !item.otherDrawing
      if (weld && isCorrection(weld, examOf(item, row))) row.include = false
    }
  }

  function fromReport(document: SortedDocument): Omit<Item, 'document' | 'include'> {
    const { text, layout } = document
    const { rows, unmatched, otherDrawing, unread, ...report } = parseNDEReport(text, known, layout, isDayFirst)
    const { method, reportNo, revision, date, technician } = report
    return {
      data: { method, reportNo, revision, date, technician, equip: instrumentIn(text ?? '') },
      missing: lacking(report, rows),
      doubts: doubts(document, { date }),
      rows: rows.map(row => ({
        ...row,
        id: `${row.weldId}${row.method ?? ''}`,
        include: !row.pending && !otherDrawing,
      })),
      unmatched: unmatched.map(({ token }) => token),
      otherDrawing,
      unread,
    }
  }

  function fromSheets(document: SortedDocument): Omit<Item, 'document' | 'include'> {
    const { sheets } = document
    const tables = (sheets ?? []).map(sheet => sheetRows(sheet, COLUMN_NAMES))
    const data = titleFacts(
      (sheets ?? []).map((sheet, at) => {
        const { headerRow, twoRowHeader } = tables[at]!
        return { sheet, header: twoRowHeader ? headerRow - 1 : headerRow }
      }),
      isDayFirst,
    )
    const text = tables.flatMap(({ above }) => above).join('\n')
    const { rows, unmatched, otherDrawing } = parseNDESheet(
      tables.flatMap(table => table.rows),
      known,
      { method: data.method, text },
      isDayFirst,
    )
    // A form set in cells, "Weld No   FW-12", has no table of welds.
    if (rows.length + unmatched.length === 0) return fromReport({ ...document, ...asPages(document) })
    return {
      data: { ...data, equip: instrumentIn(text) },
      missing: lacking(data, rows),
      doubts: new Map(),
      rows: rows.map((row, at) => ({ ...row, id: `${row.weldId}-${at}`, include: !row.pending && !otherDrawing })),
      unmatched: unmatched.map(({ weldNo }) => weldNo),
      otherDrawing,
      unread: 0,
    }
  }

  await review<Item, ReadonlySet<string>>({
    title: () => `Review NDE results (${plural(items.length, 'file')})`,
    intro:
      "Weld numbers, results, report numbers and dates were read from the reports and matched to this project's weld log. Check them against each report, untick anything wrong, then apply. A copy of each report is kept with the welds.",
    items,
    inCommon: () => contradicted(items.filter(({ include }) => include).flatMap(resultsOf)),
    card,
    saveLabel: () => `Apply ${plural(counted(items, hasResult), 'result')}`,
    save,
    // Whoever gives a result means it to be applied.
    edited(item, key, row) {
      for (const one of row ? [row as Row] : key === 'method' ? item.rows : []) follow(item, key, one)
      checkInstrument(item)
    },
    // Where each row has a method of its own, this one needs one, too.
    newRow: ({ rows, data }): Row => ({
      ...NEW_ROW,
      id: uid(),
      ...(rows.some(({ method }) => method) && { method: data.method }),
    }),
    extra: () =>
      html`${datalist('ndeMethods', NDE_METHODS)}${datalist('ndeWelds', weldChoices(pWelds()))}${datalist('ndeInstruments', instruments())}`,
  })
}

/** The days on which something was measured: the rows of a log have their own. */
const daysOfMeasuring = ({ data, rows }: Item): Set<Day> =>
  new Set(
    (rows.length > 0 ? rows : [{ method: '', date: '' }]).flatMap(({ method, date }) =>
      isMeasuring(method || data.method) ? date || data.date || today() : [],
    ),
  )

/** One whose calibration had expired measured nothing. */
function checkInstrument(item: Item): void {
  const { data, doubts } = item
  const problems = Array.from(daysOfMeasuring(item), day => data.equip && calibrationProblem(data.equip, day))
  const problem = problems.find(Boolean)
  if (problem) doubts.set('equip', problem)
  else doubts.delete('equip')
}

function follow(item: Item, key: string, row: Row): void {
  if (key === 'include') return
  const isHardness = nameKey(row.method || item.data.method) === 'HT'
  if (key === 'weldNo') nameWeld(row)
  if (key === 'result') {
    delete row.said
    // Whoever sees the numbers may decide otherwise, but not over the limit of the project's rules.
    if (isHardness) delete row.specified
  }
  const isDecided = key === 'result' && !isHardness
  if (!isDecided) applyRules(row, weldsById().get(row.weldId), examOf(item, row))
  if (key !== 'method') row.include = hasResult(row)
}

const NEW_ROW = { include: false, isAdded: true, weldId: '', weldNo: '', drawing: '', result: '' as const }

const KEYS = ['method', 'reportNo', 'date', 'technician'] as const

/** What neither the report says for all of its rows nor each row for itself. */
const lacking = (data: Partial<Header>, rows: readonly Partial<Header>[]): Set<string> =>
  new Set(KEYS.filter(key => !data[key] && (rows.length === 0 || rows.some(row => !row[key]))))

const hasResult = ({ result, weldId }: Row): boolean => result !== '' && weldId !== ''

/** Of a row that the user adds, such as one that the scan did not show well. */
function nameWeld(row: Row): void {
  const { weld } = weldNamed(row.weldNo, pWelds())
  row.weldId = weld?.id ?? ''
  row.drawing = weld?.drawing ?? ''
}

/** Those that are applied. */
const resultsOf = (item: Item) =>
  item.rows.filter(row => row.include && hasResult(row)).map(row => ({ weldId: row.weldId, ...examOf(item, row) }))

function card(item: Item, at: number, contradicted: ReadonlySet<string>): Html {
  const { data, rows, unmatched, otherDrawing, unread } = item
  const { size } = new Set(rows.flatMap(({ weldId }) => weldId || []))
  const status = html`<span class="tag ${size > 0 && 'good'}">${plural(size, 'weld')} matched</span>`
  const methods = [...new Set(rows.map(({ method }) => method || data.method))].join(', ') || data.method
  return reviewCard(
    item,
    at,
    [methods, data.reportNo].filter(Boolean).join(' '),
    status,
    html`<div class="fields">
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
      ${addRowButton(at, 'Add a weld')}
      ${notApplied(unmatched)}`,
  )
}

function notApplied(unmatched: readonly string[]): Html {
  const known = memoData('weld numbers', () => new Set(pWelds().map(({ weldNo }) => weldKey(weldNo))))
  const [several, unknown] = [true, false].map(isKnown =>
    unmatched.filter(token => known.has(weldKey(token)) === isKnown),
  )
  return html`${unknown!.length > 0 && html`<p class="problem">Not in this project's weld log, so not applied: ${unknown!.join(', ')}.</p>`}
    ${several!.length > 0 && html`<p class="problem">The weld log has them on other drawings or sheets, and nothing tells which are meant, so not applied: ${several!.join(', ')}.</p>`}`
}

function columns(item: Item, contradicted: ReadonlySet<string>): RowColumn<Row>[] {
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
      cell: row =>
        row.weldId &&
        html`${inTheLog(welds.get(row.weldId), examOf(item, row))} ${
          contradicted.has(nameOfResult({ weldId: row.weldId, ...examOf(item, row) })) &&
          html`<span class="tag warn" title="Another report in this upload gives this weld another result. The later examination counts: untick the report that was replaced.">two results</span>`
        }`,
    },
  ]
}

function inTheLog(weld: WeldRecord | undefined, found: ExamEntry): Html | string {
  if (!weld) return 'deleted meanwhile'
  const { isOfLot, before, after, visual, stays } = effectOf(proj(), weld, found)
  if (!before) {
    if (isOfLot) return weld.ndeSelected ? 'pending' : 'not selected'
    const beside = visual === undefined ? `lot NDE is ${lotMethod(proj(), weld)}` : `visual becomes ${visual || 'open'}`
    return html`<span class="tag">adds ${found.method} to the weld</span> <span class="muted">(${beside})</span>`
  }
  const { method, result, report, revision, date } = before
  const name = [report, revision && `rev ${revision}`].filter(Boolean).join(' ')
  if (stays)
    return html`<span class="tag warn" title="${WHY_IT_STAYS[stays]}">${result} of ${name || date || 'the log'} stays</span>`
  const was = `was ${[isOfLot ? result : `${method} ${result}`, name].filter(Boolean).join(' · ')}`
  const isRepair = after.result !== found.result && found.result !== ''
  return html`${was}${isRepair && html` <span class="tag" title="The weld was rejected before">becomes ${after.result}</span>`}`
}

const WHY_IT_STAYS: Readonly<Record<Reason, string>> = {
  rejected: 'The same report has rejected this weld. Tick the row if that is corrected.',
  revised: 'This is an earlier revision of the report. It joins the history of the weld.',
  later: 'The weld has a later examination, which stays. This one joins its history.',
  unsure:
    'Nothing tells which came later, so the reject stays. If this is of the repaired weld, choose Repaired - Accept.',
  alike: 'Nothing tells which came later. This one joins the history of the weld.',
}

function save(items: Item[]): Problem<Item> | undefined {
  const included = items.map(item => ({ item, rows: item.rows.filter(row => row.include && hasResult(row)) }))
  const nameless = included.find(({ item, rows }) => !item.data.method && rows.some(({ method }) => !method))
  // Under the wrong method a hardness test would stand as the weld's radiograph.
  if (nameless) {
    const { item } = nameless
    return { item, key: 'method', text: `${item.document.file}: give the examination method first` }
  }
  takeUndo('NDE results')
  const welds = new Map(db.welds.map(weld => [weld.id, weld]))
  const applied = included.flatMap(({ item, rows }) =>
    rows.flatMap(row => {
      const weld = welds.get(row.weldId)
      const exam = examOf(item, row)
      return weld ? { weld, exam } : []
    }),
  )
  applyTicked(proj(), applied)
  const rejects = applied.filter(({ exam }) => exam.result === 'Reject')
  closeReview()
  commit(applied.map(({ weld }) => weld))
  // A rejected hardness calls for no more radiographs, and a lot that is examined whole has none left.
  const rejected = new Set(rejects.map(({ weld }) => weld.id))
  const isProgressive = lotsInOrder()
    .filter(lot => lot.welds.some(({ id }) => rejected.has(id)))
    .map(lotCase)
    .some(({ needs, fullLot, unselected }) => (fullLot && unselected > 0) || needs.some(({ missing }) => missing > 0))
  showUndo(
    `NDE: ${plural(applied.length, 'weld result')} applied${
      rejects.length > 0 ? ` — ${plural(rejects.length, 'reject')}` : ''
    }${isProgressive ? ': progressive examination is now flagged' : ''}`,
  )
  return undefined
}

const examOf = ({ data, document }: Item, row: Row): ExamEntry => ({
  method: nameKey(row.method || data.method),
  result: row.result,
  report: (row.reportNo || data.reportNo).trim(),
  ...filled({ revision: data.revision.trim(), tech: (row.technician || data.technician).trim() }),
  date: row.date || data.date,
  doc: document.stored,
  docName: document.file,
  ...measuredValues(row),
  ...(isMeasuring(row.method || data.method) && filled({ equip: data.equip.trim() })),
})

export function installNdeReview(): void {
  takeDocuments('nde', {
    name: 'NDE report',
    title: 'Upload NDE reports',
    extensions: PAPERS_AND_SHEETS,
    take: reviewNde,
  })
}
