// Writing files so that a crash or a power cut leaves either the old file or the new one, never half of one,
// and saying in a sentence what went wrong.
import {
  chmodSync,
  closeSync,
  copyFileSync,
  fsyncSync,
  linkSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { open, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'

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
export const readJson = (file: string): unknown => parseJson(readFileSync(file))

export function parseJson(bytes: Uint8Array): unknown {
  const encoding = bytes[0] === 0xff && bytes[1] === 0xfe ? 'utf-16le' : 'utf-8'
  return JSON.parse(new TextDecoder(encoding).decode(bytes))
}

export const writeWhole = (file: string, content: string | Uint8Array): void =>
  replaceWhole(file, `${file}.tmp`, half => writeFileSync(half, content))

export const copyWhole = (from: string, to: string): void =>
  replaceWhole(to, `${to}.tmp`, half => copyFileSync(from, half))

/**
 * Large content, while the host answers its windows. `whenWritten` is called before the new file takes its place; once
 * `signal` says so, it fails and leaves what was there.
 */
export async function writePieces(
  file: string,
  pieces: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
  whenWritten = (): void => {},
  signal?: AbortSignal,
): Promise<void> {
  const half = `${file}.tmp`
  try {
    await writeFile(half, pieces, { signal })
    await flush(half)
    signal?.throwIfAborted()
  } catch (failure) {
    remove(half)
    throw fileError(file, failure)
  }
  replaceWhole(file, half, whenWritten)
}

/** Keeps a file's present state under a second name, which costs no time where the disk can do so. */
export function keepState(file: string, name: string): void {
  const half = `${name}.tmp`
  remove(half)
  try {
    linkSync(file, half)
  } catch {
    return copyWhole(file, name)
  }
  replaceWhole(name, half, () => {})
  // Where both names were the same file already, nothing was moved.
  remove(half)
}

/** `make` writes the new content beside the file, which then takes its place in one step. */
function replaceWhole(file: string, half: string, make: (half: string) => void): void {
  try {
    make(half)
    flushNow(half)
    moveOver(half, file)
    flushNow(dirname(file))
  } catch (failure) {
    remove(half)
    throw fileError(file, failure)
  }
}

function remove(half: string): void {
  try {
    rmSync(half, { force: true })
  } catch {}
}

/**
 * Brings to the disk itself what was written into a file, or the names in a folder: until then a power cut takes them.
 */
export async function flush(path: string): Promise<void> {
  const handle = await open(path, FOR_FLUSHING).catch(cannotFlush)
  await handle?.sync().catch(cannotFlush)
  await handle?.close()
}

function flushNow(path: string): void {
  try {
    const handle = openSync(path, FOR_FLUSHING)
    try {
      fsyncSync(handle)
    } finally {
      closeSync(handle)
    }
  } catch (failure) {
    cannotFlush(failure)
  }
}

const FOR_FLUSHING = process.platform === 'win32' ? 'r+' : 'r'

/** Windows flushes no folders and no files that are read-only, and some network drives nothing. */
function cannotFlush(failure: unknown): void {
  const { code = '' } = failure as NodeJS.ErrnoException
  if (!['EACCES', 'EINVAL', 'EISDIR', 'ENOSYS', 'ENOTSUP', 'EPERM'].includes(code)) throw failure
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
