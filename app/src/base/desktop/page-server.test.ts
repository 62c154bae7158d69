/*
 * Runs the page server on a real port and speaks to it over HTTP, as the window or a stranger
 * would. A helper starts it with two small handlers and a document store, and hands back the
 * headers that it accepts along with a function to send requests. The tests vary those headers,
 * the paths and the pace at which a body arrives, then look at the status, the text or the order
 * of the answers. Each test closes the servers it started, as an open one would keep the process
 * running.
 */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { type IncomingMessage, request } from 'node:http'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import test from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { servePage } from './page-server.ts'

interface Channels {
  add: (a: number, b: number) => number
  fail: () => void
}

/**
 * By default each server remembers its port in a folder of its own. Passing the same file twice
 * makes the second server try the port of the first.
 */
async function serve(portFile = join(mkdtempSync(join(tmpdir(), 'server-')), 'port')) {
  const server = await servePage<Channels, unknown, { age: () => number }>({
    portFile,
    files: Promise.resolve(new Map([['', { type: 'text/html', content: 'the page' }]])),
    documents: {
      // The one stored document is this test file itself, so its text can be recognised by its
      // first words.
      find: async stored => (stored === 'mtr/a b.pdf' ? import.meta.filename : undefined),
      keep: async (kind, name) => `${kind}/${name}`,
    },
    handlers: {
      add: (a, b) => a + b,
      fail() {
        throw new Error('The disk is full.')
      },
    },
  })
  // The address ends with a slash, but an Origin header has none and is compared as a whole.
  const origin = server.address.slice(0, -1)
  const ours = { host: new URL(origin).host, origin, cookie: `key=${server.cookie.value}` }
  /** A request as any program can make it: a browser would forbid some of these headers. */
  const send = async (path: string, headers: Record<string, string>, body?: string) => {
    const response = await new Promise<IncomingMessage>((resolve, reject) => {
      const method = body === undefined ? 'GET' : 'POST'
      // Connects by number, while the Host header comes from the caller: the two can differ, as
      // the tests of foreign hosts need.
      const call = request({ host: '127.0.0.1', port: new URL(origin).port, path, method, headers }, resolve)
      call.on('error', reject).end(body)
    })
    return { status: response.statusCode, text: await text(response), headers: response.headers }
  }
  return { server, ours, send }
}

test('the window that has the key gets its page and its answers', async () => {
  const { server, ours, send } = await serve()
  assert.equal((await send('/', ours)).text, 'the page')
  assert.match(String((await send('/', ours)).headers['content-security-policy']), /default-src 'none'/)
  assert.equal((await send('/call/add', ours, '[2,3]')).text, '5')
  assert.deepEqual(await send('/call/fail', ours, '[]').then(({ status, text }) => [status, text]), [
    500,
    'The disk is full.',
  ])
  // Names that every object inherits are no channels: only the handlers' own properties are looked
  // up, and the rest fail like an unknown name.
  for (const unknown of ['/call/toString', '/call/__proto__', '/call/'])
    assert.equal((await send(unknown, ours, '[]')).status, 500)
  // Node sends the path as written, where a browser would first resolve the dots. The server looks
  // it up as a plain key among the page's files and finds none.
  assert.equal((await send('/../package.json', ours)).status, 404)
  const document = await send('/stored/mtr/a%20b.pdf', ours)
  assert.match(document.text, /^import assert/)
  assert.match(String(document.headers['content-security-policy']), /sandbox$/)
  assert.equal((await send('/stored/mtr', ours)).status, 404)
  // The path is split before its parts are decoded, so %2F stays within the name: the store gets
  // the kind "photos" and the name "a/b.jpg".
  assert.equal((await send('/keep/photos/a%2Fb.jpg', ours, '…')).text, 'photos/a/b.jpg')
  server.close()
})

