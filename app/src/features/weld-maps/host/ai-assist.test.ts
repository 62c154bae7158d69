/*
 * Runs AI assist against an HTTP server on this computer, so that both the request and the
 * handling of the answer can be checked. A test makes a folder and a key store, configures the
 * assist with the server's address and reads one picture. The server records what it hears, which
 * also proves when nothing was sent. The last test skips all this and gives texts straight to
 * parseAnswer.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readFileSync } from 'node:fs'
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import test from 'node:test'
import type { KeyStore } from '../../../base/desktop/key-store.ts'
import { parseAnswer } from '../common/ai-answer.ts'
import { aiAssist } from './ai-assist.ts'

const picture = { pngBase64: 'UE5H', width: 200, height: 100 }
/**
 * The JSON stands after a sentence, as a model may write it. The joint lies on the right edge of
 * the picture, has its kind in small letters and an empty size, and gives no tag or confidence.
 * The first test shows what each of these becomes.
 */
const found = 'Here it is: {"joints": [{"x": 200, "y": 5, "kind": "ffw", "size": ""}], "drawing": {"number": "ISO-1"}}'

interface Asked {
  model: string
  messages: { content: { text?: string; source?: { data: string } }[] }[]
}

/** A provider on this computer. It answers the same to everybody, and keeps what it was asked. */
async function provider(status: number, answer: unknown) {
  const heard: { path?: string; headers: IncomingMessage['headers']; body: Asked }[] = []
  const server = createServer(async (request, response) => {
    // Recorded before the answer goes out, so a test can look at it as soon as its read has
    // settled.
    heard.push({ path: request.url, headers: request.headers, body: (await json(request)) as Asked })
    response.writeHead(status).end(JSON.stringify(answer))
  })
  // Port 0 lets the system choose a free port. It is known only once the server listens, so the
  // address cannot be built earlier.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  // Lets `using` close the server at the end of a test, even when an assertion fails.
  return { heard, address: `http://127.0.0.1:${port}`, [Symbol.dispose]: () => void server.close() }
}

/**
 * keep returns a mark in place of the secret, and find gives the secret only to a caller who hands
 * that mark back. The test of the settings file depends on this difference.
 */
function keyStore(): KeyStore & { secrets: Map<string, string> } {
  const secrets = new Map<string, string>()
  return {
    secrets,
    async keep(name, secret) {
      secrets.set(name, secret)
      return 'kept'
    },
    find: async (name, written) => (written === 'kept' ? secrets.get(name) : undefined),
  }
}

/**
 * A new folder each time, so that no settings carry over from one test to another.
 */
const newFolder = () => mkdtempSync(join(tmpdir(), 'assist-'))

test('each provider is asked in its own way, and the joints come back', async () => {
  using claude = await provider(200, { content: [{ type: 'thinking' }, { type: 'text', text: found }] })
  const first = aiAssist(newFolder(), keyStore(), claude.address)
  // Neither provider nor model is given here, and the spaces around the key must be gone when it
  // is sent. The assertions below show the defaults that apply.
  await first.configure({ key: ' sk-1 ', model: '' })
  const { joints, drawing } = await first.read(picture)
  assert.deepEqual(joints, [{ x: 200, y: 5, kind: 'FFW', tag: '', size: null, confidence: 0.5 }])
  assert.equal(drawing.number, 'ISO-1')
  const [{ path, headers, body }] = claude.heard as [(typeof claude.heard)[0]]
  assert.deepEqual([path, headers['x-api-key'], body.model], ['/v1/messages', 'sk-1', 'claude-sonnet-5-5'])
  const [image, prompt] = body.messages[0]!.content
  assert.equal(image!.source!.data, 'UE5H')
  assert.match(prompt!.text!, /200 x 100 pixels/)

  using openAi = await provider(200, { choices: [{ message: { content: found } }] })
  const second = aiAssist(newFolder(), keyStore(), openAi.address)
  await second.configure({ provider: 'openai', key: 'sk-2', model: 'own' })
  assert.equal((await second.read(picture)).joints.length, 1)
  const [asked] = openAi.heard
  assert.deepEqual(
    [asked!.path, asked!.headers.authorization, asked!.body.model],
    ['/v1/chat/completions', 'Bearer sk-2', 'own'],
  )
})

test('the key stands in no file, outlives the app in the key store alone, and never goes to another provider', async () => {
  using server = await provider(200, { choices: [] })
  const folder = newFolder()
  const keys = keyStore()
  await aiAssist(folder, keys).configure({ key: 'sk-secret' })
  assert.doesNotMatch(readFileSync(join(folder, 'ai-assist.json'), 'utf8'), /secret/)
  // A second assist over the same folder and key store stands for a restart of the app. Another
  // model keeps the key, but another provider loses it, and the read then fails before anything
  // reaches the server.
  const later = aiAssist(folder, keys, server.address)
  assert.equal(later.status().hasKey, true)
  assert.equal((await later.configure({ provider: 'anthropic', model: 'x' })).hasKey, true)
  assert.equal((await later.configure({ provider: 'openai', model: '' })).hasKey, false)
  await assert.rejects(later.read(picture), /No AI key is saved/)
  assert.equal(server.heard.length, 0)

  const without = newFolder()
  // A key store that can keep nothing. The key then lasts as long as this one assist: its read
  // does reach the server and fails only because the answer has no text in the expected shape. A
  // new assist over the same folder has no key.
  const none: KeyStore = { keep: async () => undefined, find: async () => undefined }
  const held = aiAssist(without, none, server.address)
  assert.equal((await held.configure({ key: 'sk-secret' })).hasKey, true)
  await assert.rejects(held.read(picture), /could not be read/)
  assert.equal(server.heard.length, 1)
  assert.equal(aiAssist(without, none).status().hasKey, false)
})

test('what the provider refuses is said in its words, without the key', async () => {
  // The provider repeats the key in its message, which is the case where passing its words on
  // would show it.
  using server = await provider(401, { error: { type: 'auth', message: 'No such key: sk-secret' } })
  const assist = aiAssist(newFolder(), keyStore(), server.address)
  await assist.configure({ key: 'sk-secret' })
  await assert.rejects(assist.read(picture), { message: 'No such key: …' })
})

test('only joints on the picture count', () => {
  // The first joint lies above the picture, the second has no x and the last is no object. The
  // third stays: "7" is read as a number, and y 100 is still on the picture because the edge
  // counts.
  const joints =
    '[{"x": 1, "y": -1}, {"y": 1}, {"x": "7", "y": 100, "tag": 8, "kind": "shop", "size": 2, "confidence": 0.9}, null]'
  const read = parseAnswer(`{"joints": ${joints}, "drawing": null}`, 200, 100)
  assert.deepEqual(read.joints, [{ x: 7, y: 100, kind: 'Shop', tag: '8', size: 2, confidence: 0.9 }])
  assert.deepEqual(read.drawing.lineNumbers, [])
  // Two different failures: a text without braces holds no answer, while one with braces is tried
  // as JSON and fails there.
  assert.throws(() => parseAnswer('none', 1, 1), /could not be read/)
  assert.throws(() => parseAnswer('{x}', 1, 1), /not valid JSON/)
})
