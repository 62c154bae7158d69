// Puts the lines of a specification together again: headings, numbered clauses with their titles, running text,
// list items under their lead sentence, and the rows of tables.
import type { Block, Paragraph } from './blocks.ts'
import { clauseOf, type Item, isBelow, itemOf, type Numbered, type Numbering, numberingOf } from './clause-numbers.ts'
import { asksInWords } from './cues.ts'
import { type Heading, isAppendix, isClassTitle, isHeading, isTitleInCapitals } from './headings.ts'
import { isUnfinished, joinBroken, shortLine } from './line-ends.ts'
import { OpenLists } from './lists.ts'
import { CONTENTS, type PageLine } from './pages.ts'
import { proseIn, RequirementTable } from './tables.ts'

export function paragraphs(pages: readonly PageLine[][]): Block[] {
  const builder = new ParagraphBuilder(pages)
  pages.forEach((page, index) => {
    builder.turnPage(index + 1)
    for (const [at, line] of page.entries()) builder.add(line, nextText(page, at) ?? firstText(pages[index + 1]))
  })
  return joinBroken(builder.blocks)
}

const nextText = (page: readonly PageLine[], at: number): PageLine | undefined =>
  page.slice(at + 1, at + 4).find(line => line.text !== '')

const firstText = (page: readonly PageLine[] = []): PageLine | undefined => page.find(line => line.text !== '')

const CONTENTS_TITLE = /^(?:table of )?contents$/i

