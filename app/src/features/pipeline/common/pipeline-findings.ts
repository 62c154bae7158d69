// Girth welds of a pipeline that still have to be examined.
import { validDate } from '../../../base/kernel/common/days.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { girthWeldShare, type Share } from '../../../trade/girth-weld-nde.ts'
import { weldersOf } from '../../../trade/typed-values.ts'
import { shareOf } from '../../welding/common/nde-lots.ts'
import { jointCode } from '../../welding/common/nde-rules.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { GIRTH_WELD_METHODS, type PipelineSettings } from './records.ts'

const ABOUT = { category: 'Pipeline', view: 'pipeline' }

/** The rules speak of butt welds; whatever else a log calls its girth welds counts as one. */
const OTHER_JOINTS = new Set(['SW', 'FW', 'BR', 'SEAL', 'ATT'])

const VOLUMETRIC = new Set(GIRTH_WELD_METHODS)

/** Also one that was examined without having been selected before. */
export const isSelected = ({ ndeSelected, exams = [] }: WeldRecord): boolean =>
  Boolean(ndeSelected) || exams.some(({ method, result }) => result && VOLUMETRIC.has(method))

interface GirthWelds {
  /** Crossings and tie-ins that nobody selected, though all are examined. */
  tieIns: WeldRecord[]
  /** Of the others, those of which the same share is examined: a day's, or a welder's on that day. */
  groups: Map<string, WeldRecord[]>
  unplaced: WeldRecord[]
}

export function* girthWelds(share: Share, welds: readonly WeldRecord[]): Steps<GirthWelds> {
  const tieIns: WeldRecord[] = []
  const unplaced: WeldRecord[] = []
  const groups = new Map<string, WeldRecord[]>()
  const welders = remember(weldersOf)
  const isGirthWeld = remember((jointType?: string) => !OTHER_JOINTS.has(jointCode(jointType)))
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      const { weldDate = '', station, jointType } = weld
      if (!validDate(weldDate)) continue
      if (!station?.trim()) unplaced.push(weld)
      if (!isGirthWeld(jointType)) continue
      if (weld.crossing || weld.tieIn) tieIns.push(...(isSelected(weld) ? [] : [weld]))
      // Each day has its own share: the films of a good day cover no other.
      else if (!share.ofEachWelder) addTo(groups, weldDate, weld)
      else for (const stamp of welders(weld.welders)) addTo(groups, `Welder ${stamp} on ${weldDate}`, weld)
    }
  }
  return { tieIns, groups, unplaced }
}

export function* pipelineFindings(
  settings: PipelineSettings | undefined,
  welds: readonly WeldRecord[],
): Steps<QcFlag[]> {
  if (!settings?.on) return []
  const share = girthWeldShare(settings)
  const { tieIns, groups, unplaced } = yield* girthWelds(share, welds)
  return [
    ...tieIns.map(tieInFinding),
    ...[...groups].flatMap(([group, made]) => shareFinding(group, made, share)),
    ...stationFinding(unplaced),
  ]
}

function tieInFinding({ id, weldNo, station, crossing }: WeldRecord): QcFlag {
  const place = station ? ` at station ${station}` : ''
  const message = `Weld ${weldNo}${place} is a ${crossing ? 'crossing' : 'tie-in'} weld and needs 100% NDE — not selected`
  return { ...ABOUT, severity: 'high', message, weldId: id, weldNo }
}

function shareFinding(group: string, made: readonly WeldRecord[], { pct, ref, ofEachWelder }: Share): QcFlag[] {
  const needed = shareOf(made.length, pct)
  const had = made.filter(isSelected).length
  const message = ofEachWelder
    ? `${group}: ${had} of ${needed} required welds examined (${pct}% per welder per day, 49 CFR 195.234)`
    : `${group}: ${had} of ${needed} required girth welds selected for NDE (${pct}% — ${ref})`
  return had < needed ? [{ ...ABOUT, severity: 'medium', message }] : []
}

const MOST_NAMED = 6

function stationFinding(welds: readonly WeldRecord[]): QcFlag[] {
  if (welds.length === 0) return []
  const numbers = welds.slice(0, MOST_NAMED).map(({ weldNo }) => weldNo)
  const message = `${welds.length} welded joint(s) have no station recorded: ${numbers.join(', ')}${welds.length > MOST_NAMED ? '…' : ''}`
  return [{ ...ABOUT, severity: 'info', message }]
}
