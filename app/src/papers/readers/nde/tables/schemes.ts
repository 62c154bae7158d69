// Finds out how a table tells the results of its welds: by ticks under "Accept" and "Reject", by words or explained
// letters in one column. Each way that the headings allow is tried on all rows, and the one holds that gives the most
// welds a result.

import { tickedChoices, withBoxes } from '../choices.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { tellsOfMadeRepair } from '../repairs.ts'
import { statedInWords } from '../results.ts'
import { OF_OTHERS, saidOf } from '../text/said.ts'
import { isTick, isYes, tickOrCross } from '../ticks.ts'
import { isBlank, isLeftOut, standing, type Verdict, verdictOf, worst } from '../verdicts.ts'
import { type Heading, headingOf } from './column-kinds.ts'
import { DEFECT, tellsOfList } from './remarks.ts'

export interface Column {
  label: string
  /** As it stands there, in whatever language */
  written?: string
  group: string
  /** Of another examination */
  isOther?: boolean
}

export interface Scheme {
  rating: number
  columns: ReadonlySet<number>
  /** Its heading says that it holds results. */
  isNamed?: boolean
  /** It takes several columns together, which decide more rarely. */
  isTogether?: boolean
  of: (cells: readonly string[]) => Verdict
}

type Legend = ReadonlyMap<string, Verdict>
const DECIDED = /Accept|Reject|Retake/

/** `groups`: the rows of each weld. Nothing where no column tells results. */
export function schemeOf(
  columns: readonly Column[],
  groups: readonly (readonly (readonly string[])[])[],
  legend: Legend,
  weld: number,
): Scheme | undefined {
  const headings = columns.map(
    ({ label, group }, at): Heading =>
      at === weld || columns[at]!.isOther || isStage(columns, at)
        ? { kind: 'never', isEarlier: false, isFinal: false }
        : headingOf(label, group),
  )
  const decides = (at: number) => {
    const cells = groups.map(rows => rows[0]![at] ?? '')
    return cells.filter(cell => /Accept|Reject/.test(verdictOf(cell, legend))).length >= 0.6 * cells.length
  }
  for (const at of columns.keys()) {
    const cells = groups.flatMap(rows => rows.flatMap(cells => cells[at] || []))
    const areStages =
      cells.length > 0 && cells.every(cell => STAGED.test(cell)) && !cells.every(cell => /^rep/i.test(cell))
    const isDecided =
      areStages &&
      columns
        .keys()
        .some(other => other !== at && other !== weld && headings[other]!.kind !== 'never' && decides(other))
    if (isDecided && /^(?:status|other|result)$/.test(headings[at]!.kind))
      headings[at] = { ...headings[at]!, kind: 'stage' }
  }
  const films = columns.flatMap(({ label, group, isOther }, at) =>
    !isOther && (FILM.test(label) || (/^\d{1,2}$/.test(label) && OF_FILMS.test(group))) ? [at] : [],
  )
  if (films.length > 1) for (const at of films) headings[at] = { ...headings[at]!, kind: 'never' }
  const inPairs = ticked(columns, headings, groups.flat(), legend)
  // A tick under "R" beside "A" is a reject, though both stand under "Result".
  const isOfPair = (way: Scheme) =>
    inPairs.some(({ columns: pair }) => pair.size > 1 && way.columns.size === 1 && way.columns.isSubsetOf(pair))
  const ways = [
    ...inPairs,
    ...inTurn(
      columns,
      headings,
      inPairs.filter(({ columns }) => columns.size > 1).map(way => ({ ...way, kind: 'result' })),
    ),
    ...inWords(columns, headings, groups, legend).filter(way => !isOfPair(way)),
    ...byFilms(films, legend),
    ...graded(columns, legend),
  ]
  // Beside other examinations a column may say of most welds that they need none.
  const haveOthers = columns.some(({ isOther }) => isOther)
  const rated = ways
    .map(way => {
      const examined =
        haveOthers && (way.isNamed || headings[[...way.columns][0]!]!.kind === 'accept')
          ? groups.filter(
              rows => !rows.every(cells => way.columns.values().every(at => isLeftOut(cells[at] ?? '', legend))),
            )
          : groups
      const verdicts = groups.map(rows => rows.map(cells => way.of(cells)).reduce(standing, ''))
      const decided = verdicts.filter(verdict => DECIDED.test(verdict)).length
      const unclear = verdicts.filter(verdict => verdict === 'Unclear').length
      // Of "Observation   Remarks" the one that says it of each film
      const all = groups.flat()
      const share = all.filter(cells => /Accept|Reject/.test(way.of(cells))).length / all.length
      return {
        ...way,
        rating: way.rating * (0.95 + 0.05 * share) * (areAllRejected(verdicts) ? 0.5 : 1),
        coverage: way.isTogether
          ? 1
          : decided > 0
            ? Math.max(decided - unclear, way.isNamed ? 1 : 0) / examined.length
            : -1,
      }
    })
    .filter(({ coverage, isNamed }) => coverage >= (isNamed ? 0 : ENOUGH))
    .map(way => ({ ...way, rating: way.rating * way.coverage }))
    .sort((one, other) => other.rating - one.rating)
  return rated[0]
}

