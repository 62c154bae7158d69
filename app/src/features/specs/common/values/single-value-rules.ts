// The values that a specification sets once, and the sentences that set them.
import type { SingleValue } from '../records.ts'
import { TURNOVER_PACKAGE } from '../text/turnover.ts'
import { IS_ON_NOTICE } from './notices.ts'

/** What a sentence is about, and its figures then. Each of them counts: "8 hours for pipelines and 2 hours for others". */
type Form = readonly [about: RegExp, figure: RegExp]

export interface Rule {
  at: SingleValue
  /** The first that fits a sentence counts. */
  forms: readonly Form[]
  /** A month, too, is told in days. */
  inDays?: true
}

/** "The maximum allowable working pressure", "service pressure PS"; a multiple of the test pressure is no test. */
const PRESSURE = String.raw`(?:(?!test\b)[\w'’]+\s+){0,5}?pressure\b|(?:the\s+)?(?:MA?OP|MAWP|PS|DP|D\.P\.)(?!\w)`
const FACTOR = String.raw`(?<![\d.,])(\d(?:[.,]\d{1,3})?)\s*(?:times|x|×)`

const TIME = String.raw`(?<!\d)(\d{1,3}\s*(?:minutes?|min|hours?|hrs?|h)\b)`
const AT_LEAST = String.raw`(?:(?:a|at|not|no|time|minimum|min\.|least|less|than|of|period|about)\s+)*`
/** "Held for 10 minutes before the joints are examined" */
const HELD = String.raw`(?<=\b(?:for|tests? (?:(?:shall|must|should|will) )?lasts?|hold|held|kept|maintained|during|hold(?:ing)? time)(?:\s+(?:is|shall be))?\s+${AT_LEAST})${TIME}(?!['’]?\s+(?:notice|advance))`
/** "Hydrotest: 1.43 x PS, 30 minutes" */
const LASTING = String.raw`(?<!\b(?:after|before|every|each|per|pause of|within|more than|exceed\w*|up to|notice(?: of)?)\s+)${TIME}(?!['’]?\s+(?:\w+\s+)?(?:notice|in advance|ahead|earlier|after|before|prior|intervals?)\b)`

/** When a welder's qualification ends: after a pause, by its own term, or counted from his last weld. */
const PAUSE = String.raw`continuity|\bnot (?:been )?(?:welded|used|engaged|employed|worked)|do(?:es)? not weld\b|stop(?:s|ped)? welding|\bnot weld\b.*unless|interrupt|inactiv|break in work|away from welding|absent|without (?:welding|using)|re-?qualif|engaged (?:in welding|on the process)`
const END_OF_TEST = String.raw`(?:qualifications?|certificates?|approvals?)\b.{0,80}\b(?:valid|renew|expire|lapse|confirm|prolong|signed (?:\w+ ){0,4}(?:every|each))`
const LAST_WELDED = String.raw`\bweld(?:ing|ed)\b.{0,50}\b(?:previous|preceding|last|past)\b`

/** What a rate is compared with. */
const LIMIT =
  'exceeds?|above|beyond|greater than|higher than|more than|over|limited to|below|within|under|maximum|is|be|of|reach(?:es)?'
const DAYS = String.raw`\d{1,3}\s*(?:\w+\s+)?(?:days|weeks?|months?)\b`
const UNTIL = String.raw`(?:(?:within|later than|at the latest|up to|maximum of|due)\s+(${DAYS})|\b(${DAYS})\s+(?:after|of|at the latest)\b)`

