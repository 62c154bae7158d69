// A backup as the window takes it in: a line of JSON for each value of the data, and several for a long list. So it
// reads them between two keys, where the whole of a large project would hold it up. Runs in the background.
import { parseJson } from './files.ts'

/** Records that are read in a millisecond or two. */
const AT_ONCE = 200

export function backupLines(about: object, file: Uint8Array): Uint8Array<ArrayBuffer> {
  const lines = [JSON.stringify(about)]
  for (const [key, value] of Object.entries(parseJson(file) ?? {})) {
    if (!Array.isArray(value)) lines.push(JSON.stringify([key, value]))
    else
      for (let at = 0; at === 0 || at < value.length; at += AT_ONCE)
        lines.push(JSON.stringify([key, value.slice(at, at + AT_ONCE)]))
  }
  return new TextEncoder().encode(lines.join('\n'))
}
