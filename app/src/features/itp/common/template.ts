// The activities that an inspection and test plan for piping is drafted from, in their order.
import { TURNOVER_PACKAGE } from '../../specs/common/text/turnover.ts'
import type { Point } from './records.ts'

/**
 * One row of the ACTIVITIES table, joined with its pattern from CUES. The objects are built once,
 * when the module loads, and are shared by whoever imports TEMPLATE. The array is readonly but its
 * entries are not, so copy an entry before changing it, or the change shows everywhere.
 */
export interface Activity {
  /**
   * Joins the row to its pattern in CUES, and OWNED refers to "turn" and "prt" by it. A rename has
   * to be made in all of these places, since they are plain strings and the compiler does not
   * notice one that was missed.
   */
  key: string
  /**
   * Rows of one phase stand together in the table. sectionsOf opens a new section wherever the
   * name differs from that of the row before, so a Materials row among the Fabrication rows would
   * split Fabrication in two.
   */
  phase: string
  activity: string
  qc: Point
  /**
   * Of these letters partyPoint acts on H and W alone: H for the quality plan gives "Client H",
   * and W for the pressure test gives "Client W" unless the third party has a hold. R and S call
   * the client to no inspection.
   */
  client: Point
  /** In every plan, whether a specification or code asks for it or not. */
  always: boolean
  /** Subjects of the code library. */
  topics: string[]
  record: string
  /**
   * The last of nine cells. A tenth would be dropped without an error, so the text may hold
   * semicolons and slashes but no bar between spaces.
   */
  criteria: string
  /** What marks a requirement as being about it. */
  cues: RegExp
}

/** key | section | activity | QC | client | always | code subjects | verifying record | acceptance criteria */
const ACTIVITIES = `
qp | Pre-fabrication | Project quality plan and ITP submittal | R | H | always | qms | Approved quality plan and ITP | Approved by the client before work starts
wps | Pre-fabrication | WPS / PQR review and approval | R | R | always | weld-qual | Approved WPS and supporting PQR | WPS supported by a qualified PQR; essential variables cover production welding
wpq | Pre-fabrication | Welder qualification (WPQ) review and continuity | R | R | always | weld-qual continuity | WPQ records, welder continuity log | Each welder qualified for the process, position and range before welding
ndeq | Pre-fabrication | NDE procedures and NDE personnel certification review | R | R | always | procedures nde-personnel | NDE procedures, technician certifications | Written procedures to ASME V; personnel certified to the written practice
insp | Pre-fabrication | Inspector qualifications review | R | R |  | inspector | Inspector certificates (CWI etc.) | Certifications current for each role on the ITP
cal | Pre-fabrication | Calibration of gauges and instruments | R | R |  |  | Calibration certificates | Instruments calibrated and in date when used
mtr | Materials | Material receiving inspection and MTR review | I | R | always |  | Receiving report, MTRs | Material, grade, size and heat number match the MTR and the specification
trace | Materials | Material traceability and heat number transfer | S | S |  |  | Traceability records / weld map | Heat numbers transferred before cutting and recorded
pmi | Materials | Positive material identification (PMI) | I | R |  |  | PMI reports | Alloy content matches the specified material
fitup | Fabrication | Fit-up inspection | S | S | always |  | Fit-up record / weld log | Joint preparation, root gap, alignment and tacks per the WPS and drawing
weldctl | Fabrication | Welding control: preheat, interpass, consumables storage | S | S | always | lowhyd | Preheat / oven logs | Preheat and interpass within the WPS; consumables stored and issued correctly
weldid | Fabrication | Weld identification, weld map and weld log | S | R | always |  | Weld map and weld log | Every weld numbered with welder stamp and recorded
vt | Fabrication | Visual examination of completed welds | I | S | always | visual | Visual inspection record | Meets the visual acceptance criteria of the governing code
rt | NDE | Radiographic / ultrasonic examination of butt welds | R | R | always | nde-extent acceptance | RT / UT reports and film | Acceptance per the governing code table; extent per the requirement in force (spec or code minimum)
mtpt | NDE | MT / PT of socket and fillet welds | R | R |  |  | MT / PT reports | No relevant indications beyond the acceptance criteria
prog | NDE | Rejected welds: repair, re-examination and progressive sampling | R | R | always | progressive repair | Repair log, progressive NDE reports | Rejects repaired and re-examined; progressive examinations completed
pwht | Heat treatment | Postweld heat treatment | R | R |  | pwht | PWHT charts | Temperature, hold time and rates per the code / WPS
hard | Heat treatment | Hardness testing after PWHT | I | R |  |  | Hardness test reports | Hardness within the specified limit
prt | Testing | Pressure test package review and pre-test walkdown | I | R | always |  | Test package, walkdown punch list | All welds examined and accepted, supports installed, gauges calibrated, test limits set
hydro | Testing | Hydrostatic / pneumatic pressure test | I | W | always | hydro-factor hydro-hold pneu-factor | Pressure test record | No leaks at any joint
surf | Coatings | Surface preparation for coating | I | S |  |  | Coating inspection report | Surface preparation as specified
dft | Coatings | Coating application and dry film thickness | I | S |  |  | DFT readings | DFT within the specified range for each coat
ncr | Completion | Nonconformance control | R | R | always |  | NCR register | NCRs raised, dispositioned, closed with evidence
final | Completion | Final inspection, walkdown and punch list | I | W | always |  | Punch list, walkdown record | Punch items A closed before turnover
turn | Completion | Turnover package | H | R | always | records-years | Turnover package by system | Complete per spec
`

