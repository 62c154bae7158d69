// A turnover book as the window sends it: its plan, and behind it the pages that the plan numbers.
import type { TurnoverBook } from '../common/channels.ts'

export function receivedBook(pieces: readonly Uint8Array[], planLength: number): TurnoverBook<Uint8Array> {
  const bytes = Buffer.concat(pieces)
  const { plan, lengths } = JSON.parse(bytes.toString('utf8', 0, planLength)) as { plan: string; lengths: number[] }
  let from = planLength
  const pages = lengths.map(length => {
    from += length
    return bytes.subarray(from - length, from)
  })
  return JSON.parse(plan, (key, value) => (key === 'html' ? pages[value] : value))
}
