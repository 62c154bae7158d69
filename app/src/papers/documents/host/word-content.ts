// What a Word file holds, from top to bottom. What Word itself only works out while it shows the document is worked
// out here, too: the numbers of clauses, the pages, and the cells that stand for several rows of a table.
import { CFB } from '@e965/xlsx'
import { withSymbols } from './symbol-fonts.ts'
import { GAP } from './text-lines.ts'
import { type WordNumbers, wordNumbers } from './word-numbers.ts'
import { WordTable } from './word-table.ts'
import { attribute, tokens } from './word-xml.ts'

/** A paragraph, a form feed where a page ends, or a table. */
export type WordPart = string | WordTable

interface WordContent {
  /** What stands above and below every page: number and revision of a document are often there alone. */
  margins: WordPart[][]
  body: WordPart[]
}

/** Fails on what is no Word file, with the reason as the rest of a sentence. */
export function wordContent(bytes: Uint8Array): WordContent {
  const { FullPaths, FileIndex } = unpacked(bytes)
  const placeOf = (path: string) => FullPaths.findIndex(full => full.endsWith(`/${path}`))
  if (placeOf('EncryptedPackage') >= 0) throw new Error('it is locked with a password: save a copy without it')
  if (placeOf('WordDocument') >= 0) throw new Error('it was written by an old Word: open it there and save it as .docx')
  if (placeOf('word/document.xml') < 0) throw new Error(DAMAGED)
  const xml = (name: string) => {
    const content = FileIndex[placeOf(`word/${name}.xml`)]?.content
    return content ? new TextDecoder().decode(Uint8Array.from(content)) : ''
  }
  const margins = ['header', 'footer'].flatMap(name => [1, 2, 3].map(number => xml(name + number)))
  try {
    return {
      margins: margins.map(margin => partsOf(margin)),
      body: partsOf(xml('document'), wordNumbers(xml('numbering'), xml('styles'))),
    }
  } catch (cause) {
    // A row that begins or ends outside of a table: part of the file is gone.
    throw new Error(DAMAGED, { cause })
  }
}

const DAMAGED = 'it is damaged or no Word document: ask for it again'

function unpacked(bytes: Uint8Array): { FullPaths: string[]; FileIndex: { content?: Uint8Array }[] } {
  try {
    return CFB.read(bytes, { type: 'buffer' })
  } catch (cause) {
    throw new Error(DAMAGED, { cause })
  }
}

/** Pictures come twice, once for older programs; tracked changes keep what stood there before. */
const HIDDEN = new Set(['mc:Fallback', 'w:moveFrom', 'w:pPrChange', 'w:tblPrChange', 'w:sectPrChange'])

function partsOf(xml: string, numbers?: WordNumbers): WordPart[] {
  const parts: WordPart[] = []
  const tables: WordTable[] = []
  let text = ''
  let label = ''
  let font = ''
  let pageBreak = false
  let isHidden = 0
  /** The open fields to fill in, each with whether it is empty: then a hint stands in it. */
  const fields: boolean[] = []
  /** Of the box that is being read. */
  let isTicked: boolean | undefined

  const write = (more: string) => {
    if (!fields.includes(true)) text += more
  }
  const endParagraph = () => {
    const line = [label, text.trim()].filter(Boolean).join(GAP)
    const table = tables.at(-1)
    if (table) table.add(line)
    else if (line) parts.push(line)
    if (pageBreak && !table) parts.push('\f')
    if (!table) pageBreak = false
    text = label = ''
  }
  const endTable = () => {
    const table = tables.pop()
    if (!table) throw new Error('A table ends that never began.')
    const outer = tables.at(-1)
    if (outer) outer.add(table)
    else parts.push(table)
  }

  /** What an element does, by its name; `value` is its `w:val`. */
  const effects: Record<string, (value: string, attributes: string, content: string) => void> = {
    'w:r': () => {
      font = ''
    },
    'w:rFonts': (_, attributes) => {
      font = attribute(attributes, 'w:ascii')
    },
    'w:t': (_value, _attributes, content) => write(withSymbols(content, font)),
    'w:sym': (_, attributes) => {
      const sign = String.fromCharCode(Number.parseInt(attribute(attributes, 'w:char'), 16))
      write(withSymbols(sign, attribute(attributes, 'w:font')))
    },
    'w:tab': (_, attributes) => {
      if (!attributes.includes('w:pos')) write(GAP)
    },
    'w:noBreakHyphen': () => write('-'),
    'w:br': (_, attributes) => {
      if (attribute(attributes, 'w:type') === 'page') pageBreak = true
      else write('\n')
    },
    'w:lastRenderedPageBreak': () => {
      if (text || tables.length > 0) pageBreak = true
      else if (parts.length > 0) parts.push('\f')
    },
    '/w:p': endParagraph,
    // The paragraphs of a text box stand within another one.
    'w:txbxContent': endParagraph,

    'w:pStyle': id => numbers?.style(id),
    'w:ilvl': level => numbers?.level(Number(level)),
    'w:numId': id => numbers?.list(id),
    '/w:pPr': () => {
      label = numbers?.next() ?? ''
    },

    'w:sdt': () => void fields.push(false),
    'w:showingPlcHdr': value => {
      fields[fields.length - 1] = isOn(value)
    },
    '/w:sdt': () => void fields.pop(),
    'w:checkBox': () => {
      isTicked = false
    },
    'w:default': value => {
      if (isTicked !== undefined) isTicked = isOn(value)
    },
    'w:checked': value => {
      isTicked = isOn(value)
    },
    '/w:checkBox': () => {
      write(isTicked ? '☒' : '☐')
      isTicked = undefined
    },

    'w:tbl': () => void tables.push(new WordTable()),
    'w:tr': () => tables.at(-1)?.startRow(),
    'w:tc': () => tables.at(-1)?.startCell(),
    'w:gridSpan': columns => tables.at(-1)?.widen(Number(columns)),
    'w:vMerge': value => {
      if (value !== 'restart') tables.at(-1)?.joinAbove()
    },
    '/w:tbl': endTable,
  }
  for (const { name, attributes, isEnd, content } of tokens(xml)) {
    if (HIDDEN.has(name)) isHidden += isEnd ? -1 : 1
    if (!isHidden) effects[isEnd ? `/${name}` : name]?.(attribute(attributes, 'w:val'), attributes, content)
  }
  return parts
}

const isOn = (value: string): boolean => !/^(?:0|false|off)$/.test(value)
