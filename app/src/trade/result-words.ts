// What the words of a result mean, in weld logs and NDE reports of many languages. A doubtful weld is never accepted.

/** Result of an examination; empty while it is pending. The last two both count as rejects. */
export type ExamResult = '' | 'Accept' | 'Reject' | 'Repaired - Accept'

/** The result that a weld log's words mean; empty (pending) when they name none. */
export function normResult(words: unknown): ExamResult {
  const text = resultInEnglish(String(words ?? ''))
    .toLowerCase()
    .replace(/\s+/g, ' ')
  const verdicts = [...text.matchAll(ANY_WORD)]
    .map(([, ...found]) => WORDS[found.findIndex(Boolean)]![0])
    .filter(verdict => verdict !== 'none')

  const mentionsRepair = verdicts.some(verdict => verdict === 'repair' || verdict === 'repaired')
  if (mentionsRepair) {
    // "Rejected, repaired, accepted" ends well; "repair required" and "repaired, rejected again" do not.
    const outcome = verdicts.findLast(verdict => verdict !== 'repair')
    return (outcome === 'accept' || outcome === 'repaired') && !DOUBT.test(text) ? 'Repaired - Accept' : 'Reject'
  }
  if (verdicts.includes('reject')) return 'Reject'
  return verdicts.includes('accept') && !DOUBT.test(text) ? 'Accept' : ''
}

type Verdict = 'none' | 'accept' | 'repaired' | 'repair' | 'reject'

const GOOD = '(?:acc(?!ess|ord)|acpt|pass|ok|sat(?!ur)|good)'

/** What each word says of the weld. Of two that begin at one place, the upper row holds. */
const WORDS: [Verdict, string][] = [
  // Not applicable, not required, and a film that is shot again.
  ['none', '\\bn[./ ]?[ar]\\b|\\br/?s\\b|\\breport'],
  // No rejectable indication, no significant or apparent defect.
  [
    'accept',
    '\\bn(?:ri|[sa][di])\\b|\\bno (?:(?:rejectable|recordable|relevant|reportable|significant|visible) )?(?:indication|defect|discontinuit)',
  ],
  // German for fulfilled and not fulfilled, French for not conforming.
  ['accept', '^e$'],
  ['reject', '^n[ceg]$|^n[. ]ok\\b|\\bnok\\b'],
  ['reject', `\\b(?:not?|non|never|cannot)[ -]+(?:(?:yet|been|be|to|fully|found|considered|deemed|longer) )*${GOOD}`],
  ['reject', '\\b(?:un|in|dis)(?:acc|sat)'],
  ['repair', '\\b(?:not|to|be)(?: yet| be| been)* repaired|\\bunrepaired'],
  // "Not all accepted", "exceeds acceptable limits": whatever else it says, it accepts no weld.
  [
    'none',
    `\\b(?:not|never|cannot|unable|far from|exceed\\w*|beyond|outside) (?:(?!rej|rep|fail)\\p{L}+ ){0,3}${GOOD}`,
  ],
  ['repaired', '\\brepaired'],
  ['repair', '\\brep|\\brework'],
  ['reject', 'rej|fail|\\br\\b|\\bcut[- ]?out'],
  // The letter alone is a result; before another word it is an article: "awaiting a report".
  ['accept', `\\b${GOOD}|\\ba\\b(?! [a-z])`],
]

const ANY_WORD = new RegExp(WORDS.map(([, words]) => `(${words})`).join('|'), 'gu')

/** "Accepted subject to …", "Acceptable?" */
export const isDoubtful = (text: string): boolean => DOUBT.test(resultInEnglish(text))

const DOUBT =
  /\?|\d of \d|\b(?:part(?:ial)?ly|condition|subject to|to be (?:accepted|reviewed|confirmed|examined)|to (?:confirm|review)|pending|provisional|hold|await|tb[adc]\b|info|doubt|if\b|would|unless|until|except|void\b|cancel|supersed|(?:in|by) (?:error|mistake))/i

const REPAIR = 'r[eéi]par(?:atur|ations?|aci[oó]n|azione|atie|a[cç][aã]o|asjon|ar|are|er|ieren|eren|eres|eras)'

