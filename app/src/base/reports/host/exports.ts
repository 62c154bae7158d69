// What leaves the app: reports as PDF, registers as workbooks, and the turnover book.
// The user is asked for the place first, never after a long wait.

import type { Handlers } from '../../desktop/common/bridge.ts'
import { renderPdf } from '../../desktop/printing.ts'
import { inBackground } from '../../kernel/host/background.ts'
import { writeWhole } from '../../kernel/host/files.ts'
import type { Host } from '../../kernel/host/host.ts'
import type { ReportChannels } from '../common/channels.ts'
import { printWithContents } from './contents-pages.ts'
import { gatherSections } from './gather-sections.ts'

const PDF = { name: 'PDF', extensions: ['pdf'] }
const WORKBOOK = { name: 'Excel workbook', extensions: ['xlsx'] }

const { writeWorkbook } = inBackground<typeof import('./workbook.ts')>(import.meta.resolve('./workbook.ts'))
/** Thousands of scans, each of which was read by itself before. */
const { writeBook } = inBackground<typeof import('./turnover-book.ts')>(import.meta.resolve('./turnover-book.ts'), {
  seconds: 3600,
  megabytes: 20_000,
})

export function exportHandlers({ desktop, documents, working }: Host): Handlers<ReportChannels> {
  return {
    async 'report:pdf'({ suggestedName, html, landscape, bare }) {
      const file = await desktop.saveFile({ title: 'Save report', name: suggestedName, type: PDF })
      if (!file) return null
      const pdf = printWithContents(html, page => renderPdf(page, landscape, bare))
      writeWhole(file, await working('Printing the report…', pdf))
      desktop.open(file)
      return file
    },

    async 'export:xlsx'({ suggestedName, sheets, ...header }) {
      const file = await desktop.saveFile({ title: 'Export report', name: suggestedName, type: WORKBOOK })
      if (!file) return null
      await working('Writing the workbook…', writeWorkbook(file, sheets, header))
      desktop.showInFolder(file)
      return file
    },

    async 'file:saveText'({ suggestedName, content, ext, label }) {
      const path = await desktop.saveFile({
        title: 'Save',
        name: suggestedName,
        type: { name: label, extensions: [ext] },
      })
      if (!path) return null
      writeWhole(path, content)
      if (ext === 'html' && !process.env.QC_NO_OPEN) desktop.open(path)
      return { path }
    },

    async 'turnover:build'({ suggestedName, title, parts }) {
      const path = await desktop.saveFile({ title: 'Save turnover package', name: suggestedName, type: PDF })
      if (!path) return null
      const gathered = gatherSections(parts, await documents())
      const { sections, skipped } = await working('Printing the sections of the book…', gathered)
      const book = await working('Joining the book…', writeBook(path, sections, title || 'Turnover package'))
      if (!process.env.QC_NO_OPEN) desktop.open(path)
      return { path, ...book, skipped: [...skipped, ...book.skipped] }
    },
  }
}
