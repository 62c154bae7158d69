// Asks the client of a delivered package to rate the job, in an e-mail that the user sends.
import { cancelButton, closeModal, modal } from '../../../base/page/dialogs.ts'
import { $, formData, part, typeInto } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { field, fieldError, textInput } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { toast } from '../../../base/page/toast.ts'
import { RATING_PAGE } from '../../../base/product.ts'
import { ratingLink } from '../../mail/window/rating-link.ts'
import type { Letter } from '../common/channels.ts'
import type { WeldMapProject } from '../common/records.ts'
import { askHost } from './host.ts'
import { adopt, editProject, project } from './open-project.ts'

/** The e-mail goes beside the package, where one was just exported. */
export const rateButton = (folder = ''): Html =>
  html`<button class="button" data-act="rate-job" data-folder="${folder}">Ask the client to rate this job…</button>`

/**
 * The form's values under the names of its inputs. The cast in writeRequest is not checked, so a
 * renamed input must be renamed here too.
 */
interface Request {
  to: string
  contact: string
  signature: string
  link: string
}

/**
 * The folder travels from the button to the form's data-folder, where writeRequest picks it up for
 * the draft. The link and signature come from the saved preferences, the client's details from the
 * project.
 */
async function askForRating(folder: string): Promise<void> {
  const { reviewLink = '', signature = '' } = await askHost('wm:prefs:get')
  // The project's preparedBy goes before the saved signature, which fills in only where preparedBy
  // is empty.
  const { clientEmail, clientContact, preparedBy } = project!.settings
  const ownPage =
    RATING_PAGE &&
    html` With Tolvex's rating page (<button type="button" class="link" data-act="use-rating-page">use it</button>) ratings come to Tolvex privately and 4–5 star raters are invited to post on Google.`
  void modal(() => ({
    title: 'Ask the client to rate this job',
    body: html`<form class="fields" id="rating" data-draft="passing" data-submit="write-rating" data-folder="${folder}">
      ${field('Client email', textInput('to', clientEmail))}${field('Client contact name', textInput('contact', clientContact))}
      ${field('Your name (signature)', textInput('signature', preparedBy || signature))}
      ${field('Review link', textInput('link', reviewLink, { hint: 'Your Google review link or a survey' }), true)}</form>
      <p class="muted between">The review link is saved for next time.${ownPage}</p>`,
    foot: html`${cancelButton}<button class="button main-action" data-act="write-rating" form="rating" data-once>Create email draft</button>`,
  }))
}

/**
 * Checks the form first, so nothing is saved or drafted while the address or the link is missing.
 * Then it saves the preferences, has the host make the draft, and closes the dialog. The project
 * is marked last, so a host call that fails leaves it unmarked.
 */
async function writeRequest(): Promise<void> {
  const form = part<HTMLFormElement>('rating')
  const request = formData(form) as unknown as Request
  const { to, contact, signature, link } = request
  if (!to.includes('@')) return fieldError(form, 'to', 'Enter the client email address')
  if (!link) return fieldError(form, 'link', 'Add the review link your clients should use')
  // Held on to, since another project may be open once the host has answered: the letter must be
  // about this one.
  const rated = project!
  await askHost('wm:prefs:set', { reviewLink: link, signature })
  await askHost('wm:mail:draft', { ...letterOf(request, rated), folder: form.dataset.folder })
  settle(form)
  closeModal()
  toast('Rating request opened in your mail program — press Send')
  // Compared by id, because every edit puts a new object in the project's place even when the same
  // project is still open.
  if (project?.id !== rated.id) return
  // The client's details are the user's own edit and can be undone. The time of the request is
  // adopted instead, so it holds in every state that Undo leads to.
  editProject(({ settings }) => void Object.assign(settings, { clientEmail: to, clientContact: contact }))
  adopt(state => ({ ...state, ratingRequested: new Date().toISOString() }))
}

/**
 * Builds the letter from its arguments alone. A contact of two words is greeted by the first, and
 * an empty one gives a plain “Hello,”. The client in brackets and the signature drop out when they
 * are empty strings.
 */
function letterOf({ to, contact, signature, link }: Request, { name: job, settings }: WeldMapProject): Letter {
  const { client } = settings
  const greeting = contact ? `Hello ${contact.split(/\s/, 1)[0]},` : 'Hello,'
  const body = `${greeting}

Thank you for trusting us with the weld maps and weld log for ${job}${client && ` (${client})`}. Now that the package is delivered, would you take 30 seconds to rate the job?

${ratingLink(link, { job, client, contact }, RATING_PAGE)}

Honest feedback — good or bad — helps us get better, and it comes straight to us.

Regards,${signature && `\n${signature}`}`
  return { to, subject: `How did we do? — ${job}`, body }
}

/**
 * The rating page is only typed into the link field: the user still sees it there and can change
 * it before the draft is made.
 */
export function installRateJob(): void {
  Object.assign(ACTIONS, {
    'rate-job': ({ dataset }: HTMLElement) => askForRating(dataset.folder!),
    'write-rating': writeRequest,
    'use-rating-page': () => typeInto($('#rating [name=link]')!, RATING_PAGE),
  })
}
