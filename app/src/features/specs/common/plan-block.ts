// The text that a specification places in a section of the quality plan. Its first line names the document without
// its revision, so that a later revision takes the block's place.

export interface PlanLines {
  /** "[5.1] Each WPS shall be approved." */
  lines: string[]
  /** Document and revision. */
  tag: string
  /** Document alone. */
  key: string
}

const END = '--- end of client specification ---'
const firstLine = (key: string): string => `--- Client specification ${key} ---`

export const planBlock = ({ lines, tag, key }: PlanLines): string =>
  [firstLine(key), tag, ...lines.map(line => `- ${line}`), END].join('\n')

export const hasBlockOf = (text: string, key: string): boolean => text.includes(firstLine(key))

/** In place of the document's earlier block, or below the text. */
export function withPlanBlock(text: string, planLines: PlanLines): string {
  const block = planBlock(planLines)
  const start = text.indexOf(firstLine(planLines.key))
  if (start < 0) return text.trim() ? `${text.trimEnd()}\n\n${block}` : block
  return text.slice(0, start) + block + text.slice(start + lengthOfBlock(text.slice(start)))
}

/** Where somebody deleted the end line, the block ends before the first line that is not its own. */
function lengthOfBlock(text: string): number {
  const next = text.indexOf('\n--- Client specification ')
  const end = text.indexOf(END)
  if (end >= 0 && (next < 0 || end < next)) return end + END.length
  const lines = text.split('\n')
  const own = lines.findIndex((line, at) => at > 1 && !line.startsWith('- ['))
  return (own < 0 ? lines : lines.slice(0, own)).join('\n').length
}
