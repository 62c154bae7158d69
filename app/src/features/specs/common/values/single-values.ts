// The values that a specification sets once: where it says one again, the last word holds.
import type { KeyValues, SingleValue, SpecRequirement } from '../records.ts'
import { isOfOtherWork, standsUnderPressureTest } from '../text/pressure-tests.ts'
import { sentences } from '../text/sentences.ts'
import { TURNOVER_PACKAGE } from '../text/turnover.ts'
import { plainNumbers } from './numbers.ts'

interface Rule {
  at: SingleValue
  /** What a sentence is about, and where its number stands then. */
  forms: readonly (readonly [about: RegExp, value: RegExp])[]
  set: (values: KeyValues, value: number) => void
  /** A month, too, is told in days. */
  inDays?: true
}

const PRESSURE = String.raw`(?:(?:the|its)\s+)?(?:system['’]?s?\s+|line['’]?s?\s+|specified\s+|internal\s+)?(?:maximum\s+)?(?:allowable\s+)?(?:design|working|operating)(?:\s+(?:working|operating))?\s+pressure|(?:(?:the|its)\s+)?maximum\s+allowable\s+pressure|(?:the\s+)?(?:MA?OP|DP|PS)\b|(?:the\s+)?MAWP\b`

const RULES: readonly Rule[] = [
  {
    at: 'continuity',
    forms: [
      [
        /continuity|ha(?:s|ve) not (?:welded|used)|do(?:es)? not weld\b|stop(?:s|ped)? welding|may not weld\b.*unless within|not welded with|re-?qualif|engaged (?:in welding|on the process)|welders?['’]?s?\b.{0,60}\b(?:qualifications?|certificates?)\b.{0,80}\b(?:valid|renew|expire|lapse|confirm)/i,
        /\b(\d{1,2})[\s-]*(?:calendar\s+)?months?\b/i,
      ],
    ],
    set: (values, months) => {
      values.continuityMonths = months
    },
  },
  {
    at: 'repair',
    forms: [
      [
        /(?:repair|reject(?:ion)?|defect) rate/i,
        /(?:repair|reject(?:ion)?|defect) rate[^.]*?(?:exceeds?|exceeding|above|greater than|higher than|more than|over|limited to|below|within|under|maximum|\bis|\bbe|\bof)\s+(\d+(?:\.\d+)?)\s*%/i,
      ],
      [
        /\brate of/i,
        /\brate of (?:reject|repair|defect)[^.]*?(?:exceeds?|above|below|more than|over)\s+(\d+(?:\.\d+)?)\s*%/i,
      ],
      [/\bwelder/i, /more than\s+(\d+(?:\.\d+)?)\s*%\s+repairs?\b/i],
      [/\bwelder/i, /\brejects? (?:above|over|of more than)\s+(\d+(?:\.\d+)?)\s*%/i],
      // "If more than 3% of a welder's radiographed welds are rejected, …"
      [
        /\bwelder/i,
        /(?:more than|over|exceeds?)\s+(\d+(?:\.\d+)?)\s*%\s+of\s[^.;]*\b(?:welds|joints)\b[^.;]*\b(?:reject|repair)/i,
      ],
    ],
    set: (values, percent) => {
      values.repairLimit = percent
    },
  },
  {
    at: 'retention',
    forms: [
      [
        /retain|retention|^(?=.*\b(?:records?|radiographs|films?|documents|documentation|reports|certificates|files|cop(?:y|ies))\b).*\b(?:ke(?:ep|pt)|stored?|archived?|preserved?|(?<!ha(?:ve|s|d) )held|maintain(?:ed)?)\b/i,
        /\b(\d{1,2})\s*years?\b/i,
      ],
    ],
    set: (values, years) => {
      values.retentionYears = years
    },
  },
  {
    at: 'findings',
    forms: [[/^(?=.*audit).*(?:finding|observation)/i, /within\s+(\d{1,3})\s*(?:calendar\s+)?days\b/i]],
    set: (values, days) => {
      values.findingCloseDays = days
    },
  },
  {
    at: 'hydro',
    forms: [
      [
        /pressure|test/i,
        new RegExp(`(?<!\\d)(\\d(?:[.,]\\d{1,3})?)\\s*(?:times|x|×)\\s+(?:of\\s+)?(?:${PRESSURE})`, 'i'),
      ],
    ],
    set: (values, factor) => {
      values.hydro.factor = factor
    },
  },
  {
    at: 'hydro',
    forms: [[/test/i, new RegExp(`(1\\d\\d)\\s*%\\s+of\\s+(?:${PRESSURE})`, 'i')]],
    set: (values, percent) => {
      values.hydro.factor = percent / 100
    },
  },
  {
    at: 'hold',
    forms: [
      [
        /pressure|test|hold(?:ing)? time/i,
        /\b(?:(?:held|hold|kept|maintain(?:ed)?)(?:\s+\w+){0,6}?|pressure|duration|period|(?:hold(?:ing)?|test) time)\s+(?:for|during|of|is|shall be)\s+(?:(?:a|at|not|no|minimum|min\.|least|less|than|of|period|duration)\s+)*(\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)(?!['’]?\s+(?:notice|advance))/i,
      ],
      [
        /^(?!.*\b(?:notic|notif|advance))(?=.*(?:hydro(?!gen|carbon)|test pressure|pressure test|test(?:ed)? (?:to|at)\b))/i,
        /(?:\bfor|\bhold|duration(?:(?:\s\w+){0,4}?\s(?:is|be|of)|:))\s+(?:(?:a|at|not|no|minimum|least|less|than|of)\s+)*(\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)(?!\s(?:before|after|prior))/i,
      ],
      // "Held 30 minutes", "test time min. 30 min", "during 1 hour"
      [
        /pressure|test/i,
        /\b(?:held|kept|maintained|test time:?|during)\s+(?:(?:at|least|a|minimum|min\.|of|about)\s+)*(\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)/i,
      ],
      // "Hydrotest: 1.43 x PS, 30 minutes"; "2 hours minimum"
      [
        /^(?!.*\b(?:notic|notif|advance))(?=.*(?:hydro(?!gen|carbon)|pressure test))/i,
        /(?:pressure|PS|MAWP|MA?OP|%[^,;.]{0,40}),\s+(?:for )?(\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)/i,
      ],
      [/hydro(?!gen|carbon)|test/i, /\b(\d{1,3}\s*(?:minutes?|min|hours?|hrs?))\.?\s+hold\b/i],
      // "Held until all joints are examined, but not less than 1 hour"
      [
        /pressure|test/i,
        /\b(?:held|kept|maintained)\b[^.;]*?(?:and|but) not less than (\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)/i,
      ],
    ],
    set: (values, minutes) => {
      values.hydro.holdMinutes = minutes
    },
  },
  {
    at: 'calibration',
    forms: [
      [/calibrated/i, /calibrated within\s+(?:the\s+(?:last|previous|preceding)\s+)?(\d{1,2})\s*months/i],
      [
        /^(?=.*\b(?:gauges?|recorders?|measuring)\b).*calibrat/i,
        /(?:every|calibrated (?:less than|at most)|not (?:older|more) than|not exceed(?:ing)?|in the (?:last|previous|preceding))\s+(\d{1,2}\s*(?:months|year))/i,
      ],
    ],
    set: (values, months) => {
      values.calibrationMonths = months
    },
  },
  {
    at: 'turnover',
    forms: [
      // "Each test package within 3 days and the complete job book within 30 days"
      [
        TURNOVER_PACKAGE,
        new RegExp(
          String.raw`(?:${TURNOVER_PACKAGE.source})[^.;]*?(?:within|later than|at the latest)\s+(\d{1,3}\s*(?:\w+\s+)?(?:days|weeks?|months?)\b)`,
          'i',
        ),
      ],
      [
        TURNOVER_PACKAGE,
        /(?:within|later than|at the latest|up to|maximum of)\s+(\d{1,3}\s*(?:\w+\s+)?(?:days|weeks?|months?)\b)/i,
      ],
      [TURNOVER_PACKAGE, /\b(\d{1,3}\s*(?:\w+\s+)?(?:days|weeks?|months?))\s+after\b/i],
    ],
    inDays: true,
    set: (values, days) => {
      values.turnoverDays = days
    },
  },
]

const writtenIn = ({ forms }: Rule, plain: string): string | undefined =>
  forms.map(([about, value]) => (about.test(plain) ? value.exec(plain)?.[1] : undefined)).find(Boolean)

export const setsSingleValue = (text: string): boolean => {
  const plain = plainNumbers(text)
  return RULES.some(rule => writtenIn(rule, plain) !== undefined)
}

export function readSingleValues(values: KeyValues, req: SpecRequirement): void {
  const { text, para, clause } = req
  const above = para.slice(0, Math.max(0, para.indexOf(text)))
  // "It shall be held for 30 minutes": the sentence before says what.
  const before = /^(?:It|Duration)\b/.test(text) ? (sentences(above).at(-1) ?? '') : ''
  const plain = plainNumbers(`${before} ${text}`.trim())
  for (const rule of RULES) {
    const { at, set, inDays } = rule
    const isOnTest = at === 'hydro' || at === 'hold'
    // "Duration: 4 hours", under "HYDROSTATIC TEST"
    if (isOnTest && isOfOtherWork(plain)) continue
    const whole = isOnTest && standsUnderPressureTest(req) ? `Pressure test: ${plain}` : plain
    const written = writtenIn(rule, whole)
    if (!written || (isOnTest && isPneumatic(above + text))) continue
    const unit = inDays && /month/i.test(written) ? 30 : inUnit(written)
    set(values, Number.parseFloat(written.replace(',', '.')) * unit)
    values.at[at] = clause
  }
}

/** Minutes of an hour, days of a week, months of a year. */
const inUnit = (written: string): number =>
  /week/i.test(written) ? 7 : /year/i.test(written) ? 12 : /hour|hr/i.test(written) ? 60 : 1

/** A pneumatic test has a lower factor. Which test a sentence is about, its paragraph may have said before it. */
const isPneumatic = (text: string): boolean =>
  /(?:pneumatic|nitrogen|with air|compressed air|\bair test)(?!.*hydro)/i.test(text)
