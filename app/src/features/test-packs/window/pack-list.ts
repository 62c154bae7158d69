// All test packs of the project with what each still lacks, and the punch items that belong to none.
import { validDate } from '../../../base/kernel/common/days.ts'
import { percentOf } from '../../../base/kernel/common/percent.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { shareBar } from '../../../base/page/share-bar.ts'
import { leastText } from '../../../trade/pressures.ts'
import { isAccepted } from '../../welding/common/examinations.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { standingExams } from '../../welding/common/results.ts'
import { isAt, isOpenPunch, PUNCH_CATEGORIES, type TestPackRecord } from '../common/records.ts'
import { packReq, packTag, packWelds, readiness } from './packs.ts'
import { punchTable } from './punch.ts'

/**
 * Every cell works from the pack alone. The Checks column pairs a count with a tip: checks says
 * how many are settled and obstacles names the others.
 */
const COLUMNS: readonly Column<TestPackRecord>[] = [
  { label: 'Pack', cell: ({ number }) => html`<b>${number}</b>`, style: 'whole' },
  // A pack of a line class has its description alone.
  { label: 'System', cell: ({ system, description }) => system || description, style: 'wide' },
  { label: 'Test', cell: ({ code, type }) => [code, type].filter(Boolean).join(' '), style: 'wide' },
  { label: 'Pressure', cell: pressure, tip: pack => packReq(pack)?.ref, style: 'number' },
  { label: 'Welds', cell: pack => packWelds(pack).length, style: 'number' },
  { label: 'Welded', cell: pack => share(packWelds(pack).filter(isWelded).length, packWelds(pack).length) },
  { label: 'NDE done', cell: ndeDone },
  { label: 'Checks', cell: checks, tip: obstacles, style: 'number' },
  { label: 'Readiness', cell: packTag, style: 'whole' },
  { label: 'Punch A/B/C', cell: pack => openPunch(pack).join('/'), style: 'number' },
  { label: 'Planned', cell: ({ planned }) => planned },
  { label: 'Result', cell: ({ result }) => result },
]

