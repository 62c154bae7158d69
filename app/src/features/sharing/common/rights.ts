// Who may change what in a team. These are guardrails for people who share a folder, not protection: whoever
// can write to the folder can write any of its files.
import type { Patch } from '../../../base/kernel/common/changes.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import type { MemberRecord, TeamRoles } from './records.ts'

interface Rights {
  label: string
  /** Lists that the role may write; the QC manager writes all. */
  lists: string
}

/** In the order of every list of roles. */
export const ROLES: Record<Role, Rights> = {
  manager: { label: 'QC manager', lists: '' },
  inspector: {
    label: 'Inspector',
    lists:
      'welds continuity welders materials holds actions ncrs mail photos testPacks punch coatings equipment requests joints consumables ovenLogs rodIssues receiving drawings spools',
  },
  shop: { label: 'Shop supervisor', lists: 'spools photos punch' },
  nde: { label: 'NDE technician', lists: 'welds photos requests' },
  doccontrol: {
    label: 'Document controller',
    lists: 'drawings mail specs client requests suppliers receiving materials links schedule transmittals',
  },
  client: { label: 'Client reviewer', lists: 'holds requests mail client' },
  viewer: { label: 'Viewer', lists: '' },
}

/** Everyone records the audit trail, whose oldest entries go when it is long, and their own signatures. */
const ALWAYS = ['auditLog', 'signatures']

/** Areas as people call them. */
export const LABELS: Record<string, string> = {
  drawings: 'Drawing register',
  signatures: 'Signatures',
  signers: 'Signers',
  auditLog: 'Audit trail',
  requests: 'Inspection requests',
  joints: 'Flange joints',
  consumables: 'Filler metal lots',
  ovenLogs: 'Rod oven log',
  rodIssues: 'Electrode issue log',
  suppliers: 'Suppliers',
  receiving: 'Receiving inspections',
  qcManuals: 'QC manual',
  systemsMc: 'Mechanical completion',
  teamRoles: 'Team edit rights',
  welds: 'Weld log',
  continuity: 'Continuity log',
  welders: 'Welders',
  materials: 'Materials & MTRs',
  holds: 'Hold points',
  actions: 'Corrective actions',
  projects: 'Projects & project rules',
  specs: 'Client specs',
  itps: 'ITPs',
  staff: 'QA/QC team',
  audits: 'Audits',
  client: 'Client interface',
  reviews: 'Management reviews',
  members: 'Team members',
  codeLibEdits: 'Code library',
  ncrs: 'NCRs',
  mail: 'Client mail',
  pqrs: 'PQRs',
  wpsdocs: 'WPS documents',
  wpqs: 'Welder tests',
  aiDrafts: 'AI drafts',
  photos: 'Weld photos',
  testPacks: 'Test packs',
  punch: 'Punch list',
  coatings: 'Coating reports',
  coatSystems: 'Coating systems',
  equipment: 'Equipment & calibration',
  spools: 'Spool traveler',
  wps: 'WPS register',
  links: 'Document links',
  schedule: 'Construction schedule',
  transmittals: 'Transmittals',
}

/** The lists that a role may write, as the QC manager has set them, else by default. */
export const listsOf = (role: Role, custom: TeamRoles = {}): string[] =>
  custom[role] ?? ROLES[role].lists.split(' ').filter(Boolean)

/** Lists that go with another one, and have no right of their own. */
const GO_WITH: Record<string, string> = { ovens: 'ovenLogs', sourceInsp: 'receiving' }

export const mayRoleWrite = (role: Role, list: string, custom?: TeamRoles): boolean =>
  role === 'manager' || listsOf(role, custom).includes(GO_WITH[list] ?? list)

/**
 * A team always has a QC manager, who alone can set roles: where two have put each other down offline, it is whoever
 * belongs to the team longest.
 */
export function roleOf(memberId: string, members: readonly MemberRecord[]): Role {
  const isReader = ({ role }: MemberRecord) => role === 'viewer' || role === 'client'
  const [first] = members
    .filter(({ device }) => !device)
    .sort(
      (a, b) => Number(isReader(a)) - Number(isReader(b)) || plainOrder(a.joined, b.joined) || plainOrder(a.id, b.id),
    )
  const isLed = members.some(({ role }) => role === 'manager')
  if (!isLed && first?.id === memberId) return 'manager'
  return members.find(({ id }) => id === memberId)?.role ?? 'viewer'
}

/** The changes that a member may not make. */
export function blocked<Change extends Patch & { before?: Record<string, unknown> }>(
  changes: readonly Change[],
  role: Role,
  memberId: string,
  custom?: TeamRoles,
): Change[] {
  if (role === 'manager') return []
  const may = (list: string) => ALWAYS.includes(list) || mayRoleWrite(role, list, custom)
  return changes.filter(change => {
    if (change.c === 'members') return !isOwnEntry(change, memberId)
    if (change.c === 'signatures') return !change.add
    return !may(change.c) && !isWrongPinCount(change) && !(isHoldOfRequest(change) && may('requests'))
  })
}

/** Whoever closes an inspection request releases its hold point. */
const isHoldOfRequest = ({ c, set, before, del }: Patch & { before?: Record<string, unknown> }): boolean =>
  c === 'holds' && !del && Boolean(before ? before.requestId : set?.requestId)

/** Anyone may change their own name, and nobody their own role. */
const isOwnEntry = ({ id, set = {}, del }: Patch, memberId: string): boolean =>
  id === memberId && !del && !('role' in set)

/** Signing counts wrong PINs, whoever signs. */
const isWrongPinCount = ({ c, set = {}, unset, add, del }: Patch): boolean =>
  c === 'signers' && !add && !del && !unset && Object.keys(set).join() === 'fails'

export function labelOf({ c, id }: Pick<Patch, 'c' | 'id'>): string {
  const key = c === '$' ? id : c
  return LABELS[GO_WITH[key] ?? key] ?? key
}

/** One line for the list of recent changes. */
export function describe(
  change: Pick<Patch, 'c' | 'id' | 'add' | 'del'> & { fields: readonly string[]; gone?: string },
  record?: Record<string, unknown>,
): string {
  const label = labelOf(change)
  if (change.c === '$') return `${label} changed`
  const name = recordName(record) || change.gone || 'record'
  if (change.del) return `${label}: ${name} deleted`
  if (change.add) return `${label}: ${name} added`
  const fields = change.fields.filter(field => !field.startsWith('_'))
  return `${label}: ${name} edited${fields.length > 0 && fields.length < 5 ? ` (${fields.join(', ')})` : ''}`
}

export function recordName(record: Record<string, unknown> = {}): string {
  const key = ['stamp', 'number', 'ref', 'tag', 'name', 'title', 'heat', 'file'].find(field => record[field])
  if (key) return String(record[key])
  // An NCR names its weld as well.
  const { weldNo, drawing } = record
  return [weldNo, weldNo && drawing && `(${drawing})`].filter(Boolean).join(' ')
}
