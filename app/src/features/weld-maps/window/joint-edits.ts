// What can be done with the joints of the shown sheet, by the mouse, from the inspector and with the keyboard.
import { ACTIONS } from '../../../base/page/events.ts'
import { toast } from '../../../base/page/toast.ts'
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import { guessSize, insertJoint, moveInOrder } from '../common/joint-order.ts'
import type { WeldMapJoint } from '../common/records.ts'
import { shown } from './frame.ts'
import { rowsOf } from './numbers.ts'
import { editSheet } from './open-project.ts'
import { save } from './saving.ts'
import { currentJoint, currentSheet } from './selection.ts'

/** Changes the selected joint. Name the field that is being typed into. */
export function editJoint(change: (joint: WeldMapJoint) => void, id = shown.joint, field = ''): void {
  // Does nothing without a sheet, or when the id is not on it. The check before editSheet() is
  // what allows the lookup inside the edit to count on finding the joint.
  const sheet = currentSheet()
  if (!sheet) return
  // Looked up anew in the sheet that editSheet() hands over, because the change must go into that
  // one and not into a joint found earlier.
  const edit = (edited: typeof sheet) => change(edited.joints.find(joint => joint.id === id)!)
  if (sheet.joints.some(joint => joint.id === id)) editSheet(sheet.id, edit, field && `${id} ${field}`)
}

/** 12 hexadecimal characters, like those that the engine finds. */
const newId = (): string => crypto.getRandomValues(new Uint8Array(6)).toHex()

export function addJoint(pt: Point): void {
  const sheet = currentSheet()
  if (!sheet) return
  if (sheet.excluded) return toast('This sheet is left out of the package')
  const joint: WeldMapJoint = {
    id: newId(),
    pt,
    kind: 'Shop',
    tag: '',
    size: guessSize(sheet, pt),
    sizeSure: true,
    sizeNote: '',
    manual: true,
  }
  editSheet(sheet.id, ({ joints }) => insertJoint(joints, joint))
  // Selected once it is on the sheet; a redraw clears the selection of a joint it cannot find.
  shown.joint = joint.id
}

/** Between the selected joint and the next one; on an empty sheet in its middle. */
function addJointHere(): void {
  const sheet = currentSheet()
  if (!sheet) return
  const rows = rowsOf(sheet)
  const at = rows.findIndex(({ id }) => id === shown.joint)
  const [x, y] = rows[at]?.pt ?? rows.at(-1)?.pt ?? [sheet.width / 2, sheet.height / 2]
  // With the selected joint at 100, 200 and the next at 160, 240 the new one lands at 130, 220.
  // After the last joint a point 40 to the right stands in for the next, which gives 120, 200.
  const [nextX, nextY] = rows[at + 1]?.pt ?? [x + 40, y]
  addJoint([(x + nextX) / 2, (y + nextY) / 2])
}

function deleteJoint(): void {
  if (!currentJoint()) return
  editJoint(joint => {
    // The joint stays in the sheet's list and is only marked.
    joint.deleted = true
  })
  // Cleared after the edit, since editJoint() takes the selected joint by default.
  shown.joint = ''
  toast('Joint deleted — Ctrl+Z to undo')
}

export function moveJoint(id: string, pt: Point): void {
  editJoint(joint => {
    joint.pt = pt
  }, id)
}

function moveNumber(step: -1 | 1): void {
  const sheet = currentSheet()
  const joint = currentJoint()
  // Tried on a copy of the list first, so that a step that cannot be made does not become an edit.
  if (!sheet || !joint || !moveInOrder([...sheet.joints], joint.id, step)) return
  editSheet(sheet.id, ({ joints }) => void moveInOrder(joints, joint.id, step))
}

function confirmSize(): void {
  editJoint(joint => {
    joint.sizeConfirmed = true
  })
  // What is confirmed is saved at once.
  void save()
}

/** Where AI assist has put it. */
function confirmPlace(): void {
  editJoint(joint => void Object.assign(joint, { ai: false, sizeNote: '', sizeSure: true }))
  void save()
}

function confirmJoint(): void {
  const joint = currentJoint()
  if (!joint) return
  // The place goes first: confirming it also marks the size as sure, so one press settles both.
  if (joint.ai) confirmPlace()
  else if (!joint.sizeSure && !joint.sizeConfirmed) confirmSize()
  else toast('Nothing to confirm on this joint')
}

/** In points. */
const NUDGE = 2

function nudge(dx: number, dy: number): void {
  const move = (joint: WeldMapJoint) => {
    // Y grows downwards: one step up from 100, 50 gives 100, 48.
    joint.pt = [joint.pt[0] + dx * NUDGE, joint.pt[1] + dy * NUDGE]
  }
  editJoint(move, shown.joint, 'place')
}

export function installJointEdits(): void {
  Object.assign(ACTIONS, {
    'size-right': confirmSize,
    'looks-right': confirmPlace,
    'confirm-joint': confirmJoint,
    'number-earlier': () => moveNumber(-1),
    'number-later': () => moveNumber(1),
    'delete-joint': deleteJoint,
    'add-joint-here': addJointHere,
    'joint-up': () => nudge(0, -1),
    'joint-down': () => nudge(0, 1),
    'joint-left': () => nudge(-1, 0),
    'joint-right': () => nudge(1, 0),
  })
}
