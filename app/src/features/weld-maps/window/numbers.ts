// The numbered joints of the open project. Only the sheets that a screen shows are numbered: a package has thousands
// of joints, and a key press must not wait for all of them.
import type { WeldMapDrawing, WeldMapProject, WeldMapSettings } from '../common/records.ts'
import { firstNumber, liveJoints, type NumberedRow, needsCheck, numberedSheet } from '../common/weld-numbers.ts'
import { project } from './open-project.ts'

/** A sheet's facts hold as long as nobody changes it: then there is another one in its place. */
interface Counts {
  joints: number
  toCheck: number
  /** Their names. */
  spools: string[]
}

const counted = new WeakMap<WeldMapDrawing, Counts>()

export function countsOf(sheet: WeldMapDrawing): Counts {
  const known = counted.get(sheet)
  if (known) return known
  const live = liveJoints(sheet)
  const spools = [...new Set(live.flatMap(({ spool }) => spool || []))]
  const counts = { joints: live.length, toCheck: live.filter(needsCheck).length, spools }
  counted.set(sheet, counts)
  return counts
}

const numbered = new WeakMap<WeldMapDrawing, { first: number; settings: WeldMapSettings; rows: NumberedRow[] }>()

/** The joints of a sheet of the open project. */
export function rowsOf(sheet: WeldMapDrawing): NumberedRow[] {
  const { settings, drawings } = project!
  let first = firstNumber(settings)
  for (const before of drawings) {
    if (before === sheet) break
    first += countsOf(before).joints
  }
  const known = numbered.get(sheet)
  if (known?.first === first && known.settings === settings) return known.rows
  const rows = numberedSheet(sheet, settings, first)
  numbered.set(sheet, { first, settings, rows })
  return rows
}

let all: { state?: WeldMapProject; rows: NumberedRow[] } = { rows: [] }

/** Of the whole package. */
export function allRows(): NumberedRow[] {
  if (all.state !== project) all = { state: project, rows: project?.drawings.flatMap(rowsOf) ?? [] }
  return all.rows
}
