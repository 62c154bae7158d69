// Reads the result of a row: from its columns to be ticked, those that hold a word, and its remarks.
import { tickedChoices } from './choices.ts'
import { asksForMore, isNumberedRepair, isRepairShot, tellsOfMadeRepair } from './repairs.ts'
import { AFTER_REPAIR, hasResults, type ResultColumns } from './result-columns.ts'
import { resultInWords } from './results.ts'
import { isHandTick, isTick, isYes, tickOrCross } from './ticks.ts'
import { isBlank, standing, type Verdict, verdictOf } from './verdicts.ts'

export function verdictOfRow(
  written: readonly string[],
  columns: ResultColumns,
  legend?: ReadonlyMap<string, Verdict>,
): Verdict {
  const cells = columns.isSlashTick ? written.map(cell => (cell === '/' ? '✓' : cell)) : written
  // Under one method, the result of another would stand as its own.
  if (columns.areOfMethods) return 'Unclear'
  const each = columns.remarks.flatMap(
    index =>
      cells[index]?.replace(TESTED_AGAIN, 'after repair. ').replace(EARLIER, '').replace(AFTER, 'after repair') || [],
  )
  const remarks = each.join('; ')
  const stated = statedVerdict(cells, columns, legend)
  if (stated === 'Accept' && !asksForMore(remarks)) {
    // The weld's own number tells it where its films are taken together.
    if (isNumberedRepair(cells[columns.weld ?? -1])) return stated
    if (isRepairShot(cells[columns.shot ?? -1]) || each.some(tellsOfMadeRepair)) return 'Repaired - Accept'
  }
  const isOfRepair = stated === 'Accept' && (remarks.search(OF_REPAIR) >= 0 || namesRepair(cells, remarks))
  const said = isOfRepair
    ? resultInWords(remarks.replace(AFTER_REPORT, ' ').replace(OF_REPAIR, ' ').replace(new RegExp(REPAIRED, 'gi'), ' '))
    : resultInWords(remarks)
  // A remark may reject, or leave an accept in doubt, but "porosity OK" accepts no weld.
  if (stated === '') {
    if ((said === '' && verdictOf(remarks) === 'Retake') || (said === 'Reject' && isOfFilm(remarks))) return 'Retake'
    // "2-0   Film stained   -"
    const isOpen = columns.results.some(at => /^[–-]$/.test(cells[at] ?? ''))
    if (said === '' && isOpen && columns.isForEachView && remarks.split('; ').some(text => !isBlank(text)))
      return 'Retake'
    const isResult = !hasResults(columns) && (said !== 'Accept' || /^\w+\.?$/.test(remarks))
    return said === 'Reject' || isResult ? said : ''
  }
  // "Crack 12 mm, ground out, retested clear   Yes, after repair", but of "NSD   Repair at 12 cm" the one is of another film.
  const isClear = each.some(remark => resultInWords(remark) === 'Repaired - Accept')
  if (isClear && stated === 'Reject' && !columns.rejects.some(at => isMarked(cells[at]))) return 'Repaired - Accept'
  // "X" under "Film artifact", and "film no good, reshot"
  if (stated === 'Unclear' && said === 'Reject' && isOfFilm(remarks)) return 'Retake'
  if (said === 'Reject' && (stated === 'Accept' || stated === 'Unclear')) return stated === 'Accept' ? 'Unclear' : said
  // "Not acceptable", though elsewhere it may be "not applicable".
  if (stated === 'Unclear' && DEFECT.test(remarks) && columns.results.some(at => /^NA$/i.test(cells[at] ?? '')))
    return 'Reject'
  if (stated === 'Reject' && isOfFilm(remarks) && !DEFECT.test(cells.join(' '))) return 'Retake'
  // Ticked under "Film artifact": "Scratch, reshot"
  if (stated === 'Unclear' && verdictOf(remarks) === 'Retake' && !DEFECT.test(remarks)) return 'Retake'
  if (stated !== 'Accept') return stated
  if (cells.some(cell => /^\p{L}{5,}$/u.test(cell) && !REPAIRED.test(cell) && verdictOf(cell, legend) === 'Reject'))
    return 'Unclear'
  if (TO_FOLLOW.test(remarks)) return 'Unclear'
  const isRepaired = isOfRepair || isRepair(cells, columns) || said === 'Repaired - Accept'
  return isRepaired ? 'Repaired - Accept' : stated
}

