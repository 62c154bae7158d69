// The labels on nonconformance reports, in the words of many companies. A blank stands for any number of blanks.
// Where forms print a general label beside a precise one, each has its own name, and the reader prefers the precise one.
import type { LabelRow } from './form-labels.ts'

export const NCR_LABELS = [
  ['ref', /[A-Z]?NCR (No\.?|Number|Ref\.?|Reference|(?=#))/, /Non-? Conform(ance|ity) (Report )?(No\.?|Number|(?=#))/],
  ['heading', /NCR/, /Non-? Conform(ance|ity) Report/],
  [
    'raised',
    /(NCR )?Date (Issued|Raised|Initiated|Identified|Detected|Opened|Reported|of (Issue|Report|Detection))/,
    /(Issue|NCR) Date/,
    /Raised( on)?/,
  ],
  ['date', /Date/],
  ['title', /(Nonconformance )?Title/, /Subject/, /Short Description/],
  ['weldNo', /(Weld \/ )?(Weld|Joint) (No\.?|Number|ID|(?=#))/],
  ['weld', /Weld(?= :)/],
  ['drawing', /Drawing( \/ Document)?( (No\.?|Number))?/, /ISO(metric)?( No\.?)?/, /Dwg\.?( No\.?)?/],
  ['spool', /Spool( No\.?)?/],
  ['location', /Location( \/ (Item|Area))?/, /Item \/ Location/],
  ['item', /Item Description/, /Area/, /Equipment/, /Tag No\.?/, /Item/],
  [
    'requirement',
    /Requirement( \/ Specification)? Violated/,
    /Requirement( Not Met)?/,
    /Specification Requirement/,
    /Code (Requirement|Reference)/,
    /Acceptance Criteria/,
  ],
  ['specification', /Specification( \/ Code)?/, /Code \/ Specification/, /Reference Documents?/],
  [
    'nonconformance',
    /(Description|Details?) of (the )?Non-? Conform(ance|ity)/,
    /Non-? Conform(ance|ity) Description/,
    /Description of (Issue|Problem|Condition)/,
    /(Non-? ?Conforming )?Condition( Found)?/,
    /Discrepancy/,
  ],
  ['description', /Description/],
  ['details', /Details/, /Problem/, /Issue/, /Non-? Conform(ance|ity)(?= :)/],
  // A heading on a line of its own, but not the first line of the form's title.
  ['section', /Non-? Conform(ance|ity)(?= $(?! Report))/],
  [
    'raisedBy',
    /Originator/,
    /Initiator/,
    /Inspector/,
    /(Raised|Initiated|Identified|Detected|Reported|Issued|Prepared) by/,
  ],
  ['cause', /Root Cause( Analysis)?/, /Cause/],
  ['finalDisposition', /Final Disposition/],
  ['disposition', /Disposition/],
  ['proposedDisposition', /(Proposed|Recommended) Disposition/],
  [
    'corrective',
    /Corrective( (\/|and|&))? Preventive Actions?/,
    /(Recommended |Proposed )?Corrective Actions?( Proposed| Taken)?/,
    /CAPA/,
  ],
  ['preventive', /Preventive Actions?/, /Action to Prevent Recurrence/],
  ['clientApproval', /(Client|Owner|Customer|Engineering) (Approval|Acceptance|Concurrence|Review)/],
  [
    'due',
    /(Target|Required) (Close|Closure|Completion) Date/,
    /(Required )?Clos(e|ing)(-? out)? (By|Date Required)/,
    /(Due|Target) Date/,
    /Close By/,
    /(Response|Reply|Answer) ((Required|Requested|Needed|Due) )?By/,
    /Response (Due|Required)( Date)?/,
  ],
  ['status', /(NCR )?Status/],
  ['document', /Document( (No\.?|Number))?/],
  [
    'closedDate',
    /Closed on/,
    /Date Closed/,
    /Close-? out Date/,
    /(Closed|Closure) Date/,
    /Date of Closure/,
    /Verified (and|&) Closed/,
  ],
] as const satisfies readonly LabelRow[]

type NcrLabel = (typeof NCR_LABELS)[number][0]
export type NcrValues = Partial<Record<NcrLabel, string>>

/** Labels that end the value before them; what follows them has no place in the register. */
export const NCR_STOPS: readonly RegExp[] = [
  /Project( (Name|No\.?))?/,
  /Severity/,
  /Immediate Actions?( Taken)?/,
  /Classification/,
  /Contract( No\.?)?/,
  /Client/,
  /Customer/,
  /Contractor \/ Supplier/,
  /Part Description/,
  /Procedure Ref\.?/,
  /Qty\.?/,
  /Page \d+( (of|\/) \d+)?/,
  /QF-\d+/,
  /(Electronic )?Signatures/,
  /Approvals?/,
  /Closure/,
  // The date beside a signature is not the report's.
  /((Verified|Approved) by|Signature)( .{0,60} Date)?/,
]

/** Values that end with their line; the others may run on. */
export const NCR_SINGLE_LINE: readonly NcrLabel[] = [
  'ref',
  'heading',
  'document',
  'raised',
  'date',
  'weldNo',
  'drawing',
  'spool',
  'raisedBy',
  'due',
  'closedDate',
]
