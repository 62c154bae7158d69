// Every sentence, list item and table row of a specification that asks for something, with its subjects.
import type { Source, SpecRequirement, SpecSection } from './records.ts'
import { type Block, openingOf, type Paragraph } from './text/blocks.ts'
import { type CategoryName, catsOf, faintCategory } from './text/categories.ts'
import { asksInWords, isOrder, isShortOrder } from './text/cues.ts'
import { isStandard } from './text/paragraphs.ts'
import { LISTS_POINTS } from './text/points.ts'
import { standsUnderPressureTest } from './text/pressure-tests.ts'
import { sentences } from './text/sentences.ts'
import { isOfOtherTrade } from './text/trades.ts'
import { setsValue } from './values/key-values.ts'
import { isExtent } from './values/percentages.ts'
import { setsSingleValue } from './values/single-values.ts'

/** A requirement beside the paragraph that it was read from. */
export interface Passage {
  req: SpecRequirement
  paragraph: Paragraph
  /** The sentence or list item by itself. */
  words: string
}

interface SectionBlocks {
  num: string
  title: string
  page: number
  paragraphs: Paragraph[]
}

interface ReadSections {
  sections: SpecSection[]
  passages: Passage[]
  /** They ask for something, but name no quality subject. */
  others: Source[]
}

/** The document's title tells its own trade from others. */
export function readSections(blocks: readonly Block[], document: string): ReadSections {
  const passages: Passage[] = []
  const others: Source[] = []
  const all = inSections(blocks)
  const asks = isWrittenInStatements(all)
    ? (words: string, isItem: boolean) => asksFor(words) || isStatement(words) || (isItem && isShortEntry(words))
    : asksFor
  const sections = all.map(section => {
    const { num, title, page, paragraphs } = section
    const cats = new Set(catsOf(title))
    for (const { paragraph, words, text } of askedIn(section, asks)) {
      const source = { text, clause: paragraph.clause || num, page: paragraph.page }
      const subjects = subjectsOf(paragraph, text, title)
      const cat = subjects[0]
      if (!cat) {
        others.push(source)
        continue
      }
      for (const subject of subjects) cats.add(subject)
      const id = `r${passages.length + 1}`
      const of = { para: paragraph.text, section: `${num} ${title}`.trim(), title: paragraph.title }
      // "Structural steel | UT | 25%" beside "Piping | RT | 10%"
      const [trade] = paragraph.row?.columns ?? []
      const ofRow = trade && /^(?:discipline|trade|work)/i.test(trade.heading) ? trade.value : ''
      const elsewhere = isOfOtherTrade([title, paragraph.title, ofRow], document) && { ofOtherTrade: true as const }
      passages.push({ paragraph, words, req: { id, ...source, ...of, cat, cats: subjects, ...elsewhere } })
    }
    const quality = cats.size > 0 && paragraphs.length > 0
    return { num, title, page, cats: Array.from(cats), quality, text: paragraphs.map(written).join('\n') }
  })
  return { sections, passages, others }
}

function inSections(blocks: readonly Block[]): SectionBlocks[] {
  const sections: SectionBlocks[] = [{ num: '', title: 'Front matter', page: 1, paragraphs: [] }]
  for (const block of blocks) {
    if ('paragraph' in block) sections.at(-1)!.paragraphs.push(block.paragraph)
    else sections.push({ ...block.heading, page: block.page, paragraphs: [] })
  }
  return sections
}

const written = ({ text, clause, isNumbered, isItem }: Paragraph): string =>
  isNumbered ? `${clause} ${text}` : isItem ? `- ${text}` : text

/** Definitions explain words, and summaries of changes tell what was asked before; they ask for nothing. */
const NOTHING_ASKED =
  /\b(?:summary of|list of|record of)? ?changes\b|revision history|definition|abbreviation|acronym|terminology|\bterms\b/i

/** "Each weld is examined": so ask owners that hardly ever write "shall". */
const isWrittenInStatements = (sections: readonly SectionBlocks[]): boolean => {
  const all = sections.flatMap(({ paragraphs }) => paragraphs.flatMap(({ text }) => sentences(text)))
  return all.filter(sentence => /\b(?:shall|must)\b/i.test(sentence)).length * 20 < all.length
}

type Asks = (sentence: string, isItem: boolean) => boolean

function askedIn({ title, paragraphs }: SectionBlocks, asks: Asks): Asked[] {
  if (NOTHING_ASKED.test(title)) return []
  const itemsOf = Map.groupBy(paragraphs, paragraph => paragraph.lead)
  return paragraphs.flatMap(paragraph =>
    paragraph.isTitle || NOTHING_ASKED.test(paragraph.title)
      ? []
      : askedBy(paragraph, itemsOf.get(paragraph) ?? [], asks, title),
  )
}

