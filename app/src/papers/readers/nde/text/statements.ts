// Reads the results that a report tells outside of its tables: in sentences on single welds and on all others, by what is
// ticked for the whole report, or below the heading of each weld.
import type { LayoutLine } from '../../document.ts'
import type { Measured } from '../../measurements/measured.ts'
import { withBoxes } from '../choices.ts'
import { headsSignatures, isLegend, isTally } from '../findings.ts'
import type { Named } from '../known-welds.ts'
import { legendIn } from '../legend.ts'
import { verdictOfTitle } from '../lists-of-welds.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import { tellsOfMadeRepair } from '../repairs.ts'
import { weldColumn } from '../result-columns.ts'
import { DEFECT, TO_FOLLOW } from '../tables/remarks.ts'
import { tickOrCross } from '../ticks.ts'
import { decided, type Verdict, verdictOf } from '../verdicts.ts'
import { UNIT } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'
import { weldsIn } from '../welds-in-cell.ts'
import { clausesIn, exceptionsIn, hasExceptions, type Paragraph, paragraphsOf, sentencesIn } from './clauses.ts'
import { conclusionIn, isOfRepair } from './conclusions.ts'
import { namedIn, OF_WELDS, RESULT_LIST } from './named-welds.ts'
import { proseIn } from './prose.ts'
import { LEFT_OUT, saidOf } from './said.ts'
import { distinct, isSame, isSameToken, type Spoken, type Statement, type Subject, settled } from './settled.ts'

const OTHERS = /\bother welds?\b|\b(?:others?|remaining|rest(?: of(?: the)?)?)\b.{0,30}\b(?:welds?|joints?|seams?)\b/i
const ALL =
  /\b(?:all|both|each|the (?:above|listed|examined|inspected|tested))\b.{0,40}\b(?:welds?|joints|seams)\b|\b(?:welds|joints|seams) (?:in the|listed|above|examined|inspected|tested|on page)\b/i

/** `tabled`: the welds of its tables. `measured`: what single lines tell. */
export function resultsSpoken(
  pages: readonly (readonly LayoutLine[])[],
  tabled: readonly Subject[],
  log: Log,
  measured: ReadonlyMap<LayoutLine, Measured> = new Map(),
): Spoken[] {
  const reader = new Reader(log, tabled, measured)
  for (const lines of pages) {
    reader.turnPage()
    for (const paragraph of paragraphsOf(lines)) reader.read(paragraph)
  }
  return reader.results()
}

class Reader {
  #log: Log
  #statements: Statement[] = []
  #universe: Subject[] = []
  #tabled: readonly Subject[]
  /** The welds whose headings stand above what is said of them */
  #sections: Subject[] = []
  /** Those of the last heading: "Weld(s)   21, 22" */
  #headed: readonly Subject[] = []
  #isNewPage = true
  /** Whether this page has named a drawing */
  #isPlaced = false
  #subject: readonly Subject[] = []
  /** The sentence before was about all others. */
  #isOfOthers = false
  /** Ground, rewelded and examined again, as the text tells */
  #mended: Subject[] = []
  #places: string[] = []
  #isBelowLabel = false
  #isOfRepair = false
  /** What the heading says of the welds that are listed below it */
  #list: Verdict | undefined
  /** What was seen in them is told apart: "W-12 crack." */
  #noted: Subject[] = []
  #above = ''
  #measuredIn: ReadonlyMap<LayoutLine, Measured>
  /** With the weld whose heading stands above it */
  #measured: { section: Subject | undefined; measured: Measured }[] = []

  constructor(log: Log, tabled: readonly Subject[], measuredIn: ReadonlyMap<LayoutLine, Measured>) {
    this.#log = log
    this.#measuredIn = measuredIn
    this.#universe.push(...tabled)
    this.#tabled = tabled
  }

  turnPage(): void {
    this.#isNewPage = true
    this.#isPlaced = false
  }

