// Writes unsent e-mails with their attachments into the documents folder, and opens them in the user's mail program.
import { readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { DraftRequest, MailChannels } from '../common/channels.ts'
import { buildEml, type DraftFile, mailName } from './eml.ts'
import { mailFiler } from './mail-files.ts'

/**
 * Gathers the files first, since the e-mail embeds their bytes, and opens the draft only once it
 * is written. What could not be read comes back in `skipped`, and the draft is still made.
 */
export function draftHandlers(host: Host): Handlers<Pick<MailChannels, 'mail:draft'>> {
  const { documents, working } = host
  return {
    async 'mail:draft'(request) {
      const { to, cc, subject, body } = request
      const folder = await documents()
      const { files, skipped } = await working('Writing the e-mail…', gather(request, folder))
      // The month is that of UTC: "2026-05-14T…" gives "mail/sent/2026-05". One filer serves the
      // whole draft, so its attachments and the .eml share a stamp.
      const sent = mailFiler(folder, `mail/sent/${new Date().toISOString().slice(0, 7)}`, 'us')
      // The position goes into the stored name, which keeps two attachments called "report.pdf"
      // apart.
      const attachments = files.map(({ name, bytes }, at) => sent.attachment(at, name, bytes))
      const file = sent.file(`${mailName(subject, 60)}.eml`, buildEml(to, cc, subject, body, files))
      openDraft(host, join(folder, file))
      return { file, attachments, skipped }
    },
  }
}

export function openDraft({ desktop }: Pick<Host, 'desktop'>, file: string): void {
  // Any value that isn't empty keeps the mail program shut, even "0".
  if (!process.env.QC_NO_OPEN) desktop.open(file)
}

async function gather(request: DraftRequest, documents: string): Promise<{ files: DraftFile[]; skipped: string[] }> {
  const files: DraftFile[] = []
  const skipped: string[] = []
  // A missing path throws into the same catch as a failed read, so either one skips that file
  // alone, under the name it came with.
  const add = (name: string, path: string | undefined) => {
    try {
      if (!path) throw new Error('It is gone')
      files.push({ name: mailName(name), bytes: readFileSync(path) })
    } catch {
      skipped.push(name)
    }
  }
  for (const { stored, name } of request.stored ?? [])
    add(name || basename(stored), await storedDocument(documents, stored))
  for (const path of request.paths ?? []) add(basename(path), path)
  // These don't pass through `add`: a PDF that fails to render rejects the whole request.
  for (const { name, html, landscape } of request.pdfs ?? [])
    files.push({ name: mailName(name), bytes: await renderPdf(html, landscape) })
  return { files, skipped }
}
