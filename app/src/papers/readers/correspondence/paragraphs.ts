// The text of a PDF has no blank lines; how far its lines stand apart tells where a letter had them.
import type { LayoutLine, PageLayout } from '../document.ts'

export const withParagraphs = (text: string, layout?: PageLayout | null): string =>
  layout?.length ? layout.map(({ lines }) => pageText(lines ?? [])).join('\n\f\n') : text

function pageText(lines: LayoutLine[]): string {
  const gaps = lines.map(({ y }, at) => (lines[at - 1]?.y ?? 0) - (y ?? 0))
  const usual = gaps.filter(gap => gap > 0).sort((a, b) => a - b)
  const close = usual[Math.floor(usual.length / 5)] ?? 0
  return lines
    .map(({ text, h = 0 }, at) => (h > 0 && gaps[at]! > 1.4 * Math.min(close, 1.3 * h) ? `\n${text}` : text))
    .join('\n')
}
