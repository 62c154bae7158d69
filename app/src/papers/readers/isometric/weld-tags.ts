// Finds the weld numbers written on an isometric as tags: W12, FW-3, SW 4.
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { specsIn } from '../../../trade/astm-specs.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { lines } from '../labelled-values.ts'
import { descriptionOf } from './bill-of-materials.ts'

export interface TaggedWeld {
  weldNo: string
  jointType: 'BW' | 'SW'
  field: boolean
}

/** In natural order, each once. */
export function weldTags(text: string): TaggedWeld[] {
  const welds = new Map<string, TaggedWeld>()
  for (const line of lines(text.toUpperCase())) {
    for (const [tag, prefix = '', number = ''] of line.matchAll(TAG)) {
      if (isFitting(line, tag, prefix)) continue
      const weldNo = prefix === 'W' ? `W${number}` : `${prefix}-${number}`
      const weld: TaggedWeld = { weldNo, jointType: prefix === 'SW' ? 'SW' : 'BW', field: prefix.startsWith('F') }
      if (!welds.has(weldKey(weldNo))) welds.set(weldKey(weldNo), weld)
    }
  }
  return [...welds.values()].sort((a, b) => NUMCMP(a.weldNo, b.weldNo))
}

// Not the service and number of a water line (6"-W-1001-B2), nor a coordinate (N 1200 W 345, W 12'-6").
const BEFORE = String.raw`(?<![\w–-])(?<!\b[NS]\s?\d[\d.]{0,9}\s{1,3})`
/** A size, an angle, a rating or a steel beam (W 8 X 31) follows. */
const MEASURE = String.raw`(?![-–]\w|\.\d|\s{0,3}(?:["”″'’°#/%]|X\s?\d|\d/\d|(?:DEG|MM|IN|LBS?|SCH|CL)\b))`
const TAG = new RegExp(String.raw`${BEFORE}(FFW|FW|SW|BW|W) ?-? ?(\d{1,4}[A-Z]?)\b${MEASURE}`, 'g')

/** SW and BW also tell how a fitting's ends are made: "COUPLING SW 3000", "ELBOW 90 LR BW 6 A234". */
function isFitting(line: string, tag: string, prefix: string): boolean {
  if (prefix !== 'SW' && prefix !== 'BW') return false
  if (/^SW\W*[369]000$/.test(tag)) return true
  return tag.includes(' ') && (descriptionOf(line) !== 'Item' || specsIn(line).length > 0)
}