interface Asked {
  paragraph: Paragraph
  words: string
  text: string
}

function askedBy(paragraph: Paragraph, items: readonly Paragraph[], asks: Asks, section: string): Asked[] {
  const { lead, row, text, isItem, isNote } = paragraph
  if (row || isNote) return [{ paragraph, words: text, text }]
  if (lead && asksFor(lead.text)) return []
  const opening = openingOf(paragraph)
  if (opening && isExtent(`${opening} ${text}`)) {
    // "5% RT. Socket welds are exempt from NDE."
    const [first = '', ...others] = sentences(text)
    const own = isExtent(`${opening} ${first}`) ? others.filter(asksFor) : []
    const words = own.length > 0 ? first : text
    return [{ paragraph, words, text: `${opening} ${words}` }, ...own.map(words => ({ paragraph, words, text: words }))]
  }
  if (NOTE_TO_WRITER.test(text)) return []
  // "Duration: 30 minutes", under "PRESSURE TEST"
  const isOfTest = standsUnderPressureTest({ title: paragraph.title, section })
  return sentences(text)
    .filter(
      sentence =>
        asks(sentence, isItem) ||
        (isItem && isShortOrder(sentence)) ||
        (isOfTest && setsSingleValue(`Pressure test: ${sentence}`)),
    )
    .flatMap(words =>
      words.endsWith(':') && items.length ? listAsked(words, paragraph, items) : { paragraph, words, text: words },
    )
}

/** Guide specifications tell their writer what to fill in. */
const NOTE_TO_WRITER = /^note to (?:the )?(?:specifier|specification writer|designer|editor)/i

/** "Technicians hold Level II certificates" asks for something too: it sets a value. So does "Hold points are: …". */
const asksFor = (sentence: string): boolean =>
  asksInWords(sentence) || isOrder(sentence) || setsValue(sentence) || LISTS_POINTS.test(sentence)

const isStatement = (sentence: string): boolean =>
  /\b(?:is|are) (?:\w+ ){0,2}?(?:\w{2,}ed|made|done|taken|given|kept|held|sent|shown|ground|cut|written)\b|^The (?:contractor|supplier|fabricator|manufacturer) \w+s\b/.test(
    sentence,
  ) && catsOf(sentence).length > 0

/** "Fit-up of tie-ins (W)" */
const POINT_IN_BRACKETS = /\s\((?:[HWRS]|HP|WP)\)$/

/** "Dye check of all sockets", "Hydrotest at 1.5 x design pressure": lists of such entries need no verb. */
const isShortEntry = (item: string): boolean =>
  POINT_IN_BRACKETS.test(item) ||
  (/\d/.test(item) &&
    (!isStandard(item) || item.endsWith('.')) &&
    (catsOf(item).length > 0 || faintCategory(item) !== undefined))

/**
 * "The following shall be submitted:" is nothing without what follows. When an item asks by itself, or sets a
 * percentage, each of them is a requirement, read together with its lead.
 */
function listAsked(opening: string, lead: Paragraph, items: readonly Paragraph[]): Asked[] {
  if (!items.some(({ text }) => asksInWords(text) || /\d\s?%|per\s?cent/i.test(text))) {
    const text = `${opening} ${items.map(item => item.text.replace(/[;,.]$/, '')).join('; ')}`
    return [{ paragraph: lead, words: text, text }]
  }
  return items.flatMap(paragraph =>
    sentences(paragraph.text).flatMap((words, index) => {
      if (index && !asksFor(words)) return []
      const isWhole = index > 0 || (asksInWords(words) && /^[A-Z]/.test(words))
      return { paragraph, words, text: isWhole ? words : `${opening} ${words}` }
    }),
  )
}

/** The subject of the section stands first when the sentence has it too. */
function subjectsOf(paragraph: Paragraph, text: string, section: string): CategoryName[] {
  const { title, row } = paragraph
  // Tables of examinations name their methods in many ways.
  if (row?.isOfExaminations && !/PMI|hardness|PWHT/i.test(text))
    return [...new Set<CategoryName>(['NDE', ...catsOf(text)])]
  const own = catsOf(text)
  if (own.length === 0) {
    // "They shall be kept dry": what they are, the sentences before say.
    const before = /^(?:It|They|These|This|Duration|Qualifications?|Certificates?)\b|, (?:it|they) shall\b/.test(text)
      ? catsOf(paragraph.text)
      : []
    const other =
      [title, section].flatMap(catsOf)[0] ?? before[0] ?? [text, title, section].map(faintCategory).find(Boolean)
    return other ? [other] : []
  }
  const main = catsOf(section).find(cat => own.includes(cat)) ?? own[0]!
  return [main, ...own.filter(cat => cat !== main)]
}
