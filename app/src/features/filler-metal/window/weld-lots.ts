// Which lots of filler metal went into each weld: in the weld's own form, or for many welds at once.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { listed, plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist, field, textInput } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weldPapers } from '../../welding/window/weld-drawer.ts'
import { afterWeldField } from '../../welding/window/weld-form.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { type LotProblem, lotChecker, lotFinder, weldLots } from '../common/filler-metal.ts'
import { lotChoices, weldsOfLot } from './filler-lots.ts'

/** The welded joints, in the order of the log. */
const joints = (): readonly WeldRecord[] =>
  memoData('welded joints', () => pWelds().filter(({ weldDate }) => validDate(weldDate)))

/**
 * Counts within joints(), so a weld without a valid date is not reported as missing its lot.
 */
const withoutLot = (): number =>
  memoData('joints without a lot', () => joints().filter(weld => weldLots(weld).length === 0).length)

/** The lot whose welds alone are listed; all without one. */
let lot = ''

/**
 * Sets the filter and nothing more: it redraws nothing, so traceTab shows the change the next time
 * it runs. An empty text brings back all joints.
 */
export const showWeldsOf = (number: string): void => {
  lot = number
}

/**
 * Built anew on each call of traceTab, with one checker made up front that the cells and tips of
 * all rows share.
 */
function columns(): readonly Column<WeldRecord>[] {
  const problemsOf = lotChecker(db)
  return [
    { label: 'Weld', cell: ({ weldNo }) => html`<b>${weldNo}</b>` },
    { label: 'Drawing', cell: ({ drawing }) => drawing, style: 'whole' },
    { label: 'Welder', cell: ({ welders }) => welders },
    { label: 'Weld date', cell: ({ weldDate }) => weldDate },
    { label: 'WPS', cell: ({ wps }) => wps },
    {
      label: 'Filler lots',
      // The dash only marks an empty cell on screen; traceRows leaves the same cell blank in the
      // sheet.
      cell: weld => weldLots(weld).join(', ') || html`<span class="muted">—</span>`,
      style: 'wide',
    },
    {
      label: 'Check',
      cell: weld => verdict(problemsOf(weld), weld),
      // One problem on each line, in the order the checker gives them; the cell itself shows only
      // how many there are.
      tip: weld =>
        problemsOf(weld)
          .map(({ text }) => text)
          .join('\n'),
    },
  ]
}

/**
 * Three outcomes: a bad tag with the count as soon as there is a problem, a tick for a weld that
 * has lots and no problem, and false for one with neither, so that a weld without lots never gets
 * a tick.
 */
function verdict({ length }: LotProblem[], weld: WeldRecord): Html | false {
  if (length > 0) return html`<span class="tag bad">${plural(length, 'issue')}</span>`
  return weldLots(weld).length > 0 && html`<span class="tag good">✓</span>`
}

/**
 * The sentence on missing lots covers all joints, also while the register below is narrowed to one
 * lot. With a lot chosen the rows come from weldsOfLot and not from joints().
 */
export function traceTab(): Html {
  const missing = withoutLot()
  return html`<div class="toolbar"><span>Welds and the filler lots used on them. ${
    missing > 0
      ? html`<b>${plural(missing, 'welded joint')}</b> have no filler lot recorded.`
      : 'Every welded joint has a filler lot.'
  } Record lots on a weld in its form, or for many welds at once here.</span>
    ${lot && html`<button class="chip" aria-pressed="true" data-act="filler-welds" data-v="" title="Show all welds">Lot ${lot} ✕</button>`}
    <span class="apart"><button class="button small" data-act="lot-assign">Assign a lot to welds…</button></span></div>
  ${register({
    id: 'weldLots',
    label: 'Weld traceability',
    columns: columns(),
    rows: lot ? weldsOfLot(lot) : joints(),
    open: 'open-weld',
    empty: { text: 'No welded joints yet.' },
  })}`
}

/**
 * Ignores the chosen lot: the sheet has all joints even while the tab lists a single lot. Problems
 * are joined by semicolons here, to stay in one cell.
 */
export function traceRows(): SheetRow[] {
  const problemsOf = lotChecker(db)
  return joints().map(weld => ({
    Weld: weld.weldNo,
    Drawing: weld.drawing,
    Welder: weld.welders,
    'Weld Date': weld.weldDate,
    WPS: weld.wps,
    'Filler Lots': weldLots(weld).join(', '),
    Issues: problemsOf(weld)
      .map(({ text }) => text)
      .join('; '),
  }))
}

