// In which unit the bare numbers of a log's columns are: what few headings say, the numbers tell.
import { remember } from '../../../base/kernel/common/remember.ts'
import { withUnit } from '../../../papers/readers/forms/lines.ts'
import { inEnglish } from '../../../papers/readers/sheets/headings.ts'
import { scalesIn } from '../../../trade/hardness.ts'
import { MM_PER_INCH } from '../../../trade/lengths.ts'
import { isOnlyDn, npsOf, npsOfDn, odOf } from '../../../trade/nominal-sizes.ts'
import { odOfRec, read } from '../../../trade/pipe-sizes.ts'
import { tempF } from '../../../trade/written-values.ts'
import { isNoNps, limitDoubt, MOST_OF_WELDER, wallInSize } from '../../welding/common/weld-entry.ts'
import type { ImportTable } from './import-tables.ts'

export interface Units {
  /** Of bare numbers under the size. */
  isMetric: boolean
  wall: ReturnType<typeof wallUnit>
  /** Which of size and outside diameter have pipe in millimetres. */
  diameters: readonly string[]
  /** Whether the sizes are outside diameters in inches. */
  isOutside: boolean
  /** Whether sizes such as "12 x 1" are a diameter and a wall in millimetres. */
  hasTubes: boolean
  /** Of bare numbers under the walls that a test qualifies. */
  limit: 'mm' | ''
}

export function unitsIn(table: ImportTable): Units {
  const { columns, rows } = table
  return {
    isMetric: hasMetricSizes(columns, rows),
    wall: wallUnit(columns, rows),
    limit: hasMetricLimits(table) ? 'mm' : '',
    diameters: ['size', 'od'].filter(key => inMillimetres(columns[key], rows)),
    isOutside: areOutsideDiameters(columns.size, rows),
    hasTubes: hasTubes(columns.size, rows),
  }
}

/** "Thk. (mm)" and "DN" say in the heading what the cells leave out: 7.1 is no wall in inches. */
export function withItsUnit(key: string, heading: string, written: string, units: Units): string {
  const { isMetric, wall, limit, diameters, isOutside, hasTubes } = units
  // "190" under "Härte HV10"
  if (key === 'x_HT' && /^[\d.,;/ –-]+$/.test(written)) return [written, ...scalesIn(heading)].join(' ')
  // FM5 of ISO 9606 is no F-No 5.
  if (key === 'fNo' && /^FM\b/i.test(heading)) return written.replace(/^(?=\d)/, 'FM')
  if (key === 'preheat') return inFahrenheit(written, heading)
  if (!LENGTHS.includes(key)) return written
  const cell = inUsualSigns(written)
  const [, letter, schedule] = (key === 'thk' && SCHEDULE.exec(cell)) || []
  if (schedule && (letter || wall === 'SCH' || /\bsch/i.test(heading))) return `SCH ${schedule}`
  // Among them a bare 4 is in inches: there is no DN 4.
  if (isMetric && key === 'size' && WHOLE.test(cell) && npsOfDn(Number.parseFloat(cell))) return `DN ${cell}`
  if (diameters.includes(key) && /^\d+(?:[.,]\d+)?$/.test(cell)) return `${cell} mm`
  if (hasTubes && key === 'size' && TWO_NUMBERS.test(cell) && !wallInSize(cell)) return `${cell} mm`
  if (isOutside && key === 'size' && /^[\d.]+$/.test(cell)) return `${cell} OD`
  // No wall is thinner: beside metric sizes 0.237 is in inches all the same.
  if (wall === 'mm' && key === 'thk' && WALLS.test(cell) && Number.parseFloat(cell) >= 1)
    return cell.replace(/\d+(?:[.,]\d+)?/g, '$& mm')
  // So is a qualified wall of 0.864 beside one of 8 mm.
  return withUnit(cell, LIMITS.includes(key) && limit && !/^0?[.,]\d/.test(cell) ? limit : heading)
}

/** The register has the preheat in °F: 50 under "Preheat (°C)" is 122 there. */
function inFahrenheit(written: string, heading: string): string {
  const isBare = /^[\s≥>=]*\d+(?:\s*min\.?)?\s*$/i.test(written)
  const cell = isBare && /[°º˚]\s?C\b|\(C\)|celsius/i.test(heading) ? written.replace(/\d+/, '$& °C') : written
  return /\d\s?[°º˚]?\s?C\b|celsius/i.test(cell) ? tempF(cell) || written : written
}

const LENGTHS = ['size', 'od', 'thk', 'thkMin', 'thkMax', 'maxThk', 'diaQual']

/** 40, S40S, STD, or those of both pipes: 40/80, 40 x 80. */
const SCHEDULE = /^(S[- ]?(?=\d))?(\d+S?|STD|X{1,2}S)(?:\s*[/x×]\s*(?:S[- ]?)?(?:\d+S?|STD|X{1,2}S))?$/i

/** What DN can be: 1-1/2, 2" and 60.3 are other sizes, also in such a column. */
const WHOLE = /^\d+(?:\.0+)?(?:\s*[x×]\s*\d+)?(?: ?(?:mm|N\.?B\.?))?$/i

const TWO_NUMBERS = /^\d+(?:[.,]\d+)? ?[x×] ?\d+(?:[.,]\d+)?$/

/** 12.7, or 12.7/15.9 where pipe of two walls meets. */
const WALLS = /^\d+(?:[.,]\d+)?(?: ?[/x×-] ?\d+(?:[.,]\d+)?)?$/

