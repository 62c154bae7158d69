// One line for each coated item, from all its reports: how far it is, and what is open.
import { mine } from '../../../base/kernel/window/database.ts'
import { tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { checkFilm } from '../../../trade/film-thickness.ts'
import { checkCoating, coatingStage, newestFirst } from '../common/check-coating.ts'
import type { CoatingReportRecord, CoatRecord } from '../common/records.ts'
import { NO_REPORTS, openChecks } from './reports.ts'

/**
 * The reports run from newest to oldest and there is at least one; newest is the first of them.
 */
interface Item {
  /** Of its newest report, which a click opens. */
  id: string
  newest: CoatingReportRecord
  reports: CoatingReportRecord[]
}

const stageOf = ({ newest }: Item) => coatingStage(newest)

function coatTag(coat: CoatRecord): Html {
  const { avg, issues } = checkFilm(coat)
  // Without an average the tag stays neutral: a coat that was named but not measured is neither
  // good nor bad.
  return html`<span class="tag ${avg !== undefined && (issues.length > 0 ? 'bad' : 'good')}">${coat.name || 'coat'}</span> `
}

/**
 * Status, location and system come from the newest report alone, while coats, holiday and open
 * checks draw on all of them. The holiday cell shows the latest result recorded, even if newer
 * reports leave it empty.
 */
const COLUMNS: readonly Column<Item>[] = [
  { label: 'Item / area', cell: ({ newest }) => html`<b>${newest.item || '(no item)'}</b>`, style: 'wide' },
  { label: 'Location', cell: ({ newest }) => newest.location },
  { label: 'System', cell: ({ newest }) => newest.system },
  {
    label: 'Coats recorded',
    // A coat recorded in two reports gets two tags, that of the newer report first.
    cell: ({ reports }) => reports.flatMap(({ coats }) => coats.map(coatTag)),
    style: 'whole',
  },
  { label: 'Holiday', cell: ({ reports }) => reports.find(({ holiday }) => holiday.result)?.holiday.result ?? '—' },
  { label: 'Open checks', cell: ({ reports }) => openChecks(reports.flatMap(checkCoating), String) },
  {
    label: 'Last report',
    cell: ({ newest: { ref, date } }) => [ref, date].filter(Boolean).join(' · '),
    style: 'whole',
  },
  {
    label: 'Status',
    cell: item => html`<span class="tag ${stageOf(item).state}">${stageOf(item).text}</span>`,
    style: 'whole',
  },
]

export function boardTab(): Html {
  // Grouping keeps the order of its input, so each group is newest first and the item with the
  // latest report leads the board. Spaces around the name are ignored but case is not: 'Tank A '
  // joins 'Tank A', 'tank a' gets its own line.
  const items = Array.from(
    Map.groupBy(newestFirst(mine('coatings')), ({ item }) => item.trim()).values(),
    (reports): Item => ({ id: reports[0]!.id, newest: reports[0]!, reports }),
  )
  // Every item has exactly one of the three states, so the counts for accepted, in progress and
  // repair add up to the number of items.
  const count = (state: string) => items.filter(item => stageOf(item).state === state).length
  return html`${
    items.length > 0 &&
    html`<div class="tiles between">${tile('Items', items.length)}${tile('Accepted', count('good'))}
      ${tile('In progress', count(''))}${tile('Repair / retest', count('bad'), count('bad') > 0 ? 'bad' : '')}</div>`
  }
  ${register({ id: 'coatedItems', label: 'Coated items', columns: COLUMNS, rows: items, open: 'coat-edit', empty: NO_REPORTS })}`
}
