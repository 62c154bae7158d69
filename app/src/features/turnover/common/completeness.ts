// What a turnover book will lack: everything that the client asks for and that is not on record yet.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Database, Project } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { lotMissing } from '../../filler-metal/common/filler-metal.ts'
import { isJointDone } from '../../flange-joints/common/records.ts'
import { openTreatment } from '../../heat-treatment/common/open-treatment.ts'
import { withReport } from '../../materials/common/weld-heats.ts'
import { isOpenPunch } from '../../test-packs/common/records.ts'
import { isUnfinished } from '../../welding/common/cut-out.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import { buildLots, lotLabel } from '../../welding/common/nde-lots.ts'
import { selectedShare } from '../../welding/common/nde-selection.ts'
import { openNde } from '../../welding/common/open-nde.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { proceduresOf } from './procedures.ts'
import { punchIn, type TurnoverScope } from './scope.ts'

/**
 * Compares what a turnover book covers with the registers and gives a list of checks, each with
 * the names of what is still missing. The scope comes already cut to the book, while the records
 * bring the whole project and the company's registers to look things up in. Two small helpers turn
 * a list and a test into a check, one for welds and one for plain names. Checks that do not apply
 * to the project are left out instead of reading 0 of 0. No state is kept between calls, so the
 * result holds only for the records passed in.
 */
export interface CompletenessCheck {
  label: string
  missing: readonly Missing[]
  /** Absent where no number tells how many there should be. */
  total?: number
}

export interface Missing {
  name: string
  /** The action that opens its record. */
  opens?: readonly [action: string, id: string]
}

/** The registers of the company, and of the project all else. */
type Records = Pick<Database, 'wps' | 'welders' | 'consumables' | 'punch' | 'testPacks' | 'systemsMc'> & {
  project: Project
  welds: readonly WeldRecord[]
  /**
   * The database may have no such list, so the caller has to pass one, if only an empty one.
   */
  materials: NonNullable<Database['materials']>
}

/**
 * The total is the length of what is passed, so a caller must first narrow the welds to those that
 * the question concerns.
 */
const ofWelds = (
  label: string,
  covered: readonly WeldRecord[],
  isMissing: (weld: WeldRecord) => boolean,
): CompletenessCheck => ({
  label,
  total: covered.length,
  missing: covered.filter(isMissing).map(weld => ({ name: weldName(weld), opens: ['open-weld', weld.id] })),
})

/**
 * For names that stand for no single record here, so the entries carry no action to open one.
 */
const ofNames = (label: string, names: readonly string[], isMissing: (name: string) => boolean): CompletenessCheck => ({
  label,
  total: names.length,
  missing: names.filter(isMissing).map(name => ({ name })),
})

