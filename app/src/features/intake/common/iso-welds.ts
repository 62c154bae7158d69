// What an isometric drawing proposes for the weld log: a card for each sheet, with its welds.

import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import type { IsoSheet, IsoWeld } from '../../../papers/isometrics/common/records.ts'
import { pipeFor } from '../../../papers/readers/isometric/bill-of-materials.ts'
import { type IsometricDrawing, parseIso } from '../../../papers/readers/isometric/drawing.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import { nps, wallThickness } from '../../../trade/pipe-walls.ts'
import { pNoOf } from '../../../trade/steels.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { mayBeOnSheet, numberOnDrawing, weldIdentity } from '../../welding/common/weld-identity.ts'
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
  const schedule = read.schedule || scheduleIn(text)
  const header: IsoHeader = {
    drawing: read.drawing || document.file.replace(/\.pdf$/i, ''),
    sheet: read.sheet,
    revision: read.revision,
    system: '',
    lineClass: read.lineClass,
    size: read.size,
    thk: read.thk || standardWall(read.size, schedule),
    material: read.material,
    pNo: pNoOf(read.material),
    schedule,
  }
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
    const size = mainSize(sheet.welds) || header.size
    const ownSchedule = scheduleOf(size, read.bom) || schedule
    const own = {
      drawing: sheet.drawing || `${header.drawing}${sheets.length > 1 ? ` p${sheet.page}` : ''}`,
      sheet: sheet.sheet || header.sheet || (pages.length > 1 ? `${sheet.page} of ${pages.length}` : ''),
      revision: sheet.revision || header.revision,
      size,
      // The text may tell the wall of another pipe, and no size.
      thk: standardWall(size, ownSchedule) || wallOf(size, header, read.bom),
      schedule: ownSchedule,
    }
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

type KnownPlace = Pick<WeldRecord, 'drawing' | 'sheet' | 'weldNo' | 'isoPlace'>

/**
 * Welds that the drawing does not number have the number of the weld in their place, which an earlier copy or revision
 * of the sheet gave. A new one takes its place in the order of the sheet, or the next number free on that drawing.
 */
export function numberWelds(cards: readonly IsoCard[], log: readonly KnownPlace[] = []): void {
  const known = log.filter(({ isoPlace }) => isoPlace)
  takeNumbersOfMap(cards, log, known)
  const numbered = cards.flatMap(({ header, rows }) => rows.map(({ weldNo }) => ({ ...header, weldNo })))
  const taken = new Set([...known, ...numbered].map(numberOnDrawing))
  const byRevision = cards.toSorted((one, other) => {
    const [a, b] = [one.header.revision, other.header.revision]
    return Number(isEarlier(b, a)) - Number(isEarlier(a, b))
  })
  for (const { header, rows } of byRevision) {
    const placed = rows.filter(({ weldNo }) => !weldNo)
    const before = sameWelds(placed, known, header)
    for (const row of placed) {
      let number = rows.indexOf(row) + 1
      const onDrawing = () => numberOnDrawing({ ...header, weldNo: String(number) })
      while (!before.has(row) && taken.has(onDrawing())) number++
      row.weldNo = before.get(row) ?? String(number)
      taken.add(numberOnDrawing({ ...header, weldNo: row.weldNo }))
    }
    const added = placed.filter(row => !before.has(row))
    known.push(...added.map(({ weldNo, isoPlace }) => ({ ...header, weldNo, isoPlace })))
  }
}

/** A weld map may have sent a joint by a number of its own, though the drawing has one: the log knows its place. */
function takeNumbersOfMap(cards: readonly IsoCard[], log: readonly KnownPlace[], known: readonly KnownPlace[]): void {
  const logged = new Set(log.map(numberOnDrawing))
  for (const { header, rows } of cards) {
    const onSheet = onSheetOf(header, known)
    const joints = rows.flatMap(row => (row.at ? { row, isoPlace: row.at } : []))
    const found = inSamePlace(joints, onSheet)
    if (isDrawnAnew(found, joints, onSheet)) continue
    for (const [{ row }, { weldNo }] of found)
      if (row.weldNo && weldNo && !logged.has(numberOnDrawing({ ...header, weldNo: row.weldNo }))) row.weldNo = weldNo
  }
}

/** Or it is another sheet. */
const isDrawnAnew = (found: ReadonlyMap<unknown, unknown>, joints: readonly unknown[], onSheet: readonly unknown[]) =>
  2 * found.size < Math.min(joints.length, onSheet.length)

/** As parts of the page: joints stand farther apart. */
const SAME_PLACE = 0.012

/** The welds of a drawing's sheet. */
export function onSheetOf<Weld extends KnownPlace>(
  { drawing, sheet }: { drawing: string; sheet: string },
  welds: readonly Weld[],
): Weld[] {
  const ofDrawing = weldIdentity({ drawing })
  return welds.filter(weld => weldIdentity({ drawing: weld.drawing }) === ofDrawing && mayBeOnSheet(weld, { sheet }))
}

/** For each of the rows the weld that has its place, on one sheet. */
export function inSamePlace<Row extends Pick<WeldRecord, 'isoPlace'>, Weld extends KnownPlace>(
  rows: readonly Row[],
  onSheet: readonly Weld[],
): Map<Row, Weld> {
  const pairs = rows
    .flatMap(row => onSheet.map(weld => ({ row, weld, distance: distance(row.isoPlace!, weld.isoPlace!) })))
    .filter(pair => pair.distance <= SAME_PLACE)
    .sort((a, b) => a.distance - b.distance)
  const found = new Map<Row, Weld>()
  const taken = new Set<Weld>()
  for (const { row, weld } of pairs) {
    if (found.has(row) || taken.has(weld)) continue
    found.set(row, weld)
    taken.add(weld)
  }
  return found
}

/** The numbers of those that stood on the sheet before. */
function sameWelds(rows: readonly IsoRow[], known: readonly KnownPlace[], header: IsoHeader): Map<IsoRow, string> {
  const onSheet = onSheetOf(header, known)
  const found = inSamePlace(rows, onSheet)
  if (isDrawnAnew(found, rows, onSheet)) {
    found.clear()
    if (header.sheet) for (const [at, row] of rows.entries()) if (onSheet[at]) found.set(row, onSheet[at])
  }
  return new Map([...found].map(([row, { weldNo = '' }]) => [row, weldNo]))
}

const distance = ([x, y]: [number, number], [toX, toY]: [number, number]): number => Math.hypot(toX - x, toY - y)

/** What a drawing tells of a weld that the log has already, and leaves blank. */
export function blanksFilled(weld: WeldRecord, drawn: Partial<WeldRecord>): Partial<WeldRecord> {
  const values = Object.entries(drawn).filter(([key, value]) => value && !weld[key as keyof WeldRecord])
  const found: Partial<WeldRecord> = Object.fromEntries(values)
  // An outside diameter is a size, and a wall belongs to its own.
  if (weld.od) for (const key of ['size', 'thk'] as const) delete found[key]
  if (weld.size && nps(weld.size) !== nps(drawn.size)) delete found.thk
  return found
}
