// The quality records of the demo project. Their days are counted from today, so that it always shows the same:
// some records in order, some due soon, some late.
import { addDays, inDays, today, validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { DEMO_COMPANY } from '../../welding/window/demo.ts'
import { removeDemoEntries } from '../../welding/window/demo-removal.ts'
import { BLANK_ACTION } from '../common/actions.ts'
import { newManual } from '../common/manual.ts'
import { planTemplate } from '../common/plan.ts'
import type {
  ActionRecord,
  AuditRecord,
  Certificate,
  ClientItemRecord,
  ManualRecord,
  StaffRecord,
} from '../common/records.ts'

/**
 * Fills a demo project with quality records and takes the shared ones away again. addQualityDemo
 * changes the project and its welds, then adds audits, actions, client items and a review, each
 * with the id of the project. Staff and the manual belong to no single project: staff are found
 * again by name and marked with this company, the manual has a fixed id, and removeSharedDemo goes
 * by these marks. Changing a mark would leave entries of earlier demos behind.
 */
const COMPANY = 'Demo Inspection'

/**
 * These names tie the records together: the same person appears in the staff, as owner of an
 * action and as attendee of the review. Staff are also looked up by name, so a changed name adds a
 * new person beside the old one.
 */
const MANAGER = 'E. Castellan'
const INSPECTOR = 'P. Ravndal'
const TECHNICIAN = 'S. Ibarra'
const CLIENT_QA = 'H. Brandt (client QA lead)'

/** Issued and expiring so many days from today. */
const cert = (type: string, number: string, issued: number, expires: number, level?: string): Certificate => ({
  type,
  number,
  issued: inDays(issued),
  expires: inDays(expires),
  ...(level && { level }),
})

/**
 * The certificates cover the cases that a screen has to tell apart: valid for a year or more,
 * running out in 21 days, expired 12 days ago, and a person with none.
 */
const people = (): Pick<StaffRecord, 'name' | 'role' | 'certs'>[] => [
  {
    name: MANAGER,
    role: 'QC Manager',
    certs: [cert('CWI', 'CWI-20417', -700, 400), cert('API 570', 'A570-88120', -500, 600)],
  },
  { name: INSPECTOR, role: 'QC Inspector', certs: [cert('CWI', 'CWI-18344', -1000, 21)] },
  { name: 'L. Achterberg', role: 'QC Inspector', certs: [cert('CWI', 'CWI-17092', -1200, -12)] },
  {
    name: TECHNICIAN,
    role: 'NDE Technician',
    certs: [cert('NDE Level II', 'NDE-3051', -300, 800, 'II (RT)')],
  },
  { name: 'M. Toivonen', role: 'Document Controller', certs: [] },
]

/** Results spread over the last weeks, so that the repair rate has a history. */
function addResults(project: Project, random: () => number): void {
  const welds = ofProject(db.welds, project.id)
  // Only welds chosen for NDE that have no result yet, so existing results are not overwritten.
  // The weld date must be valid because examinedOn counts from it.
  const waiting = welds.filter(weld => weld.ndeSelected && !weld.ndeResult && validDate(weld.weldDate))
  for (const [at, weld] of waiting.entries()) {
    weld.ndeDate = examinedOn(weld, 77 * random())
    // The position counts from 0, so the sixth, eighteenth and thirtieth waiting welds are
    // rejected. The sixth has position 5 and gets report RT-2007. With fewer than six waiting
    // welds there is no reject here.
    weld.ndeResult = [6, 18, 30].includes(at + 1) ? 'Reject' : 'Accept'
    weld.ndeReport = `RT-${2002 + at}`
  }
  // These welds came with a report number of their own, so only their day is moved and their
  // result stays. The numbers given above start at RT-2002 and don't match this prefix, although
  // the filter runs after that loop.
  for (const weld of welds.filter(({ ndeReport }) => ndeReport?.startsWith('RT-10'))) {
    weld.ndeDate = examinedOn(weld, 70 * random())
  }
}

/** So many days ago, but not before it was welded. */
function examinedOn({ weldDate = '' }: WeldRecord, daysAgo: number): Day {
  // Takes the later of the two days, then the earlier of that and today, which relies on days
  // sorting as text in order of time. A weld made 10 days ago with 30.5 drawn gives 30 and 8 days
  // ago, so 8 wins. One made yesterday would give tomorrow, and the second sort brings it back to
  // today.
  const days = [inDays(-Math.floor(daysAgo)), addDays(weldDate, 2)].sort()
  return [days[1]!, today()].sort()[0]!
}

function addTeam(project: Project): void {
  project.team = people().map(person => {
    // A second demo project finds the people of the first by name and shares them, so nobody is
    // listed twice. Their certificates then stay as they were when the person was first added.
    let staff = db.staff.find(({ name }) => name === person.name)
    if (!staff) {
      staff = { id: uid(), company: COMPANY, email: '', phone: '', ...person }
      db.staff.push(staff)
    }
    // The entry in the team takes the id of the staff record as its own. staffId is what
    // removeSharedDemo later reads to see who is still needed.
    return { id: staff.id, staffId: staff.id, role: person.role, from: inDays(-150), to: '' }
  })
}

function addPlan(project: Project): void {
  // Changes the existing plan in place, so the project must already have one, or Object.assign
  // throws. Later sources win: the values here replace those of the template. The days keep their
  // order, with revision 0 approved 149 days ago and revision 1 prepared 140 and approved 138 days
  // ago.
  Object.assign(project.plan!, planTemplate(project), {
    rev: '1',
    date: inDays(-140),
    preparedBy: MANAGER,
    approvedBy: MANAGER,
    approvedDate: inDays(-138),
    history: [{ rev: '0', date: inDays(-150), approvedBy: MANAGER, approvedDate: inDays(-149), note: 'First issue' }],
    targets: { repairRate: 5, actionsOnTime: 90 },
  })
}

/**
 * One audit is done, one was planned nine days ago and has not been held, and one lies 25 days
 * ahead. The statuses need "as const" because the list goes through map before it meets the return
 * type, and they would widen to plain strings on the way.
 */
const audits = (): Omit<AuditRecord, 'id' | 'projectId'>[] =>
  [
    {
      ref: 'AUD-001',
      type: 'Contractor',
      scope: 'Welding control: WPS/WPQ, welder continuity, filler metal storage',
      auditee: DEMO_COMPANY,
      planned: inDays(-60),
      done: inDays(-60),
      status: 'Completed' as const,
      summary:
        'Welding control is generally effective. The records of the filler metal ovens are incomplete, and one welder was found welding outside his qualified thickness range.',
    },
    {
      ref: 'AUD-002',
      type: 'Supplier / vendor',
      scope: 'Pipe spool fabricator: material traceability and NDE records',
      auditee: 'Demo Spool Shop',
      planned: inDays(-9),
      done: '',
      status: 'Planned' as const,
      summary: '',
    },
    {
      ref: 'AUD-003',
      type: 'Internal',
      scope: 'QC records and turnover package readiness',
      auditee: 'QC team',
      planned: inDays(25),
      done: '',
      status: 'Planned' as const,
      summary: '',
    },
  ].map(audit => ({ ...audit, auditor: MANAGER, criteria: 'Project quality plan, ASME B31.3, ASME IX' }))

/**
 * The first two come from the audit and carry its id, and their sourceRef must match its ref.
 * Between them the four show an action verified five days before it was due, one 15 days late, one
 * due in 20 days and a closed lesson. Where no status is given, that of BLANK_ACTION holds.
 */
const actions = (auditId: string): Partial<ActionRecord>[] => [
  {
    auditId,
    ref: 'AF-001',
    kind: 'Corrective',
    source: 'Audit',
    sourceRef: 'AUD-001',
    findingType: 'Minor NC',
    requirement: 'Filler metal control procedure §4',
    description: 'The temperature log of the rod oven lacks the entries of six shifts.',
    rootCause: 'The reading was nobody’s task at the change of shift.',
    action: 'The reading stands on the foremen’s shift checklist.',
    owner: INSPECTOR,
    raised: inDays(-60),
    due: inDays(-40),
    status: 'Verified',
    closedDate: inDays(-45),
    effective: 'Yes',
    evidence: 'Log complete for the two weeks after the change.',
  },
  {
    auditId,
    ref: 'AF-002',
    kind: 'Corrective',
    source: 'Audit',
    sourceRef: 'AUD-001',
    findingType: 'Major NC',
    requirement: 'ASME IX QW-451',
    description: 'Welder D102 welded a 0.875 in wall while he is qualified to 0.5 in only.',
    rootCause: 'The foreman assigned the weld without looking at the qualified range.',
    action: 'Welder ranges are checked against the weld map before work is given out.',
    owner: MANAGER,
    raised: inDays(-60),
    due: inDays(-15),
  },
  {
    ref: 'CA-001',
    kind: 'Preventive',
    source: 'KPI',
    description: 'The repair rate of the lube oil welds of line class B2 is rising.',
    action: 'Review the root technique with the welders, and watch one root a day and welder.',
    owner: INSPECTOR,
    raised: inDays(-10),
    due: inDays(20),
  },
  {
    ref: 'CA-002',
    kind: 'Lesson learned',
    source: 'Lesson learned',
    description: 'Check the welders’ qualified ranges when the weld map is made, not when the weld is done.',
    owner: MANAGER,
    raised: inDays(-30),
    due: inDays(-30),
    status: 'Closed',
    closedDate: inDays(-30),
    effective: 'Yes',
  },
]

/**
 * The submittal was answered three days before it was due, the complaint is a week late without an
 * answer, and the meeting has no due day at all.
 */
const clientItems = (): Partial<ClientItemRecord>[] => [
  {
    ref: 'CI-001',
    type: 'Submittal',
    subject: 'Welding procedures package for approval',
    from: CLIENT_QA,
    date: inDays(-130),
    due: inDays(-123),
    responded: inDays(-126),
    response: 'Package approved with comments.',
    status: 'Closed',
  },
  {
    ref: 'CI-002',
    type: 'Complaint',
    subject: 'Weekly QC report issued late two weeks running',
    from: 'O. Lindgren (client project manager)',
    date: inDays(-14),
    due: inDays(-7),
  },
  {
    ref: 'CI-003',
    type: 'Meeting',
    subject: 'Monthly quality meeting',
    from: 'Sample Power Co.',
    date: inDays(-5),
    due: '',
    responded: inDays(-5),
    response: 'Minutes issued.',
    status: 'Closed',
  },
]

/**
 * Spread before each item, so that a value of the item wins. The complaint gives no status or
 * answer and gets its Open and its empty texts from here.
 */
const NO_ITEM = { details: '', responded: '', response: '', status: 'Open' } as const

function addQualityDemo(project: Project, random: () => number): void {
  addResults(project, random)
  // Set to the day on which the team starts and the plan is first issued, so that no record of the
  // project's own setup is older than the project.
  project.created = inDays(-150)
  addTeam(project)
  addPlan(project)
  // To be called once for each record, as every call draws a new id. Sharing one result would give
  // several records the same id.
  const own = () => ({ id: uid(), projectId: project.id })
  const planned = audits().map(audit => ({ ...own(), ...audit }))
  db.audits.push(...planned)
  // Needs the audits to be made first, since the findings point to the id of AUD-001, the first in
  // the list. The blank action comes before the action itself, so it fills only the gaps.
  db.actions.push(...actions(planned[0]!.id).map(action => ({ ...own(), ...BLANK_ACTION, ...action }) as ActionRecord))
  db.client.push(...clientItems().map(item => ({ ...own(), ...NO_ITEM, ...item }) as ClientItemRecord))
  db.reviews.push({
    ...own(),
    ref: 'MR-001',
    date: inDays(-75),
    periodFrom: inDays(-150),
    periodTo: inDays(-75),
    chair: MANAGER,
    attendees: [MANAGER, INSPECTOR, TECHNICIAN, CLIENT_QA].join(', '),
    inputs: 'First review. Welding started; repair rate within target. Audit programme agreed.',
    decisions: 'Keep 10% RT on lube oil lines. Plan contractor welding audit.',
    newActions: '',
    snapshot: { kpis: [], counts: {} },
    actionRefs: [],
  })
  // Looks at the manuals of all companies, not just the demo's: a single existing manual is enough
  // for none to be added.
  if (db.qcManuals.length === 0) db.qcManuals.push(manual())
}

/** A draft to look at, for who has no manual yet. */
const manual = (): ManualRecord => ({
  ...newManual(uid, { template: 'b313', by: MANAGER, day: inDays(-20) }),
  id: MANUAL,
  company: DEMO_COMPANY,
})

/**
 * A fixed id instead of a drawn one, so that the removal can tell this manual from those that
 * people made themselves.
 */
const MANUAL = 'demo-manual'

/** The people of the demo leave with the last project that they are on. A manual that was approved stays. */
function removeSharedDemo(projectId: string): void {
  // Each of the three conditions is enough to keep a manual: another id, more than one revision,
  // or the status Approved. So the demo manual goes only while it is an unapproved draft with at
  // most one revision.
  db.qcManuals = db.qcManuals.filter(
    ({ id, revs, status }) => id !== MANUAL || revs.length > 1 || status === 'Approved',
  )
  // Leaves the removed project out by its id, so the result is the same whether or not it is still
  // in the list at this point.
  const others = db.projects.filter(({ id }) => id !== projectId)
  const needed = new Set(others.flatMap(({ team = [] }) => team.map(({ staffId }) => staffId)))
  // Staff of other companies stay in any case. Those of the demo company stay only while the team
  // of another project names them.
  db.staff = db.staff.filter(({ id, company }) => company !== COMPANY || needed.has(id))
}

export function installQualityDemo(): void {
  EXT.demo.push(addQualityDemo)
  // Wraps the existing removal instead of replacing it: next must be called, or what it removes
  // would stay.
  removeDemoEntries.extend(next => id => {
    next(id)
    removeSharedDemo(id)
  })
}