export function toCompleteness(scope: TurnoverScope, records: Records): CompletenessCheck[] {
  const { welds, packs, joints, heats, systems } = scope
  const { project, wps, welders, consumables, systemsMc } = records
  const nde = openNde(project)
  // A weld without a result is left to the check before, and is not counted again for its report.
  const examined = welds.filter(({ ndeResult }) => ndeResult)
  const isDay = remember(validDate)
  // A weld that has no valid weld date yet cannot be blamed for a missing filler lot.
  const welded = welds.filter(({ weldDate }) => isDay(weldDate))
  // Grouped by key, because the heats of the scope are keys too. One heat can have several
  // reports.
  const reports = Map.groupBy(withReport(records.materials), ({ heat }) => nameKey(heat))
  // Counts reports and not heats: of three heats with 2, 2 and no reports, this holds 4, and the
  // third heat is missing only in the check for heat numbers.
  const matching = heats.flatMap(heat => reports.get(heat) ?? [])
  const procedures = proceduresOf(scope, wps)
  /** Whether a revision lacks its document, by the number of the procedure. */
  const unpapered = new Map<string, boolean>()
  // One revision without a document marks the whole procedure, in whatever order the rows come:
  // first without and then with a document still gives true. A name that has no row in the
  // register is not in the map, and the check below takes that as missing as well.
  for (const { number, doc } of procedures.rows)
    unpapered.set(nameKey(number), !doc || unpapered.get(nameKey(number)) === true)
  // One qualification with a document is enough for a welder. The stamps become keys, as those of
  // the scope are.
  const papered = new Set(
    welders.filter(({ quals }) => quals.some(({ doc }) => doc)).map(({ stamp }) => stampKey(stamp)),
  )
  const certified = new Set(systemsMc.filter(({ mc }) => mc).map(({ system }) => system))
  // Items of category C may follow after handover, so they hold up no book. Those without a
  // category are left out too.
  const punch = punchIn(scope, records.punch, records.testPacks).filter(
    ({ category }) => category === 'A' || category === 'B',
  )
  return [
    ofWelds('Welds complete and visually accepted', welds, isUnfinished),
    ofWelds('NDE results in and accepted', welds.filter(nde.isNeeded), nde.isOpen),
    ofWelds('NDE results with the report filed', examined, ({ ndeDoc }) => !ndeDoc),
    ...samples(scope, records),
    ...treatments(scope, records),
    ofNames('Heat numbers with an MTR', heats, heat => !reports.has(heat)),
    {
      label: 'MTRs with the document filed',
      total: matching.length,
      missing: matching
        .filter(({ doc }) => !doc)
        .map(({ heat = '' }) => ({ name: `Heat ${heat}`, opens: ['go', 'materials'] as const })),
    },
    ofNames(
      'WPS with the document filed',
      [...unpapered.keys(), ...procedures.unknown],
      number => unpapered.get(number) !== false,
    ),
    ofNames('Welders with a WPQ filed', scope.stamps, stamp => !papered.has(stamp)),
    {
      label: 'Test packs accepted',
      total: packs.length,
      missing: packs
        .filter(({ status }) => status !== 'Accepted')
        .map(({ id, number }) => ({ name: number, opens: ['tp-open', id] as const })),
    },
    {
      label: 'Punch A and B closed',
      missing: punch.filter(isOpenPunch).map(({ id, number, description = '' }) => ({
        name: number || description,
        opens: ['punch-edit', id] as const,
      })),
    },
    ...(joints.length > 0
      ? [
          {
            label: 'Flange joints verified / final',
            total: joints.length,
            missing: joints
              .filter(joint => !isJointDone(joint))
              .map(({ id, tag }) => ({ name: tag, opens: ['joints-edit', id] as const })),
          },
        ]
      : []),
    ...(consumables.length > 0 ? [ofWelds('Welds with a filler lot', welded, lotMissing(wps))] : []),
    ...(systemsMc.length > 0 && systems.length > 0
      ? [ofNames('Systems with a signed MC certificate', systems, system => !certified.has(system))]
      : []),
  ]
}

/** Lots that lie within the book: what others lack may be the work of another test pack. */
function samples({ welds }: TurnoverScope, { project, welds: all, wps }: Records): CompletenessCheck[] {
  // Compares the weld objects themselves, so the scope must hold the same objects as the records.
  // Copies would match no lot.
  const covered = new Set(welds)
  // Lots are built from all welds of the project, since building them from the book's welds alone
  // would change their size. A lot of 20 with 18 in the book is then left out.
  const lots = buildLots(project, all, { wps }).filter(({ welds }) => welds.every(weld => covered.has(weld)))
  const missing = lots
    .filter(lot => selectedShare(lot) < 100)
    .map(lot => ({ name: lotLabel(lot), opens: ['go', 'lots'] as const }))
  return lots.length > 0 ? [{ label: 'NDE lots sampled as the rules ask', total: lots.length, missing }] : []
}

function treatments({ welds }: TurnoverScope, { project, welds: all }: Records): CompletenessCheck[] {
  // Worked out from all welds of the project, though only those of the book are asked about below.
  const { isNeeded, open } = openTreatment(project, all)
  const needed = welds.filter(isNeeded)
  // A weld counts once, however many of its treatments or tests are open.
  return needed.length > 0 ? [ofWelds('PWHT, hardness and PMI done', needed, weld => open(weld).length > 0)] : []
}

/** "4 of 12 outstanding" */
export const outstanding = ({ missing, total }: CompletenessCheck): string =>
  `${missing.length.toLocaleString('en')}${total === undefined ? '' : ` of ${total.toLocaleString('en')}`} outstanding`
