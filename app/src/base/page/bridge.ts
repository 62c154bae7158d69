// The window's end of the bridge: asks the host, hears its notices, answers its questions.
// The host's end is base/desktop/page-server.ts.
import type { Answer, Handlers, Message, Payload, WrittenJson } from '../desktop/common/bridge.ts'
import { PRODUCT } from '../product.ts'

export interface Bridge<Channels, Notices, Questions> {
  /** Fails with the host's own sentence. */
  askHost<Name extends keyof Channels & string>(
    channel: Name,
    ...payload: Payload<Channels[Name]>
  ): Promise<Answer<Channels[Name]>>
  /** The same for a single value, which its sender has written in its own time. */
  askHostWritten<Name extends keyof Channels & string>(
    channel: Name,
    value: readonly (WrittenJson[number] | Blob)[],
  ): Promise<Answer<Channels[Name]>>
  /** The same for large data that the host passes on without reading them. */
  askHostToWrite<Name extends keyof Channels & string>(
    channel: Name,
    ...payload: Payload<Channels[Name]> & [WrittenJson, ...unknown[]]
  ): Promise<Answer<Channels[Name]>>
  /** Each listener stays as long as the page. */
  onNotice<Name extends keyof Notices & string>(
    notice: Name,
    listener: (...payload: Payload<Notices[Name]>) => void,
  ): void
  /** Says what the page answers when the host asks; one answer for each question. */
  answer<Name extends keyof Questions & string>(question: Name, give: Handlers<Questions>[Name]): void
}

/** What the user reads when the host answers nothing. */
export const GONE = `${PRODUCT} is no longer running. Start it again.`

type AnyFunction = (...payload: never[]) => unknown

/** Connects when it is first used, so that loading a module does nothing. */
export function connect<Channels, Notices, Questions>(): Bridge<Channels, Notices, Questions> {
  const listeners: Record<string, AnyFunction[]> = {}
  const answers: Record<string, AnyFunction> = {}
  let listening = false

  function listen(): void {
    if (listening) return
    listening = true
    new EventSource('notices').onmessage = event => {
      const message: Message = JSON.parse(event.data)
      if ('question' in message) void reply(message.id, answers[message.question], message.payload)
      else for (const listener of listeners[message.notice] ?? []) listener(...(message.payload as never[]))
    }
  }

  async function reply(id: number, answer: AnyFunction | undefined, payload: unknown[]): Promise<void> {
    try {
      if (!answer) throw new Error('The window has no answer to this question.')
      await post(`answer/${id}`, [JSON.stringify({ answer: await answer(...(payload as never[])) })])
    } catch (failure) {
      await post(`answer/${id}`, [JSON.stringify({ failure: (failure as Error).message })])
    }
  }

  return {
    askHost: (channel, ...payload) => post(`call/${channel}`, [JSON.stringify(payload)]) as Promise<never>,
    askHostWritten: (channel, value) => post(`call/${channel}`, ['[', ...value, ']']) as Promise<never>,
    askHostToWrite: (channel, json, ...about) =>
      post(`written/${channel}/${encodeURIComponent(JSON.stringify(about))}`, json) as Promise<never>,
    onNotice(notice, listener) {
      listeners[notice] = [...(listeners[notice] ?? []), listener as AnyFunction]
      listen()
    },
    answer(question, give) {
      answers[question] = give as AnyFunction
      listen()
    },
  }
}

/** From a worker, since a request of 10 MB would hold the page up for half a second. */
function post(path: string, json: (string | WrittenJson[number] | Blob)[]): Promise<unknown> {
  const id = ++lastRequest
  return new Promise((resolve, reject) => {
    waiting.set(id, { resolve, reject })
    // Large pieces are handed over; copying them would take a tenth of a second.
    const handedOver = json.flatMap(piece => (piece instanceof Uint8Array ? piece.buffer : []))
    sender().postMessage({ id, path, json }, handedOver)
  })
}

let lastRequest = 0
const waiting = new Map<number, { resolve(answer: unknown): void; reject(failure: Error): void }>()
let worker: Worker | undefined

function sender(): Worker {
  if (worker) return worker
  worker = new Worker('bridge-worker.js')
  worker.onmessage = ({
    data,
  }: MessageEvent<{ id: number; ok?: boolean; isBytes?: boolean; answer?: ArrayBuffer }>) => {
    const request = waiting.get(data.id)!
    waiting.delete(data.id)
    if (data.ok && data.isBytes) return request.resolve(new Uint8Array(data.answer!))
    const text = new TextDecoder().decode(data.answer)
    if (data.ok) request.resolve(text ? JSON.parse(text) : undefined)
    else request.reject(new Error(text || GONE))
  }
  return worker
}
