// Reads a printed analysis into weight per cent. Its values share a scale: that of a mark such as "% x 100",
// or what carbon tells, which is in every steel and never reaches 2 %.
import { type Analysis, type AnalysisKey, chemValue, isWhole, type ReadContext } from './chemistry.ts'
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
  const notes = shared.note ? [shared.note] : []
  const unclear: string[] = []
  for (const { key, printed, scale = isWhole(printed) ? shared.whole : shared.decimal } of values) {
    if (analysis[key] !== undefined) continue
    if (!scale) {
      unclear.push(key)
      continue
    }
    const read = chemValue(key, printed, scale, context)
    if (read) analysis[key] = read.value
    if (read?.note) notes.push(read.note)
  }
  const unread = `No scale could be told for ${unclear.join(', ')} — enter from the certificate`
  return unclear.length ? [...notes, unread] : notes
}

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
  // On a scan, 18 can be 0.18 without its point.
  if (marked > 1 || ocr || number > 1200) return asMarked
  // 18 means hundredths and 180 thousandths. Chromium 5 beside it is then no 5 %.
  const whole = carbon.scale ?? (number <= 120 ? 100 : 1000)
  // Where some columns have another scale, a column without a mark can have either.
  if (values.some(({ scale = whole }) => scale !== whole && scale < 10_000)) return { decimal: 1 }
  const isMarked = values.every(({ printed, scale }) => scale || !isWhole(printed))
  return { whole, decimal: 1, note: isMarked ? '' : unmarked(whole) }
}

const partlyScaled = (scale: number) =>
  `Only the whole numbers of the analysis were taken as % x ${scale} — check the certificate`
const unmarked = (scale: number) =>
  `The analysis is in whole numbers without a scale, taken as % x ${scale} — check the certificate`
