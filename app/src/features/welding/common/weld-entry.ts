// What people type into a weld, turned into what the record keeps.
import type { Project } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { isSchedule, lengthsIn } from '../../../trade/lengths.ts'
import { isOnlyDn, npsOf, npsOfDn, odOf } from '../../../trade/nominal-sizes.ts'
import { fmtNps, numOf, odOfRec, pipeOf, read, type SizeUnit } from '../../../trade/pipe-sizes.ts'
import { wallThickness } from '../../../trade/pipe-walls.ts'
import { pNoOf } from '../../../trade/steels.ts'
import { greatestWall, wallOf } from '../../../trade/typed-values.ts'
import { jointCode } from './nde-rules.ts'
import type { WeldRecord } from './records.ts'

/** A typed size as the record keeps it: an NPS when it is a standard one, else the outside diameter in inches. */
export function sizeFields(written: string | undefined, unit: SizeUnit): { size: string; od: string } {
  const typed = saidOnce(String(written ?? ''))
  const text = typed.replace(BESIDE_SIZE, '').trim().replace(REDUCED_BY_SLASH, ' x ')
  if (!text) return { size: '', od: '' }
  const isInInches = /["”″]|\d ?in/i.test(typed)
  // The shell of a vessel or tank: no pipe is as wide.
  if (isInInches && isNoNps(Number(text))) return { size: '', od: text }
  if (isInInches && unit === 'odmm') return sizeFields(text, odOf(numOf(text)) ? 'nps' : 'od')
  const tube = isInInches ? undefined : tubeIn(text)
  if (tube) return sizeFields(tube.od, unit)
  const ends = text.split(BETWEEN_ENDS)
  if (ends.length > 1) return { size: reducingSize(text, ends), od: '' }
  const isMetric = isOutsideDiameter(text)
  const [length] = lengthsIn(typed)
  const isOther = isMetric || length?.isOutside || length?.unit === 'mm' || length?.unit === 'DN'
  if (unit === 'nps' && !isOther) return { size: text.replace(NOMINAL, ''), od: '' }
  const { od } = read(text, isMetric ? 'odmm' : unit)
  if (od === undefined) return { size: text, od: '' }
  const nps = npsOf(od)
  return nps === undefined ? { size: '', od: String(od) } : { size: fmtNps(nps), od: '' }
}

/** "DN 80 / 88,9" and '2" / 60,3 mm' name one pipe, "PN 16" its pressure; "OD 48.3" and "da 63" are millimetres. */
const saidOnce = (size: string): string =>
  size
    .replace(/\bPN ?\d+(?:[.,]\d)?\b/i, '')
    .replace(/(?<=^ *(?:DN ?\d+|[\d /-]+["”″])) ?\/ ?[Øø⌀]? ?\d+[.,]\d+(?: ?mm)?$/i, '')
    .replace(/^\s*(?:O\.?D|da)\b[.:]? ?(\d+(?:[.,]\d+)?)$/i, (_, od) => `${od} ${numOf(od)! > 24 ? 'mm' : 'OD'}`)

/** 'Ø 60.3', '4 in', '4" x sch 40' */
const BESIDE_SIZE = /^\s*[Øø⌀]|["”″]|(?<=\d) ?in(?:ch(?:es)?)?\b\.?| ?x? ?\bsch.*/gi

/** "88,9/60,3" and "DN 100/50" are reducers, but 3/4 and 1.1/2 are none. */
const REDUCED_BY_SLASH = /(?<=^DN ?\d+) ?\/ ?(?=(?:DN ?)?\d+$)|(?<=^\d\d+[.,]\d+) ?\/ ?(?=\d\d+[.,]\d+$)/i

/** "NPS 2", "2 NB" */
const NOMINAL = /^NPS\s*(?=\d)|\s*(?:NP[SD]|N\.?B\.?)$/gi

/** NPS. */
const WIDEST_PIPE = 80

/** A bare 50 or 80 is a DN, and 57 an outside diameter in millimetres: from 14 up every NPS is even. */
export const isNoNps = (size: number): boolean => size > WIDEST_PIPE || isOnlyDn(size) || (size > 14 && size % 2 === 1)

const BETWEEN_ENDS = /(?<=\d(?: ?mm)?)\s*[x×]\s*(?=(?:DN ?)?\d)/i

/** "DN 100 x 80" and "114,3 x 88,9" are 4x3. */
function reducingSize(text: string, ends: string[]): string {
  const lengths = lengthsIn(ends.every(isOutsideDiameter) ? `${text} mm` : text)
  const isMetric = lengths.some(({ unit }) => unit === 'mm' || unit === 'DN')
  const sizes = isMetric ? lengths.map(length => fmtNps(pipeOf(length).nps)) : ['']
  return sizes.every(Boolean) ? sizes.join('x') : text.replace(NOMINAL, '')
}

/**
 * 60.3 is no nominal size, but the diameter of a pipe in millimetres; those in inches with a fraction end at 12.75, but
 * for casings such as 18.625. Some are made in Europe alone: 76.1 and 139.7. A forging of 20.25 is meant in inches.
 */
const isOutsideDiameter = (text: string): boolean =>
  /^\d+[.,]\d+$/.test(text) &&
  (numOf(text) ?? 0) > 13 &&
  (read(text, 'odmm').nps !== undefined || (/[.,]\d{1,2}$/.test(text) && numOf(text)! % 0.25 !== 0))

/** The wall that stands behind a size, "sch 40" or "7,62 mm" of "88,9 x 7,62"; none in a reducing size, such as 6x1. */
export function wallInSize(typed: string | undefined): string {
  const schedule = /\bsch.*/i.exec(typed ?? '')?.[0]
  return schedule ?? tubeIn(typed)?.wall ?? ''
}

/** "29 x 1,5" and "DN 25 (29x1,5)": the outside diameter and the wall in millimetres; of "104x2 / 53x1,5" the wider one's. */
function tubeIn(typed = ''): { od: string; wall: string } | undefined {
  const [one, other, ...more] = typed.split('/').map(tubeOf)
  if (!one || !other || more.length > 0) return tubeOf(typed)
  return numOf(one.od)! < numOf(other.od)! ? other : one
}

function tubeOf(typed: string): { od: string; wall: string } | undefined {
  const [, text = '', od = '', wall = ''] = TUBE.exec(typed.trim()) ?? []
  const [wide = 0, thick = 0] = [od, wall].map(numOf)
  const isTube = /mm|,/i.test(text) || isOutsideDiameter(od) || areNoEnds(wide, thick)
  return isTube && thick < wide / 4 ? { od: `${od} mm`, wall: `${wall} mm` } : undefined
}

const TUBE =
  /^(?:DN ?\d+[ (/:-]+|(?:ISO|Rohr|pipe|tube|OD|da) ?)?((?:[Øø⌀] ?)?(\d+(?:[.,]\d+)?)(?: ?mm)?\s*[x×]\s*(\d+(?:[.,]\d+)?)(?: ?mm)?)\)?(?: (?:DIN|EN|ISO)\b.*)?$/i

/** Never two sizes of pipe: 159x6, and 29x1.5 as dairies have it. But 18x1.5 is an olet, and 24x0.688 in inches. */
const areNoEnds = (od: number, wall: number): boolean =>
  wall >= 1 && !(isNps(od) && isNps(wall)) && !(npsOfDn(od) && npsOfDn(wall))

const isNps = (size: number): boolean => size <= 48 && odOf(size) !== undefined && !isNoNps(size)

/** "sch 80" on a 2-inch pipe is 0.218, 6.02 mm are 0.237; one for which the standards have no wall stays as typed. */
export function thicknessTyped(thickness: string, size: string): string {
  if (/mm\b/i.test(thickness)) return wallOf(thickness)?.toFixed(3) ?? thickness
  if (!isSchedule(thickness) || !size) return thickness
  return wallThickness(size, thickness)?.toFixed(3) ?? thickness
}

/** The P-Number goes with the material, unless somebody entered another. */
export function pNoFor(material: string | undefined, before: Pick<WeldRecord, 'material' | 'pNo'>): string {
  const isOwn = before.pNo && before.pNo !== pNoOf(before.material ?? '')
  return isOwn ? before.pNo! : pNoOf(material ?? '')
}

/**
 * The field in which millimetres stand without their unit, since no such pipe is made in inches, and what to write.
 * `typed` is the wall before it was turned into inches.
 */
export function withoutUnit(
  weld: Pick<WeldRecord, 'size' | 'od' | 'thk' | 'jointType'>,
  typed = weld.thk,
): ['size' | 'thk', string] | undefined {
  const nps = numOf(weld.size) ?? 0
  if (isNoNps(nps)) {
    const metric = npsOfDn(nps) ? `DN ${weld.size}` : `${nps} mm`
    const orShell = nps >= 50 ? `, or "${nps} in" for a shell` : ''
    return ['size', `There is no NPS ${weld.size}: write "${metric}"${orShell}`]
  }
  // The size of a fillet weld between plates is its leg.
  if (jointCode(weld.jointType) === 'FW' && (odOfRec(weld) ?? 0) <= 1.05) return undefined
  const wall = wallOf(weld.thk) ?? 0
  if (wall === 0 || wall < (odOfRec(weld) ?? Infinity) / 2) return undefined
  if (/mm/i.test(typed ?? '')) return ['thk', `This pipe cannot have a wall of ${typed}`]
  const schedule = wallThickness(weld.size, weld.thk) === undefined ? '' : `"sch ${weld.thk}" or `
  return [
    'thk',
    `This pipe cannot have a wall of ${weld.thk} inches: write ${schedule}"${weld.thk} mm", or pick OD (mm) beside Size`,
  ]
}

/** Inches; a thicker coupon qualifies a welder for every wall. */
export const MOST_OF_WELDER = 2

/** Of a limit that lets every weld pass, because its unit was left out: no procedure is qualified for more than 8 inches. */
export const limitDoubt = (limit: string | undefined, most = 8): string =>
  !/["”″]|\d ?(?:mm|in)/i.test(limit ?? '') && (greatestWall(limit) ?? 0) > most
    ? `${limit} inches thick? Write millimetres as "${limit} mm"`
    : ''

/** The known line class that a drawing or line number names as one of its parts: 8-CW-2210-A1 names A1. */
export function lineClassFromRef(project: Project, reference: string | undefined): string {
  const parts = nameKey(reference).split(/[\s\-_/.,"″”]+/)
  const known = (project.settings.lineClasses ?? []).map(row => nameKey(row.lineClass))
  return known.find(lineClass => lineClass && parts.includes(lineClass)) ?? ''
}

/** What a new weld takes over from the one entered last. */
const REPEATED = [
  'drawing',
  'sheet',
  'system',
  'spool',
  'lineClass',
  'size',
  'od',
  'thk',
  'pNo',
  'material',
  'heat1',
  'jointType',
  'wps',
  'welders',
] as const

export function repeatedFields(last: WeldRecord): Partial<WeldRecord> {
  return Object.fromEntries(REPEATED.filter(key => last[key]).map(key => [key, last[key]]))
}
