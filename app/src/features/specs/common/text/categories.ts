// The quality subjects of a specification: the words that tell them, and the section of the
// project's quality plan that their requirements belong to.

import { TURNOVER_PACKAGE } from './turnover.ts'

export type PlanSectionKey = 'strategy' | 'organization' | 'inspection' | 'documents' | 'nonconformance'

/** The most specific first: a sentence with several subjects is filed under the first. A blank stands for one blank. */
const CATEGORIES = [
  [
    'NDE',
    'inspection',
    /non-?destructive|non-?destructively|radiograph(?:y|ic|ed|s)?|x-?ray(?:s|ed)?|ultrasonic|magnetic particle|liquid penetrant|dye penetrant|dye[ -]?check|progressive examination|film interpretation/,
  ],
  ['Heat treatment', 'inspection', /PWHT|post-?weld heat|heat treat|heat treatment|heat treated|preheat|hardness/],
  [
    'Pressure testing',
    'inspection',
    /hydrostatic|hydrostatically|hydro-?test(?:s|ed|ing)?|pneumatic test|pneumatically test|pressure test(?:s|ing|ed)?|leak test|test pressure/,
  ],
  [
    'Materials',
    'inspection',
    /MTRs?|material test reports?|mill cert|mill test (?:cert(?:ificate)?s?|reports?)|traceable|traceability|heat numbers?|PMI|positive material identification|EN\s*10204/,
  ],
  [
    'Personnel',
    'organization',
    /certified|S?CWI|Level[ -](?:III?|[23])|SNT-TC-1A|CP-189|NACE|AMPP|CIP|CSWIP|API\s*(?:510|570|653)/,
  ],
  ['Calibration', 'inspection', /calibrated?|calibration/],
  ['Coatings', 'inspection', /coating|painting|paint(?! marker)|dry film|DFT|SSPC|surface preparation|blast clean/],
  [
    'Nonconformance',
    'nonconformance',
    /non-?conformances?|non-?conformit(?:y|ies)|non-?conforming|NCRs?|disposition|deviations?|repair rate|corrective action/,
  ],
  [
    'Inspection & ITP',
    'inspection',
    /inspection and test plan|ITP|(?:hold|witness|[HW])[ -]points?|surveillance|notice of|(?:days|hours)['’]? notice|inspected|inspection/,
  ],
  ['Welding', 'inspection', /weld(?:s|ing|ers?|ed)?|WPS|PQR|WPQ|electrodes?|filler|welder stamp|rod oven/],
  [
    'Quality system',
    'strategy',
    /quality (?:management|system|plan|manual|assurance|program)|QMS|ISO\s*9001|audit(?:s|ed|ing)?/,
  ],
  [
    'Documentation & records',
    'documents',
    /turnover|records?|documentation|dossier|data book|submit(?:ted)? (?:to|for|with)|retain(?:ed)?|retention/,
  ],
] as const satisfies readonly (readonly [string, PlanSectionKey, RegExp])[]

export type CategoryName = (typeof CATEGORIES)[number][0]

export const CAT_NAMES: readonly CategoryName[] = CATEGORIES.map(([name]) => name)

export const PLAN_SECTION = Object.fromEntries(CATEGORIES.map(([name, section]) => [name, section])) as Record<
  CategoryName,
  PlanSectionKey
>

/** Cues are whole words in either case, but short forms of examinations stand in capitals: "rt" and "pt." are none. */
const CUES = CATEGORIES.map(([name, , cues]) => ({ name, cues: new RegExp(`(?<!\\w)(?:${cues.source})(?!\\w)`, 'i') }))
const NDE_SHORT = /(?<!\w)(?:NDE|NDT|RT|UT|PAUT|MT|PT)(?!\w)/

/** What else tells a subject, where none of the cues above stands. */
const FAINT_CUES: readonly [CategoryName, RegExp][] = [
  ['NDE', /(?<!\w)(?:examin|visual|penetrant|crack|defect|films?\b)/i],
  ['Inspection & ITP', /(?<!\w)(?:test|leak|notif|notice|witness|inspect|in advance|ahead\b)/i],
  ['Nonconformance', /(?<!\w)(?:repair|reject)/i],
  ['Materials', /(?<!\w)(?:ASTM|materials?)(?!\w)/i],
  ['Welding', /(?<!\w)(?:joints?|root|tack|bevel|fit-?up|interpass|undercut|porosity|slag)(?!\w)/i],
  ['Documentation & records', /(?<!\w)(?:reports|documents?|copies|certificates?|as-built)(?!\w)/i],
  ['Documentation & records', TURNOVER_PACKAGE],
]

/** All subjects that a text names, the most specific first. */
export const catsOf = (text: string): CategoryName[] =>
  CUES.filter(({ name, cues }) => cues.test(text) || (name === 'NDE' && NDE_SHORT.test(text))).map(({ name }) => name)

export const faintCategory = (text: string): CategoryName | undefined =>
  FAINT_CUES.find(([, cues]) => cues.test(text))?.[0]
