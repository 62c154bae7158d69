// What the quality system keeps: who changed what, who may sign, what was signed, and what is to be improved.
import type { Day, Severity } from '../../../base/kernel/common/records.ts'
import type { Summary } from '../../welding/common/evaluate.ts'
import type { Rates } from './cost.ts'
import type { Kpi } from './kpis.ts'

export interface QualityRecords {
  /** Oldest first. Entries are never edited, and stay when their project goes. */
  auditLog: AuditEntry[]
  /** What stands in the log once the field in use is left, or when the app starts again. */
  _unlogged?: AuditEntry[]
  signers: SignerRecord[]
  /** Never changed nor removed, also when their project goes. */
  signatures: SignatureRecord[]
  actions: ActionRecord[]
  staff: StaffRecord[]
  audits: AuditRecord[]
  /** The client interface log. */
  client: ClientItemRecord[]
  reviews: ReviewRecord[]
  /** The company's QC manuals, for all projects. */
  qcManuals: ManualRecord[]
}

/** What a project keeps beside its settings. */
export interface QualityProjectRecords {
  plan?: QualityPlan
  team?: TeamAssignment[]
  /** The company that does the work. */
  contractor?: string
}

export interface AuditEntry {
  id: string
  /** ISO time; the same for all that was changed at once. */
  at: string
  by: string
  /** The list of the record, or "*" for a summary of many changes. */
  coll: string
  recId?: string
  label: string
  action: 'added' | 'changed' | 'deleted' | 'bulk'
  /** Empty for records that all projects share. */
  projectId: string
  changes?: FieldChange[]
  /** Changed fields beyond those that are listed. */
  more?: number
}

export type FieldChange = [field: string, before: string, after: string]

/** Someone who may sign. Never deleted: who leaves is made inactive, and past signatures stay traceable. */
export interface SignerRecord {
  id: string
  name: string
  role: string
  initials: string
  salt: string
  /** PBKDF2 of the PIN, which is stored nowhere. */
  pinHash: string
  /** Also when it is absent. */
  active?: boolean
  added: Day
  /** Wrong PINs since the last right one. */
  fails?: number
  /** Of the staff record, where the name does not tell. */
  staffId?: string
}

export interface SignatureRecord {
  id: string
  at: string
  signerId: string
  name: string
  role: string
  /** The statement that was signed. */
  meaning: string
  note: string
  /** A kind of `SIG_TYPES`. */
  recType: string
  recId: string
  /** The project that was open. */
  projectId: string
  /** Signed in place of a record, for kinds that have none. */
  extra: Record<string, unknown> | null
  /** Which fields the fingerprint covers; empty for all. */
  scope: string
  /** Fingerprint of the record when it was signed: SHA-256 in hexadecimal. */
  hash: string
}

/** A corrective or preventive action, an improvement or a lesson learned. */
export interface ActionRecord {
  id: string
  projectId: string
  /** The audit whose finding it is. */
  auditId?: string
  /** The client item that it was raised from. */
  clientId?: string
  ref: string
  kind: string
  source: string
  sourceRef: string
  findingType: string
  requirement: string
  description: string
  rootCause: string
  action: string
  owner: string
  raised: Day
  due: Day
  status: 'Open' | 'Closed' | 'Verified'
  closedDate: Day
  effective: '' | 'Yes' | 'No'
  evidence: string
}

/** One thing that the client and the company ask or tell each other: a comment, a submittal, an RFI … */
export interface ClientItemRecord {
  id: string
  projectId: string
  /** "CI-004", "RFI-002", or the client's own number. */
  ref: string
  type: string
  /** Who raised it; older items lack it. */
  origin?: 'Client' | 'Us'
  subject: string
  /** The client's contact: a name or an e-mail address. */
  from: string
  date: Day
  details: string
  due: Day
  /** The day of the answer. */
  responded: Day
  response: string
  status: 'Open' | 'Closed'
  /** The inspection and test plan that a submittal is about. */
  itpId?: string
}

/** A person of the company, with what certifies them. */
export interface StaffRecord {
  id: string
  name: string
  /** Their usual one. */
  role: string
  company: string
  email: string
  phone: string
  certs: Certificate[]
}

