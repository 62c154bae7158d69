// The weather in which steel may be blasted and coated. Water that condenses on it comes between steel and paint.
// Limits of ISO 8502-4, as coating inspectors quote them; the product's data sheet and the client's specification govern.
import { num, r3 } from './typed-values.ts'

/** As typed. */
export interface AmbientReading {
  time: string
  /** Air temperature, °F. */
  airF: string
  /** Relative humidity, %. */
  rh: string
  /** Temperature of the steel, °F. */
  steelF: string
}

export interface AmbientLimits {
  /** The steel is at least so many °F warmer than the dew point. */
  minAboveDew: number
  maxRH: number
  /** °F, where the product names one. */
  minSteelF?: number
}

const LIMITS: AmbientLimits = { minAboveDew: 5, maxRH: 85 }

const r1 = (value: number): number => Math.round(value * 10) / 10

/** In °F, by the formula of Magnus for water over −45 to 60 °C; none without both readings. */
export function dewPoint(airF?: string, humidity?: string): number | undefined {
  const [air, rh] = [degreesF(airF), num(humidity)]
  if (air === undefined || rh === undefined || rh <= 0 || rh > 100) return undefined
  const [a, b] = [17.62, 243.12]
  const celsius = ((air - 32) * 5) / 9
  const share = Math.log(rh / 100) + (a * celsius) / (b + celsius)
  return r1((((b * share) / (a - share)) * 9) / 5 + 32)
}

const CELSIUS = /\d\s*°?\s*C\b/i

/** "20 °C" is 68; a number without a unit is in °F, as the form says. */
function degreesF(typed: string | undefined): number | undefined {
  const degrees = num(typed)
  return degrees !== undefined && CELSIUS.test(typed ?? '') ? r1((degrees * 9) / 5 + 32) : degrees
}

/** Who writes "34 °C" once in a report means °C in the numbers beside it, too. */
export function inOneUnit<Reading extends Partial<AmbientReading>>(readings: readonly Reading[]): readonly Reading[] {
  if (!readings.some(({ airF = '', steelF = '' }) => CELSIUS.test(airF) || CELSIUS.test(steelF))) return readings
  const named = (degrees = '') =>
    /^\s*-?\d+(?:[.,]\d+)?\s*°?\s*$/.test(degrees) ? `${Number.parseFloat(degrees.replace(',', '.'))} °C` : degrees
  return readings.map(reading => ({ ...reading, airF: named(reading.airF), steelF: named(reading.steelF) }))
}

export interface AmbientCheck {
  dewPoint?: number
  /** How much warmer the steel is than the dew point, °F. */
  spread?: number
  /** All that is needed was read, and nothing is wrong. */
  ok: boolean
  issues: string[]
}

export function checkAmbient(reading: Partial<AmbientReading>, limits: Partial<AmbientLimits> = {}): AmbientCheck {
  const { minAboveDew, maxRH, minSteelF } = { ...LIMITS, ...limits }
  const dew = dewPoint(reading.airF, reading.rh)
  const [steel, rh] = [degreesF(reading.steelF), num(reading.rh)]
  const spread = dew === undefined || steel === undefined ? undefined : r3(steel - dew)
  const issues: string[] = []
  if (spread !== undefined && spread < minAboveDew) {
    const gap = spread < 0 ? `${r1(-spread)}°F below` : `only ${r1(spread)}°F above`
    issues.push(`Steel ${steel}°F is ${gap} the dew point (${dew}°F); at least ${minAboveDew}°F above is required`)
  }
  if (rh !== undefined && rh > maxRH) issues.push(`Relative humidity ${rh}% is above ${maxRH}%`)
  if (minSteelF !== undefined && steel !== undefined && steel < minSteelF)
    issues.push(`Steel ${steel}°F is below the product minimum of ${minSteelF}°F`)
  return {
    dewPoint: dew,
    spread: spread === undefined ? undefined : r1(spread),
    ok: issues.length === 0 && spread !== undefined,
    issues,
  }
}
