// Reads a printed analysis into weight per cent. Its values share a scale, that of a mark such as "% x 100".
// Without a mark whole numbers can mean any steel: they are left out, and the reviewer is told.
import { type Analysis, type AnalysisKey, chemValue, highestOf, isWhole, type ReadContext } from './chemistry.ts'
import { numOf } from './values.ts'

export interface PrintedValue {
  key: AnalysisKey
  printed: string
  /** That of its own column: "x1000" under P. */
  scale?: number
}

/**
 * Adds what the analysis lacks, the first value of each element; answers what the reviewer should check.
 * `marked` is 1, 100 or 1000, or none when there are marks and nothing tells for which values.
 */
export function addAnalysis(
  analysis: Analysis,
  values: readonly PrintedValue[],
  marked: number | undefined,
  context: ReadContext,
): string[] {
  const shared = sharedScale(values, marked, context)
  const isNickelAlloy = values.some(
    ({ key, printed }) => key === 'Ni' && !isWhole(printed) && (numOf(printed) ?? 0) > 30,
  )
  const notes = shared.note ? [shared.note] : []
  const unclear: string[] = []
  const isOtherScale = values.some(value => isInThousandths(value, shared.whole))
  for (const value of values) {
    const { key, scale = isWhole(value.printed) ? shared.whole : shared.decimal } = value
    // In hundredths no value begins with a point, though a scan may see one.
    const printed = context.ocr && scale && scale > 1 ? value.printed.replace(/^\.(?=\d+$)/, '') : value.printed
    if (analysis[key] !== undefined) continue
    if (!scale) {
      unclear.push(key)
      continue
    }
    const read = chemValue(key, printed, scale, { ...context, isNickelAlloy })
    if (!read || (key === 'C' && read.value === 0)) continue
    const isAnyPlace = context.ocr && scale === 1 && canLackItsPoint(key, printed, read.value)
    if ((isOtherScale && isPOrS(value)) || isAnyPlace || (read.note && !context.ocr)) {
      unclear.push(key)
      continue
    }
    analysis[key] = read.value
    if (read.note) notes.push(read.note)
  }
  const unread = `No scale could be told for ${unclear.join(', ')} — enter from the certificate`
  return unclear.length ? [...notes, unread] : notes
}

/** A scan's Mn 112 can be 1.12 or 0.112, its Cr 18 also 0.18; a C 18 is 0.18. */
const canLackItsPoint = (key: AnalysisKey, printed: string, value: number) =>
  /^[1-9]\d*$/.test(printed) && (value >= 1 || value * 10 <= highestOf(key) * 0.6)

/** In a table of hundredths phosphorus and sulphur often stand in thousandths, and then both do. */
const isInThousandths = (value: PrintedValue, whole = 1): boolean =>
  isPOrS(value) && (numOf(value.printed) ?? 0) / (value.scale ?? whole) > MOST_P_OR_S

const isPOrS = ({ key, printed }: PrintedValue): boolean => /^[PS]$/.test(key) && isWhole(printed)

/** Per cent; steel with more is too brittle for pipes. */
const MOST_P_OR_S = 0.06

interface SharedScale {
  /** Of values printed without a point; none when it cannot be told. */
  whole?: number
  decimal: number
  note?: string
}

function sharedScale(values: readonly PrintedValue[], marked: number | undefined, { ocr }: ReadContext): SharedScale {
  if (!marked) return { decimal: 1 }
  const carbon = values.find(({ key }) => key === 'C')
  const number = numOf(carbon?.printed)
  const asMarked = { whole: marked, decimal: marked }
  if (!carbon || !number) return asMarked
  if (!isWhole(carbon.printed)) {
    // Steel with 0.005 % carbon makes no pipes: 0.18 is not scaled, though some column beside it is.
    const isPlain = marked > 1 && !carbon.scale && number < 0.5
    return isPlain ? { whole: marked, decimal: 1, note: partlyScaled(marked) } : asMarked
  }
  // On a scan, 18 can be 0.18 without its point. Phosphorus would then read 012: 12 is one of many thousandths.
  const isPlain = ocr && !values.some(({ key, printed }) => /^[PS]$/.test(key) && /^[1-9]\d*$/.test(printed))
  return marked > 1 || isPlain ? asMarked : { decimal: 1 }
}

const partlyScaled = (scale: number) =>
  `Only the whole numbers of the analysis were taken as % x ${scale} — check the certificate`
