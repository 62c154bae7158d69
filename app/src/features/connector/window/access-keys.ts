// An access key for each assistant or agent. It is shown once, with the settings that IT needs to connect it.
import { localTime } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { askConfirm, closeModal, modal } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import type { KeyRole, StartCommand } from '../common/channels.ts'
import { connector, takeStatus } from './connector-state.ts'

const ROLE_NAMES: Record<KeyRole, string> = { viewer: 'Viewer', inspector: 'Inspector', manager: 'QC manager' }

export function keysSection(): Html {
  const keys = connector?.keys.filter(({ revoked }) => !revoked) ?? []
  return html`<div class="section-head"><h2>Access keys</h2></div>
    ${
      keys.length > 0
        ? html`<div class="table-box between"><table><thead><tr><th>Connection</th><th>Role</th><th>Drafts</th><th>Created</th><th>Last used</th><th><span class="unseen">Revoke</span></th></tr></thead>
          <tbody>${keys.map(
            ({ id, name, role, canDraft, created, lastUsed }) => html`<tr><td class="wrap"><b>${name}</b></td>
              <td>${ROLE_NAMES[role]}</td><td>${canDraft ? 'Can draft' : 'Read only'}</td><td>${created}</td>
              <td>${lastUsed ? localTime(lastUsed) : '—'}</td>
              <td><button class="button small danger" data-act="ai-revoke" data-id="${id}">Revoke</button></td></tr>`,
          )}</tbody></table></div>`
        : html`<p class="muted between">No connections yet. Create an access key for each AI or agent that should connect.</p>`
    }
    <button class="button main-action" data-act="ai-key-new">New access key</button>`
}

interface NewKey {
  name: string
  role: KeyRole
  drafts: '' | 'drafts'
}

async function createKey(): Promise<void> {
  const asked = await askFields<NewKey>({
    title: 'New access key',
    about: 'One key per AI or agent, so each can be revoked on its own. The key is shown once.',
    fields: [
      { k: 'name', label: 'Connection name', hint: 'Copilot Studio — QA team', full: true },
      {
        k: 'role',
        label: 'Role',
        type: 'select',
        options: [
          ['viewer', 'Viewer — read only'],
          ['inspector', 'Inspector'],
          ['manager', 'QC manager'],
        ],
      },
      {
        k: 'drafts',
        label: 'Drafts',
        type: 'select',
        options: [
          ['', 'Read only'],
          ['drafts', 'May prepare drafts for approval'],
        ],
      },
    ],
    values: { role: 'viewer', drafts: '' },
    check({ name, role, drafts }) {
      if (!name) return { name: 'Name the connection' }
      return role === 'viewer' && drafts ? { role: 'A viewer only reads: choose another role for drafts' } : undefined
    },
    saveLabel: 'Create key',
  })
  if (!asked) return
  const { name, role, drafts } = asked
  const [{ key, status }, start] = await Promise.all([
    askHost('ai:create-key', { name, role, canDraft: drafts === 'drafts' }),
    askHost('ai:exe'),
  ])
  takeStatus(status)
  await showKey(name, key, start)
}

/** By the name of its button; only while the dialog is open. */
let copied: Record<string, string> = {}

async function showKey(name: string, key: string, start: StartCommand): Promise<void> {
  const { port = 0, network = false } = connector ?? {}
  const url = `http://127.0.0.1:${port}/mcp`
  const settings = (server: object) => JSON.stringify({ mcpServers: { tolvex: server } }, null, 2)
  const http = settings({ type: 'http', url, headers: { Authorization: `Bearer ${key}` } })
  const local = settings({ ...start, env: { TOLVEX_MCP_KEY: key } })
  const byHand = [
    `Endpoint: ${url}${network ? '  (or this computer’s network name)' : ''}`,
    `Header:   Authorization: Bearer ${key}`,
    'Transport: MCP Streamable HTTP',
  ].join('\n')
  copied = { key, http, local }
  await modal(() => ({
    title: `Access key for ${name}`,
    wide: true,
    // Whoever closed it by chance would have to make another key.
    stays: true,
    body: html`<p><b>Copy it now — Tolvex keeps only a fingerprint and cannot show it again.</b></p>
      <p class="copied"><code>${key}</code> ${copyButton('key', 'Copy key')}</p>
      <h3>Give IT these settings</h3>
      <p>AI that connects over HTTP (in-house agents, MCP gateways, Copilot Studio through your API gateway):</p>
      <pre>${byHand}</pre>
      <p class="copied"><span>As an MCP config file:</span> ${copyButton('http', 'Copy')}</p>
      <pre>${http}</pre>
      <p class="copied"><span>AI apps on this computer that start a local command (Claude Desktop and similar):</span> ${copyButton('local', 'Copy')}</p>
      <pre>${local}</pre>`,
    foot: html`<button class="button main-action" data-act="ai-key-done">Done</button>`,
  }))
  copied = {}
}

const copyButton = (what: string, label: string): Html =>
  html`<button type="button" class="button small" data-act="ai-copy" data-v="${what}" ${what === 'key' && html`autofocus`}>${label}</button>`

async function copy(what: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(copied[what] ?? '')
    toast('Copied')
  } catch {
    toast('Select the text and copy it')
  }
}

export function installAccessKeys(): void {
  EXT.actions['ai-key-new'] = createKey
  EXT.actions['ai-key-done'] = closeModal
  EXT.actions['ai-copy'] = ({ dataset }) => copy(dataset.v ?? '')
  EXT.actions['ai-revoke'] = async ({ dataset }) => {
    if (await askConfirm('Revoke this access key? The AI using it stops working at once.'))
      takeStatus(await askHost('ai:revoke-key', dataset.id ?? ''))
  }
}
