// Dry film thickness of one coat by SSPC-PA 2: a spot is the average of its gauge readings, and may lie outside the
// specified range by a fifth; the average of all spots may not.
import { num, r3 } from './typed-values.ts'

/** As typed: in mils, or in microns where any of them says so. */
export interface CoatReadings {
  min: string
  max: string
  /** The gauge readings of each spot. */
  spots: readonly (readonly string[])[]
}

interface FilmCheck {
  unit: FilmUnit
  spotAvgs: number[]
  avg?: number
  issues: string[]
}

export type FilmUnit = 'mils' | 'µm'

const MICRONS = /[µμu]m\b|micron/i
const NAMED = /[µμu]m\b|micron|\bmils?\b/i
const MICRONS_PER_MIL = 25.4

/** An office that writes "60 µm" once means microns in the numbers beside it, too. */
export function filmUnit(readings: readonly string[], ...limits: readonly string[]): FilmUnit {
  const named = [...readings, ...limits].find(text => NAMED.test(text))
  return named && MICRONS.test(named) ? 'µm' : 'mils'
}

/** With its unit, unless it has one. */
export const inMicrons = (text: string): string => (NAMED.test(text) ? text : `${text} µm`)

/** A required thickness in the unit of the readings. */
export function thicknessIn(unit: FilmUnit, required: string): number | undefined {
  const value = num(required)
  if (value === undefined || !NAMED.test(required) || MICRONS.test(required) === (unit === 'µm')) return value
  return r3(unit === 'µm' ? value * MICRONS_PER_MIL : value / MICRONS_PER_MIL)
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
  const unit = filmUnit(spots.flat(), min, max)
  const one = unit === 'mils' ? 'mil' : unit
  const [least, most] = [thicknessIn(unit, min), thicknessIn(unit, max)]
  const spotAvgs = spots.map(averageOf).filter(value => value !== undefined)
  if (spotAvgs.length === 0) return { unit, spotAvgs, issues: ['No DFT readings'] }
  const avg = mean(spotAvgs)
  const issues = spotAvgs.flatMap((value, at) => {
    const spot = `Spot ${at + 1}: ${value} ${unit} is`
    return [
      ...(least !== undefined && value < r3(SPOT_MIN * least)
        ? [`${spot} below 80% of the ${least} ${one} minimum`]
        : []),
      ...(most !== undefined && value > r3(SPOT_MAX * most)
        ? [`${spot} above 120% of the ${most} ${one} maximum`]
        : []),
    ]
  })
  if (least !== undefined && avg < least)
    issues.push(`Area average ${avg} ${unit} is below the ${least} ${one} minimum`)
  if (most !== undefined && avg > most) issues.push(`Area average ${avg} ${unit} is above the ${most} ${one} maximum`)
  return { unit, spotAvgs, avg, issues }
}
