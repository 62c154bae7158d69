// Sends the plan to the client for approval, as an e-mail that waits in the user's mail program.
import { inDays, today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { logDraft } from '../../mail/window/compose.ts'
import { approver } from '../../quality/window/user.ts'
import { specTag } from '../../specs/common/spec-tag.ts'
import type { ItpRecord } from '../common/records.ts'
import { itpHtml, itpSheets } from './itp-report.ts'
import { onItp, overtaken } from './itp-state.ts'
import { logSubmittal } from './submittal.ts'

/**
 * The fields of the form and of the e-mail at once: the draft fills the form, and what the user
 * typed comes back in the same shape.
 */
interface Letter {
  to: string
  cc: string
  subject: string
  body: string
  due: string
}

const DAYS_TO_ANSWER = 7

/**
 * Fills the form from the plan and its project. The address and copy come from the record, where
 * an earlier issue stored them, so a reissue starts with the last ones used.
 */
function proposed({ docNo, rev, specId, clientEmail, cc }: ItpRecord): Letter {
  const spec = db.specs.find(({ id }) => id === specId)
  // The same text goes into the body and into the date field. The function issue later looks for
  // it in the body, so both have to come from this one value.
  const due = inDays(DAYS_TO_ANSWER)
  const { name } = proj()
  // Without a matching specification, as for a plan built from codes only, the clause is empty and
  // the sentence ends after the project name.
  const basis = spec ? `, prepared to your specification ${specTag(spec)} and the governing codes` : ''
  const body = `Hello,

Please find attached the Inspection and Test Plan ${docNo} Rev ${rev} for ${name}${basis}.

The PDF shows the proposed inspection points. In the attached Excel file you can:
  - set your inspection point for each activity in the "Client" column (H = Hold, W = Witness, R = Review, S = Surveillance);
  - add your own hold or witness points as new rows at the bottom of the ITP sheet;
  - add comments in the "Client comments" column.

Please return the Excel file, or confirm approval, by ${due}.

Regards,
${approver()}`
  return {
    to: clientEmail,
    cc,
    subject: `For approval: ${docNo} Rev ${rev} — Inspection and Test Plan — ${name}`,
    body,
    due,
  }
}

/**
 * Asks for the letter, starts the writing of the files, marks the plan as issued, and then either
 * logs the draft or takes everything back. Only id, rev and status are kept from the argument; the
 * record is looked up again after each wait, since it may have been deleted or replaced meanwhile.
 */
async function issue({ id, rev, status }: ItpRecord): Promise<void> {
  const draft = proposed(db.itps.find(itp => itp.id === id)!)
  const typed = await askFields<Letter>({
    title: 'Email ITP to client for approval',
    fields: [
      { k: 'to', label: 'To (client)', full: true },
      { k: 'cc', label: 'Cc', full: true },
      { k: 'subject', label: 'Subject', full: true },
      { k: 'body', label: 'Message', type: 'textarea', rows: 12, full: true },
      { k: 'due', label: 'Response due', type: 'date' },
    ],
    values: draft,
    // An address without "@" is refused first. Then overtaken gets the revision and status from
    // when the form opened, and any message it returns is shown at the address field and stops the
    // saving.
    check({ to: address }) {
      const to = address.includes('@') ? overtaken({ id, rev, status }) : 'Enter the client email address'
      return to ? { to } : undefined
    },
    saveLabel: 'Create email draft',
    extra: html`<p class="muted">The PDF and the editable Excel are attached to an email draft that opens in your mail program (Outlook opens it ready to send). A copy of both files is kept with the project.</p>`,
    wide: true,
  })
  const itp = db.itps.find(itp => itp.id === id)
  if (!typed || !itp) return

  const name = `${itp.docNo} Rev ${itp.rev}`
  const { name: project, client } = proj()
  // The drafted date is replaced once, at its first occurrence in the body: if the draft says
  // 2030-05-08 and the user picks 2030-05-10, the letter says 2030-05-10. A cleared date leaves
  // the text as drafted, and a body from which the user removed the date stays as typed.
  const { due } = typed
  // Whoever moves the day to answer moves it in the letter too.
  const letter = { ...typed, body: typed.body.replace(draft.due, due || draft.due) }
  const { to, cc, subject, body } = letter
  // Started but not awaited yet. The page and the sheets are built in this call, from the record
  // as it stands before the lines below change it; the failure, if one comes, is handled where the
  // promise is awaited.
  const writing = askHost('itp:issue', {
    to,
    cc,
    subject,
    body,
    folder: name,
    pdf: { name: `${name}.pdf`, html: itpHtml(itp) },
    workbook: { name: `${name} - client markup.xlsx`, sheets: itpSheets(itp), project, client },
  })

  // From now on it is locked, so that nobody changes what is being sent.
  const note = `Emailed to ${to} for approval; response due ${due}`
  Object.assign(itp, { clientEmail: to, cc, status: 'issued', issued: today() })
  // The wording of the note is also what takeBack searches for, so the same string has to be
  // passed there.
  itp.history.push({ rev: itp.rev, status: 'issued', date: today(), note })
  const item = logSubmittal(itp, to, due)
  commit(itp, item)
  try {
    const issuedFiles = await writing
    // The plan may have been deleted while the files were being written; then there is nothing to
    // hang them on.
    const sent = db.itps.find(itp => itp.id === id)
    if (!sent) return
    sent.issuedFiles = issuedFiles
    const { dir, files, eml } = issuedFiles
    // The key `itp:` plus id is the one the correspondence tab reads. The e-mail's path may use
    // either slash, so its last part is taken and put behind dir: both "a/b.eml" and "a\b.eml"
    // give "b.eml".
    logDraft(`itp:${id}`, letter, {
      file: `${dir}/${eml.split(/[\\/]/).at(-1)}`,
      attachments: files.map(name => ({ name, stored: `${dir}/${name}`, size: 0 })),
    })
    toast(
      'Email draft opened with the PDF and Excel attached — press Send in your mail program. No Send? Choose Forward.',
    )
  } catch (failure) {
    showFailure(`Could not create the email: ${(failure as Error).message}`)
    // The status passed is the one from before the issue, draft or returned, since the button is
    // offered at those two stages only.
    takeBack(id, status, note, item.id)
  }
}

/** No e-mail exists: the plan is as it was. */
function takeBack(id: string, status: ItpRecord['status'], note: string, itemId: string): void {
  db.client = db.client.filter(item => item.id !== itemId)
  const itp = db.itps.find(itp => itp.id === id)
  if (!itp) return
  itp.status = status
  delete itp.issued
  // Two issues to the same address with the same due date have identical notes, so the search runs
  // from the end to hit the latest. The check on the index matters: splice with -1 would remove
  // the last entry, whatever it is.
  const at = itp.history.findLastIndex(entry => entry.note === note)
  if (at >= 0) itp.history.splice(at, 1)
  commit()
}

export function installIssueItp(): void {
  onItp('itp-issue', issue)
}
