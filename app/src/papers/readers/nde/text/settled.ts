// Settles what a text says of each weld, where one sentence is about it, another about all, and a third about all others.
import { type Measured, together } from '../../measurements/measured.ts'
import { isRepair, type KnownWeld, type Named } from '../known-welds.ts'
import { detectMethod } from '../methods.ts'
import { wordsInEnglish } from '../other-languages.ts'
import type { Place } from '../places.ts'
import type { Verdict } from '../verdicts.ts'

/** In the order of the report. */
export interface Statement {
  /** The welds that it names, or all, or all others */
  about: readonly Subject[] | 'all' | 'others'
  verdict: Verdict
  /** They were not examined, or are no part of the report. */
  isExcluded?: boolean
  /** A choice or a conclusion, rather than one sentence of many */
  isFinal?: boolean
  /** It is left out of a verdict on all others, and what else is said of it holds. */
  isWeak?: boolean
  line: string
  /** It stands below the heading of one weld, and does not name it. */
  isOfSection?: boolean
  /** Where it says so of all */
  places?: ReadonlySet<Place> | undefined
}

export interface Subject extends Named {
  weld: KnownWeld | undefined
}

export interface Spoken {
  subject: Subject
  verdict: Verdict
  line: string
  /** Said of this weld alone */
  isOwn: boolean
  measured?: Measured
}

/** All that a report tells outside of its tables */
interface Told {
  statements: readonly Statement[]
  subjects: readonly Subject[]
  /** The welds whose headings stand above what is said of them */
  sections: readonly Subject[]
  /** Ground, rewelded and examined again */
  mended: readonly Subject[]
  /** What was seen in them is told apart. */
  noted: readonly Subject[]
  measured: readonly { section: Subject | undefined; measured: Measured }[]
  /** The report is of the examination of a repair. */
  isOfRepair: boolean
  placeOf: (weld: KnownWeld) => Place
}

export function settled(all: Told): Spoken[] {
  const told = { ...all, statements: withConclusionOfAll(all) }
  const { subjects, measured } = told
  const [only, other] = subjects
  const isOfAll = only !== undefined && other === undefined
  const measuredOn = (subject: Subject) => {
    const own = measured.filter(({ section }) => isOfAll || (section && isSame(section, subject)))
    return own.length > 0 ? { measured: together(own.map(({ measured }) => measured)) } : {}
  }
  if (isOfAll) return [{ subject: only, isOwn: false, ...ofSheet(told), ...measuredOn(only) }]
  return subjects.map(subject => ({
    ...{ subject, verdict: '' as const, line: '', isOwn: false },
    ...(ofItself(subject, told) ?? ofAll(subject, told)),
    ...measuredOn(subject),
  }))
}

/** "Weld: W-1", "Weld: W-2" and one result below them are no sheets of single welds. */
function withConclusionOfAll({ statements, sections }: Told): readonly Statement[] {
  if (sections.length < 2) return statements.map(said => (said.isOfSection ? { ...said, about: 'all' } : said))
  const concluded = distinct(statements.flatMap(({ about, isFinal }) => (isFinal && Array.isArray(about) ? about : [])))
  return concluded.length === 1 ? statements.map(said => (said.isFinal ? { ...said, about: 'all' } : said)) : statements
}

/** Of one weld: its conclusion, or else the last that was said. */
function ofSheet({ statements, isOfRepair }: Told): Pick<Spoken, 'verdict' | 'line'> {
  const all = statements.filter(({ verdict }) => verdict !== '')
  const said = all.findLast(({ isFinal }) => isFinal) ?? all.at(-1)
  const isRepaired = said?.verdict === 'Accept' && isOfRepair
  return { verdict: isRepaired ? 'Repaired - Accept' : (said?.verdict ?? ''), line: said?.line ?? '' }
}

type Conclusion = Omit<Spoken, 'subject' | 'measured'>

