// A release is written to the disk as it arrives, and told apart from a damaged one on the way.
import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { fileError, flush } from '../../../base/kernel/host/files.ts'
import type { Release } from '../common/release.ts'
import { explained, get } from './service.ts'

const HALF_AN_HOUR = 1800
const TELL_EVERY_MS = 300

export async function download(
  address: string,
  file: string,
  tell: (percent: number) => void,
): Promise<Omit<Release, 'version'>> {
  const { ok, status, body, headers } = await get(address, HALF_AN_HOUR)
  if (!ok || !body) throw new Error(`Download failed (${status})`)
  const announced = Number(headers.get('content-length'))
  const hash = createHash('sha512')
  let size = 0
  let told = 0
  async function* arriving() {
    try {
      for await (const piece of body!) {
        hash.update(piece)
        size += piece.length
        if (Date.now() - told >= TELL_EVERY_MS) {
          told = Date.now()
          tell(announced ? Math.min(100, Math.round((100 * size) / announced)) : 0)
        }
        yield piece
      }
    } catch (failure) {
      throw explained(failure as Error)
    }
  }
  try {
    await writeFile(file, arriving())
    await flush(file)
  } catch (failure) {
    rmSync(file, { force: true })
    throw (failure as NodeJS.ErrnoException).syscall ? fileError(file, failure) : failure
  }
  return { sha512: hash.digest('base64'), size }
}
