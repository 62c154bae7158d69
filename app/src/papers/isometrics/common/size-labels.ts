// Texts on an isometric that tell the size of the pipe at which they point.

import type { Box, DrawnPage, TextRun } from '../../documents/common/drawn-page.ts'
import { centreOf, nearBox, sidesOf } from '../../documents/common/geometry.ts'
import type { BillOfMaterials } from './bill-of-materials.ts'
import type { Leaders } from './leaders.ts'
import type { Patterns } from './profile.ts'
import { referencesIn } from './references.ts'
import { areMetric, pipeSize, SIZE } from './sizes.ts'

export interface SizeLabel {
  text: string
  /** A pipe has one size; a reducer, a reducing tee or a branch fitting has two, the larger first. */
  sizes: [number] | [large: number, small: number]
  run: TextRun
  box: Box
  /** It may name something else too, and counts only where its leader ends right on the pipe. */
  needsLeader?: boolean
  /** The size of a valve or a fitting, which the pipe beside it usually has too. */
  isFitting?: boolean
  traced: boolean
}

interface Sheet {
  page: DrawnPage
  leaders: Leaders
  bom: BillOfMaterials
  patterns: Patterns
}

export const sizeLabels = (sheet: Sheet): SizeLabel[] => [...writtenSizes(sheet), ...marks(sheet)]

/** 8" X 4" beside what joins these sizes. */
const TWO_SIZES = new RegExp(String.raw`^(${SIZE})\s*["”″]?\s*[X×]\s*(${SIZE})\s*["”″]\s*(?:NPD|NPS|NB|NS)?$`, 'i')

/** 6 NB, 80NPD, 150X50NPD: in inches, or DN where the numbers can only be that. */
const UNMARKED = new RegExp(
  String.raw`^(${SIZE})(?:\s*[X×]\s*(${SIZE}))?\s*(?:NP[DS]|N\.?B\.?|N\.?S\.?|N\.?D\.?)$`,
  'i',
)

/** DN100, DN100-PW-7869, DN100 X 50. */
const METRIC = /^(DN\s*\d+)(?:\s*[X×]\s*(?:DN\s*)?(\d+))?(?=$|-)/i

/** 6", NPS 6, 6"Ø. A length in inches looks the same. */
const BARE = new RegExp(
  String.raw`^(?:(?:NPS|DIA\.?|[ØΦ⌀])\s*(${SIZE})\s*["”″]?|(${SIZE})\s*["”″]\s*(?:DIA\.?|[ØΦ⌀])?)$`,
  'i',
)

/** Line numbers, and sizes written beside the pipe. */
function writtenSizes({ page: { runs }, leaders, bom, patterns }: Sheet): SizeLabel[] {
  const isReference = referencesIn(runs)
  const unmarked = runs.flatMap(({ str }) => UNMARKED.exec(str.trim())?.slice(1, 3).filter(Boolean) ?? [])
  const isMetric = areMetric([...unmarked, ...bom.items.filter(({ pipe }) => pipe).map(({ size }) => size)], runs)
  const plainSizes = (text: string) => {
    const [, one, two] = UNMARKED.exec(text) ?? []
    return isMetric && one ? metricSizes(`DN${one}${two ? `X${two}` : ''}`) : sizesOf([text, one, two])
  }
  return runs.flatMap(run => {
    const text = run.str.trim()
    const line = patterns.linePattern.exec(text)
    const sizes =
      sizesOf(line ?? patterns.npdPattern.exec(text) ?? TWO_SIZES.exec(text)) ?? metricSizes(text) ?? plainSizes(text)
    if (line && isReference(run)) return []
    if (sizes) return { text, sizes, run, box: leaders.labelBox(run), traced: false }
    const bare = pipeSize(BARE.exec(text)?.slice(1).find(Boolean) ?? '')
    const isKnown = bare && (!bom.pipeSizes.size || bom.pipeSizes.has(bare))
    return isKnown ? { text, sizes: [bare], run, box: leaders.labelBox(run), needsLeader: true, traced: false } : []
  })
}

function sizesOf(match: (string | undefined)[] | null): SizeLabel['sizes'] | undefined {
  const [one, two] = (match ?? []).slice(1, 3).map(size => pipeSize(size ?? ''))
  if (!one) return
  return two && two !== one ? [Math.max(one, two), Math.min(one, two)] : [one]
}

function metricSizes(text: string): SizeLabel['sizes'] | undefined {
  const [, one, two] = METRIC.exec(text) ?? []
  const sizes = [one, two && `DN${two}`].flatMap(size => pipeSize(size ?? '') ?? [])
  return sizes[0] ? (sizes.sort((a, b) => b - a) as SizeLabel['sizes']) : undefined
}

/** A cut piece's own number, which often stands before the mark of its pipe. */
const PIECE = /^<\s*\d+\s*>/

const FITTING = /\b(?:VALVE|FLANGE|ELBOW|ELL|BEND|CAP|COUPLING|UNION|STRAINER)\b/i

/** Numbers of the bill of materials, where they point at a pipe, at what joins two sizes, or at another fitting. */
function marks({ page, bom, leaders }: Sheet): SizeLabel[] {
  const sizes = new Map(
    bom.items.flatMap(({ mark, size, pipe, sizeNum, desc }): [string, Pick<SizeLabel, 'sizes' | 'isFitting'>][] => {
      const two = sizesOf(TWO_SIZES.exec(`${size}"`))
      if (two?.length === 2) return [[mark, { sizes: two }]]
      const isFitting = !pipe && FITTING.test(desc)
      return pipe || (isFitting && bom.pipeSizes.has(sizeNum)) ? [[mark, { sizes: [sizeNum], isFitting }]] : []
    }),
  )
  const { runs, width, height } = page
  const pieces = runs.filter(({ str }) => /^<\s*\d+\s*>$/.test(str.trim()))
  const marksFollowPieces = runs.some(({ str }) => /^<\s*\d+\s*>\s*\d+$/.test(str.trim()))
  return runs.flatMap(run => {
    const text = run.str.trim()
    const mark = /^<\s*\d+\s*>\s*(\d+)$/.exec(text)?.[1] ?? text
    const own = sizes.get(mark)
    const [x, y] = centreOf(sidesOf(run))
    const isInTable = bom.region && nearBox([x, y], bom.region, 0)
    if (!own || isInTable || (x > 0.55 * width && y > 0.8 * height)) return []
    const piece = pieces.find(other => isBefore(other, run))
    if (marksFollowPieces && !piece && !PIECE.test(text)) return []
    const [x0, y0, x1, y1] = leaders.labelBox(run)
    const box: Box = piece
      ? [Math.min(x0, piece.x0), Math.min(y0, piece.y0), x1, Math.max(y1, piece.y1)]
      : [x0, y0, x1, y1]
    return { text: `mark ${mark}`, ...own, run, box, traced: false }
  })
}

const isBefore = (piece: TextRun, mark: TextRun): boolean =>
  Math.abs(piece.y0 + piece.y1 - mark.y0 - mark.y1) < 10 && mark.x0 - piece.x1 > -2 && mark.x0 - piece.x1 < 14
