// Long calculations run on threads of their own, so that the host goes on answering the windows:
//   const { readBook } = inBackground<typeof import('./book.ts')>(import.meta.resolve('./book.ts'), { seconds: 30 })
//   const sheets = await working(`Reading ${at} of ${files.length}…`, readBook(file))
//
// A thread stays for a while after its work, with the modules that it has loaded: the next file is read at once.
import { once } from 'node:events'
import { availableParallelism } from 'node:os'
import { setTimeout as wait } from 'node:timers/promises'
import { Worker } from 'node:worker_threads'

/** What one call may take. A foreign document can ask for hours, or for all the memory there is. */
export interface Limits {
  /** From its start on a thread. */
  seconds: number
  megabytes: number
}

/** For reading what comes from outside: the largest sound documents take half of it. */
export const FOREIGN: Limits = { seconds: 120, megabytes: 1500 }

/** The work was ended after its time. */
export class TookTooLong extends Error {}

export interface Call {
  module: string
  name: string
  input: unknown[]
}

export type Reply = { result: unknown } | { failure: unknown }

interface Task extends Limits {
  call: Call
  resolve(result: never): void
  reject(failure: unknown): void
}

/** More are no faster, as all of them wait for the same memory. */
export const MOST_THREADS = Math.min(4, availableParallelism())
const KEPT_MS = 30_000
/** What is left of its last work would count for the next. */
const MOST_KEPT_MB = 200

type InBackground<Module> = {
  [Name in keyof Module]: Module[Name] extends (...input: infer Input) => infer Result
    ? (...input: Input) => Promise<Awaited<Result>>
    : never
}

/** The functions that a module exports. Their input and results are copied: plain data and bytes. */
export function inBackground<Module extends object>(
  module: string,
  { seconds = 600, megabytes = 4000 }: Partial<Limits> = {},
): InBackground<Module> {
  const call =
    (name: string) =>
    (...input: unknown[]) =>
      new Promise((resolve, reject) => {
        waiting.push({ call: { module, name, input }, seconds, megabytes, resolve, reject })
        startWaiting()
      })
  return new Proxy({} as InBackground<Module>, { get: (_, name) => call(String(name)) })
}

const waiting: Task[] = []
const threads = new Set<Worker>()
/** Each with the timer that ends it. */
const idle = new Map<Worker, NodeJS.Timeout>()

function startWaiting(): void {
  while (waiting.length > 0) {
    const thread = takeIdle() ?? (threads.size < MOST_THREADS && newThread())
    if (!thread) return
    void perform(thread, waiting.shift()!)
  }
}

async function perform(thread: Worker, task: Task): Promise<void> {
  const done = new AbortController()
  try {
    thread.postMessage(task.call)
    const reply = await Promise.race([
      replyOf(thread, done.signal),
      death(thread, done.signal),
      tooLong(task, done.signal),
      tooLarge(thread, task, done.signal),
    ])
    if ((await megabytesOf(thread)) > MOST_KEPT_MB) endThread(thread)
    else keepForNext(thread)
    if ('failure' in reply) task.reject(reply.failure)
    else task.resolve(reply.result as never)
  } catch (failure) {
    endThread(thread)
    task.reject(failure)
  }
  done.abort()
  startWaiting()
}

/** Fails with whatever ended the thread. */
async function replyOf(thread: Worker, signal: AbortSignal): Promise<Reply> {
  const [reply] = await once(thread, 'message', { signal })
  return reply
}

async function death(thread: Worker, signal: AbortSignal): Promise<never> {
  const [code] = await once(thread, 'exit', { signal })
  throw new Error(`The work ended without a result (code ${code}).`)
}

async function tooLong({ seconds }: Limits, signal: AbortSignal): Promise<never> {
  await wait(seconds * 1000, undefined, { signal })
  throw new TookTooLong(`This takes longer than ${seconds} seconds.`)
}

async function tooLarge(thread: Worker, { megabytes }: Limits, signal: AbortSignal): Promise<never> {
  for (;;) {
    await wait(100, undefined, { signal })
    if ((await megabytesOf(thread)) > megabytes) throw new Error(`This takes more than ${megabytes} MB of memory.`)
  }
}

async function megabytesOf(thread: Worker): Promise<number> {
  // It cannot be asked while it starts.
  const used = await thread.getHeapStatistics().catch(() => undefined)
  return used ? (used.used_heap_size + used.external_memory) / 1e6 : 0
}

function newThread(): Worker {
  const thread = new Worker(new URL('./background-thread.ts', import.meta.url))
  threads.add(thread)
  // A library can fail long after its answer.
  thread.on('error', () => endThread(thread)).on('exit', () => endThread(thread))
  return thread
}

function takeIdle(): Worker | undefined {
  const [thread] = idle.keys()
  if (!thread) return undefined
  clearTimeout(idle.get(thread))
  idle.delete(thread)
  thread.ref()
  return thread
}

/** An idle thread keeps nobody from ending the app. */
function keepForNext(thread: Worker): void {
  thread.unref()
  idle.set(thread, setTimeout(endThread, KEPT_MS, thread).unref())
}

function endThread(thread: Worker): void {
  idle.delete(thread)
  threads.delete(thread)
  void thread.terminate()
}
