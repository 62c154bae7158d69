// Large data as JSON text, such as the whole database. Writing it takes longer than a key press may wait.
import type { WrittenJson } from '../../desktop/common/bridge.ts'
import { inParts, type Steps } from '../common/steps.ts'

/** Records that are written in a millisecond or two. */
const AT_ONCE = 100

/** Appends what `JSON.stringify` gives, with a list for what can be iterated. The data must not change until the last step. */
export function* writeJson(data: object, to: WrittenJson): Steps<void> {
  const encoder = new TextEncoder()
  const write = (text: string) => to.push(encoder.encode(text))
  let before = '{'
  for (const [name, value] of Object.entries(data)) {
    if (value === undefined) continue
    write(`${before}${JSON.stringify(name)}:`)
    before = ','
    if (!(value instanceof Object && Symbol.iterator in value)) {
      write(JSON.stringify(value))
      continue
    }
    let sign = '['
    for (const records of inParts(value as Iterable<unknown>, AT_ONCE)) {
      write(sign + JSON.stringify(records).slice(1, -1))
      sign = ','
      yield
    }
    write(sign === '[' ? '[]' : ']')
  }
  write('}')
}