/** "Dry / wet" is shortened as "satisfactory / unsatisfactory" is: no office rejects nearly all welds. */
const areAllRejected = (verdicts: readonly Verdict[]): boolean =>
  verdicts.length > 3 && verdicts.filter(verdict => verdict === 'Reject').length > 0.6 * verdicts.length

const FIRST = /^(?:orig(?:inal)?|new|initial|first|fresh|1st)\b(?!.*\b(?:results?|eval\w*|decision|test|exam\w*)\b)/i

/** Below "Status", why each film was shot, where another column has the results */
const STAGED =
  /^(?:re-?sho+ts?|re-?takes?|repair(?:ed)?(?: ?\d)?|R\d|fresh|new|original|first|initial|tracer|penalty|random|root|final|cap)\.?$/i

/** "Original   Repair   Retake" tell why a film was shot. */
export const isStage = (columns: readonly Column[], at: number): boolean => {
  const { label, group } = columns[at]!
  const beside = columns.slice(Math.max(0, at - 3), at + 4).filter(other => other.group === group)
  return (
    // "Root   Final   Repair"
    /^stages?\b/i.test(columns[at]!.group) ||
    // "First   After repair" below "Result" are two results.
    (FIRST.test(label) && !isOfResults(columns[at]!.group)) ||
    (/^(?:rep(?:air)?|re-?(?:take|shoot|test)|rtk|rs)\b/i.test(label) && beside.some(other => FIRST.test(other.label)))
  )
}

/** Of the welds; some may not have been examined yet. */
const ENOUGH = 0.5

/** "Yes" and "No" below "Acceptable" */
const answerTo = ({ label, group }: Column): Verdict | undefined =>
  !ASKS.test(group) ? undefined : /\byes$/i.test(label) ? 'Accept' : /\bno$/i.test(label) ? 'Reject' : undefined

