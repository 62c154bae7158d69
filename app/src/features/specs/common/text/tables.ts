// Tables that ask for something, as most specifications have them: each row becomes a requirement of its own.
import { asksInWords } from './cues.ts'
import type { PageLine } from './pages.ts'

export interface Column {
  heading: string
  value: string
}

export interface TableRow {
  text: string
  columns: Column[]
  isOfExaminations: boolean
}

const EXAMINATIONS =
  /\b(?:RT|UT|PAUT|MT|PT|VT|NDE|NDT)\b|%|(?:^|\b)(?:radiograph|ultrason|magnetic|penetrant|visual|volumetric|surface test|examination|extent|per\s?cent)/i
const OTHERS =
  /\b(?:activit|hold|witness|inspect|notice|notif|hardness|heat treat|PWHT|preheat|test|frequency|accept|imperfection|defect|max(?:imum)?\b|min(?:imum)?\b|calibrat|certific|submi|documents?\b|requirement)/i
/** A title block has its labels one below the other: "Title | Welding and NDE", "Revision | 2". */
const TITLE_BLOCK =
  /^(?:doc(?:ument)?|title|subject|rev(?:ision)?|version|issued?|edition|valid|effective|date|owner|custodian|client|project|prepared|checked|approved|replaces|supersedes)\b[\w .]{0,12}:?$/i
/** Under such headings "-" means none: "RT % | MT % | Joint", "Hold | Witness | Activity". */
const OF_ONE_ROW = /\b(?:[RUMPV]T|ND[ET])\b|%|extent|hold|witness|review/i
/** "Rev | Date | Description | Checked", "Document | Title" */
const HISTORY = /^(?:rev(?:ision)?|issue|date|title)\b/i

export class RequirementTable {
  private headings: string[]
  private readonly isOfExaminations: boolean
  /** The last row with a cell for each column. */
  private whole: string[] | undefined

