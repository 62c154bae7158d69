// Weld numbers in circles whose leaders end on the weld.
import type { Point, TextRun } from './drawn-page.ts'
import { centreOf, distance, segDist, sidesOf } from './geometry.ts'
import type { Ring } from './ink.ts'
import type { Leaders } from './leaders.ts'
import type { Pipe } from './pipe.ts'
import type { Patterns } from './profile.ts'

export interface Bubble {
  ring: Ring
  text: string
  /** Where its leader ends. */
  tip: Point
}

/** Instruments stand in circles too, with letters over their number. */
export function bubblesOn(runs: TextRun[], rings: Ring[], pipe: Pipe, leaders: Leaders, patterns: Patterns): Bubble[] {
  const large = rings.filter(({ radius }) => radius > 4 && radius < 30)
  return large.flatMap(ring => {
    const inside = runs.filter(run => distance(centreOf(sidesOf(run)), ring.centre) < ring.radius)
    // Letters over a number become one text, such as "PT-101" from "PT" and "101", and the pattern
    // judges that whole text.
    const text = inside.map(({ str }) => str.trim()).join('-')
    const tip = patterns.bubblePattern.test(text) ? tipOf(ring, pipe, leaders) : undefined
    return tip ? [{ ring, text, tip }] : []
  })
}

/**
 * Takes lines that begin no deeper than 3 inside the circle and lead at least 2 further away from
 * its centre, then follows each to its end. Of the ends less than 10 from the pipe the nearest
 * wins. Without pipe every distance is infinite, so there is no tip and the circle is no bubble.
 */
function tipOf({ centre, radius }: Ring, pipe: Pipe, leaders: Leaders): Point | undefined {
  const tips = leaders
    .linesFrom(centre, radius + 3)
    .filter(([from, to]) => distance(from, centre) > radius - 3 && distance(to, centre) > distance(from, centre) + 2)
    .map(line => leaders.follow(line))
    .map(tip => ({ tip, d: Math.min(...pipe.segs.map(seg => segDist(tip, seg).d)) }))
    .filter(({ d }) => d < 10)
  return tips.sort((a, b) => a.d - b.d)[0]?.tip
}