/** In the office's own unit alone. */
function pressure(pack: TestPackRecord): string {
  const required = packReq(pack)
  // Cuts from the first bracket on: a text such as "225 psig (15.5 bar)" becomes "225 psig". The
  // reference stays within reach as the tip of the column.
  return required ? leastText(required.least, pack.design).replace(/ \(.*/, '') : '—'
}

/**
 * A date alone is not enough: the weld counts once its visual examination is accepted too.
 */
const isWelded = ({ weldDate, visual }: WeldRecord): boolean => validDate(weldDate) && visual === 'Accept'

/**
 * The bar shows the percentage and its text the plain numbers: 3 of 4 welds give 75 and "3 of 4".
 * Where percentOf gives no number, the bar stays at 0.
 */
const share = (count: number, total: number): Html =>
  shareBar(percentOf(count, total, 0) ?? 0, undefined, `${count} of ${total}`)

/**
 * Measures only the welds that need or have an examination, so the total can be smaller than the
 * number of welds in the pack.
 */
function ndeDone(pack: TestPackRecord): Html | string {
  // A weld counts if it was selected for NDE or has examinations of its own.
  const examined = packWelds(pack).filter(({ ndeSelected, exams = [] }) => ndeSelected || exams.length > 0)
  // All standing examinations must be accepted; one that is pending or rejected keeps the weld
  // out. Note that "every" also holds for an empty list.
  const done = examined.filter(weld => standingExams(weld, weld.ndeSelected).every(isAccepted))
  // A dash instead of an empty bar, so that "nothing to examine" does not look like "nothing
  // done".
  return examined.length > 0 ? share(done.length, examined.length) : '—'
}

function checks(pack: TestPackRecord): string {
  const { checks } = readiness(pack)
  // A waived check counts as settled. With eight checks, six of them ok and one waived, the cell
  // reads 7/8.
  return `${checks.filter(({ ok, waived }) => ok || waived).length}/${checks.length}`
}

function obstacles(pack: TestPackRecord): string {
  // The exact opposite of the count in checks: whatever is missing there gets a line here. Change
  // both conditions together.
  return readiness(pack)
    .checks.filter(({ ok, waived }) => !ok && !waived)
    .map(({ label, detail }) => `${label}: ${detail}`)
    .join('\n')
}

/** Open items by category. */
function openPunch({ id }: TestPackRecord): number[] {
  // Grouped once and kept under this key, so the punch list is not gone through again for each
  // row. The key must not be used for other data.
  const byPack = memoData('open punch of packs', () =>
    Map.groupBy(mine('punch').filter(isOpenPunch), ({ packId }) => packId),
  )
  // Follows the order of PUNCH_CATEGORIES, and a pack without open items gets zeros. The second
  // demo pack, with one A and one B item open, shows 1/1/0. packRows takes the first number as the
  // open A items, so A has to stay in front.
  return PUNCH_CATEGORIES.map(letter => (byPack.get(id) ?? []).filter(({ category }) => category === letter).length)
}

export function packList(): Html {
  const packs = mine('testPacks')
  // Counts the open items of the whole project, those without a pack included.
  const open = mine('punch').filter(isOpenPunch)
  const openA = open.filter(({ category }) => category === 'A').length
  return html`${screenHead(
    'Test packs & punch',
    `Pressure test packs by system and line, the test pressure each code requires, and whether every weld, NDE, PWHT, NCR and A-punch item is done before the test. ${plural(open.length, 'open punch item')} (${openA} A).`,
    html`${packs.length + mine('punch').length > 0 && html`<button class="button" data-act="export-packs">Export</button>`}
      <button class="button" data-act="punch-edit">Add punch item</button>
      <button class="button" data-act="tp-bulk">Create packs from the weld log…</button>
      <button class="button main-action" data-act="tp-edit">New test pack</button>`,
  )}
  ${packs.length > 0 && tiles(packs)}
  ${register({
    id: 'testPacks',
    label: 'Test packs',
    columns: COLUMNS,
    rows: packs.toSorted((a, b) => NUMCMP(a.number, b.number)),
    open: 'tp-open',
    empty: { text: 'No test packs yet. Create one per test boundary and list the isos it covers.' },
  })}
  <div class="section-head"><h2>Punch list</h2></div>
  ${punchTable()}`
}

/** Neither released nor tested yet. A failed one is to be repaired first. */
export const isToBeTested = (pack: TestPackRecord): boolean => !isAt(pack, 'Released', 'Tested', 'Accepted', 'Failed')

/**
 * Sorts the packs by status for the row of tiles above the list.
 */
function tiles(packs: readonly TestPackRecord[]): Html {
  // Takes one or more stages, so Tested and Accepted can share a tile.
  const count = (...stages: Parameters<typeof isAt>[1][]) => packs.filter(pack => isAt(pack, ...stages)).length
  // Released packs are left out, as they have a tile of their own and would otherwise be counted
  // twice.
  const before = packs.filter(isToBeTested)
  // Kept in a variable because it is both the number and the reason for the warning look, which a
  // count of 0 does not get.
  const failed = count('Failed')
  return html`<div class="tiles between">${tile('Test packs', packs.length)}
    ${tile('Ready to test', before.filter(pack => readiness(pack).ready).length)}${tile('Released', count('Released'))}
    ${tile('Tested / accepted', count('Tested', 'Accepted'))}${tile('Failed', failed, failed ? 'bad' : '')}</div>`
}

/**
 * Used for the export of this view and for the sheets in install.ts. The rows keep the order of
 * the records; only the table on the screen is sorted by number.
 */
export const packRows = (): SheetRow[] =>
  mine('testPacks').map(pack => {
    // Undefined when no minimum can be worked out, which leaves the minimum, hold and reference
    // cells empty while the row itself stays.
    const required = packReq(pack)
    // The keys become the headings of the sheet, and their order that of its columns. The minimum
    // is taken from required.pressure, whereas the screen shows a text made from required.least.
    return {
      'Test Pack': pack.number,
      System: pack.system,
      Drawings: pack.drawings,
      Code: pack.code,
      Type: pack.type,
      Medium: pack.medium,
      'Design (psig)': pack.design,
      'Min Test (psig)': required?.pressure,
      'Hold (min)': required?.holdMin,
      Reference: required?.ref,
      Welds: packWelds(pack).length,
      Ready: readiness(pack).ready ? 'Yes' : 'No',
      'Open A': openPunch(pack)[0],
      Status: pack.status,
      Tested: pack.testDate,
      'Pressure Held': pack.testPressure,
      Result: pack.result,
      Witness: pack.witness,
      Client: pack.clientRep,
    }
  })
