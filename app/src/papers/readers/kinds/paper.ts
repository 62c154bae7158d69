// A paper as its kind is told from it.
import type { PageLayout } from '../document.ts'
import type { DocumentKind } from './document-kind.ts'

/** All texts in capitals. */
export interface Paper {
  text: string
  lines: string[]
  /** The first ten lines: the title stands there. */
  top: string
  /** What the title there says; nothing without one that is known. */
  title: DocumentKind | '' | undefined
  file: string
  layout: PageLayout | null | undefined
}

/** The lines where they stand, without the row of a table: "VT   RT   PWHT" names no examination. */
export const titlesOf = ({ lines }: Paper): string[] =>
  lines.slice(0, 5).filter(line => line.trim().split(/\s{2,}/).length < 6)

export const hasLine = (lines: string[], pattern: RegExp): boolean => lines.some(line => pattern.test(line))

export const count = (text: string, word: RegExp): number => text.match(word)?.length ?? 0

/** Whether the second word stands somewhere after the first. */
export function follows(text: string, first: RegExp, second: RegExp): boolean {
  const found = first.exec(text)
  return found !== null && second.test(text.slice(found.index + found[0].length))
}
