// The AI connector: lets the assistants of the user's company read the data, and leave drafts for a person to approve.
// The tools run in the window, on the data that the user sees.
import type { Server } from 'node:http'
import { join, resolve } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { addLine } from '../../../base/kernel/host/support-log.ts'
import type { ActivityEntry, ConnectorChannels, ConnectorStatus, StartCommand, ToolResult } from '../common/channels.ts'
import { BRIDGE } from './bridges.ts'
import { connectorServer } from './http-server.ts'
import type { Tools } from './messages.ts'
import { type ConnectorSettings, hash, isPort, newKey, readSettings, writeSettings } from './settings.ts'

const MOST_REMEMBERED = 200
const MOST_SHOWN = 50
const NO_WINDOW = 'Tolvex ZOD has no open window. Open the app and try again.'

export function connectorHandlers(host: Host): Handlers<ConnectorChannels> {
  const { folder, version, window, log } = host
  let settings = readSettings(folder)
  let server: Server | undefined
  let error = ''
  const recent: ActivityEntry[] = []

  const status = (): ConnectorStatus => ({
    enabled: settings.enabled,
    port: settings.port,
    network: settings.network,
    running: server !== undefined,
    error,
    url: `http://${settings.network ? '<this-computer>' : '127.0.0.1'}:${settings.port}/mcp`,
    keys: settings.keys.map(({ hash: _, lastUsed = '', revoked = false, ...key }) => ({ ...key, lastUsed, revoked })),
    recent: recent.slice(0, MOST_SHOWN),
  })
  const tellStatus = () => window.notify('ai:status', status())

  /** What could not be written is not changed either. */
  function save(change: Partial<ConnectorSettings>): void {
    const next = { ...settings, ...change }
    writeSettings(folder, next)
    settings = next
  }

  function record(event: Omit<ActivityEntry, 'at'>): void {
    const entry = { at: new Date().toISOString(), ...event }
    recent.unshift(entry)
    recent.splice(MOST_REMEMBERED)
    addLine(join(folder, 'logs', 'ai-activity.log'), JSON.stringify(entry))
    tellStatus()
  }

  const tools: Tools = {
    list: () => inTime(window.ask('ai:list')).catch(() => []),
    async call(tool, given, { name, role, canDraft }) {
      const result: ToolResult = await inTime(window.ask('ai:call', tool, given, { name, role, canDraft })).catch(
        ({ message }: Error) => ({ isError: true, text: window.isHeard() ? message : NO_WINDOW }),
      )
      const args = JSON.stringify(given).slice(0, 300)
      record({ key: name, role, tool, args, ok: !result.isError, note: result.note ?? '' })
      return result
    },
  }

  const gate = {
    tools,
    version,
    log,
    admit(sent: string) {
      const sentHash = hash(sent)
      const key = settings.keys.find(one => !one.revoked && one.hash === sentHash)
      if (!key) record({ key: '(none)', tool: '-', ok: false, note: 'rejected: missing or unknown access key' })
      return key
    },
    used({ id }: { id: string }) {
      const lastUsed = new Date().toISOString()
      try {
        save({ keys: settings.keys.map(key => (key.id === id ? { ...key, lastUsed } : key)) })
      } catch (failure) {
        // A full disk keeps no answer back.
        log(`ai connector: ${(failure as Error).message}`)
      }
    },
  }

  /** Ends once it listens, or cannot. */
  async function start(): Promise<void> {
    server?.close()
    server = undefined
    error = ''
    if (!settings.enabled) return
    const { port, network } = settings
    const started = connectorServer(gate)
    server = started
    // Nobody waits for it when the app ends.
    started.unref()
    await new Promise<void>(settled => {
      started.once('listening', () => {
        log(`ai connector listening on ${network ? 'network' : 'this computer'} port ${port}`)
        settled()
      })
      started.on('error', ({ code, message }: NodeJS.ErrnoException) => {
        if (server === started) {
          server = undefined
          error = code === 'EADDRINUSE' ? `Port ${port} is already in use — choose another` : message
          log(`ai connector: ${error}`)
        }
        settled()
      })
      // Another choice took its place meanwhile.
      started.once('close', settled)
      started.listen(port, network ? '0.0.0.0' : '127.0.0.1')
    })
    tellStatus()
  }

  void start()

  return {
    'ai:status': status,
    async 'ai:configure'({ enabled, port, network }) {
      save({
        ...(typeof enabled === 'boolean' && { enabled }),
        ...(isPort(port) && { port }),
        ...(typeof network === 'boolean' && { network }),
      })
      await start()
      return status()
    },
    'ai:create-key'(connection) {
      const { key, record: added } = newKey(connection)
      save({ keys: [...settings.keys, added] })
      const { name, role, canDraft } = added
      record({ key: name, tool: '-', ok: true, note: `access key created (${role}${canDraft ? ', can draft' : ''})` })
      return { key, status: status() }
    },
    'ai:revoke-key'(id) {
      const key = settings.keys.find(one => one.id === id)
      if (key) {
        save({ keys: settings.keys.map(one => (one === key ? { ...one, revoked: true } : one)) })
        record({ key: key.name, tool: '-', ok: true, note: 'access key revoked' })
      }
      return status()
    },
    'ai:exe': () => bridgeTo(folder),
  }
}

const SILENT_MS = 20_000

async function inTime<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const late = setTimeout(SILENT_MS, undefined, { ref: false }).then(() => {
    throw new Error('Tolvex ZOD did not answer in time.')
  })
  return Promise.race([answer, late])
}

/** An assistant starts it from any folder. */
const fromAnywhere = (option: string): string =>
  option.replace(/(?<=^|=)\.\/.+/, path => pathToFileURL(resolve(path)).href)

/** The command of this very app. */
const bridgeTo = (folder: string): StartCommand => ({
  command: process.execPath,
  args: [...process.execArgv.map(fromAnywhere), resolve(import.meta.dirname, '../../../../main.ts'), BRIDGE, folder],
})
