// A weld as people name it: by its number, and by its drawing where several repeat the number.
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { WeldRecord } from './records.ts'

const MOST_OFFERED = 3000

const inFull = ({ weldNo, drawing }: WeldRecord): string => `${weldNo} · ${drawing}`

/** What the user picks from, each with a hint. */
export function weldChoices(welds: readonly WeldRecord[]): (readonly [name: string, hint: string])[] {
  const drawings = new Map<string, string | undefined>()
  const repeated = new Set<string>()
  for (const { weldNo, drawing } of welds) {
    const number = nameKey(weldNo)
    if (!drawings.has(number)) drawings.set(number, drawing)
    else if (drawings.get(number) !== drawing) repeated.add(number)
  }
  return welds
    .slice(0, MOST_OFFERED)
    .map(weld => (repeated.has(nameKey(weld.weldNo)) ? [inFull(weld), ''] : [weld.weldNo ?? '', weld.drawing ?? '']))
}

/** Neither where no weld is named. */
export function weldNamed(name: string, welds: readonly WeldRecord[]): { weld?: WeldRecord; problem?: string } {
  const key = nameKey(name)
  if (!key) return {}
  const [weld, ...others] = welds.filter(one => nameKey(one.weldNo) === key || nameKey(inFull(one)) === key)
  if (!weld) return { problem: `Weld ${name} is not in this project` }
  return others.some(({ drawing }) => drawing !== weld.drawing)
    ? { problem: `Several drawings have a weld ${name}: choose one from the list` }
    : { weld }
}
