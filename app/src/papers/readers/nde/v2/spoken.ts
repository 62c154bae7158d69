// Reads the results that a report tells outside of its tables: in sentences on single welds and on all others, by what is
// ticked for the whole report, or below the heading of each weld.
import type { LayoutLine } from '../../document.ts'
import { cellsOf } from '../../layout-tables.ts'
import { headsSignatures, isLegend } from '../findings.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { conclusionIn, isOfRepair } from './conclusions.ts'
import { legendIn } from './legend.ts'
import { saidOf } from './said.ts'
import { tickOrCross } from '../ticks.ts'
import { type Verdict, verdictOf } from '../verdicts.ts'
import { weldsOfCell } from '../weld-cell.ts'
import type { Place } from './places.ts'
import type { Log } from './welded.ts'
import type { KnownWeld, Named } from './welds.ts'

/** In the order of the report. */
interface Statement {
  /** The welds that it names, or all, or all others */
  about: readonly Subject[] | 'all' | 'others'
  /**
   * Empty where `isExcluded` is set; other statements are made once a verdict has been found.
   */
  verdict: Verdict
  /** They were not examined, or are no part of the report. */
  isExcluded?: boolean
  /** A choice or a conclusion, rather than one sentence of many */
  isFinal?: boolean
  line: string
  /** The weld whose heading stands above it */
  section: Subject | undefined
  /** Where it says so of all */
  places?: ReadonlySet<Place> | undefined
}

/**
 * A weld as the report names it. Where no known weld matches, `weld` is undefined and the token
 * alone tells it from others.
 */
export interface Subject extends Named {
  weld: KnownWeld | undefined
}

/**
 * The verdict may be empty: for a weld that was excluded, or for a sole weld of which nothing was
 * said.
 */
export interface Spoken {
  subject: Subject
  verdict: Verdict
  line: string
}

const OTHERS = /\bother welds?\b|\b(?:others?|remaining|rest(?: of(?: the)?)?)\b.{0,30}\b(?:welds?|joints?|seams?)\b/i
const ALL = /\b(?:all|both|each|the (?:above|listed|examined|inspected|tested))\b.{0,40}\b(?:welds?|joints|seams)\b|\b(?:welds|joints|seams) (?:in the|listed|above|examined|inspected|tested|on page)\b/i
const EXCEPT = /\b(?:with the )?except(?:ing|ion)?(?: (?:for|of))?\b|\b(?:excluding|other than|apart from|save for)\b/i

/** `tabled`: the welds of its tables. */
export function resultsSpoken(lines: readonly LayoutLine[], tabled: readonly Subject[], log: Log): Spoken[] {
  const reader = new Reader(log, tabled)
  // The order of the report matters: headings, places and the weld last named hold for what
  // follows. Results wait for the end, since a sentence on all welds also counts for those listed
  // after it.
  for (const paragraph of paragraphsOf(lines)) reader.read(paragraph)
  return reader.results()
}

/**
 * Gathers statements and the welds that they may be about, paragraph by paragraph, and decides at
 * the end which statement counts for which weld. The fields below `#universe` carry context from
 * one paragraph to the next.
 */
class Reader {
  #log: Log
  #statements: Statement[] = []
  /**
   * Each weld once, those of the tables first. Results are given for these alone, so a weld that
   * is not listed here gets none.
   */
  #universe: Subject[] = []
  #sections: Subject[] = []
  #section: Subject | undefined
  /**
   * The welds last named in prose. A later sentence with a verdict but no name is taken to be
   * about them. A paragraph that is not prose replaces them by the welds of its heading, or by
   * none.
   */
  #subject: readonly Subject[] = []
  #places: string[] = []
  #isBelowLabel = false
  #isOfRepair = false
  #above = ''

  constructor(log: Log, tabled: readonly Subject[]) {
    this.#log = log
    this.#list(tabled)
  }

