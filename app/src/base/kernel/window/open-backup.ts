// A backup that the user chooses, as it comes from the host: line by line.
import type { SavedState } from '../common/channels.ts'
import type { Steps } from '../common/steps.ts'
import { askHost } from './host.ts'
import { whileWorking } from './working.ts'

/** Nothing when the user cancels. */
export async function openBackup(): Promise<SavedState | undefined> {
  const lines = await askHost('backup:open')
  // A cancelled choice ends here, before any work is announced.
  return lines ? (await whileWorking('Reading the backup…', readLines(lines), true))?.result : undefined
}

/**
 * The first line holds all but the data; each later one is a pair of key and value.
 */
function* readLines(lines: Uint8Array): Steps<SavedState> {
  const decoder = new TextDecoder()
  const data = new Map<string, unknown>()
  let about: Omit<SavedState, 'data'> | undefined
  for (let from = 0, end = 0; end < lines.length; from = end + 1) {
    end = lines.indexOf(LINE_END, from)
    // The last line may lack its line end.
    if (end < 0) end = lines.length
    const line = JSON.parse(decoder.decode(lines.subarray(from, end)))
    if (about) addTo(data, line)
    else about = line
    yield
  }
  return { ...about!, data: Object.fromEntries(data) }
}

/**
 * A list may be spread over several lines: `[1, 2]` and then `[3]` under one key give `[1, 2, 3]`.
 */
function addTo(data: Map<string, unknown>, [key, value]: [string, unknown]): void {
  const before = data.get(key)
  // One by one, as spreading a huge list into `push` can exceed the limit on arguments.
  if (Array.isArray(before)) for (const record of value as unknown[]) before.push(record)
  else data.set(key, value)
}

const LINE_END = 10
