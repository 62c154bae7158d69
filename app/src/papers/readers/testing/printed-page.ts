// Makes the page layout of a document from its text, as if printed in a fixed-width font:
// cells are parted by two blanks or more, pages by a form feed on a line of its own.
import type { PageLayout } from '../document.ts'

export const printed = (text: string): PageLayout =>
  text.split('\f').map((page, index) => ({ page: index + 1, lines: page.split(/\r?\n/).map(line => ({ text: line })) }))
