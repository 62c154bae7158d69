// What an NCR writes to the client, and how it follows the client's answer.
import { today } from '../../../base/kernel/common/days.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { go } from '../../../base/kernel/window/screen.ts'
import { type Raised, threadKind } from '../../mail/window/threads.ts'
import { type NcrRecord, newNcr } from '../common/ncrs.ts'
import { ncrHtml } from './ncr-report.ts'
import { dueFrom, editNcr } from './ncrs.ts'

function letter(ncr: NcrRecord) {
  const { ref, title, weldNo, description, disposition, dispositionNote, due } = ncr
  // The sentence below adds its own full stop, so the note loses its last one: "Returned." goes in
  // as " — Returned" before the stop. Trimming comes first, or a trailing space would hide the
  // stop. An empty note adds nothing.
  const details = dispositionNote && ` — ${dispositionNote.trim().replace(/\.$/, '')}`
  return {
    subject: ['Nonconformance report', title, proj().name].filter(Boolean).join(' — '),
    paragraphs: [
      `Please find attached nonconformance report ${ref}${weldNo && ` for weld ${weldNo}`}.`,
      description,
      `Proposed disposition: ${disposition || 'to be agreed'}${details}.`,
      `Please review and reply with your approval or comments${due && ` by ${due}`}.`,
    ].filter(Boolean),
    report: { what: 'NCR report', name: `${ref}.pdf`, html: ncrHtml(ncr) },
  }
}

/** A letter keeps its own number, unless an NCR has it already. */
function raise({ date, subject, from, text, docRef }: Raised): string {
  // A number is taken over only if it contains "ncr" in either case and the project has no NCR
  // with exactly that number. A letter numbered RFI-7 therefore gets the next free NCR number.
  const isFree = /ncr/i.test(docRef) && !mine('ncrs').some(({ ref }) => ref === docRef)
  const ncr = newNcr({
    id: uid(),
    projectId: proj().id,
    ref: isFree ? docRef : nextRef('NCR', mine('ncrs')),
    date,
    title: subject,
    description: text,
    raisedBy: from,
    due: dueFrom(date),
  })
  db.ncrs.push(ncr)
  return ncr.id
}

export function installNcrThread(): void {
  // An NCR that is deleted takes its e-mails along.
  deleteRecords.extend(next => (list, ids, said) => {
    // Mail is tied to its NCR by a key of kind and id, such as "ncr:a". Deletions from other lists
    // go straight on to next.
    if (list === 'ncrs') db.mail = db.mail.filter(({ recKey }) => !ids.some(id => recKey === `ncr:${id}`))
    next(list, ids, said)
  })
  threadKind<NcrRecord>('ncr', {
    list: 'ncrs',
    name: ({ ref, title, description, status }) => ({
      ref,
      word: 'NCR',
      label: 'NCR',
      title: `NCR: ${title || description}`,
      isOpen: status !== 'Closed',
    }),
    open(id) {
      go('ncr')
      void editNcr(id)
    },
    letter,
    received(ncr) {
      // Only the date is noted. The status stays "Awaiting client", so a further reply moves the
      // date on.
      if (ncr.status === 'Awaiting client') ncr.clientReplied = today()
    },
    sent(ncr) {
      // Only an open NCR changes, so a second letter keeps the date of the first.
      if (ncr.status === 'Open') Object.assign(ncr, { status: 'Awaiting client', sentToClient: today() })
    },
    raise: [{ label: 'New NCR', make: raise }],
  })
}
