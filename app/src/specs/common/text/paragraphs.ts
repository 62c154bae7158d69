// Puts the lines of a specification together again: headings, numbered clauses with their titles, running text,
// list items under their lead sentence, and the rows of tables.
import { clauseOf, type Item, itemOf, type Numbered } from './clause-numbers.ts'
import { asksInWords } from './cues.ts'
import { type Heading, isAppendix, isHeading, isTitleInCapitals } from './headings.ts'
import { OpenLists } from './lists.ts'
import { CONTENTS, type PageLine } from './pages.ts'
import { proseIn, RequirementTable, type TableRow } from './tables.ts'

export interface Paragraph {
  text: string
  page: number
  /** The clause that it stands in; empty before the first one. */
  clause: string
  /** It begins with that clause's number. */
  isNumbered: boolean
  isItem: boolean
  /** The title of a clause, or a line of the contents: it asks for nothing. */
  isTitle: boolean
  /** The title that it stands under, beside the section's own. */
  title: string
  /** What a list item belongs to: "The following welds shall be radiographed:". */
  lead?: Paragraph
  /** It was a row of a table. */
  row?: TableRow
  /** It stands below a table and says what its marks mean. */
  isNote?: boolean
}

export type Block = { heading: Heading; page: number } | { paragraph: Paragraph }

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

/** No sentence, clause or paragraph ends with one of these: what follows on the next line still belongs to it. */
const UNFINISHED =
  /(?:^|\s)(?:(?:[Cc]lause|[Ss]ection|[Pp]aragraph|[Aa]rticle|[Tt]able|[Ff]igure)s?|[Pp]aras?\.?|[Ff]ig\.|[Nn]os?\.|[Rr]ev\.|of|in|to|and|or|nor|with|by|see|per|than|at|is|are|be|been|shall|must|for|from|on|the|a|an|each|all|least|minimum|maximum|OF|AND|FOR|TO|IN|ASME|API|AWS|ASTM|ISO|EN|NACE)$|,$/