/** "1st shot rej. PR-25-20409" */
const EARLIER =
  /\b(?:orig(?:inal(?:ly)?)?|previous(?:ly)?|(?:1st|first|initial) (?:shots?|films?|tests?|exam\w*|results?|x-?rays?))\b\.? (?:was )?rej\w*/gi

/** "Second film to follow", "Hold for client review", but "PT results to follow" is another examination. */
export const TO_FOLLOW =
  /\b(?:on hold|hold (?:for|until|pending))\b|\b(?:films?|shots?|views?|exposures?|scans?|radiographs?)\b.{0,40}\b(?:to follow|pending|awaited|outstanding|missing|to be re-?(?:sho+t|taken|x-?rayed|radiographed|exposed))\b/i

/** "Re-tested after repair: clear", but "to be re-tested after repair" */
const TESTED_AGAIN = /(?<!\b(?:be|and|then) )\bre-?(?:test|exam|inspect|sho+t|x-?ray)\w* after (?:the )?repair\b/gi

/** "Inspected after repair R1 (UT-15)", "after repair of undercut", but "to be inspected after repair" */
const AFTER =
  /^(?!.*\b(?:to|be|must|shall|will|pending|required|needed|and|then)\b).*\bafter (?:the )?(?:\w+ )?repair\b[^;.,]*/i

