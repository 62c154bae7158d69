// Assistants that can only start a command start one of these: it passes their messages from its standard input to the
// running app, and the answers back. The access key comes from the environment, which no list of processes shows.
import { existsSync, mkdirSync, readdirSync, rmSync, watch, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { failure } from './messages.ts'
import { readSettings } from './settings.ts'

/** Starts the app as a bridge. The user-data folder of the running one may follow. */
export const BRIDGE = '--mcp-stdio'

const NOT_RUNNING =
  'Tolvex ZOD is not running, or its AI connector is off. Open Tolvex ZOD and turn on the AI connector.'

/** Nothing but answers may go to the standard output. */
const answer = (message: object): void => void process.stdout.write(`${JSON.stringify(message)}\n`)

export async function runBridge(folder: string): Promise<void> {
  const leave = enter(folder)
  const address = `http://127.0.0.1:${readSettings(folder).port}/mcp`
  const passed: Promise<void>[] = []
  let rest = ''
  for await (const piece of process.stdin.setEncoding('utf8')) {
    const lines = (rest + piece).split('\n')
    rest = lines.pop() ?? ''
    for (const line of lines) if (line.trim()) passed.push(pass(line, address))
  }
  await Promise.all(passed)
  leave()
}

async function pass(line: string, address: string): Promise<void> {
  let message: unknown
  try {
    message = JSON.parse(line)
  } catch {
    return answer(failure(-32700, 'Parse error'))
  }
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Accept: 'application/json, text/event-stream',
        Authorization: `Bearer ${process.env.TOLVEX_MCP_KEY ?? ''}`,
      },
      body: line,
    })
    const body = await response.text()
    if (body) answerAll(message, JSON.parse(body))
  } catch {
    answerAll(message, failure(-32003, NOT_RUNNING))
  }
}

/** Refused before it was read, a message is answered without its id, and its sender would wait for a minute. */
function answerAll(message: unknown, answered: object): void {
  if (Array.isArray(answered)) return answer(answered)
  const ids = [message].flat().flatMap(one => Object(one).id ?? [])
  const answers = ids.map(id => ({ ...answered, id }))
  if (answers.length > 0) answer(Array.isArray(message) ? answers : answers[0]!)
}

const placeOf = (folder: string): string => join(folder, 'ai-bridges')

/** Each has a file by the number of its process, and ends when that is taken away. */
function enter(folder: string): () => void {
  const place = placeOf(folder)
  const file = join(place, String(process.pid))
  try {
    mkdirSync(place, { recursive: true })
    writeFileSync(file, '')
    const watcher = watch(place, { persistent: false }, () => existsSync(file) || process.exit())
    return () => {
      // The last answers may still be on their way out.
      watcher.close()
      rmSync(file, { force: true })
    }
  } catch {
    // Without it the bridge works as well, only that an update has to wait for its end.
    return () => {}
  }
}

/** Windows replaces no program that runs. The assistants start their bridges anew when they need them. */
export async function endBridges(folder: string): Promise<void> {
  const place = placeOf(folder)
  const bridges = existsSync(place) ? readdirSync(place).map(Number) : []
  rmSync(place, { recursive: true, force: true })
  for (let tries = 0; tries < 50 && bridges.some(isRunning); tries++) await setTimeout(100)
}

function isRunning(id: number): boolean {
  try {
    return process.kill(id, 0)
  } catch {
    return false
  }
}