/** "Note 1: …", "* …" */
const NOTE = /^(?:notes?:?$|(?:\(?notes?\b\s?\(?\d{0,2}\)?\s?[.:–-]?|\*+)\s\S)/i

/** Nothing else begins with one. */
const BULLET = /^[•▪◦●■□]\s/

/** "API RP 582, Welding Guidelines": each line of a list of standards begins with one. */
export const isStandard = (line: string): boolean =>
  /^(?:ASME|API|ASTM|AWS|AWWA|ASNT|NACE|AMPP|MSS|PCC|ISO|EN|DIN|BS|NORSOK)\b[\s-].*(?:\d|Section)/.test(line)

class ParagraphBuilder {
  readonly blocks: Block[] = []
  private page = 1
  private readonly short: number
  private current: Paragraph | undefined
  private lastLine = ''
  private lastCells = 0
  /** A line that was read together with the one above. */
  private taken: PageLine | undefined
  private isBlankAbove = false
  private isContents = false
  private section = 0
  private clause = ''
  private title = ''
  /** The clause that the title names: those below it stand under it too. */
  private titled = ''
  /** The numbered clauses that the next one may be below, the outermost first. */
  private above: Paragraph[] = []
  private readonly lists = new OpenLists()
  private table: RequirementTable | undefined
  private aboveTable = ''
  private readonly numbering: Numbering

  constructor(pages: readonly PageLine[][]) {
    const lines = pages.flat().map(line => line.text)
    this.short = shortLine(lines)
    this.numbering = numberingOf(lines)
  }

  turnPage(number: number): void {
    this.page = number
    this.isBlankAbove = true
    this.isContents = false
  }

  add(line: PageLine, next: PageLine | undefined): void {
    if (line === this.taken) return
    if (line.text === '') {
      this.isBlankAbove = true
      return
    }
    this.read(line, next)
    this.lastLine = line.text
    this.lastCells = line.cells.length
    this.isBlankAbove = false
  }

  private read(line: PageLine, next: PageLine | undefined): void {
    const { text } = line
    if (this.isOfContents(text)) return this.start(text, { isTitle: true })
    // "…in accordance with clause" stands above a number that opens nothing.
    const isFresh = this.isBlankAbove || !isUnfinished(this.lastLine)
    const heading = isFresh && this.headingOf(text, next)
    if (heading) return this.startSection(heading)
    if (isFresh && isAppendix(text) && /^[^a-z(]/.test(next?.text ?? ''))
      return this.startSection({ num: '', title: text })
    if (this.readTable(line, next)) return

    const clause = isFresh && this.numbering.hasClauseNumbers && clauseOf(text)
    if (clause && (clause.text || this.isInOrder(clause.number))) return this.startClause(clause, next)
    const item = (isFresh || BULLET.test(text) || /[;,.]\s(?:and|or|and\/or)$/.test(this.lastLine)) && itemOf(text)
    if (item) return this.startItem(item)
    if (isFresh && isClassTitle(text)) return this.startTitle(text)
    const isAboveBullets = BULLET.test(next?.text ?? '') && /^[A-Z]\S+(?: \S+){0,4}$/.test(text)
    if (isFresh && (isTitleInCapitals(text) || isAboveBullets) && this.endsShort(text, next))
      return this.startTitle(text)
    if (this.current?.isNumbered && this.current.text === '' && this.endsShort(text, next)) return this.nameClause(text)
    // "Radiography   5%" below "Material   ASTM A106": each line says something of its own.
    if (line.cells.length === 2 && this.lastCells === 2 && !this.lists.isUnmarked && /^[A-Z][a-z]/.test(text))
      return this.start(line.cells.join(': ').replace('::', ':'))
    if (!this.startsNew(text)) return this.append(text)
    if (this.lists.isUnmarked && text.length < 200 && (/^[a-z]/.test(text) || !asksInWords(text)))
      this.startItem({ text })
    else this.start(text)
  }

  private isOfContents(text: string): boolean {
    this.isContents = CONTENTS_TITLE.test(text) || (this.isContents && /\d$/.test(text))
    return this.isContents || CONTENTS.test(text)
  }

  private headingOf(text: string, next: PageLine | undefined): Heading | undefined {
    // "D. Pressure test" above "D.1"
    const [, letter = '', name = ''] = /^([A-Z])[.)]?\s([A-Z][\w ,&/'’()–-]{2,60})$/.exec(text) ?? []
    if (letter && clauseOf(next?.text ?? '')?.number.startsWith(`${letter}.`)) return { num: letter, title: name }
    const heading = isHeading(text)
    if (heading) return this.isNext(heading, next) ? heading : undefined
    // "5 Pressure testing" above "5.1", or "5" and its title on two lines.
    const isNumber = /^\d{1,2}$/.test(text)
    const [, num = '', title = ''] =
      /^(\d{1,2})\.?\s([A-Z][\w ,&/'’()–-]{2,60})$/.exec(isNumber ? `${text} ${next?.text}` : text) ?? []
    const isAboveClause = clauseOf(next?.text ?? '')?.number.startsWith(`${num}.`)
    const isNext = Number(num) === this.section + 1 && (isNumber || isAboveClause || this.standsAlone(text, next))
    // Where a document leaves out the sections that it does not change, "7 Inspection" follows "2 References".
    const isLater = Number(num) > this.section && isAboveClause && !isNumber
    if (!title || asksInWords(title) || !(isNext || isLater)) return undefined
    if (isNumber) this.taken = next
    return { num, title }
  }

  /** "6 Pressure testing" above running text, in a document whose clauses are numbered; no list of such lines. */
  private standsAlone(text: string, next: PageLine | undefined): boolean {
    const isInList =
      this.lists.isOfFigures || this.current?.text.endsWith(':') || /^\d{1,2}[.)]?\s/.test(next?.text ?? '')
    return (this.numbering.hasClauseNumbers || this.section > 0) && !isInList && this.endsShort(text, next)
  }

  /** "1. Butt welds" in a list of clause 5 is no section. */
  private isNext({ num, title }: Heading, next: PageLine | undefined): boolean {
    const number = Number(num)
    return (
      title === title.toUpperCase() ||
      (this.section === 0 && !this.current?.isItem) ||
      number === this.section + 1 ||
      (!this.numbering.hasClauseNumbers && !this.current?.text.endsWith(':') && !this.current?.isItem) ||
      clauseOf(next?.text ?? '')?.number.startsWith(`${number}.`) === true
    )
  }

  /** A number alone on its line may be any figure; as a clause it follows the last one. */
  private isInOrder(number: string): boolean {
    const last = Number.parseInt(this.clause, 10) || this.section
    const first = Number.parseInt(number, 10)
    return !this.table && (!last || [1, last, last + 1, this.section].includes(first))
  }

  private startSection(heading: Heading): void {
    this.blocks.push({ heading, page: this.page })
    this.section = Number(heading.num) || this.section
    this.clause = this.title = ''
    this.current = this.table = undefined
    this.lists.close()
  }

  private startClause({ number, text }: Numbered, next: PageLine | undefined): void {
    this.clause = number
    if (!isBelow(number, this.titled)) this.title = ''
    this.current = undefined
    this.lists.close()
    if (text && this.endsShort(text, next)) this.startTitle(text, true)
    else {
      this.above = this.above.filter(clause => isBelow(number, clause.clause))
      this.start(text, { isNumbered: true, under: this.above.at(-1) })
      this.above.push(this.current!)
    }
  }

  private startTitle(text: string, isNumbered = false): void {
    this.lists.close()
    this.start(text, { isTitle: true, isNumbered })
    this.nameBelow(text)
    this.current = undefined
  }

  /** Its number stands alone on the line above. */
  private nameClause(title: string): void {
    Object.assign(this.current!, { text: title, isTitle: true })
    this.nameBelow(title)
  }

  private nameBelow(title: string): void {
    this.title = title
    this.titled = this.clause
  }

  /** No sentence and no "Holding time: 1 hour", and the next line starts anew: a title. */
  private endsShort(text: string, next: PageLine | undefined): boolean {
    const isShort = text.length < Math.max(this.short, 30) && text.split(' ').length <= 10
    const isWhole =
      !/[.:;,]$|[:=]\s.*\d/.test(text) && !isUnfinished(text) && /^(?:[^a-z(]|[a-z]\)\s)/.test(next?.text ?? '')
    return isShort && isWhole && !asksInWords(text)
  }

  private startItem({ marks, text }: { marks?: Item['marks']; text: string }): void {
    const lead = this.lists.place(marks)
    const cited = this.numbering.citesItems ? this.lists.cited : ''
    const above = this.numbering.hasClauseNumbers ? this.clause : this.section ? String(this.section) : ''
    const clause = cited ? `${above}${above && !cited.startsWith('(') ? '.' : ''}${cited}` : this.clause
    const under = this.above.findLast(({ clause }) => clause === this.clause)
    this.start(text, { isItem: true, isNumbered: cited !== '', lead, under, clause })
  }

  /** The rows of a table count when its headings name an examination, an extent or a percentage. */
  private readTable(line: PageLine, next: PageLine | undefined): boolean {
    const { text } = line
    const caption = /^table\b/i.test(this.lastLine) ? this.lastLine : ''
    // A list of standards has no headings that ask for something: "ASME Section V | Nondestructive Examination".
    const isRow = (this.table && !caption) || isStandard(text)
    const opened = isRow ? undefined : RequirementTable.at(line, caption, next)
    if (opened || this.table?.isHeading(line)) {
      this.table = opened ?? this.table
      if (opened) this.aboveTable = `${caption} ${/[^.;]*:$/.exec(this.current?.text ?? '')?.[0] ?? ''}`
      this.start(line.cells.join(' | '), { isTitle: true })
      return true
    }
    if ((this.table || this.current?.isNote) && this.isNote(text)) {
      this.start(text, /\s/.test(text) ? { isNote: true } : { isTitle: true })
      return true
    }
    const prose = itemOf(text) ? [] : proseIn(line)
    const [first = ''] = line.cells
    const isClauseNumber = /^\d+\./.test(first) && Number.parseInt(first, 10) === this.section
    const isCited =
      this.table?.isNumbered && /^\d[\d.]*$/.test(first) && (!this.numbering.hasClauseNumbers || isClauseNumber)
    const cited = isCited && { clause: first }
    // "6.3   Methods" below a table is a clause again, and so is one that is set as a table.
    const isClause = (line.cells.length < 3 || prose.length > 0) && clauseOf(text) !== undefined
    if (prose.length > 0 && !isClause) {
      for (const cell of prose) this.start(cell, { isItem: true, ...cited })
      return true
    }
    const row = isClause ? undefined : this.table?.row(line)
    if (row) {
      this.start(row.text, { row, isItem: true, above: this.aboveTable, ...cited })
      return true
    }
    const isSecondLine = !isClause && this.table && this.current?.row && text.length < 40 && !itemOf(text)
    if (isSecondLine) this.append(text)
    else this.table = undefined
    return isSecondLine === true
  }

  /** "a) …" below a table is no clause of its own. */
  private isNote(text: string): boolean {
    return NOTE.test(text) || (!this.numbering.citesItems && itemOf(text)?.marks.some(({ mark }) => mark) === true)
  }

  private startsNew(text: string): boolean {
    const { current } = this
    if (!current || current.isTitle || this.isBlankAbove) return true
    if (current.text === '' || !/^[A-Z“"]/.test(text)) return false
    if (isStandard(text) && isStandard(current.text) && !isUnfinished(this.lastLine)) return true
    const end = current.text.slice(-6)
    if (/[.:;]["”)]?$/.test(end)) return !/\b(?:No|Rev|Fig|Para)\.$/.test(end)
    return this.lastLine.length < this.short && !isUnfinished(this.lastLine)
  }

  private start(text: string, parts: Partial<Paragraph> = {}): void {
    const { page, title } = this
    // Below an article every text belongs to a letter, also after the end of a page.
    const clause = (this.numbering.hasArticles && this.current?.clause) || this.clause
    this.current = { text, page, clause, title, isNumbered: false, isItem: false, isTitle: false, ...parts }
    this.blocks.push({ paragraph: this.current })
    if (!this.current.row) this.lists.hold(this.current)
  }

  private append(text: string): void {
    const { current } = this
    if (!current) return this.start(text)
    const isHyphened = /[^\d]-$/.test(current.text)
    current.text += current.text === '' || isHyphened ? text : ` ${text}`
  }
}
