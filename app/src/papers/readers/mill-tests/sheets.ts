// Reads a distributor's spreadsheet of heats, a row each, into proposed certificates grouped by their number.

import { translator } from '../../../trade/languages/in-english.ts'
import { specsIn } from '../../../trade/steel-names.ts'
import { fold } from '../cell-kinds.ts'
import type { PageLayout } from '../document.ts'
import { addAnalysis } from './analysis.ts'
import { foundOn, type MtrCertificate, type MtrHeat } from './certificate.ts'
import { type Analysis, isElement } from './chemistry.ts'
import { type ColumnKey, keyOf } from './column-names.ts'
import { type CertificateHeader, headerOf } from './header.ts'
import { namesLimit } from './limits.ts'
import { formOf } from './product-form.ts'
import { readMTR } from './report.ts'
import { sizeCell, sizeOf, wallFromMm } from './sizes.ts'
import { isHeatLike, numOf, strengthOf, strengthsOf, unitOf } from './values.ts'

type Grid = readonly (readonly unknown[])[]

/** The sheet as a grid, or as records keyed by their headers. */
export function readMtrSheet(
  sheet: Grid | readonly Readonly<Record<string, unknown>>[] | null | undefined,
): MtrCertificate[] {
  const grid = gridOf(sheet ?? [])
  const head = grid.findIndex(row => row.some(namesHeat))
  if (head < 0) return readMTR({ layout: asPage(grid) })
  const columns = columnsOf(withNamesBelow(grid[head]!, grid[head + 1]))
  const above = headerOf(
    grid
      .slice(0, head)
      .map(row => row.map(fold).join('   '))
      .join('\n'),
  )
  const certificates = new Map<string, Certificate>()
  for (const row of grid.slice(head + 1)) {
    const cellOf = (key: SheetKey) => fold(row[columns.get(key)?.[0]?.at ?? -1])
    if (!isHeatLike(cellOf('heat')) && !LIKE_A_SPEC.test(cellOf('heat'))) continue
    // Under "MTR" many a store only ticks that it came.
    const certNo = /\d/.test(cellOf('certNo')) ? cellOf('certNo') : ''
    const [maker, order] = [cellOf('manufacturer'), cellOf('poNo')]
    // Heats without a certificate number may come from several mills.
    const own = certNo || above.certNo || [maker, order].join('\n')
    const certificate = certificates.get(own) ?? newCertificate(certNo, maker, order)
    certificates.set(own, certificate)
    certificate.heats.push(readHeat(row, columns, cellOf))
  }
  if (certificates.size === 0) return readMTR({ layout: asPage(grid) })
  const all = Array.from(certificates.values(), closed)
  // One certificate in a workbook, and no list of many.
  return all.length === 1 && !all[0]!.certNo && above.certNo ? [withHeader(all[0]!, above)] : all
}

/** A certificate that is no list of heats, as if it were printed. */
function asPage(grid: Grid): PageLayout {
  const lines = grid.map(row => {
    const cells = row.flatMap((cell, at) => {
      const s = fold(cell)
      return s ? { s, x0: at * CELL, x1: at * CELL + Math.min(CELL - 20, 5 * s.length) } : []
    })
    return { text: cells.map(({ s }) => s).join('   '), cells }
  })
  return [{ page: 1, lines }]
}
/** Points. */
const CELL = 120

/** The rows know better than what stands above them. */
function withHeader(certificate: MtrCertificate, header: CertificateHeader): MtrCertificate {
  const { spec, form, size, schedule, wall } = header
  const heats = certificate.heats.map(heat => ({
    ...heat,
    spec: heat.spec || spec,
    form: heat.form || form,
    ...(heat.size ? {} : { size, schedule, wall }),
  }))
  const ofRows = Object.entries(certificate).filter(([, value]) => value?.length !== 0)
  const complete = { ...certificate, ...header, ...Object.fromEntries(ofRows), heats }
  return { ...complete, found: foundOn(complete) }
}

function gridOf(sheet: Grid | readonly Readonly<Record<string, unknown>>[]): Grid {
  if (Array.isArray(sheet[0])) return sheet as Grid
  // A record may lack a blank cell's key: looked up by header, its values stay in their columns.
  const records = sheet as readonly Readonly<Record<string, unknown>>[]
  const headers = [...new Set(records.flatMap(record => Object.keys(record)))]
  return [headers, ...records.map(record => headers.map(header => record[header]))]
}

/** "C  Mn  P" below "Chemical composition" */
function withNamesBelow(headers: readonly unknown[], below: readonly unknown[] = []): readonly unknown[] {
  const nameOf = (cell: unknown) => keyOf(fold(cell).split(' ', 1)[0]!)
  const heat = headers.findIndex(namesHeat)
  const goesOn = !fold(below[heat]) && below.filter(nameOf).length > 2
  return goesOn ? headers.map((cell, at) => fold(below[at]) || cell) : headers
}

type SheetKey = 'certNo' | 'spec' | 'wall' | 'manufacturer' | 'poNo' | 'description' | ColumnKey

/** Elsewhere A123 is a specification; in the column of the heats it is one of them. */
const LIKE_A_SPEC = /^A\d{2,3}$/i

const inEnglish = translator('mills', 'fields')

const namesHeat = (cell: unknown): boolean => HEAT.test(inEnglish(fold(cell)))

