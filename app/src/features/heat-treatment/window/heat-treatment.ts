// Which welds need heat treatment, a hardness test or PMI, and where each of them stands.
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, screenHead, tile } from '../../../base/kernel/window/screen.ts'
import { type Chip, chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { tickedRows } from '../../../base/reports/window/ticked-rows.ts'
import { byDrawing, drawingText } from '../../welding/common/named-weld.ts'
import type { ExamEntry, HeatRuleRow, WeldRecord } from '../../welding/common/records.ts'
import { lengthLabel, showWall } from '../../welding/window/size-unit.ts'
import { concession } from '../../welding/window/weld-flags.ts'
import { pWelds, weldsInOrder } from '../../welding/window/weld-list.ts'
import {
  examsBy,
  type HeatRequirement,
  type HeatState,
  type HeatStatus,
  heatReqs,
  heatStatus,
} from '../common/heat-treatment.ts'
import { beyondSamples, isOfEachWeld, lacking, type Sample, startSamples } from '../common/samples.ts'
import { heatFlagsInSteps } from '../common/treatment-checks.ts'
import { type HeatMethod, limitText } from '../common/treatment-exams.ts'
import { recordHeat } from './record-treatment.ts'
import { heatRules, heatRulesCard, installHeatRules } from './treatment-rules.ts'

/**
 * One weld with its states and requirement side by side. The id repeats weld.id because ticking,
 * row marks and the export look rows up by it.
 */
interface Row extends HeatStatus {
  id: string
  weld: WeldRecord
}

/**
 * One result feeds the tiles, the rules card, the table and the export, so their numbers agree
 * with each other.
 */
interface Requirements {
  /** Welds that need something, by drawing and number. */
  rows: readonly Row[]
  /** How many welds each rule covers. */
  covered: ReadonlyMap<HeatRuleRow, number>
  /**
   * Used for the methods asked on a share of the welds, where the number due belongs to the group
   * and not to single welds.
   */
  samples: readonly Sample[]
}

const requirements = (): Requirements => memoData('heat treatment', findRequirements)

/**
 * Works in two passes. The first finds the requirement and status of each weld and feeds the
 * samples; the second revises the states, because whether a share has been met is known only after
 * the last weld has been added.
 */
function findRequirements(): Requirements {
  const project = proj()
  const reqOf = heatReqs(project)
  const covered = new Map<HeatRuleRow, number>()
  const rows: Row[] = []
  const samples = startSamples()
  // Without rules no weld is walked, and the card, tiles and table get empty collections.
  if (heatRules().length === 0) return { rows, covered, samples: [] }
  for (const weld of byDrawing(weldsInOrder())) {
    const req = reqOf(weld)
    // Counted before the skip below, so a weld counts for its rules even if they ask for nothing.
    // The key is the rule object itself: heatRulesCard finds the number only with the same object,
    // not with a copy.
    for (const rule of req.rules) covered.set(rule, (covered.get(rule) ?? 0) + 1)
    if (!req.pwht && !req.ht && !req.pmi) continue
    const status = heatStatus(project, weld, req)
    samples.add(weld, status)
    rows.push({ id: weld.id, weld, ...status })
  }
  // Needs the full samples, so it cannot move into the loop. What beyondSamples returns is spread
  // last and replaces the states found for the weld alone.
  const left = rows.map(row => ({ ...row, ...beyondSamples(row, samples.isComplete) }))
  return {
    rows: left,
    covered,
    samples: samples.all(),
  }
}

/**
 * A rejected result keeps a weld on the list just as a missing one does: PWHT done with hardness
 * rejected is still outstanding.
 */
const isOutstanding = ({ pwht, ht, pmi }: HeatStatus): boolean =>
  [pwht, ht, pmi].some(state => state === 'due' || state === 'reject')

const FILTERS = { open: 'Outstanding', all: 'All with a requirement' } as const

/**
 * Kept outside the view, so the choice survives a redraw. It is changed by the heat-filter action.
 */
let filter: keyof typeof FILTERS = 'open'

const shown = (): readonly Row[] => (filter === 'all' ? requirements().rows : requirements().rows.filter(isOutstanding))

/**
 * Gets the function and not a list, so the rows are looked up under the filter that holds at that
 * moment.
 */
const ticked = tickedRows('heat', shown, ({ weld }) => `weld ${weld.weldNo}`)

/**
 * 'na' is left out of the type because state() answers it with a dash. A state added to HeatState
 * will not compile until it has a tag here.
 */
const STATES: Record<Exclude<HeatState, 'na'>, (label: string) => Html> = {
  due: label => html`<span class="tag warn">${label} due</span>`,
  done: label => html`<span class="tag good">✓ ${label}</span>`,
  reject: label => html`<span class="tag bad">✕ ${label}</span>`,
}

const state = (is: HeatState, label: string): Html | string => (is === 'na' ? '—' : STATES[is](label))

/**
 * A function, so that lengthLabel is asked again at each draw instead of once when the module
 * loads.
 */
const columns = (): readonly Column<Row>[] => [
  ticked.column,
  { label: 'Weld', cell: ({ weld }) => weld.weldNo },
  { label: 'Drawing', cell: ({ weld }) => drawingText(weld), style: 'whole' },
  { label: 'P-No', cell: ({ weld }) => weld.pNo },
  { label: lengthLabel('Thk'), cell: ({ weld }) => showWall(weld.thk), style: 'number' },
  { label: 'Welded', cell: ({ weld }) => weld.weldDate },
  {
    label: 'PWHT',
    cell: ({ pwht }) => state(pwht, 'PWHT'),
    // Blank parts are dropped before joining, so a rule with only a temperature shows no stray
    // dot.
    tip: ({ req: { pwht } }) => pwht && [pwht.temp, pwht.hold].filter(Boolean).join(' · '),
  },
  {
    label: 'Hardness',
    cell: ({ ht, req }) => html`${state(ht, 'HT')} ${req.ht && html`<small>${hardnessAsked(req)}</small>`}`,
    tip: ({ req }) => req.ht && hardnessAsked(req),
    style: 'whole',
  },
  { label: 'PMI', cell: ({ pmi, req }) => html`${state(pmi, 'PMI')} <small>${shareText(req.pmi)}</small>` },
  {
    label: 'Records',
    // The cell and its tip hold the same list, on one line here and one record per line in the
    // tip.
    cell: ({ weld }) => records(weld).join(' · '),
    tip: ({ weld }) => records(weld).join('\n'),
    style: 'wide',
  },
]

/** "≤225 HB on 10%" of the welds, "190–250 HB" */
const hardnessAsked = (req: HeatRequirement): string =>
  `${req.ht?.min === undefined ? '≤' : `${req.ht.min}–`}${limitText(req)} ${shareText(req.ht)}`.trim()

/**
 * Gives "on 10%" for a share of 10, and nothing if there is no requirement or it applies to each
 * weld. The space this leaves at the end of hardnessAsked is trimmed there.
 */
const shareText = (asked: { pct: number } | undefined): string =>
  asked && !isOfEachWeld(asked) ? `on ${asked.pct}%` : ''

/**
 * An exam without a result reads as pending, and other blank parts are left out: HT with report
 * R-7 and readings 185, 192 becomes "HT pending R-7 (185, 192)".
 */
const records = (weld: WeldRecord): string[] =>
  (weld.exams ?? [])
    .filter(({ method }) => ['PWHT', 'HT', 'PMI'].includes(method))
    .map(({ method, result, report, readings }) =>
      [method, result || 'pending', report, readings && `(${readings})`].filter(Boolean).join(' '),
    )

const RECORD: readonly (readonly [HeatMethod, string])[] = [
  ['PWHT', 'PWHT'],
  ['HT', 'hardness'],
  ['PMI', 'PMI'],
]

/**
 * The tiles and the chip counts use all rows, whatever the filter; the table alone takes shown().
 */
function heatView(): Html {
  const { rows, covered, samples } = requirements()
  const count = (is: (row: Row) => boolean) => rows.filter(is).length
  // Adds two kinds of due work. Welds that must each be examined are counted one by one, while a
  // share adds only what its sample still lacks. With 12 welds due at each weld and a sample
  // lacking 3, the tile says 15.
  const due = (label: string, method: 'pwht' | 'ht' | 'pmi') => {
    const ofShares = samples.filter(sample => sample.method === method && !isOfEachWeld(sample))
    // Rows asked on a share are skipped here, or they would be counted again through their sample.
    // PWHT is counted by weld without asking for a share.
    const number =
      count(({ req, ...row }) => row[method] === 'due' && (method === 'pwht' || isOfEachWeld(req[method]))) +
      ofShares.reduce((sum, sample) => sum + lacking(sample), 0)
    return tile(label, number, number ? 'warn' : '')
  }
  // Counted over all rows with a requirement, not just those that the filter shows.
  const selected = count(({ id }) => ticked.ids().has(id))
  const over = count(({ ht }) => ht === 'reject')
  const filters: Chip[] = [
    ['open', FILTERS.open, count(isOutstanding)],
    ['all', FILTERS.all, rows.length],
  ]
  return html`${screenHead(
    'PWHT, hardness & PMI',
    'Which welds need post-weld heat treatment, a hardness check or PMI comes from the rules below (P-No, thickness, line class) — set them from the code and the client spec. Record a whole furnace load or local-heat chart against many welds at once.',
    html`<button class="button" data-act="heat-export">Export</button>
      <button class="button main-action" data-act="heat-record" data-v="PWHT">Record PWHT for selected</button>`,
  )}
  <div class="tiles">${tile('Welds with a requirement', rows.length)}${due('PWHT due', 'pwht')}${due('Hardness due', 'ht')}${due('PMI due', 'pmi')}
    ${tile('Over hardness limit', over, over ? 'bad' : '')}</div>
  ${heatRulesCard(covered)}
  <div class="section-head"><h2>Welds</h2></div>
  <div class="toolbar">${chips('heat-filter', filter, filters)}
    <span class="apart">${selected > 0 && html`<b>${selected} selected</b>`}${RECORD.map(
      ([method, what]) =>
        html`<button class="button small" data-act="heat-record" data-v="${method}">Record ${what} for selected</button>`,
    )}</span></div>
  ${register({
    id: 'heatWelds',
    label: 'Welds with a requirement',
    columns: columns(),
    rows: shown(),
    open: 'open-weld',
    mark: ({ id }) => (ticked.ids().has(id) ? 'picked' : ''),
    empty: { text: nothing(rows.length > 0) },
  })}`
}

/**
 * Takes whether there are rows before filtering. That tells an empty "Outstanding" list, where the
 * work is done, from rules that match no weld and from having no rules.
 */
function nothing(hasRequirement: boolean): string {
  if (hasRequirement) return 'Nothing outstanding.'
  return heatRules().length > 0
    ? 'No weld matches the rules yet.'
    : 'Add rules above to see which welds need PWHT, hardness or PMI.'
}

/**
 * Follows the order of pWelds and not the order by drawing on the screen. The filter plays no
 * part, and welds without a requirement are left out.
 */
function requirementRows(): SheetRow[] {
  const statuses = new Map(requirements().rows.map(row => [row.id, row]))
  return pWelds().flatMap(weld => {
    const status = statuses.get(weld.id)
    return status ? [requirementRow(status)] : []
  })
}

/**
 * Writes the states as plain words, after the samples were taken into account. Unlike the table,
 * the PMI column gives the percentage even if each weld needs it.
 */
function requirementRow({ weld, req, pwht, ht, pmi }: Row): SheetRow {
  // Joins one field over all exams of a method. Readings use a semicolon because one exam's
  // readings may hold commas: "185, 192" and "178" become "185, 192; 178".
  const noted = (method: HeatMethod, field: keyof ExamEntry, between: string) =>
    examsBy(weld, method)
      .map(exam => exam[field])
      .filter(Boolean)
      .join(between)
  return {
    Weld: weld.weldNo,
    Drawing: weld.drawing,
    'P-No': weld.pNo,
    Thickness: weld.thk,
    'Weld Date': weld.weldDate,
    'PWHT Required': req.pwht ? 'Yes' : '',
    'PWHT Status': pwht,
    'PWHT Chart': noted('PWHT', 'report', ', '),
    'Hardness Limit': req.ht ? hardnessAsked(req) : '',
    'Hardness Status': ht,
    Readings: noted('HT', 'readings', '; '),
    'PMI Required': req.pmi ? `${req.pmi.pct}%` : '',
    'PMI Status': pmi,
    Rules: req.rules.map(({ label }) => label).join('; '),
  }
}

export function installHeat(): void {
  EXT.views.heat = {
    draw: heatView,
    label: 'PWHT, hardness & PMI',
    icon: 'heat',
    section: 'Welding QC',
    place: 110,
  }
  // The project is looked up when the flags are asked for, not at installation, so the flags
  // follow a change of project.
  EXT.flags.push(() => heatFlagsInSteps(db, proj().id, concession))
  EXT.actions['heat-filter'] = ({ dataset }) => {
    filter = dataset.v as keyof typeof FILTERS
    render()
  }
  EXT.actions['heat-record'] = async ({ dataset }) => {
    // Ticks go only once something was recorded; after a cancelled form the selection is still
    // there for another try. The redraw below then shows the cleared ticks.
    if (await recordHeat(dataset.v as HeatMethod, ticked.ids())) ticked.clear()
    render()
  }
  EXT.actions['heat-export'] = () => exportX('PWHT hardness PMI', [{ name: 'Requirements', rows: requirementRows() }])
  ticked.install()
  installHeatRules()
}
