// What an isometric drawing proposes for the weld log: a card for each sheet, with its welds.
import type { IsoSheet, IsoWeld } from '../../../papers/isometrics/common/records.ts'
import { pipeFor } from '../../../papers/readers/isometric/bill-of-materials.ts'
import { type IsometricDrawing, parseIso } from '../../../papers/readers/isometric/drawing.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import { nps, wallThickness } from '../../../trade/pipe-walls.ts'
import { pNoOf } from '../../../trade/steels.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { SortedDocument } from './channels.ts'

export interface IsoHeader {
  drawing: string
  sheet: string
  revision: string
  system: string
  lineClass: string
  size: string
  thk: string
  material: string
  pNo: string
  schedule: string
}

export interface IsoRow {
  weldNo: string
  jointType: string
  place: 'Shop' | 'Field' | 'Field fit'
  size: string
  note: string
  /** On the page; none of a weld that only the text names. */
  at?: WeldRecord['isoPlace']
  /** The same, of a weld that the drawing does not number. */
  isoPlace?: WeldRecord['isoPlace']
}

export interface IsoCard {
  document: SortedDocument
  header: IsoHeader
  /** What neither the drawing nor its text gave. */
  missing: Set<string>
  rows: IsoRow[]
  bom: IsometricDrawing['bom']
  /** Of the sheet in its file; none when the text alone was read. */
  page?: number
  warnings: string[]
}

export function isoCards(
  document: SortedDocument,
  pages: readonly IsoSheet[],
  lineClasses: readonly string[],
): IsoCard[] {
  const text = document.text ?? ''
  const read = parseIso(text, { lineClasses })
  const header = headerOf(read, document)
  const given = { ...header, drawing: read.drawing }
  const missing = new Set(
    (['drawing', 'sheet', 'lineClass', 'size', 'thk', 'material'] as const).filter(key => !given[key]),
  )
  const sheets = pages.filter(({ iso, welds }) => iso && welds.length > 0)
  const others = pages.filter(page => !sheets.includes(page))
  const warningsOf = (sheet: IsoSheet) => sheet.warnings.map(warning => `Page ${sheet.page}: ${warning}`)
  if (sheets.length === 0) {
    const rows = read.welds.map(({ weldNo, jointType, field }): IsoRow => {
      return { weldNo, jointType, place: field ? 'Field' : 'Shop', size: '', note: '' }
    })
    return [{ document, header, missing, rows, bom: read.bom, warnings: pages.flatMap(warningsOf) }]
  }
  const hasSockets = /\bSOCKET WELD|\bS\.?W\b\.?(?!-)/i.test(text)
  return sheets.map((sheet, at) => {
    const own = ownHeader(sheet, header, read.bom, { sheets: sheets.length, pages: pages.length })
    const found = (key: string) => key in own && Boolean(own[key as keyof typeof own])
    return {
      document,
      header: { ...header, ...own },
      missing: new Set([...missing].filter(key => !found(key))),
      rows: sheet.welds.map(weld => rowOf(weld, hasSockets)),
      bom: read.bom,
      page: sheet.page,
      // A page that gave nothing is told on the first card, or it would vanish without a word.
      warnings: [...sheet.warnings, ...(at === 0 ? others.flatMap(warningsOf) : [])],
    }
  })
}

/** The class stands within 0P-4-PL-D5N-7848: another drawing of the package, 6"-CW-1680-D5N, tells that it is one. */
export function shareLineClasses(cards: readonly IsoCard[]): void {
  const lineClasses = [...new Set(cards.map(({ header }) => header.lineClass))].filter(Boolean)
  if (lineClasses.length === 0) return
  for (const { document, header, missing } of cards) {
    if (header.lineClass) continue
    header.lineClass = parseIso(document.text, { lineClasses }).lineClass
    if (header.lineClass) missing.delete('lineClass')
  }
}

/** What the text tells of all sheets. */
function headerOf(read: IsometricDrawing, { text, file }: SortedDocument): IsoHeader {
  const { drawing, sheet, revision, lineClass, size, thk, material } = read
  const schedule = read.schedule || scheduleIn(text ?? '')
  return {
    ...{ drawing: drawing || file.replace(/\.pdf$/i, ''), sheet, revision, system: '', lineClass, size },
    thk: thk || standardWall(size, schedule),
    ...{ material, pNo: pNoOf(material), schedule },
  }
}

