// Sends inspection and test plans to the client, and reads what comes back.
import { existsSync, mkdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { FOREIGN, inBackground } from '../../../base/kernel/host/background.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { openDraft } from '../../mail/host/drafts.ts'
import { buildEml, mailName } from '../../mail/host/eml.ts'
import type { IssuedFiles, IssueRequest, ItpChannels } from '../common/channels.ts'

const WORKBOOK = { name: 'Marked-up ITP', extensions: ['xlsx', 'xls', 'xlsm', 'csv'] }

const { workbook: writeWorkbook } = inBackground<typeof import('../../../base/reports/host/workbook.ts')>(
  import.meta.resolve('../../../base/reports/host/workbook.ts'),
)
const { readBook } = inBackground<typeof import('../../../papers/documents/host/read-book.ts')>(
  import.meta.resolve('../../../papers/documents/host/read-book.ts'),
  FOREIGN,
)

export function itpHandlers(host: Host): Handlers<ItpChannels> {
  const { desktop, documents, working } = host
  return {
    'itp:issue': request => working('Writing the ITP and its e-mail…', issue(host, request)),

    async 'itp:markup'(stored) {
      const file = stored
        ? await storedDocument(await documents(), stored)
        : (await desktop.openFiles({ title: 'Import client markup', type: WORKBOOK }))[0]
      if (!file) return null
      // An attachment is shown under the name that it came with.
      const name = stored ? basename(file).replace(/^[a-z\d]+-\d+-/, '') : basename(file)
      return { file: name, sheets: await working('Reading the markup…', readBook(file)) }
    },
  }
}

async function issue(host: Host, request: IssueRequest): Promise<IssuedFiles> {
  const { to, cc, subject, body, pdf, workbook } = request
  const { sheets, ...header } = workbook
  const files = [
    { name: mailName(pdf.name), bytes: await renderPdf(pdf.html, true) },
    { name: mailName(workbook.name), bytes: await writeWorkbook(sheets, header) },
  ]
  const documents = await host.documents()
  const dir = newFolder(documents, mailName(request.folder))
  const place = (name: string) => join(documents, dir, name)
  for (const { name, bytes } of files) writeWhole(place(name), bytes)
  const eml = place(`${mailName(subject, 80)}.eml`)
  writeWhole(eml, buildEml(to, cc, subject, body, files))
  openDraft(host, eml)
  return { eml, dir, files: files.map(({ name }) => name) }
}

/** What was sent before stays: another issue of the same revision gets a folder of its own. */
function newFolder(documents: string, name: string): string {
  let dir = `itp/${name}`
  for (let count = 2; existsSync(join(documents, dir)); count++) dir = `itp/${name} (${count})`
  mkdirSync(join(documents, dir), { recursive: true })
  return dir
}
