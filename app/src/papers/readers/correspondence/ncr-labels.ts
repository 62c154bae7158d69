// The labels on nonconformance reports, in the words of many companies, the surest first.
import type { Labels } from '../forms/fields.ts'
import { vocabulary } from '../forms/vocabulary.ts'

export const NCR_WORDS = vocabulary(
  {
    ncr: 'ncrs sncr ncn cncr',
    nonconformance: 'nonconformances nonconformity nonconformities nonconforming conformance conformity conforming non',
    no: 'number numbers nos nr num id',
    ref: 'reference',
    report: '',
    notice: '',
    document: 'doc documents',
    form: '',
    rev: 'revision',
    page: 'sheet sht',
    date: 'dt dated',
    raised: 'issued initiated identified detected opened reported',
    issue: '',
    originator: 'initiator',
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
    equipment: '',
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
    description: '',
    details: 'detail',
    summary: '',
    condition: '',
    found: '',
    problem: '',
    discrepancy: '',
    cause: 'causes',
    root: '',
    analysis: '',
    disposition: '',
    final: 'agreed',
    proposed: 'recommended',
    correction: '',
    corrective: '',
    preventive: '',
    prevent: '',
    recurrence: '',
    action: 'actions',
    capa: '',
    taken: '',
    immediate: '',
    client: 'customer owner engineering purchaser',
    approval: 'concurrence review approvals',
    comments: 'comment remarks',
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
    by: '',
    on: '',
    not: '',
    short: '',
    of: '',
    and: '',
    the: '',
    to: '',
    for: '',
    is: '',
  },
  {
    small: 'of and the to for is',
    noSubject: 'no on not out closed approved required rejected non report page line manager completion',
    hasSentences: true,
  },
)

const OF_REPORT = 'nonconformance ncr report'

export const REF: Labels = [
  [
    ['ncr no', 'report'],
    ['ncr ref', 'report no'],
    ['nonconformance no', 'report notice'],
  ],
  [['report no'], ['ncr'], ['nonconformance', 'report notice']],
  [['document no'], ['document']],
]
export const DATE_RAISED: Labels = [
  [['date raised', OF_REPORT], ['date issue', OF_REPORT], ['ncr date'], ['raised', 'on'], ['date report']],
]
export const RAISED_BY: Labels = [
  [['raised by', OF_REPORT], ['originator', 'name'], ['found by']],
  [['inspector', 'name'], ['prepared by'], ['issue by']],
]
export const TITLE: Labels = [[['title', OF_REPORT], ['short description']]]
export const WELD: Labels = [[['weld no']], [['weld']]]
export const DRAWING: Labels = [[['drawing', 'no ref document line weld']]]
export const SPOOL: Labels = [[['spool', 'no piece']]]
export const LOCATION: Labels = [
  [['location', 'item area']],
  [['area', 'location'], ['item', 'description'], ['equipment', 'no'], ['tag', 'no'], ['line no'], ['line']],
]
export const REQUIREMENT: Labels = [
  [
    ['requirement', 'violated not met specification code ref contract drawing document clause standard acceptance'],
    ['criteria', 'acceptance'],
  ],
  [
    ['specification', 'code standard clause ref'],
    ['document ref', 'clause'],
    ['code', 'ref standard clause specification'],
  ],
]
export const DESCRIPTION: Labels = [
  [
    ['nonconformance description', 'details report'],
    ['nonconformance details', 'description report'],
    ['nonconformance summary'],
    ['description issue'],
    ['description problem'],
    ['condition', 'nonconformance found description'],
    ['discrepancy', 'description'],
  ],
  [['description']],
  [['details'], ['problem'], ['issue'], ['nonconformance']],
]
export const CAUSE: Labels = [[['cause', 'root analysis nonconformance']]]
/** A form can hold a proposal beside the decision; the proposal counts while nothing is decided. */
export const DISPOSITION: Labels = [
  [['disposition final']],
  [['disposition', 'correction action nonconformance']],
  [['disposition proposed', 'correction action']],
  [['correction', 'proposed immediate action']],
]
export const CORRECTIVE: Labels = [[['corrective', 'action preventive proposed taken'], ['capa']]]
export const PREVENTIVE: Labels = [[['preventive action'], ['prevent recurrence', 'action']]]
export const CLIENT_APPROVAL: Labels = [
  [
    ['client approval', 'required'],
    ['client acceptance', 'required'],
    ['client comments', 'approval'],
  ],
]
const TO_CLOSE = 'close closed completion out date by required'
export const DUE: Labels = [
  [
    ['target', TO_CLOSE],
    ['due', 'date by'],
    ['close by', 'out'],
    ['close required', TO_CLOSE],
    ['close', ''],
    ['response', 'required due by date'],
  ],
]
export const STATUS: Labels = [[['status', OF_REPORT]]]
export const CLOSED_ON: Labels = [
  [
    ['closed', 'date on verified ncr nonconformance'],
    ['close date', 'out actual ncr'],
  ],
]
