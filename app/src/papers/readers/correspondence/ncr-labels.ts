// The labels on nonconformance reports, in the words of many companies, the surest first.
import { translator } from '../../../trade/languages/in-english.ts'
import type { Labels } from '../forms/fields.ts'
import { vocabulary } from '../forms/vocabulary.ts'

/**
 * Holds the words by which the fields of a nonconformance report are found. The vocabulary files
 * many spellings under one left-hand word, so "dwg", "iso" and "isometric" all count as "drawing";
 * the label lists below it are written in those left-hand words, and a new label has to keep to
 * them. A list ranks its tiers from the surest wording to the loosest. Within a tier, an entry
 * pairs the words that make the label with others that may stand beside them. Where two fields
 * share a word, as "close" does for the planned and the actual day, the companion words tell them
 * apart.
 */
export const NCR_WORDS = vocabulary(
  {
    ncr: 'ncrs sncr ncn cncr rnc',
    nonconformance: 'nonconformances nonconformity nonconformities nonconforming conformance conformity conforming non',
    no: 'number numbers nos nr num id n nº numero número numéro nummer numer',
    ref: 'reference',
    report: '',
    notice: 'notification',
    document: 'doc documents',
    form: '',
    rev: 'revision',
    page: 'sheet sht',
    date: 'dt dated',
    raised: 'issued initiated identified detected opened reported created',
    issue: '',
    originator: 'initiator auditor',
    inspector: '',
    name: '',
    signature: 'signed sign signatures',
    electronic: '',
    prepared: '',
    reviewed: '',
    approved: '',
    verified: 'verification',
    manager: '',
    qc: 'qa quality',
    title: 'subject re regarding',
    weld: 'joint welds joints',
    drawing: 'dwg drg iso isometric drawings',
    line: '',
    spool: 'spools',
    piece: 'mark',
    location: '',
    area: 'unit',
    equipment: 'component',
    tag: '',
    item: 'part',
    requirement: 'requirements',
    violated: '',
    met: '',
    specification: 'spec specifications specified',
    code: '',
    standard: '',
    clause: '',
    acceptance: '',
    criteria: '',
    description: 'content contents',
    details: 'detail',
    summary: '',
    condition: 'finding findings observation deviation defect',
    found: 'observed discovered',
    what: '',
    where: '',
    was: '',
    should: '',
    happen: 'happened happening',
    why: '',
    did: '',
    it: '',
    problem: '',
    wrong: '',
    discrepancy: '',
    cause: 'causes',
    root: '',
    analysis: '',
    disposition: 'disp decision solution treatment',
    final: 'agreed',
    proposed: 'recommended',
    board: '',
    material: '',
    correction: '',
    corrective: 'countermeasure countermeasures',
    preventive: 'preventative prevention',
    prevent: 'keep',
    how: '',
    will: '',
    we: '',
    again: '',
    recurrence: '',
    plan: '',
    result: 'results',
    evidence: '',
    effectiveness: '',
    responsible: '',
    attachments: 'attachment enclosures photos',
    distribution: '',
    justification: 'basis',
    action: 'actions steps measures',
    capa: '',
    taken: '',
    immediate: 'containment',
    engineering: 'mrb',
    instructions: 'instruction',
    client: 'customer owner purchaser buyer',
    approval: 'concurrence review approvals',
    comments: 'comment remarks notes',
    required: 'requested needed',
    response: 'reply answer',
    target: 'planned expected',
    due: '',
    completion: '',
    close: 'closing closure closeout',
    out: '',
    actual: '',
    closed: '',
    status: '',
    project: '',
    job: '',
    contract: 'po',
    contractor: 'subcontractor',
    supplier: 'vendor',
    company: '',
    department: 'dept discipline',
    severity: '',
    category: '',
    classification: '',
    procedure: '',
    qty: 'quantity',
    rejected: '',
    be: '',
    by: '',
    from: '',
    on: '',
    not: '',
    short: '',
    of: 'de do da des du di della la der',
    and: '',
    the: '',
    to: '',
    for: '',
    is: '',
  },
  {
    small: 'of and the to for is was it did will we',
    noSubject:
      'wrong how again should where from no not out closed approved required rejected non page line manager completion',
    hasSentences: true,
    inEnglish: translator('ncrs'),
  },
)

/**
 * Words that only say which paper is meant. The labels for date, originator, title and status
 * share them, so that "Title of NCR" still reads as a title.
 */
const OF_REPORT = 'nonconformance ncr report'

/**
 * A bare "No." ranks below labels that name the report, since a form numbers other things too;
 * "document" comes last.
 */
export const REF: Labels = [
  [['ncr no', 'report'], ['ncr ref', 'report no'], ['nonconformance no', 'report notice'], ['notice no']],
  [['report no'], ['ncr'], ['nonconformance', 'report notice']],
  [['no']],
  [['document no'], ['document']],
]
/**
 * "Issued" is filed under "raised" but "issue" is a word of its own, so "Date issued" and "Date of
 * issue" need an entry each. A plain "Date" is not listed, as it can belong to a signature.
 */
export const DATE_RAISED: Labels = [
  [['date raised', OF_REPORT], ['date issue', OF_REPORT], ['ncr date'], ['raised', 'on'], ['date report']],
]
/**
 * An inspector or preparer stands in the second tier, behind wordings that say outright who raised
 * the report.
 */
export const RAISED_BY: Labels = [
  [['raised by', OF_REPORT], ['originator', 'name raised by'], ['found by']],
  [['inspector', 'name'], ['prepared by'], ['issue by']],
]
/**
 * "Short description" belongs here; the plain "description" is left to DESCRIPTION.
 */
