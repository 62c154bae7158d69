// The thread's end of background.ts: one task, one answer.
import { parentPort, workerData } from 'node:worker_threads'
import type { Task } from './background.ts'

const { module, name, input } = workerData as Task
const work = (await import(module))[name]
parentPort?.postMessage(await work(...input))
