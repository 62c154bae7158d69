// Serves one window's page and its bridge on this computer alone: requests by fetch,
// notices and questions by one event stream, documents as files. The page's ends are base/page/bridge.ts and base/page/files.ts.
//
// Only the window that holds the key in its cookie is served, and only under the page's own
// address: another program, or a web site in the user's browser, gets nothing.
import { randomBytes, timingSafeEqual } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { Readable } from 'node:stream'
import { text } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import type { CookieData } from 'puppeteer-core'
import { inAscii } from './common/ascii-json.ts'
import { BYTES, type Handlers, type Hearer, type Message } from './common/bridge.ts'
import { listen } from './own-port.ts'
import type { PageFile, PageFiles } from './page-files.ts'
import { pdfLibraryFile } from './pdf-library.ts'

export interface PageServer<Notices, Questions> extends Hearer<Notices, Questions> {
  address: string
  files: Promise<PageFiles>
  /** What the driver sets in the browser before it loads the page. */
  cookie: CookieData
  close(): void
}

/** Documents, which are too large for the bridge: 20 MB would take it half a minute. */
export interface DocumentStore {
  /** The full path of a stored document; none when there is no such one. */
  find(stored: string): Promise<string | undefined>
  /** Answers the stored path. */
  keep(kind: string, name: string, content: Readable): Promise<string>
}

/** An answer: JSON, or bytes as they are. */
type Content = string | Uint8Array | undefined

const CLOSED = 'The window is closed.'

const POLICY = [
  "default-src 'none'",
  "script-src 'self'",
  "worker-src 'self'",
  "connect-src 'self'",
  // Rows and bars are placed by style attributes.
  "style-src 'self' 'unsafe-inline'",
  "font-src 'self'",
  "img-src 'self' data: blob:",
  "base-uri 'none'",
  "frame-ancestors 'none'",
  // Without allow-popups and downloads: no page opens a window or writes a file by itself.
  'sandbox allow-scripts allow-same-origin allow-forms allow-modals',
].join('; ')

/** A worker has a policy of its own. */
const WASM_POLICY = POLICY.replace("script-src 'self'", "script-src 'self' 'wasm-unsafe-eval'")

/** The browser forgets the place of app windows whose host has a dot in its name. */
const HOST = 'localhost'

/** A stored document may come from anybody: shown by itself it does nothing. */
const DOCUMENT_POLICY = "default-src 'none'; sandbox"

