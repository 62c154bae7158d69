// Where a line ends a paragraph, and where it only ran out of room: at the edge of its column or of the page.
import type { Block, Paragraph } from './blocks.ts'

/** No sentence, clause or paragraph ends with one of these: what follows on the next line still belongs to it. */
const UNFINISHED =
  /(?:^|\s)(?:(?:[Cc]lause|[Ss]ection|[Pp]aragraph|[Aa]rticle|[Tt]able|[Ff]igure)s?|[Pp]aras?\.?|[Ff]ig\.|[Nn]os?\.|[Rr]ev\.|of|in|to|and|or|nor|with|by|see|per|than|at|is|are|be|been|shall|must|for|from|on|the|a|an|each|all|least|minimum|maximum|OF|AND|FOR|TO|IN|ASME|API|AWS|ASTM|ISO|EN|NACE)$|,$/

export const isUnfinished = (line: string): boolean => UNFINISHED.test(line)

/** A line shorter than this ends its paragraph. Word hands over whole paragraphs as lines. */
export const shortLine = (lines: readonly string[]): number => fullLine(lines.map(line => line.length)) * 0.62

/** Text that is set in two columns has short lines throughout. */
function fullLine(lengths: readonly number[]): number {
  const total = (some: readonly number[]) => some.reduce((sum, length) => sum + length, 0)
  const long = lengths.filter(length => length > 40)
  const counted = total(long) * 2 > total(lengths) ? long : lengths.filter(length => length > 15)
  return Math.min(counted.toSorted((a, b) => a - b)[Math.floor(counted.length * 0.7)] ?? 0, 100)
}

/** A paragraph broken by the end of a page, or by a blank line, becomes one again. */
export function joinBroken(blocks: Block[]): Block[] {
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
  return !/[.:;!?]$/.test(before.text) && (/^[a-z(]/.test(after.text) || isUnfinished(before.text))
}
