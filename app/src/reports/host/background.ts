// Long calculations run on a thread of their own, so that the host goes on answering the windows.
import { Worker } from 'node:worker_threads'

export interface Task {
  module: string
  name: string
  input: unknown[]
}

/** Calls the function that a module exports under `name`. Its input and result are copied: plain data and bytes. */
export function inBackground<Work extends (...input: never[]) => unknown>(
  module: string,
  name: string,
  ...input: Parameters<Work>
): Promise<Awaited<ReturnType<Work>>> {
  return new Promise((resolve, reject) => {
    const task: Task = { module, name, input }
    const thread = new Worker(new URL('./background-thread.ts', import.meta.url), { workerData: task })
    thread.once('message', resolve)
    thread.once('error', reject)
    thread.once('exit', code => reject(new Error(`The work ended without a result (code ${code}).`)))
  })
}
