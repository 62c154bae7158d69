// Tells a form on which a welder did not pass his test. It has the same ranges as any other.
import { resultInEnglish } from '../../../trade/result-words.ts'
import { resultInWords } from '../nde/results.ts'
import { cols } from './lines.ts'
import { ticked } from './tick-boxes.ts'

/** What is examined of a coupon, and how the form names the outcome. */
const EXAMINED =
  /\b(?:visu[ae]l\w*|radiogra\w*|x-?ray|[rvu]t|ultrasonic|bends?|side|face|root|fracture|macro\w*|nick|tensile|results?|status|test|examination|evaluation|conclusion|ergebnis|[\wü]*pr[uü]fung|r[eé]sultat|essais?|resultado|ensayo|esito|wynik|badanie)\b/i
const FAILED =
  /\b(?:rej(?:ect(?:ed)?)?|fail(?:ed)?|un(?:acceptable|sat(?:isfactory)?)|ng|nok|(?:not|non)[ -](?:accept(?:ed|able)?|satisfactory|pass(?:ed)?|ok|conforming)|(?:did|does) not (?:pass|meet|comply|conform|satisfy))\b/i
const PASSED = /(?<!un|no[nt][ -])\b(?:acc(?:ept(?:ed|able)?)?|pass(?:ed)?|satisfactory|qualified)\b/i
const DISQUALIFIED =
  /\bdisqualified\b|\b(?:is|was|result|status|test)\W+(?:hereby )?not qualified\b|☒ ?not qualified\b|\bnot qualified ?☒|\b(?:did|does) not qualify\b|\bfailed to qualify\b/i
/** "Qualified ☒ No", and a test that has not ended. */
const NOT_YET =
  /^(?:welder )?qualified\W+no$|^(?:test )?(?:result|status)\W+(?:testing|re-?test(?: is)?(?: required| needed)?)$/i
/** The last word on a test that was made again. */
const RETESTED = /\bre-?tests?\b.*\b(?:accept|pass|satisf)/i

/** The words that say so; empty where the test was passed, or the form does not tell. */
export function failureIn(lines: readonly string[]): string {
  if (lines.some(line => RETESTED.test(line))) return ''
  const failure = lines.map(failureOn).find(Boolean) || lines.find(line => failureOn(resultInEnglish(line))) || ''
  return failure.replace(/☒ */g, '')
}

function failureOn(line: string): string {
  const text = ticked(line).trim()
  if (NOT_YET.test(text)) return text
  const cells = cols(text)
  const failed = cells.findIndex(cell => cell.length <= 60 && (DISQUALIFIED.test(cell) || FAILED.test(cell)))
  const [before = '', cell = '', next = ''] = [cells[failed - 1], cells[failed], cells[failed + 1]]
  if (!cell) return ''
  // Both words are printed, for one to be struck out or marked: "Qualified   Disqualified _X_".
  const isMarked = /(?:disqualified|reject\w*|fail\w*|unacceptable)[\W_]{0,4}x(?![a-z])/i.test(`${cell} ${next}`)
  // "Visual: Acceptable   RT: Unacceptable" are two tests, "Test passed   Test failed" is one.
  const examined = (text: string) => EXAMINED.exec(text)?.[0].toLowerCase()
  const isOther = (text: string) => examined(cell) && examined(text) && examined(text) !== examined(cell)
  const others = [before, next].filter(other => !isOther(other))
  const isChoice = [cell, ...others].some(other => PASSED.test(other)) && !/\d|\bbend\b/i.test(next + before)
  if (isChoice && !isMarked) return ''
  if (DISQUALIFIED.test(cell)) return cell
  const isResult = EXAMINED.test(cells.slice(0, failed + 1).join(' ')) && resultInWords(cell) === 'Reject'
  return isResult ? [before, cell].filter(Boolean).join(' ') : ''
}
