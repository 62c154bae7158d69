// The thread's end of background.ts: one call after another, each with one answer.
import { parentPort } from 'node:worker_threads'
import type { Call, Reply } from './background.ts'

const answer = (reply: Reply) => parentPort?.postMessage(reply)

parentPort?.on('message', async ({ module, name, input }: Call) => {
  try {
    answer({ result: await (await import(module))[name](...input) })
  } catch (failure) {
    answer({ failure })
  }
})
