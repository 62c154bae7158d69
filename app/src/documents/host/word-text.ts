// The text of a Word file as the readers take it. What Word itself only works out while it shows the document is
// worked out here, too: the numbers of clauses, the pages, and the cells that stand for several rows of a table.
import { CFB } from '@e965/xlsx'
import { type WordNumbers, wordNumbers } from './word-numbers.ts'
import { attribute, tokens } from './word-xml.ts'

export function wordText(bytes: Uint8Array): string {
  const part = partsOf(bytes)
  const body = part('word/document.xml')
  if (!body) throw new Error('This is no Word document (.docx): save it as one and try again')
  const numbers = wordNumbers(part('word/numbering.xml'), part('word/styles.xml'))
  // Number and revision of a document often stand in the header alone.
  const margins = ['header', 'footer'].flatMap(name => [1, 2, 3].map(number => part(`word/${name}${number}.xml`)))
  return [...margins.filter(Boolean).map(xml => textOf(xml)), textOf(body, numbers)].filter(Boolean).join('\n\n')
}

function partsOf(bytes: Uint8Array): (path: string) => string {
  const { FullPaths, FileIndex } = CFB.read(bytes, { type: 'buffer' }) as {
    FullPaths: string[]
    FileIndex: { content?: Uint8Array }[]
  }
  return path => {
    const content = FileIndex[FullPaths.findIndex(full => full.endsWith(`/${path}`))]?.content
    return content ? new TextDecoder().decode(Uint8Array.from(content)) : ''
  }
}

interface Table {
  /** Cells of the row being read, and of the one above. */
  row: string[]
  above: string[]
  /** The cell goes on from the row above. */
  goesOn: boolean
}

const GAP = '   '

/** Pictures come twice, once for older programs; tracked changes keep what stood there before. */
const HIDDEN = new Set(['mc:Fallback', 'w:moveFrom', 'w:pPrChange', 'w:tblPrChange', 'w:sectPrChange'])

function textOf(xml: string, numbers?: WordNumbers): string {
  const lines: string[] = []
  const tables: Table[] = []
  let text = ''
  let label = ''
  let pageBreak = false
  let isHidden = 0

  const endParagraph = () => {
    const line = [label, text.trim()].filter(Boolean).join(GAP)
    const table = tables.at(-1)
    if (table) table.row[table.row.length - 1] = [table.row.at(-1), line].filter(Boolean).join(' ')
    else if (line) lines.push(line, '')
    if (pageBreak && !table) lines.push('\f')
    if (!table) pageBreak = false
    text = label = ''
  }

  for (const { name, attributes, isEnd, content } of tokens(xml)) {
    if (HIDDEN.has(name)) isHidden += isEnd ? -1 : 1
    if (isHidden) continue
    const table = tables.at(-1)
    switch (isEnd ? `/${name}` : name) {
      case 'w:t':
        text += content
        break
      case 'w:tab':
        if (!attributes.includes('w:pos')) text += GAP
        break
      case 'w:br':
        if (attribute(attributes, 'w:type') === 'page') pageBreak = true
        else text += '\n'
        break
      case 'w:lastRenderedPageBreak':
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
      case '/w:pPr':
        label = numbers?.next() ?? ''
        break
      case '/w:p':
        endParagraph()
        break
      case 'w:tbl':
        tables.push({ row: [], above: [], goesOn: false })
        break
      case 'w:tr':
        if (table) table.row = []
        break
      case 'w:tc':
        table?.row.push('')
        break
      case 'w:vMerge':
        if (table) table.goesOn = attribute(attributes, 'w:val') !== 'restart'
        break
      case '/w:tc':
        if (table?.goesOn) table.row[table.row.length - 1] = table.above[table.row.length - 1] ?? ''
        if (table) table.goesOn = false
        break
      case '/w:tr':
        if (!table) break
        table.above = table.row
        // An empty cell keeps its place.
        if (tables.length === 1) lines.push(table.row.map(cell => cell.replaceAll('\n', ' ') || '-').join(GAP))
        break
      case '/w:tbl': {
        const inner = tables.pop()
        const outer = tables.at(-1)
        if (outer && inner) outer.row[outer.row.length - 1] += ` ${inner.row.join(' ')}`
        else lines.push('')
      }
    }
  }
  return lines.join('\n')
}
