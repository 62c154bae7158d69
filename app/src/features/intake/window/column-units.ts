// In which unit the bare numbers of a log's columns are: what few headings say, the numbers tell.
import { remember } from '../../../base/kernel/common/remember.ts'
import { inEnglish } from '../../../papers/readers/sheets/headings.ts'
import { MM_PER_INCH } from '../../../trade/lengths.ts'
import { isOnlyDn, npsOf, npsOfDn, odOf } from '../../../trade/nominal-sizes.ts'
import { odOfRec, read } from '../../../trade/pipe-sizes.ts'
import { isNoNps, limitDoubt, MOST_OF_WELDER } from '../../welding/common/weld-entry.ts'
import type { ImportTable } from './import-tables.ts'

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

/** Whether bare numbers under a size or a diameter are millimetres, as 57, 89 and 219 are. In inches some are small. */
export function inMillimetres(heading: string | undefined, rows: ImportTable['rows']): boolean {
  const sizes = rows.flatMap(row => row[heading ?? '']?.trim().replace(',', '.') || []).map(Number)
  const isPipe = (size: number) => isNoNps(size) && (OLD_DIAMETERS.includes(size) || npsOf(size / MM_PER_INCH))
  return sizes.every(size => size > 10) && sizes.some(isPipe)
}

/** 6.625 and 4.5 under "Dia" are the outside diameters of NPS 6 and 4: there is no such nominal size. */
export function areOutsideDiameters(heading: string | undefined, rows: ImportTable['rows']): boolean {
  const sizes = rows.flatMap(row => row[heading ?? '']?.trim() || []).map(Number)
  return sizes.every(size => npsOf(size) !== undefined) && sizes.some(size => odOf(size) === undefined)
}

const OLD_DIAMETERS = [57, 76, 108, 133, 159]

/** An outside diameter of 114.3 is that of a pipe in millimetres only. */
const hasMetricDiameters = ({ od = '' }: ImportTable['columns'], rows: ImportTable['rows']): boolean =>
  rows.some(row => {
    const diameter = row[od] ?? ''
    return read(diameter, 'odmm').nps !== undefined && read(diameter, 'od').nps === undefined
  })

/** What bare numbers under "Wall" are: schedules, millimetres where one would fill its pipe in inches, or inches. */
export function wallUnit(columns: ImportTable['columns'], rows: ImportTable['rows']): 'SCH' | 'mm' | 'in' {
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
export const LIMITS = ['thkMin', 'thkMax', 'maxThk']

/** No test qualifies so many inches, so that all such columns of the register are in millimetres. */
export const hasMetricLimits = ({ columns, rows }: ImportTable): boolean =>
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
