// Offices put M, FW or S before the number of a weld that the log has without letters, and W where it has J.
import { weldKey } from '../../../trade/weld-key.ts'
import { type KnownWeld, weldPrefix, withoutRepair } from './known-welds.ts'

interface WeldsRead {
  rows: { weldId: string; weldNo: string }[]
  /** With its number as written. */
  unmatched: { token?: string; weldNo?: string }[]
}

/** Reads a report again, with the letters that it puts before the numbers, where none of its welds was found without them. */
export function withLettersOfReport<Read extends WeldsRead>(
  known: readonly KnownWeld[],
  read: (known: readonly KnownWeld[]) => Read,
): Read {
  const report = read(known)
  const numbered =
    report.rows.length > 0
      ? undefined
      : numberedAs(
          report.unmatched.map(({ token, weldNo = '' }) => token ?? weldNo),
          known,
        )
  const again = numbered && read(numbered)
  if (!again?.rows.length) return report
  const numbers = new Map(known.map(({ id, weldNo = '' }) => [id, weldNo]))
  return { ...again, rows: again.rows.map(row => ({ ...row, weldNo: numbers.get(row.weldId)! })) }
}

/** The log with these numbers, 301 as "M301"; nothing where letters tell its own welds apart, or those of the report. */
function numberedAs(tokens: readonly string[], known: readonly KnownWeld[]): KnownWeld[] | undefined {
  const [letters = '', ...others] = new Set(known.map(({ weldNo }) => lettersOf(weldNo)))
  if (others.length > 0) return undefined
  const lettered = new Map<string, string>()
  for (const token of tokens.map(withoutRepair)) {
    const [own, number] = [lettersOf(token), numberOf(token)]
    if (!own || !number) continue
    const isSame = letters === '' ? own !== 'R' : ANY.test(letters) && ANY.test(own)
    // "FW-1" and "SW-1" are two welds.
    if (!isSame || (lettered.get(number) ?? own) !== own) return undefined
    lettered.set(number, own)
  }
  if (!lettered.size) return undefined
  return known.map(weld => {
    const number = numberOf(weld.weldNo)
    const own = lettered.get(number)
    return own ? { ...weld, weldNo: `${own}${number}` } : weld
  })
}

/** They say no more than that it is a weld, where F tells one made on site. */
const ANY = /^(?:W|J|WJ|JW)$/

const lettersOf = (weldNo: unknown): string => weldPrefix(weldNo).replace(/\W+$/, '')

const numberOf = (weldNo: unknown): string => /^[A-Z]{0,3}(\d+[A-Z]?)$/.exec(weldKey(weldNo))?.[1] ?? ''
