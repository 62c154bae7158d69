// One step back: an operation that deletes takes a snapshot of the whole database first,
// and offers Undo for a while after, in place of asking "are you sure?".
import { hideToast, toast } from '../../page/toast.ts'
import { db, replaceDb } from './database.ts'
import { EXT } from './registry.ts'
import { commit, showScreen, view } from './screen.ts'

let undoSnap: { label: string; data: string; view: string } | undefined

/** Call it before anything changes. */
export function takeUndo(label: string): void {
  undoSnap = { label, data: JSON.stringify(db), view }
}

function undo(): void {
  if (!undoSnap) return
  const { data, view: screen } = undoSnap
  replaceDb(JSON.parse(data), 'undo')
  showScreen(screen)
  commit()
  toast('Restored')
}

export function installUndo(): void {
  EXT.actions.undo = undo
  // A snapshot of data that was replaced since would bring back what nobody expects.
  replaceDb.extend(next => (data, kind) => {
    next(data, kind)
    if (!undoSnap) return
    undoSnap = undefined
    hideToast()
  })
}
