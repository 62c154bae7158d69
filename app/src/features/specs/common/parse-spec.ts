// Reads a client's specification: its sections, every requirement with clause and page, and the values that a
// project can be set up to. Nothing in a project changes before a person applies what is proposed from it.
import type { ParsedSpec } from './records.ts'
import { readSections } from './requirements.ts'
import { documentData } from './text/document-data.ts'
import { cleanPages, pagesOf, withGroups } from './text/pages.ts'
import { paragraphs } from './text/paragraphs.ts'
import { keyValues } from './values/key-values.ts'

/** Pages are parted by form feeds. */
export function parseSpec(document: unknown): ParsedSpec {
  const pages = pagesOf(String(document ?? ''))
  const blocks = paragraphs(cleanPages(pages).map(withGroups))
  const meta = documentData(pages)
  const { sections, passages, others } = readSections(blocks, meta.title)
  const texts = blocks.flatMap(block => ('paragraph' in block ? [block.paragraph] : []))
  return {
    meta,
    sections,
    reqs: passages.map(({ req }) => req),
    others,
    values: keyValues(texts, passages),
    pages: pages.length,
    chars: texts.map(({ text }) => text).join('\n').length,
  }
}