/** What a sheet tells of itself. */
function ownHeader(
  { drawing, sheet, revision, page, welds }: IsoSheet,
  header: IsoHeader,
  bom: IsoCard['bom'],
  count: { sheets: number; pages: number },
): Pick<IsoHeader, 'drawing' | 'sheet' | 'revision' | 'size' | 'thk' | 'schedule'> {
  const size = mainSize(welds) || header.size
  const schedule = scheduleOf(size, bom) || header.schedule
  return {
    drawing: drawing || `${header.drawing}${count.sheets > 1 ? ` p${page}` : ''}`,
    sheet: sheet || header.sheet || (count.pages > 1 ? `${page} of ${count.pages}` : ''),
    revision: revision || header.revision,
    size,
    // The text may tell the wall of another pipe, and no size.
    thk: standardWall(size, schedule) || wallOf(size, header, bom),
    schedule,
  }
}

/** "PIPE, SMLS, 40S, A106" */
const scheduleIn = (text: string): string =>
  /\bPIPE\b[^\n]{0,40}?,\s*(\d{2,3}S?|STD|XXS|XS)\s*,/i.exec(text)?.[1]?.toUpperCase() ?? ''

/** Empty for a size or schedule that the standards do not list. */
const standardWall = (size: string, schedule: string): string => wallThickness(size, schedule)?.toFixed(3) ?? ''

/** Of one weld: the wall of its sheet holds only for the size of its sheet, and a branch may have another schedule. */
export function wallOf(weldSize: string, { size, thk, schedule }: IsoHeader, bom: IsoCard['bom']): string {
  const isOther = weldSize && size && nps(weldSize) !== nps(size)
  const own = weldSize || size
  return (!isOther && thk) || standardWall(own, scheduleOf(own, bom) || schedule)
}

const scheduleOf = (size: string, bom: IsoCard['bom']): string => pipeFor(size, bom).schedule

/** The size of most welds. */
function mainSize(welds: readonly IsoWeld[]): string {
  const sizes = Map.groupBy(
    welds.filter(({ size }) => size !== null),
    ({ size }) => size!,
  )
  const [most] = [...sizes].sort(([, a], [, b]) => b.length - a.length)
  return most ? fmtNps(most[0]) : ''
}

/** Larger pipe has no sockets. */
const LARGEST_SOCKET = 2

function rowOf({ at, drawn, tag, kind, size, sizeSure, hold, tieIn, note }: IsoWeld, hasSockets: boolean): IsoRow {
  const notes = [
    kind === 'FFW' && 'Field fit weld',
    kind === 'FW' && 'Field weld',
    hold && 'HOLD',
    tieIn && `Tie-in to ${tieIn}`,
    !sizeSure && note && `Size: ${note}`,
  ]
  // "FW" alone says what each field weld is, not which.
  const weldNo = /\d/.test(tag) ? tag : drawn
  return {
    weldNo,
    at,
    ...(!weldNo && { isoPlace: at }),
    jointType: hasSockets && size !== null && size <= LARGEST_SOCKET ? 'SW' : 'BW',
    place: kind === 'FFW' ? 'Field fit' : kind === 'FW' ? 'Field' : 'Shop',
    size: size === null ? '' : fmtNps(size),
    note: notes.filter(Boolean).join('; '),
  }
}

/** What a drawing tells of a weld that the log has already, and leaves blank. */
export function blanksFilled(weld: WeldRecord, drawn: Partial<WeldRecord>): Partial<WeldRecord> {
  const values = Object.entries(drawn).filter(([key, value]) => value && !weld[key as keyof WeldRecord])
  const found: Partial<WeldRecord> = Object.fromEntries(values)
  // An outside diameter is a size, and a wall belongs to its own.
  if (weld.od) for (const key of ['size', 'thk'] as const) delete found[key]
  if (weld.size && nps(weld.size) !== nps(drawn.size)) delete found.thk
  return found
}
