// Weighs what stands beside a result: "Reject" and "RS - light leak" is about the film, "Accept" and "film 2 to follow"
// leaves the weld open, and "Accept" and "1st repair" is of a repaired one.
import { wordsInEnglish } from '../other-languages.ts'
import { asksForMore, tellsOfMadeRepair } from '../repairs.ts'
import { saidOf } from '../text/said.ts'
import { type Verdict, verdictOf } from '../verdicts.ts'

export interface Beside {
  remarks: readonly string[]
  hasResults: boolean
  /** Its row tells of a repair. */
  isOfRepair: boolean
  /** The number of the weld does. */
  isNumbered: boolean
}

export function withRemarks(stated: Verdict, { remarks, hasResults, isOfRepair, isNumbered }: Beside): Verdict {
  const each = remarks.map(remark =>
    wordsInEnglish(remark).replace(TESTED_AGAIN, 'after repair. ').replace(EARLIER, '').replace(AFTER, 'after repair'),
  )
  const all = each.join('; ')
  const said = saidOf(all.replace(AFTER_REPORT, ' ').replace(OF_REPAIR, ' '))
  if (stated === '') {
    if (said !== 'Reject' && [all, ...each].some(text => verdictOf(text) === 'Retake')) return 'Retake'
    if (said === 'Reject' && isOfFilm(all)) return 'Retake'
    return said === 'Reject' || !hasResults ? said : ''
  }
  // Not the size, "88.9 x 5.6"
  const inWords = each.filter(remark => /\p{L}{2}/u.test(remark)).join('; ')
  if (stated === 'Reject') return isOfFilm(inWords) && !DEFECT.test(all) ? 'Retake' : stated
  if (stated === 'Unclear') {
    // "Recordable indications – see 2 below": the list of indications judges them.
    if (each.some(tellsOfList)) return ''
    if (DEFECT.test(all) || REJECTS.test(all)) return said === 'Reject' ? said : stated
    return verdictOf(all) === 'Retake' ? 'Retake' : stated
  }
  if (stated !== 'Accept') return stated
  if (TO_FOLLOW.test(all) || FILM_AGAIN.test(all)) return 'Unclear'
  const wasRepaired =
    isOfRepair ||
    /\bR[1-3]\b(?!\.\d)/.test(all) ||
    OF_REPAIR.test(all) ||
    AFTER_REPORT.test(all) ||
    (each.some(tellsOfMadeRepair) && !asksForMore(all))
  if (said === 'Reject' && !((isOfRepair || isNumbered) && !asksForMore(all))) return 'Unclear'
  // Its films are taken together before it counts as repaired.
  if (isNumbered) return stated
  return wasRepaired ? 'Repaired - Accept' : stated
}

export const tellsOfList = (text: string): boolean =>
  /(?:^|[ ,;–-])(?:see|se|siehe|voir|ver|vedi|zie|viz|patrz) (?:(?:(?:no|ind|item)\.? ?)?\S{1,3}(?: below)?|(?:the )?(?:list|table|details|indications?)\b.*|below|overleaf)$/i.test(
    text,
  )

const REJECTS = /\b(?:not accept(?:ed|able)|unacceptable|rejected)\b/i

/** "1st shot rej. PR-25-20409" */
const EARLIER =
  /\b(?:orig(?:inal(?:ly)?)?|previous(?:ly)?|(?:1st|first|initial) (?:shots?|films?|tests?|exam\w*|results?|x-?rays?))\b\.? (?:was )?rej\w*/gi