export async function servePage<Channels, Notices, Questions>(page: {
  /** Where the port is remembered: the browser's storage for the page belongs to it. */
  portFile: string
  files: Promise<PageFiles>
  handlers: Handlers<Channels>
  documents?: DocumentStore
  /** What the page asks for first: the answer is made while the browser starts, which takes longer. */
  first?: keyof Channels & string
}): Promise<PageServer<Notices, Questions>> {
  const key = randomBytes(32).toString('hex')
  const handlers = page.handlers as Record<string, ((...payload: unknown[]) => unknown) | undefined>
  const questions = new Map<number, { resolve(answer: never): void; reject(failure: Error): void }>()
  let lastQuestion = 0
  let stream: ServerResponse | undefined
  let arrived: Promise<unknown> = Promise.resolve()
  const early = new Map<string, Promise<Content>>()
  if (page.first)
    early.set(
      page.first,
      whenBrowserStarts(() => answerTo(page.first!, [])),
    )

  const server = createServer((request, response) => {
    serve(request, response).catch(() => response.destroy())
  })
  const authority = `${HOST}:${await listen(server, page.portFile)}`
  const origin = `http://${authority}`

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader('Content-Security-Policy', POLICY)
    response.setHeader('X-Content-Type-Options', 'nosniff')
    response.setHeader('Referrer-Policy', 'no-referrer')
    response.setHeader('Cache-Control', 'no-store')
    const path = (request.url ?? '/').slice(1)
    const [area, ...names] = path.split('/')
    if (!isOurs(request)) refuse(response)
    else if (area === 'keep') await keepDocument(names.map(decodeURIComponent), request, response)
    else if (area === 'stored') await sendDocument(names.map(decodeURIComponent).join('/'), response)
    else if (area === 'pdf') sendFile(await pdfLibraryFile(...names), response)
    else if (request.method === 'POST') await answerPost(path, request, response)
    else if (path === 'notices') openStream(response)
    else sendFile((await page.files).get(path), response)
  }

  function isOurs({ headers, method }: IncomingMessage): boolean {
    const sent = /(?:^|; )key=([0-9a-f]{64})(?:;|$)/.exec(headers.cookie ?? '')?.[1]
    return (
      headers.host === authority &&
      (headers.origin === origin || (headers.origin === undefined && method === 'GET')) &&
      sent !== undefined &&
      timingSafeEqual(Buffer.from(sent), Buffer.from(key))
    )
  }

  function sendFile(file: PageFile | undefined, response: ServerResponse): void {
    if (file) response.setHeader('Content-Type', file.type)
    if (file?.runsWasm) response.setHeader('Content-Security-Policy', WASM_POLICY)
    response.writeHead(file ? 200 : 404).end(file?.content)
  }

  async function sendDocument(stored: string, response: ServerResponse): Promise<void> {
    const found = await page.documents?.find(stored).catch((failure: Error) => failure)
    if (found instanceof Error) return sendFailure(found, response)
    if (!found) return void response.writeHead(404).end()
    const { size } = await stat(found)
    response.setHeader('Content-Security-Policy', DOCUMENT_POLICY)
    response.setHeader('Content-Type', 'application/octet-stream')
    response.setHeader('Content-Length', size)
    await pipeline(createReadStream(found), response)
  }

  async function keepDocument([kind = '', name = '']: string[], request: IncomingMessage, response: ServerResponse) {
    if (!page.documents || request.method !== 'POST') return void response.writeHead(404).end()
    await answerWith(response, page.documents.keep(kind, name, request))
  }

  async function answerPost(path: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    // In the order in which they were sent: an older save that is slow to arrive must not be written last.
    const [area, name = '', about = ''] = path.split('/')
    const body = arrived.then(async () =>
      area === 'written'
        ? [await Array.fromAsync(request), ...JSON.parse(decodeURIComponent(about))]
        : JSON.parse(await text(request)),
    )
    arrived = body.catch(() => {})
    const payload = await body
    if (area === 'answer') {
      settle(Number(name), payload)
      response.end()
      return
    }
    const answer = early.get(name) ?? answerTo(name, payload)
    early.delete(name)
    await answerWith(response, answer)
  }

  async function answerWith(response: ServerResponse, answer: Promise<Content>): Promise<void> {
    try {
      const content = await answer
      if (content instanceof Uint8Array) response.setHeader('Content-Type', BYTES)
      response.end(content)
    } catch (failure) {
      sendFailure(failure, response)
    }
  }

  function sendFailure(failure: unknown, response: ServerResponse): void {
    response.writeHead(500, { 'Content-Type': 'text/plain; charset=utf-8' })
    response.end(failure instanceof Error ? failure.message : String(failure))
  }

  async function answerTo(name: string, payload: unknown[]): Promise<Content> {
    const handler = Object.hasOwn(handlers, name) ? handlers[name] : undefined
    if (!handler) throw new Error(`The host has no channel ${name}.`)
    const answer = await handler(...payload)
    if (answer instanceof Uint8Array) return answer
    const json = JSON.stringify(answer)
    return json && inAscii(json)
  }

  function openStream(response: ServerResponse): void {
    stream?.end()
    leaveUnanswered()
    stream = response
    response.writeHead(200, { 'Content-Type': 'text/event-stream' }).flushHeaders()
    response.on('close', () => {
      if (stream !== response) return
      stream = undefined
      leaveUnanswered()
    })
  }

  /** The page that was asked is gone. */
  function leaveUnanswered(): void {
    for (const id of questions.keys()) settle(id, { failure: CLOSED })
  }

  function settle(id: number, content: { answer?: never; failure?: string }): void {
    const question = questions.get(id)
    questions.delete(id)
    if (content.failure === undefined) question?.resolve(content.answer as never)
    else question?.reject(new Error(content.failure))
  }

  const send = (message: Message): void => void stream?.write(`data: ${JSON.stringify(message)}\n\n`)

  return {
    address: `${origin}/`,
    files: page.files,
    cookie: { name: 'key', value: key, domain: HOST, httpOnly: true, sameSite: 'Strict' },
    notify: (notice, ...payload) => send({ notice, payload }),
    isHeard: () => stream !== undefined,
    ask: (question, ...payload) =>
      new Promise((resolve, reject) => {
        if (!stream) return reject(new Error(CLOSED))
        const id = ++lastQuestion
        questions.set(id, { resolve, reject })
        send({ question, id, payload })
      }),
    close() {
      server.close()
      server.closeAllConnections()
    },
  }
}

/** A moment later, so as not to hold up its start. */
function whenBrowserStarts<Answer>(work: () => Promise<Answer>): Promise<Answer> {
  const answer = new Promise<void>(resolve => setTimeout(resolve, 50)).then(work)
  // Whoever asks for it is told.
  answer.catch(() => {})
  return answer
}

/** An empty page in the window's colour: a window shows it for a moment, before it is given its key. */
function refuse(response: ServerResponse): void {
  response.writeHead(403, { 'Content-Type': 'text/html; charset=utf-8' })
  response.end('<!doctype html><link rel="icon" href="data:,"><body style="background:#f4f2ee">')
}