  #subjects = (named: readonly Named[]): Subject[] => {
    const welds = this.#log.find(named)
    return named.map((one, at) => ({ ...one, weld: welds[at] }))
  }

  #list(subjects: readonly Subject[]): void {
    for (const one of subjects) if (!this.#universe.some(other => isSame(one, other))) this.#universe.push(one)
  }

  #say(said: Omit<Statement, 'section'>): void {
    // A weld named with a verdict joins the universe. One that is named just as excluded does not,
    // and gets no result unless it is listed elsewhere.
    if (Array.isArray(said.about) && said.verdict) this.#list(said.about)
    this.#statements.push({ ...said, section: this.#section })
  }

  read({ text, cells }: Paragraph): void {
    const { index } = this.#log
    const mentions = index.mentions(text)
    // Newest first and three at most. This comes before the return below, so that a place named in
    // a legend or above signatures still counts for the lines that follow.
    if (mentions.length > 0) this.#places = [mentions.map(mention => mention.text).join(', '), ...this.#places].slice(0, 3)
    if (isLegend(cells) || headsSignatures(cells) || legendIn([text]).size > 0) return
    const english = wordsInEnglish(text)
    this.#isOfRepair ||= isOfRepair(english)
    const isOfWelds = OF_WELDS.test(english)
    const headed = HEADS.test(english) ? this.#subjects(namedIn(text, this.#places, this.#log, false)) : []
    // A heading opens a section if something stands beside it, as in "Weld: FW 3   DN100".
    // Repeating the heading of the open section changes nothing.
    if (headed.length > 0 && cells.length > 1 && !(this.#section && isSame(headed[0]!, this.#section))) {
      this.#section = headed[0]!
      this.#sections.push(this.#section)
    }
    // A conclusion is recorded as final for all welds or the whole section. With "except" or
    // "remaining welds" it would cover the very welds that it leaves out, so such a paragraph is
    // read by its sentences or cells instead.
    const concluded = OTHERS.test(english) || EXCEPT.test(english) ? '' : conclusionIn(english, this.#above)
    this.#above = english
    // One cell with three words or more: "All welds accepted" is prose, "Welds accepted" goes to
    // `#form`.
    const isProse = cells.length === 1 && /\S \S+ \S/.test(text)
    if (concluded) this.#say({ about: this.#section ? [this.#section] : 'all', verdict: concluded, isFinal: true, line: text })
    else if (isProse) for (const sentence of sentencesIn(text)) this.#sentence(sentence)
    else this.#form(text, cells)
    // Set last, because `#form` and `#sentence` still need to know about the paragraph above.
    // "Welds inspected:" is a label for the next line, but "Weld 3" is none, having a digit.
    this.#isBelowLabel = isOfWelds && !/\d/.test(text)
    if (!isProse) this.#subject = headed
  }

  /** A list of welds, or a row that no table has */
  #form(text: string, cells: readonly string[]): void {
    const named = this.#subjects(namedIn(text, this.#places, this.#log, this.#isBelowLabel))
    // In "Total welds 12" the number counts welds and names none.
    if (!/\btotals?\b|^\W*sum\b/i.test(wordsInEnglish(text))) this.#list(named)
    // "V2.1 ✓   V2.2 ✗"
    for (const cell of cells) {
      const [, token = '', tick = ''] = /^(\S*\d\S*) ([✓✔✗✘])$/.exec(cell) ?? []
      const verdict = tickOrCross(tick)
      const about = verdict ? this.#subjects(namedIn(token, this.#places, this.#log, true)) : []
      if (verdict && about.length > 0) this.#say({ about, verdict, line: text })
    }
    const said = cells.map(cell => (/\p{L}{4}/u.test(cell) && cell.length < 40 ? saidOf(wordsInEnglish(cell)) : '')).filter(Boolean)
    // For short rows such as "W3   OK", where the second cell is a bare word and nothing was found
    // so far.
    if (!said.length && cells.length === 2 && /^\p{L}{2,}\.?$/u.test(cells[1]!)) said.push(verdictOf(cells[1]))
    // Accept twice is one verdict. Accept beside Reject leaves `other` filled, and the line then
    // says nothing, as it may be a choice still printed in full.
    const [verdict = '', other] = new Set(said)
    if (verdict && !other && (named.length > 0 || this.#section)) this.#say({ about: named.length > 0 ? named : [this.#section!], verdict, line: text })
  }

  #sentence(written: string): void {
    const said = wordsInEnglish(written)
    const named = this.#subjects(namedIn(written, this.#places, this.#log, this.#isBelowLabel))
    const { main, exceptions } = exceptionsIn(said)
    const verdict = saidOf(main)
    // A verdict in the same sentence goes before the exclusion. Without any names the statement
    // applies to no weld.
    if (EXCLUDED.test(said) && !verdict) {
      this.#say({ about: named, verdict: '', isExcluded: true, line: written })
      return
    }
    if (named.length > 0) this.#subject = named
    // One that is named in passing may be the weld beside it.
    if (named.length > 1 || this.#isBelowLabel || EXAMINED.test(said)) this.#list(named)
    if (!verdict) return
    if (exceptions) {
      this.#say({ about: 'others', verdict, line: written })
      // Named welds get a statement of their own, which `#of` prefers to the one on the others.
      // Unless the exception itself tells of a reject, they are left unclear rather than accepted.
      if (named.length > 0) this.#say({ about: named, verdict: saidOf(exceptions) === 'Reject' ? 'Reject' : 'Unclear', line: written })
      return
    }
    // The first that fits wins. "Others" goes before names, since a sentence on the remaining
    // welds may also name those already dealt with.
    const about = OTHERS.test(said) ? 'others' : named.length > 0 ? named : ALL.test(said) ? 'all' : this.#subject.length > 0 ? this.#subject : 'all'
    const places = new Set(this.#log.index.mentions(written).flatMap(mention => [...mention.places]))
    this.#say({ about, verdict, line: written, places })
  }

  results(): Spoken[] {
    const debug = (globalThis as any).DEBUG as ((...all: unknown[]) => void) | undefined
    if (debug) { debug('  universe', this.#universe.map(one => one.token).join(' '), this.#isOfRepair ? 'REPAIR' : '', 'sections', this.#sections.map(one => one.token).join(' ')); for (const one of this.#statements) debug('  ', one.isExcluded ? 'EXCL' : one.verdict, one.isFinal ? 'final' : '', Array.isArray(one.about) ? one.about.map((x: any) => x.token).join(',') : one.about, '|', one.line.slice(0, 110)) }
    const [only, other] = this.#universe
    // Each weld named with a verdict is in the universe, so with a single one there no verdict can
    // be about another, and `#ofSheet` need not look at `about`.
    if (only && !other) return [{ subject: only, ...this.#ofSheet() }]
    return this.#universe.flatMap(subject => {
      const said = this.#of(subject)
      return said ? [{ subject, verdict: said.verdict, line: said.line }] : []
    })
  }

  /** Of one weld: its conclusion, or else the last that was said. */
  #ofSheet(): Pick<Spoken, 'verdict' | 'line'> {
    const all = this.#statements.filter(({ verdict }) => verdict !== '')
    const said = all.findLast(({ isFinal }) => isFinal) ?? all.at(-1)
    const isRepaired = said?.verdict === 'Accept' && this.#isOfRepair
    return { verdict: isRepaired ? 'Repaired - Accept' : (said?.verdict ?? ''), line: said?.line ?? '' }
  }

  #of(subject: Subject): Pick<Statement, 'verdict' | 'line'> | undefined {
    // From the most to the least specific: an exclusion beats any verdict, and what names the weld
    // beats what is said of all. If nothing applies, the weld is left out of the results.
    const own = this.#statements.filter(({ about }) => Array.isArray(about) && about.some(one => isSame(one, subject)))
    if (own.some(({ isExcluded }) => isExcluded)) return { verdict: '', line: own[0]!.line }
    const said = own.findLast(({ isFinal }) => isFinal) ?? own.at(-1)
    if (said) {
      // Reject for a weld and later Accept for the same one gives "Repaired - Accept".
      const wasRejected = said.verdict === 'Accept' && own.some(({ verdict }) => verdict === 'Reject')
      return wasRejected ? { ...said, verdict: 'Repaired - Accept' } : said
    }
    // A statement without places holds everywhere, and a weld that matches no known one cannot be
    // ruled out by its place.
    const isThere = ({ places }: Statement) => !places?.size || !subject.weld || places.has(this.#log.index.of(subject.weld))
    const general = this.#statements.filter(isThere)
    const ofAll =
      general.findLast(({ about, verdict }) => about === 'others' && verdict === 'Accept') ??
      general.findLast(({ about, verdict, isFinal, line }) => about === 'all' && verdict !== 'Repaired - Accept' && (isFinal || TELLING.test(wordsInEnglish(line))))
    // Whom of several welds the report rejects, nobody can tell.
    return ofAll && { verdict: ofAll.verdict === 'Accept' ? 'Accept' : 'Unclear', line: ofAll.line }
  }
}

/** What may be said of all welds, where no word tells of which */
const TELLING = /\b(?:indications?|defects?|discontinuit\w+|accept(?:ed|able)?|satisfactory|welds|joints|seams)\b/i

/**
 * If either has a known weld, both must have the same one, even where their tokens agree. Without
 * any, "w3" and "W3" are the same.
 */
const isSame = (one: Subject, other: Subject): boolean =>
  one.weld || other.weld ? one.weld === other.weld : one.token.toUpperCase() === other.token.toUpperCase()

const EXCLUDED =
  /\b(?:could not be|can ?not be|not (?:yet )?(?:been )?(?:examined|inspected|tested|radiographed|accessible|part of|included|covered|inspect\w*)|by others|in another report|no access|not available|hold for|pending|await\w*|to follow)\b/i

/** "Except for weld 3, all welds were accepted.", "All welds comply, except weld 3: to be repaired." */
function exceptionsIn(sentence: string): { main: string; exceptions: string } {
  const at = EXCEPT.exec(sentence)
  if (!at) return { main: sentence, exceptions: '' }
  const behind = sentence.slice(at.index + at[0].length)
  // Enough words before "except" make the main clause. A lead such as "Note: " is cut off first,
  // so that it does not pass for one.
  if (/\p{L}{3}.*\p{L}{3}/u.test(sentence.slice(0, at.index).replace(/^\w+[.:] /, ''))) return { main: sentence.slice(0, at.index), exceptions: behind }
  // The exception comes first and ends at the comma: "Except for weld 3, all welds were accepted."
  // gives " weld 3" and " all welds were accepted."
  const comma = behind.indexOf(',')
  return comma === -1 ? { main: sentence, exceptions: '' } : { main: behind.slice(comma + 1), exceptions: behind.slice(0, comma) }
}

interface Paragraph {
  /**
   * The cells joined by three blanks, by which `namedIn` parts them again.
   */
  text: string
  cells: string[]
}

/** Lines of running text that go on in the next one are one paragraph. */
function paragraphsOf(lines: readonly LayoutLine[]): Paragraph[] {
  const paragraphs: Paragraph[] = []
  for (const line of lines) {
    const cells = cellsOf(line).map(cell => cell.s)
    const text = cells.join('   ')
    const above = paragraphs.at(-1)
    const goesOn = above?.cells.length === 1 && cells.length === 1 && above.text.length > 60 && !/[.:]$/.test(above.text)
    if (goesOn) {
      // "accept-" and "able" become "acceptable"; after a capital or a digit the hyphen stays.
      const isWrapped = /\p{Ll}-$/u.test(above.text)
      above.text = `${isWrapped ? above.text.slice(0, -1) : `${above.text} `}${text}`
      above.cells = [above.text]
    } else if (text) paragraphs.push({ text, cells })
  }
  return paragraphs
}

const ABBREVIATED =
  /(?:\b(?:no|nos|nr|sta|rev|dwg|fig|sec|sect|app|art|para|tbl|cl|max|min|approx|incl|st|mr|dr|bl|pos|ref|rep|ind|e\.g|i\.e|z\.b|o\.k|n|sh|sht)|(?:^|\s)\p{Lu})\.$/iu

export function sentencesIn(text: string): string[] {
  const sentences: string[] = []
  let start = 0
  // Needs a blank and then a capital or a digit, so "2.5" stays whole. In "Weld no. 3" the
  // abbreviation is skipped and `start` stays where it was.
  for (const { index } of text.matchAll(/[.!?;](?=\s+(?:\p{Lu}|\d))/gu)) {
    if (ABBREVIATED.test(text.slice(start, index + 1))) continue
    sentences.push(text.slice(start, index + 1).trim())
    start = index + 1
  }
  return [...sentences, text.slice(start).trim()].filter(Boolean)
}

const EXAMINED = /\b(?:examined|inspected|tested|radiographed|presented|offered|scanned|checked)\b/i
/**
 * "Weld type" or "Joint length" is no label for a list of welds.
 */
const OF_WELDS = /\b(?:welds?|joints?|seams?)\b(?! ?(?:prep|type|process|by|length|map))/i
/** "Weld: FW 3   DN100", "ISO 4401   JOINT J-02" */
const HEADS = /(?:^|\s{3})(?:field |shop )?(?:weld|joint|seam)\b\.?(?: ?(?:no|number|#|id|ident\w*)\b\.?)?(?: ?: ?|\s+)\S*\d/i

/**
 * Measures are no welds: "12 mm" and "50%" do not match, nor does the 3 of "3.5".
 */
const NUMBER = String.raw`(?:[A-Z]{1,3}[- ]?)?\d{1,4}[A-Z]?(?![\w.,/"”″%°]*\d)(?! ?(?:(?:mm|cm|m|in|inch)\b|[%"”″°]))`
const AND = String.raw`(?: ?[,;&/–-] ?| (?:and|to|thru|through|y|e|et|und|og|och|en|i|a|à|bis|al|do|t\/m) )(?:and |y |e |et |und )?`
/** "Welds 1, 2 and 7", "weld no. 6" */
const LIST = new RegExp(
  String.raw`\b(?:welds?|joints?|seams?)\b(?: (?:offered|examined|inspected|tested|shot|presented))?(?:[. ]*(?:nos?|numbers?|nr|n|#)\b\.?|[. ]*[nN][º°])?[.: ]*(${NUMBER}(?:${AND}${NUMBER})*)`,
  'giu',
)
/**
 * Finds "J-02" without a label, but not within "A/J-02".
 */
const LETTERED = /(?<![\p{L}\d./-])\p{Lu}{1,4}-?\d{1,5}[A-Z]?(?![\p{L}\d"”″])/gu

/** It lists welds, and says nothing else. */
const isPure = (cell: string): boolean =>
  !/\p{L}{3}/u.test(cell.replace(/\b(?:and|thru|through|und|bis|weld|joint|welds|joints|nos?)\b/gi, ' ').replace(/\([^()]*\)/g, ' '))

/** Plain numbers and the letters of others count behind "weld" alone, or where a line lists nothing else below such a label. */
function namedIn(text: string, near: readonly string[], log: Log, isBelowLabel: boolean): Named[] {
  // Cuts out places, lest their numbers pass for welds. It goes from the last to the first, so
  // that the offsets of those still to be cut remain right.
  const rest = log.index.mentions(text).reduceRight((left, { start, end }) => `${left.slice(0, start)} ${left.slice(end)}`, text)
  const isKnown = (token: string) => !/^R\d$|\.$/.test(token) && log.has(token, near)
  const isWritten = (token: string) => !/^R\d$|\.$/.test(token) && log.writes(token, near)
  const cells = rest.split(/\s{3,}/).filter(cell => /[\p{L}\d]/u.test(cell))
  const each = cells.map(cell => weldsOfCell(cell, log.prefixes))
  // More than 0.7 of the cells must hold known welds and nothing else: three of four will do, two
  // of three will not. No cells make no list.
  const isList = each.filter(own => own.length > 0 && own.every(isKnown)).length > 0.7 * cells.length
  const tokens = cells.flatMap((cell, at) => {
    const own = each[at]!
    const label = at > 0 && !/\d/.test(cells[at - 1]!) ? wordsInEnglish(cells[at - 1]!) : ''
    // Beside a label such as "Weld", or in a list, it is enough that a token is known. Elsewhere
    // `log.writes` must agree.
    const isTold = OF_WELDS.test(label) || (isBelowLabel && isList) || (isList && cells.length > 2 && /^\p{L}/u.test(cell))
    if (isPure(cell) && own.length > 0 && own.every(isTold ? isKnown : isWritten)) return own
    const labelled = Array.from(wordsInEnglish(cell).matchAll(LIST), ([, list = '']) =>
      weldsOfCell(list.replace(/[\s,;.:&-]+$/, ''), log.prefixes),
    ).flat()
    return [...labelled.filter(isKnown), ...Array.from(cell.matchAll(LETTERED), ([token]) => token).filter(isWritten)]
  })
  // Tokens spelled alike are kept once, in the order in which they were found.
  return [...new Set(tokens)].map(token => ({ token, near }))
}
