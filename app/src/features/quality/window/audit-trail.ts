// Every add, change and delete of the main records, with who made it and when. No screen has to do anything:
// what `persist` saves is logged here. What is typed into a field counts once, when the user leaves it.
import type { Rec, State } from '../../../base/kernel/common/changes.ts'
import { whenRestored } from '../../../base/kernel/window/backup.ts'
import { type Change, takeIn, whenChanged } from '../../../base/kernel/window/changes.ts'
import { db, proj, replaceDb } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { beforeClosing, persist } from '../../../base/kernel/window/saving.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { AUDIT_COLLS, entryOf, type NewEntry, summed } from '../common/audited.ts'
import type { AuditEntry } from '../common/records.ts'
import { myName } from './user.ts'

const MOST_KEPT = 25_000
/** To cut the log, all data are compared: it is done once in so many entries. */
const SPARE = 1000

const MANY = 1000

/** Records that changed and are not logged yet, as they were before. */
const waiting = new Map<string, { coll: string; id: string; before?: Rec }>()

/** Hears of new entries before they are summed up. */
export const whenLogged = extendable((_entries: readonly NewEntry[]): void => {})

function note(changes: readonly Change[]): void {
  for (const { c, id, before } of changes) {
    const key = `${c}|${id}`
    if (AUDIT_COLLS[c] && !waiting.has(key)) waiting.set(key, { coll: c, id, before: before as Rec | undefined })
  }
  delete db._unlogged
  // Thousands are compared once the user sees what changed, and before it is saved.
  if (waiting.size > MANY) setTimeout(log)
  else if (!isTyping()) log()
  // Saved with the change itself, and with its time: the computer may fail before the field is left.
  else if (waiting.size > 0) db._unlogged = stamped(found())
}

/** Fields that save as one types would give an entry for every key. */
const isTyping = (): boolean =>
  document.activeElement?.matches('[data-input]:is(input:not([type="checkbox"]), textarea)') ?? false

/** Puts what is waiting into the log. */
function log(): void {
  if (waiting.size === 0) return
  const typed = db._unlogged
  const changed = typed ?? found()
  waiting.clear()
  delete db._unlogged
  if (changed.length === 0) return
  whenLogged(changed)
  const entries = typed ?? stamped(changed)
  db.auditLog.push(...entries)
  if (db.auditLog.length > MOST_KEPT + SPARE) {
    db.auditLog = db.auditLog.slice(-MOST_KEPT)
    persist()
  } else persist(...entries)
}

function found(): NewEntry[] {
  const nameOf = namesOfRecords()
  const now = recordsNow([...waiting.values()])
  return [...waiting.values()].flatMap(
    ({ coll, id, before }) => entryOf(coll, before, now.get(coll)?.get(id), nameOf) ?? [],
  )
}

function stamped(changed: NewEntry[]): AuditEntry[] {
  const stamp = { at: new Date().toISOString(), by: myName() || 'unnamed user' }
  return summed(changed, proj().id).map(entry => ({ id: uid(), ...stamp, ...entry }))
}

/** The weld whose reject selected this one is known to people by its number, not by its id. */
function namesOfRecords(): (value: string) => string {
  const data = db as unknown as State
  let names: Map<string, string> | undefined
  return value => {
    if (!/^(?:[a-z]+-)?[a-z\d]{12}$/.test(value)) return value
    names ??= new Map([
      ...Object.entries(AUDIT_COLLS).flatMap(([coll, { label }]) =>
        ((data[coll] ?? []) as Rec[]).map(record => [record.id, label(record)] as const),
      ),
      ...db.signatures.map(({ id, name, meaning }) => [id, `${name}: ${meaning}`] as const),
    ])
    return names.get(value) || value
  }
}

function recordsNow(all: { coll: string; id: string }[]): Map<string, Map<string, Rec>> {
  const data = db as unknown as State
  const lists = Map.groupBy(all, ({ coll }) => coll)
  return new Map(
    [...lists].map(([coll, ofList]) => {
      const ids = new Set(ofList.map(({ id }) => id))
      const records = ((data[coll] ?? []) as Rec[]).filter(record => ids.has(record.id))
      return [coll, new Map(records.map(record => [record.id, record]))]
    }),
  )
}

export function installAuditTrail(): void {
  whenChanged.extend(next => changes => {
    next(changes)
    note(changes)
  })
  // What a colleague does to a record in use is no change of this user's.
  takeIn.extend(next => (records, ...others) => {
    if (records.some(([coll, id]) => waiting.has(`${coll}|${id}`))) log()
    next(records, ...others)
  })
  whenRestored.extend(next => backup => {
    next(backup)
    db.auditLog.push(...stamped([{ coll: '*', label: `Backup restored: ${backup}`, action: 'bulk', projectId: '' }]))
  })
  beforeClosing.extend(next => () => {
    next()
    log()
  })
  document.addEventListener('focusout', log)
  replaceDb.extend(next => (data, kind) => {
    if (data._unlogged) data.auditLog = [...data.auditLog, ...data._unlogged]
    delete data._unlogged
    next(data, kind)
  })
}
