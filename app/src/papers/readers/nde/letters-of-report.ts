// Offices put their own letters before the number of a weld: M301, FW-301 or S.301 is 301 in the log, or W301.
import { weldKey } from '../../../trade/weld-key.ts'
import { type KnownWeld, weldPrefix, withoutRepair } from './known-welds.ts'

interface WeldsRead {
  rows: { weldId: string; weldNo: string }[]
  /** With its number as written. */
  unmatched: { token?: string; weldNo?: string }[]
}

/** Reads a report again, with the letters that it puts before the numbers, where that finds more of its welds. */
export function withLettersOfReport<Read extends WeldsRead>(
  known: readonly KnownWeld[],
  read: (known: readonly KnownWeld[]) => Read,
): Read {
  const report = read(known)
  const lettered = numberedAs(report, known)
  const again = lettered && read(lettered)
  if (!again || again.rows.length <= report.rows.length) return report
  const numbers = new Map(known.map(({ id, weldNo = '' }) => [id, weldNo]))
  return { ...again, rows: again.rows.map(row => ({ ...row, weldNo: numbers.get(row.weldId)! })) }
}

/** The log with the numbers of the report, W301 as "S301"; nothing where its letters tell other welds. */
function numberedAs({ rows, unmatched }: WeldsRead, known: readonly KnownWeld[]): KnownWeld[] | undefined {
  const logged = new Set(known.map(({ weldNo }) => lettersOf(weldNo)))
  const written = new Map<string, string>()
  for (const token of unmatched.map(({ token, weldNo = '' }) => withoutRepair(token ?? weldNo))) {
    const [own, number] = [lettersOf(token), numberOf(token)]
    if (!own || !number || own === 'R' || logged.has(own)) continue
    // "FW-1" and "SW-1" are two welds.
    if ((written.get(number) ?? own) !== own) return undefined
    written.set(number, own)
  }
  const found = new Set(rows.map(({ weldId }) => weldId))
  const renamed = known.map(weld => {
    const number = numberOf(weld.weldNo)
    const own = found.has(weld.id) ? undefined : written.get(number)
    return own && mayBe(own, lettersOf(weld.weldNo)) ? { ...weld, weldNo: `${own}${number}` } : weld
  })
  return written.size > 0 ? renamed : undefined
}

/** Whether letters may name the same weld: all but those that tell where it was made. */
const mayBe = (own: string, logged: string): boolean => {
  const [place, other] = [own, logged].map(placeOf)
  return !place || !other || place === other
}

/** In the shop or on site */
const placeOf = (letters: string): string => /^([SF])[WJB]?$/.exec(letters)?.[1] ?? ''

const lettersOf = (weldNo: unknown): string => weldPrefix(weldNo).replace(/\W+$/, '')

const numberOf = (weldNo: unknown): string => /^[A-Z]{0,3}(\d+[A-Z]?)$/.exec(weldKey(weldNo))?.[1] ?? ''
