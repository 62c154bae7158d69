// The text of a Word file, as long documents are read: clause by clause, with its pages parted by form feeds.
import { type WordPart, wordContent } from './word-content.ts'

export function wordText(bytes: Uint8Array): string {
  const { margins, body } = wordContent(bytes)
  return [...margins, body].map(textOf).filter(Boolean).join('\n\n')
}

const textOf = (parts: readonly WordPart[]): string =>
  parts
    .map(part => (typeof part === 'string' ? part : part.lines.join('\n')))
    .map(text => (text === '\f' ? text : `${text}\n`))
    .join('\n')