/** Two or more columns beside each other, one of which each row has ticked */
function ticked(
  columns: readonly Column[],
  headings: readonly Heading[],
  rows: readonly (readonly string[])[],
  legend: Legend,
): Scheme[] {
  const OF_KIND: Partial<Record<string, Verdict>> = { accept: 'Accept', reject: 'Reject', retake: 'Retake' }
  const told = columns.map((column, at): Verdict => {
    const meant = legend.get(column.written ?? '') ?? legend.get(column.label)
    const explained = headings[at]!.kind === 'never' ? undefined : (meant ?? answerTo(column))
    return explained && DECIDED.test(explained) ? explained : (OF_KIND[headings[at]!.kind] ?? '')
  })
  for (const at of columns.keys())
    if (
      (!told[at] || (told[at] === 'Accept' && told[at + 1] !== 'Reject')) &&
      !columns[at]!.isOther &&
      areLetters(columns[at], columns[at + 1])
    )
      [told[at], told[at + 1]] = ['Accept', 'Reject']
  // "Vyh.   Nevyh.": beside the column that rejects stands the one that accepts.
  for (const at of columns.keys()) {
    const isTicked = rows.filter(cells => isTick(cells[at])).length > rows.length / 2
    const isBeside = told[at + 1] === 'Reject' && columns[at]!.group === columns[at + 1]!.group
    if (!told[at] && /^(?:other|result)$/.test(headings[at]!.kind) && isBeside && isTicked) told[at] = 'Accept'
  }
  // "REPARAR" over "REP" says one thing in two languages.
  const isAlone = (at: number) => [at - 1, at + 1].every(other => columns[other]?.group !== columns[at]!.group)
  const areTogether = (one: number, other: number) =>
    columns[one]!.group === columns[other]!.group || (isAlone(one) && isAlone(other))
  return told.flatMap((verdict, first): Scheme[] => {
    // "Repair (Y/N)"
    if (verdict === 'Reject' && !told.includes('Accept'))
      return [
        {
          rating: 0.4,
          columns: new Set([first]),
          isNamed: true,
          of: cells => (isYes(cells[first] ?? '') ? 'Reject' : ''),
        },
      ]
    if (verdict !== 'Accept') return []
    const isOfGroup = (at: number) => told[at] !== undefined && told[at] !== '' && areTogether(at, first)
    let end = first
    while (isOfGroup(end + 1) && told[end + 1] !== 'Accept') end++
    const start = isOfGroup(first - 1) && told[first - 1] !== 'Accept' && end === first ? first - 1 : first
    const all = Array.from({ length: end - start + 1 }, (_, at) => start + at)
    const others = all.filter(at => at !== first)
    // Some tick with a slash, which others put into each empty cell.
    const areSlashed =
      rows.length > 0 &&
      rows.every(cells => all.filter(at => cells[at]).length < 2) &&
      rows.some(cells => all.some(at => cells[at] === '/'))
    const of = (written: readonly string[]): Verdict => {
      const cells = areSlashed ? written.map(cell => (cell === '/' ? '✓' : cell)) : written
      const marked = others.filter(
        at => cells[at] && (cells[at] === columns[at]!.label || (isMarked(cells[at]) && !isStamp(cells[at]))),
      )
      const own = answerIn((cells[first] ?? '').trim())
      if (marked.length > 0)
        return marked.length > 1 || isTick(own) || /^[1-9]\d*$/.test(own) ? 'Unclear' : told[marked[0]!]!
      const [yes, no] = lettersOf(columns[first]!)
      if (isTick(own) || isYes(own) || isOneOf(own, yes)) return 'Accept'
      if (isOneOf(own, no)) return 'Reject'
      if (isBlank(own)) return ''
      // A cross beside ticks under "OK"
      if (NO.test(own) || (!others.length && /^[✗✘]$/.test(own) && !legend.has(own)))
        return others.length > 0 ? '' : 'Reject'
      if (/^yes\b/i.test(own) && tellsOfMadeRepair(own)) return 'Repaired - Accept'
      return others.length > 0 && (own.length < 4 || INITIALS.test(own)) ? 'Accept' : verdictOf(own, legend)
    }
    return [
      {
        rating:
          (others.length > 0 ? 1.1 : 0.7) +
          // "Root" and "Final" over "Accept   Reject"
          (headings[first]!.isFinal ? 0.15 : 0) +
          (isOfResults(columns[first]!.group) ? 0.2 : /^(?:acc|rej)/i.test(columns[first]!.label) ? 0.1 : 0),
        columns: new Set(all),
        isNamed: others.length > 0,
        of,
      },
    ]
  })
}

/** "EG 5/6", with the day on which somebody signed */
const INITIALS = /^(?:\p{Lu}{2,3}[ ,/]*)?\d{1,2}[/.-]\d{1,2}(?:[/.-]\d{2,4})?$/u

/** "Disposition" over "Accept   Reject", where "Surface prep" stands over "OK   Not OK" */
const isOfResults = (group: string): boolean => group !== '' && headingOf(group).kind === 'result'

/** "Received" and "Dec 2025" of a stamp over the blank rows tick nothing. */
const isStamp = (cell: string): boolean =>
  /^\p{Lu}[\p{L}\d. ]{4,}$/u.test(cell) && verdictOf(cell) === 'Unclear' && !DEFECT.test(cell)

/** Not "none" or "no" */
const isMarked = (cell = ''): boolean => !isBlank(cell) && !/^(?:none|nil|no|n)\.?$/i.test(cell.trim())