/** "Note 1: …", "* …" */
const NOTE = /^(?:notes?:?$|(?:\(?notes?\b\s?\(?\d{0,2}\)?\s?[.:–-]?|\*+)\s\S)/i

/** Nothing else begins with one. */
const BULLET = /^[•▪◦●■□]\s/

/** A line so much shorter than the others ends its paragraph. */
const SHORT = 0.62

/** Text that is set in two columns has short lines throughout. */
function fullLine(lengths: readonly number[]): number {
  const total = (some: readonly number[]) => some.reduce((sum, length) => sum + length, 0)
  const long = lengths.filter(length => length > 40)
  const counted = total(long) * 2 > total(lengths) ? long : lengths.filter(length => length > 15)
  return Math.min(counted.toSorted((a, b) => a - b)[Math.floor(counted.length * 0.7)] ?? 0, 100)
}

/** "1.04 QUALITY ASSURANCE" above "A." and "1.": together they are cited as 1.04.A.1. */
const ARTICLE = /^\d\.\d\d\s+[A-Z][A-Z ,&/()-]{3,}$/

/** "API RP 582, Welding Guidelines": each line of a list of standards begins with one. */
export const isStandard = (line: string): boolean =>
  /^(?:ASME|API|ASTM|AWS|AWWA|ASNT|NACE|AMPP|MSS|PCC|ISO|EN|DIN|BS|NORSOK)\b[\s-].*(?:\d|Section)/.test(line)

class ParagraphBuilder {
  readonly blocks: Block[] = []
  private page = 1
  /** How long a full line is; Word hands over whole paragraphs. */
  private readonly width: number
  private current: Paragraph | undefined
  private lastLine = ''
  /** A line that was read together with the one above. */
  private taken: PageLine | undefined
  private isBlankAbove = false
  private isContents = false
  private section = 0
  private clause = ''
  private title = ''
  /** The clause that the title names: those below it stand under it too. */
  private titled = ''
  private readonly lists = new OpenLists()
  private table: RequirementTable | undefined
  /** In regulations, and in texts without numbered clauses, the marks of the items are cited. */
  private readonly hasClauseNumbers: boolean
  private readonly citesItems: boolean
  private readonly hasArticles: boolean

  constructor(pages: readonly PageLine[][]) {
    const texts = pages.flat().map(line => line.text)
    this.width = fullLine(texts.map(text => text.length))
    const clauses = texts.filter(text => clauseOf(text))
    const items = texts.filter(text => itemOf(text)?.marks.some(({ mark }) => mark)).length
    const isRegulation = clauses.length > 0 && clauses.every(text => text.startsWith('§'))
    this.hasArticles = texts.filter(text => ARTICLE.test(text)).length > 2
    this.hasClauseNumbers = isRegulation || this.hasArticles || (clauses.length > 0 && clauses.length * 5 >= items)
    this.citesItems = isRegulation || this.hasArticles || !this.hasClauseNumbers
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
    this.isBlankAbove = false
  }

  private read(line: PageLine, next: PageLine | undefined): void {
    const { text } = line
    if (this.isOfContents(text)) return this.start(text, { isTitle: true })
    // "…in accordance with clause" stands above a number that opens nothing.
    const isFresh = this.isBlankAbove || !UNFINISHED.test(this.lastLine)
    const heading = isFresh && this.headingOf(text, next)
    if (heading) return this.startSection(heading)
    if (isFresh && isAppendix(text) && /^[^a-z(]/.test(next?.text ?? ''))
      return this.startSection({ num: '', title: text })
    if (this.readTable(line, next)) return

    const clause = isFresh && this.hasClauseNumbers && clauseOf(text)
    if (clause && (clause.text || this.isInOrder(clause.number))) return this.startClause(clause, next)
    const item = (isFresh || BULLET.test(text) || /[;,.]\s(?:and|or|and\/or)$/.test(this.lastLine)) && itemOf(text)
    if (item) return this.startItem(item)
    if (isFresh && isTitleInCapitals(text) && this.endsShort(text, next)) return this.startTitle(text)
    if (this.current?.isNumbered && this.current.text === '' && this.endsShort(text, next)) return this.nameClause(text)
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
    const heading = isHeading(text)
    if (heading) return this.isNext(heading, next) ? heading : undefined
    // "5 Pressure testing" above "5.1", or "5" and its title on two lines.
    const isNumber = /^\d{1,2}$/.test(text)
    const [, num = '', title = ''] =
      /^(\d{1,2})\.?\s([A-Z][\w ,&/'’()–-]{2,60})$/.exec(isNumber ? `${text} ${next?.text}` : text) ?? []
    const isAboveClause = clauseOf(next?.text ?? '')?.number.startsWith(`${num}.`)
    if (Number(num) !== this.section + 1 || asksInWords(title) || !(isNumber || isAboveClause)) return undefined
    if (isNumber) this.taken = next
    return { num, title }
  }

  /** "1. Butt welds" in a list of clause 5 is no section. */
  private isNext({ num, title }: Heading, next: PageLine | undefined): boolean {
    const number = Number(num)
    return (
      title === title.toUpperCase() ||
      (this.section === 0 && !this.current?.isItem) ||
      number === this.section + 1 ||
      (!this.hasClauseNumbers && !this.current?.text.endsWith(':') && !this.current?.isItem) ||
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
    else this.start(text, { isNumbered: true })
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

  /** No sentence, and the next line starts anew: a title. */
  private endsShort(text: string, next: PageLine | undefined): boolean {
    const isShort = text.length < Math.max(this.width * SHORT, 30) && text.split(' ').length <= 10
    const isWhole = !/[.:;,]$/.test(text) && !UNFINISHED.test(text) && /^[^a-z(]/.test(next?.text ?? '')
    return isShort && isWhole && !asksInWords(text)
  }

  private startItem({ marks, text }: { marks?: Item['marks']; text: string }): void {
    const lead = this.lists.place(marks)
    const cited = this.citesItems ? this.lists.cited : ''
    const above = this.hasClauseNumbers ? this.clause : ''
    const clause = cited ? `${above}${above && !cited.startsWith('(') ? '.' : ''}${cited}` : this.clause
    this.start(text, { isItem: true, isNumbered: cited !== '', lead, clause })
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
      this.start(line.cells.join(' | '), { isTitle: true })
      return true
    }
    if ((this.table || this.current?.isNote) && this.isNote(text)) {
      this.start(text, /\s/.test(text) ? { isNote: true } : { isTitle: true })
      return true
    }
    const prose = itemOf(text) ? [] : proseIn(line)
    const [first = ''] = line.cells
    const cited = this.table?.isNumbered && !this.hasClauseNumbers && /^\d[\d.]*$/.test(first) && { clause: first }
    // "6.3   Methods" below a table is a clause again, and so is one that is set as a table.
    const isClause = (line.cells.length < 3 || prose.length > 0) && clauseOf(text) !== undefined
    if (prose.length > 0 && !isClause) {
      for (const cell of prose) this.start(cell, { isItem: true, ...cited })
      return true
    }
    const row = isClause ? undefined : this.table?.row(line)
    if (row) {
      this.start(row.text, { row, isItem: true, ...cited })
      return true
    }
    const isSecondLine = !isClause && this.table && this.current?.row && text.length < 40 && !itemOf(text)
    if (isSecondLine) this.append(text)
    else this.table = undefined
    return isSecondLine === true
  }

  /** "a) …" below a table is no clause of its own. */
  private isNote(text: string): boolean {
    return NOTE.test(text) || (!this.citesItems && itemOf(text)?.marks.some(({ mark }) => mark) === true)
  }

  private startsNew(text: string): boolean {
    const { current } = this
    if (!current || current.isTitle || this.isBlankAbove) return true
    if (current.text === '' || !/^[A-Z“"]/.test(text)) return false
    if (isStandard(text) && isStandard(current.text) && !UNFINISHED.test(this.lastLine)) return true
    if (/[.:;]["”)]?$/.test(current.text)) return !/\b(?:No|Rev|Fig|Para)\.$/.test(current.text)
    return this.lastLine.length < this.width * SHORT && !UNFINISHED.test(this.lastLine)
  }

  private start(text: string, parts: Partial<Paragraph> = {}): void {
    const { page, title } = this
    // Below an article every text belongs to a letter, also after the end of a page.
    const clause = (this.hasArticles && this.current?.clause) || this.clause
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

/** 15.3.1 is below 15.3, and 1.05.02 below 1.05.00. */
const isBelow = (clause: string, titled: string): boolean =>
  titled !== '' && clause.startsWith(`${titled.replace(/\.0+$/, '')}.`)

/** A paragraph broken by the end of a page, or by a blank line, becomes one again. */
function joinBroken(blocks: Block[]): Block[] {
  const whole: Block[] = []
  for (const block of blocks) {
    const last = whole.at(-1)
    if ('paragraph' in block && last && 'paragraph' in last && continues(last.paragraph, block.paragraph))
      last.paragraph.text += ` ${block.paragraph.text}`
    else whole.push(block)
  }
  return whole
}

function continues(before: Paragraph, after: Paragraph): boolean {
  if (after.isNumbered || after.isItem || after.isTitle || before.isTitle || before.row || before.text === '')
    return false
  return !/[.:;!?]$/.test(before.text) && (/^[a-z(]/.test(after.text) || UNFINISHED.test(before.text))
}