/** A nominal bore is in millimetres when it is none of the sizes in inches. */
export const hasMetricSizes = ({ size = '' }: ImportTable['columns'], rows: ImportTable['rows']): boolean =>
  /\bDN\b/.test(inEnglish(size)) ||
  rows.some(row => {
    const cell = row[size] ?? ''
    if (/^\s*DN ?\d/i.test(cell)) return true
    return (/\bN\.?B\b/.test(size) || /^\s*\d+ ?NB\b/i.test(cell)) && isOnlyDn(Number.parseFloat(cell))
  }) ||
  areAllDn(rows.map(row => row[size]?.trim() ?? '').filter(Boolean))

/** Under "Size" some logs have 20, 50 and 80x50: each is a DN, and there is no NPS 50. */
function areAllDn(cells: readonly string[]): boolean {
  const sizes = cells.flatMap(cell => (NOMINAL.test(cell) ? cell.split(/[x×]/).map(Number.parseFloat) : Number.NaN))
  return sizes.every(size => npsOfDn(size) !== undefined) && sizes.some(isOnlyDn)
}

const NOMINAL = /^\d+(?:\.0+)?(?:\s*[x×]\s*\d+)?(?: ?mm)?$/i

/** Whether bare numbers under a size or a diameter are millimetres, as 57, 60.3 and 219 are. In inches some are small. */
function inMillimetres(heading: string | undefined, rows: ImportTable['rows']): boolean {
  const sizes = rows.flatMap(row => row[heading ?? '']?.trim().replace(',', '.') || []).map(Number)
  const isNoSize = (size: number) => isNoNps(size) || (size > 14 && !Number.isInteger(size))
  const isPipe = (size: number) => isNoSize(size) && (OLD_DIAMETERS.includes(size) || npsOf(size / MM_PER_INCH))
  return sizes.every(size => size > 10) && sizes.some(isPipe)
}

/** Beside "29 x 1,5" the "12 x 1" of a log is a tube of 12 mm, and no joint of 12 in. */
const hasTubes = (heading: string | undefined, rows: ImportTable['rows']): boolean =>
  rows.some(row => wallInSize(row[heading ?? '']).endsWith('mm'))

/** 6.625 and 4.5 under "Dia" are the outside diameters of NPS 6 and 4: there is no such nominal size. */
function areOutsideDiameters(heading: string | undefined, rows: ImportTable['rows']): boolean {
  const sizes = rows.flatMap(row => row[heading ?? '']?.trim() || []).map(Number)
  return sizes.every(size => npsOf(size) !== undefined) && sizes.some(size => odOf(size) === undefined)
}

/** Of older standards, and of the tubes of dairies. */
const OLD_DIAMETERS = [57, 76, 108, 133, 159, 29, 35, 41, 53, 85, 104, 129, 154, 204]

/** An outside diameter of 114.3 is that of a pipe in millimetres only. */
const hasMetricDiameters = ({ od = '' }: ImportTable['columns'], rows: ImportTable['rows']): boolean =>
  rows.some(row => {
    const diameter = row[od] ?? ''
    return read(diameter, 'odmm').nps !== undefined && read(diameter, 'od').nps === undefined
  })

/** What bare numbers under "Wall" are: schedules, millimetres where one would fill its pipe in inches, or inches. */
function wallUnit(columns: ImportTable['columns'], rows: ImportTable['rows']): 'SCH' | 'mm' | 'in' {
  const { size = '', thk = '' } = columns
  if (/\b(?:mm|in|inch(?:es)?)\b|"/i.test(thk)) return 'in'
  const walls = rows.flatMap(row => {
    const wall = Number((row[thk] ?? '').replace(',', '.'))
    return wall > 0 ? { wall, fills: wall >= Math.min(THICKEST, (odOfRec({ size: row[size] }) ?? Infinity) / 2) } : []
  })
  const isMetric = hasMetricSizes(columns, rows) || hasMetricDiameters(columns, rows) || inMillimetres(size, rows)
  if (!walls.some(({ fills }) => fills)) return isMetric ? 'mm' : 'in'
  return walls.every(({ wall }) => SCHEDULES.includes(wall)) ? 'SCH' : 'mm'
}

/** Inches. */
const THICKEST = 4

const SCHEDULES = [5, 10, 20, 30, 40, 60, 80, 100, 120, 140, 160]

/** Of what a test qualifies. */
const LIMITS = ['thkMin', 'thkMax', 'maxThk']

/** No test qualifies so many inches, so that all such columns of the register are in millimetres. */
const hasMetricLimits = ({ columns, rows }: ImportTable): boolean =>
  LIMITS.some(key => {
    const heading = columns[key] ?? ''
    const most = key === 'maxThk' ? MOST_OF_WELDER : undefined
    if (/["”″]|\bin(?:ch(?:es)?)?\b/i.test(heading)) return false
    return rows.some(row => {
      const cell = row[heading] ?? ''
      return /^[^a-z"″”/]+$/i.test(cell) && limitDoubt(cell, most) !== ''
    })
  })

/** Japanese and Korean yards write 100A for DN 100, Chinese ones φ89, and the Russian х is another letter. */
export const inUsualSigns = remember((length: string): string =>
  length
    .replace(/[хХ]/g, 'x')
    .replace(/[φΦ∅]/g, 'Ø')
    .replace(/^(\d+(?: ?[x×] ?\d+)?) ?A$/, 'DN $1')
    .replace(NO_LIMIT, (_, to) => (to ? ' to unlimited' : 'unlimited')),
)

/** "3,0 a ilimitada", "5 bis unbegrenzt" */
const NO_LIMIT =
  /( (?:[aà]|bis|do|tot|ad) )?\b(?:il+imit\p{L}*|unbegrenzt|unbeschränkt|nieograniczon\p{L}*|onbeperkt|neomezen\p{L}*)/iu
