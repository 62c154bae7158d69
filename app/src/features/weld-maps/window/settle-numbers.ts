// Joints that are added or left out move the running numbers of others on. Who has the old ones, on paper, in a weld
// log or on the pipe itself, would take one weld for another: so the user decides.
import { plural } from '../../../base/kernel/common/text.ts'
import { askOneOf } from '../../../base/page/dialogs.ts'
import { renumberedSince } from '../common/hand-off.ts'
import { keepNumbers } from '../common/keep-numbers.ts'
import type { JointNumbers } from '../common/records.ts'
import { allRows } from './numbers.ts'
import { editProject, project } from './open-project.ts'

interface Question {
  /** "than when they were last sent" */
  than: string
  /** Who knows the old ones. */
  known: string
  /** The button for the new ones. */
  label: string
  /** Numbers of the drawings and of the client's pattern are not the builder's to keep. */
  canKeep?: boolean
}

/** False when the user stops. */
export async function settleNumbers(
  before: JointNumbers | undefined,
  { than, known, label, canKeep = true }: Question,
  rows: Parameters<typeof renumberedSince>[0] = allRows(),
): Promise<boolean> {
  const renumbered = renumberedSince(rows, before)
  if (!before || renumbered.length === 0) return true
  const some = renumbered.slice(0, 3).join(', ') + (renumbered.length > 3 ? '…' : '')
  const answer = await askOneOf(
    `${plural(renumbered.length, 'joint has another number', 'joints have other numbers')} ${than}: ${some}\n${known}`,
    [
      { answer: 'stop', label: 'Cancel', style: 'apart' },
      { answer: 'new', label },
      ...(canKeep ? [{ answer: 'keep', label: 'Keep old numbers', style: 'main-action' as const }] : []),
    ],
  )
  if (answer !== 'keep') return answer === 'new'
  const asked = project
  editProject(edited => keepNumbers(edited, before), { withSheets: true })
  // While a sheet is being read, nothing changes.
  return project !== asked
}

/** Of all joints, as they leave the builder now. */
export const numbersNow = (): JointNumbers => Object.fromEntries(allRows().map(({ id, weldNo }) => [id, weldNo]))
