// The Spools tab: which welds the shop makes as one piece, and a cut sheet for each.

import { plural } from '../../../base/kernel/common/text.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { ACTIONS, INPUTS } from '../../../base/page/events.ts'
import { field } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import { clearSpools, isField, type Spool, spoolAgain, spoolList } from '../common/spools.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { cutSheetButtons, installCutSheets } from './cut-sheets.ts'
import { figures, redraw, TABS, tabHead } from './frame.ts'
import { readMaterials } from './materials.ts'
import { allRows, countsOf } from './numbers.ts'
import { editProject, project, projectOpened } from './open-project.ts'
import { installAssigning, spoolDetail } from './spool-detail.ts'

/** Its name. */
let picked = ''

/**
 * The set counts a spool that runs over two sheets once. Without an open project it is built from
 * undefined, which gives 0.
 */
const countSpools = (): number => new Set(project?.drawings.flatMap(sheet => countsOf(sheet).spools)).size

function draw(): Html {
  const rows = allRows()
  const spools = spoolList(project!, rows)
  // Serves two places: of 10 joints with 3 unspooled, the note speaks of 3 and the figures below
  // show 7 welds spooled.
  const without = rows.filter(({ spool }) => !spool).length
  return html`${tabHead(
    'Spools',
    'Spool the package, then print a cut sheet for each spool: pipe cut pieces, fittings and flanges from the isometric’s bill of materials, the spool’s welds with shop sign-offs, and its weld map.',
  )}
    <section class="card"><h2>Spooling</h2>${spooling(rows.length > 0, spools.length > 0)}
      ${spools.length > 0 && without > 0 && html`<p class="note warn">${plural(without, 'joint has', 'joints have')} no spool yet.</p>`}</section>
    ${spools.length > 0 && spooled(spools, rows.length - without)}`
}

function spooling(hasJoints: boolean, hasSpools: boolean): Html {
  // Zero is a valid first number, so `spoolStart` falls back by ?? and keeps it, while || on
  // `spoolDigits` replaces 0 as well. With neither set, the fields show 3 and 1.
  const { spoolPrefix, spoolDigits, spoolStart } = project!.settings
  const number = (name: string, value: number, limits: Html) =>
    html`<input type="number" data-input="spool-setting" name="${name}" value="${value}" ${limits}>`
  return html`<div class="fields three">
      ${field('Spool prefix', html`<input data-input="spool-setting" name="spoolPrefix" value="${spoolPrefix}" placeholder="SP-" autocomplete="off">`)}
      ${field('Digits', number('spoolDigits', spoolDigits || 3, html`min="1" max="5"`))}
      ${field('First number', number('spoolStart', spoolStart ?? 1, html`min="0"`))}</div>
    <div class="buttons between"><button class="button main-action" data-act="auto-spool" data-once ${!hasJoints && html`disabled`}>${
      hasSpools ? 'Auto-spool again' : 'Auto-spool the package'
    }</button>
      ${hasSpools && html`<button class="button danger" data-act="clear-spools" data-once>Clear spools</button>`}</div>
    <p class="muted">Auto-spool numbers spools continuously in drawing order. Each isometric starts a new spool, a field weld (FW / FFW) ends a spool and is claimed to the higher spool number, and a joint marked <b>New spool starts here</b> on the Drawings tab (a flange break, say) starts a new one. Spool numbers typed on a joint are kept.</p>`
}

function spooled(spools: Spool[], welds: number): Html {
  const holding = spoolsOnSheets(spools)
  // One sheet with several names is enough: with SP-001 alone on one sheet and beside SP-002 on
  // another, both count as shared. A spool of field welds alone is on no list in `holding`, so it
  // does not count.
  const isShared = ({ spool }: Spool) => [...holding.values()].some(names => names.length > 1 && names.includes(spool))
  // An empty `bom` is truthy and so counts as read; excluded sheets are left out of the figure.
  const unread = project!.drawings.filter(({ excluded, bom }) => !excluded && !bom).length
  // `picked` is a name, not a reference, because the spools are built anew on each drawing. After
  // a renumbering it may match none, and then the hint is shown instead of the detail.
  const chosen = spools.find(({ spool }) => spool === picked)
  return html`<section class="card">${figures([
    ['Spools', spools.length],
    ['Welds spooled', welds],
    ['On shared sheets', spools.filter(isShared).length],
    ['Sheets with BOM not read', unread, true],
  ])}${cutSheetButtons()}</section>
    <div class="spools">${register({
      id: 'spoolList',
      label: 'Spools',
      columns: columns(isShared),
      rows: spools.map(spool => ({ ...spool, id: spool.spool })),
      open: 'pick-spool',
      mark: ({ spool }) => (spool === picked ? 'open' : ''),
      empty: { text: '' },
    })}
      <section class="card">${
        chosen
          ? spoolDetail(chosen, holding)
          : html`<p class="muted">Pick a spool to see its welds and assign bill-of-material items on shared sheets.</p>`
      }</section></div>`
}

