// The Check tab: what the weld maps and a weld log do not agree on. It changes nothing in either.
import { plural } from '../../../base/kernel/common/text.ts'
import { chips } from '../../../base/page/chips.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { type CheckResult, compare, type Finding, TYPE_LABEL } from '../common/weld-log-check.ts'
import type { LogRow, WeldLogFile } from '../common/weld-log-table.ts'
import { figures, redraw, TABS, tabHead } from './frame.ts'
import { askHost } from './host.ts'
import { allRows } from './numbers.ts'
import { project, projectOpened } from './open-project.ts'

interface Check {
  /** Name of the file, or of the project whose log it is. */
  source: string
  /** Nothing for the main window's log, which is asked for anew each time. */
  file?: WeldLogFile
  result: CheckResult
}

let last: Check | undefined
let filter = 'all'

const FILTERS: Record<string, { label: string; types: readonly Finding['type'][] }> = {
  missing: { label: 'Missing from log', types: ['missing'] },
  extra: { label: 'Not on map', types: ['extra'] },
  mismatch: { label: 'Mismatches', types: ['size', 'shopfield', 'spool', 'line', 'sheet', 'hold'] },
  dup: { label: 'Duplicates', types: ['dup-log', 'dup-map'] },
  other: { label: 'Other drawings', types: ['other'] },
}

const foundBy = ({ issues }: CheckResult, chosen: string): Finding[] =>
  issues.filter(({ type }) => (chosen === 'all' ? type !== 'other' : FILTERS[chosen]!.types.includes(type)))

const COLUMNS: Column<Finding & { id: string }>[] = [
  { label: 'Severity', cell: ({ sev }) => sev },
  { label: 'Check', style: 'whole', cell: ({ type }) => TYPE_LABEL[type] },
  { label: 'Drawing', style: 'whole', cell: ({ drawing }) => drawing },
  { label: 'Map', cell: ({ mapWeld }) => mapWeld },
  {
    label: 'Log',
    style: 'whole',
    cell: ({ logWeld, logRow }) => html`${logWeld}${logRow && html` <small class="muted">row ${logRow}</small>`}`,
  },
  { label: 'Finding', style: 'whole', cell: ({ msg }) => msg },
]

const draw = (): Html => html`${tabHead(
  'Check a weld log against the weld maps',
  'Finds welds that are on the weld maps but not in the log, welds in the log that are not on any map, duplicates, and welds whose size, shop/field, spool, line or sheet disagree.',
)}
  <section class="card"><div class="buttons">
    <button class="button main-action" data-act="check-own-log" data-once>Check the Tolvex ZOD weld log</button>
    <button class="button" data-act="check-file" data-once>Check an Excel or CSV weld log…</button>
    ${
      last &&
      html`<button class="button" data-act="check-again" data-once>Run again</button>
        <button class="button" data-act="save-check" data-once>Save report (Excel)…</button>`
    }</div>
    ${last && html`<p class="muted between">${basis(last)}</p>`}</section>
  ${last && findings(last.result)}`

function basis({ source, file, result: { matchedBy, hasDrawingColumn } }: Check): Html {
  const columns =
    file &&
    ` — sheet "${file.sheet}", headers on row ${file.headerRow}, columns found: ${file.columns.map(inWords).join(', ')}`
  const key = hasDrawingColumn
    ? ' and drawing'
    : ' (the log has no drawing column, so weld numbers must be unique across the package)'
  return html`Checked against <b>${source}</b>${columns}. Matched by ${matchedBy}${key}.`
}

/** "shop field" */
const inWords = (column: string): string => column.replace(/[A-Z]/g, letter => ` ${letter.toLowerCase()}`)

function findings(result: CheckResult): Html {
  const { mapJoints, logRows, matched, issues, summary } = result
  const { missing, extra, mismatch, duplicates, other } = summary
  const found = foundBy(result, filter)
  return html`<section class="card">${figures([
    ['Joints on maps', mapJoints],
    ['Welds in log', logRows],
    ['Matched', matched],
    ['Missing from log', missing, true],
    ['Not on weld map', extra, true],
    ['Mismatches', mismatch, true],
    ['Duplicates', duplicates, true],
  ])}</section>
    ${
      other > 0 &&
      filter === 'all' &&
      html`<p class="between">The log also has welds on ${plural(other, 'drawing')} that are not in this weld map package — see <b>Other drawings</b>.</p>`
    }
    ${foundBy(result, 'all').length === 0 && html`<section class="card"><p><b>No discrepancies.</b> Every joint on the weld maps is in the log and they agree.</p></section>`}
    ${
      issues.length > 0 &&
      html`<div class="toolbar between">${chips('check-filter', filter, [
        ['all', 'All findings', foundBy(result, 'all').length],
        ...Object.entries(FILTERS)
          .filter(([key]) => key !== 'other' || other > 0)
          .map(([key, { label }]) => [key, label, foundBy(result, key).length] as const),
      ])}</div>
      ${
        found.length > 0 &&
        register({
          id: 'findings',
          label: 'Findings',
          columns: COLUMNS,
          rows: found.map((finding, at) => ({ ...finding, id: String(at) })),
          open: 'show-joint',
          recordId: ({ jointId }) => jointId ?? '',
          mark: ({ sev }) => (sev === 'high' ? 'on-hold' : ''),
          empty: { text: '' },
        })
      }`
    }`
}

function run(source: string, rows: LogRow[], file?: WeldLogFile): void {
  const result = compare(allRows(), rows)
  last = { source, file, result }
  filter = 'all'
  void redraw()
  toast(
    result.issues.some(({ sev }) => sev !== 'info') ? 'Check done — see the findings' : 'Check done — no discrepancies',
  )
}

async function checkOwnLog(): Promise<void> {
  const open = project?.id
  const log = await askHost('wm:qms:log')
  if (project?.id !== open) return
  if (!log) return showFailure('The Tolvex ZOD window is not open.')
  if (log.rows.length === 0) return showFailure(`The weld log in ${log.name} is empty.`)
  run(`Tolvex ZOD weld log — ${log.name}`, log.rows)
}

async function checkFile(): Promise<void> {
  const open = project?.id
  try {
    const file = await askHost('wm:log:pick')
    if (file && project?.id === open) run(file.name, file.rows, file)
  } catch (failure) {
    showFailure((failure as Error).message)
  }
}

/** A file is not read again. */
const checkAgain = (): unknown => (last?.file ? run(last.source, last.file.rows, last.file) : checkOwnLog())

async function saveReport(): Promise<void> {
  const { result, source } = last!
  const file = await askHost('wm:check:export', result, { project: project!.name, source })
  if (!file) return
  toast('Report saved')
  await askHost('wm:open:folder', file)
}

export function installCheck(): void {
  TABS.check = { label: 'Check a weld log', place: 40, draw }
  Object.assign(ACTIONS, {
    'check-own-log': checkOwnLog,
    'check-file': checkFile,
    'check-again': checkAgain,
    'save-check': saveReport,
    'check-filter'({ dataset }: HTMLElement) {
      filter = dataset.v!
      void redraw()
    },
  })
  projectOpened.extend(next => () => {
    last = undefined
    filter = 'all'
    next()
  })
}