/** "Da / Yes" */
const codeOf = (text = ''): string => text.split('/').at(-1)!.trim().toLowerCase().replace(/\.$/, '')
const LETTERS = new Set(
  [
    'a r,acc rej,s u,p f,ok ng,c nc,ok nok,ok iok,pos neg,ap rp,ac re,a na,e ne,v n,v nv,z nz,m nm,g eg,g ig,k r,y n,p n',
    'ok ko,ok io,ok ej ok,ok ei ok,gk ak,г нг,acc rif,akc nieakc,pozyt negat,good bad,go no go,bon mauvais,dobre złe',
    'jó rossz,dobar loš,corespunde nu corespunde,مقبول مرفوض,+ -,○ ×,no leak leak,no leaks leaks,tight leak',
    'no bubbles bubbles',
  ].flatMap(list => list.split(',')),
)
/** As they stand there, or in English: "Não" has become "not". */
const areLetters = (one?: Column, other?: Column): boolean =>
  [
    [one?.label, other?.label],
    [one?.written, other?.written],
  ].some(([first, second]) => {
    const [yes, no] = [codeOf(first), codeOf(second)]
    return LETTERS.has(`${yes} ${no}`) || (YES.test(yes) && NO_IN_FULL.test(no))
  })
/** "Acceptance", "Meets acceptance criteria": Yes or No */
const ASKS =
  /\b(?:accept\w*|compl(?:y|ies|iant|iance)|conform\w*|match\w*|meets|satisf\w*|fulfil\w*|in spec|within (?:spec|limits?))\b/i
const NO = /^(?:n|non?|nein|nee|nei|nej|n[aã]o|nie|ne|ei)\.?$/i

/** "P / F", "S/U", "VT result (Pass / Fail)", "Godkendt (J/N)": the letters for yes and no; "S/F" is of shop and field. */
function lettersOf({ label, written = '' }: Column): [accepts: string, rejects: string] {
  const [, first = '', second = ''] =
    /(?:^|\s)(?!S ?\/ ?F)([APS]) ?\/ ?([RFU])(?=$|\s)|\((\p{Lu}) ?\/ ?(\p{Lu})\)/u.exec(label)?.filter(Boolean) ?? []
  if (first) return [first, second]
  if (/^C ?\/ ?N\/?C$/.test(written)) return ['C', '']
  return /\b(?:pass|acc\w*)(?: ?\/ ?| )(?:fail|rej)/i.test(label) ? ['AP', 'RF'] : ['', '']
}

const isOneOf = (cell: string, letters: string): boolean => cell.length === 1 && letters.includes(cell)

/** "☒ Kyllä   ☐ Ei" */
export const answerIn = (written: string): string => {
  // "Y (1)", with a note below the table
  const cell = written.replace(/(?<=^\S{1,4}) ?\(\d\)$/, '')
  const chosen = /☒/.test(withBoxes(cell)) ? tickedChoices(cell) : undefined
  // "Nein / non"
  const [one = '', other] = cell.toLowerCase().split(' / ')
  if (other && YES.test(one) && YES.test(other)) return 'yes'
  if (other && NO_IN_FULL.test(one) && NO_IN_FULL.test(other)) return 'no'
  const word = chosen && wordsInEnglish(chosen).toLowerCase()
  return word && YES.test(word) ? 'yes' : word && NO_IN_FULL.test(word) ? 'no' : cell
}
const YES = /^(?:yes|kyllä|ja|jah|jā|taip|igen|oui|s[ií]|sì|sim|tak|[aá]no|da|да|так|ναι|evet)$/
const NO_IN_FULL = /^(?:no|ei|nein|nee|ne[ij]|nem|nē|non|n[aã]o|nie|ne|nu|нет|не|ні|όχι|hayır)$/

