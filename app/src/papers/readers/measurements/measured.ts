// What tests of welds measure beside their result: hardness numbers, the soak of a heat treatment, the alloy found.
import type { NdeMethod } from '../nde/methods.ts'
import { alloysFound } from './alloys-found.ts'
import { hardnessReadings } from './hardness-readings.ts'
import { heatCharts } from './heat-charts.ts'

/** Written as a weld's record keeps it. */
export interface Measured {
  /** Hardness numbers with their scale, "198, 205 HB", or the alloy that was found. */
  readings?: string
  /** What the report asks for: an alloy, or the highest hardness as "241 HB". */
  specified?: string
  /** Of the soak: "1350 °F", and its minutes. */
  temp?: string
  hold?: string
}

/** How the papers of one method tell what was measured. */
export interface MeasurementReader {
  /** Of a row under these headers. `weld`: the place of the column that names the weld. */
  inRow(headers: readonly string[], weld: number): (cells: readonly string[]) => Measured
  /** Of a line outside the tables of welds: "HAZ: 198, 205". */
  inLine(cells: readonly string[]): Measured
}

/** Nothing for a method that judges the weld alone. `text` of the whole paper, which may name the unit of all readings. */
export function measurementReader(method: NdeMethod | '', text: string): MeasurementReader | undefined {
  if (method === 'HT') return hardnessReadings(text)
  if (method === 'PWHT') return heatCharts()
  return method === 'PMI' ? alloysFound() : undefined
}

export const isMeasured = (measured: Measured | undefined): measured is Measured =>
  Object.values(measured ?? {}).some(Boolean)

/** Of several views of one weld. */
export function together(all: readonly (Measured | undefined)[]): Measured {
  const each = (key: keyof Measured) => [...new Set(all.flatMap(one => one?.[key] || []))]
  const [temps, holds] = [each('temp'), each('hold')]
  const readings = all.flatMap(one => one?.readings || [])
  return {
    ...(readings.length > 0 && { readings: joinedReadings(readings) }),
    ...(each('specified').length > 0 && { specified: each('specified').join(', ') }),
    // Two charts of one weld: nobody can tell which holds.
    ...(temps.length === 1 && { temp: temps[0]! }),
    ...(holds.length === 1 && { hold: holds[0]! }),
  }
}

/** "160, 163 HB" and "190 HB" are "160, 163, 190 HB"; the same alloy twice is one. */
function joinedReadings(readings: readonly string[]): string {
  const scales = new Set(readings.map(text => / (H[A-Z]+)$/.exec(text)?.[1] ?? ''))
  const [scale = ''] = scales
  if (scales.size > 1 || !scale) return [...new Set(readings)].join(', ')
  return `${readings.map(text => text.slice(0, -scale.length - 1)).join(', ')} ${scale}`
}
