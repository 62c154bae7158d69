// One step back, in place of asking "are you sure?": an operation takes an undo point before it changes
// anything. Undo takes back what the operation changed, and leaves alone what anybody did since.
import { $ } from '../../page/dom.ts'
import { hideToast, toast } from '../../page/toast.ts'
import { apply, isSame, type Patch, type Rec, type State } from '../common/changes.ts'
import { takenBack } from '../common/take-back.ts'
import { bringBack, type Change, whenChanged } from './changes.ts'
import { command, isOverScreen, shortcuts } from './commands.ts'
import { db, replaceDb } from './database.ts'
import { closeDrawer } from './drawer.ts'
import { EXT, type ListKey } from './registry.ts'
import { commit, showScreen, view } from './screen.ts'

interface UndoPoint {
  label: string
  view: string
  project: string
  /** Every list as it stood: what comes back goes to its old place. */
  lists: Map<string, readonly Rec[]>
}

/** Taken, and nothing changed yet. */
let point: UndoPoint | undefined
let last: (UndoPoint & { changes: readonly Change[] }) | undefined

/** Call it right before the operation; the next `commit` tells what it changed. */
export function takeUndo(label: string): void {
  const lists = Object.entries(db).filter(([, value]) => Array.isArray(value))
  point = {
    label,
    view,
    project: db.currentProjectId,
    lists: new Map(lists.map(([key, list]) => [key, [...(list as Rec[])]])),
  }
}

function undo(): void {
  if (!last) return
  const { view: screen, project, lists } = last
  const changes = last.changes.filter(({ c }) => !EXT.lists[c as ListKey]?.forever)
  last = undefined
  hideToast()
  const data = db as unknown as State
  const changed = new Set(changes.map(({ c }) => c).filter(key => key !== '$'))
  const byId = (key: string) => new Map((data[key] as Rec[]).map(record => [record.id, record]))
  const records = new Map([...changed].map(key => [key, byId(key)]))
  apply(data, changes.flatMap(change => takeBack(change, records.get(change.c)?.get(change.id))).reverse())
  for (const key of new Set(changes.filter(({ del }) => del).map(({ c }) => c))) {
    const places = new Map(lists.get(key)?.map(({ id }, at) => [id, at]))
    const place = ({ id }: Rec) => places.get(id) ?? places.size
    ;(data[key] as Rec[]).sort((a, b) => place(a) - place(b))
  }
  if (project !== db.currentProjectId && db.projects.some(({ id }) => id === project)) {
    db.currentProjectId = project
    closeDrawer()
  }
  showScreen(screen)
  bringBack(commit)
  toast('Restored')
}

/** The change that takes this one back, but for what somebody has changed again since. */
function takeBack({ c, id, set = {}, unset = [], add, del, before = {} }: Change, now: Rec | undefined): Patch[] {
  if (add) return [{ c, id, del: true }]
  if (c === '$') return isSame((db as unknown as State)[id], set.v) ? [{ c, id, set: { v: before.v ?? null } }] : []
  // A colleague has brought it back already, and may have changed it since.
  if (del) return now ? [] : [{ c, id, set: before, add: true }]
  if (!now) return []
  const fields = [...Object.keys(set), ...unset].map(field => {
    return [field, takenBack(before[field], set[field], now[field])] as const
  })
  return [
    {
      c,
      id,
      set: Object.fromEntries(fields.filter(([, value]) => value !== undefined)),
      unset: fields.filter(([, value]) => value === undefined).map(([field]) => field),
    },
  ]
}

export function installUndo(): void {
  command({ name: 'undo', label: 'Undo', icon: 'undo', place: 5, hint: () => last?.label, run: undo })
  shortcuts.push({ place: 40, keys: ['Ctrl', 'Z'], meaning: 'Undo, while a message offers it' })
  // Only while a message offers it: an hour later nobody expects an import to go. In a field the keys are the field's.
  document.addEventListener('keydown', event => {
    const isUndo =
      (event.ctrlKey || event.metaKey) && !event.altKey && !event.shiftKey && event.key.toLowerCase() === 'z'
    const offer = isUndo && isOverScreen(event) && $('#toast:popover-open [data-act="undo"]')
    if (!offer) return
    event.preventDefault()
    offer.click()
  })
  whenChanged.extend(next => changes => {
    if (point && changes.length > 0) last = { ...point, changes }
    point = undefined
    next(changes)
  })
  replaceDb.extend(next => (data, kind) => {
    next(data, kind)
    // Undo takes a restored backup and a data fix back. Otherwise the last operation is not in these data.
    if (kind === 'restore' || kind === 'fix') return
    last = undefined
    hideToast()
  })
}
