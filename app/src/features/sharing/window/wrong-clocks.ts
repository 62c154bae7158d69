// Of two changes of one field the later one wins: a clock that is ahead makes its user win over everybody.
import { plural } from '../../../base/kernel/common/text.ts'
import { showFailure } from '../../../base/page/toast.ts'
import type { TeamStatus } from '../common/channels.ts'

const UNITS = [
  [365 * 86_400_000, 'year'],
  [86_400_000, 'day'],
  [3_600_000, 'hour'],
  [60_000, 'minute'],
] as const

/** Who was named since the window opened. */
const told = new Set<string>()

export function tellWrongClocks(ahead: TeamStatus['ahead']): void {
  for (const { name, by } of ahead) {
    if (told.has(name)) continue
    told.add(name)
    const [length, unit] = UNITS.find(([length]) => by >= length) ?? UNITS[3]
    showFailure(
      `The clock of ${name}’s computer is ${plural(Math.round(by / length), unit)} ahead of this one. Set the one that is wrong: if two people change the same field, the later change wins.`,
    )
  }
}
