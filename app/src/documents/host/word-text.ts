// The text of a Word file as the readers take it. What Word itself only works out while it shows the document is
// worked out here, too: the numbers of clauses, the pages, and the cells that stand for several rows of a table.
import { CFB } from '@e965/xlsx'
import { GAP } from './text-lines.ts'
import { type WordNumbers, wordNumbers } from './word-numbers.ts'
import { WordTable } from './word-table.ts'
import { attribute, tokens } from './word-xml.ts'

export function wordText(bytes: Uint8Array): string {
  const part = partsOf(bytes)
  const body = part('word/document.xml')
  if (!body) throw new Error('This is no Word document (.docx): save it as one and try again')
  const numbers = wordNumbers(part('word/numbering.xml'), part('word/styles.xml'))
  return [textOfMargins(part), textOf(body, numbers)].filter(Boolean).join('\n\n')
}

/** What stands above and below every page: number and revision of a document are often there alone. */
export const marginText = (bytes: Uint8Array): string => textOfMargins(partsOf(bytes))

/**
 * All headers come before all footers. A part that the package lacks reads as an empty string and
 * is dropped, and without `numbers` no paragraph here gets a label.
 */
function textOfMargins(part: (path: string) => string): string {
  const margins = ['header', 'footer'].flatMap(name => [1, 2, 3].map(number => part(`word/${name}${number}.xml`)))
  return margins
    .filter(Boolean)
    .map(xml => textOf(xml))
    .filter(Boolean)
    .join('\n\n')
}

/**
 * The lookup compares only the end of each stored path, so whatever root precedes it does not
 * matter. An unknown path gives index -1, hence no content and an empty string.
 */
function partsOf(bytes: Uint8Array): (path: string) => string {
  const { FullPaths, FileIndex } = unpacked(bytes)
  return path => {
    const content = FileIndex[FullPaths.findIndex(full => full.endsWith(`/${path}`))]?.content
    return content ? new TextDecoder().decode(Uint8Array.from(content)) : ''
  }
}

function unpacked(bytes: Uint8Array): { FullPaths: string[]; FileIndex: { content?: Uint8Array }[] } {
  try {
    return CFB.read(bytes, { type: 'buffer' })
  } catch (cause) {
    throw new Error('it is damaged or no Word document: ask for it again', { cause })
  }
}

/** Pictures come twice, once for older programs; tracked changes keep what stood there before. */
const HIDDEN = new Set(['mc:Fallback', 'w:moveFrom', 'w:pPrChange', 'w:tblPrChange', 'w:sectPrChange'])

/**
 * One pass over the tokens: `text` and `label` gather the open paragraph, and `tables` is a stack
 * whose last entry takes the paragraphs while a table is open.
 */
function textOf(xml: string, numbers?: WordNumbers): string {
  const lines: string[] = []
  const tables: WordTable[] = []
  let text = ''
  let label = ''
  let pageBreak = false
  let isHidden = 0

  const endParagraph = () => {
    const line = [label, text.trim()].filter(Boolean).join(GAP)
    const table = tables.at(-1)
    if (table) table.add(line)
    else if (line) lines.push(line, '')
    // A break inside a table stays pending until a paragraph ends outside it, so that no form feed
    // splits the rows.
    if (pageBreak && !table) lines.push('\f')
    if (!table) pageBreak = false
    text = label = ''
  }

  for (const { name, attributes, isEnd, content } of tokens(xml)) {
    // Counts depth, since hidden elements can nest; text counts again only once the outermost has
    // closed.
    if (HIDDEN.has(name)) isHidden += isEnd ? -1 : 1
    if (isHidden) continue
    const table = tables.at(-1)
    switch (isEnd ? `/${name}` : name) {
      case 'w:t':
        text += content
        break
      case 'w:tab':
        // With a position it defines a tab stop in the paragraph's properties and is no typed tab.
        if (!attributes.includes('w:pos')) text += GAP
        break
      case 'w:br':
        if (attribute(attributes, 'w:type') === 'page') pageBreak = true
        else text += '\n'
        break
      case 'w:lastRenderedPageBreak':
        // Before any text of the paragraph the form feed goes ahead of it; later, it waits for the
        // paragraph's end. At the very start there is no page to close.
        if (text || table) pageBreak = true
        else if (lines.length) lines.push('\f')
        break
      case 'w:noBreakHyphen':
        text += '-'
        break
      case 'w:pStyle':
        numbers?.style(attribute(attributes, 'w:val'))
        break
      case 'w:ilvl':
        numbers?.level(Number(attribute(attributes, 'w:val')))
        break
      case 'w:numId':
        numbers?.list(attribute(attributes, 'w:val'))
        break
      // Style, level and list have all been reported by now, so the number can be drawn.
      case '/w:pPr':
        label = numbers?.next() ?? ''
        break
      case '/w:p':
        endParagraph()
        break
      case 'w:tbl':
        tables.push(new WordTable())
        break
      case 'w:tr':
        table?.startRow()
        break
      case 'w:tc':
        table?.startCell()
        break
      // Must be applied before the next cell starts: a cell at column 1 that spans 2 ends at
      // column 2, and its neighbour starts at 3. `joinAbove` matches cells by that start.
      case 'w:gridSpan':
        table?.widen(Number(attribute(attributes, 'w:val')))
        break
      case 'w:vMerge':
        // Without a value the cell continues the one above; text that follows is then added to
        // that shared cell.
        if (attribute(attributes, 'w:val') !== 'restart') table?.joinAbove()
        break
      case '/w:tbl': {
        const inner = tables.pop()?.lines ?? []
        const outer = tables.at(-1)
        // A nested table becomes a single line of text in the cell that is open around it.
        if (outer) outer.add(inner.join(' '))
        else lines.push(...inner, '')
      }
    }
  }
  return lines.join('\n')
}
