// Takes values from behind their labels in report text: "Report No.: RT-1023", "Technician  John Smith".
import type { Day } from '../../base/kernel/common/records.ts'
import { dateLike, toISO } from './dates.ts'

/** Letters, digits and the marks inside a document number; a point or hyphen at its end belongs to the sentence. */
const WORD = /[a-z0-9](?:[\w./-]*\w)?/i

/** A word right after the label with a digit in it: without one it is a remark or the next label, not a number. */
export const NUMBERED =
  /^(?=[^\s\d]*\d)[\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}\d](?:[\w\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}./-]*[\w\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}])?/iu

/** One to four capitalised words, "J. van der Berg". Two blanks end a name: what follows stands in the next column. */
export const PERSON =
  /\p{Lu}[\p{L}.'’-]+(?: (?:(?:van|von|de|den|der|da|di|du|la|le|al|el|bin|ten|ter) ){0,2}\p{Lu}[\p{L}.'’-]+){0,3}/u

/** Column headings and empty fields that stand where a value should. */
const NO_VALUE = /^(?:no|number|date|n\/?a|(?:name|signature|signed|level|stamp|company)(?: .*)?)$/i

/** The lines of a text without trailing blanks; blank lines are left out. */
export const lines = (text: unknown): string[] =>
  String(text ?? '')
    .split('\n')
    .map(line => line.trimEnd())
    .filter(line => line !== '')

/** The value after the label, from the first line that has one; empty when none has. */
export function labelled(text: unknown, label: RegExp, value: RegExp = WORD): string {
  for (const line of lines(text)) {
    const rest = afterLabel(line, label)
    const found = rest === null ? null : value.exec(rest)
    if (!rest || !found) continue
    const isNextLabel = /^\s*:/.test(rest.slice(found.index + found[0].length))
    const answer = found[0].trim()
    if (answer && !isNextLabel && !NO_VALUE.test(answer.replace(/\.$/, ''))) return answer
  }
  return ''
}

/**
 * The first date after the label. When that date is there but cannot be read (13/13/2026),
 * the answer is empty: the next date on the page is another one's.
 */
export const labelledDate = (text: unknown, label: RegExp): Day => labelledDates(text, label)[0] ?? ''

/** From each line that has the label with a date; empty for one that cannot be read. */
export const labelledDates = (text: unknown, label: RegExp): Day[] =>
  lines(text).flatMap(line => {
    const rest = afterLabel(line, label)
    const date = rest === null ? '' : dateLike(rest)
    return date ? [toISO(date)] : []
  })

/** "Report No. 报告编号": the label again, for those who read no English. Some fonts do not tell their letters. */
export const OTHER_SCRIPT =
  /^[\s/(.:]*[\p{Script=Arabic}\p{Script=Han}\p{Script=Hangul}\p{Script=Hiragana}\p{Script=Katakana}\p{Cc}\p{Co}][\p{Script=Arabic}\p{Script=Han}\p{Script=Hangul}\p{Script=Hiragana}\p{Script=Katakana}\p{Cc}\p{Co}\s/)]*/u

/** What follows the label on its line, past the colon or points between them; null without the label. */
function afterLabel(line: string, label: RegExp): string | null {
  const found = label.exec(line)
  return (
    found &&
    line
      .slice(found.index + found[0].length)
      .replace(OTHER_SCRIPT, '')
      .replace(/^[\s:#.-]+/, '')
  )
}

/** A person's name without the level, method or certificate written after it. */
export const cleanName = (name: unknown): string =>
  String(name ?? '')
    .replace(/,?\s(?:(?:Level|Lvl|SNT|ASNT|I{1,3}|RT|UT|MT|PT|VT|CWI)\b|Cert).*$/s, '')
    .trim()
