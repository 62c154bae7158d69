// One step back, in place of asking "are you sure?": an operation takes an undo point before it changes
// anything. Undo takes back what the operation changed, and leaves alone what anybody did since.
import { $ } from '../../page/dom.ts'
import { hideToast, toast } from '../../page/toast.ts'
import { isSame, type Rec, type State } from '../common/changes.ts'
import { remember } from '../common/remember.ts'
import { inParts, type Steps } from '../common/steps.ts'
import { takenBack } from '../common/take-back.ts'
import { workOut } from './bulk-change.ts'
import { type Change, whenChanged } from './changes.ts'
import { command, isOverScreen, shortcuts } from './commands.ts'
import { db, proj, replaceDb } from './database.ts'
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

/** Changes that are taken back in a millisecond or two. */
const AT_ONCE = 200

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

async function undo(): Promise<void> {
  if (!last) return
  const taken = last
  last = undefined
  hideToast()
  const make = await workOut('Taking it back…', () => takeAllBack(taken.changes))
  if (!make) {
    last ??= taken
    return
  }
  make()
  putInPlace(taken)
  if (taken.project !== db.currentProjectId && db.projects.some(({ id }) => id === taken.project)) {
    db.currentProjectId = taken.project
    closeDrawer()
  }
  showScreen(taken.view)
  commit(proj())
  toast('Restored')
}

function* takeAllBack(made: readonly Change[]): Steps<Change[]> {
  const changes = made.filter(({ c }) => !EXT.lists[c as ListKey]?.forever)
  const data = db as unknown as State
  const records = remember((key: string) => new Map((data[key] as Rec[]).map(record => [record.id, record])))
  const back: Change[] = []
  for (const part of inParts(changes, AT_ONCE)) {
    for (const change of part)
      back.push(...takeBack(change, change.c === '$' ? undefined : records(change.c).get(change.id)))
    yield
  }
  return back.reverse()
}

/** What comes back stands where it stood. */
function putInPlace({ changes, lists }: UndoPoint & { changes: readonly Change[] }): void {
  for (const key of new Set(changes.filter(({ del }) => del).map(({ c }) => c))) {
    const places = new Map(lists.get(key)?.map(({ id }, at) => [id, at]))
    const place = ({ id }: Rec) => places.get(id) ?? places.size
    ;((db as unknown as State)[key] as Rec[]).sort((a, b) => place(a) - place(b))
  }
}

/** The change that takes this one back, but for what somebody has changed again since. */
function takeBack({ c, id, set = {}, unset = [], add, del, before = {} }: Change, now: Rec | undefined): Change[] {
  if (add) return [{ c, id, del: true }]
  if (c === '$') return isSame((db as unknown as State)[id], set.v) ? [{ c, id, set: { v: before.v ?? null } }] : []
  if (del) {
    const { id: _, ...set } = before
    // A colleague has brought it back already, and may have changed it since.
    return now ? [] : [{ c, id, set, add: true, back: true }]
  }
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
  shortcuts.push({ place: 48, keys: ['Ctrl', 'Z'], meaning: 'Undo, while a message offers it' })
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