  #subjects = (named: readonly Named[]): Subject[] => {
    const welds = this.#log.find(named)
    return named.map((one, at) => ({ ...one, weld: welds[at] }))
  }

  /** "Except joint 13", which was listed with another drawing than the last one */
  #toldBefore = (named: Subject): Subject => {
    const [only, other] = named.weld ? [] : distinct(this.#universe.filter(one => isSameToken(one, named) && one.weld))
    return only && !other ? only : named
  }

  /** "Joint 9 – wrong filler wire" is of the one in the table, whichever drawing was named last. */
  #inTable = (named: Subject): Subject => {
    const [only, other] = distinct(this.#tabled.filter(one => isSameToken(one, named)))
    return only && !other ? only : named
  }

  #say(said: Statement): void {
    const isOfSection =
      !this.#sections.length || (Array.isArray(said.about) && said.about.some(one => this.#sections.includes(one)))
    // On the sheet of one weld others are named in passing.
    if (Array.isArray(said.about) && said.verdict && isOfSection) this.#universe.push(...said.about)
    this.#statements.push(said)
  }

  read({ text, cells, lines }: Paragraph): void {
    const { index } = this.#log
    const mentions = index.mentions(text)
    if (mentions.length > 0) this.#place(mentions.map(mention => mention.text).join(', '))
    const english = wordsInEnglish(text)
    // "W12 R1 – examined again – NRI – Accept"
    const isOfWeld = cells.length === 1 && /^\S{2,8} /.test(text) && this.#log.writes(text.split(' ')[0]!, this.#places)
    const isExplained = !isOfWeld && legendIn([text]).size > 0
    if (isLegend(cells) || isGlossary(text) || headsSignatures(cells) || isExplained || isTally(english)) return
    // "Welder   L2   L6"
    if (cells.length > 2 && /^welders?\b[^:]*$/i.test(wordsInEnglish(cells[0]!))) return
    this.#isOfRepair ||= isOfRepair(english)
    const isOfWelds = OF_WELDS.test(english)
    const prose = proseIn(cells, {
      isPlace: cell => mentions.length > 0 && mentions.every(({ end }) => end <= cell.length),
      isWeld: cell => this.#log.writes(cell, this.#places),
    })
    const headed = prose?.label ? [] : this.#headedBy(text, english, cells)
    // "Acceptable: Yes   No" is printed for the pen.
    if (PRINTED.test(english) && !/[☒☐]/.test(withBoxes(english))) return
    for (const measured of lines.flatMap(line => this.#measuredIn.get(line) ?? []))
      this.#measured.push({ section: this.#sections.at(-1), measured })
    if (this.#isListed(english, text, cells)) return
    // "Conclusion: W5 conforms. W6 is 308L, and does not conform."
    const isOfEach =
      cells.length === 1 && /\. \p{Lu}/u.test(text) && namedIn(text, this.#places, this.#log, false).length > 0
    // "2-0   ✓   IC, ok" is one film of a weld.
    const isOfFilm = /^\d{1,3} ?[–-] ?\d{1,3} {3}/.test(text)
    const concluded =
      isOfFilm || isOfEach || OTHERS.test(english) || hasExceptions(english) || hasExceptions(text)
        ? ''
        : conclusionIn(english, this.#above)
    this.#above = english
    const isProse = prose !== undefined && /\S \S+ \S/.test(prose.text)
    if (this.#ofOneWeld(cells, text)) return
    if (concluded) this.#conclude(concluded, english, text)
    else if (isProse) for (const sentence of sentencesIn(prose.text)) this.#sentence(sentence)
    else this.#form(text, cells)
    // "11 Examined welds"
    this.#isBelowLabel = isOfWelds && !/\d/.test(text.replace(/^\d{1,2}\.? /, ''))
    if (!isProse) this.#subject = headed
  }

  #place(name: string): void {
    this.#places = [name, ...this.#places].slice(0, 3)
    const section = this.#sections.at(-1)
    // The drawing may stand below the weld.
    const isOfPage = !this.#isPlaced && !this.#isNewPage
    if (section && (!section.weld || isOfPage)) {
      const [placed] = this.#subjects([{ ...section, near: this.#places }])
      if (placed?.weld) Object.assign(section, placed)
    }
    this.#isPlaced = true
  }

  /** The welds that a line names as the heading of what follows */
  #headedBy(text: string, english: string, cells: readonly string[]): readonly Subject[] {
    const [first = '', beside = ''] = cells
    const written = (tokens: readonly string[]) =>
      tokens.every(token => this.#log.writes(token, this.#places))
        ? this.#subjects(tokens.map(token => ({ token, near: this.#places })))
        : []
    // "0231 sht 1, weld 07 (DN200)"
    const [whole = '', place = ''] = cells.length < 3 ? (PLACED.exec(first) ?? []) : []
    if (place && this.#log.index.named(place).places.size > 0) this.#place(place)
    const named = HEADS.test(english) || whole ? this.#subjects(namedIn(text, this.#places, this.#log, false)) : []
    if (named.length > 0 && (cells.length > 1 || ALONE.test(english) || whole)) {
      this.#head(named[0]!)
      // "3. Weld K-10 (after repair)"
      if (/\(after (?:the )?repair\)/i.test(english)) this.#mended.push(named[0]!)
    }
    // "Weld / Isometric   RH2-045-11 / RH-ISO-2-045 sh 1"
    else if (/\d/.test(beside) && !/\d/.test(first) && weldColumn([headingInEnglish(first)]) === 0)
      this.#headAll(written(weldsIn(beside, this.#places, this.#log)))
    // A program may print each weld with its result below it.
    else if (cells.length > 1 && /^\p{L}+-?\d[\w-]*$/u.test(first)) this.#headAll(written([first]))
    return named
  }

  #headAll(named: readonly Subject[]): void {
    if (named.length === 1) this.#head(named[0]!)
    else if (named.length > 1) {
      this.#headed = named
      this.#universe.push(...named)
    }
  }

  /** "A) ACCEPTED JOINTS" over lists of them, "C) RE-SHOOT", "D) NOT TAKEN" */
  #isListed(english: string, text: string, cells: readonly string[]): boolean {
    const title = cells.length === 1 ? /^(?:[A-Z]|\d{1,2})[.)] ?(\D{4,40})$/.exec(english)?.[1] : undefined
    if (title) {
      const verdict = NOT_TAKEN.test(title)
        ? ''
        : verdictOfTitle(title) || (SHOT_AGAIN.test(title) ? 'Retake' : undefined)
      this.#list = verdict
      return verdict !== undefined
    }
    const verdict = this.#list
    if (verdict === undefined) return false
    const named = this.#subjects(namedIn(text, this.#places, this.#log, true))
    if (!named.length) this.#list = undefined
    else this.#say({ about: named, verdict, isExcluded: verdict === '', line: text })
    return named.length > 0
  }

  #head(subject: Subject): void {
    const before = this.#sections.at(-1)
    if (before && isSame(subject, before) && !this.#isNewPage) return
    this.#isNewPage = false
    this.#sections.push(subject)
    this.#headed = [subject]
  }

  #conclude(verdict: Verdict, english: string, line: string): void {
    // "Two welds were acceptable": nobody can tell which.
    const count = COUNTED.exec(english)?.[1]
    if (count && !/\ball\b/i.test(english)) return
    // "Result   5 OK, 6 OK" leaves the third one open.
    const told = /\b(?:both|all|each)\b/i.test(english)
      ? []
      : this.#headed.filter(({ token }) => line.split(/[^\p{L}\d-]+/u).includes(token))
    const about = this.#headed.length > 1 && told.length > 0 ? told : this.#headed
    this.#say({ about: about.length > 0 ? about : 'all', verdict, isFinal: true, line })
  }

  /** "Jt. 9 R1   Rejected. Lack of fusion still seen at film B–C." */
  #ofOneWeld([weld = '', said = '', other]: readonly string[], text: string): boolean {
    const [word = ''] = said.split(/[.,;(]| [–-] /)
    const verdict = other === undefined && weld.length < 20 && RESULT.test(word.trim()) ? verdictOf(word.trim()) : ''
    if (!/Accept|Reject|Retake/.test(verdict)) return false
    const [named, more] = this.#subjects(namedIn(`weld ${withoutLabel(weld)}`, this.#places, this.#log, true))
    if (!named || more) return false
    this.#universe.push(named)
    this.#say({ about: [named], verdict, line: text })
    this.#subject = [named]
    return true
  }

  /** A list of welds, or a row that no table has */
  #form(text: string, cells: readonly string[]): void {
    // Beside a sketch: "All other welds are acceptable."
    const ofOthers = cells.find(cell => /^(?:\S+ ){4}.*\.$/.test(cell) && OTHERS.test(wordsInEnglish(cell)))
    if (ofOthers) {
      this.#sentence(ofOthers)
      return
    }
    const named = this.#subjects(namedIn(text, this.#places, this.#log, this.#isBelowLabel, this.#universe))
    // "Radiographer: T. Roe PCN L2   Signature: T. Roe"
    const signed = SIGNED.exec(wordsInEnglish(cells[0]!))
    if (signed && (!named.length || /^: \p{Lu}/u.test(wordsInEnglish(cells[0]!).slice(signed[0].length)))) return
    // "Welds W1 to W6.   Weld W7 not prepared, not part of this certificate."
    const left = cells.filter(cell => /\S \S+ \S/.test(cell) && EXCLUDED.test(wordsInEnglish(cell)))
    const excluded = left.flatMap(cell => this.#subjects(namedIn(cell, this.#places, this.#log, this.#isBelowLabel)))
    if (excluded.length > 0) this.#say({ about: excluded, verdict: '', isExcluded: true, line: text })
    this.#universe.push(...named)
    // "W-12 Accept   W-13 Reject - crack at toe", "V2.1 ✓   V2.2 ✗"
    const each = cells.flatMap(cell => {
      const [, token = '', said = ''] = /^([^\s:]*\d[^\s:]*) (.+)$/.exec(cell) ?? []
      // "10 LB SAT" is the lift of a yoke.
      if (UNIT.test(said.split(' ')[0]!)) return []
      const [first = ''] = said.split(/ [–-] |[,;(]/)
      const verdict = tickOrCross(said) || (/^\p{L}{2,}(?: |$)/u.test(first) ? decided(verdictOf(first)) : '')
      const about = verdict ? this.#subjects(namedIn(token, this.#places, this.#log, !/\p{L}/u.test(token))) : []
      return about.length > 0 ? [{ about, verdict, line: text }] : []
    })
    if (each.length > 0) {
      for (const said of each) this.#say(said)
      return
    }
    const said = cells
      .map(cell => (/\p{L}{4}/u.test(cell) && cell.length < LONG ? saidOf(wordsInEnglish(cell)) : ''))
      .filter(Boolean)
    // "Film 1 to 3 within code   Continuous bubbles at 5 o'clock. To be repaired and tested again."
    const isDenied = cells.some(cell => cell.length >= LONG && saidOf(wordsInEnglish(cell)) === 'Reject')
    if (isDenied && said.includes('Accept')) return
    const last = cells.length > 1 && /^\p{L}{2,}\.?$/u.test(cells.at(-1)!) ? decided(verdictOf(cells.at(-1))) : ''
    if (!said.length && last) said.push(last)
    // "B   Porosity   Rej" is one more film of the weld above.
    if (
      !named.length &&
      !said.length &&
      cells.length > 2 &&
      /^\S+$/.test(cells.at(-1)!) &&
      verdictOf(cells.at(-1)) === 'Reject' &&
      // "View   Defects   A   R" heads films.
      verdictOf(cells.at(-2)) !== 'Accept'
    )
      said.push('Reject')
    if (!said.length && named.length === 1 && DEFECT.test(text)) this.#noted.push(...named)
    const [verdict = '', other] = new Set(said)
    const about = named.length > 0 ? named : this.#headed
    if (verdict && !other && about.length > 0) this.#say({ about, verdict, line: text })
  }

  #sentence(written: string): void {
    const namedOf = (text: string) =>
      this.#subjects(namedIn(text, this.#places, this.#log, this.#isBelowLabel, this.#universe))
    const whole = wordsInEnglish(written)
    // "Welds accepted: PL-1 (after repair), PL-2"
    const said = RESULT_LIST.test(whole) ? whole.replace(/ ?\([^()]*\)/g, '') : whole
    const { main, exceptions } = exceptionsIn(said)
    if (!exceptions) {
      const clauses = clausesIn(written, part => saidOf(wordsInEnglish(part)) !== '')
      const each = clauses.map(clause => ({
        about: namedOf(clause),
        verdict: saidOf(wordsInEnglish(clause)),
        line: written,
      }))
      const areApart =
        new Set(each.map(({ verdict }) => verdict)).size > 1 && each.every(({ about }) => about.length > 0)
      if (areApart) {
        for (const one of each) this.#say(one)
        return
      }
    }
    // "All welds except 310-3"
    const excepted = this.#subjects(
      Array.from(exceptions.matchAll(/[\w.-]*\d[\w-]*(?! (?:welds|joints|seams|mm)\b)(?![\w-])/g), ([token]) => ({
        token,
        near: this.#places,
      })),
    )
    const isKnown = (one: Subject) => one.weld !== undefined && this.#universe.some(other => isSame(one, other))
    const named = distinct([...namedOf(written), ...excepted.filter(isKnown)])
    const verdict = saidOf(main)
    // "Site joints FJ1 to FJ6, excluding FJ4 (not yet welded)"
    if (exceptions && !verdict && excepted.length < named.length && !EXCLUDED.test(main)) {
      const isExcepted = (one: Subject) => namedOf(exceptions).some(other => isSame(one, other))
      this.#universe.push(...named.filter(one => !isExcepted(one)))
      if (EXCLUDED.test(exceptions))
        this.#say({ about: named.filter(isExcepted), verdict: '', isExcluded: true, line: written })
      return
    }
    if (TO_FOLLOW.test(said) && named.length > 0) {
      this.#say({ about: named, verdict: 'Unclear', line: written })
      return
    }
    if ((EXCLUDED.test(said) || LEFT_OUT.test(written)) && !verdict) {
      this.#subject = []
      this.#say({ about: named, verdict: '', isExcluded: true, line: written })
      return
    }
    if (REJECTS_SOME.test(said)) {
      this.#say({ about: 'all', verdict: 'Unclear', isFinal: true, line: written })
      return
    }
    if ((SHOT_AGAIN.test(said) || NOT_JUDGED.test(said)) && !named.length) {
      const about = this.#subject.length > 0 ? this.#subject : this.#headed
      this.#say({ about, verdict: 'Unclear', line: written })
      return
    }
    if (!named.length && ((OF_STANDARD.test(said) && !OF_FINDINGS.test(said)) || OF_ROW.test(said))) return
    if (named.length > 0) this.#subject = named
    const areOthers = OTHERS.test(said) || (!named.length && this.#isOfOthers)
    this.#isOfOthers = areOthers
    if (!areOthers && tellsOfMadeRepair(said)) this.#mended.push(...this.#subject)
    // One that is named in passing may be the weld beside it.
    if (
      named.length > 1 ||
      this.#isBelowLabel ||
      EXAMINED.test(said) ||
      (OF_WELD.test(said) && !this.#tabled.some(one => isSameToken(one, named[0])))
    )
      this.#universe.push(...named)
    if (!verdict) {
      if (named.length === 1 && DEFECT.test(said)) this.#noted.push(...named)
      return
    }
    if (exceptions) {
      const alone = namedOf(exceptions).map(this.#toldBefore)
      const excluded = named.map(this.#toldBefore).filter(one => alone.some(other => isSame(one, other)))
      if (excluded.length > 0) this.#subject = excluded
      this.#say({ about: 'others', verdict, line: written })
      const isRejected = saidOf(exceptions) === 'Reject'
      const about = named.map(this.#toldBefore)
      if (named.length > 0)
        this.#say({ about, verdict: isRejected ? 'Reject' : 'Unclear', isWeak: !isRejected, line: written })
      // "All welds accepted except one."
      else if (/\b(?:one|two|three|some|few)\b/i.test(exceptions))
        this.#say({ about: 'all', verdict: 'Unclear', isFinal: true, line: written })
      return
    }
    const about = areOthers
      ? 'others'
      : named.length > 0
        ? named.map(this.#toldBefore).map(this.#inTable)
        : ALL.test(said)
          ? 'all'
          : this.#subject.length > 0
            ? this.#subject
            : this.#headed.length > 0 && OF_SECTION.test(said) && !OF_STANDARD.test(said)
              ? this.#headed
              : 'all'
    const places = new Set(this.#log.index.mentions(written).flatMap(mention => [...mention.places]))
    this.#say({ about, verdict, line: written, places, isOfSection: about === this.#headed })
  }

  results(): Spoken[] {
    return settled({
      statements: this.#statements,
      subjects: distinct([...this.#universe, ...this.#sections]),
      sections: distinct(this.#sections),
      ...{ mended: this.#mended, noted: this.#noted, measured: this.#measured },
      isOfRepair: this.#isOfRepair,
      placeOf: this.#log.index.of,
    })
  }
}

/** "Tested to ISO 3452-1, accept. level 2" */
const OF_STANDARD = /\b(?:ISO|EN|ASME|ASTM|AWS|API|DIN|BS|AS|JIS) ?-?[A-Z]?\d/

/** "Pos 7: repaired after RT" is about a row of the table. */
const OF_ROW = /^(?:pos|item|row|s[rl])\b\.? ?(?:no\b\.? ?)?\d{1,3} ?[:–-]/i

const OF_FINDINGS = /\b(?:indications?|defects?|discontinuit\w+|imperfections?|welds?|joints?|seams?)\b/i

/** What may be said of the weld in the heading, and not of a calibration */
const OF_SECTION =
  /\b(?:indications?|defects?|discontinuit\w+|accept\w*|reject\w*|satisfactory|compl(?:y|ies)|conforms?|welds?|joints?|seams?|repair\w*)\b/i

const PRINTED = /\b(?:yes\W{1,9}no|accept\w*\W{2,9}(?:not accept|reject)\w*)\W*$/i

/** "SAT meets the standard · UNSAT exceeds it · EVAL further evaluation" */
function isGlossary(text: string): boolean {
  const parts = text.split(/ ?[·;] ?/)
  return (
    parts.length > 2 && parts.filter(part => /^\p{Lu}[\p{Lu}/]+ [=–-]? ?\p{L}/u.test(part)).length > 0.6 * parts.length
  )
}

/** More than the words of a result */
const LONG = 40

const RESULT = /^(?:(?:not |un)?accept\w*|reject\w*|ok|pass(?:ed)?|fail(?:ed)?|(?:un)?satisf\w*|re-?(?:shoot|take))$/i
const withoutLabel = (weld: string): string => weld.replace(/^(?:weld|joint|seam|jn?t)\b\.? ?(?:no\b\.? ?|#)?/i, '')

/** "Reviewed by   J. Roe   Rejected films are reshot" */
const SIGNED = /\b\p{L}{2,12}ed by\b|^(?:radiographer|inspector|examiner|technician|operator|interpreter|reviewer)\b/iu

const COUNTED = /\b(one|two|three|four|five|six|seven|eight|nine|ten|\d{1,2}) (?:of the )?(?:welds|joints|seams)\b/i

/** "Welds with a rejectable indication above are rejected": which, the reader has to look up. */
const REJECTS_SOME = /\b(?:welds|joints|seams|those) with (?:an? )?.{0,60}\b(?:are|is) (?:rejected|not accept\w*)/i

const EXCLUDED =
  /\bno (?:opinion|decision|result|judge?ment) (?:is|can be|was)\b|\b(?:could not be|can ?not be|not (?:yet )?(?:been )?(?:examined|inspected|tested|radiographed|accessible|part of|included|covered|inspect\w*)|by others|in another report|no access|(?:to|will|shall) be (?:examined|tested|radiographed|x-?rayed|shot|inspected)|not (?:yet )?shot|not yet (?:heat.treated|welded)|(?:own|separate) report|see (?:our |the )?(?:earlier|previous|other|separate|report)|not available|(?:was|were) (?:done|examined|tested|shot) (?:last (?:week|month|night)|yesterday|earlier|previously|already|(?:on )?\d[\d./-]*,? see)|not (?:yet )?(?:offered|presented|ready)|if welded|deferred|postponed|hold for|pending|await\w*|to follow|next (?:sheet|report))\b/i

/** "Joint 17F – one rounded indication, non relevant." */
const OF_WELD = /^(?:(?:weld|joint|seam|jn?t)\b\.? ?(?:no\b\.? ?)?)?[A-Z]{0,4}-?\d{1,4}[A-Z]{0,2} ?(?:[–-] |: )/i

/** "Re-shoot tomorrow before final call." */
const SHOT_AGAIN =
  /^(?:to be )?re-?(?:sho+t|take|x-?ray|scan|test|radiograph)\w*\b(?:$|.*\b(?:tomorrow|next|later|before|when|as soon)\b)/i
const NOT_TAKEN = /\bnot (?:taken|shot|examined|tested|offered|done)\b|\bbalance\b/i
/** "We cannot sentence this weld at present.", "No result can be given for it." */
const NOT_JUDGED =
  /\bresult (?:is )?on hold\b|\bno (?:result|decision|opinion|judge?ment) can be (?:given|made)\b|\bcan(?:no|['’])t (?:yet )?(?:sentence|judge|assess|evaluate|interpret) (?:it|this|the)\b/i

const EXAMINED = /\b(?:examined|inspected|tested|radiographed|presented|offered|scanned|checked)\b/i

/** "Weld: FW 3   DN100", "ISO 4401   JOINT J-02" */
const HEADS =
  /(?:^|\s{3})(?:field |shop )?(?:weld|joint|seam)\b\.?(?: ?(?:no|number|#|id|ident\w*)\b\.?)?(?: ?: ?|\s+)(?:[A-Z]{1,3} )?\S*\d/i
/** "0231 sht 1, weld 07 (DN200)" */
const PLACED = /^(\S*\d{3}\S*?(?: (?:sheet|sht|sh)\b\.? ?\d{1,2})?),? (?:weld|joint|jn?t)\b\.? ?\S*\d.{0,60}(?<!\.)$/i
/** "Weld No.: W-7" */
const ALONE =
  /^(?:field |shop )?(?:weld|joint|seam)\b\.?(?: ?(?:no|number|#|id|ident\w*)\b\.?)? ?: ?(?:[A-Z]{1,3} )?\S*\d\S*$/i
