// Reads what a line concludes: a ticked choice, "Result: ☒ Accepted ☐ Rejected", or a word behind its label.
import { withBoxes } from '../choices.ts'
import { resultInWords } from '../results.ts'
import { isTick } from '../ticks.ts'
import { decided, type Verdict, verdictOf } from '../verdicts.ts'

/**
 * The whole label has to fit, so "Final weld result" and "Result of weld 3" pass, while one
 * unknown word in front, as in "Surface result", fails.
 */
const LABEL =
  /^(?:\W*(?:final|overall|test|exam\w*|inspection|film|weld|joint|ndt|nde|report|general) )*(?:results?|disposition|evaluation|interpretation|verdict|conclusions?|assessment|judge?ment|decision|accept\w* ?\/ ?(?:not |un)?(?:acc|rej)\w*|status|requirements?|opinion|qualification)\b(?: (?:of|de|des|der) [^:]{1,20})?\W*$/i

/** "Surface condition: ☒ Acceptable", "☒ Original ☐ Repair" */
const OF_OTHERS =
  /\b(?:surface|film quality|density|iqi|calibration|fit-?up|equipment|temperature|condition|stage|technique|light|couplant|demagn\w*|chart|photo\w*|sketch|before|after pwht|magneti[sz]\w*)\b/i
const OF_STAGE = /[☒☐] *(?:original|orig|initial|new|first|re-?take|repair no\.? ?\d|r ?[12])\b/i

/** "☒ AC ☐ DC" is the current of a yoke. */
const OF_CURRENT = /[☒☐] *(?:[AD]C|HWDC|FWDC)\b.*[☒☐] *(?:[AD]C|HWDC|FWDC|permanent)\b/i

/** In English; a wide gap parts the cells. */
export function conclusionIn(text: string, above = ''): Verdict {
  const boxed = withBoxes(text)
  // A line with boxes is judged by its boxes alone: where they give no verdict, the labels below
  // are not tried.
  if (/[☒☐]/.test(boxed)) return chosenIn(boxed)
  const cells = text.split(/\s{3,}/)
  for (const [at, cell] of cells.entries()) {
    // A cell without a colon is itself taken as the label, and its value is then looked for in the
    // next cell.
    const [label = '', value = ''] = /^([^:]{3,60}?) ?: ?(.*)$/.exec(cell)?.slice(1) ?? [cell, '']
    if (!LABEL.test(label)) continue
    // "Result:   X   Accepted   Not accepted"
    const [first = '', second = '', third = '', more] = cells.slice(at + 1)
    // The mark goes with the word next to it: the first word in "X   Accepted   Not accepted", the
    // second in "Accepted   Not accepted   X". The ticked word is put first in the pair.
    const chosen = isTick(first) ? [second, third] : isTick(third) ? [second, first] : []
    if (!value && !more && chosen.length > 0) {
      const [ticked, other] = chosen.map(said => decided(verdictOf(said)))
      if (ticked && other && ticked !== other) return ticked
    }
    // "Result   OK   OK   NOT OK" of several welds
    if (
      new Set(
        cells
          .slice(at + 1)
          .map(one => decided(verdictOf(one)))
          .filter(Boolean),
      ).size > 1
    )
      return ''
    const said = value || cells[at + 1] || ''
    const verdicts = [said.length < 80 ? verdictOf(said) : '', resultInWords(said.split(/\. /)[0])]
    const verdict = verdicts.find(one => /Accept|Reject|Retake/.test(one))
    // This returns at the first label with a verdict, even when a word for an earlier examination
    // turns its reject into nothing; later labels are then not read.
    if (verdict) return verdict === 'Reject' && EARLIER.test(text) ? '' : verdict
  }
  // "Acceptable? No, crack 12 mm", but "Accepted: No. 12"
  const [, answer = ''] =
    /\b(?:accept(?:ed|able)|conforms|complies)\b ?[:?] ?(yes|no)(?![.\w]| (?:\w+ ){0,2}(?:ind|def|disc|yes|no))/i.exec(
      text,
    ) ?? []
  // "Acceptable: Yes   No" has both words printed and neither chosen, so a "No" right behind the
  // "Yes" leaves it open.
  if (answer)
    return /^yes/i.test(answer) ? (/^\W*(?: {2,})?no\b/i.test(text.split(answer)[1] ?? '') ? '' : 'Accept') : 'Reject'
  const isAlone = cells.length === 1 && text.length < 40
  // Not the "V." of an office's name below "Report"
  const inShort = /^\S+(?: \S+){0,2}$/.test(text.trim()) ? verdictOf(text) : resultInWords(text)
  if (isAlone && LABEL.test(above.trim())) return decided(inShort)
  // With no label above, a short line counts only if it is nothing but the word, as "Not
  // acceptable".
  return isAlone && /^\W*(?:(?:not |un)?accept(?:ed|able)?|rejected?)\W*$/i.test(text) ? decided(verdictOf(text)) : ''
}

