// Joins the cover sheet and the maps of a weld map package into one PDF. It runs on the background threads.
import { readFileSync } from 'node:fs'
import { PDFDocument } from '@cantoo/pdf-lib'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import { openPdf } from '../../../base/reports/host/filed-pdf.ts'
import { joinPages } from '../../../base/reports/host/join-pages.ts'

/** With all their annotations. */
export async function mergeFiles(
  file: string,
  parts: string[],
  { title, author }: { title: string; author: string },
): Promise<void> {
  const whole = await PDFDocument.create()
  whole.setTitle(title)
  whole.setAuthor(author)
  whole.setCreator('Tolvex Weld Map')
  for (const part of parts) joinPages(whole, await openPdf(readFileSync(part)))
  writeWhole(file, await whole.save())
}