/** What is said of this weld by its name */
function ofItself(subject: Subject, { statements, mended }: Told): Conclusion | undefined {
  const named = statements.filter(({ about }) => Array.isArray(about) && about.some(one => isSame(one, subject)))
  const strong = named.filter(({ isWeak }) => !isWeak)
  const own = strong.some(({ verdict }) => verdict !== '') ? strong : named
  const reject = own.findLast(({ verdict }) => verdict === 'Reject')
  // "Repair of W-24, if welded by then" takes no reject back.
  if (own.some(({ isExcluded }) => isExcluded) && !reject) return { verdict: '', line: own[0]!.line, isOwn: true }
  const said = own.findLast(({ isFinal }) => isFinal) ?? own.findLast(({ verdict }) => verdict !== '') ?? own.at(-1)
  if (said?.verdict !== 'Accept') return said && { verdict: said.verdict, line: said.line, isOwn: true }
  const isMended = mended.some(one => isSame(one, subject))
  // A reject stands until the report tells of a repair, or of another examination.
  const isAgain = isMended || isNamedRepair(subject, own) || TOLD_AGAIN.test(said.line)
  if (reject && !isAgain) return { verdict: 'Reject', line: reject.line, isOwn: true }
  // "RT result: not acceptable", and below it "MT result: acceptable"
  const method = detectMethod(said.line)
  const ofOther = own.find(({ verdict, line }) => verdict === 'Reject' && ![method, ''].includes(detectMethod(line)))
  if (method && ofOther) return { verdict: 'Reject', line: ofOther.line, isOwn: true }
  return { verdict: isMended || reject ? 'Repaired - Accept' : 'Accept', line: said.line, isOwn: true }
}

/** What is said of all welds, or of all others */
function ofAll(subject: Subject, { statements, noted, placeOf }: Told): Conclusion | undefined {
  const isNoted = noted.some(one => isSame(one, subject))
  const isThere = ({ places }: Statement) => !places?.size || !subject.weld || places.has(placeOf(subject.weld))
  const general = statements.filter(isThere)
  // "This weld does not comply. All others do.": of one that was not recognised
  const isSomeRejected = general.some(({ about, verdict }) => about === 'all' && verdict === 'Reject')
  // "Evaluation: acceptable" and "Evaluation: not acceptable" of two welds that were not recognised
  const concluded = general.filter(({ about, isFinal }) => about === 'all' && isFinal)
  const isVague = ['Accept', 'Reject'].every(one => concluded.some(({ verdict }) => verdict === one))
  if (isVague) return { verdict: 'Unclear', line: concluded.at(-1)!.line, isOwn: false }
  const last =
    general.findLast(({ about, verdict, isFinal }) => about === 'all' && isFinal && verdict === 'Unclear') ??
    general.findLast(({ about, verdict }) => about === 'others' && verdict === 'Accept' && !isNoted) ??
    general.findLast(
      ({ about, verdict, isFinal, line }) =>
        about === 'all' && verdict !== 'Repaired - Accept' && (isFinal || TELLING.test(wordsInEnglish(line))),
    )
  // Whom of several welds the report rejects, nobody can tell.
  return (
    last && {
      verdict: last.verdict === 'Accept' && !isSomeRejected ? 'Accept' : 'Unclear',
      line: last.line,
      isOwn: false,
    }
  )
}

/** What may be said of all welds, where no word tells of which */
const TELLING = /\b(?:indications?|defects?|discontinuit\w+|accept(?:ed|able)?|satisfactory|welds|joints|seams)\b/i

export const isSame = (one: Subject, other: Subject): boolean =>
  one.weld || other.weld ? one.weld === other.weld : one.token.toUpperCase() === other.token.toUpperCase()

export const isSameToken = (one: Subject, other?: Subject): boolean =>
  one.token.toUpperCase() === other?.token.toUpperCase()

export const distinct = (subjects: readonly Subject[]): Subject[] =>
  subjects.filter((one, at) => subjects.findIndex(other => isSame(one, other)) === at)

/** "W12 R1" */
const isNamedRepair = (subject: Subject, own: readonly Statement[]): boolean =>
  own.some(({ about }) => Array.isArray(about) && about.some(one => isSame(one, subject) && isRepair(one.token)))
const TOLD_AGAIN = /\brepair|\bre-?(?:test|exam|inspect|weld|shot|x-?ray|take)|\bagain\b|\bnow\b|\bR[1-3]\b/i
