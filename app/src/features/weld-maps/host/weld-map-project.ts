// A weld map project and its drawings: sheets are added from PDFs, and their joints found, put in order and joined by
// those of AI assist. All of it changes the project that it is given; the caller saves it.
import { randomBytes } from 'node:crypto'
import { copyFileSync, mkdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import { inBackground } from '../../../base/kernel/host/background.ts'
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import { distance } from '../../../papers/documents/common/geometry.ts'
import type { DetectedJoint, Detection } from '../../../papers/isometrics/common/records.ts'
import type { SheetTitle } from '../../../papers/isometrics/host/read-drawing.ts'
import { inShares } from '../../../papers/isometrics/host/read-package.ts'
import type { AiReading } from '../common/channels.ts'
import type { WeldMapDrawing, WeldMapJoint, WeldMapProject } from '../common/records.ts'
import { DEFAULT_SETTINGS } from '../common/weld-map-settings.ts'

const { readTitles, readDrawing, readMaterialLists, readOrder } = inBackground<
  typeof import('../../../papers/isometrics/host/read-drawing.ts')
>(import.meta.resolve('../../../papers/isometrics/host/read-drawing.ts'), { seconds: 240, megabytes: 1500 })

/** 12 hexadecimal characters. */
export const uid = (): string => randomBytes(6).toString('hex')

export const newProject = (name?: string): WeldMapProject => ({
  id: uid(),
  name: name || 'New project',
  created: new Date().toISOString(),
  settings: structuredClone(DEFAULT_SETTINGS),
  drawings: [],
})

const COVER =
  'Linework but almost no text — looks like a cover sheet, so it was left out of the package. Tick it back in if it is an isometric.'
const SCANNED =
  'This sheet is a scanned image (no drawing data). Add joints by clicking on the drawing, or use AI assist.'
const NO_PIPE =
  'Left out of the package automatically (no pipe or bill of materials found — index, notes or plan sheet). Tick it back in if it is an isometric.'

/** Adds a drawing for each page of a PDF, of which the project keeps a copy in `storeDir`. Answers the new drawings. */
export async function addIsoFile(
  project: Pick<WeldMapProject, 'drawings'>,
  filePath: string,
  storeDir: string,
): Promise<WeldMapDrawing[]> {
  const titles = await inShares((from, to) => readTitles(filePath, from, to))
  const fileName = basename(filePath)
  const file = join(storeDir, `${uid()}-${fileName.replace(/[^\w.-]+/g, '_')}`)
  mkdirSync(storeDir, { recursive: true })
  copyFileSync(filePath, file)
  const added = titles.map((title, page): WeldMapDrawing => {
    const { width, height, rev, vector, isCover } = title
    return {
      id: uid(),
      file,
      fileName,
      page,
      number: title.number || numberFrom(stemOf(fileName), titles.length === 1 ? title.words : []),
      rev,
      sheetLabel: title.sheetLabel || `${page + 1} of ${titles.length}`,
      width,
      height,
      joints: [],
      warnings: vector ? [] : isCover ? [COVER, SCANNED] : [SCANNED],
      vector,
      ...(isCover && { excluded: true, autoExcluded: true }),
    }
  })
  project.drawings.push(...added)
  return added
}

const stemOf = (fileName: string): string => fileName.replace(/\.pdf$/i, '')

/** Files are often named after their drawing, with the revision or a title behind it. */
function numberFrom(stem: string, words: SheetTitle['words']): string {
  const whole = stem.replace(/\s/g, '').toUpperCase()
  const onSheet = words.find(word => word.length >= 8 && whole.includes(word))
  return onSheet ?? /[a-z\d]+(?:-[a-z\d]+){2,}/i.exec(stem)?.[0] ?? stem
}

/** Finds the joints of a drawing. What somebody placed by hand stays; without `replace`, so does all else. */
export async function detectDrawing(
  { settings }: Pick<WeldMapProject, 'settings'>,
  d: WeldMapDrawing,
  { replace = true } = {},
): Promise<Detection> {
  const { found, line, lineBySize, bom, cuts } = await readDrawing(d.file, d.page, d.number, settings.profile)
  d.lineBySize = { ...lineBySize, ...d.lineBySize }
  if (!Object.keys(d.lineBySize).length) d.line ||= line
  const joints = found.joints.map(newJoint)
  if (replace) d.joints = withManual(joints, d.joints.filter(isManual))
  else d.joints.push(...joints.filter(({ pt }) => d.joints.every(joint => distance(joint.pt, pt) > 6)))
  Object.assign(d, {
    bom,
    cuts,
    warnings: d.vector || joints.length ? found.warnings : d.warnings,
    mode: found.mode,
    format: found.format,
    sizes: found.sizesOnSheet,
    analysedAt: new Date().toISOString(),
  })
  // Flanged pipe has no welds, and its sheet perhaps no bill of materials.
  const hasPipe = Boolean(found.pipeWidth) || (found.hasBom && !found.notIso)
  const isNoIso = d.vector && !hasPipe && !joints.length && d.joints.every(({ deleted }) => deleted)
  if (isNoIso && d.excluded === undefined) {
    d.excluded = d.autoExcluded = true
    d.warnings.push(NO_PIPE)
  }
  return found
}

/** A joint that is known by its number lies where the number's leader ends. */
const newJoint = ({ at, pt, tag = '', sizeNote = '', ...found }: DetectedJoint): WeldMapJoint => ({
  id: uid(),
  pt: at ?? pt,
  kind: found.kind,
  tag,
  size: found.size,
  sizeSure: found.sizeSure,
  sizeNote,
  hold: found.hold,
  holdNote: found.holdNote,
  tieIn: found.tieIn,
  existing: found.existing,
  source: found.source,
})

const isManual = ({ manual, deleted }: WeldMapJoint): boolean => Boolean(manual && !deleted)

/** Each manual joint follows the found one that is nearest to it. */
function withManual(found: WeldMapJoint[], manual: WeldMapJoint[]): WeldMapJoint[] {
  const joints = [...found]
  for (const joint of manual) {
    const away = (other: WeldMapJoint) => distance(other.pt, joint.pt)
    const nearest = found.reduce<WeldMapJoint | undefined>((a, b) => (a && away(a) <= away(b) ? a : b), undefined)
    joints.splice(nearest ? joints.indexOf(nearest) + 1 : joints.length, 0, joint)
  }
  return joints
}

/** Puts the joints in the order along the pipe, from the given one or the usual start. */
export async function reorderDrawing(
  { settings }: Pick<WeldMapProject, 'settings'>,
  d: WeldMapDrawing,
  startJointId?: string,
): Promise<WeldMapDrawing> {
  const live = d.joints.filter(({ deleted }) => !deleted)
  const start = live.find(({ id }) => id === startJointId)?.pt
  const order = await readOrder(d.file, d.page, live, start, settings.profile.gap)
  d.joints = [...order.map(at => live[at]!), ...d.joints.filter(({ deleted }) => deleted)]
  return d
}

export async function readMaterials(d: WeldMapDrawing): Promise<WeldMapDrawing> {
  Object.assign(d, await readMaterialLists(d.file, d.page), { materialsReadAt: new Date().toISOString() })
  return d
}

/** Adds what the drawing lacks so far. Answers how many joints were added. */
export function addAiJoints(d: WeldMapDrawing, { joints, drawing }: AiReading, imgW: number, imgH: number): number {
  const before = d.joints.length
  for (const { x, y, kind, tag, size, confidence } of joints) {
    const pt: Point = [(x * d.width) / imgW, (y * d.height) / imgH]
    if (d.joints.some(joint => !joint.deleted && distance(joint.pt, pt) < 10)) continue
    const guess = { sizeSure: false, sizeNote: 'read by AI', ai: true, manual: true, confidence }
    d.joints.push({ id: uid(), pt, kind, tag, size, ...guess })
  }
  if (!d.number || d.number === stemOf(d.fileName)) d.number = drawing.number || d.number
  d.rev ||= drawing.rev
  if (!d.sheetLabel || d.sheetLabel === '1 of 1') d.sheetLabel = drawing.sheet || d.sheetLabel
  d.line ||= drawing.lineNumbers[0]
  d.material ||= drawing.material
  return d.joints.length - before
}
