// The quality plan of a project: its sections, and the targets that quality is measured against.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import type { PlanSection, QualityPlan, RoleRequirement } from './records.ts'

/** Heading and hint of each section, in their order. */
export const PLAN_SECTIONS: [key: PlanSection, title: string, hint: string][] = [
  ['scope', '1. Scope of work', 'What the plan covers: systems, disciplines, contractors, exclusions.'],
  [
    'objectives',
    '2. Quality objectives',
    'One objective per line. Measurable where possible — the KPI targets below put numbers on them.',
  ],
  ['codes', '3. Codes, standards and specifications', 'One per line, with edition.'],
  [
    'strategy',
    '4. Quality strategy and approach',
    'How quality will be achieved: prevention, verification, remote oversight, surveillance.',
  ],
  [
    'organization',
    '5. Organization and responsibilities',
    'Roles and authority. The team list and competence requirements are added to the PDF from the QA/QC team screen.',
  ],
  [
    'inspection',
    '6. Inspection and test (ITP, hold and witness points)',
    'ITPs in use, hold/witness points, NDE and testing approach.',
  ],
  [
    'documents',
    '7. Document control and quality records',
    'How procedures, drawings and records are controlled, reviewed and turned over.',
  ],
  [
    'nonconformance',
    '8. Nonconformance and corrective action',
    'How nonconformances are raised, dispositioned, corrected and verified.',
  ],
  [
    'improvement',
    '9. Audits, management review and continuous improvement',
    'Audit programme, review frequency, lessons learned.',
  ],
]

/**
 * What is known of a target before any project sets its own. The side is kept with it because a
 * number alone does not tell whether 5 is a ceiling or a floor.
 */
export interface Target {
  label: string
  unit: '%' | 'days'
  /** Whether the result must stay at or below the target, or at or above it. */
  side: 'max' | 'min'
  /**
   * Used when the plan leaves the target blank, and read anew at each call of targets. A change
   * here therefore reaches every plan that has no number of its own.
   */
  default: number
}

/**
 * Checked with satisfies and not declared as a Record, so each entry must be a full Target while
 * the exact keys remain known. With a Record<string, Target> annotation, TargetKey would be any
 * string, and neither a misspelt key nor a figure without a measure would be noticed.
 */
export const TARGETS = {
  repairRate: { label: 'Weld repair rate', unit: '%', side: 'max', default: 5 },
  ndeCompletion: { label: 'NDE sampling complete', unit: '%', side: 'min', default: 100 },
  weldCompliance: { label: 'Welds compliant (welder & WPS)', unit: '%', side: 'min', default: 98 },
  actionsOnTime: { label: 'Actions closed on time', unit: '%', side: 'min', default: 90 },
  findingCloseDays: { label: 'Average days to close audit findings', unit: 'days', side: 'max', default: 30 },
  clientResponseDays: { label: 'Average days to answer client items', unit: 'days', side: 'max', default: 7 },
  certCompliance: { label: 'Team certifications current', unit: '%', side: 'min', default: 100 },
  auditsOnSchedule: { label: 'Audits completed when due', unit: '%', side: 'min', default: 90 },
  reviewIntervalDays: { label: 'Management review at least every', unit: 'days', side: 'max', default: 90 },
} satisfies Record<string, Target>

/**
 * Follows the table above by itself. MEASURES in kpis.ts is typed by it, so a new target needs a
 * measure there or has to be excluded like reviewIntervalDays.
 */
export type TargetKey = keyof typeof TARGETS

/**
 * A shared starting list. blankPlan copies each row, so that editing the requirements of one plan
 * does not change the list for the next.
 */
export const DEFAULT_ROLE_REQS: readonly RoleRequirement[] = [
  { role: 'QC Manager', cert: 'CWI' },
  { role: 'QC Inspector', cert: 'CWI' },
  { role: 'NDE Technician', cert: 'NDE Level II' },
  { role: 'Coatings Inspector', cert: 'NACE/AMPP CIP' },
]

/** The plan's own targets, with the default for each that is blank. A typed 0 is 0. */
export function targets(project: { plan?: QualityPlan } | undefined): Record<TargetKey, number> {
  // A missing project, a plan not yet begun and a plan without targets all end in an empty object,
  // and so in the defaults.
  const own = project?.plan?.targets ?? {}
  // Walks through TARGETS and not through the plan's own entries, so the result has every key, and
  // anything else stored in the plan is ignored.
  const entries = Object.entries(TARGETS).map(([key, target]) => {
    const typed = own[key]
    // The value may be a number or text from a field, so it is turned into text for the blank test
    // and into a number at the end. "4.5" gives 4.5, "  " gives the default, and 0 stays 0, which
    // a plain test for falsy would replace. Text such as "five" gives NaN; it is passed on, and
    // judge in kpis.ts answers it with 'na'.
    return [key, typed === undefined || String(typed).trim() === '' ? target.default : Number(typed)]
  })
  return Object.fromEntries(entries)
}