/** One column that holds words, or letters that the report explains */
function inWords(
  columns: readonly Column[],
  headings: readonly Heading[],
  groups: readonly (readonly (readonly string[])[])[],
  legend: Legend,
): Scheme[] {
  const isExplained = (at: number) => {
    const cells = groups.flat().flatMap(row => row[at] || [])
    const codes = cells.filter(cell => legend.has(cell))
    return codes.length > 0.8 * cells.length && codes.some(cell => DECIDED.test(legend.get(cell)!))
  }
  // Several columns with the same signs are a checklist.
  const coded = columns.flatMap((_, at) => (headings[at]!.kind === 'other' && isExplained(at) ? [at] : []))
  // Three films of each weld are no code 3.
  const varied = coded.filter(at => new Set(groups.flat().flatMap(row => row[at] || [])).size > 1)
  const isAlike = (one: number, other: number) => columns[one]!.label === columns[other]!.label
  // One film may be the only one with a reject.
  const explained = varied.length > 0 ? coded.filter(at => varied.some(other => isAlike(at, other))) : coded
  // "Acceptable" and "Repair" under "Remarks", beside what each film shows
  const isJudging = (at: number) => {
    const cells = groups.flatMap(([first]) => first?.[at] || [])
    const judges = (cell: string) =>
      cell.length < LONGEST_WORD && (statedInWords(wordsInEnglish(cell)) !== '' || verdictOf(cell) === 'Retake')
    return cells.length > 1 && cells.length > 0.8 * groups.length && cells.every(judges)
  }
  const ways = columns.flatMap((_, at): (Scheme & { kind: string })[] => {
    const { isEarlier, isFinal } = headings[at]!
    const kind = headings[at]!.kind === 'seen' && isJudging(at) ? 'status' : headings[at]!.kind
    const rating = {
      accept: 0.6,
      reject: 0,
      retake: 0,
      result: 1.2,
      // "Joint status" beside the result of each film
      status: isFinal ? 1.2 : 1,
      seen: 0.5,
      stage: 0,
      other: 0.45,
      never: 0,
    }[kind]
    if (!rating) return []
    // A letter tells a result under a heading of results, or where the report says what it means.
    const isSure = kind === 'result' || kind === 'status'
    const isTold = explained.length === 1 && explained[0] === at
    const { label, group, written = '' } = columns[at]!
    const isAsked = [label, group, wordsInEnglish(written)].some(text => ASKS.test(text))
    const isOfLeaks = /^(?:any )?(?:leak|bubble)/i.test(columns[at]!.label)
    // "P / F", "S/U"
    const [accepts, rejects] = lettersOf(columns[at]!)
    const of = (row: readonly string[]): Verdict => {
      const cell = isAsked ? answerIn(row[at] ?? '') : (row[at] ?? '')
      if (cell === '') return legend.get('') ?? ''
      // "See B", "Indication – see 2 below": the list of indications tells it.
      if (tellsOfList(cell) && statedInWords(wordsInEnglish(cell)) === '') return ''
      if (isOfLeaks && (isYes(cell) || NO.test(cell))) return isYes(cell) ? 'Reject' : 'Accept'
      if (isOneOf(cell, accepts)) return 'Accept'
      if (isOneOf(cell, rejects)) return 'Reject'
      if (isAsked && isYes(cell)) return 'Accept'
      if (isAsked && NO.test(cell)) return 'Reject'
      if (!isSure && ((cell.length < 3 && !/^ok$/i.test(cell) && !legend.has(cell)) || OF_OTHERS.test(cell))) return ''
      // "L.O.F. side wall – T.B.R."
      const codes = (DENIED.test(cell) ? '' : cell)
        .split(/[\s,;]+/)
        .flatMap(word => (word.length > 2 ? (legend.get(word) ?? legend.get(word.replace(/\.$/, '')) ?? []) : []))
      const told = codes.includes('Reject') ? 'Reject' : codes.includes('Accept') ? 'Accept' : undefined
      if (isSure && !legend.has(cell) && tickOrCross(cell)) return tickOrCross(cell)
      const whole = verdictOf(cell, legend)
      const verdict = whole === 'Repaired - Accept' ? whole : (told ?? whole)
      // "One planar indication, 40 mm long. The weld is not acceptable."
      if (verdict === 'Unclear' && /\S+ \S+ \S+ \S/.test(cell))
        return saidOf(wordsInEnglish(cell)) || (isSure ? verdict : '')
      return verdict === 'Unclear' && !isSure ? '' : verdict
    }
    return [
      {
        rating:
          (isOfLeaks ? 0.8 : 1) *
          (rating + (isTold ? 0.6 : 0) + (isFinal ? 0.2 : /^results?$/i.test(columns[at]!.label) ? 0.1 : 0)) *
          (isEarlier ? 0.3 : 1),
        columns: new Set([at]),
        isNamed: kind === 'result' && !isEarlier,
        of,
        kind,
      },
    ]
  })
  // Of a checklist no single column judges the weld.
  const inLetters = ({ columns }: Scheme) =>
    groups.flat().filter(row => /\p{L}{2}/u.test(row[[...columns][0]!] ?? '')).length > 0.4 * groups.flat().length
  const others = ways.filter(way => way.kind === 'other' && says(way, groups))
  const told = others.filter(({ columns }) => explained.length === 1 && columns.has(explained[0]!))
  const deciding = told.length > 0 ? told : others.length > 1 ? others.filter(inLetters) : others
  const last = deciding.filter(({ columns }) => headings[[...columns][0]!]!.isFinal)
  const [only, more] = last.length === 1 ? last : deciding
  // Where one column holds the results, the points of a checklist before it are none.
  const haveResults = ways.some(way => way.kind === 'result' && says(way, groups))
  const isOne = !haveResults && (!others.length || (only && !more))
  return [
    ...ways.filter(way => way.kind !== 'other' || (isOne && (way === only || !others.length))),
    ...together(columns, ways, groups, legend),
    ...inTurn(columns, headings, ways),
    ...(explained.length > 1 ? [worstOf(explained, legend)] : []),
  ]
}

