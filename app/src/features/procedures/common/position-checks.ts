// Whether a WPS names only positions that its PQRs qualify.
import type { Covered } from '../../../trade/asme-procedures.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import type { Problem } from './problems.ts'
import type { WpsDocRecord } from './records.ts'

/** Each group speaks for one process; its PQRs add up. */
export function positionProblem(wps: WpsDocRecord, groups: (Covered | undefined)[][]): Problem | false {
  const wanted = positionsIn(wps, wps.positions)
  // Positions add up within a group but not across groups: if one process was tested flat and
  // another overhead, a WPS for both positions fails at the first group. Where no position is
  // recognised in the WPS, nothing can be short.
  const short = groups.find(group => {
    const tested = group.flatMap(covered => positionsIn(wps, covered?.text))
    return wanted.some(position => !tested.includes(position))
  })
  if (!short) return false
  const texts = [...new Set(short.map(covered => covered?.text || '—'))]
  // Keeps the clause without its explanation: "QW-405.2: with toughness, …" becomes "QW-405.2".
  const [clause] = (short[0]?.basis ?? '').split(':')
  return {
    text: `Positions “${wps.positions}” go beyond what the PQR supports (${texts.join('; ')} — ${clause}).`,
    field: 'positions',
  }
}

/** Flat, horizontal, vertical down and up, overhead; of a pipeline rolled and fixed. */
const PLATE_AND_PIPE = ['F', 'H', 'V', 'U', 'O']
const PIPELINE = ['R', 'X']

/**
 * Every matching row adds its letters, so "1G" yields both F and R; the code's own list then
 * decides which counts. "Vertical" asks for V and U, and therefore fails against "All but vertical
 * uphill", which loses U below.
 */
const WORDS: [written: RegExp, positions: string][] = [
  [/\ball\b/i, 'FHVUORX'],
  [/\b(?:F|flat|1G)\b/i, 'F'],
  [/\b(?:H|horizontal|2G)\b/i, 'H'],
  [/\b(?:V|vertical|3G)\b/i, 'VU'],
  [/\b(?:O|OH|overhead|4G)\b/i, 'O'],
  [/\b5G\b/i, 'FVUOX'],
  [/\b6G\b/i, 'FHVUOX'],
  [/\broll|\b1G\b/i, 'R'],
  [/\bfixed\b/i, 'X'],
]

function positionsIn(wps: WpsDocRecord, text = ''): string[] {
  const letters = WORDS.filter(([written]) => written.test(text)).flatMap(([, positions]) => [...positions])
  const counted = codeOf(wps).id === 'api1104' ? PIPELINE : PLATE_AND_PIPE
  return counted.filter(
    position => letters.includes(position) && !(position === 'U' && /but vertical uphill/i.test(text)),
  )
}
