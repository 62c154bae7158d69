// What a colleague changed, who was offline perhaps, in a record that somebody else deleted without knowing of it.
import type { Rec } from '../../../base/kernel/common/changes.ts'
import { fieldOf } from '../../../base/kernel/common/parts.ts'
import { key } from './merge.ts'
import { knowledgeIn } from './reach.ts'
import type { TeamPatch, Tombs } from './records.ts'

export interface Overlooked {
  c: string
  id: string
  /** As it would come back. */
  record: Rec
  deletedBy: string
  changedBy: string
  fields: string[]
}

const MOST_TOLD = 50

/** Of changes in their order, of which thousands may be deletions. */
export function overlookedIn(patches: readonly TeamPatch[], tombs: Tombs): Overlooked[] {
  const deletions = deletionsIn(patches)
  const knows = knowledgeIn(patches)
  const overlooked = patches.filter(patch => {
    const made = patch.del ? [] : (deletions.get(patch.id) ?? [])
    return made[0]?.c === patch.c && !made.some(deletion => knows(deletion, patch))
  })
  return [...Map.groupBy(overlooked, key).values()].slice(-MOST_TOLD).flatMap(changes => {
    const { c, id } = changes[0]!
    const record = tombs[c]?.[id]?.record as Rec | undefined
    const fields = new Set(changes.flatMap(({ set = {} }) => Object.keys(set).map(fieldOf)))
    const deletedBy = deletions.get(id)!.at(-1)!.who
    return record ? { c, id, record, deletedBy, changedBy: changes.at(-1)!.who, fields: [...fields] } : []
  })
}

/** By record, who has deleted it since it was last brought back. One of them who knew of a change has decided. */
function deletionsIn(patches: readonly TeamPatch[]): Map<string, TeamPatch[]> {
  const found = new Map<string, TeamPatch[]>()
  for (const patch of patches) {
    if (patch.back) found.delete(patch.id)
    else if (patch.del && patch.c !== 'auditLog') found.set(patch.id, [...(found.get(patch.id) ?? []), patch])
  }
  return found
}
