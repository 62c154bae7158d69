// Proposes the next weld number: W-010 after W-008 and W-009, FW13 after FW12A.
import { stationAndNumber } from './weld-key.ts'

/** Goes on with the prefix that is used most; empty when no number ends in digits. */
export function nextWeldNo(numbers: readonly (string | undefined)[]): string {
  // KP12+350 J-0412 is followed by J-0413, wherever that will be.
  const given = numbers.map(number => stationAndNumber(String(number ?? '').trim())[1]).filter(Boolean)
  if (!given.length) return '1'

  const series = new Map<string, { used: number; highest: string }>()
  for (const number of given) {
    // A final letter marks a repair or a second weld; the next weld does not take it over.
    const ending = /(?<!\d)(\d+)[a-z]?$/i.exec(number)
    if (!ending) continue
    const prefix = number.slice(0, ending.index)
    const digits = ending[1]!
    const known = series.get(prefix)
    if (!known) series.set(prefix, { used: 1, highest: digits })
    else {
      known.used++
      if (Number(digits) > Number(known.highest)) known.highest = digits
    }
  }

  let next = ''
  let mostUsed = 0
  for (const [prefix, { used, highest }] of series) {
    if (used <= mostUsed) continue
    mostUsed = used
    next = prefix + String(Number(highest) + 1).padStart(highest.length, '0')
  }
  return next
}
