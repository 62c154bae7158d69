// Reads the bill of materials and the list of cut pipe pieces off an isometric.
import { isOnlyDn } from '../../../trade/nominal-sizes.ts'
import type { Box, TextRun } from '../../documents/common/drawn-page.ts'
import { boxAround, sidesOf } from '../../documents/common/geometry.ts'
import type { BomItem, CutPiece } from './records.ts'
import { areMetric, inchesOf, isPipeSize, SIZE as ONE_SIZE, SIZE_CELL } from './sizes.ts'
import type { Row } from './table-rows.ts'
import { type Table, tablesWith, withHeadingsOnTop } from './tables.ts'
import { isLevel, middleOf } from './text-places.ts'

export interface BillOfMaterials {
  items: BomItem[]
  /** Sizes of the pipes, by the number that names them on the drawing. */
  pipeMarks: Map<string, number>
  pipeSizes: Set<number>
  /** Where it stands on the page. */
  region: Box | null
}

const MARK =
  /^(?:CUT\s+)?(?:(?:MARK|MK|PT|PART|ITEM|PIECE|PC|POS|ID|REF|REP|SERIAL|SL|SR|S)\b\.?\s*(?:NUMBER|NO|NR|N[°º]|#|MARK|MK)?|NO|NR|N[°º]|#)\.?$/i
const SIZE = /^(?:(?:PIPE\s+)?SIZE|NPD|NPS|N\.?\s?(?:P\.?\s?)?[BSD]\b|NOM|DIA|DN\b|NW\b|BORE|[ØΦ⌀])/i
const METRIC = /\b(?:DN|NW|MM)\b/i
const QUANTITY = /^(?:Q['’]?T[YÉE]|QUAN|MENGE|ANZAHL|STK|CANT|TOTAL|REQ|PCS|NO\b|NOS\b)/i
const LENGTH = /LENGTH|^LG\b|^LEN\b|^CUT\b|L[ÄA]NGE|LONGUEUR|LONGITUD/i
const DESCRIPTION = /DESC|MATERIAL|COMPONENT|BENENNUNG|BEZEICHNUNG|D[EÉ]SIGNATION/i

/** How offices number the rows, and what heads the others: the size may be part of the description. */
const FORMS: [key: RegExp, headings: RegExp[], isUpward?: boolean][] = [
  [/^\d{1,3}\.?$/, [SIZE]],
  [/^(?:[A-Z]{1,2}-?\d{1,3}|[A-Z])$/i, [SIZE, DESCRIPTION]],
  [/^\d{1,3}\.?$/, [DESCRIPTION, /^Q['’]?T|^QUAN|^MENGE|^CANT/i]],
  [/^\d{1,3}\.?$/, [SIZE], true],
]

/** ID heads numbers, or the inner diameter where nothing else is headed as the size. */
const withBores = (runs: TextRun[]): TextRun[] =>
  runs.map(run => (/^I\.?D\.?$/i.test(run.str.trim()) ? { ...run, str: 'BORE' } : run))

export function readBom(runs: TextRun[]): BillOfMaterials {
  const ways = [runs, withBores(runs)].flatMap(texts => FORMS.map(form => [texts, ...form] as const))
  const [found = byShape(runs)] = ways.values().flatMap(([runs, key, headings, isUpward]) => {
    const texts = isUpward ? withHeadingsOnTop(runs, MARK, key) : runs
    const tables = tablesWith(texts, MARK, headings, key).filter(isOfMaterials)
    const items = tables.flatMap(({ rows }) => rows.flatMap((row, at) => itemOf(row, at, rows) ?? []))
    return items.some(({ sizeNum }) => sizeNum) ? [{ items, tables, cells: tables.flatMap(cellsOf) }] : []
  })
  const { tables } = found
  const isMetric = tables.some(({ headings }) => headings.some(({ str }) => SIZE.test(str) && METRIC.test(str)))
  if (
    isMetric ||
    areMetric(
      found.items.filter(({ pipe }) => pipe).map(({ size }) => size),
      runs,
    )
  )
    for (const one of found.items) if (!INCH_MARK.test(one.size)) one.sizeNum = inchesOf(`DN${one.size}`) ?? one.sizeNum
  for (const one of found.items) one.size = withoutMark(one.size)
  const pipes = found.items.filter(({ pipe, sizeNum }) => pipe && sizeNum)
  return {
    items: found.items,
    pipeMarks: new Map(pipes.map(({ mark, sizeNum }) => [mark, sizeNum])),
    pipeSizes: new Set(pipes.map(({ sizeNum }) => sizeNum)),
    region: found.items.length ? boxAround(found.cells.map(sidesOf)) : null,
  }
}

const cellsOf = ({ headings, rows }: Table) => [...headings, ...rows.flatMap(row => [row.key, ...row.cells])]

/** A list of cut pieces has sizes too, but names no material. */
const isOfMaterials = ({ headings }: Table): boolean =>
  headings.some(({ str }) => DESCRIPTION.test(str)) || !headings.some(({ str }) => LENGTH.test(str))

/** What has no size, such as a support, is an item where its number goes on from that above: a revision does not. */
function itemOf(row: Row, at: number, rows: Row[]): BomItem | undefined {
  const described = row.cell(DESCRIPTION)
  // A reducer's two sizes may stand in columns of their own.
  const sizes = row.eachCell(SIZE).map(size => size.replace(CODE_BEHIND, ''))
  const size = sizes.join(' X ') || (SIZE_WITHIN.exec(described)?.[1] ?? '')
  const isAfter = (other: Row | undefined) => other && Number(row.key.str) > Number(other.key.str)
  const isNext = isAfter(rows[at - 1]) || isAfter(rows[at + 1])
  if (!SIZE_CELL.test(size) && !(isNext && described)) return
  const desc = described || row.cells.map(({ str }) => str.trim()).reduce((a, b) => (b.length > a.length ? b : a), '')
  return item(row.key.str, size, desc, row.cell(QUANTITY), row.section)
}

/** Of the next column, where it stands so close that both are one text: 3/4" I25838. */
const CODE_BEHIND = /(?<=\d["”″]?)\s+[A-Z]?\d{4,}$/i

/** PIPE, 6", SCH 40 */
const SIZE_WITHIN = new RegExp(String.raw`(?<![\d/.-])((?:${ONE_SIZE})["”″](?:\s*[X×]\s*(?:${ONE_SIZE})["”″])?)`, 'i')

const item = (mark: string, size: string, desc: string, qty: string, section = ''): BomItem => ({
  mark: mark.trim().replace(/\.$/, ''),
  size: size.trim(),
  sizeNum: inchesOf(size) ?? 0,
  desc,
  qty,
  pipe: isPipe(desc, section),
})

/** Under the heading PIPE, a row need not say the word again. */
function isPipe(desc: string, section: string): boolean {
  const isNamed =
    /\b(?:PIPES?|TUBES?|TUBO|TUBER[IÍ]A|ROHRE?)\b/i.test(desc) ||
    (/^PIPES?$/i.test(section) && /SCH|SMLS|ERW|ASTM|NPS/i.test(desc))
  return isNamed && !/NIPPLE|SUPPORT|SHOE|HANGER|CLAMP|GUIDE/i.test(desc)
}

/** Some write it under the heading DN, too. */
const INCH_MARK = /\s*["”″]$/

const withoutMark = (size: string): string => size.trim().replace(/\s*["”″]/g, '')

/** Pieces, millimetres, metres, or feet and inches. */
const AMOUNT = /^\d[\d\s.,/'’"”″-]*(?:M|MM|EA|PCS?|NOS?|OFF)?\.?$/i

/** Without headings, the table is where numbers, sizes and descriptions stand side by side. */
function byShape(runs: TextRun[]): { items: BomItem[]; tables: Table[]; cells: TextRun[] } {
  const level = runs.filter(isLevel)
  const rows = level.flatMap(mark => {
    if (!/^\d{1,2}$/.test(mark.str.trim())) return []
    const size = rightOf(mark, level, 90).find(({ str }) => SIZE_CELL.test(str.trim()))
    const desc = size && rightOf(size, level, 140).find(({ str }) => /^[A-Z(]/i.test(str.trim()))
    const qty = desc && rightOf(desc, level, 300).findLast(({ str }) => AMOUNT.test(str.trim()))
    return desc ? [{ mark, size, desc, qty }] : []
  })
  const columns = Map.groupBy(rows, ({ mark }) => Math.round(mark.x0 / 10))
  const table = [...columns.values()].reduce((a, b) => (b.length > a.length ? b : a), [])
  if (table.length < 3) return { items: [], tables: [], cells: [] }
  return {
    items: table.map(({ mark, size, desc, qty }) => item(mark.str, size.str, desc.str.trim(), qty?.str.trim() ?? '')),
    tables: [],
    cells: table.flatMap(({ mark, size, desc, qty }) => [mark, size, desc, ...(qty ? [qty] : [])]),
  }
}

const rightOf = (run: TextRun, runs: TextRun[], reach: number): TextRun[] =>
  runs
    .filter(other => Math.abs(middleOf(other)[1] - middleOf(run)[1]) < 4)
    .filter(({ x0 }) => x0 - run.x1 > 4 && x0 - run.x1 < reach)
    .sort((a, b) => a.x0 - b.x0)

const PIECE = /^<?\s*(P(?:C)?-?\d{1,3}[A-Z]?|\d{1,3}[A-Z]?)\s*>?$/i
const LETTERED = /^<?\s*[A-Z]{1,2}-?\d{0,3}\s*>?$/i

const pieceOf = ({ str }: TextRun): string => str.replace(/[<>\s]/g, '')

export function readCuts(runs: TextRun[]): CutPiece[] {
  const [tables = []] = [PIECE, LETTERED]
    .values()
    .map(key => tablesWith(runs, MARK, [LENGTH], key).filter(table => !isOfMaterials(table)))
    .filter(tables => tables.length > 0)
  const pieces = tables.flatMap(({ rows }) =>
    rows.flatMap(({ key, cell }) => {
      const length = cell(LENGTH)
      return length ? { piece: pieceOf(key), size: withoutMark(cell(SIZE)), length, y: key.y0 } : []
    }),
  )
  if (!pieces.length) return cutsByShape(runs)
  return pieces.toSorted((a, b) => a.y - b.y).map(({ piece, size, length }) => ({ piece, size, length }))
}

const CUT_TITLE = /CUT\s*(?:PIECE|PIPE|LENGTH|LIST)|PIPE\s*CUT/i

/** Feet and inches, inches, or millimetres. */
const CUT_LENGTH =
  /^(?:\d+['’]\s*-?\s*\d+(?:[\s-]\d+\/\d+)?\s*["”″]?|\d+(?:[\s-]\d+\/\d+)?\s*["”″]|\d+\/\d+\s*["”″]|(?:\d{2,5}|\d{1,2},\d{3})(?:\.\d+)?(?:\s*mm)?)$/i

/** Without headings that are known, the cells under the title tell what they are. A length that is not certain stays blank. */
function cutsByShape(runs: TextRun[]): CutPiece[] {
  const texts = runs.filter(isLevel).flatMap(run => run.parts ?? run)
  // A note may speak of cut lengths too.
  const title = texts.find(({ str }) => CUT_TITLE.test(str) && str.length < 30)
  if (!title) return []
  const pieces = piecesUnder(title, texts)
  const columns = [1, 2, 3, 4].map(at => pieces.flatMap(cells => cells[at]?.str ?? []))
  const { pipeSizes } = readBom(runs)
  const isSize = (size?: number) => size !== undefined && (pipeSizes.size ? pipeSizes.has(size) : isPipeSize(size))
  const where = (isMeant: (text: string) => boolean) =>
    columns.flatMap((column, at) => (column.length && column.every(isMeant) ? at + 1 : []))
  const inInches = where(text => SIZE_CELL.test(text) && !isOnlyDn(Number(text)) && isSize(inchesOf(text)))
  const sizes = inInches.length ? inInches : where(text => isSize(inchesOf(`DN${text}`)))
  const lengths = where(text => CUT_LENGTH.test(text)).filter(at => !sizes.includes(at))
  // A list of lengths alone may have some that are sizes too.
  const isAlone = !columns[1]!.length
  const length = isAlone ? 1 : lengths.length === 1 ? lengths[0]! : 0
  const size = length && !isAlone ? sizes[0]! : 0
  return pieces.map(cells => ({
    piece: pieceOf(cells[0]!),
    size: (size && withoutMark(cells[size]?.str ?? '')) || '',
    length: (length && cells[length]?.str) || '',
  }))
}

/** The rows of the list, each with its piece first. Several pieces may stand side by side, all marked alike. */
function piecesUnder(title: TextRun, texts: TextRun[]): TextRun[][] {
  const height = title.y1 - title.y0
  const area = texts.filter(({ x0, y0 }) => y0 > title.y1 - 1 && x0 > title.x0 - 60 && x0 < title.x1 + 460)
  const look = ({ str }: TextRun) => str.replace(/\d+/, '')
  const pieces: TextRun[][] = []
  let last: TextRun | undefined = title
  for (const first of area.filter(({ str }) => PIECE.test(str)).sort((a, b) => a.y0 - b.y0 || a.x0 - b.x0)) {
    if (pieces.some(cells => cells.includes(first))) continue
    const isFar = first.y0 - last.y1 > (last === title ? 8 : 3) * height
    const isOther = last !== title && (look(first) !== look(last) || Math.abs(first.x0 - last.x0) > 2 * height)
    const cells = rightOf(first, area, 460)
    const isLater = area.some(other => rightOf(other, [first], 6 * height).length > 0)
    if (isFar || isOther || isLater || !cells.length) continue
    last = first
    const row = [first, ...cells]
    const starts = row.flatMap((cell, at) => (at === 0 || (look(first) && look(cell) === look(first)) ? at : []))
    pieces.push(...starts.map((start, at) => row.slice(start, starts[at + 1])))
  }
  return pieces
}
