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
  const firsts = new Map(patches.filter(({ seq }) => !seq).map(({ by, t, heard }) => [`${by} ${t}`, heard]))
  return ({ by, t, seq = 0, knew = t, heard = firsts.get(`${by} ${t - seq}`) }, other) =>
    memberOf(by) === memberOf(other.by) || (other.t <= knew && (!heard || reaches(heard, other)))
}

/** With these changes, too. */
export function extended(reach: Reach, patches: readonly Made[]): Reach {
  const further = { ...reach }
  for (const { by, t } of patches) further[by] = Math.max(t, further[by] ?? 0)
  return further
}