const HEAT = /^(?:heat|cast|melt)(?: ?(?:no\.?|number|#|code))?(?: ?\/ ?lot)?$/i

const SHEET_COLS: [SheetKey, RegExp][] = [
  ['heat', HEAT],
  ['certNo', /^(?:cert(?:ificate)?\.?(?: ?(?:no\.?|#|number))?|mt[rc](?: ?(?:no\.?|#))?|report ?no\.?)$/i],
  ['spec', /^(?:grade|spec|specification|material|steel ?grade)$/i],
  ['size', /^(?:size|nps|od|dimension)$/i],
  ['wall', /^(?:wall(?: thickness)?|wt|thk|thickness|sch(?:edule)?(?: ?\/ ?rating)?)$/i],
  ['manufacturer', /^(?:mill|manufacturer|mfr\.?|producer|maker)$/i],
  ['poNo', /^(?:p\.?o\.?(?: ?(?:no\.?|#|number))?|purchase ?order)$/i],
  ['description', /^(?:description|designation|item|product)$/i],
]

interface SheetColumn {
  at: number
  /** With its unit: "Wall (mm)". */
  header: string
}

type SheetColumns = Map<SheetKey, SheetColumn[]>

function columnsOf(headers: readonly unknown[]): SheetColumns {
  const columns: SheetColumns = new Map()
  headers.forEach((cell, at) => {
    const header = fold(cell)
    const name = header.replace(/ ?[([].*$/, '')
    const result = namesLimit(header) ? undefined : keyOf(name.split(' ', 1)[0]!)
    const key = SHEET_COLS.find(([, names]) => names.test(inEnglish(name)))?.[0] ?? result
    if (key) columns.set(key, [...(columns.get(key) ?? []), { at, header }])
  })
  return columns
}

type Certificate = Omit<MtrCertificate, 'found'>

const newCertificate = (certNo: string, manufacturer: string, poNo: string): Certificate => ({
  pages: [],
  ocr: false,
  manufacturer,
  certNo,
  date: '',
  poNo,
  specs: [],
  spec: '',
  form: '',
  size: '',
  schedule: '',
  wall: '',
  heats: [],
  fromSheet: true,
})

function closed(certificate: Certificate): MtrCertificate {
  const specs = [...new Set(certificate.heats.map(heat => heat.spec).filter(spec => spec !== ''))]
  const complete = { ...certificate, specs, spec: specs.join(' / ') }
  return { ...complete, found: foundOn(complete) }
}

function readHeat(row: readonly unknown[], columns: SheetColumns, cellOf: (key: SheetKey) => string): MtrHeat {
  const headerOf = (key: SheetKey) => columns.get(key)?.[0]?.header ?? ''
  const strengthUnder = (key: 'ys' | 'ts') => strengthOf(cellOf(key), unitOf(headerOf(key)))
  const grade = cellOf('spec')
  const description = cellOf('description')
  const specs = specsIn(grade ? fullSpec(grade) : description)
  const sizeText = `${diameterOf(cellOf) ?? sizeCell(cellOf('size'), headerOf('size'))} ${description}`
  const printed = sizeOf(sizeText)
  const wall = wallOf(cellOf('wall'), /\bmm\b/i.test(headerOf('wall')))
  return {
    heat: cellOf('heat').toUpperCase(),
    spec: specs.join(' / ') || grade,
    form: formOf(`${specs.join(' ')} ${grade} ${sizeText}`),
    size: printed.size,
    schedule: printed.schedule || wall.schedule,
    wall: wall.wall || printed.wall,
    description,
    ...analysisOf(row, columns),
    ...strengthsOf(strengthUnder('ys'), strengthUnder('ts')),
    elong: numOf(cellOf('elong')) ?? '',
    hardness: '',
    ce: '',
  }
}

/** "12.75" and ".375" are a pipe in inches, "114.3" and "6.02" one in millimetres. */
function diameterOf(cellOf: (key: SheetKey) => string): string | undefined {
  const [od, wall] = [cellOf('size'), cellOf('wall')]
  if (!/^\d+\.\d+$/.test(od) || !/^\d*\.\d+$/.test(wall)) return undefined
  return Number(wall) < 1 ? `${od} OD X ${wall} WT` : `${od} X ${wall}`
}

/** Of two columns for one element the later counts. */
function analysisOf(row: readonly unknown[], columns: SheetColumns): Pick<MtrHeat, 'chem' | 'notes'> {
  const values = Array.from(columns).flatMap(([key, own]) =>
    isElement(key) ? own.map(({ at }) => ({ key, printed: fold(row[at]) })) : [],
  )
  const chem: Analysis = {}
  const notes = addAnalysis(chem, values.reverse(), 1, { ocr: false })
  return { chem, notes }
}

/** Distributors shorten the grades: 106B, A53B, B/X42, X52. */
const fullSpec = (grade: string): string =>
  grade
    .toUpperCase()
    .replace(/\bA?(\d{2,3})([ABC])\b/g, 'A$1 GR $2')
    .replace(/\/ ?X(?=\d)/, ' API 5L X')
    .replace(/(^|[ /])X(?=\d\d)/, '$1API 5L X')

/** The column holds a wall in inches, or in millimetres when its header says so, or a schedule. */
function wallOf(cell: string, isMetric: boolean): { schedule: string; wall: string } {
  const isSchedule = /^(?:STD|XX?S)$/i.test(cell) || (!isMetric && /^\d{2,3}S?$/i.test(cell))
  if (isSchedule) return { schedule: cell.toUpperCase(), wall: '' }
  if (isMetric) return { schedule: '', wall: /^\d/.test(cell) ? wallFromMm(numOf(cell) ?? 0) : '' }
  return { schedule: '', wall: /^\d*\.\d+$/.test(cell) ? cell : '' }
}
