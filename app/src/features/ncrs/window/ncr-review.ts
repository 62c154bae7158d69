// NCRs on forms of clients and subcontractors, checked field by field before they join the register.

import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, headButtons, showScreen } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { parseNCR } from '../../../papers/readers/correspondence/ncr.ts'
import { missingIn } from '../../../papers/readers/found.ts'
import { asPages } from '../../../papers/readers/sheets/as-pages.ts'
import type { SortedDocument } from '../../intake/common/channels.ts'
import { dayOrder } from '../../intake/window/day-order.ts'
import { takeDocuments } from '../../intake/window/kinds.ts'
import { otherProject } from '../../intake/window/other-project.ts'
import { eachInTurn } from '../../intake/window/pauses.ts'
import { closeReview, counted, review } from '../../intake/window/review.ts'
import { type FieldShape, type ReviewItem, reviewCard, reviewField } from '../../intake/window/review-card.ts'
import { type Change, changeBy, updatesOrAdds } from '../../intake/window/what-stands.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { CLIENT_APPROVALS, DISPOSITIONS, NCR_STATUSES, type NcrRecord } from '../common/ncrs.ts'
import { type ReadNcr, takeReadNcrs } from '../common/read-ncrs.ts'
import { dueFrom } from './ncrs.ts'

/**
 * The number is required text here, because an item is matched by it to the NCRs that the project
 * has.
 */
type Item = ReviewItem<ReadNcr & { ref: string }>

/**
 * Reads the documents one after another into items, then hands them to the review, which draws a
 * card for each and calls save at the end. Nothing is stored before that.
 */
async function reviewNcrs(documents: readonly SortedDocument[]): Promise<void> {
  const knownWelds = pWelds()
  const { isDayFirst, doubts } = dayOrder(documents)
  const items = await eachInTurn(documents, (document): Item => {
    // The status is taken out of the data because it counts only where the reader found one on the
    // form. Otherwise it goes on as an empty text, which the list of choices on the card offers
    // too, so that no status is claimed that the document does not give.
    const { found, empty, weldId: _, status, ...data } = parseNCR(asPages(document).text, { knownWelds, isDayFirst })
    // A document from which nothing could be read still gets its card, but starts out not
    // included.
    return {
      document,
      include: !empty,
      data: { ...data, status: found.status ? status : '' },
      missing: missingIn(found),
      doubts: doubts(document, { date: data.date, due: data.due, closedDate: data.closedDate }),
    }
  })
  await review<Item>({
    title: () => `Review NCRs (${documents.length})`,
    intro:
      'Each NCR document was read into the register fields. Check them against the document. An NCR with a number already on the project is updated, and the document is kept on the NCR.',
    items,
    // The preview runs the same store as the final save, for this one item and against the
    // project's NCRs. What a card says will be replaced therefore follows the same rules as the
    // saving. Editing the number changes the match: an item that updated NCR-004 becomes a new NCR
    // once its number is NCR-005.
    card: (item, at) =>
      card(
        item,
        at,
        changeBy(items, at, 'ref', mine('ncrs'), (one, ncrs) => store([one], ncrs)),
      ),
    saveLabel: () => `Save ${plural(counted(items), 'NCR')}`,
    save,
  })
}

function card(item: Item, at: number, change: Change | undefined): Html {
  const { data, document } = item
  const { ref, title = '' } = data
  // The change goes into each field, so the field can show what it replaces or what stays.
  const field = (key: keyof ReadNcr, label: string, shape: FieldShape = {}) =>
    reviewField(item, at, key, label, { ...shape, change })
  // The heading joins number and title and drops whichever is empty, so no stray dash is left.
  // Titles are cut at 70 characters there, but the field below holds the whole text. The closing
  // date is asked for only while the status is "Closed".
  return reviewCard(
    item,
    at,
    [ref, title.slice(0, 70)].filter(Boolean).join(' — '),
    html`${document.ocr && html`<span class="tag warn" title="Read from a scanned image with OCR">scan · check text</span>`}
      ${updatesOrAdds(change, `updates ${ref}`, 'new NCR')}`,
    html`${otherProject([document.file, document.text ?? ''])}<div class="fields">
      ${field('ref', 'NCR no.')}${field('date', 'Raised', { type: 'date' })}${field('raisedBy', 'Raised by')}
      ${field('weldNo', 'Weld no.')}${field('location', 'Drawing / spool / location')}${field('due', 'Close by', { type: 'date' })}
      ${field('disposition', 'Disposition', { choices: DISPOSITIONS })}
      ${field('clientApproval', 'Client approval', { choices: CLIENT_APPROVALS })}
      ${field('status', 'Status', { choices: ['', ...NCR_STATUSES] })}
      ${data.status === 'Closed' && field('closedDate', 'Closed on', { type: 'date' })}
      ${field('title', 'Title', { wide: true })}
      ${field('description', 'Nonconformance found', { wide: true, lines: 3 })}
      ${field('requirement', 'Requirement not met', { wide: true })}
      ${field('cause', 'Cause', { wide: true })}
      ${field('dispositionNote', 'Disposition details / repair procedure', { wide: true, lines: 2 })}
      ${field('action', 'Corrective action', { wide: true, lines: 2 })}
    </div>`,
  )
}

/** `ncrs` are those of the items' numbers, or all. */
const store = (items: Item[], ncrs: NcrRecord[]) =>
  takeReadNcrs(
    items.map(({ data, document }) => ({ ...data, doc: document.stored, docName: document.file })),
    ncrs,
    { projectId: proj().id, today: today(), newId: uid, dueFrom },
  )

/**
 * The undo point has to be taken before store changes the register, or Undo would bring back the
 * changed state. Items of a known number update that NCR, and the others are added. With one of
 * each the message reads "1 added, 1 updated"; without updates the second part is left out.
 */
function save(items: Item[]): undefined {
  takeUndo('NCRs from documents')
  const { added, updated } = store(items, db.ncrs)
  closeReview()
  showScreen('ncr')
  commit(added, updated)
  showUndo(`NCR register: ${added.length} added${updated.length > 0 ? `, ${updated.length} updated` : ''}`)
}

export function installNcrReview(): void {
  takeDocuments('ncr', { name: 'NCR', screen: 'ncr', title: 'Upload NCRs', take: reviewNcrs })
  // On other screens the callback returns false, and no button is added.
  headButtons.add(screen => screen === 'ncr' && html`<button class="button" data-act="ncr-upload">Upload NCRs</button>`)
}
