// The welders that all projects share: their qualifications, and whether each is still current.
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { docLink } from '../../../base/kernel/window/documents.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { screenHead } from '../../../base/kernel/window/screen.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, type Empty, register } from '../../../base/page/register.ts'
import { withInchMark } from '../../../trade/lengths.ts'
import type { WelderRecord } from '../common/records.ts'
import { continuityLog } from './continuity-log.ts'
import { type ContinuityRow, continuityRows, statusTag } from './continuity-rows.ts'
import { diaTip } from './diameter-tip.ts'

/** One qualification of a welder; a welder without any has one empty row. */
interface Row extends Partial<ContinuityRow> {
  /**
   * Names the row, not the welder: one welder can have several rows. What a click opens goes by
   * `welder.id` instead.
   */
  id: string
  welder: WelderRecord
  /** Only the first row of a welder says whose it is. */
  isFirst: boolean
}

/**
 * The fields of a qualification may be absent, so the cells must cope with undefined. The row of a
 * welder without qualifications shows a dash for its process.
 */
const COLUMNS: readonly Column<Row>[] = [
  { label: 'Stamp', cell: row => row.isFirst && row.welder.stamp },
  { label: 'Name', cell: row => row.isFirst && row.welder.name, style: 'wide' },
  { label: 'Process', cell: row => row.process ?? '—' },
  { label: 'WPQ no.', cell: row => row.wpqNo },
  { label: 'Max thk', cell: row => withInchMark(row.maxThk), style: 'number' },
  { label: 'Diameter', cell: row => row.diaQual, tip: row => diaTip(row.diaQual), style: 'wide' },
  { label: 'Pos.', cell: row => row.positions },
  { label: 'F-No', cell: row => row.fNo },
  { label: 'Qualified', cell: row => row.qualDate },
  { label: 'Last activity', cell: row => row.last },
  { label: 'Continuity due', cell: due, style: 'whole' },
  {
    label: 'Status and WPQ',
    unseen: true,
    // A row has a process only if it came from rowsOf, which copies a whole ContinuityRow into it.
    // That is what makes the cast hold, and why a welder without qualifications gets no status.
    cell: row => html`${row.process && statusTag(row as ContinuityRow)} ${docLink(row.doc)}`,
    stays: true,
  },
]

/**
 * `assumed` is the day of the first recorded use after a gap in the records. The tag appears only
 * when there is such a day, and its tooltip names both ends of the gap.
 */
function due({ due, assumed, qualDate }: Row): Html {
  return html`${due} ${
    assumed &&
    html`<span class="tag" title="No records between the ${qualDate} test and the first recorded use on ${assumed}. Continuity is taken as unbroken; set 'Continuity verified to' on the welder if you have the records.">assumed</span>`
  }`
}

/**
 * A welder with the id w1 and two qualifications gives the rows w1-0 and w1-1, of which w1-0 shows
 * stamp and name.
 */
const rowsOf = (welder: WelderRecord): Row[] =>
  continuityRows(welder).map((row, at) => ({ ...row, id: `${welder.id}-${at}`, welder, isFirst: at === 0 }))

/** What stands in place of an empty register. */
export const firstWelder = extendable(
  (): Empty => ({
    heading: 'No welders yet',
    text: 'Welders are shared by every project.',
    buttons: [['Add a welder', 'add-welder']],
  }),
)

function weldersView(): Html {
  // Welders are sorted before they are spread into rows, which keeps the rows of one together with
  // the named row on top. Sorting the rows afterwards could part them. toSorted works on a copy,
  // so the stored order stays. A welder without qualifications would yield no row from rowsOf,
  // hence the single bare one.
  const rows = db.welders
    .toSorted((a, b) => NUMCMP(a.stamp, b.stamp))
    .flatMap(welder => (welder.quals.length > 0 ? rowsOf(welder) : { id: welder.id, welder, isFirst: true }))
  // The button starts the add-welder command and a row the edit-welder action; both end in the
  // same dialog. The continuity log stands below the register, since its entries move the due
  // dates above.
  return html`${screenHead(
    'Welders',
    'Shared across all projects. Continuity rolls forward with every weld and continuity entry in the process: due = last use + the continuity period.',
    html`<button class="button main-action" data-act="add-welder">Add welder</button>`,
  )}
  ${register({
    id: 'welders',
    label: 'Welders',
    columns: COLUMNS,
    rows,
    recordId: row => row.welder.id,
    open: 'edit-welder',
    empty: firstWelder(),
  })}
  ${continuityLog()}`
}

export function installWelders(): void {
  EXT.views.welders = { draw: weldersView, label: 'Welders', icon: 'welders', section: 'Welding QC', place: 40 }
}
