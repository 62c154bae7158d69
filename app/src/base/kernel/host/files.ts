// Writing files so that a crash or a power cut leaves either the old file or the new one, never half of one,
// and saying in a sentence what went wrong.
import {
  chmodSync,
  closeSync,
  copyFileSync,
  fsyncSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'

/** A folder that no other user of the computer can look into. */
export function makeOwnFolder(folder: string): void {
  try {
    mkdirSync(folder, { recursive: true })
  } catch (failure) {
    throw fileError(folder, failure)
  }
  try {
    chmodSync(folder, 0o700)
  } catch {
    // It is read-only, or on a drive without rights.
  }
}

/** The form of every JSON file that users may look into. */
export const asJson = (data: unknown): string => JSON.stringify(data, null, 1)

/** Also what another program has saved again: some put a mark first, some write UTF-16. */
export function readJson(file: string): unknown {
  const bytes = readFileSync(file)
  const encoding = bytes[0] === 0xff && bytes[1] === 0xfe ? 'utf-16le' : 'utf-8'
  return JSON.parse(new TextDecoder(encoding).decode(bytes))
}

export function writeWhole(file: string, content: string | Uint8Array): void {
  replaceWhole(file, `${file}.tmp`, half => {
    const handle = openSync(half, 'w')
    try {
      writeFileSync(handle, content)
      fsyncSync(handle)
    } finally {
      closeSync(handle)
    }
  })
}

export const copyWhole = (from: string, to: string): void =>
  replaceWhole(to, `${to}.tmp`, half => copyFileSync(from, half))

/** `make` writes the new content beside the file, which then takes its place in one step. */
export function replaceWhole(file: string, half: string, make: (half: string) => void): void {
  try {
    make(half)
    moveOver(half, file)
  } catch (failure) {
    try {
      rmSync(half, { force: true })
    } catch {}
    throw fileError(file, failure)
  }
}

/** On Windows a virus scanner may hold a new file for a moment. */
function moveOver(from: string, to: string): void {
  for (let tries = 1; ; tries++) {
    try {
      return renameSync(from, to)
    } catch (failure) {
      if (process.platform !== 'win32' || tries === 20) throw failure
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 50)
    }
  }
}

const SENTENCES: Record<string, string> = {
  ENOSPC: 'the disk is full. Free some space and try again.',
  EDQUOT: 'your share of the disk is used up. Free some space and try again.',
  EROFS: 'the disk is read-only. Choose another place, or make it writable.',
  EACCES: 'you may not write there, or another program has the file open. Close it, or change the rights.',
  EPERM: 'you may not write there, or another program has the file open. Close it, or change the rights.',
  EBUSY: 'another program has the file open. Close it and try again.',
  ENOENT: 'it is not there any more. Connect the drive, or choose another place.',
}

/** Names the file and the way out. */
export function fileError(file: string, failure: unknown): Error {
  const { code, message } = failure as NodeJS.ErrnoException
  return new Error(`${file}: ${SENTENCES[code ?? ''] ?? message}`, { cause: failure })
}