/** "Second film to follow", "Hold for client review", but "PT results to follow" is another examination. */
export const TO_FOLLOW =
  /(?<!\bcal\w*\.? )\bdue \d|\bfinal (?:[rumpv]t |nd[et] |exam\w* |test )?(?:tomorrow|later|next|to follow|after|pending|due)\b|\b(?:on hold|hold (?:for|until|pending)|still to (?:do|be done|come)|not (?:yet )?welded|not (?:yet )?finished|(?:can(?:no|['’])t|could not) (?:get|reach|access))\b|[–-] hold$|\b(?:films?|shots?|views?|exposures?|scans?|radiographs?)\b.{0,40}\b(?:to follow|pending|awaited|outstanding|missing|to be re-?(?:sho+t|taken|x-?rayed|radiographed|exposed))\b/i

/** "Film 2 à refaire", "Film 2 wiederholen" */
const FILM_AGAIN =
  /\bfilms? (?:no\.? ?)?[\dA-D](?:[–-][\dA-D])?,? (?:(?:zu |wird )?wiederhol(?:en|t)|à (?:refaire|reprendre)|da (?:ripetere|rifare)|a repetir|opnieuw|overdoen|reshoot|tas om|tages om|tas på nytt|do powtórzenia|opakovat|megismételni)/i

/** "Re-tested after repair: clear", but "to be re-tested after repair"; "Re-weld, failed 5/27" */
const TESTED_AGAIN =
  /(?<!\b(?:be|and|then) )\bre-?(?:test|exam|inspect|sho+t|x-?ray)\w* after (?:the )?repair\b|^re-?weld(?:ed)?,? (?:failed|rejected)(?= (?:on )?\d)/gi

/** "Inspected after repair R1 (UT-15)", "after repair of undercut", but "to be inspected after repair" */
const AFTER =
  /^(?!.*\b(?:to|be|must|shall|will|pending|required|needed|and|then)\b).*\bafter (?:the )?(?:\w+ )?(?:repair|cut[- ]?out)\b[^;.,]*/i

/** "Repair 1", "1st repair", "Repair shot" and "After repair" tell which examination it was; "Repair" alone may ask for one. */
const OF_REPAIR =
  /(?<![\w-] ?)(?:(?:(?:films?|shots?|exposures?|views?|welds?|joints?) )?after (?:the )?(?:(?:\d(?:st|nd|rd|th)|first|second) )?repair(?: ?(?:no\b\.?|#|R)? ?\d)?|(?:\d(?:st|nd|rd|th|\.|[èi]?ère|e|[aoªº°])|first|second|prima) repair|repair (?:shot|x-?ray)|repaired (?:weld|area|joint)(?: only)?|repair (?:of|de|del|du|di|do|da|von|van|wg|zu) (?:\p{L}{1,6}\.? )?\S*\d\S*(?: rej(?:ect(?:ion)?)?)?|repair (?:area |[\d –-]+(?:mm|cm|in\.?|") )?only|repair\.? ?(?:no\b\.?|#|cycle)? ?\d)(?=\s*(?:$|[;:,.()/]|[–-] |(?:\p{L}{1,5}\.? )?\d{1,4}[./-]\d))/iu

/** "Repair, rep. RM-0571/25" and "Reparasjon etter RT-0309" name the report that asked for it. */
const AFTER_REPORT = /\brepair(?:ed)?\b(?=[\s,.]+(?:[\p{L}.-]+ ){0,3}\S*\d{3}).*/iu

/** "RS - light leak": all that is said of the reject is about the film. */
const OF_FILM = new RegExp(
  `^(?=.*\\b(?:rs|re-?\\w+|film)\\b)(?:(?:${[
    'rs|re-?(?:sho+t|take|x-?ray|radiograph|expos)\\w*|films?|light|leaks?|art[ei]facts?|fog\\w*|scratch\\w*|stain\\w*|marks?|crimp\\w*|static',
    'density|iqi|penetrameter|sensitivity|exposure|quality|processing|markers?|location|missing|no|not|visible|shown?|good|poor|low|high|bad|ng|below|above|over|under|out|of|due|to|by|for|and|required',
  ].join('|')})\\b|[\\s,;:./()–-])+$`,
  'i',
)
const isOfFilm = (remarks: string): boolean => OF_FILM.test(remarks)

export const DEFECT =
  /\b(?:crack\w*|poros\w*|slag|inclu\w*|undercut|burn|lack|incomplete|inadequate|fusion|penetration|lo[fp]|i[fp]|concav\w*|repair\w*)\b/i
