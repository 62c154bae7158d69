// A joint that is added between others moves their running numbers on. Those that a weld log knows keep theirs.
import type { WeldMapProject } from './records.ts'
import { firstNumber, liveJoints, numbered, runningNo } from './weld-numbers.ts'

/** `sent` has the number of each joint in the log, by its id. New joints get the next numbers that are free. */
export function keepNumbers(
  { settings, drawings }: Pick<WeldMapProject, 'settings' | 'drawings'>,
  sent: Readonly<Record<string, string>>,
): void {
  const rows = numbered({ settings, drawings })
  const now = new Map(rows.map(({ id, weldNo }) => [id, weldNo]))
  const inLog = new Set(Object.values(sent))
  const taken = new Set([...inLog, ...rows.flatMap(({ id, weldNo }) => (sent[id] ? [] : weldNo))])
  let next = firstNumber(settings) + rows.length - 1
  for (const joint of drawings.flatMap(liveJoints)) {
    const [before, number] = [sent[joint.id], now.get(joint.id)!]
    if (before && before !== number) joint.weldNoOverride = before
    if (before || !inLog.has(number)) continue
    while (taken.has(runningNo(settings, next))) next++
    joint.weldNoOverride = runningNo(settings, next++)
  }
}