/** "Accepted", "Not acceptable" */
const LONGEST_WORD = 20

/** "Reinsp.", "After repair 1" */
export const AGAIN =
  /^(?:result )?(?:re-?(?:insp|test|exam|check)\w*|after repair|repaired)\b|\bafter (?:the )?repair$/i

/** "1st   2nd" below "Result" */
const SECOND = /\b(?:2nd|second)\b/i

/** "Initial test   After repair 1   After repair 2", each over "P/F": the last one that was made holds. */
function inTurn(
  columns: readonly Column[],
  headings: readonly Heading[],
  ways: readonly (Scheme & { kind: string })[],
): Scheme[] {
  // "X-ray result" and "Re-X-ray result"
  const labels = columns.map(({ label }) => label.toLowerCase())
  const isRepeated = (label: string) => labels.includes(`re-${label.toLowerCase()}`)
  const isRepeating = (label: string) => labels.some(other => `re-${other}` === label.toLowerCase())
  const turns = ways.filter(({ kind, columns: own }) => {
    const [at] = own
    const { label, group } = columns[at!]!
    const isTurn =
      headings[at!]!.isEarlier || AGAIN.test(group) || AGAIN.test(label) || SECOND.test(`${group} ${label}`)
    return kind === 'result' && (isTurn || isRepeated(label) || isRepeating(label))
  })
  const [first = -1] = turns[0]?.columns ?? []
  if (turns.length < 2 || !(headings[first]!.isEarlier || isRepeated(labels[first]!))) return []
  const of = (row: readonly string[]): Verdict => {
    const verdicts = turns.map(way => way.of(row)).filter(Boolean)
    return verdicts.at(-1) === 'Accept' && verdicts.includes('Reject') ? 'Repaired - Accept' : (verdicts.at(-1) ?? '')
  }
  return [{ rating: 1.3, columns: new Set(turns.flatMap(way => [...way.columns])), isNamed: true, of }]
}

/** "Root   Cap outside   Cap inside" over "1   1   3", which the report explains */
const worstOf = (columns: readonly number[], legend: Legend): Scheme => ({
  rating: 0.55,
  columns: new Set(columns),
  isTogether: true,
  of: row =>
    worst(
      columns.flatMap(at => {
        const cell = row[at] ?? ''
        // "RX", which the report does not explain
        return legend.get(cell) || (/^\p{Lu}{1,3}$/u.test(cell) ? 'Unclear' : [])
      }),
    ),
})

/** "NO APTO" beside "APTO" */
const DENIED = /^(?:not?|non|nicht|niet|nie|ikke|ej|não) /i

type Groups = readonly (readonly (readonly string[])[])[]
const says = ({ of }: Scheme, groups: Groups) =>
  groups.flat().filter(row => DECIDED.test(of(row))).length > 0.4 * groups.flat().length

