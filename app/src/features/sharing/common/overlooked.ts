// What a colleague changed, who was offline perhaps, in a record that somebody else deleted without knowing of it.
import type { Rec } from '../../../base/kernel/common/changes.ts'
import { fieldOf } from '../../../base/kernel/common/parts.ts'
import { key } from './merge.ts'
import { knowledgeIn, memberOf } from './reach.ts'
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
  const made = patches.filter(({ c, del }) => del && c !== 'auditLog')
  const deletions = new Map(made.map(patch => [patch.id, patch]))
  const knows = knowledgeIn(patches)
  const unknown = patches.filter(patch => {
    const deletion = deletions.get(patch.id)
    return deletion?.c === patch.c && !patch.del && !knows(deletion, patch)
  })
  if (unknown.length === 0) return []
  // Whoever has deleted the record as well misses nothing.
  const whose = (patch: TeamPatch) => `${key(patch)} ${memberOf(patch.by)}`
  const deleters = new Set(made.map(whose))
  const overlooked = unknown.filter(patch => !deleters.has(whose(patch)))
  return [...Map.groupBy(overlooked, key).values()].slice(-MOST_TOLD).flatMap(changes => {
    const { c, id, who } = deletions.get(changes[0]!.id)!
    const record = tombs[c]?.[id]?.record as Rec | undefined
    const fields = new Set(changes.flatMap(({ set = {} }) => Object.keys(set).map(fieldOf)))
    return record ? { c, id, record, deletedBy: who, changedBy: changes.at(-1)!.who, fields: [...fields] } : []
  })
}