/**
 * A name alone or a date alone is not an approval: both must be there, and the date must be valid.
 * A plan from blankPlan has neither, so it starts unapproved.
 */
export const isApproved = (plan: QualityPlan | undefined): boolean =>
  Boolean(plan?.approvedBy) && validDate(plan?.approvedDate)

/**
 * Each call builds new objects, so two plans never share targets, requirements or history. The
 * section fields are made from PLAN_SECTIONS, so a section added there also gets its empty text
 * here. The targets stay empty instead of being filled with today's defaults, which keeps the plan
 * following TARGETS until someone types a number.
 */
export const blankPlan = (day: Day): QualityPlan => ({
  rev: '0',
  date: day,
  preparedBy: '',
  approvedBy: '',
  approvedDate: '',
  ...Object.fromEntries(PLAN_SECTIONS.map(([key]) => [key, ''])),
  targets: {},
  roleReqs: DEFAULT_ROLE_REQS.map(row => ({ ...row })),
  history: [],
})

/**
 * Kept once because three lists use it: the two of CODES_OF_WORK for power piping and pressure
 * vessels, and the fallback for process piping.
 */
const SECTION_IX = 'ASME Section IX, Welding, Brazing and Fusing Qualifications'
/**
 * The fallback of planTemplate for a project with no industry or with one that CODES_OF_WORK does
 * not hold.
 */
const PROCESS_PIPING = ['ASME B31.3, Process Piping (edition per contract)', SECTION_IX]

/** The codes of construction and of welding tests, by the industry template that the project began with. */
const CODES_OF_WORK: Record<string, string[]> = {
  b311: ['ASME B31.1, Power Piping (edition per contract)', SECTION_IX],
  d11: ['AWS D1.1, Structural Welding Code: Steel (edition per contract)'],
  pipe: [
    'ASME B31.8, Gas Transmission and Distribution Piping (edition per contract)',
    'API 1104, Welding of Pipelines and Related Facilities',
  ],
  vessel: ['ASME Section VIII Div. 1, Pressure Vessels (edition per contract)', SECTION_IX],
}

/** A standard wording to start from. */
export function planTemplate({
  name,
  client,
  site,
  industry = '',
}: Pick<Project, 'name' | 'client' | 'site'> & { industry?: string }): Record<PlanSection, string> {
  // Each half begins with its own space and vanishes when its text is empty, so the sentence
  // closes up without a gap: client X and site Y give " for X at Y", a site alone gives " at Y".
  const where = `${client && ` for ${client}`}${site && ` at ${site}`}`
  // The return type demands a text for every PlanSection, so a new section does not compile
  // without its wording. Objectives and codes are joined with line breaks because their sections
  // are kept one entry per line. The codes begin with those of the industry and always end with
  // the same three: 'b311' gives two and three, so five lines, while 'd11' gives four.
  return {
    scope: `This plan covers the quality management of ${name}${where} through fabrication, welding, examination, testing and turnover of the work under contract.`,
    objectives: [
      'No nonconformance reaches the client after turnover.',
      'The weld repair rate stays at or below the project target.',
      'Only qualified welders weld, and only to approved WPSs.',
      'Every hold point is released by the authorised party before work goes on.',
      'Corrective actions are closed by their due dates.',
      'Turnover packages are complete at mechanical completion.',
    ].join('\n'),
    codes: [
      ...(CODES_OF_WORK[industry] ?? PROCESS_PIPING),
      'ASME Section V, Nondestructive Examination',
      'ASNT SNT-TC-1A, Personnel Qualification in Nondestructive Testing',
      "The client's project specifications and approved drawings",
    ].join('\n'),
    strategy:
      'Prevention comes first: qualified people, approved procedures and verified materials before the work starts. Field data is entered daily and reviewed against the project rules. Surveillance and hold and witness points verify the work, causes of nonconformances are corrected at their root, and the results are measured against the KPI targets of this plan.',
    organization:
      'The Quality Manager owns this plan and has the authority to stop work that does not meet it. Inspectors verify fit-up, welding and visual quality and release work for examination. NDE technicians examine and report to approved procedures. Everyone holds the certifications that the competence requirements name for their role.',
    inspection:
      'Work is inspected and tested to the inspection and test plan. It does not pass a hold point without release, nor a witness point before its notice has run out. Welds are examined by the NDE rules of their line class, with progressive examination after rejects. Pressure tests are witnessed as the inspection and test plan says.',
    documents:
      'Procedures and drawings are reviewed, approved and issued under revision control, and superseded copies are withdrawn. Quality records are kept from the first fit-up on and compiled into the turnover packages as the work proceeds.',
    nonconformance:
      'Work that does not meet the requirements is identified, held and recorded in an NCR. Its disposition is approved before it is carried out, and verified afterwards. Issues that repeat are traced to their root cause, and a corrective action prevents them.',
    improvement:
      'Internal and contractor audits follow the audit programme. Their findings become corrective actions whose effect is checked after closing. Management reviews the quality system at the interval that the targets name, and lessons learned are recorded and shared.',
  }
}