/** Those with a shop weld on the sheet: what is welded in the field alone takes none of its material. */
function spoolsOnSheets(spools: readonly Spool[]): Map<string, string[]> {
  // Filtering before the grouping means that a sheet with field welds alone gets no entry at all,
  // which is why `spoolDetail` falls back to an empty list.
  const shop = spools.flatMap<NumberedRow>(({ rows }) => rows).filter(({ kind }) => !isField(kind))
  const sheets = Map.groupBy(shop, ({ drawingId }) => drawingId)
  // The set keeps one of each name in order of first appearance: welds of SP-001, SP-001 and
  // SP-002 on a sheet give ['SP-001', 'SP-002'], and the length 2 is what makes the sheet shared.
  return new Map([...sheets].map(([id, rows]) => [id, [...new Set(rows.map(({ spool }) => spool))]]))
}

const columns = (isShared: (spool: Spool) => boolean): Column<Spool>[] => [
  { label: 'Spool', style: 'whole', cell: ({ spool }) => spool },
  {
    label: 'Drawing',
    style: 'whole',
    cell: spool =>
      html`${spool.drawingIds.map(numberOf).join(', ')}${isShared(spool) && html` <small class="muted">shared</small>`}`,
  },
  {
    label: 'Welds',
    // Five welds, four of them made in the shop, read "5 (4 / 1)"; the tip says which number is
    // which.
    cell: ({ rows, shop, field }) =>
      html`${rows.length} <small class="muted">(${shop.length} / ${field.length})</small>`,
    tip: ({ shop, field }) => `${shop.length} in the shop, ${field.length} in the field`,
  },
  { label: 'Sizes', cell: ({ sizes }) => sizes.map(size => `${fmtNps(size)}"`).join(' / ') },
  { label: 'Line', cell: ({ line }) => line },
]

const numberOf = (id: string): string => project!.drawings.find(sheet => sheet.id === id)!.number

async function autoSpool(): Promise<void> {
  const question = 'Number the spools again? Spool numbers typed on a joint are kept; the rest are renumbered.'
  // The first spooling runs without a question, since there are no numbers yet that it could
  // replace.
  if (countSpools() > 0 && !(await askConfirm(question))) return
  let count = 0
  // The edit returns nothing, so the number gets out through `count`. The toast reads it right
  // after `editProject`, which relies on the edit having run by then.
  const spool = (edited: NonNullable<typeof project>) => {
    count = spoolAgain(edited)
  }
  editProject(spool, { withSheets: true })
  if (count > 0) toast(`${plural(count, 'spool')} numbered`)
}

async function clear(): Promise<void> {
  if (!(await askConfirm('Remove every spool number, including ones typed in by hand?'))) return
  // Spool names recur: if the old name stayed, a later spooling that gives out SP-001 again would
  // open that spool without anybody picking it.
  picked = ''
  editProject(clearSpools, { withSheets: true })
}

/** What is stored of each entry. */
const TAKEN: Record<string, (text: string) => string | number> = {
  spoolPrefix: text => text.trim(),
  // Empty, unreadable and 0 all become 3 before the limits apply; '9' is stored as 5 and '-2' as
  // 1.
  spoolDigits: text => Math.min(5, Math.max(1, Number(text) || 3)),
  // Empty or unreadable text is stored as 0, and so is a negative number.
  spoolStart: text => Math.max(0, Number(text) || 0),
}

/**
 * Besides its own controls this wires those that `spoolDetail` draws: the button for reading
 * materials here, the choice of a spool through `installAssigning`.
 */
export function installSpools(): void {
  TABS.spools = { label: 'Spools', place: 30, draw, count: countSpools }
  Object.assign(ACTIONS, {
    'auto-spool': autoSpool,
    'clear-spools': clear,
    'read-materials': ({ dataset }: HTMLElement) => readMaterials(dataset.id!),
    'pick-spool'({ dataset }: HTMLElement) {
      // The register's rows were given the spool name as their id, so this is the name that
      // `spooled` looks for.
      picked = dataset.id!
      void redraw()
    },
  })
  // The input's name is the key both in `TAKEN` and in the settings. A new setting needs its entry
  // in `TAKEN`, or the call here throws.
  INPUTS['spool-setting'] = ({ name, value }) =>
    editProject(({ settings }) => void Object.assign(settings, { [name]: TAKEN[name]!(value) }), { field: name })
  // Wraps what already happens on opening. The name is dropped before the rest runs, so that
  // nothing drawn there opens a spool of the new project that merely has the same name.
  projectOpened.extend(next => () => {
    picked = ''
    next()
  })
  installCutSheets()
  installAssigning()
}
