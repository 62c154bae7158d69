// Reads the bill of materials and the list of cut pipe pieces off an isometric.
import type { Box, TextRun } from '../../documents/common/drawn-page.ts'
import { boxAround, sidesOf } from '../../documents/common/geometry.ts'
import type { BomItem, CutPiece } from './records.ts'
import { areMetric, inchesOf, SIZE_CELL } from './sizes.ts'
import { isLevel, middleOf, type Row, type Table, tablesWith } from './tables.ts'

export interface BillOfMaterials {
  items: BomItem[]
  /** Sizes of the pipes, by the number that names them on the drawing. */
  pipeMarks: Map<string, number>
  pipeSizes: Set<number>
  /** Where it stands on the page. */
  region: Box | null
}

const MARK = /^(?:MARK|PT|ITEM|PIECE|PC|POS|NO|REF)\b\.?(?:\s*(?:NO|#)\.?)?$/i
const SIZE = /^(?:SIZE|NPD|NPS|N\.?\s?(?:P\.?\s?)?[BSD]\b|NOM|DIA|DN\b|BORE|[ØΦ⌀])/i
const QUANTITY = /^(?:Q['’]?TY|QUAN|MENGE|ANZAHL|CANT)/i
const LENGTH = /LENGTH|^LG\b|^LEN\b/i
const DESCRIPTION = /DESC|MATERIAL|COMPONENT|BENENNUNG|BEZEICHNUNG|D[EÉ]SIGNATION/i

export function readBom(runs: TextRun[]): BillOfMaterials {
  const tables = tablesWith(runs, MARK, [SIZE], /^\d{1,3}$/).filter(isOfMaterials)
  const byHeadings = tables.flatMap(({ rows }) => rows.flatMap(row => itemOf(row) ?? []))
  const cells = tables.flatMap(({ headings, rows }) => [...headings, ...rows.flatMap(row => [row.key, ...row.cells])])
  const found = byHeadings.length ? { items: byHeadings, cells } : byShape(runs)
  if (areMetric(found.items.filter(({ pipe }) => pipe).map(({ size }) => size)))
    for (const one of found.items) one.sizeNum = inchesOf(`DN${one.size}`) ?? one.sizeNum
  const pipes = found.items.filter(({ pipe, sizeNum }) => pipe && sizeNum)
  return {
    items: found.items,
    pipeMarks: new Map(pipes.map(({ mark, sizeNum }) => [mark, sizeNum])),
    pipeSizes: new Set(pipes.map(({ sizeNum }) => sizeNum)),
    region: found.items.length ? boxAround(found.cells.map(sidesOf)) : null,
  }
}

/** A list of cut pieces has sizes too, but names no material. */
const isOfMaterials = ({ headings }: Table): boolean =>
  headings.some(({ str }) => DESCRIPTION.test(str)) || !headings.some(({ str }) => LENGTH.test(str))

function itemOf(row: Row): BomItem | undefined {
  const size = row.cell(SIZE)
  if (!SIZE_CELL.test(size)) return
  const described = row.cell(DESCRIPTION)
  const desc = described || row.cells.map(({ str }) => str.trim()).reduce((a, b) => (b.length > a.length ? b : a), '')
  return item(row.key.str, size, desc, row.cell(QUANTITY), row.section)
}

const item = (mark: string, size: string, desc: string, qty: string, section = ''): BomItem => ({
  mark: mark.trim(),
  size: withoutMark(size),
  sizeNum: inchesOf(size) ?? 0,
  desc,
  qty,
  pipe: isPipe(desc, section),
})

/** Under the heading PIPE, a row need not say the word again. */
function isPipe(desc: string, section: string): boolean {
  const isNamed = /\bPIPE\b/i.test(desc) || (/^PIPES?$/i.test(section) && /SCH|SMLS|ERW|ASTM|NPS/i.test(desc))
  return isNamed && !/NIPPLE|SUPPORT|SHOE|HANGER|CLAMP|GUIDE/i.test(desc)
}

const withoutMark = (size: string): string => size.trim().replace(/\s*["”″]$/, '')

/** Without headings, the table is where numbers, sizes and descriptions stand side by side. */
function byShape(runs: TextRun[]): { items: BomItem[]; cells: TextRun[] } {
  const level = runs.filter(isLevel)
  const rows = level.flatMap(mark => {
    if (!/^\d{1,2}$/.test(mark.str.trim())) return []
    const size = rightOf(mark, level, 90).find(({ str }) => SIZE_CELL.test(str.trim()))
    const desc = size && rightOf(size, level, 140).find(({ str }) => /^[A-Z(]/i.test(str.trim()))
    return desc ? [{ mark, size, desc }] : []
  })
  const columns = Map.groupBy(rows, ({ mark }) => Math.round(mark.x0 / 10))
  const table = [...columns.values()].reduce((a, b) => (b.length > a.length ? b : a), [])
  if (table.length < 3) return { items: [], cells: [] }
  return {
    items: table.map(({ mark, size, desc }) => item(mark.str, size.str, desc.str.trim(), '')),
    cells: table.flatMap(({ mark, size, desc }) => [mark, size, desc]),
  }
}

const rightOf = (run: TextRun, runs: TextRun[], reach: number): TextRun[] =>
  runs
    .filter(other => Math.abs(middleOf(other)[1] - middleOf(run)[1]) < 4)
    .filter(({ x0 }) => x0 - run.x1 > 4 && x0 - run.x1 < reach)
    .sort((a, b) => a.x0 - b.x0)

const PIECE = /^<?\s*(P(?:C)?-?\d{1,3}[A-Z]?|\d{1,3}[A-Z]?)\s*>?$/i
/** Feet and inches, inches, or millimetres. */
const CUT_LENGTH =
  /^(?:\d+['’]\s*-?\s*\d+(?:[\s-]\d+\/\d+)?\s*["”″]?|\d+(?:[\s-]\d+\/\d+)?\s*["”″]|\d+\/\d+\s*["”″]|\d{2,5}(?:\.\d+)?(?:\s*mm)?)$/i

export function readCuts(runs: TextRun[]): CutPiece[] {
  const tables = tablesWith(runs, MARK, [LENGTH], PIECE).filter(table => !isOfMaterials(table))
  const pieces = tables.flatMap(({ rows }) =>
    rows.flatMap(({ key, cell }) => {
      const length = cell(LENGTH)
      const piece = PIECE.exec(key.str.trim())![1]!
      return length ? { piece, size: withoutMark(cell(SIZE)), length, y: key.y0 } : []
    }),
  )
  if (!pieces.length) return cutsByShape(runs)
  return pieces.toSorted((a, b) => a.y - b.y).map(({ piece, size, length }) => ({ piece, size, length }))
}

/** Without headings that are known, the rows under the title are read by what their cells look like. */
function cutsByShape(runs: TextRun[]): CutPiece[] {
  const level = runs.filter(isLevel)
  const title = level.find(({ str }) => /CUT\s*(?:PIECE|PIPE|LENGTH|LIST)|PIPE\s*CUT/i.test(str))
  if (!title) return []
  const area = level.filter(
    run =>
      run !== title &&
      run.y0 > title.y1 - 1 &&
      run.y0 < title.y1 + 420 &&
      run.x0 > title.x0 - 60 &&
      run.x0 < title.x1 + 460,
  )
  const cuts: CutPiece[] = []
  for (const key of area.filter(({ str }) => PIECE.test(str.trim())).sort((a, b) => a.y0 - b.y0)) {
    const cells = rightOf(key, area, 300).map(({ str }) => str.trim())
    const length = cells.findLast(text => CUT_LENGTH.test(text))
    const size = cells.find(text => text !== length && SIZE_CELL.test(text)) ?? ''
    if (length) cuts.push({ piece: PIECE.exec(key.str.trim())![1]!, size: withoutMark(size), length })
  }
  return cuts
}
