// Girth welds of a pipeline that still have to be examined.
import { validDate } from '../../../base/kernel/common/days.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { girthWeldShare } from '../../../trade/girth-weld-nde.ts'
import { weldersOf } from '../../../trade/typed-values.ts'
import { jointCode } from '../../welding/common/nde-rules.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { GIRTH_WELD_METHODS, type PipelineSettings } from './records.ts'

const ABOUT = { category: 'Pipeline', view: 'pipeline' }

/** The rules speak of butt welds; whatever else a log calls its girth welds counts as one. */
const OTHER_JOINTS = new Set(['SW', 'FW', 'BR', 'SEAL', 'ATT'])

const VOLUMETRIC = new Set(GIRTH_WELD_METHODS)

const isTieIn = ({ crossing, tieIn }: WeldRecord): boolean => Boolean(crossing || tieIn)

/** Also one that was examined without having been selected before. */
const isSelected = ({ ndeSelected, exams = [] }: WeldRecord): boolean =>
  Boolean(ndeSelected) || exams.some(({ method, result }) => result && VOLUMETRIC.has(method))

export function pipelineFindings(settings: PipelineSettings | undefined, welds: readonly WeldRecord[]): QcFlag[] {
  if (!settings?.on) return []
  const welded = welds.filter(({ weldDate }) => validDate(weldDate))
  const girth = welded.filter(({ jointType }) => !OTHER_JOINTS.has(jointCode(jointType)))
  return [
    ...girth.filter(weld => isTieIn(weld) && !isSelected(weld)).map(tieInFinding),
    ...dayFindings(
      settings,
      girth.filter(weld => !isTieIn(weld)),
    ),
    ...stationFinding(welded.filter(({ station }) => !station?.trim())),
  ]
}

function tieInFinding({ id, weldNo, station, crossing }: WeldRecord): QcFlag {
  const place = station ? ` at station ${station}` : ''
  const message = `Weld ${weldNo}${place} is a ${crossing ? 'crossing' : 'tie-in'} weld and needs 100% NDE — not selected`
  return { ...ABOUT, severity: 'high', message, weldId: id, weldNo }
}

/** Each day has its own share: the welds of a good day cover no other. */
function dayFindings(settings: PipelineSettings, welds: readonly WeldRecord[]): QcFlag[] {
  const { pct, ref, ofEachWelder } = girthWeldShare(settings)
  const groups = new Map<string, WeldRecord[]>()
  for (const weld of welds) {
    const { weldDate, welders } = weld
    if (!ofEachWelder) addTo(groups, weldDate!, weld)
    else for (const stamp of weldersOf(welders)) addTo(groups, `Welder ${stamp} on ${weldDate}`, weld)
  }
  return [...groups].flatMap(([group, made]): QcFlag[] => {
    const needed = Math.ceil((made.length * pct) / 100)
    const had = made.filter(isSelected).length
    const message = ofEachWelder
      ? `${group}: ${had} of ${needed} required welds examined (${pct}% per welder per day, 49 CFR 195.234)`
      : `${group}: ${had} of ${needed} required girth welds selected for NDE (${pct}% — ${ref})`
    return had < needed ? [{ ...ABOUT, severity: 'medium', message }] : []
  })
}

const MOST_NAMED = 6

function stationFinding(welds: readonly WeldRecord[]): QcFlag[] {
  if (welds.length === 0) return []
  const numbers = welds.slice(0, MOST_NAMED).map(({ weldNo }) => weldNo)
  const message = `${welds.length} welded joint(s) have no station recorded: ${numbers.join(', ')}${welds.length > MOST_NAMED ? '…' : ''}`
  return [{ ...ABOUT, severity: 'info', message }]
}
