// The lists that a line stands in: "(1)" under "(d)", each item with the sentence that leads it.
import type { Paragraph } from './blocks.ts'
import type { Item } from './clause-numbers.ts'

interface Level {
  kind: string
  mark: string
  lead: Paragraph | undefined
  paragraph?: Paragraph
}

/** Word hands over list items without their marks. */
const UNMARKED: Item['marks'] = [{ kind: 'unmarked', mark: '' }]

export class OpenLists {
  private levels: Level[] = []
  /** Running text since the last item. */
  private between: Paragraph | undefined

  close(): void {
    this.levels = []
    this.between = undefined
  }

  /** Opens the item's level, below or instead of the others; answers the sentence that leads it. */
  place(marks: Item['marks'] = UNMARKED): Paragraph | undefined {
    for (const mark of marks) this.levels = this.placed(mark)
    this.between = undefined
    return this.levels.at(-1)?.lead
  }

  private placed({ kind: written, mark }: Item['marks'][number]): Level[] {
    // After (h) comes the letter (i), otherwise it is the first of (i), (ii), (iii).
    const isLetter = /^\(?i\)?$/.test(mark) && this.levels.some(level => level.mark === mark.replace('i', 'h'))
    const kind = isLetter ? (mark === 'i' ? 'letter' : 'letter in brackets') : written
    const at = this.levels.findIndex(level => level.kind === kind)
    const above = at < 0 ? this.levels : this.levels.slice(0, at)
    const lead = leading(this.between) ?? (at < 0 ? leading(above.at(-1)?.paragraph) : this.levels[at]!.lead)
    return [...above, { kind, mark, lead }]
  }

  /** What was placed, or running text between the items. */
  hold(paragraph: Paragraph): void {
    const level = this.levels.at(-1)
    if (paragraph.isItem && level) level.paragraph = paragraph
    else this.between = paragraph
  }

  /** A line without a mark goes on with a list of such lines, or begins one after its lead. */
  get isUnmarked(): boolean {
    if (this.between) return leading(this.between) !== undefined
    const level = this.levels.at(-1)
    if (leading(level?.paragraph)) return true
    return level?.kind === 'unmarked' && level.lead !== undefined && !level.paragraph?.text.endsWith('.')
  }

  get isOfFigures(): boolean {
    return this.levels.at(-1)?.kind === 'figure'
  }

  /** "(d)(1)", "E.3" */
  get cited(): string {
    const marks = this.levels.map(({ mark }) => mark).filter(Boolean)
    return marks.map((mark, at) => (at && !mark.startsWith('(') ? `.${mark}` : mark)).join('')
  }
}

const leading = (paragraph: Paragraph | undefined): Paragraph | undefined =>
  paragraph?.text.endsWith(':') ? paragraph : undefined
