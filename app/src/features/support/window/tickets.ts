// What users write to the maker's support, and what it answers.

import { askHost, askHostToWrite } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { field, fieldError, textInput, tickBox } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { showFailure, toast, toLearn } from '../../../base/page/toast.ts'
import { TEAM } from '../../sharing/window/team.ts'
import type { SupportTicket, TicketMessage } from '../common/channels.ts'
import { applyFix } from './apply-fix.ts'
import { ownData } from './support-file.ts'
import { timeText } from './time-text.ts'
import { takeStatus, UPD } from './updates.ts'
import { written } from './written.ts'

/**
 * Both prefill the next form, and send sets them once the input has passed its checks.
 */
const lastName = remembered('tolvex-help-name', '')
const lastEmail = remembered('tolvex-help-email', '')

/** The button whose work is under way: a second click does nothing. */
let busy = ''

/**
 * One mark serves all buttons: while a fix is being applied, sending a letter or a reply does
 * nothing either, though only the button at work looks disabled. Both renders are needed, the
 * first to show the work and the second to end it.
 */
async function once(button: string, work: () => Promise<void>): Promise<void> {
  if (busy) return
  busy = button
  render()
  try {
    await work()
  } catch (failure) {
    // Failures end here, so work may simply throw and skip its remaining steps.
    showFailure((failure as Error).message)
  } finally {
    // Also reached after a failure; otherwise every later click would be ignored.
    busy = ''
    render()
  }
}

/**
 * The id has to be the very text given to once, such as "send", "reply-T-100" or "fix-m1", or the
 * button never shows that it is busy.
 */
const button = (id: string, action: Html, label: string, whileBusy = label): Html =>
  html`<button class="button" ${action} ${busy === id && html`disabled`}>${busy === id ? whileBusy : label}</button>`

export const helpForm = (): Html => html`<form id="helpForm" class="fields" data-draft data-submit="hp-send">
    ${field('Your name', textInput('name', lastName.get()))}${field('Email', textInput('email', lastEmail.get()))}
    ${field('What happened?', html`<textarea name="description" rows="5" placeholder="What you were doing, what you expected, what you saw instead"></textarea>`, true)}
    <div class="wide">${tickBox('withData', 'Include my Tolvex data so support can see the problem (projects, welds, welders, specs text). Uploaded PDFs are not included. Sent privately to Tolvex support only.', true)}</div>
    <div class="wide">${button('send', html`data-act="hp-send"`, 'Send to Tolvex support', 'Sending…')}</div>
  </form>`

/**
 * Checks first, then remembers the sender, then sends. Each refused check marks one field and ends
 * the call before anything leaves.
 */
async function send(): Promise<void> {
  const form = part<HTMLFormElement>('helpForm')
  const { name, email, description, withData } = formData(form) as Record<string, string> & { withData: boolean }
  const isAddress = /^\S+@\S+\.\S+$/.test(email ?? '')
  // The message is the same for both fields, but the mark goes to the name if that is empty and
  // otherwise to the email.
  if (!name || !email || !isAddress) return fieldError(form, name ? 'email' : 'name', 'Enter your name and email')
  // Four characters such as "help" are refused, five are enough.
  if (!description || description.length < 5) return fieldError(form, 'description', 'Describe the problem first')
  lastName.set(name)
  lastEmail.set(email)
  await once('send', async () => {
    // Taken from ownData, not db, so that a customer's data in an open support file are not sent
    // as the user's own. Without the tick an empty list goes along.
    const data = withData ? written(ownData()) : []
    const ref = await askHostToWrite('support:send', data, { name, email, description })
    // Reached only when the host has answered; a failed sending leaves the form unsettled.
    settle(form)
    toLearn(`Sent — your reference is ${ref}. You’ll get a reply by email and here.`)
  })
}

export const tickets = (): Html =>
  UPD.tickets.length > 0 ? html`${UPD.tickets.map(ticketCard)}` : html`<p class="muted">None yet.</p>`

/**
 * The reference ties the parts together: reply finds this form by its id, and the same id marks
 * the button as busy.
 */
const ticketCard = ({ ref, status, createdAt, description, messages }: SupportTicket): Html =>
  html`<section class="card between ticket"><p><b>${ref}</b> <span class="tag ${status !== 'open' && 'good'}">${status}</span>
      <span class="muted">${timeText(createdAt)}</span></p>
    <p class="written">${description}</p>
    ${messages.map(message => messageBlock(ref, message))}
    <form id="reply-${ref}" class="toolbar" data-draft data-submit="hp-reply" data-ref="${ref}">
      <textarea name="body" rows="2" placeholder="Reply to Tolvex support…" aria-label="Reply to Tolvex support"></textarea>
      ${button(`reply-${ref}`, html`data-act="hp-reply" data-ref="${ref}"`, 'Send')}</form></section>`

/**
 * An author other than support is shown as the user. An offered fix says beforehand what applying
 * it will do, which differs between a team folder and a single computer.
 */
const messageBlock = (
  ref: string,
  { id, author, createdAt, body, fixUrl, fixApplied }: TicketMessage,
): Html => html`<div class="message"><p><b>${author === 'support' ? 'Tolvex support' : 'You'}</b>
      <span class="muted">${timeText(createdAt)}</span></p><p class="written">${body}</p>
    ${
      fixUrl
        ? html`<div class="note window-bar"><span>A corrected copy of your data is ready. ${
            TEAM
              ? 'Applying it saves the corrections to your team folder.'
              : 'Applying it replaces the data on this computer (your current data is backed up first).'
          }</span>${button(`fix-${id}`, html`data-act="hp-fix" data-ref="${ref}" data-id="${id}"`, 'Apply fix', 'Applying…')}</div>`
        : fixApplied && html`<p class="muted">Fix applied.</p>`
    }</div>`

async function reply(ref: string): Promise<void> {
  const form = part<HTMLFormElement>(`reply-${ref}`)
  const { body = '' } = formData(form) as Record<string, string>
  // An empty reply is dropped without a message.
  if (!body) return
  await once(`reply-${ref}`, async () => {
    const status = await askHost('support:reply', ref, body)
    settle(form)
    // The host answers with a whole new status, so the list is redrawn from it and not patched
    // here.
    takeStatus(status)
    toast('Reply sent')
  })
}

export function installTickets(): void {
  EXT.actions['hp-send'] = send
  EXT.actions['hp-reply'] = ({ dataset }) => reply(dataset.ref ?? '')
  // The message's id names the button, while the fix itself is found by ticket and message
  // together.
  EXT.actions['hp-fix'] = ({ dataset: { ref = '', id = '' } }) => once(`fix-${id}`, () => applyFix(ref, id))
}