test('without the key, or from a foreign host or origin, a request gets nothing', async () => {
  const { server, ours, send } = await serve()
  const { cookie, host, origin } = ours
  // Each entry departs from the accepted headers in one point. The last has the right key and
  // host, and is refused because only a GET may come without an origin.
  const strangers: Record<string, string>[] = [
    { host, origin },
    { host, origin, cookie: 'key=' },
    { host, origin, cookie: `key=${'0'.repeat(64)}` },
    { host: '127.0.0.1', origin, cookie },
    { host: 'evil.example', origin, cookie },
    { host, origin: 'https://evil.example', cookie },
    { host, origin: 'null', cookie },
    // A form on a web site can send without an origin in old browsers.
    { host, cookie },
  ]
  for (const headers of strangers) {
    const { status, text } = await send('/call/add', headers, '[2,3]')
    assert.equal(status, 403, JSON.stringify(headers))
    assert.notEqual(text, '5')
  }
  for (const path of ['/', '/notices', '/stored/mtr/a%20b.pdf', '/keep/photos/a'])
    assert.doesNotMatch((await send(path, { host })).text, /the page|import|photos/)
  server.close()
})

test('nobody else listens where the browser may look for the page', async () => {
  const portFile = join(mkdtempSync(join(tmpdir(), 'server-')), 'port')
  const { server, ours } = await serve(portFile)
  const port = Number(new URL(server.address).port)
  // A failure of any kind counts as unable to listen, so this also holds on a computer without the
  // newer addresses.
  for (const address of ['127.0.0.1', '::1', '::']) assert.equal(await canListen(port, address), false, address)
  assert.equal(await (await fetch(server.address, { headers: { cookie: ours.cookie } })).text(), 'the page')
  server.close()

  if (!(await canListen(0, '::1'))) return
  const stranger = createServer().listen(port, '::1')
  await once(stranger, 'listening')
  const next = await serve(portFile)
  assert.notEqual(new URL(next.server.address).port, String(port))
  next.server.close()
  stranger.close()
})

/**
 * Answers only after the trial server has closed, so that the port is free again for the caller.
 * With ipv6Only, '::' does not cover the older addresses as well.
 */
function canListen(port: number, address: string): Promise<boolean> {
  const server = createServer()
  return new Promise(resolve => {
    server.on('error', () => resolve(false))
    server.listen({ port, host: address, ipv6Only: true }, () => server.close(() => resolve(true)))
  })
}

test('requests are answered in the order in which they were sent, however slowly one arrives', async () => {
  const { server, ours, send } = await serve()
  const order: string[] = []
  const headers = { ...ours, 'content-length': '5' }
  const port = new URL(server.address).port
  const slow = request({ host: '127.0.0.1', port, path: '/call/add', method: 'POST', headers }, response => {
    order.push('slow')
    response.resume()
  })
  // Three of the five announced bytes: the server has the request but waits for the rest, '1]',
  // which makes it [1,1].
  slow.write('[1,')
  // Whatever was sent before has arrived once this is answered.
  await send('/', ours)
  const fast = send('/call/add', ours, '[2,3]').then(() => order.push('fast'))
  // A GET does not queue behind bodies, so its answer gives the fast call time to overtake, if it
  // could.
  await send('/', ours)
  slow.end('1]')
  await fast
  assert.deepEqual(order, ['slow', 'fast'])
  server.close()
})

test('a request that is cut off, or holds no JSON, leaves the host running', async () => {
  const { server, ours, send } = await serve()
  const port = new URL(server.address).port
  await new Promise(resolve => {
    const headers = { ...ours, 'content-length': '1000' }
    const call = request({ host: '127.0.0.1', port, path: '/call/add', method: 'POST', headers })
    call.on('error', resolve)
    call.write('[2,')
    void setTimeout(20).then(() => call.destroy(new Error('cut off')))
  })
  // The body arrives whole but does not parse: the server drops the connection without an answer,
  // so the request itself fails.
  await assert.rejects(send('/call/add', ours, '[2,'))
  // Bodies are read one after another, so this answer also shows that neither failure blocked the
  // queue.
  assert.equal((await send('/call/add', ours, '[2,3]')).text, '5')
  server.close()
})
