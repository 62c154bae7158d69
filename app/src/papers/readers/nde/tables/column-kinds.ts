// What the headings of a table of results say of its columns.
import { withoutAccents } from '../../../../base/kernel/common/text.ts'
import { sayBoth } from '../verdicts.ts'

/** `accept`, `reject` and `retake` are ticked; `result` holds one in words; `seen` what was found, or a remark. */
export type Kind = 'accept' | 'reject' | 'retake' | 'result' | 'status' | 'seen' | 'stage' | 'other' | 'never'

export interface Heading {
  kind: Kind
  /** Of the examination before a repair, or of another report */
  isEarlier: boolean
  /** Of the weld, where others are of its films */
  isFinal: boolean
}

const EARLIER =
  /\b(?:previous|prev|earlier|initial|original|orig|first|1st|last report|before repair|antecedent\w*|anterior)\b|^1\. ?\p{L}/iu
const FINAL = /\b(?:final|overall|present|joint|weld|seam)\b/i
const OF_FILM = /\b(?:film|view|shot|exposure)\b/i

const KINDS: [Kind, RegExp][] = [
  // "Ind. #" counts them.
  ['seen', /^(?:remarks?|comments?|observations?) ?\//i],
  ['never', /^(?:ind|indication|defect|flaw)\.? ?(?:#|no\b|number|id\b)/i],
  [
    'result',
    /^after (?:weld|completion|(?:the )?repair)|^(?:meets|satisfies|fulfils|complies|conforms|match(?:es)?)\b|^(?:overall|read|gesamt)$|^(?:evaluat\w*|assess\w*|rating) (?:level|grade|class)$/i,
  ],
  [
    'never',
    /\b(?:welders?|stamp|size|dia(?:meter)?|thk|thick\w*|sch(?:edule)?|material|heat|wps|procedure|date|time|density|iqi|wire|sensitivity|penetrameter|report|drawing|sheet|spool|films?|film (?:no|size|type|id\w*|loc\w*|nr)|length|location|position|process|level|by|surface|fit-?up|criteria|standard|code used|signature|type|cleaning|prep\w*|bevel|purge|align\w*|quality|file|images?|photos?)\b\.?$|^(?:wps|welders?)\b|\b(?:hydro|leak|pressure|pneumatic|paint|coating)\b|\b(?:surf|superf|oberfl|qualit|kwalit|calidad)/i,
  ],
  [
    'retake',
    /^(?:.* )?r\/?s$|^(?!.*\bresult).*\b(?:re-?sho+t|re-?take|re-?scan|re-?x-?ray|re-?expose|re-?radiograph|re-?test|new film)\b/i,
  ],
  [
    'result',
    /=\s*(?:acc|rej)|^results?\b(?! ?\/ ?remark)|^(?:res|decision|disposition|disp|verdict|evaluation|eval|assessment|judge?(?:ment)?|jdg|interpretation|conclusion|grade|acceptance|opinion|final|sts|status|code)\.?$/i,
  ],
  [
    'result',
    /\bres(?:ults?)?\.?$|\b(?:decision|disposition|verdict|evaluation|eval|assessment|judge?(?:ment)?|jdg|interpretation|conclusion|outcome)\b\.?|acc\w*\.? ?(?:\/|or|&) ?(?:rej|rep|not|non|un)\w*|\ba ?\/ ?r\b|\bpass ?[ /] ?fail|\bs ?\/ ?u\b|\bp ?\/ ?f\b|\bok ?\/ ?n\w*|\by ?= ?acc/i,
  ],
  ['status', /\b(?:status|action|qualif\w*|class\w*|rating|code|sts)\b\.?$/i],
  [
    'seen',
    /^ind(?:ic)?\.?$|remark|comment|note|\bobs(?:erv|\.|$)|indication|defect|flaw|discontinuit|finding|imperfection|\bdisc\b/i,
  ],
]
const REJECT =
  /(?:^|\s)(?:rej|reject|rejected|rejectable|rejection|re?jc?t|(?:dis|not )approved|ng|unsat|unsatisfactory|fail|failed|rep|rpr|repair|cut(?:[ -]?out)?|corte|c\/?o|unacceptable|ref)\.?$|\b(?:not?|non|un)[ -]?(?:acc|conf|compl?|sat|ok|meet)\w*\.?$/i
const ACCEPT =
  /(?:^|\s)(?:acc|accep|accept|accepted|acceptable|approved|qualified|acc?ptd?|sat|satisfactory|pass|passed|ok|good|conform\w*|compl?(?:y|ies|iant)?)\.?$/i

/** `label` without the name of its group, `group`: that name. */
export function headingOf(label: string, group = ''): Heading {
  const [own, over] = [label, group].map(text =>
    withoutAccents(text)
      // "Pass ✓/✗"
      .replace(/(?<=\p{L} )[✓✔√✗✘xX] ?\/ ?[✓✔√✗✘xX]$/u, '')
      .replace(/[?:*]|\(?\b(?:y(?:es)?|s[ií]m?|oui|ja|da|tak|ano) ?\/ ?n\p{L}{0,3}\b\)?/giu, '')
      .trim(),
  ) as [string, string]
  // "CO" is a concavity among them, and no cut-out.
  if (/discontinuit|defect|imperfection|indication|flaw/i.test(over) && own.length < 4)
    return { kind: 'seen', isEarlier: false, isFinal: false }
  if (/\b(?:leak|hydro|pressure test)\b/i.test(over)) return { kind: 'never', isEarlier: false, isFinal: false }
  const whole = `${over} ${own}`
  if (areAnswers(own) || ASKS_FOR_LEAKS.test(own))
    return { kind: 'result', isEarlier: EARLIER.test(whole), isFinal: FINAL.test(whole) }
  // "Final   Y = acc. N = rej."
  const tick = /=/.test(own) ? undefined : tickOf(own)
  const kind =
    tick ??
    KINDS.find(([, words]) => words.test(own))?.[0] ??
    (KINDS.find(([, words]) => words.test(whole.trim()))?.[0] || 'other')
  return {
    kind:
      /^(?:accept|result)$/.test(kind) && /fit-?up|before weld|\biqi\b|density|film quality|surface/i.test(whole)
        ? 'other'
        : kind,
    isEarlier: EARLIER.test(whole) && !/\bfinal|present\b/i.test(own),
    isFinal: FINAL.test(whole) && !OF_FILM.test(own),
  }
}

/** "Leak Y/N": a good weld has none. */
const ASKS_FOR_LEAKS = /^(?:any )?(?:leaks?|leakage|bubbles?)(?: (?:seen|found|detected|observed))?$/i

/** "Leak / No leak", "Dicht / undicht" */
function areAnswers(label: string): boolean {
  const [one = '', other = '', more] = label.split(/ ?\/ ?/)
  return more === undefined && /\p{L}{3}/u.test(one) && sayBoth([one, other])
}

/** "Conforme / Acceptable" says one thing twice, "Accept / Reject" two. */
function tickOf(label: string): 'accept' | 'reject' | undefined {
  // "Repair / comments", "Root Pass", "After repair"
  if (/^after\b|remark|comment|note|\b(?:root|hot|fill|cap|cover|final|weld) pass\b/i.test(label)) return undefined
  const said = new Set<'accept' | 'reject'>(
    // Also "Pass Fail"
    label
      .split(/ ?\/ ?(?!o\b)|(?<=^(?:accept|acc|pass|ok|sat)) (?=rej|fail|unsat|not )/i)
      .flatMap(part => (REJECT.test(part) ? 'reject' : ACCEPT.test(part) ? 'accept' : [])),
  )
  return said.size === 1 ? [...said][0] : undefined
}

const VIEW = [
  /\b(?:film\w{0,2}|view|exposure|shot|section|seg(?:ment)?|area|station|zone|interval|marker|scan)s?\b/i,
  /\b(?:location|position|side|from|part|ident\w*)\b/i,
]
const NOT_VIEW =
  /size|density|type|brand|class|sensitivity|length|welding|process|\bno\.? of\b|qty|result|defect|indication|status/i
/** "Weld-film" over "S10-AB" */
const OF_FILMS = /[-–/&+ ](?:films?|views?|shots?|exposures?)(?: no\b\.?| ?#)?$/i

/** The film, side or length that a row is about; -1 without one. */
export function viewColumn(headers: readonly string[], weld: number, isOther: (at: number) => boolean): number {
  for (const name of VIEW) {
    const found = headers.findIndex(
      (header, at) => at !== weld && !isOther(at) && name.test(header) && !NOT_VIEW.test(header),
    )
    if (found !== -1) return found
  }
  return OF_FILMS.test(headers[weld] ?? '') ? weld : -1
}
