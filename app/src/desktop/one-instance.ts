// Lets one copy of the app run for each user-data folder: two would overwrite each other's data.
// A later start asks the running one to come to the front, and ends.
import { createHash } from 'node:crypto'
import { realpathSync, rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const COME_FORWARD = 'front'

/** False when another copy holds the folder; it has been asked to come to the front. */
export async function holdFolder(folder: string, comeForward: () => void): Promise<boolean> {
  const name = meetingPoint(folder)
  for (let tries = 0; tries < 5; tries++) {
    if (await listen(name, comeForward)) return true
    if (await askForward(name)) return false
    // On macOS the name is a file, which outlives a program that was killed.
    if (process.platform === 'darwin') rmSync(name, { force: true })
  }
  throw new Error(`Another program holds the folder ${folder}. End it, or restart the computer.`)
}

/** The system forgets the name when the program ends, however it ends. */
export function meetingPoint(folder: string): string {
  const hash = createHash('sha256').update(realpathSync(folder)).digest('hex').slice(0, 32)
  if (process.platform === 'win32') return `\\\\.\\pipe\\tolvex-zod-${hash}`
  if (process.platform === 'darwin') return join(tmpdir(), `tolvex-${hash}.sock`)
  return `\0tolvex-zod-${hash}`
}

function listen(name: string, comeForward: () => void): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const server = createServer(caller => {
      // Any user of the computer can call here: only this one word counts.
      caller.once('data', word => {
        if (word.toString() === COME_FORWARD) comeForward()
        caller.end()
      })
      caller.on('error', () => {})
      caller.setTimeout(1_000, () => caller.destroy())
    })
    server.once('error', (failure: NodeJS.ErrnoException) =>
      failure.code === 'EADDRINUSE' ? resolve(false) : reject(failure),
    )
    server.listen(name, () => resolve(true))
    server.unref()
  })
}

function askForward(name: string): Promise<boolean> {
  return new Promise(resolve => {
    const call = connect(name, () => call.write(COME_FORWARD))
    call.once('close', failed => resolve(!failed))
    call.on('error', () => {})
    call.resume()
  })
}
