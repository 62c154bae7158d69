// Which records the audit trail watches, and how it calls them.
import type { Rec } from '../../../base/kernel/common/changes.ts'
import { inSentence, plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { fieldChanges } from './field-changes.ts'
import type { AuditEntry } from './records.ts'

/**
 * Only null and undefined become empty; a 0 stays "0".
 */
const text = (value: unknown): string => (value === undefined || value === null ? '' : String(value))
/**
 * Empty parts are dropped together with their separator: a weld "12" without a drawing is "12",
 * not "12 · ".
 */
const joined = (...values: unknown[]): string => values.map(text).filter(Boolean).join(' · ')

/**
 * How the trail speaks of one list. The name serves in counted sentences as well, unless counted
 * gives other words.
 */
interface Audited {
  name: string
  /** One of them and several in a sentence, where the name does not do: "person", "people". */
  counted?: [one: string, many?: string]
  /**
   * Names the one record in its entry. It gets the record untyped and with fields possibly
   * missing, which is why the labels go through text or joined.
   */
  label: (record: Record<string, unknown>) => string
}

/** By list, in the order of the filter. */
export const AUDIT_COLLS: Record<string, Audited> = {
  welds: { name: 'Weld', label: ({ weldNo, drawing }) => joined(weldNo, drawing) },
  welders: { name: 'Welder', label: ({ stamp }) => text(stamp) },
  wps: { name: 'WPS', label: ({ number }) => text(number) },
  materials: { name: 'Material', label: ({ heat }) => text(heat) },
  testPacks: { name: 'Test pack', label: ({ number }) => text(number) },
  punch: { name: 'Punch', counted: ['punch item'], label: ({ number }) => text(number) },
  ncrs: { name: 'NCR', label: ({ ref }) => text(ref) },
  equipment: {
    ...{ name: 'Equipment', counted: ['piece of equipment', 'pieces of equipment'] },
    label: ({ number }) => text(number),
  },
  drawings: { name: 'Drawing', label: ({ number, rev }) => `${text(number)}${rev ? ` rev ${rev}` : ''}` },
  pqrs: { name: 'PQR', label: ({ number }) => text(number) },
  itps: { name: 'ITP', label: ({ docNo, rev }) => `${text(docNo)} rev ${text(rev)}` },
  holds: { name: 'Hold point', label: ({ location, rowId }) => text(location || rowId) },
  coatings: { name: 'Coating', label: ({ ref, system, id }) => text(ref || system || id) },
  projects: { name: 'Project', label: ({ name }) => text(name) },
  signers: { name: 'Signer', label: ({ name }) => text(name) },
  staff: { name: 'Person', counted: ['person', 'people'], label: ({ name }) => text(name) },
  audits: { name: 'Audit', label: ({ ref }) => text(ref) },
  actions: {
    name: 'Finding / action',
    counted: ['finding / action', 'findings / actions'],
    label: ({ ref }) => text(ref),
  },
  reviews: { name: 'Management review', label: ({ ref }) => text(ref) },
  requests: { name: 'Inspection request', label: ({ ref }) => text(ref) },
  suppliers: { name: 'Supplier', label: ({ name }) => text(name) },
  receiving: { name: 'Receiving inspection', label: ({ ref }) => text(ref) },
  sourceInsp: { name: 'Source inspection', label: ({ ref }) => text(ref) },
  consumables: { name: 'Filler lot', label: ({ lot }) => text(lot) },
  continuity: {
    ...{ name: 'Continuity', counted: ['continuity entry', 'continuity entries'] },
    label: ({ stamp, process, date }) => joined(stamp, process, date),
  },
  wpsdocs: { name: 'WPS document', label: ({ number }) => text(number) },
  wpqs: { name: 'Welder test', label: ({ number, stamp }) => text(number || stamp) },
  spools: { name: 'Spool', label: ({ spoolNo, drawing }) => joined(spoolNo, drawing) },
  joints: { name: 'Flange joint', label: ({ tag }) => text(tag) },
  coatSystems: { name: 'Coating system', label: ({ name }) => text(name) },
  systemsMc: { name: 'System completion', label: ({ system }) => text(system) },
}

/** Of the company, not of a project: they stand in every project's trail. */
export const SHARED_COLLS = ['welders', 'wps', 'equipment', 'signers']

/**
 * So many changed fields are spelled out in one entry; of the others only the number is kept.
 */
const MOST_FIELDS = 12
/**
 * Up to this many entries are kept one by one.
 */
const MOST_ENTRIES = 150

export type NewEntry = Pick<AuditEntry, 'coll' | 'recId' | 'label' | 'action' | 'projectId' | 'changes' | 'more'>

/** What the trail says of one record; nothing when no field of weight differs. */
export function entryOf(
  coll: string,
  before: Rec | undefined,
  after: Rec | undefined,
  nameOf?: (id: string) => string,
): NewEntry | undefined {
  // The later state names the record, so a renamed one appears under its new name; a deleted one
  // has only its earlier state.
  const record = after ?? before
  const audited = AUDIT_COLLS[coll]
  // A list that AUDIT_COLLS does not name leaves no trace in the trail.
  if (!record || !audited) return undefined
  // A project belongs to its own trail, by its own id. Once it is deleted there is no such trail,
  // so after is missing and the entry gets an empty projectId.
  const owner = coll === 'projects' ? after?.id : record.projectId
  const entry = { coll, recId: record.id, label: audited.label(record), projectId: text(owner) }
  // With one side missing there is nothing to compare, and the entry carries no list of fields.
  if (!before || !after) return { ...entry, action: after ? 'added' : 'deleted' }
  const changes = fieldChanges(before, after, nameOf)
  if (changes.length === 0) return undefined
  // With 15 changed fields the first 12 are listed and more is 3; with 12 or fewer, more is 0.
  return {
    ...entry,
    action: 'changed',
    changes: changes.slice(0, MOST_FIELDS),
    more: Math.max(0, changes.length - MOST_FIELDS),
  }
}

/** Oldest first. What a colleague did offline arrives days later. */
export const inOrderOfTime = <Entry extends { at: string }>(entries: readonly Entry[]): Entry[] =>
  entries.toSorted((a, b) => plainOrder(a.at, b.at))

/** Very many changes at once, such as an import, are told as one. */
export function summed(entries: NewEntry[], projectId: string): NewEntry[] {
  // The limit counts entries of all kinds together: 100 welds and 51 welders are already summed
  // up.
  if (entries.length <= MOST_ENTRIES) return entries
  // One group for each pair of list and action, in the order in which the pairs first occur; the
  // sentence follows that order.
  const kinds = Map.groupBy(entries, ({ coll, action }) => `${coll} ${action}`)
  // A group holds at least the entry that opened it, so its first element is there to give the
  // action.
  const label = [...kinds.values()]
    .map(ofKind => `${countOf(ofKind)} ${ofKind[0]!.action}${nameOfDeleted(ofKind)}`)
    .join(', ')
  // The asterisk stands in place of a list, and there is no recId, because the entry speaks of no
  // single record. It goes to the project passed in, whatever projects the entries name.
  return [{ coll: '*', label, action: 'bulk', projectId }]
}

/** "108 welds", "1 person" */
function countOf({ length, 0: first }: NewEntry[]): string {
  // Without words of its own a list is counted by its name as written within a sentence. A list
  // unknown to AUDIT_COLLS would throw here, but entryOf makes no entries for such.
  const { name, counted: [one, many] = [inSentence(name)] } = AUDIT_COLLS[first!.coll]!
  return plural(length, one, many)
}

/** With a project go its records: nobody could tell any more which one it was. */
const nameOfDeleted = ([first, ...others]: NewEntry[]): string =>
  first?.action === 'deleted' && others.length === 0 ? ` (${first.label})` : ''
