// Reads what is to be done with a nonconforming item. A form prints all dispositions, and the wrong one
// puts a bad weld into service: without a tick or a plain word the answer is empty.
import { type Choices, checkBoxes, choiceIn, isUnmarkedPrint } from './choices.ts'
import { clean } from './lines.ts'

export type Disposition = 'Rework' | 'Repair' | 'Use as is' | 'Reject / replace'

const DISPOSITIONS: Choices<Disposition> = [
  [
    'Use as is',
    /(?:used?|accept(?:ed)?)[\s-]*as[\s-]*is|accept(?:ed)? (?:under|by|on|with) concession|usar como est\w*/,
  ],
  ['Reject / replace', /(?:reject|scrap|replace)\w*/],
  ['Repair', /(?:repai?r|ripara)\w*/],
  ['Rework', /(?:re-?work|retraba|nacharbeit)\w*/],
]

/** "Use as is – rejected by the client; repair" */
const TURNED_DOWN =
  /\b(?:use|accept)[\s-]*as[\s-]*is\b[^.;\n]{0,30}\b(?:(?:rejected|refused|declined|denied)(?! to)|turned down|not (?:accept|approv|agree|permit|allow)\w*)/gi

/** The disposition that a form's field states. */
export function dispositionOf(text: unknown): Disposition | '' {
  const { found, ticked, written } = checkBoxes(String(text ?? '').replace(TURNED_DOWN, ''), DISPOSITIONS)
  for (const option of ticked) {
    const disposition = statedIn(option)
    if (disposition) return disposition
  }
  if ((found && !ticked.length) || isUnmarkedPrint(written, DISPOSITIONS)) return ''
  return statedIn(written)
}

/** The opening words state the disposition; what follows tells how it is done: "Repair weld and replace gasket". */
function statedIn(text: string): Disposition | '' {
  const sentence = text.split(/\s[-–—]|[–—:.;\n]/, 1)[0] ?? ''
  const opening = sentence.trim().split(/\s+/, 3).join(' ')
  return choiceIn(opening, DISPOSITIONS) || choiceIn(sentence, DISPOSITIONS) || choiceIn(text, DISPOSITIONS)
}

/** What the field says besides the disposition itself: the procedure to follow, or an option of the form's own. */
export function dispositionNote(text: string): string {
  const { ticked, written } = checkBoxes(text, DISPOSITIONS)
  return clean([...ticked, written].map(withoutDisposition).join('\n'))
}

const withoutDisposition = (text: string): string =>
  text.replace(
    /^(?:re-?work|repair|(?:use|accept)[\s-]*as[\s-]*is|reject(?:\s*\/\s*(?:scrap|replace))?)(?:\s*[-–—:]|(?=\s*(?:\n|$))|(?=\sper\s))/i,
    '',
  )
