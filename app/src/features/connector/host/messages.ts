// What the Model Context Protocol's messages ask, and what they are answered: JSON-RPC 2.0.
import type { ListedTool, ToolResult } from '../common/channels.ts'
import type { AccessKey } from './settings.ts'

/** Where the tools run. */
export interface Tools {
  list(): Promise<ListedTool[]>
  call(name: string, given: Record<string, unknown>, key: AccessKey): Promise<ToolResult>
}

interface Asked {
  params: Record<string, unknown>
  key: AccessKey
  tools: Tools
  version: string
}

const PROTOCOLS = ['2025-06-18', '2025-03-26', '2024-11-05']

const ABOUT =
  'Tolvex ZOD quality data for piping and structural welding projects: weld log, welders and continuity, WPS register, NDE, NCRs, client items (RFIs), corrective actions and hold points. Read tools answer questions. Draft tools never change records: they leave a draft in Tolvex for a person to approve.'

const METHODS: Record<string, (asked: Asked) => object | Promise<object>> = {
  initialize: ({ params, version }) => ({
    protocolVersion: PROTOCOLS.find(known => known === params.protocolVersion) ?? PROTOCOLS[0],
    capabilities: { tools: { listChanged: false } },
    serverInfo: { name: 'tolvex-qms', title: 'Tolvex ZOD', version },
    instructions: ABOUT,
  }),
  ping: () => ({}),
  'tools/list': async ({ key, tools }) => ({
    tools: (await tools.list())
      .filter(({ kind }) => kind === 'read' || (key.canDraft && key.role !== 'viewer'))
      .map(({ kind: _, ...tool }) => tool),
  }),
  async 'tools/call'({ params, key, tools }) {
    const { text, data, isError = false } = await tools.call(String(params.name ?? ''), Object(params.arguments), key)
    return { content: [{ type: 'text', text }], ...(data && { structuredContent: data }), isError }
  },
  'resources/list': () => ({ resources: [] }),
  'prompts/list': () => ({ prompts: [] }),
}

/** Nothing for a notification. */
export async function answerMessage(message: unknown, asked: Omit<Asked, 'params'>): Promise<object | undefined> {
  const { id = null, method, params } = Object(message)
  if (!method) return failure(-32600, 'Invalid request', id)
  if (id === null) return undefined
  const run = Object.hasOwn(METHODS, method) ? METHODS[method] : undefined
  if (!run) return failure(-32601, `Method not found: ${method}`, id)
  return { jsonrpc: '2.0', id, result: await run({ ...asked, params: Object(params) }) }
}

export const failure = (code: number, message: string, id: unknown = null): object => ({
  jsonrpc: '2.0',
  id,
  error: { code, message },
})
