// Lets one copy of the app run for each user-data folder: two would overwrite each other's data.
// A later start asks the running one to come to the front, and ends.
import { createHash } from 'node:crypto'
import { realpathSync, rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { setTimeout } from 'node:timers/promises'

const COME_FORWARD = 'front'

/** False when another copy holds the folder; it has been asked to come to the front. */
export async function holdFolder(folder: string, comeForward: () => void): Promise<boolean> {
  const name = meetingPoint(folder)
  if (lock(join(folder, 'running'))) {
    // The name is a file, which outlives a program that was killed.
    if (process.platform !== 'win32') rmSync(name, { force: true })
    await listen(name, comeForward)
    return true
  }
  // The other one may be starting at this moment.
  for (let tries = 0; tries < 20; tries++) {
    if (await askForward(name)) return false
    await setTimeout(100)
  }
  throw new Error(`Another copy holds the folder ${folder}, and does not answer. End it, or restart the computer.`)
}

/** In the user's own folder, where no other user of the computer can take the name first. */
export function meetingPoint(folder: string): string {
  if (process.platform !== 'win32') return join(folder, 'front')
  const hash = createHash('sha256').update(realpathSync(folder)).digest('hex').slice(0, 32)
  return `\\\\.\\pipe\\tolvex-zod-${hash}`
}

/** The program may take minutes to end, as while a network drive hangs: its next start must not wait for that. */
export function leaveFolders(): void {
  for (const held of [...locks.splice(0), ...meetings.splice(0)]) held.close()
}

const meetings: Server[] = []
const locks: DatabaseSync[] = []
const BUSY = 5

/** A locked database, as that is what every system gives back when the program ends, however it ends. */
function lock(file: string): boolean {
  try {
    const database = new DatabaseSync(file)
    locks.push(database)
    database.exec('PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE')
    return true
  } catch (failure) {
    // A folder that takes no locks, such as a read-only one, keeps nobody out.
    return (failure as { errcode?: number }).errcode !== BUSY
  }
}

/** Without it the app runs as well, only that its window stays where it is. */
function listen(name: string, comeForward: () => void): Promise<void> {
  return new Promise(resolve => {
    const server = createServer(caller => {
      // On Windows any user of the computer can call here: only this one word counts.
      caller.once('data', word => {
        if (word.toString() === COME_FORWARD) comeForward()
        caller.end()
      })
      caller.on('error', () => {})
      caller.setTimeout(1_000, () => caller.destroy())
    })
    server.once('error', () => resolve())
    server.listen(name, resolve)
    server.unref()
    meetings.push(server)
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
