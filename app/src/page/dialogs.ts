// The one dialog of the window, and the questions that are asked above it,
// so that a question never wipes out an open form.
import { $, part } from './dom.ts'
import { extendable } from './extendable.ts'
import { type Html, html } from './html.ts'

const layer = () => part<HTMLDialogElement>('modal')

export interface DialogContent {
  title: Html | string
  body: Html
  /** Cancel stands first, the main button last. */
  foot: Html
  wide?: boolean
  /** Only its own buttons close it. */
  stays?: boolean
}

/** Shows a dialog in place of any other. */
export function modal({ title, body, foot, wide = false, stays = false }: DialogContent): void {
  const dialog = layer()
  dialog.classList.toggle('wide', wide)
  // Whoever presses Escape often enough gets past a prevented `cancel`.
  dialog.setAttribute('closedby', stays ? 'none' : 'closerequest')
  dialog.setAttribute('aria-labelledby', 'dialogTitle')
  dialog.innerHTML = html`<div class="dialog-head"><h2 id="dialogTitle">${title}</h2></div>
    <div class="dialog-body">${body}</div>
    <div class="dialog-foot">${foot}</div>`.toString()
  if (!dialog.open) dialog.showModal()
  $('[autofocus]', dialog)?.focus()
}

export const closeModal = extendable((): void => {
  const dialog = layer()
  if (dialog.open) dialog.close()
  dialog.replaceChildren()
})

export const cancelButton = html`<button type="button" class="button" data-act="close-modal">Cancel</button>`

export const isDialogOpen = (): boolean => layer().open

/** The browser closes a dialog on Escape; we do it, so that whoever extends closing takes part. */
export function watchDialog(): void {
  layer().addEventListener('cancel', event => {
    event.preventDefault()
    closeModal()
  })
}

export interface Question {
  ok?: string
  cancel?: string
  title?: string
}

const DANGER = /\b(delete|remove|discard|clear|withdraw|revoke|replace all|close the support)\b/i

let decline: (() => void) | undefined

/** Asks above everything else; true when confirmed. A question that replaces another declines that one. */
export function askConfirm(message: string, { ok, cancel = 'Cancel', title }: Question = {}): Promise<boolean> {
  decline?.()
  const danger = DANGER.test(message)
  const dialog = document.createElement('dialog')
  dialog.className = 'question'
  dialog.setAttribute('role', 'alertdialog')
  dialog.setAttribute('aria-labelledby', 'questionText')
  const paragraphs = message.split('\n').filter(line => line.trim())
  dialog.innerHTML = html`<div class="dialog-body" id="questionText">
      ${title && html`<h2>${title}</h2>`}
      ${paragraphs.map(line => html`<p>${line}</p>`)}
    </div>
    <div class="dialog-foot">
      <button class="button" value="no">${cancel}</button>
      <button class="button ${danger ? 'danger' : 'main-action'}" value="yes" autofocus>${
        ok ?? (danger ? 'Yes, go ahead' : 'OK')
      }</button>
    </div>`.toString()
  document.body.append(dialog)

  return new Promise(answer => {
    const done = (confirmed: boolean) => {
      decline = undefined
      dialog.remove()
      answer(confirmed)
    }
    decline = () => done(false)
    dialog.addEventListener('cancel', event => {
      event.preventDefault()
      done(false)
    })
    dialog.addEventListener('click', event => {
      event.stopPropagation()
      const button = (event.target as Element).closest('button')
      if (button) done(button.value === 'yes')
      else if (event.target === dialog && isOutside(dialog, event)) done(false)
    })
    // Neither the dialog below nor the screen may act on a key meant for the question.
    dialog.addEventListener('keydown', event => {
      event.stopPropagation()
      if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
      event.preventDefault()
      done(true)
    })
    dialog.showModal()
  })
}

function isOutside(dialog: HTMLElement, { clientX: x, clientY: y }: MouseEvent): boolean {
  const box = dialog.getBoundingClientRect()
  return x < box.left || x > box.right || y < box.top || y > box.bottom
}

export const isQuestionOpen = (): boolean => decline !== undefined

export interface TypedConfirmation {
  title: string
  body: Html
  word: string
  button: string
  run: () => void
}

/** Runs a destructive operation only once the user has typed the word. */
export function confirmTyped({ title, body, word, button, run }: TypedConfirmation): void {
  modal({
    title,
    body: html`<p>${body}</p>
      <label class="field"><span>Type <b>${word}</b> to confirm</span>
        <input id="typedWord" autocomplete="off" spellcheck="false" autofocus></label>
      <p class="muted">You can undo this right after, until you close the app. For a permanent copy,
        <button type="button" class="link" data-act="backup">save a backup</button> first.</p>`,
    foot: html`${cancelButton}<button type="button" class="button danger" id="typedGo" disabled>${button}</button>`,
  })
  const field = part<HTMLInputElement>('typedWord')
  const go = part<HTMLButtonElement>('typedGo')
  const matches = () => folded(field.value) === folded(word)
  field.addEventListener('input', () => {
    go.disabled = !matches()
  })
  field.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || !matches()) return
    // The button that asked has the keyboard again by the time the browser acts on the key.
    event.preventDefault()
    go.click()
  })
  go.addEventListener('click', () => {
    if (!matches()) return
    closeModal()
    run()
  })
}

/** As the word reads on the screen, where several blanks show as one. */
const folded = (text: string): string => text.trim().replace(/\s+/g, ' ').toLowerCase()
