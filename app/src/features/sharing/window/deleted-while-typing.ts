// A colleague deletes the record in which this user is typing: its form closes, and a message keeps what was typed.
import { changedIn, unsavedIn } from '../../../base/page/patch.ts'
import { showFailure } from '../../../base/page/toast.ts'

export function keepTyped(redraw: () => void): void {
  const forms = unsavedIn(document.body)
  redraw()
  for (const form of forms) if (!form.isConnected) tell(form)
}

function tell(form: HTMLFormElement): void {
  for (const secret of form.querySelectorAll<HTMLInputElement>('[type=password]')) secret.value = ''
  const values = new FormData(form)
  const typed = [...changedIn(form)].flatMap(name => values.getAll(name)).filter(Boolean)
  const kept = typed.length > 0 ? ` You had typed: ${typed.join(' · ')}` : ''
  showFailure(`A colleague has deleted the record that you had open.${kept}`)
}
