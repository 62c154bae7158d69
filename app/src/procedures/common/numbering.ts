// Numbers of papers: PQR-001, WPS-012 Rev 2.
import type { WpsDocRecord } from './records.ts'

export const withRevision = ({ number, rev }: WpsDocRecord): string => `${number} Rev ${rev || '0'}`

/** One more than there are, or the next that is free: after a deletion the count names one in use. */
export function nextNumber(prefix: string, records: readonly { number: string }[]): string {
  const taken = new Set(records.map(({ number }) => number.trim().toUpperCase()))
  for (let count = records.length + 1; ; count++) {
    const number = `${prefix}-${String(count).padStart(3, '0')}`
    if (!taken.has(number)) return number
  }
}
