// Dry film thickness of one coat by SSPC-PA 2: a spot is the average of its gauge readings, and may lie outside the
// specified range by a fifth; the average of all spots may not.
import { num, r3 } from './typed-values.ts'

/** In mils, as typed. */
export interface CoatReadings {
  min: string
  max: string
  /** The gauge readings of each spot. */
  spots: readonly (readonly string[])[]
}

export interface FilmCheck {
  spotAvgs: number[]
  avg?: number
  issues: string[]
}

/** Of the specified minimum and maximum. */
const SPOT_MIN = 0.8
const SPOT_MAX = 1.2

const mean = (values: readonly number[]): number =>
  Math.round(r3(values.reduce((sum, value) => sum + value, 0) / values.length) * 10) / 10

/** The average of what can be read as numbers, to one decimal; none without any. */
export function averageOf(readings: readonly string[]): number | undefined {
  const numbers = readings.map(num).filter(value => value !== undefined)
  return numbers.length > 0 ? mean(numbers) : undefined
}

export function checkFilm({ min, max, spots }: CoatReadings): FilmCheck {
  const [least, most] = [num(min), num(max)]
  const spotAvgs = spots.map(averageOf).filter(value => value !== undefined)
  if (spotAvgs.length === 0) return { spotAvgs, issues: ['No DFT readings'] }
  const avg = mean(spotAvgs)
  const issues = spotAvgs.flatMap((value, at) => {
    const spot = `Spot ${at + 1}: ${value} mils is`
    return [
      ...(least !== undefined && value < r3(SPOT_MIN * least) ? [`${spot} below 80% of the ${least} mil minimum`] : []),
      ...(most !== undefined && value > r3(SPOT_MAX * most) ? [`${spot} above 120% of the ${most} mil maximum`] : []),
    ]
  })
  if (least !== undefined && avg < least) issues.push(`Area average ${avg} mils is below the ${least} mil minimum`)
  if (most !== undefined && avg > most) issues.push(`Area average ${avg} mils is above the ${most} mil maximum`)
  return { spotAvgs, avg, issues }
}