/** Also of single records, which then belong to no activity before. */
const TURNOVER = /turnover|hand(?:ed)? over|dossier|data book|document(?:s|ation)? packages?/i

/** Short forms are whole words; phrases may stand in longer words. */
const CUES: Readonly<Record<string, RegExp>> = {
  qp: /\bITPs?\b|quality plan|inspection and test plan/i,
  wps: /\b(?:WPS|W?PQR)s?\b|procedure qualification|weld(?:ing)? (?:procedure|book|file)/i,
  wpq: /\bWPQs?\b|\bwelders?\b[^.;]{0,20} (?:pass|take|undergo)\b[^.;]{0,30}\b(?:test|exam)|\bwelders?\b[^.;]{0,40} qualif|\bwelders? (?:shall|must|are to) be tested|performance qualification|requalif|ha(?:s|ve) not welded/i,
  ndeq: /SNT-TC-1A|CP-189|NDE procedure|written procedure|Level[ -]III?|film interpretation/i,
  insp: /\bCWI\b|inspectors? shall (?!(?:\w+ )?(?:witness|attend|review|sign|check|inspect)|be (?:\w+ )?(?:notified|informed|given|called|invited|told|present))|certified (?:as|by)/i,
  cal: /calibrat/i,
  mtr: /\bMTRs?\b|material test report|mill (?:test )?(?:cert|report)|EN\s*10204|receiving|on receipt|receipt inspection|incoming (?:inspection|materials?)|materials? receipt/i,
  trace: /traceab|heat number/i,
  pmi: /\bPMI\b|positive material/i,
  fitup: /fit-?up|root opening|alignment/i,
  weldctl: /preheat|interpass|electrode|rod oven|low hydrogen|filler/i,
  weldid: /welder stamp|weld map|weld log|identified with/i,
  vt: /visual|\bVT\b/i,
  rt: /\b(?:RT|UT)\b|radiograph|ultrasonic/i,
  mtpt: /\b(?:MT|PT)\b|magnetic particle|penetrant/i,
  prog: /progressive|reject|repair|additional welds/i,
  pwht: /PWHT|post-?weld heat|heat treat|stress[ -]reliev|\bSR charts?/i,
  hard: /hardness/i,
  prt: /supports? shall be installed|test package|walkdown|before hydrostatic/i,
  hydro: /hydrostatic|hydraulic(?:ally)? test|hydrotest|(?:pressure|strength|leak) test|test pressure|pneumatic/i,
  // A weld's surface is prepared for its radiograph, and electrodes are coated with flux.
  surf: /(?<!weld )surface preparation|SSPC|blast/i,
  dft: /dry film|DFT|coat(?!ed (?:\w+ )?(?:electrode|rod|wire))/i,
  ncr: /\bNCRs?\b|non-?conform|disposition|deviation/i,
  final: /walkdown|\bpunch(?!ed)|final inspection|mechanical completion/i,
  turn: TURNOVER_PACKAGE,
}

/**
 * The literal begins and ends with a line break, so it is trimmed before it is split; otherwise
 * both ends would yield an entry with an empty key and no pattern. A blank line inside the table
 * would do the same, and isUsual would throw on reaching that entry. The order of the lines is
 * kept.
 */
export const TEMPLATE: readonly Activity[] = ACTIVITIES.trim()
  .split('\n')
  .map(line => {
    // Cells are told apart by position, so an empty one must keep its place with two spaces
    // between the bars. In the "cal" row the sixth and seventh cells are empty: always becomes ''
    // and so false, and topics becomes an empty list. With a single space between two bars the
    // separators would overlap, the second bar would stay in the text, and later cells would move
    // one place to the left.
    const [key = '', phase = '', activity = '', qc = '', client = '', always, topics = '', record = '', criteria = ''] =
      line.split(' | ').map(cell => cell.trim())
    // The casts check nothing, so a letter outside POINTS would pass unnoticed, as would a key
    // without an entry in CUES. Topics are split at spaces, so "nde-extent acceptance" gives two;
    // the filter removes the empty string that splitting an empty cell leaves. The patterns are
    // tested again and again as shared objects, so they must not carry the g or y flag, which
    // makes a test start where the last match ended.
    return {
      key,
      phase,
      activity,
      qc: qc as Point,
      client: client as Point,
      always: always === 'always',
      topics: topics.split(' ').filter(Boolean),
      record,
      criteria,
      cues: CUES[key]!,
    }
  })

/** Requirements that name the subjects of many activities but belong to one: the contents of the turnover dossier. */
export const OWNED: readonly (readonly [RegExp, string])[] = [
  [TURNOVER, 'turn'],
  // "Notify the client 3 days before the pressure test" is about the test itself.
  [/supports? shall be installed|^(?!.*\b(?:notif|notice|inform)).*before (?:hydrostatic|pressure) test/i, 'prt'],
]
