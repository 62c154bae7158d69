// How far somebody knows the changes of each author: a snapshot or a file tells it of what it holds.
import type { TeamPatch } from './records.ts'

/** By author, the time of the last change. */
export type Reach = Record<string, number>

/** Whoever works on several computers writes a file on each: "ann", "ann-b7x2". */
export const memberOf = (author: string): string => author.split('-')[0]!

type Made = Pick<TeamPatch, 'by' | 't'>

export const reaches = (reach: Reach, { by, t }: Made): boolean => t <= (reach[by] ?? 0)

export const goesAsFar = (reach: Reach, other: Reach): boolean =>
  Object.entries(other).every(([by, t]) => reaches(reach, { by, t }))

/** Whether the author of a change knew of another one, which may have been made offline and arrived after it. */
export function knowledgeIn(patches: readonly TeamPatch[]): (author: TeamPatch, other: TeamPatch) => boolean {
  let firsts: Map<string, TeamPatch> | undefined
  const firstOf = ({ by, t, seq = 0 }: TeamPatch): TeamPatch | undefined => {
    firsts ??= new Map(patches.filter(({ seq }) => !seq).map(patch => [`${patch.by} ${patch.t}`, patch]))
    return firsts.get(`${by} ${t - seq}`)
  }
  return (author, other) => {
    if (memberOf(author.by) === memberOf(other.by)) return true
    if (other.t > (author.knew ?? author.t)) return false
    const { heard } = author.heard ? author : (firstOf(author) ?? author)
    return !heard || reaches(heard, other)
  }
}

/** With these changes, too. */
export function extended(reach: Reach, patches: readonly Made[]): Reach {
  const further = { ...reach }
  for (const { by, t } of patches) further[by] = Math.max(t, further[by] ?? 0)
  return further
}
