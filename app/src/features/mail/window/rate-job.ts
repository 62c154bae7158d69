// Asks the client of a delivered job to rate it, in an e-mail that the user sends.
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { $, typeInto } from '../../../base/page/dom.ts'
import { html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { PRODUCT, RATING_PAGE } from '../../../base/product.ts'
import { afterExports, lastLinks } from '../../../base/reports/window/data-screen.ts'
import { approver } from '../../quality/window/user.ts'
import { clientAddress, logDraft } from './compose.ts'
import { ratingLink } from './rating-link.ts'

/**
 * The dialog's `k` names match these properties, so what is typed comes back in the shape in which
 * it was offered.
 */
interface Request {
  to: string
  contact: string
  name: string
  link: string
}

const ownPage =
  RATING_PAGE &&
  html` With Tolvex's page (<button type="button" class="link" data-act="rate-use-tolvex">use it</button>), ratings go privately to Tolvex and 4–5 star raters are invited to post on Google.`

/**
 * Shows the dialog with `values`, remembers the answer, then drafts and logs the letter. A failed
 * draft calls this again with what was typed, so the round repeats until a draft succeeds or the
 * dialog gives nothing back.
 */
async function askForRating(values: Request): Promise<void> {
  const typed = await askFields<Request>({
    title: 'Ask the client to rate this job',
    fields: [
      { k: 'to', label: 'Client email' },
      { k: 'contact', label: 'Client contact name' },
      { k: 'name', label: 'Your name (signature)' },
      {
        k: 'link',
        label: 'Review link',
        full: true,
        hint: RATING_PAGE
          ? `Your Google review link, a survey, or ${RATING_PAGE}`
          : 'Your Google review link or a survey',
      },
    ],
    values,
    // The address is tested before the link, so one message shows at a time; `undefined` raises no
    // objection.
    check({ to, link }) {
      if (!to.includes('@')) return { to: 'Enter the client email address' }
      return link ? undefined : { link: 'Add the review link your clients should use' }
    },
    saveLabel: 'Create email draft',
    extra: html`<p class="muted">Saved for next time.${ownPage}</p>`,
  })
  if (!typed) return
  // Comes before the draft, so that link and contact are kept even when the e-mail cannot be
  // created.
  remember(typed)
  const letter = letterOf(typed)
  try {
    // The host's answer is awaited before `logDraft` is called, so a draft that failed is not
    // logged.
    logDraft('', letter, await askHost('mail:draft', letter))
    toast('Rating request opened in your mail program — press Send')
  } catch (failure) {
    showFailure(`Could not create the email: ${(failure as Error).message}`)
    await askForRating(typed)
  }
}

/** A role that may not change them still gets its e-mail. */
function remember({ link, contact }: Request): void {
  if (mayWrite('prefs')) db.prefs = { ...db.prefs, reviewLink: link }
  if (mayWrite('projects')) proj().clientContact = contact
  persist()
}

function letterOf({ to, contact, name, link }: Request) {
  const { name: job, client } = proj()
  // Takes the text up to the first blank: "QC Lead" is greeted with "Hello QC,".
  const greeting = contact ? `Hello ${contact.split(/\s/, 1)[0]},` : 'Hello,'
  // An empty client or name takes its lead-in along, so no stray "for" and no blank signature line
  // remain.
  const body = `${greeting}

Thank you for trusting us with ${job}${client && ` for ${client}`}. Now that the work is delivered, would you take 30 seconds to rate the job?

${ratingLink(link, { job, client, contact }, RATING_PAGE)}

Honest feedback — good or bad — helps us get better, and it goes straight to us.

Regards,${name && `\n${name}`}`
  return { to, cc: '', subject: `How did we do? — ${job}`, body }
}

export function installRateJob(): void {
  afterExports.add(
    () => html`<div class="buttons between"><span class="muted">Job delivered? Ask the client how you did.</span>
      <button class="button" data-act="rate-request">Ask the client to rate this job…</button></div>`,
  )
  lastLinks.add(
    () => RATING_PAGE && html` · <button type="button" class="link" data-act="rate-product">Rate ${PRODUCT}</button>`,
  )
  // The values are read at the click, so the dialog starts from the open project's contact and the
  // link remembered last.
  EXT.actions['rate-request'] = () =>
    askForRating({
      to: clientAddress(),
      contact: proj().clientContact ?? '',
      name: approver(),
      link: db.prefs?.reviewLink ?? '',
    })
  // The button stands in the dialog's own `extra` text, so the link field is on the page when it
  // is clicked.
  EXT.actions['rate-use-tolvex'] = () => typeInto($<HTMLInputElement>('#modal [name=link]')!, RATING_PAGE)
  // `ratingLink` leaves out the empty job, client and contact, so the query is just `p=qms`.
  EXT.actions['rate-product'] = () =>
    askHost('open:web', ratingLink(RATING_PAGE, { product: 'qms', job: '', client: '', contact: '' }, RATING_PAGE))
}
