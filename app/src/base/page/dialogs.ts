// The one dialog of the window, and the questions that are asked above it,
// so that a question never wipes out an open form.
import { $, part } from './dom.ts'
import { ACTIONS, submitForm } from './events.ts'
import { extendable } from './extendable.ts'
import { type Html, html } from './html.ts'
import { patch, settle, unsavedIn } from './patch.ts'
import { moveMessages } from './toast.ts'

const layer = () => part<HTMLDialogElement>('modal')

interface DialogContent {
  title: Html | string
  body: Html
  /** Cancel stands first, the main button last. */
  foot: Html
  wide?: boolean
  /** Only its own buttons close it. */
  stays?: boolean
}

interface Shown {
  draw: () => DialogContent | null
  closed: () => void
}

let shown: Shown | undefined

/**
 * Shows a dialog in place of any other. It is drawn again with every redraw of the window, and what was typed
 * stays; when its record is gone it answers null, and the dialog closes. The promise ends when it is closed.
 */
export function modal(draw: () => DialogContent | null): Promise<void> {
  const dialog = layer()
  shown?.closed()
  empty(dialog)
  const closed = new Promise<void>(resolve => {
    shown = { draw, closed: resolve }
  })
  redrawDialog()
  if (!shown) return closed
  if (!dialog.open) {
    dialog.showModal()
    // What is being asked stays above all.
    const question = $<HTMLDialogElement>('.question')
    question?.close()
    question?.showModal()
  }
  moveMessages(dialog)
  // A body that scrolls would take the keyboard itself.
  ;($('[autofocus]', dialog) ?? $('.dialog-body :is(input, select, textarea)', dialog))?.focus()
  return closed
}

/** Part of every redraw. */
export function redrawDialog(): void {
  if (!shown) return
  const content = shown.draw()
  if (!content) return closeModal()
  const { title, body, foot, wide = false, stays = false } = content
  const dialog = layer()
  dialog.classList.toggle('wide', wide)
  // Whoever presses Escape often enough gets past a prevented `cancel`.
  dialog.setAttribute('closedby', stays ? 'none' : 'closerequest')
  dialog.setAttribute('aria-labelledby', 'dialogTitle')
  patch(
    dialog,
    html`<div class="dialog-head"><h2 id="dialogTitle">${title}</h2></div>
      <div class="dialog-body">${body}</div>
      <div class="dialog-foot">${foot}</div>`,
  )
}

/** Closes it at once: what was typed and not saved is gone. */
export const closeModal = extendable((): void => {
  const dialog = layer()
  const closing = shown
  shown = undefined
  if (dialog.open) dialog.close()
  empty(dialog)
  closing?.closed()
})

function empty(dialog: Element): void {
  moveMessages(document.body)
  dialog.replaceChildren()
}

export const cancelButton = html`<button type="button" class="button" data-act="close-modal">Cancel</button>`

export const isDialogOpen = (): boolean => layer().open

/** Closes the dialog once nothing unsaved would be lost, and goes on from there, such as to a weld that it names. */
export function leaveDialog(goOn = (): void => {}): void {
  const left = shown
  leaving(layer(), () => {
    // Saving on the way out may have opened the next dialog, which stays.
    if (shown === left) closeModal()
    goOn()
  })
}

export function installDialogs(): void {
  ACTIONS['close-modal'] = () => leaveDialog()
  // The browser closes a dialog on Escape; we do it, so that whoever extends closing takes part.
  layer().addEventListener('cancel', event => {
    // Whoever chooses no file cancels that alone.
    if (event.target !== layer()) return
    event.preventDefault()
    leaveDialog()
  })
}

export interface Question {
  ok?: string
  cancel?: string
  title?: string
}

const DANGER = /\b(delete|remove|discard|clear|withdraw|revoke|replace all|close the support)\b/i

/** Asks above everything else; true when confirmed. */
export async function askConfirm(message: string, { ok, cancel = 'Cancel', title }: Question = {}): Promise<boolean> {
  const danger = DANGER.test(message)
  return (
    (await ask(inWords(message, title), [
      { answer: 'no', label: cancel },
      { answer: 'yes', label: ok ?? (danger ? 'Yes, go ahead' : 'OK'), style: danger ? 'danger' : 'main-action' },
    ])) === 'yes'
  )
}

