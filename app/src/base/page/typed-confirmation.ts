// Before much is deleted at once: the user types a word, so that no hasty click does it.
import { cancelButton, closeModal, modal, redrawDialog } from './dialogs.ts'
import { part } from './dom.ts'
import { ACTIONS } from './events.ts'
import { type Html, html } from './html.ts'

interface TypedConfirmation {
  title: string
  body: Html
  word: string
  button: string
  run: () => void
}

/** Runs a destructive operation only once the user has typed the word. */
export function confirmTyped({ title, body, word, button, run }: TypedConfirmation): void {
  let typed = ''
  const matches = () => folded(typed) === folded(word)
  ACTIONS['typed-confirmation'] ??= () => confirmed()
  confirmed = () => {
    if (!matches()) return
    closeModal()
    run()
  }
  void modal(() => ({
    title,
    body: html`<p>${body}</p>
      <form data-submit="typed-confirmation"><label class="field"><span>Type <b>${word}</b> to confirm</span>
        <input id="typedWord" autocomplete="off" spellcheck="false" autofocus></label></form>
      <p class="muted">You can undo this right after, until you close the app. For a permanent copy,
        <button type="button" class="link" data-act="backup">save a backup</button> first.</p>`,
    foot: html`${cancelButton}<button type="button" class="button danger" id="typedGo" data-act="typed-confirmation" ${
      !matches() && html`disabled`
    }>${button}</button>`,
  }))
  part<HTMLInputElement>('typedWord').addEventListener('input', event => {
    typed = (event.target as HTMLInputElement).value
    redrawDialog()
  })
}

let confirmed = (): void => {}

/** As the word reads on the screen, where several blanks show as one, and with the dash that keyboards have. */
const folded = (text: string): string =>
  text
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/\p{Dash}/gu, '-')
    .toLowerCase()