/**
 * Both the choices on screen and the values the code compares: assignLots looks for the second and
 * isMeant for the third, while the first is what remains. Rewording one means changing its
 * comparison too.
 */
const MODES = ['Add to them', 'Replace them', 'Only welds with none'] as const

/**
 * What the form gives back. An empty drawing, stamp, from or to sets no limit, so with all four
 * empty only the mode decides which welds are meant.
 */
interface Assignment {
  lot: string
  drawing: string
  stamp: string
  from: string
  to: string
  mode: (typeof MODES)[number]
}

/**
 * Picks from pWelds() and not from joints(), so a weld without a date can get its lot as well,
 * provided no date limit is given.
 */
async function assignLots(): Promise<void> {
  const asked = await askFields<Assignment>({
    title: 'Assign a filler lot to welds',
    fields: [
      { k: 'lot', label: 'Lot(s), comma separated', full: true, list: lotChoices(), holdsSeveral: true },
      {
        k: 'drawing',
        label: 'Drawing (blank = any)',
        list: [...new Set(pWelds().map(({ drawing = '' }) => drawing))].filter(Boolean),
      },
      { k: 'stamp', label: 'Welder (blank = any)' },
      { k: 'from', label: 'Welded from', type: 'date' },
      { k: 'to', label: 'Welded to', type: 'date' },
      { k: 'mode', label: 'Existing lots on a weld', type: 'select', options: MODES },
    ],
    values: { mode: 'Only welds with none' },
    // Looks at the split list instead of the raw text, because that list is what gets written to
    // the welds.
    check: ({ lot }) => (listed(lot).length > 0 ? undefined : { lot: 'Give the lot' }),
  })
  if (!asked) return
  const welds = pWelds().filter(weld => isMeant(weld, asked))
  const said = `Lot recorded on ${plural(welds.length, 'weld')}`
  if (welds.length === 0) return toast(said)
  // Has to come before the loop, which changes the weld records in place; taken later, the undo
  // would hold the new lots.
  takeUndo(said)
  for (const weld of welds) {
    // With "A1, B2" on the weld and "B2, C3" typed, adding gives "A1, B2, C3" and replacing gives
    // "B2, C3". The Set drops a repeated lot and keeps the first place of each.
    const kept = asked.mode === 'Replace them' ? [] : weldLots(weld)
    weld.fillerLots = [...new Set([...kept, ...listed(asked.lot)])].join(', ')
  }
  commit(welds)
  showUndo(said)
}

/**
 * Dates are compared as text, which works because year, month and day stand in that order. A weld
 * without a date fails any "from", but an empty text sorts before every "to", hence the extra test
 * there. For the stamp it is enough that one of several welders matches.
 */
function isMeant(weld: WeldRecord, { drawing, stamp, from, to, mode }: Assignment): boolean {
  const { weldDate = '' } = weld
  return (
    (!drawing || weld.drawing === drawing) &&
    (!stamp || weldersOf(weld.welders).includes(stampKey(stamp))) &&
    (!from || weldDate >= from) &&
    (!to || (weldDate !== '' && weldDate <= to)) &&
    (mode !== 'Only welds with none' || weldLots(weld).length === 0)
  )
}

/**
 * Answers only for the welders field, so the lots appear once in the form. The id of the datalist
 * must match the list named in the input.
 */
function lotField(weld: WeldRecord, key: keyof WeldRecord): Html | false {
  if (key !== 'welders') return false
  const hint = db.consumables.length > 0 ? 'pick or type, comma separated' : 'add lots under Consumables'
  return html`${field('Filler lot(s)', textInput('fillerLots', weld.fillerLots, { list: 'weldFillerLots', holdsSeveral: true, hint }))}
    ${datalist('weldFillerLots', lotChoices())}`
}

/** From a weld to its lots, each with its certificate. */
function lotLinks(weld: WeldRecord): Html[] {
  const lotOf = lotFinder(db.consumables)
  // A lot typed on the weld but not found among the consumables gets no button, as there is no
  // record to open.
  const lots = weldLots(weld).flatMap(number => lotOf(number) ?? [])
  return lots.map(
    ({ id, lot, cls }) =>
      html`<button class="button small" data-act="lot-edit" data-id="${id}" title="${cls}: the lot with its certificate">Lot ${lot}</button>`,
  )
}

/**
 * The name of the action must equal the data-act of the button in traceTab, or a click finds no
 * handler.
 */
export function installWeldLots(): void {
  afterWeldField.add(lotField)
  weldPapers.add(lotLinks)
  EXT.actions['lot-assign'] = assignLots
}