/** Asks for a line of text above everything else; empty when the user cancels. */
export async function askText(label: string): Promise<string> {
  const answer = ask(html`<label class="field"><span>${label}</span><input autocomplete="off" autofocus></label>`, [
    { answer: 'no', label: 'Cancel' },
    { answer: 'yes', label: 'OK', style: 'main-action' },
  ])
  const typed = $<HTMLInputElement>('.question input')!
  return (await answer) === 'yes' ? typed.value.trim() : ''
}

const inWords = (message: string, title?: string): Html =>
  html`${title && html`<h2>${title}</h2>`}${message
    .split('\n')
    .filter(line => line.trim())
    .map(line => html`<p>${line}</p>`)}`

interface AnswerButton {
  answer: string
  label: string
  style?: 'danger' | 'main-action' | 'apart'
}

let decline: (() => void) | undefined

/** The same with answers of its own: nothing on Escape. */
export const askOneOf = (message: string, buttons: AnswerButton[]): Promise<string | undefined> =>
  ask(inWords(message, undefined), buttons)

/** Answers what was chosen: the last button on Enter, nothing on Escape, nor when another question takes its place. */
function ask(question: Html, buttons: AnswerButton[]): Promise<string | undefined> {
  decline?.()
  const dialog = document.createElement('dialog')
  dialog.className = 'question'
  dialog.setAttribute('role', 'alertdialog')
  dialog.setAttribute('aria-labelledby', 'questionText')
  const last = buttons.at(-1)
  dialog.innerHTML = html`<div class="dialog-body" id="questionText">${question}</div>
    <div class="dialog-foot">${buttons.map(
      button =>
        html`<button class="button ${button.style}" value="${button.answer}" ${button === last && html`autofocus`}>${button.label}</button>`,
    )}</div>`.toString()
  document.body.append(dialog)

  return new Promise(resolve => {
    const done = (answer?: string) => {
      decline = undefined
      // The keyboard goes back to the field that it came from.
      dialog.close()
      dialog.remove()
      resolve(answer)
    }
    decline = done
    dialog.addEventListener('cancel', event => {
      event.preventDefault()
      done()
    })
    dialog.addEventListener('click', event => {
      event.stopPropagation()
      // The second click of the double click that asked is no answer.
      if (event.detail > 1) return
      const button = (event.target as Element).closest('button')
      if (button) done(button.value)
      else if (event.target === dialog && isOutside(dialog, event)) done()
    })
    // Neither the dialog below nor the screen may act on a key meant for the question.
    dialog.addEventListener('keydown', event => {
      event.stopPropagation()
      if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
      event.preventDefault()
      done(last?.answer)
    })
    dialog.showModal()
  })
}

function isOutside(dialog: HTMLElement, { clientX: x, clientY: y }: MouseEvent): boolean {
  const box = dialog.getBoundingClientRect()
  return x < box.left || x > box.right || y < box.top || y > box.bottom
}

export const isQuestionOpen = (): boolean => decline !== undefined

let pending: (() => void)[] | undefined

/**
 * The one rule for every way out of a form: with nothing unsaved in `place` the user goes on at once; else they
 * are asked first, and only those who stay in the form don't go on. Further steps of the same way wait as well.
 */
export function leaving(place: Element, goOn: () => void): void {
  if (pending) pending.push(goOn)
  else if (unsavedIn(place).length === 0) goOn()
  else void leaveAsked(place, goOn)
}

async function leaveAsked(place: Element, goOn: () => void): Promise<void> {
  const steps = [goOn]
  pending = steps
  const mayGoOn = await mayLeave(place)
  pending = undefined
  if (mayGoOn) for (const step of steps) step()
}

/** False when the user stays in the form, or what they typed could not be saved: the form then says why. */
export async function mayLeave(place: Element): Promise<boolean> {
  const answer = await ask(inWords('Save the changes that you typed here?'), [
    { answer: 'drop', label: 'Don’t save', style: 'apart' },
    { answer: 'stay', label: 'Go back' },
    { answer: 'save', label: 'Save', style: 'main-action' },
  ])
  if (answer === 'save') for (const form of unsavedIn(place)) await submitForm(form)
  else if (answer === 'drop') for (const form of unsavedIn(place)) settle(form)
  return unsavedIn(place).length === 0
}
