// The AI connector's screen: whether assistants of the company may connect, which ones, and what they did.
import { localTime } from '../../../base/kernel/common/days.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { redrawWhenLeft, screenHead } from '../../../base/kernel/window/screen.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { ConnectorChoices } from '../common/channels.ts'
import { installAccessKeys, keysSection } from './access-keys.ts'
import { draftsSection, installAiDrafts } from './ai-drafts.ts'
import { installAnswers } from './answer-calls.ts'
import { askStatus, connector, installState, SCREEN, takeStatus } from './connector-state.ts'

/**
 * Caps the rows of the activity table. With 40 entries from the host, the first 25 are drawn.
 */
const MOST_ENTRIES = 25

function connectorView(): Html {
  // Safe to repeat on every draw, since `askStatus` asks the host once and then returns at once.
  // Its answer goes to `takeStatus`, which renders this screen again; without that guard, each
  // answer would lead to another question.
  askStatus()
  return html`${screenHead(
    'AI connector',
    'Let your company’s own AI — Microsoft Copilot Studio, Claude, ChatGPT Enterprise or an in-house agent — read Tolvex and prepare drafts, over the open Model Context Protocol (MCP). The data stays on your computers; IT decides which AI connects. AI drafts change nothing until a person approves them here.',
  )}
  <div class="cards">
    <section class="card"><h2>Connector</h2>${choices()}</section>
    <section class="card"><h2>What the AI can do</h2><ul>
      <li><b>Read:</b> projects, overview and KPIs, flags, weld log, welders and continuity, WPS register, NCRs, RFIs and client items, corrective actions, hold points.</li>
      <li><b>Draft</b> (keys with draft permission only): NCRs, RFIs and client email replies — they wait below for approval.</li>
      <li><b>Never:</b> change welds, results, qualifications, approvals or settings, or send anything.</li>
      <li>Every request is logged with the connection’s name.</li></ul></section>
  </div>
  ${draftsSection()}${keysSection()}${activity()}`
}

/**
 * Until the host has answered there is no status, so the controls are held back and can't show
 * choices that aren't real. The `data-input` names must match the keys that `installConnector`
 * puts in `EXT.inputs`.
 */
function choices(): Html {
  if (!connector) return html`<p class="muted">Loading…</p>`
  const { enabled, running, error, port, network, url } = connector
  // `running` is tested first, so `enabled` only decides between the two idle states. Turned on
  // but not running, for instance with an error, gives "On — not listening" in the bad tone.
  const [state, tone] = running ? ['On — listening', 'good'] : enabled ? ['On — not listening', 'bad'] : ['Off', '']
  return html`<p><span class="tag ${tone}">${state}</span> ${error && html`<span class="tag bad">${error}</span>`}</p>
    <label class="tick"><input type="checkbox" data-input="ai-enabled" ${enabled && html`checked`}>Turn on the AI connector</label>
    <div class="fields">
      ${field('Port', html`<input type="number" min="1024" max="65535" data-input="ai-port" value="${port}">`)}
      ${field('Who can reach it', html`<select data-input="ai-network">${options(REACH, network ? 'network' : '')}</select>`)}
      ${field('MCP endpoint', html`<input readonly value="${url}">`, true)}
    </div>
    <p class="muted small between">Streamable HTTP, JSON responses. Each request sends an access key as <code>Authorization: Bearer …</code></p>
    ${
      network &&
      html`<p class="warning"><b>Reachable from your network, without encryption.</b> Requests and access keys travel as plain text between computers, so anyone on the same network could read them. Only turn this on if IT puts it behind your firewall or an HTTPS gateway (Copilot Studio and other cloud AIs need an HTTPS address IT publishes). Revoke and replace access keys if the network is not trusted.</p>`
    }`
}

/**
 * The empty value stands for this computer only. The `ai-network` handler turns the value into a
 * boolean, and `choices` turns the boolean back into a value.
 */
const REACH = [
  ['', 'This computer only (recommended)'],
  ['network', 'Other computers on our network'],
] as const

function activity(): Html {
  // Before the first status there is no list, so the table gives way to the "No AI activity yet"
  // line.
  const entries = connector?.recent.slice(0, MOST_ENTRIES) ?? []
  return html`<div class="section-head"><h2>Recent AI activity</h2></div>
    ${
      entries.length > 0
        ? html`<div class="table-box"><table><thead><tr><th>When</th><th>Connection</th><th>Tool</th><th>Result</th></tr></thead>
          <tbody>${entries.map(
            ({ at, key, tool, args, ok, note }) => html`<tr><td>${localTime(at)}</td><td class="wrap">${key}</td>
              <td class="wrap">${tool}${args && args !== '{}' && html`<br><small class="muted">${args}</small>`}</td>
              <td class="wrap"><span class="tag ${ok ? 'good' : 'bad'}">${ok ? 'ok' : 'refused'}</span> ${note}</td></tr>`,
          )}</tbody></table></div>`
        : html`<p class="muted">No AI activity yet.</p>`
    }`
}

/**
 * Sends just the choice that changed. The host answers with the whole status, so the screen shows
 * what the host made of the change and not what was typed.
 */
const configure = async (change: Partial<ConnectorChoices>): Promise<void> =>
  takeStatus(await askHost('ai:configure', change))

const OPEN_TO_NETWORK = `Let other computers on your network reach the AI connector?
The connection is NOT encrypted: project data and access keys travel as plain text and could be read by anyone on the same network. Each computer still needs an access key.
Only do this if your IT team has asked for it and protects the network.`

export function installConnector(): void {
  // Registered under `SCREEN`, the name that `takeStatus` compares with the current view to decide
  // whether to draw again.
  EXT.views[SCREEN] = { draw: connectorView, label: 'AI connector', icon: 'ai', section: 'Data', place: 30 }
  EXT.inputs['ai-enabled'] = ({ checked }) => configure({ enabled: checked })
  EXT.inputs['ai-port'] = field => {
    redrawWhenLeft(field)
    // The browser checks the range 1024 to 65535, but an empty field counts as valid because it
    // isn't required. Without the second test, clearing the field would send port 0.
    return field.validity.valid && field.value ? configure({ port: Number(field.value) }) : undefined
  }
  EXT.inputs['ai-network'] = async field => {
    const network = field.value === 'network'
    // Only opening to the network asks first. Going back to this computer skips the question and
    // takes effect directly.
    if (!network || (await askConfirm(OPEN_TO_NETWORK))) return configure({ network })
    // After a no, nothing is sent, so no new status comes to redraw the list. It has to be set
    // back by hand, or it would go on showing the network as chosen.
    field.value = ''
  }
  // Puts the listener for status notices in place, so changes that the host reports reach the
  // screen without being asked for.
  installState()
  installAnswers()
  installAccessKeys()
  installAiDrafts()
}