const EARLIER = /\b(?:previous|original|earlier|initial|first|after repair)\b/i

function chosenIn(boxed: string): Verdict {
  // Of a cell of its own the boxes have no question.
  const asked = boxed
    .split(/[☒☐]/)[0]!
    .split(/\s{3,}/)
    .at(-1)!
  // Only the cell right before the first box is the question: "Density 2.5   Result: ☒ Accept" is
  // still read, "Film quality: ☒ Acceptable" is not.
  if (OF_STAGE.test(boxed) || OF_CURRENT.test(boxed) || OF_OTHERS.test(asked)) return ''
  // "Accept ☒   Reject ☐   Ferrite: 0.2 %"
  const cells = boxed.split(/\s{3,}/).filter(cell => /[☒☐]/.test(cell))
  // Which side the words stand on has to be settled first: with the boxes taken as standing in
  // front, "Accept ☒   Reject ☐" would tick "Reject".
  const isBehind =
    !/^\W*[☒☐]/.test(boxed) && (/[☒☐]\W*$/.test(boxed) || cells.every(cell => /^\p{L}[^☒☐]*[☒☐]$/u.test(cell)))
  const choices = Array.from(
    boxed.matchAll(isBehind ? /(?<said>[^☒☐]+)(?<box>[☒☐])/g : /(?<box>[☒☐])(?<said>[^☒☐]*)/g),
    ({ groups }) => ({
      isTicked: groups!.box === '☒',
      said: groups!.said!.trim().split(/ {3,}/)[0]!.split(':').at(-1)!.trim(),
    }),
  )
  // "Yes" means accept only where the question itself reads as an accept.
  const isAnswer = choices.some(({ said }) => /^yes\b/i.test(said)) && resultInWords(asked) === 'Accept'
  if (isAnswer) {
    const [yes, no] = [/^yes\b/i, /^no\b/i].map(word =>
      choices.some(({ isTicked, said }) => isTicked && word.test(said)),
    )
    // Both ticked or neither ticked is no answer.
    return yes === no ? '' : yes ? 'Accept' : 'Reject'
  }
  const areResults = choices.some(({ said }) => /Accept|Reject/.test(decided(verdictOf(said))) && said.length < 40)
  const ticked = choices.filter(({ isTicked }) => isTicked).map(({ said }) => decided(verdictOf(said)))
  // Every tick counts here, also one beside a word that is no result, so a second tick leaves the
  // line without a verdict.
  return areResults && ticked.length === 1 ? ticked[0]! : ''
}

/** This is the examination of a repair. */
export const isOfRepair = (text: string): boolean => {
  const boxed = withBoxes(text)
  // A ticked repair counts only beside a box left empty, which shows that there was a choice.
  if (/[☒☐]/.test(boxed))
    return (
      /☒ *(?:after repair|(?:re-?examination|re-?test)|repair(?: weld)?(?: ?(?:no|#|R)?\.? ?\d)?|R ?[1-3])\b/i.test(
        boxed,
      ) && /☐/.test(boxed)
    )
  return /\b(?:re-?examination|re-?test|re-?inspection) (?:of|after) (?:the )?repair|\bafter repair\b(?! (?:to be|must))|\brepaired area\b|\bR1\b|\(repair ?[1-3]\)|\b(?:first|1st|second|2nd) repair\b/i.test(
    text,
  )
}