export const RULES: readonly Rule[] = [
  {
    at: 'continuity',
    forms: [
      [
        new RegExp(`^(?=.*(?:\\bweld|continuity)).*(?:${[PAUSE, END_OF_TEST, LAST_WELDED].join('|')})`, 'i'),
        /(?<!\b(?:kept|retained|stored|archived|filed)\s(?:\w+\s){0,3}for\s(?:\w+\s){0,3})\b(\d{1,2})[\s-]*(?:calendar\s+)?months?\b/gi,
      ],
    ],
  },
  {
    at: 'repair',
    forms: [
      [
        /\b(?:repair|reject(?:ion)?|defect|error|fail(?:ure)?) rates?\b|\b(?:rate|index|percentage) of (?:reject|repair|defect)/i,
        new RegExp(String.raw`\b(?:rates?|index|percentage)\b[^.]*?\b(?:${LIMIT})\s+(\d+(?:\.\d+)?)\s*%`, 'gi'),
      ],
      // "If more than 3% of a welder's radiographed welds are rejected, …"
      [
        /^(?=.*\bwelder).*(?:reject|repair|fail|error)/i,
        /(?:more than|over|above|beyond|exceeds?)\s+(?:an?\s+)?(\d+(?:\.\d+)?)\s*%(?!\s+of\s+(?:the\s+|its\s+)?(?:\w+\s+)?(?:wall|thickness|length|section|circumference)\b)/gi,
      ],
    ],
  },
  {
    at: 'retention',
    forms: [
      [
        /retain|retention|^(?=.*\b(?:records?|recordings|dossiers?|radiographs|films?|documents|documentation|reports|certificates|files?|cop(?:y|ies))\b).*\b(?:keeps?|kept|stored?|archived?|preserved?|(?<!ha(?:ve|s|d) )held|maintain(?:ed)?)\b/i,
        /\b(\d{1,2})\s*years?\b/gi,
      ],
    ],
  },
  {
    at: 'findings',
    forms: [[/^(?=.*audit).*(?:finding|observation)/i, /within\s+(\d{1,3})\s*(?:calendar\s+)?days\b/gi]],
  },
  {
    at: 'hydro',
    forms: [
      // "At 1.5 times and slurry lines at 1.25 times the design pressure"
      [new RegExp(String.raw`${FACTOR}\s+(?:of\s+)?(?:${PRESSURE})`, 'i'), new RegExp(FACTOR, 'gi')],
      // "Design pressure x 1.5"
      [/test/i, /(?:pressure|\bDP|\bPS)\s*[x×]\s*(\d(?:[.,]\d{1,3})?)/gi],
      [/pressure/i, new RegExp(String.raw`(1\d\d)\s*%\s+of\s+(?:${PRESSURE})`, 'gi')],
    ],
  },
  {
    at: 'hold',
    forms: [
      [
        new RegExp(
          `^(?!.*(?:${IS_ON_NOTICE.source}|(?<!hydrostatic |hydraulic )(?:leak|tight\\w*) test))(?=.*(?:(?:pressure|strength) test|test pressure|hydro(?!gen|carbon)|hydraulic))`,
          'i',
        ),
        new RegExp(`${HELD}|${LASTING}`, 'gi'),
      ],
      [/pressure|test|hold(?:ing)? time/i, new RegExp(HELD, 'gi')],
    ],
  },
  {
    at: 'calibration',
    forms: [
      [
        /^(?=.*\b(?:gauges?|manometers?|recorders?|(?:dead ?weight )?testers?|measuring)\b).*(?:calibrat|certificate)/i,
        /\b(\d{1,2}\s*(?:calendar\s+)?(?:months?|year))\b/gi,
      ],
      [/calibrated within/i, /\b(\d{1,2}\s*months)\b/gi],
    ],
  },
  {
    at: 'turnover',
    forms: [
      // "Each test package within 3 days and the complete job book within 30 days"
      [TURNOVER_PACKAGE, new RegExp(`(?:${TURNOVER_PACKAGE.source})[^.;]*?${UNTIL}`, 'gi')],
      [
        new RegExp(`^(?!.*\\b(?:payment|paid|invoice))(?=.*(?:${TURNOVER_PACKAGE.source}))`, 'i'),
        new RegExp(UNTIL, 'gi'),
      ],
    ],
    inDays: true,
  },
]
