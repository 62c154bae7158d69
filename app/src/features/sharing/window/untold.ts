// What a message has told on this computer once is not told again, though it stays on the team's screen.
import { remembered } from '../../../base/page/remembered.ts'

/** Answers what is new of all there is. */
export function untold<One>(key: string, nameOf: (one: One) => string): (all: readonly One[]) => One[] {
  const told = remembered<string[]>(key, [])
  return all => {
    const news = all.filter(one => !told.get().includes(nameOf(one)))
    if (news.length > 0) told.set(all.map(nameOf))
    return news
  }
}
