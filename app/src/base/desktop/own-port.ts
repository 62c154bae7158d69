// A port of this computer on which a window's page is served, and where nobody else can listen.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import type { Server } from 'node:http'
import { type AddressInfo, type Server as ConnectionServer, createServer as createConnectionServer } from 'node:net'

/** On the port of the last time, unless another program has taken it. */
export async function listen(server: Server, portFile: string): Promise<number> {
  const last = existsSync(portFile) ? Number.parseInt(readFileSync(portFile, 'utf8'), 10) : 0
  let port: number | undefined
  for (const wanted of [last || 0, 0, 0, 0]) port ??= await tryPort(server, wanted)
  if (!port) throw new Error('No window can be opened: the system refuses connections on this computer itself.')
  try {
    if (port !== last) writeFileSync(portFile, String(port))
  } catch {
    // The folder is read-only: the next start finds another port.
  }
  return port
}

/**
 * Of the two addresses that localhost stands for, the browser tries the newer one first: both must be ours, or another
 * user of the computer could listen there for the page's key. Where the newer one is missing, nobody can.
 */
async function tryPort(server: Server, port: number): Promise<number | undefined> {
  if (await listenOn(server, port, '127.0.0.1')) return undefined
  const found = (server.address() as AddressInfo).port
  const newer = createConnectionServer(connection => server.emit('connection', connection))
  const failure = await listenOn(newer, found, '::1')
  server.once('close', () => newer.close())
  if (!failure || ['EADDRNOTAVAIL', 'EAFNOSUPPORT'].includes(failure)) return found
  await new Promise(resolve => server.close(resolve))
  return undefined
}

/** Answers the code of the failure, if any. */
function listenOn(server: ConnectionServer, port: number, address: string): Promise<string | undefined> {
  return new Promise(resolve => {
    const failed = ({ code }: NodeJS.ErrnoException) => resolve(code)
    server.once('error', failed)
    server.listen(port, address, () => {
      server.off('error', failed)
      resolve(undefined)
    })
  })
}
