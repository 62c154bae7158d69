// How a qualified diameter reads, since the checks test what they understand.
import { diaRange, rangeText } from '../../../trade/diameter-range.ts'

export function diaTip(diameter: string | undefined): string {
  if (!diameter?.trim()) return 'Diameter qualified, e.g. 2-7/8" OD and over, 1.0 min, All. Blank = not checked.'
  const range = diaRange(diameter)
  return range
    ? `Checked as ${rangeText(range)}`
    : 'Not understood as a diameter range — welds are not checked against it'
}
