// What assistants may prepare. It waits on the AI connector's screen until a person takes it over.
import type { Project } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { whyNotSaved } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { owners } from '../../mail/window/threads.ts'
import { DISPOSITIONS, type NcrRecord } from '../../ncrs/common/ncrs.ts'
import type { Connection, ToolResult } from '../common/channels.ts'
import type { AiDraftContent, AiDraftRecord } from '../common/records.ts'
import { answered, oneOf, PROJECT, refused, type Tool, text } from './tools.ts'

/**
 * Every draft tool ends here. The connection's name and role are written into the draft, so it
 * still tells who prepared it when a person takes it over.
 */
function keepDraft(content: AiDraftContent, { id, name }: Project, { name: by, role }: Connection): ToolResult {
  // Asked before the record is built, so a refusal leaves `db.aiDrafts` as it was and there is
  // nothing to undo.
  const reason = whyNotSaved('aiDrafts')
  if (reason) return refused(reason)
  // `nextRef` reads the list of drafts, so the reference is worked out before this draft is
  // pushed. In an empty list the first one becomes AI-001.
  const draft: AiDraftRecord = {
    id: uid(),
    ref: nextRef('AI', db.aiDrafts),
    projectId: id,
    ...content,
    ...{ by, role, at: new Date().toISOString(), status: 'pending' },
  }
  // The draft must be in the list before `commit` is told of it, as the screen draws its data from
  // `db`.
  db.aiDrafts.push(draft)
  commit(draft)
  const { ref } = draft
  return answered({ draft: ref, status: 'waiting for approval in Tolvex', project: name }, `draft ${ref}`)
}

export const DRAFT_TOOLS: readonly Tool[] = [
  {
    name: 'draft_ncr',
    kind: 'draft',
    title: 'Draft an NCR',
    description:
      'Prepare a nonconformance report. It is saved as a draft in Tolvex for the QC manager to review and approve; no record is created until then.',
    takes: {
      project: PROJECT,
      title: text(),
      weldNo: text(),
      requirement: text('Code, spec clause or drawing requirement not met'),
      description: text(),
      proposedDisposition: oneOf(...DISPOSITIONS.slice(1)),
    },
    needs: ['title', 'description'],
    // `asTexts` drops blank arguments, so these defaults make sure that every field of the payload
    // is a text.
    run({ title = '', weldNo = '', requirement = '', description = '', proposedDisposition = '' }, project, caller) {
      // The schema offers all dispositions but the first. When none is proposed, the empty text is
      // kept; the cast changes the type and not the value.
      const disposition = proposedDisposition as NcrRecord['disposition']
      const payload = { title, weldNo, requirement, description, disposition }
      return keepDraft({ kind: 'ncr', payload }, project, caller)
    },
  },
  {
    name: 'draft_rfi',
    kind: 'draft',
    title: 'Draft an RFI',
    description: 'Prepare a request for information to the client. Saved as a draft in Tolvex for approval.',
    takes: { project: PROJECT, subject: text(), question: text(), to: text('Client contact email') },
    needs: ['subject', 'question'],
    // The question becomes `details` and the contact in `to` becomes `from`, the field names that
    // client items have in `list_client_items`.
    run: ({ subject = '', question = '', to = '' }, project, caller) =>
      keepDraft({ kind: 'rfi', payload: { subject, details: question, from: to } }, project, caller),
  },
  {
    name: 'draft_client_reply',
    kind: 'draft',
    title: 'Draft a reply to the client',
    description:
      'Prepare an email reply on an RFI, NCR, ITP or client item, identified by its reference (for example RFI-003). Saved as a draft; a person opens it, edits and sends it.',
    takes: { project: PROJECT, reference: text(), body: text() },
    needs: ['reference', 'body'],
    run({ reference = '', body = '' }, project, caller) {
      // References are compared within the chosen project only, so the same reference in another
      // project can't receive the reply.
      const owner = owners().find(
        ({ ref, record }) => record.projectId === project.id && nameKey(ref) === nameKey(reference),
      )
      if (!owner) return refused(`No RFI, NCR, ITP or client item ${reference} in ${project.name}.`)
      // The key and reference come from the item that was found, not from the assistant's spelling
      // of it.
      const payload = { recKey: owner.key, ref: owner.ref, body }
      return keepDraft({ kind: 'reply', payload }, project, caller)
    },
  },
]
