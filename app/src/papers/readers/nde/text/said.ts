// What a sentence says of its weld. A repair that was made, an earlier reject and a rule for any weld say nothing of it.
import { isDoubtful } from '../../../../trade/result-words.ts'
import { resultInWords } from '../results.ts'
import type { Verdict } from '../verdicts.ts'

const RULE =
  /\b(?:shall (?:be (?!repair))|if|suggest|recommend|advise|may be|should|when|whichever|unless|a weld|any)\b/i
const EARLIER =
  /\b(?:(?:had|has) been|previous(?:ly)?|earlier|original(?:ly)?|initial(?:ly)?|first) (?:\w+ ){0,3}(?:rej\w*|(?:not |un)(?:acc|sat)\w*|fail\w*)|\b(?:rej\w*|fail\w*) (?:on|in|no|na|nel|en|au|im) (?:(?:log|sheet|rep\w*) \S*\d|\S*\d{3})|\b(?:was|were) (?:rej\w*|not acc\w*|fail\w*|cut[- ]?out)(?= (?:in|by|on|per|under) (?:(?:the )?(?:first|previous|earlier|our )|rep\w*\b|[A-Z]+-?\d)|, (?:and )?(?:was |has been )?re-?(?:pair|weld|place))/gi
/** "We return for weld 17 once it has been repaired." */
const ONCE_REPAIRED =
  /\b(?:(?:once|when|as soon as|until) (?:\w+ ){1,4}|(?:una vez|uma vez|une fois|una volta) )(?:repaired|re-?welded)\b/gi
/** "Repair of D-24/0852", the report that asked for it */
const OF_REPORT = /\brepair (?:\p{L}{1,4}\.? ){0,2}(?!NCR)(?:[A-Z]{1,3}-)?\d{2}[/-]\d{3,}(?!\d)/giu
/** "Conform procedurii PR-09" */
const BY_PROCEDURE = /\bconform\w*(?: (?:a|à|al|la|cu|con))? (?:proced|wps|instruc|plan)\w*/gi
/** "Conform PCC" */
const BY_PLAN = /\b[Cc]onform [A-Z]{2,}(?![a-z])/g
/** "No indications reject" comes of "nu s-au constatat indicații neacceptabile". */
const NONE_REJECTED = /\bno (?:\w+ )?(?:indications?|defects?) (?:\w+ )?reject\w*/gi
/** "Accepted: No. 12", "Reject rate 6.4 %" */
const COUNTED = /\b(?:accept|reject)\w* ?: ?no\.? ?\d+\b|\b(?:accept|reject|repair)\w* (?:rate|ratio|percentage)\b/gi
/** "Acceptance level 2X" */
const LEVEL = /\baccept\w* (?:level|class|seviye)\w*/gi
/** Words for a reject other than "repair" */
const REJECTED =
  /\brej|\bfail|\b(?:not|non|un|never)[ -]?(?:be )?(?:acc|sat|conf|compl|meet|ok|fit)|\bcut[- ]?out\b|\bdefective\b/i
const TO_REPAIR =
  /\b(?:to be|must be|shall be|requires?|required|needs?|for|and) (?:\w+ ){0,2}(?:repair|grind|re-?weld|rework)|\brepair(?:s)? (?:required|needed|called|necessary|and|it)\b|^\W*repair\b(?! (?:of|no|area|zone|shot))|\bre-?weld\b/i

/** "Will have to be excavated and repaired" */
const ASKED = /\b(?:to|must|shall|should|will|needs?|have) (?:have to )?(?:be )?(?:\p{L}+,? (?:and )?){0,3}repaired\b/iu