export const TITLE: Labels = [[['title', OF_REPORT], ['short description']]]
/**
 * "Joint" is filed under "weld", so "Joint No." falls in the first tier and a lone "Joint" in the
 * second.
 */
export const WELD: Labels = [[['weld no']], [['weld']]]
export const DRAWING: Labels = [[['drawing', 'no ref document line weld item specification plan']]]
export const SPOOL: Labels = [[['spool', 'no piece']]]
/**
 * "Location / Item" is of the first tier. Area, equipment, tag and line tell the place less
 * directly and wait in the second.
 */
export const LOCATION: Labels = [
  [['location', 'item area']],
  [['area', 'location'], ['item', 'description'], ['equipment', 'no'], ['tag', 'no'], ['line no'], ['line']],
]
/**
 * "WHAT SHOULD IT BE?" comes down to "what should be", because "it" is among the small words. A
 * label that names just a specification or code ranks lower: it may give the document and not the
 * demand.
 */
export const REQUIREMENT: Labels = [
  [
    ['what should be'],
    ['what should happen'],
    ['requirement', 'violated not met specification code ref contract drawing document clause standard acceptance'],
    ['criteria', 'acceptance'],
  ],
  [
    ['specification', 'code standard clause ref'],
    ['document ref', 'clause'],
    ['code ref', 'clause'],
    ['code specification', 'standard'],
  ],
]
/**
 * "Nonconformance" alone comes in the last tier because it is also part of the report's heading;
 * in "Description of Non-conformance" it helps to make a first-tier label.
 */
export const DESCRIPTION: Labels = [
  [
    ['nonconformance description', 'details report no'],
    ['nonconformance details', 'description report'],
    ['nonconformance summary'],
    ['nonconformance found'],
    ['description issue'],
    ['description problem'],
    ['condition', 'nonconformance found description'],
    ['discrepancy', 'description'],
  ],
  [['description'], ['found what'], ['what wrong'], ['what happen']],
  [['details'], ['problem'], ['issue'], ['nonconformance']],
]
/**
 * "WHY DID IT HAPPEN?" is the second entry once the small words "did" and "it" are set aside.
 */
export const CAUSE: Labels = [[['cause', 'root analysis nonconformance'], ['why happen']]]
/**
 * "Proposed" is missing here on purpose of the ranking: "Recommended" is filed under it, and a
 * proposal has a lower tier of its own in DISPOSITION.
 */
const DECIDED = 'instructions action final approved'
/** A form can hold a proposal beside the decision; the proposal counts while nothing is decided. */
export const DISPOSITION: Labels = [
  [
    ['disposition final', DECIDED],
    ['disposition approved', DECIDED],
    ['disposition engineering', DECIDED],
    ['disposition qc', DECIDED],
    // "Material Review Board Disposition"
    ['disposition board', `${DECIDED} material approval`],
  ],
  [['disposition', 'correction action nonconformance instructions']],
  [['disposition proposed', 'correction action supplier contractor']],
  [['correction', 'proposed immediate action']],
]
/**
 * A bare "action" is in the second tier. "Immediate" is not among its companions; it stands with
 * "correction" in DISPOSITION.
 */
export const CORRECTIVE: Labels = [
  [['corrective', 'action preventive proposed taken plan by contractor supplier prevent recurrence'], ['capa']],
  [['action', 'required taken proposed']],
]
/**
 * "HOW WILL WE KEEP IT FROM HAPPENING AGAIN?" fits the third entry: "keep" is filed under
 * "prevent", "happening" under "happen", and "how", "from" and "again" are companions.
 */
export const PREVENTIVE: Labels = [
  [
    ['preventive action'],
    ['prevent recurrence', 'action taken'],
    ['prevent happen', 'what how from again'],
    ['preventive recurrence'],
  ],
]
/**
 * "Approval" needs the client or engineering beside it, so that an internal approval is not taken
 * for the client's. "Owner", "customer" and "purchaser" count as client, "concurrence" and
 * "review" as approval.
 */
export const CLIENT_APPROVAL: Labels = [
  [
    ['client approval', 'required engineering'],
    ['engineering approval', 'required'],
    ['client acceptance', 'required'],
    ['engineering acceptance', 'required'],
    ['client comments', 'approval'],
    ['engineering comments', 'approval'],
    ['client disposition'],
  ],
]
/** Beside it stands a signature. */
export const CLOSURE: Labels = [[['close', 'out']]]
const TO_CLOSE = 'close closed completion out date by required'
/**
 * "Planned close-out date" fits the first entry, as "planned" is filed under "target". "Close
 * date" without such a word is listed in CLOSED_ON instead, so adding it here would make the two
 * fields compete.
 */
export const DUE: Labels = [
  [
    ['target', TO_CLOSE],
    ['due', 'date by'],
    ['proposed completion date'],
    ['close by', 'out'],
    ['be closed', 'by'],
    ['close required', TO_CLOSE],
    ['close', ''],
    ['response', 'required due by date'],
  ],
]
export const STATUS: Labels = [[['status', OF_REPORT]]]
/**
 * "Actual close-out date" fits the second entry. "To be closed by" is kept out by its "be", which
 * DUE lists and this does not.
 */
export const CLOSED_ON: Labels = [
  [
    ['closed', 'date on verified ncr nonconformance'],
    ['close date', 'out actual ncr'],
    ['close verified', 'by date out'],
    ['close approved', 'by date out'],
  ],
]
