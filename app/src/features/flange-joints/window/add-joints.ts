// Many flange joints at once, as a drawing lists them: by their tags, all alike but for these.
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { packChoices } from '../../test-packs/window/punch.ts'
import { tagsIn } from '../common/joint-tags.ts'
import type { FlangeJointRecord } from '../common/records.ts'
import { drawingNames, RATINGS, USUAL } from './joints.ts'

/**
 * The fields that all joints of one batch have in common; the tags are asked for beside them.
 */
type Shared = Pick<FlangeJointRecord, 'drawing' | 'packId' | 'size' | 'rating' | 'boltDia' | 'boltQty'>

/**
 * One form becomes many records, which are added and committed together, so that a single undo
 * takes back the whole batch.
 */
async function addJoints(): Promise<void> {
  const asked = await askFields<Shared & { tags: string }>({
    title: 'Add several joints',
    fields: [
      { k: 'tags', label: 'Tags (one per line, or a range like FJ-001..FJ-020)', type: 'textarea', full: true },
      { k: 'drawing', label: 'Drawing / line', list: 'jointDrawings' },
      { k: 'packId', label: 'Test pack', type: 'select', options: packChoices() },
      { k: 'size', label: 'Size (NPS)' },
      { k: 'rating', label: 'Class', type: 'select', options: RATINGS },
      { k: 'boltDia', label: 'Bolt diameter (in)' },
      { k: 'boltQty', label: 'Number of bolts' },
    ],
    values: { rating: RATINGS[0] },
    extra: drawingNames(),
    // Tells apart the two ways of getting no tags: undefined for a range above the limit, and an
    // empty list for blank text or a backward range such as FJ-5..FJ-3.
    check({ tags }) {
      const found = tagsIn(tags)
      if (!found) return { tags: 'That range is too long' }
      return found.length === 0 ? { tags: 'List the tags' } : undefined
    },
  })
  if (!asked) return
  const { tags, ...shared } = asked
  // The check above has already refused a text for which tagsIn gives undefined. USUAL shares no
  // field with the form, so it overwrites nothing that was typed.
  const joints = tagsIn(tags)!.map(tag => ({ id: uid(), projectId: proj().id, tag, ...shared, ...USUAL }))
  const said = `${plural(joints.length, 'joint')} added`
  // Taken before the push, so that undo goes back to the list without these joints.
  takeUndo(said)
  db.joints.push(...joints)
  commit(joints)
  showUndo(said)
}

export function installAddJoints(): void {
  // The button with this name stands in the joint register.
  EXT.actions['joint-bulk'] = addJoints
}
