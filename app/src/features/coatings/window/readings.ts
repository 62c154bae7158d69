// Gauge readings as inspectors type them: "4.2 4.5 4.8 | 5.0 4.9 5.1", with a bar between spots.
import type { AsText } from '../../../base/page/fields.ts'

/** A comma parts readings, but "4,2" alone is one. They stay as typed. */
const readingsIn = (typed: string): string[] =>
  typed
    .split(/\s+/)
    .flatMap(word => (/^\d+,\d+$/.test(word) ? word : word.split(',')))
    .filter(Boolean)

export const READINGS: AsText = {
  show: readings => ((readings as string[] | undefined) ?? []).join(' '),
  read: readingsIn,
}

export const SPOTS: AsText = {
  show: spots => ((spots as string[][] | undefined) ?? []).map(READINGS.show).join(' | '),
  read: typed =>
    typed
      .split('|')
      .map(readingsIn)
      .filter(({ length }) => length > 0),
}