/** "Are no part of this report", "were not examined" */
export const LEFT_OUT =
  /대체|미실시|(?:nu|no|não|non|ne) (?:fac|son|são|sono|font|sont)(?: pas)? (?:l['’])?(?:obiect|objet|oggetto)|nicht (?:gegenstand|geprüft|untersucht|zugänglich)|wird (?:\p{L}+,? ){0,5}(?:geprüft|nachgeholt|geschweißt)|(?:eigene|separate|gesonderte)[rn]? (?:prüf)?(?:bericht|protokoll)|niet (?:onderzocht|bereikbaar)|nie (?:badan|objęt)|nezkouš|(?:ikke|inte|ej) (?:undersøk|undersök|prov|kontroll|med i )|no (?:examinad|inspeccionad|ensayad)|não (?:examinad|inspecionad|ensaiad)|non (?:esaminat|contrôlé|examiné)|ei (?:tarkastettu|tutkittu)|(?<!\p{L})(?:se (?:examinează|verifică) (?:cu|ulterior)|à (?:contrôler|examiner|radiographier)|zu (?:prüfen|untersuchen)|da (?:controllare|esaminare)|a (?:ensayar|examinar|inspeccionar)|te (?:onderzoeken|controleren)|do (?:zbadania|badania))(?!\p{L})/iu

/** "Surface preparation acceptable" says nothing of the weld. */
export const OF_OTHERS =
  /\b(?:lift(?:ing)? (?:test|power)|cal(?:ibrations?)?(?: (?:block|check))?|cal checked|test block)\b.{0,40}\b(?:accept|satisf|ok)|\b(?:surface(?: (?:prep\w*|condition|finish))?|preparation|cleaning|film quality|density|equipment|procedure) (?:\w+ ){0,2}(?:accept|satisf|ok|good)/i
/** "Weld is acceptable for radiography", "passed visual, RT to follow" */
const FOR_NEXT =
  /\baccept\w* for (?:radiograph\w*|[rumpv]t|pwht|welding|testing|examination|the next)\b|\bpassed visual\b/i
/** "Joints 1 and 2 meet the standard. Joint 4 does not; the slag is to be removed." */
const DOES_NOT = /^(?:welds?|joints?|seams?)\b[^.;]{1,40} do(?:es)? not(?=[;.,]|$)/i
const OF_NONE = /\bnone of\b.*\baccept/i

/** "NRI no recordable indication" tells what the letters mean. */
const EXPLAINS = /(?<!\p{L})N(?!D[ET])\p{Lu}{1,3} ?[=:–-]? no (?:\p{Ll}+ )?(?:indic|defect|discont)/u

export function saidOf(text: string): Verdict {
  if (EXPLAINS.test(text)) return ''
  if (DOES_NOT.test(text)) return 'Reject'
  if (OF_NONE.test(text)) return 'Unclear'
  if (OF_OTHERS.test(text) || FOR_NEXT.test(text)) return ''
  const said = text
    .replace(BY_PROCEDURE, ' ')
    .replace(BY_PLAN, ' ')
    .replace(NONE_REJECTED, 'no rejectable indications')
    .replace(EARLIER, ' ')
    .replace(ONCE_REPAIRED, ' ')
    .replace(OF_REPORT, ' ')
    .replace(COUNTED, ' ')
    .replace(LEVEL, ' ')
  const verdict = resultInWords(said)
  if (verdict === 'Accept' && isDoubtful(said)) return 'Unclear'
  // "Not acceptable, and will have to be excavated and repaired", "to be repaired and tested until acceptable"
  if (
    verdict === 'Repaired - Accept' &&
    (ASKED.test(said) || (REJECTED.test(said) && !/\b(?:accept|good|ok|clear|satisf)/i.test(said)))
  )
    return 'Reject'
  if (verdict !== 'Reject') return RULE.test(said) && !/\baccept(?:ed|able)\b/i.test(said) ? '' : verdict
  if (REJECTED.test(said)) return RULE.test(said) && !/\b(?:is|are|was|not acceptable)\b/i.test(said) ? '' : verdict
  return TO_REPAIR.test(said) ? verdict : ''
}