/** "Evaluation by film position" over "1   2   3" */
const OF_FILMS =
  /\b(?:films?|views?|shots?) (?:position|section|location|segment|no)|\b(?:per|par|pro|por|by) (?:each )?film\b/i
const FILM =
  /^(?:films?|views?|shots?|exp\w*\.?) ?\d$|^film section \d+[-–]\d+$|^\d{1,3} ?[-–] ?\d{1,3}(?: ?\/ ?[A-F])?$|^[A-F] ?[-–] ?[A-F]$/i

/** "Film 1   Film 2" or "0–1   1–2   2–0" over "1   Aa 1   D 2": the weld is as good as the worst of them. */
function byFilms(films: readonly number[], legend: Legend): Scheme[] {
  if (films.length < 2) return []
  const of = (row: readonly string[]): Verdict => {
    const each = films.flatMap(at =>
      row[at] && !isBlank(row[at]) ? [row[at].split(/[\s,;/]+/).flatMap(code => legend.get(code) || [])] : [],
    )
    // "BT" names a defect, and no result.
    return each.every(told => told.length > 0) ? worst(each.flat()) : ''
  }
  return [{ rating: 0.8, columns: new Set(films), of }]
}

/** "1   2   3   4   5" below "Result", one of which each film has ticked */
function graded(columns: readonly Column[], legend: Legend): Scheme[] {
  const grades = columns.flatMap(({ label, group, isOther }, at) =>
    !isOther && /^\d$/.test(label) && legend.has(label) && isOfResults(group) ? [at] : [],
  )
  if (grades.length < 3) return []
  const of = (row: readonly string[]) =>
    worst(grades.flatMap(at => (isTick(row[at]) ? (legend.get(columns[at]!.label) ?? []) : [])))
  return [{ rating: 1.3, columns: new Set(grades), isNamed: true, of }]
}

/** "External fillet   Internal fillet", "Visual result   Film result": each must accept the weld. */
function together(
  columns: readonly Column[],
  ways: readonly (Scheme & { kind: string })[],
  groups: Groups,
  legend: Legend,
): Scheme[] {
  /** "N/A" says that there was nothing to examine, and so may a dash. */
  const isGap = (cell = '') => /^[–—-]?$/.test(cell) && !legend.has(cell)
  const lastWord = (way: Scheme) => columns[[...way.columns][0]!]!.label.split(' ').at(-1)!.toLowerCase()
  return ['result', 'other'].flatMap(kind => {
    const all = ways.filter(way => way.kind === kind && says(way, groups))
    // "No indications" beside "acceptable" is what was found.
    const tellsFindings = ({ columns: [at] }: Scheme) =>
      groups.flat().every(row => statedInWords(wordsInEnglish(row[at!] ?? '')) === '' && !legend.has(row[at!] ?? ''))
    const alike = all.every(tellsFindings) ? all : all.filter(way => !tellsFindings(way))
    const [first] = alike
    if (
      !first ||
      alike.length < 2 ||
      alike.some(way => way.rating !== first.rating || lastWord(way) !== lastWord(first))
    )
      return []
    // "Endoscope does not pass the valve" beside a dash under "Inside"
    const filled = alike.map(({ columns: [at] }) => groups.flat().filter(row => !isGap(row[at!])).length)
    const isMissing = (row: readonly string[]) =>
      alike.length === 2 &&
      alike.some(({ columns: [at] }, way) => isGap(row[at!]) && filled[way]! > 0.7 * groups.flat().length) &&
      !alike.every(({ columns: [at] }) => isGap(row[at!]))
    const of = (row: readonly string[]): Verdict => {
      const verdicts = alike.map(way => way.of(row))
      if (isMissing(row) && !verdicts.includes('Reject')) return 'Unclear'
      return verdicts.includes('Reject')
        ? 'Reject'
        : verdicts.includes('Unclear')
          ? 'Unclear'
          : verdicts.reduce(standing, '')
    }
    return [
      {
        ...first,
        isTogether: true,
        rating: 1.05 * first.rating,
        columns: new Set(alike.flatMap(way => [...way.columns])),
        of,
      },
    ]
  })
}
