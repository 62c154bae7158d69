// The weather in which steel may be blasted and coated. Water that condenses on it comes between steel and paint.
// Limits of ISO 8502-4, as coating inspectors quote them; the product's data sheet and the client's specification govern.
import { num, r3 } from './typed-values.ts'

/** As typed. */
export interface AmbientReading {
  time: string
  /** Air temperature, in °F unless a reading of the report names °C. */
  airF: string
  /** Relative humidity, %. */
  rh: string
  /** Temperature of the steel, likewise. */
  steelF: string
}

export interface AmbientLimits {
  /** The steel is at least so many °F warmer than the dew point. */
  minAboveDew: number
  maxRH: number
  /** °F, where the product names one. */
  minSteelF?: number
}

export type Degrees = '°F' | '°C'

/** As the standards round it. */
const LEAST_ABOVE_DEW: Record<Degrees, number> = { '°F': 5, '°C': 3 }
const MOST_RH = 85

const r1 = (value: number): number => Math.round(value * 10) / 10
const inCelsius = (fahrenheit: number): number => ((fahrenheit - 32) * 5) / 9
const inFahrenheit = (celsius: number): number => (celsius * 9) / 5 + 32

const CELSIUS = /\d\s*°?\s*C\b/i

/** Who writes "34 °C" once in a report means °C in the numbers beside it, too. Without a unit they are in °F. */
export const degreesOf = (readings: readonly Partial<AmbientReading>[]): Degrees =>
  readings.some(({ airF = '', steelF = '' }) => CELSIUS.test(airF) || CELSIUS.test(steelF)) ? '°C' : '°F'

function degreesIn(unit: Degrees, typed = ''): number | undefined {
  const degrees = num(typed)
  return degrees !== undefined && unit === '°C' && /F\s*$/i.test(typed) ? r1(inCelsius(degrees)) : degrees
}

/** By the formula of Magnus for water over −45 to 60 °C; none without both readings. */
export function dewPoint(air: string | undefined, humidity?: string, unit: Degrees = '°F'): number | undefined {
  const [degrees, rh] = [degreesIn(unit, air), num(humidity)]
  if (degrees === undefined || rh === undefined || rh <= 0 || rh > 100) return undefined
  const [a, b] = [17.62, 243.12]
  const celsius = unit === '°C' ? degrees : inCelsius(degrees)
  const share = Math.log(rh / 100) + (a * celsius) / (b + celsius)
  const dew = (b * share) / (a - share)
  return r1(unit === '°C' ? dew : inFahrenheit(dew))
}

export interface AmbientCheck {
  unit: Degrees
  dewPoint?: number
  /** How much warmer the steel is than the dew point. */
  spread?: number
  /** All that is needed was read, and nothing is wrong. */
  ok: boolean
  issues: string[]
}

export function checkAmbient(
  reading: Partial<AmbientReading>,
  limits: Partial<AmbientLimits> = {},
  unit = degreesOf([reading]),
): AmbientCheck {
  const { least, coldest } = limitsIn(unit, limits)
  const { maxRH = MOST_RH } = limits
  const dew = dewPoint(reading.airF, reading.rh, unit)
  const [steel, rh] = [degreesIn(unit, reading.steelF), num(reading.rh)]
  const spread = dew === undefined || steel === undefined ? undefined : r3(steel - dew)
  const issues: string[] = []
  if (spread !== undefined && spread < least) {
    const gap = spread < 0 ? `${r1(-spread)}${unit} below` : `only ${r1(spread)}${unit} above`
    issues.push(
      `Steel ${steel}${unit} is ${gap} the dew point (${dew}${unit}); at least ${least}${unit} above is required`,
    )
  }
  if (rh !== undefined && rh > maxRH) issues.push(`Relative humidity ${rh}% is above ${maxRH}%`)
  if (coldest !== undefined && steel !== undefined && steel < coldest)
    issues.push(`Steel ${steel}${unit} is below the product minimum of ${coldest}${unit}`)
  return {
    unit,
    dewPoint: dew,
    spread: spread === undefined ? undefined : r1(spread),
    ok: issues.length === 0 && spread !== undefined,
    issues,
  }
}

function limitsIn(unit: Degrees, { minAboveDew, minSteelF }: Partial<AmbientLimits>) {
  if (unit === '°F') return { least: minAboveDew ?? LEAST_ABOVE_DEW[unit], coldest: minSteelF }
  return {
    least: minAboveDew === undefined ? LEAST_ABOVE_DEW[unit] : r1((minAboveDew * 5) / 9),
    coldest: minSteelF === undefined ? undefined : r1(inCelsius(minSteelF)),
  }
}