/** "Repair 1", "1st repair", "Repair shot" and "After repair" tell which examination it was; "Repair" alone may ask for one. */
const OF_REPAIR =
  /(?<![\w-] ?)(?:(?:(?:films?|shots?|exposures?|views?|welds?|joints?) )?after (?:the )?(?:(?:\d(?:st|nd|rd|th)|first|second) )?repair(?: ?(?:no\b\.?|#|R)? ?\d)?|(?:\d(?:st|nd|rd|th)|first|second) repair|repair (?:shot|x-?ray)|repaired (?:weld|area|joint)|repair (?:of|de|del|du|di|von|van) \S*\d\S*(?: rej(?:ect(?:ion)?)?)?|repair (?:area |[\d –-]+(?:mm|cm|in\.?|") )?only|repair ?(?:no\b\.?|#|cycle)? ?\d)(?=\s*(?:$|[;:,.()/]|[–-] |(?:\p{L}{1,5}\.? )?\d{1,4}[./-]\d))/giu

/** "W-12 R1   Accept   Repair of crack found 2/15": beside the number of a repair the word asks for no other one. */
const namesRepair = (cells: readonly string[], remarks: string): boolean =>
  REPAIRED.test(remarks) &&
  tellsOfRepair(remarks) &&
  cells.some(cell => /(?:^R\d(?: \S+)?|\d[-. (]*R-?\d?)\)?$/.test(cell.trim()))

const REPAIRED = /\brepair(?:ed)?\b/i

/** "Repair: porosity" asks for one. */
const MADE =
  /\brepair(?:ed)?(?=\s*(?:$|[;,.()/@]|R?\d|(?:of|de|del|du|di|von|van|from|area|made|weld|only|shot|films?|report|see)\b|(?:on|after) \S*\d))/gi

/** "Repair, rep. RM-0571/25" and "Reparasjon etter RT-0309" name the report that asked for it. */
const AFTER_REPORT = /\brepair(?:ed)?\b(?=[\s,.]+(?:[\p{L}.-]+ ){0,3}\S*\d{3}).*/giu

export const tellsOfRepair = (text: string): boolean =>
  resultInWords(text.replace(AFTER_REPORT, ' ').replace(MADE, ' ')) !== 'Reject' &&
  !/\b(?:to be|to|again|requir\w*|need\w*|not|pending|further|more)\b/i.test(text)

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

const isRepair = (cells: readonly string[], { repair, results, stage = -1 }: ResultColumns) =>
  /^(?:repair|R\d)/i.test(cells[stage] ?? '') ||
  /^(?:R?[1-9]|RW[1-9]?)$/i.test(cells[repair]?.trim() ?? '') ||
  cells.some(cell => AFTER_REPAIR.test(cell)) ||
  results.some(at => /\bR[1-9]\b/.test(cells[at] ?? ''))

function statedVerdict(
  cells: readonly string[],
  columns: ResultColumns,
  legend: ReadonlyMap<string, Verdict> | undefined,
): Verdict {
  const { accepts, rejects, retakes, results, evaluations, afterRepair, remarks } = columns
  const isRepairNumber = (index: number) => index === columns.repair && isRepair(cells, columns)
  // "S = satisfactory" under "Undercut" rejects nothing.
  const isExplained = (cell = '') => legend?.get(cell) === 'Accept'
  const rejected = rejects.filter(
    index => isMarked(cells[index]) && !isExplained(cells[index]) && !isRepairNumber(index),
  )
  // "OK" under "Reject" is somebody's slip, or the column was not understood.
  if (rejected.length > 0) {
    // "X 5/14"
    const isRepaired = afterRepair.some(
      index => verdictOf(cells[index], legend) === 'Accept' || isHandTick(cells[index]?.split(' ')[0]),
    )
    const isSlip = rejected.every(index => verdictOf(cells[index]) === 'Accept')
    // "Film 1 defect   Film 2 defect   OK   Rep." was taken for three columns that reject.
    const isSeenOnly = accepts.some(at => isTick(cells[at])) && !rejected.some(at => isTick(cells[at]))
    const isLeftBlank = rejects.some(at => isBlank(cells[at] ?? '') && accepts.includes(at - 1))
    if (isSeenOnly && !isRepaired) return isLeftBlank && rejects.length > 1 ? 'Accept' : 'Unclear'
    return isRepaired ? 'Repaired - Accept' : isSlip ? 'Unclear' : 'Reject'
  }
  const isRejected = results.some(index => verdictOf(cells[index], legend) === 'Reject')
  if (!isRejected && retakes.some(index => isMarked(cells[index]))) return 'Retake'
  // A tick in a column that was not understood may reject.
  const isTicked = (cell: string, index: number) =>
    isTick(cell) && ![...accepts, ...remarks, ...columns.conditions].includes(index)
  if (accepts.length && accepts.every(index => isBlank(cells[index] ?? '')) && cells.some(isTicked)) return 'Unclear'
  const ticked = accepts.map(index => tickedAccept(cells[index] ?? '', rejects.length > 0, legend))
  const inWords = results.map(index => tickOrCross(cells[index]) || verdictOf(cells[index], legend))
  // Of a socket weld no root is tested: "Root   Final" over "NA   OK".
  const isTested = (_: Verdict, at: number) => !inWords.includes('Accept') || !/^NA$/i.test(cells[results[at]!] ?? '')
  const verdict = [...ticked, ...inWords.filter(isTested)].reduce(standing, '')
  // Beside a column of results an evaluation may only name what was seen: it can reject, but not put in doubt.
  const isSure = results.length + accepts.length > 0
  const others = evaluations.map(index => verdictOf(cells[index], legend))
  const repaired = afterRepair.map(index => verdictOf(cells[index], legend))
  return [
    ...others.filter(other => !isSure || other !== 'Unclear'),
    ...repaired.map(later => (later === 'Accept' && verdict !== 'Accept' ? 'Repaired - Accept' : later)),
  ].reduce(standing, verdict)
}

/** A tick, or words: of "Acceptable: Yes" and "No" the second rejects, unless a column of its own does. */
function tickedAccept(written: string, hasRejects: boolean, legend?: ReadonlyMap<string, Verdict>): Verdict {
  // "☒ ja yes   ☐ nein no"
  const cell = tickedChoices(written)?.replace(/^(yes|no)\b.*/i, '$1') || written
  if (NO.test(cell.trim())) return hasRejects ? '' : 'Reject'
  if (!isMarked(cell)) return ''
  // How many films were accepted, and none rejected.
  if (hasRejects && /^\d{1,3}(?: films?| ?%)?$/i.test(cell.trim())) return 'Accept'
  // Alone it may say no.
  if (hasRejects && /^[×✕✖хχ]$/i.test(cell.trim())) return 'Accept'
  if (isYes(cell)) return 'Accept'
  if (/^yes\b/i.test(cell) && tellsOfMadeRepair(cell)) return 'Repaired - Accept'
  const verdict = verdictOf(cell, legend)
  // Some tick with their initials; "TBD" and "NR" are none.
  return verdict === 'Unclear' && /^(?!n|tb|hld)[a-z]{1,3}$/i.test(cell.trim()) ? 'Accept' : verdict
}

const NO = /^(?:n|non?|nein|nee|nei|nej|n[aã]o)\.?$/i

/** Ticked, crossed or filled in. */
const isMarked = (cell = '') => !isBlank(cell) && !NO.test(cell.trim()) && !/^(?:na|none|nil)$/i.test(cell.trim())
