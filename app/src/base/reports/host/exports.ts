// What leaves the app: reports as PDF, registers as workbooks, and the turnover book.
// The user is asked for the place first, never after a long wait.

import type { Handlers } from '../../desktop/common/bridge.ts'
import { renderPdf } from '../../desktop/printing.ts'
import { inBackground } from '../../kernel/host/background.ts'
import { writePieces, writeWhole } from '../../kernel/host/files.ts'
import type { Host } from '../../kernel/host/host.ts'
import type { ReportChannels } from '../common/channels.ts'
import { printWithContents } from './contents-pages.ts'
import { contentOf } from './gather-sections.ts'
import { receivedBook } from './received-book.ts'
import { writeBook } from './turnover-book.ts'

const PDF = { name: 'PDF', extensions: ['pdf'] }
const WORKBOOK = { name: 'Excel workbook', extensions: ['xlsx'] }

/**
 * Only the type is imported; the module is named by its address, so this file does not load it.
 */
const { writtenWorkbook } = inBackground<typeof import('./workbook.ts')>(import.meta.resolve('./workbook.ts'))

export function exportHandlers({ desktop, documents, working, longWork }: Host): Handlers<ReportChannels> {
  return {
    async 'report:pdf'({ suggestedName, html, landscape, bare }) {
      const file = await desktop.saveFile({ title: 'Save report', name: suggestedName, type: PDF })
      if (!file) return null
      // Contents can need a second print. Both go through the same function with the same layout,
      // or the page numbers found in the first would not fit the second.
      const pdf = printWithContents(html, page => renderPdf(page, landscape, bare))
      writeWhole(file, await working('Printing the report…', pdf))
      desktop.open(file)
      return file
    },

    async 'export:xlsx'(sheets, { suggestedName, ...header }) {
      const file = await desktop.saveFile({ title: 'Export report', name: suggestedName, type: WORKBOOK })
      if (!file) return null
      // The writer gets no signal, so the race is what lets a cancel through: null wins, and no
      // file is written.
      const bytes = await longWork('Writing the workbook…', (_say, signal) =>
        Promise.race([writtenWorkbook(sheets, header), ended(signal)]),
      )
      if (!bytes) return null
      await writePieces(file, [bytes])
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
      // Only a saved web page is opened; other texts are just saved. Any value that is not empty
      // in the variable keeps it closed.
      if (ext === 'html' && !process.env.QC_NO_OPEN) desktop.open(path)
      return { path }
    },

    async 'turnover:build'(pieces, planLength) {
      // Unpacked before the dialog, which needs the suggested name from it.
      const book = receivedBook(pieces, planLength)
      const path = await desktop.saveFile({ title: 'Save turnover package', name: book.suggestedName, type: PDF })
      if (!path) return null
      const content = contentOf(book, await documents())
      const built = await longWork('Building the turnover book…', async (say, signal) => {
        try {
          return await writeBook(path, content, { say, signal })
        } catch (failure) {
          // After a cancel any failure counts as its result and ends quietly with null. Without
          // one it goes on to the caller.
          if (signal.aborted) return null
          throw failure
        }
      })
      if (!built) return null
      if (!process.env.QC_NO_OPEN) desktop.open(path)
      // The page count, the section count and the skipped documents join the path in the answer.
      return { path, ...built }
    },
  }
}

/** What goes on in the background is not waited for. */
const ended = (signal: AbortSignal): Promise<null> =>
  new Promise(resolve => signal.addEventListener('abort', () => resolve(null)))
