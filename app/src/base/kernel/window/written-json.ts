// The whole database as JSON text. On a large project writing it takes longer than a key press may wait.
import type { WrittenJson } from '../../desktop/common/bridge.ts'
import type { Steps } from '../common/steps.ts'

/** Records that are written in a millisecond or two. */
const AT_ONCE = 100

/** Appends what `JSON.stringify` gives. The data must not change until the last step. */
export function* writeJson(data: object, to: WrittenJson): Steps<void> {
  const encoder = new TextEncoder()
  const write = (text: string) => to.push(encoder.encode(text))
  let before = '{'
  for (const [name, value] of Object.entries(data)) {
    if (value === undefined) continue
    write(`${before}${JSON.stringify(name)}:`)
    before = ','
    if (!Array.isArray(value)) {
      write(JSON.stringify(value))
      continue
    }
    write('[')
    for (let start = 0; start < value.length; start += AT_ONCE) {
      const records = JSON.stringify(value.slice(start, start + AT_ONCE)).slice(1, -1)
      write(start > 0 ? `,${records}` : records)
      yield
    }
    write(']')
  }
  write('}')
}
