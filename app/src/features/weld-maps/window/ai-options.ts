// The AI account that reads scanned isometrics: whose it is, its model and its key.

import { $, formData, part, typeInto } from '../../../base/page/dom.ts'
import { ACTIONS, INPUTS } from '../../../base/page/events.ts'
import { field, options, textInput } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { toast } from '../../../base/page/toast.ts'
import type { AssistStatus } from '../common/channels.ts'
import { redraw, SCREENS, showScreen, topButtons } from './frame.ts'
import { askHost } from './host.ts'
import { project } from './open-project.ts'
import { save } from './saving.ts'

let status: AssistStatus | undefined

const draw = (): Html => html`<div class="home">
  <div class="screen-head"><div><h1>AI options</h1>
      <p>Tolvex Weld Map works fully without AI. These options are for scanned isometrics and for companies that want their own AI to work with the weld log.</p></div>
    <div class="buttons">${project && html`<button class="button" data-act="back-to-project">Back to ${project.name}</button>`}</div></div>
  <section class="card"><h2>AI read for scanned isometrics (your own key)</h2>
    <p>When you press <b>AI read</b> on a sheet, an image of that sheet is sent to the AI account you set here and the joints it finds are added for you to confirm. Nothing is sent otherwise. The key is kept in the key store of this computer; without one, only until the app closes.</p>
    ${status && account(status)}</section>
  <section class="card"><h2>Company AI connector</h2>
    <p>Inside Tolvex ZOD, your company AI connects through the Tolvex ZOD AI connector (AI connector screen in Tolvex ZOD), which also covers the weld log.</p></section>
</div>`

const account = ({ provider, providers, model, hasKey }: AssistStatus): Html => html`
  <form class="fields" id="aiAccount" data-draft="passing" data-submit="save-ai">
    ${field(
      'Provider',
      html`<select name="provider" data-input="ai-provider">${options(
        providers.map(({ key, name }) => [key, name] as const),
        provider,
      )}</select>`,
    )}
    ${field('Model', textInput('model', model))}
    ${field(
      'API key',
      textInput('key', '', {
        type: 'password',
        hint: hasKey ? 'A key is saved — type to replace it' : 'Paste your API key',
      }),
      true,
    )}</form>
  <div class="buttons between"><button class="button main-action" data-act="save-ai" form="aiAccount" data-once>Save</button>
    ${hasKey && html`<button class="button" data-act="remove-ai-key" data-once>Remove key</button>`}</div>`

async function open(): Promise<void> {
  void save()
  status = await askHost('wm:assist:status')
  showScreen('ai')
}

async function saveAccount(): Promise<void> {
  const form = part<HTMLFormElement>('aiAccount')
  status = await askHost('wm:assist:configure', formData(form))
  settle(form)
  toast('Saved')
  void redraw()
}

async function removeKey(): Promise<void> {
  status = await askHost('wm:assist:configure', { clearKey: true })
  toast('Key removed')
  void redraw()
}

export function installAiOptions(): void {
  SCREENS.ai = { label: 'AI options', draw }
  topButtons.add(() => html`<button class="button quiet" data-act="ai-options" title="AI options">AI</button>`)
  Object.assign(ACTIONS, {
    'ai-options': open,
    'back-to-project': () => showScreen('project'),
    'save-ai': saveAccount,
    'remove-ai-key': removeKey,
  })
  // Each has a usual model.
  INPUTS['ai-provider'] = ({ value }) =>
    typeInto($('#aiAccount [name=model]')!, status!.providers.find(({ key }) => key === value)!.model)
}