/** With their accents: a whole report is put into English so, and the names in it keep theirs. */
const ABROAD: [english: string, words: string][] = [
  ['no', 'keine?|nein'],
  ['not', 'n(?:o|on|[aã]o) (?:es|est[aá]|fue|foi|ha sido|[eéè]|risulta)|n[aã]o'],
  ['not', 'nicht|niet|ikke|inte|ej(?= godk)|pas(?= (?:accept(?:a|é|er)|conf|satisf))'],
  ['not accept', '(?:no|n[aã]o) (?:se |l[ao]s? )?(?:cumplen?|cumprem?)|(?:no |n[aã]o |in)apt[oa]s?'],
  ['accept', 'cumplen?|cumprem?|apt[oa]s?'],
  ['not accept', 'n\\.? ?(?:i\\. ?o\\b\\.?|erf(?:ü|ue?)llt|zul(?:ä|ae?)ssig)|^(?:n|nicht )io$'],
  ['except', 'bedingt|unter vorbehalt|sauf|sous r[eé]serve|con (?:riserva|reparos?)'],
  // Spanish and Portuguese, French, Italian, German, Dutch, Scandinavian.
  ['accept', 'conformes?|acc?eptad[oa]s?|aceptables?|apro[vb]ad[oa]s?|satisfat[oó]ri[oa]s?'],
  ['accept', 'accept[eé]e?s?|satisfaisante?s?'],
  ['accept', 'accettat[oa]|accettabile'],
  ['accept', 'erf(?:ü|ue?)llt|zul(?:ä|ae?)ssig|in ordnung|bestanden|i\\. ?o\\b\\.?|^io$'],
  // Polish and Czech.
  ['accept', '(?:akceptowa(?:n|ln)|dopuszczaln|zgodn|pozytywn)[yae]|vyhovuje|vyhověl'],
  [
    'reject',
    'nie(?: jest)? ?(?:akceptowa(?:n|ln)|dopuszczaln|zgodn)[yae]|negatywn[yae]|nie spełnia|nevyhovuje|nevyhověl',
  ],
  // Turkish, Hungarian, Romanian and Finnish.
  [
    'reject',
    // A Turkish capital of "i" is İ, which no other letter equals.
    '(?:uygun|kabul) de[gğ][iıİ]l\\p{L}*|kabul ed[iıİ]le?me\\p{L}*|^re[dt]$|redded[iıİ]ld[iıİ]',
  ],
  [
    'reject',
    'nem (?:felel\\p{L}* meg|megfelel\\p{L}*)|nu (?:\\p{L}+ ){0,2}admi[st]\\p{L}*|neadmi[st]\\p{L}*|respins[ăe]?',
  ],
  ['reject', 'ei (?:ole )?hyväksyt\\p{L}*|hylätty'],
  ['accept', 'kabul(?: edildi)?|uygun|megfelel(?:ő|t)?|admis[ăe]?|hyväksytty'],
  // Russian, Chinese and Japanese, Korean.
  ['accept', 'годн?ен|годн[аоы]|соответствует|合格|합격'],
  ['reject', 'не ?(?:годн?ен|годн[аоы]|соответствует)|брак|不合格|불합격'],
  ['repair', 'ремонт|返修|보수'],
  ['accept', 'goedgekeurd|godkjent|godkendt|godk[äa]n[dt]'],
  ['reject', 'rechazad[oa]s?|repro[vb]ad[oa]s?|rejeitad[oa]s?|inac?ceptables?'],
  ['reject', 'refus[eé]?e?s?|rejet[eé]?e?s?|ne (?:satisfait|r[eé]pond) pas'],
  ['reject', 'rifiutat[oa]|respint[oa]|scartat[oa]|inaccettabile'],
  ['reject', 'abgelehnt|unzul(?:ä|ae?)ssig'],
  ['reject', 'afgekeurd|avvist|forkastet|underk(?:[äa]n[dt]|jent|endt)'],
  ['after repair', `(?:nach|apr[eè]s|despu[eé]s de(?: la)?|dopo(?: la)?|ap[oó]s|na|etter|efter) ${REPAIR}`],
  ['repaired', 'reparad[oa]s?|r[eé]par[eé]e?s?|riparat[oa]|repariert|gerepareerd|reparert|reparerad'],
  ['repair', `(?:(?:[aà]|da|zu|te) )?${REPAIR}`],
  ['after repair', 'po (?:naprawie|opravě)'],
  ['repair', '(?:do )?napraw[ay]|(?:k )?oprav[aě]|вырез(?:ать|ка)'],
]

const ANY_ABROAD = new RegExp(`(?<!\\p{L})(?:${ABROAD.map(([, words]) => `(${words})`).join('|')})(?!\\p{L})`, 'giu')

/** "Goedgekeurd" and "à réparer" as "accept" and "repair", "isn't" as "is not", "Accepted: No" as "not Accepted". */
export const resultInEnglish = (text: string): string =>
  text
    .normalize('NFC')
    .replace(/n['’]t\b/gi, ' not')
    .replace(ANY_ABROAD, (_, ...found) => ABROAD[found.findIndex(Boolean)]![0])
    // "Accepted: N/A"
    .replace(/\b(?:acc|ok|pass|sat)\w* ?[:=?] ?(?=n[./]a\b)/gi, '')
    .replace(/\b((?:acc|ok|pass|sat)\w*)(?: ?[:=?] ?|(?<=^\w+)\W+)(?:n|non?)\b(?!\.? ?\w)/i, 'not $1')
