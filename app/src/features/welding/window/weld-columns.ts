// The weld log's columns after the weld number, in their order: what heads each, and what it shows of a weld.
import { proj } from '../../../base/kernel/window/database.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { ndeRule } from '../common/nde-rules.ts'
import { tierName } from '../common/progressive.ts'
import type { ExamEntry, WeldRecord } from '../common/records.ts'
import { lengthLabel, showSize, showWall, sizeHead } from './size-unit.ts'

interface Column {
  /** Class of its cells; this computer remembers hidden columns by it. */
  key: string
  label: string
  /** In the table, where the label is too long or changes. */
  heading?: () => string
  headingTip?: string
  cell: (weld: WeldRecord) => Value
  cellTip?: (weld: WeldRecord) => string
  style?: 'number' | 'day'
}

export const WL_COLS: readonly Column[] = [
  { key: 'c-dwg', label: 'Drawing', cell: weld => weld.drawing },
  { key: 'c-sht', label: 'Sheet', heading: () => 'Sht', cell: weld => weld.sheet },
  { key: 'c-sys', label: 'System', cell: weld => weld.system },
  { key: 'c-spool', label: 'Spool', cell: weld => weld.spool },
  { key: 'c-cls', label: 'Line class', heading: () => 'Class', cell: weld => weld.lineClass },
  { key: 'c-joint', label: 'Joint', cell: weld => weld.jointType },
  {
    key: 'c-size',
    label: 'Size',
    heading: sizeHead,
    headingTip: 'Pipe size — change the unit with the Sizes dropdown',
    cell: showSize,
    style: 'number',
  },
  {
    key: 'c-thk',
    label: 'Thickness',
    heading: () => lengthLabel('Thk'),
    cell: weld => showWall(weld.thk),
    style: 'number',
  },
  {
    key: 'c-heats',
    label: 'Heats',
    cell: weld => [weld.heat1, weld.heat2].filter(Boolean).join(' / '),
    cellTip: ({ heat1, heat2 }) => `Heat 1 (pipe): ${heat1 || '—'}\nHeat 2 (fitting): ${heat2 || '—'}`,
  },
  { key: 'c-wps', label: 'WPS', cell: weld => weld.wps },
  { key: 'c-welder', label: 'Welder', cell: weld => weld.welders },
  { key: 'c-date', label: 'Weld date', cell: weld => weld.weldDate, style: 'day' },
  { key: 'c-vis', label: 'Visual', cell: visual },
  { key: 'c-nde', label: 'NDE', cell: selection },
  { key: 'c-res', label: 'Result', cell: weld => [result(weld), (weld.exams ?? []).map(examTag)] },
  { key: 'c-rep', label: 'Report', cell: weld => weld.ndeReport },
]

export const headings = (): Html[] =>
  WL_COLS.map(
    ({ key, label, heading, headingTip, style }) =>
      html`<th class="${key} ${style}" ${headingTip && html`title="${headingTip}"`}>${heading?.() ?? label}</th>`,
  )

/** So many letters fit into any column, however wide they are. Cells that may be cut cost a redraw far more. */
const FITS = 11

export const cells = (weld: WeldRecord): Html[] =>
  WL_COLS.map(({ key, cell, cellTip, style }) => {
    const value = cell(weld)
    const long = typeof value === 'string' && value.length > FITS && 'long'
    // The style cuts its beginning, which all drawings of a project share.
    const text = long && key === 'c-dwg' ? html`<bdi>${value}</bdi>` : value
    return html`<td class="${key} ${style} ${long}" ${cellTip && html`title="${cellTip(weld)}"`}>${text}</td>`
  })

function visual({ visual }: WeldRecord): Html | undefined {
  return visual ? html`<span class="tag ${visual === 'Reject' ? 'bad' : 'good'}">${visual}</span>` : undefined
}

function selection(weld: WeldRecord): Html {
  const rule = ndeRule(proj(), weld)
  return html`${weld.ndeSelected && html`${weld.ndeMethod || 'RT'} <span class="muted">${tierName(weld.ndeTier)}</span> `}${
    rule.excluded
      ? html`<span class="tag" title="${rule.reason}">No NDE</span>`
      : rule.source === 'joint' &&
        !weld.ndeSelected &&
        html`<span class="muted" title="Joint-type rule">${rule.method} lot</span>`
  }`
}

/** A repaired weld is no open reject, but stays one for the repair rate. */
const RESULT_COLOUR: Record<string, string> = { Accept: 'good', 'Repaired - Accept': 'warn', Reject: 'bad' }

function result(weld: WeldRecord): Html | '' {
  if (weld.ndeResult) return html`<span class="tag ${RESULT_COLOUR[weld.ndeResult]}">${weld.ndeResult}</span> `
  return weld.ndeSelected ? html`<span class="muted">pending</span> ` : ''
}

function examTag(exam: ExamEntry): Html {
  const details = [exam.method, exam.result || 'pending', exam.report, exam.date].filter(Boolean).join(' · ')
  const [mark, state] = !exam.result ? ['…', ''] : exam.result === 'Reject' ? ['✕', 'bad'] : ['✓', 'good']
  return html`<span class="tag ${state}" title="${details}">${exam.method} ${mark}</span> `
}
