// Every add, change and delete of the main records, with who made it and when. No screen has to do anything:
// what `persist` saves is logged here. What is typed into a field counts once, when the user leaves it.
import type { Rec, State } from '../../../base/kernel/common/changes.ts'
import { atOnce, inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { whenRestored } from '../../../base/kernel/window/backup.ts'
import { type Change, takeIn, whenChanged } from '../../../base/kernel/window/changes.ts'
import { db, proj, replaceDb, revision } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { beforeClosing, beforeSaving, persist } from '../../../base/kernel/window/saving.ts'
import { finish, frameShown } from '../../../base/kernel/window/steps.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { AUDIT_COLLS, entryOf, type NewEntry, summed } from '../common/audited.ts'
import type { AuditEntry } from '../common/records.ts'
import { fileOldest } from './audit-files.ts'
import { myName } from './user.ts'

/** So many are compared in steps, once the user sees what changed, and before it is saved. */
const MANY = 1000
/** Records that are compared in a millisecond or two. */
const AT_ONCE = 50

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
  if (waiting.size > MANY) void frameShown().then(logMany)
  else if (!isTyping()) log()
  // Saved with the change itself, and with its time: the computer may fail before the field is left.
  else if (waiting.size > 0) db._unlogged = stamped(found())
}

/** Fields that save as one types would give an entry for every key. */
const isTyping = (): boolean =>
  document.activeElement?.matches('[data-input]:is(input:not([type="checkbox"]), textarea)') ?? false

let logging: Promise<void> | undefined

const logMany = (): Promise<void> => {
  logging ??= compareMany().finally(() => {
    logging = undefined
  })
  return logging
}

/** Whoever types goes first. What changes meanwhile is compared with the rest. */
async function compareMany(): Promise<void> {
  while (waiting.size > MANY) {
    const begun = revision
    const changed: NewEntry[] = []
    if (await finish(compare(changed), () => revision !== begun)) return put(changed)
  }
}

/** Puts what is waiting into the log. */
function log(): void {
  if (waiting.size > 0) put(db._unlogged ?? found())
}

function put(changed: NewEntry[]): void {
  const typed = db._unlogged
  waiting.clear()
  delete db._unlogged
  if (changed.length === 0) return
  whenLogged(changed)
  const entries = typed ?? stamped(changed)
  db.auditLog.push(...entries)
  persist(entries)
  void fileOldest()
}

function found(): NewEntry[] {
  const changed: NewEntry[] = []
  atOnce(compare(changed))
  return changed
}

function* compare(found: NewEntry[]): Steps<void> {
  const nameOf = namesOfRecords()
  const now = recordsNow([...waiting.values()])
  for (const part of inParts(waiting.values(), AT_ONCE)) {
    found.push(...part.flatMap(({ coll, id, before }) => entryOf(coll, before, now.get(coll)?.get(id), nameOf) ?? []))
    yield
  }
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
  beforeSaving.extend(next => async inSteps => {
    if (waiting.size > MANY) inSteps ? await logMany() : log()
    return next(inSteps)
  })
  document.addEventListener('focusout', () => {
    if (waiting.size <= MANY) log()
  })
  replaceDb.extend(next => (data, kind) => {
    if (data._unlogged) data.auditLog = [...data.auditLog, ...data._unlogged]
    delete data._unlogged
    next(data, kind)
  })
}
