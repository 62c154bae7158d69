// The one address that AI assistants talk to: "/mcp", in the protocol's Streamable HTTP transport. It answers with plain
// JSON, and to nobody without an access key.
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { answerMessage, failure, type Tools } from './messages.ts'
import type { AccessKey } from './settings.ts'

interface Gate {
  /** The record of the key that was sent; nothing for a stranger. */
  admit(sent: string): AccessKey | undefined
  /** Called for each request that is answered. */
  used(key: AccessKey): void
  tools: Tools
  version: string
  log(message: unknown): void
}

/** Keeps away web pages in the user's browser, whatever name they reach this computer by. */
const LOCAL = /^https?:\/\/(?:localhost|127\.0\.0\.1)(?::\d+)?$/i

const LONGEST_BODY = 1_000_000
const MOST_A_MINUTE = 120

export function connectorServer(gate: Gate): Server {
  const isTooFast = countRequests()

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { headers, method, url = '' } = request
    const send = (status: number, body?: object, more: Record<string, string> = {}) => {
      response.writeHead(status, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store', ...more })
      response.end(body && JSON.stringify(body))
    }
    if (headers.origin !== undefined && !LOCAL.test(headers.origin))
      return send(403, failure(-32000, 'Origin not allowed'))
    if (url.split('?')[0] !== '/mcp') return send(404, { error: 'Not found. The MCP endpoint is /mcp' })
    if (method === 'DELETE') return send(200, {})
    if (method !== 'POST') return send(405, undefined, { Allow: 'POST' })
    const sent = (headers.authorization ?? '').replace(/^Bearer\s*/i, '').trim()
    const key = gate.admit(sent)
    if (!key) {
      const refusal = failure(-32001, 'Unauthorized: send the Tolvex access key as a Bearer token')
      return send(401, refusal, { 'WWW-Authenticate': 'Bearer' })
    }
    if (isTooFast(key)) return send(429, failure(-32002, 'Too many requests — slow down'))
    const body = await readBody(request)
    if (body === undefined) return void request.socket.destroy()
    const message = readMessage(body)
    if (message === undefined) return send(400, failure(-32700, 'Parse error'))
    try {
      gate.used(key)
      const answer = (one: unknown) => answerMessage(one, { ...gate, key })
      if (Array.isArray(message)) {
        const answers = (await Promise.all(message.map(answer))).filter(one => one !== undefined)
        return answers.length > 0 ? send(200, answers) : send(202)
      }
      const answered = await answer(message)
      return answered ? send(200, answered, { 'Mcp-Session-Id': key.id }) : send(202)
    } catch (problem) {
      const text = (problem as Error).message
      gate.log(`ai connector: ${text}`)
      send(500, failure(-32603, `Tolvex could not answer: ${text}`, Object(message).id))
    }
  }

  return createServer((request, response) => {
    serve(request, response).catch(() => response.destroy())
  })
}

/** Refused requests count as well: whoever goes on at that pace stays out. */
function countRequests(): (key: AccessKey) => boolean {
  const lately = new Map<string, number[]>()
  return ({ id }) => {
    const now = Date.now()
    const times = [...(lately.get(id) ?? []).filter(time => time > now - 60_000), now]
    lately.set(id, times)
    return times.length > MOST_A_MINUTE
  }
}

/** Nothing when it is too long. */
async function readBody(request: IncomingMessage): Promise<string | undefined> {
  let body = ''
  for await (const piece of request.setEncoding('utf8')) {
    body += piece
    if (body.length > LONGEST_BODY) return undefined
  }
  return body
}

function readMessage(body: string): unknown {
  try {
    return JSON.parse(body)
  } catch {
    return undefined
  }
}
