import assert from 'node:assert/strict'
import { test } from 'node:test'
import { connectorServer } from './http-server.ts'
import { hash, newKey } from './settings.ts'

const { key, record } = newKey({ name: 'Claude', role: 'inspector', canDraft: true })
const other = newKey({ name: 'Agent', role: 'viewer', canDraft: true })

async function withServer(
  work: (post: (body: unknown, headers?: object, path?: string) => Promise<Response>) => Promise<void>,
) {
  const server = connectorServer({
    admit: sent => [record, other.record].find(one => one.hash === hash(sent)),
    used() {},
    tools: { list: async () => [], call: async name => ({ text: name }) },
    version: '1.0.0',
    log() {},
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as { port: number }
  try {
    await work((body, headers = {}, path = '/mcp') =>
      fetch(`http://127.0.0.1:${port}${path}`, {
        method: 'POST',
        headers: { Authorization: `Bearer ${key}`, ...headers },
        body: typeof body === 'string' ? body : JSON.stringify(body),
      }),
    )
  } finally {
    server.close()
  }
}

const PING = { jsonrpc: '2.0', id: 1, method: 'ping' }
const NOTE = { jsonrpc: '2.0', method: 'notifications/initialized' }

test('each request gets the answer that the protocol expects', async () => {
  const unknown = { id: 1, method: 'constructor' }
  const initialize = { id: 1, method: 'initialize', params: { protocolVersion: '2024-11-05' } }
  const cases: [what: string, status: number, says: RegExp, body: unknown, headers?: object, path?: string][] = [
    ['a request', 200, /"result":\{\}/, PING],
    ['a notification', 202, /^$/, NOTE],
    ['several at once', 200, /^\[\{.*"id":1.*\}\]$/, [PING, NOTE]],
    ['the bare key', 200, /result/, PING, { Authorization: key }],
    ['a page of this computer', 200, /result/, PING, { Origin: 'http://localhost:5173' }, '/mcp?x=1'],
    ['a page from elsewhere', 403, /Origin not allowed/, PING, { Origin: 'http://localhost.evil.example' }],
    ['another path', 404, /Not found/, PING, {}, '/mcp/'],
    ['no key', 401, /Unauthorized/, PING, { Authorization: '' }],
    ['no JSON', 400, /Parse error/, '{'],
    ['nothing that is asked', 200, /Invalid request/, 'null'],
    ['an unknown method', 200, /Method not found: constructor/, unknown],
    ['an older protocol', 200, /"protocolVersion":"2024-11-05"/, initialize],
  ]
  await withServer(async post => {
    for (const [what, status, says, ...request] of cases) {
      const response = await post(...request)
      assert.equal(response.status, status, what)
      assert.match(await response.text(), says, what)
    }
    await assert.rejects(post('x'.repeat(1_000_001)), 'nobody fills the memory')
  })
})

test('an agent that asks without end is slowed down, and no other is', async t => {
  // All in one minute, also on a busy machine.
  t.mock.timers.enable({ apis: ['Date'], now: Date.now() })
  await withServer(async post => {
    for (let count = 0; count < 120; count++) assert.equal((await post(PING)).status, 200)
    assert.equal((await post(PING)).status, 429)
    assert.equal((await post(PING, { Authorization: `Bearer ${other.key}` })).status, 200)
  })
})