export interface Certificate {
  type: string
  number?: string
  level?: string
  issued?: Day
  /** Empty: it does not expire. */
  expires?: Day
  /** The uploaded paper: its path in the documents folder, and its name. */
  doc?: string
  docName?: string
  /** Before it was renewed, oldest first. */
  earlier?: Pick<Certificate, 'issued' | 'expires' | 'doc' | 'docName'>[]
}

/** Who is on a project, in what role. */
export interface TeamAssignment {
  /** The same as `staffId`: two who change one assignment at a time make no second one of it. Older ones lack it. */
  id?: string
  staffId: string
  /** Empty: the person's usual role. */
  role: string
  from: Day
  to: Day
}

export type PlanSection =
  | 'scope'
  | 'objectives'
  | 'codes'
  | 'strategy'
  | 'organization'
  | 'inspection'
  | 'documents'
  | 'nonconformance'
  | 'improvement'

/** A project's quality plan: its texts, and what quality is measured against. */
export interface QualityPlan extends Partial<Record<PlanSection, string>> {
  rev?: string
  date?: Day
  preparedBy?: string
  /** The project's QC manager. */
  approvedBy?: string
  approvedDate?: Day
  targets?: Partial<Record<string, string | number>>
  roleReqs?: RoleRequirement[]
  /** Earlier revisions, oldest first. */
  history?: PlanRevision[]
}

export interface RoleRequirement {
  role: string
  /** The certification that the role needs. */
  cert: string
}

interface PlanRevision {
  rev: string
  date: Day
  approvedBy: string
  approvedDate: Day
  /** Why the next revision was issued. */
  note: string
}

export interface AuditRecord {
  id: string
  projectId: string
  ref: string
  type: string
  scope: string
  auditee: string
  auditor: string
  criteria: string
  planned: Day
  done: Day
  status: 'Planned' | 'Completed' | 'Cancelled'
  summary: string
}

/** A management review. Its figures stay as they were on the day. */
export interface ReviewRecord {
  id: string
  projectId: string
  ref: string
  date: Day
  periodFrom: Day
  periodTo: Day
  chair: string
  attendees: string
  inputs: string
  decisions: string
  /** As typed: "action | owner | due", one on each line. */
  newActions: string
  snapshot: ReviewSnapshot
  /** Refs of the actions that were raised. */
  actionRefs: string[]
}

export interface ReviewSnapshot {
  kpis: Kpi[]
  counts: {
    welds?: Summary
    openActions?: number
    overdueActions?: number
    auditsDone?: number
    auditsPlanned?: number
    clientOpen?: number
    complaints?: number
    flags?: Partial<Record<Severity, number>>
  }
}

export interface QualitySettings {
  /** Which sign-offs need a signature; a missing one does. */
  sigs?: Partial<Record<SignatureRule, boolean>>
  signAuth?: SigningAuthority
  /** Rates of the cost of quality. */
  coq?: Rates
}

export type SignatureRule =
  'holdRelease' | 'ncrClose' | 'packRelease' | 'packAccept' | 'itpApprove' | 'punchClose' | 'lockSigned'

export interface SigningAuthority {
  /** What happens when a signer lacks the certification. */
  mode: 'warn' | 'block'
  rules: { kind: string; cert: string }[]
}

/** A quality control manual of the company. An approved one is locked until its next revision is begun. */
export interface ManualRecord {
  id: string
  title: string
  company: string
  /** The QC manager. */
  manager: string
  /** What it was started from, as a key of `MANUAL_TEMPLATES`; empty for a blank one. */
  template: string
  rev: string
  status: 'Draft' | 'Approved'
  created: Day
  /** Oldest first. */
  revs: { rev: string; date: Day; by: string; note: string }[]
  sections: ManualSection[]
  approved: Day
  approvedBy: string
  /** Approved revisions that a later one replaced, oldest first. */
  history: Pick<ManualRecord, 'rev' | 'title' | 'company' | 'manager' | 'approved' | 'approvedBy' | 'sections'>[]
}

export interface ManualSection {
  id: string
  title: string
  /** {company} and {manager} stand for the manual's own. */
  text: string
  /** The records that show that it is followed, as keys of `EVIDENCE`. */
  evidence: string[]
}