  /** Its rows are cited by the figures in the first column. */
  get isNumbered(): boolean {
    return /^(?:(?:item|s[rl]?)\.?\s?)?(?:no|nr|item|pos|#)\.?$/i.test(this.headings[0]!)
  }

  private constructor(headings: string[], isOfExaminations: boolean) {
    this.headings = headings
    this.isOfExaminations = isOfExaminations
  }

  /** When its headings, its caption or its first row name what quality is about, or an extent or a percentage. */
  static at({ cells }: PageLine, caption: string, next: PageLine | undefined): RequirementTable | undefined {
    const isHeading = (cell: string) =>
      cell.length <= 45 && !/^(?:[A-Z]\.)?\d|\d\s?%|[:;]$|\s\S*\w{4}\.$/.test(cell) && !/\b(?:shall|must)\b/.test(cell)
    const below = next?.cells ?? []
    // "Line class | 150# | 300#" above "RT | 10% | 20%"
    const isOfClasses = /\bclass(?:es)?$/i.test(cells[0] ?? '') && EXAMINATIONS.test(below[0] ?? '')
    const isClass = (cell: string) => isOfClasses && /^\S{1,12}$/.test(cell)
    const isShare = (cell: string) => SHARE.test(cell) && below.some(mark => CROSS.test(mark))
    if (cells.length < 2 || below.length < 2 || !cells.every(cell => isHeading(cell) || isClass(cell) || isShare(cell)))
      return undefined
    if (TITLE_BLOCK.test(cells[0]!) && TITLE_BLOCK.test(below[0]!)) return undefined
    // "Material | ASTM A106" above "Radiography | 5%": each line has its own label.
    if (cells.length === 2 && /\d/.test(cells[1]!) && !isShare(cells[1]!) && !isOfClasses) return undefined
    const isMerged = isBelowHeadings(below, cells)
    const named = [caption, ...cells, ...(isMerged ? below : [])]
    if (named.some(text => EXAMINATIONS.test(text)) || below.some(cell => /\d\s?%/.test(cell)))
      return new RequirementTable(cells, true)
    const isOther =
      below.length >= cells.length &&
      !cells.some(cell => HISTORY.test(cell)) &&
      cells.every(cell => /^[A-Z]/.test(cell))
    return isOther && named.some(text => OTHERS.test(text)) ? new RequirementTable(cells, false) : undefined
  }

  /** The second line of the headings, "class | pressure | (%)", or the same headings on the next page. */
  isHeading({ cells }: PageLine): boolean {
    if (cells.join() === this.headings.join()) return true
    if (this.whole || !cells.length) return false
    const missing = this.headings.length - cells.length
    if (isBelowHeadings(cells, this.headings)) {
      this.headings = this.headings.map((heading, at) =>
        [heading, '-'].includes(cells[at]!) ? heading : `${heading} ${cells[at]}`,
      )
      return true
    }
    if (!cells.every(cell => /^[a-z(%]/.test(cell))) return false
    if (missing === 0) this.headings = this.headings.map((heading, at) => `${heading} ${cells[at]}`)
    else
      this.headings = this.headings.map((heading, at) => (cells[at - missing] === '(%)' ? `${heading} (%)` : heading))
    return true
  }

  row({ cells, group }: PageLine): TableRow | undefined {
    const { isOfExaminations } = this
    const isWhole = cells.length === this.headings.length
    if (cells.length < 2 || (!isWhole && cells.some(cell => cell.length > 160))) return undefined
    const whole = isWhole ? this.withAbove(cells) : this.completed(cells)
    if (!whole) {
      // Nobody can tell which cell is missing, so all headings stand before the row.
      const columns = cells.map(value => ({ heading: '', value }))
      return { text: `${this.headings.join(' / ')}: ${cells.join(' / ')}`, columns, isOfExaminations }
    }
    this.whole = whole
    const columns = withShare(whole.map((value, at) => ({ heading: this.headings[at]!, value })))
    if (group) columns.push({ heading: '', value: group })
    const written = columns
      .filter(({ value }) => value !== '-')
      .map(({ heading, value }) => `${heading && `${heading}: `}${isOfExaminations ? value : inWords(heading, value)}`)
    return { text: written.join(' · '), columns, isOfExaminations }
  }

  /** "-   -   Socket / Fillet   10%": its number and class are those of the row above. */
  private withAbove(cells: string[]): string[] {
    const first = cells.findIndex(cell => cell !== '-')
    const { whole, headings } = this
    return cells.map((cell, at) => (whole && at < first && !OF_ONE_ROW.test(headings[at]!) ? whole[at]! : cell))
  }

  /** The first cells of a row can stand for those below it too: then figures and words still meet their columns. */
  private completed(cells: readonly string[]): string[] | undefined {
    const isLastEmpty =
      cells.length === this.headings.length - 1 && /^(?:remark|note|comment)s?$/i.test(this.headings.at(-1)!)
    if (isLastEmpty) return [...cells, '-']
    const missing = (this.whole?.length ?? 0) - cells.length
    const above = this.whole?.slice(missing) ?? []
    const fits =
      missing > 0 && cells.some(isFigure) && cells.every((cell, at) => isFigure(cell) === isFigure(above[at]!))
    return fits ? [...this.whole!.slice(0, missing), ...cells] : undefined
  }
}

const SHARE = /^\d{1,3}\s?%$/
const CROSS = /^[x✓✔●•■]$/i

/** "Class | 5% | 10%", with a cross below one of them. */
function withShare(columns: readonly Column[]): Column[] {
  const [shares, others] = [true, false].map(isShare =>
    columns.filter(({ heading }) => SHARE.test(heading) === isShare),
  )
  const chosen = shares!.filter(({ value }) => CROSS.test(value))
  return [...others!, ...chosen.map(({ heading }) => ({ heading: 'Extent', value: heading }))]
}

/** "Class | RT | UT" or "- | RT | UT" under "Class | Butt weld | Butt weld": a merged heading stands in both lines. */
const isBelowHeadings = (cells: readonly string[], headings: readonly string[]): boolean =>
  cells.length === headings.length &&
  (cells.some((cell, at) => cell === headings[at] && cell.length > 1) ||
    (cells[0] === '-' &&
      !cells.some(cell => /\d/.test(cell)) &&
      headings.some((cell, at) => cell === headings[at + 1])))

/** The cells of a row that hold whole sentences, where no percentage stands beside them. */
export function proseIn({ cells }: PageLine): string[] {
  const isProse = (cell: string) =>
    (cell.length > 60 && /[.;:]$|^.{100}/.test(cell) && asksInWords(cell)) ||
    // "10 % of butt welds in class A1, 100 % in class S1"
    (cell.length > 40 && (cell.match(/\d\s?%/g) ?? []).length > 1)
  const others = cells.filter(cell => !isProse(cell)).slice(1)
  return cells.length > 1 && !others.some(cell => /\d\s?%|^\d{1,3}$/.test(cell)) ? cells.filter(isProse) : []
}

/** Or an extent: "RT 100%". */
const isFigure = (cell: string): boolean =>
  /^[<>≤≥±\s]*\d|\d\s?%/.test(cell) || /^(?:-|–|—|n\/?a|nil|none)$/i.test(cell)

const POINTS: Readonly<Record<string, string>> = {
  H: 'hold point',
  W: 'witness point',
  HP: 'hold point',
  WP: 'witness point',
}
const OF_CONTRACTOR = /contractor|fabricator|supplier|vendor|manufacturer|\bQC\b|shop/i

/** "Owner: H" is a hold point of the client. */
const inWords = (heading: string, value: string): string =>
  POINTS[value] && !OF_CONTRACTOR.test(heading) ? `${value} (${POINTS[value]})` : value
