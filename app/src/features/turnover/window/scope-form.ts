// What the turnover book covers.

import { EXT } from '../../../base/kernel/window/registry.ts'
import { render } from '../../../base/kernel/window/screen.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { mcSystems } from '../../completion/window/completion-state.ts'
import { packsInOrder } from '../../test-packs/window/packs.ts'
import { SCOPES, type ScopeChoice } from '../common/scope.ts'
import { chosen } from './turnover-state.ts'

export function scopeForm(): Html {
  const { scope, pack, system, drawings } = chosen
  // The name doubles as `data-k` and so as the key that changeScope writes into `chosen`.
  const pick = (name: keyof ScopeChoice, choices: Html) =>
    html`<select data-input="to-scope" data-k="${name}">${choices}</select>`
  // A pack without a system reads just "TP-1", because the blank is dropped before the dash is put
  // between.
  const packs = packsInOrder().map(
    ({ id, number, system }) => [id, [number, system].filter(Boolean).join(' — ')] as const,
  )
  const systems = mcSystems()
  // A pack or system that is no longer listed shows as the blank option, while `chosen` still
  // holds the old value until the user picks again.
  return html`<div class="fields">
    ${field('Package covers', pick('scope', options(SCOPES, scope)), true)}
    ${scope === 'pack' && field('Test pack', pick('pack', options([['', ''], ...packs], packs.some(([id]) => id === pack) ? pack : '')), true)}
    ${scope === 'system' && field('System', pick('system', options(['', ...systems], systems.includes(system) ? system : '')), true)}
    ${scope === 'drawings' && field('Drawings (comma separated)', html`<input data-input="to-scope" data-k="drawings" value="${drawings}">`, true)}
  </div>`
}

/** The figures follow once the typing pauses. */
const PAUSE_MS = 350
let pause: ReturnType<typeof setTimeout> | undefined

/**
 * Serves the selects and the text field alike. The choice is written at once and only the redraw
 * waits: each change restarts the 350 ms, so a name typed quickly is drawn once, after its last
 * letter.
 */
function changeScope({ dataset, value }: HTMLInputElement): void {
  Object.assign(chosen, { [dataset.k ?? '']: value })
  clearTimeout(pause)
  pause = setTimeout(render, PAUSE_MS)
}

export function installScopeForm(): void {
  EXT.inputs['to-scope'] = changeScope
}
