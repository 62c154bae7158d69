// The values that a specification sets once: where it says one again, the last word holds.
import type { KeyValues, SingleValue, SpecRequirement } from '../records.ts'
import { plainNumbers } from './numbers.ts'

/**
 * One kind of value to look for. The number comes from the first capture group of value, so its
 * other groups must not capture. Neither pattern may carry the g flag: the rules are shared by all
 * calls, and lastIndex would carry over from one text to the next.
 */
interface Rule {
  at: SingleValue
  /** The sentence is about it… */
  about: RegExp
  /** …and this is the number. */
  value: RegExp
  set: (values: KeyValues, value: number) => void
}

/**
 * It has alternatives at its top level, so a pattern that uses it must wrap it in a group, as both
 * hydro rules do.
 */
const PRESSURE = String.raw`(?:the\s+)?(?:system['’]?s?\s+|line['’]?s?\s+|specified\s+|internal\s+)?(?:maximum\s+)?(?:allowable\s+)?(?:design|working|operating)(?:\s+(?:working|operating))?\s+pressure|(?:the\s+)?MA?OP\b|(?:the\s+)?MAWP\b`

/**
 * The order counts where two rules share a key: if both match one sentence, the lower one
 * overwrites the value.
 */
const RULES: readonly Rule[] = [
  {
    at: 'continuity',
    about:
      /continuity|ha(?:s|ve) not (?:welded|used)|not welded with|requalif|engaged in welding|welders?['’]?s?\b.{0,60}\bqualifications?\b.{0,80}\b(?:valid|renew|expire|lapse)/i,
    value: /\b(\d{1,2})\s*(?:calendar\s+)?months?\b/i,
    set: (values, months) => {
      values.continuityMonths = months
    },
  },
  {
    at: 'repair',
    about: /(?:repair|reject(?:ion)?) rate/i,
    value:
      /(?:repair|reject(?:ion)?) rate[^.]*?(?:exceeds?|exceeding|above|greater than|more than|over|limited to|below|within|under|\bis|\bof)\s+(\d+(?:\.\d+)?)\s*%/i,
    set: (values, percent) => {
      values.repairLimit = percent
    },
  },
  {
    at: 'retention',
    about: /retain|retention|\b(?:ke(?:ep|pt)|stored?|archived?|maintain(?:ed)?)\b.{0,120}\byears/i,
    value: /\b(\d{1,2})\s*years?\b/i,
    set: (values, years) => {
      values.retentionYears = years
    },
  },
  {
    at: 'findings',
    about: /^(?=.*audit).*(?:finding|observation)/i,
    value: /within\s+(\d{1,3})\s*(?:calendar\s+)?days\b/i,
    set: (values, days) => {
      values.findingCloseDays = days
    },
  },
  {
    at: 'hydro',
    about: /pressure|test/i,
    value: new RegExp(`(?<!\\d)(\\d(?:\\.\\d{1,3})?)\\s*(?:times|x|×)\\s+(?:${PRESSURE})`, 'i'),
    set: (values, factor) => {
      values.hydro.factor = factor
    },
  },
  {
    at: 'hydro',
    about: /test/i,
    value: new RegExp(`(1\\d\\d)\\s*%\\s+of\\s+(?:${PRESSURE})`, 'i'),
    // "150% of the design pressure" is stored as 1.5, the same factor that "1.5 times the design
    // pressure" gives.
    set: (values, percent) => {
      values.hydro.factor = percent / 100
    },
  },
  {
    at: 'hold',
    about: /pressure|test/i,
    value:
      /\b(?:(?:held|hold|maintain(?:ed)?)(?:\s+\w+){0,6}?|pressure|duration|period)\s+(?:for|of|is|shall be)\s+(?:(?:a|at|not|no|minimum|least|less|than|of|period|duration)\s+)*(\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)(?!['’]?\s+(?:notice|advance))/i,
    // The capture includes the unit, so the number arrives here in minutes: "2 hours" as 120.
    set: (values, minutes) => {
      values.hydro.holdMinutes = minutes
    },
  },
  {
    at: 'hold',
    about: /^(?!.*\b(?:notic|notif|advance))(?=.*(?:hydro|test pressure|pressure test|tested (?:to|at)\b))/i,
    value:
      /(?:\bfor|\bhold|duration(?:\s\w+){0,4}?\s(?:is|be|of))\s+(?:(?:a|at|not|no|minimum|least|less|than|of)\s+)*(\d{1,3}\s*(?:minutes?|min|hours?|hrs?)\b)(?!\s(?:before|after|prior))/i,
    set: (values, minutes) => {
      values.hydro.holdMinutes = minutes
    },
  },
  {
    at: 'calibration',
    about: /calibrated/i,
    value: /calibrated within\s+(?:the\s+(?:last|previous|preceding)\s+)?(\d{1,2})\s*months/i,
    set: (values, months) => {
      values.calibrationMonths = months
    },
  },
  {
    at: 'calibration',
    about: /^(?=.*\bgauges?\b).*calibrat/i,
    value: /(?:every|not (?:older|more) than|in the (?:last|previous|preceding))\s+(\d{1,2})\s*months/i,
    set: (values, months) => {
      values.calibrationMonths = months
    },
  },
  {
    at: 'turnover',
    about: /turnover|mechanical completion/i,
    value: /(?:within|later than)\s+(\d{1,3}\s*(?:\w+\s+)?(?:days|weeks?)\b)/i,
    // Weeks have become days by now, while a word such as "working" is dropped: "10 working days"
    // gives 10.
    set: (values, days) => {
      values.turnoverDays = days
    },
  },
]

const writtenIn = ({ about, value }: Rule, plain: string): string | undefined =>
  about.test(plain) ? value.exec(plain)?.[1] : undefined

/**
 * It sees the sentence without its paragraph, so pneumatic tests count here too, though
 * readSingleValues passes over them.
 */
export const setsSingleValue = (text: string): boolean => {
  const plain = plainNumbers(text)
  return RULES.some(rule => writtenIn(rule, plain) !== undefined)
}

/**
 * Changes values in place. Called for one requirement after another, it lets a later match replace
 * both the number and its clause; a text without a match leaves them as they were.
 */
export function readSingleValues(values: KeyValues, { text, para, clause }: SpecRequirement): void {
  const plain = plainNumbers(text)
  for (const rule of RULES) {
    const { at, set } = rule
    const written = writtenIn(rule, plain)
    // The pneumatic check gets the raw text, because it looks for the sentence inside its
    // paragraph; if it isn't found there, the sentence alone decides.
    if (!written || ((at === 'hydro' || at === 'hold') && isPneumatic(text, para))) continue
    // parseFloat stops at the unit, which then picks the multiplier: "2 weeks" gives 14, "4 hrs"
    // 240, "30 min" 30. A bare number stays as it is.
    set(values, Number.parseFloat(written) * (/week/i.test(written) ? 7 : /h/i.test(written) ? 60 : 1))
    values.at[at] = clause
  }
}

/** A pneumatic test has a lower factor. Which test a sentence is about, its paragraph may have said before it. */
const isPneumatic = (text: string, para: string): boolean =>
  /pneumatic(?!.*hydro)/i.test(para.slice(0, Math.max(0, para.indexOf(text))) + text)
