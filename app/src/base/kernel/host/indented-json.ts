// Gives written JSON the form of every file that users may look into: a line for each value, moved in by a space for
// each level. Parsing a large project and writing it anew would hold up the host for a second.

const [QUOTE, BACKSLASH, COMMA, COLON, SPACE, LINE] = Buffer.from('"\\,: \n') as unknown as number[]
const [OPENING, CLOSING, LIST, LIST_END] = Buffer.from('{}[]') as unknown as number[]

/** Takes what `JSON.stringify` gives without indents, cut anywhere; fails where its end is missing. */
export function* indented(json: Iterable<Uint8Array>): Generator<Uint8Array> {
  let depth = 0
  let isText = false
  let isEscaped = false
  let isOpened = false

  for (const piece of json) {
    let lines = new Uint8Array(2 * piece.length)
    let length = 0
    const newLine = (rest: number) => {
      const needed = length + depth + 2 * rest + 2
      if (needed > lines.length) {
        const larger = new Uint8Array(2 * needed)
        larger.set(lines)
        lines = larger
      }
      lines[length++] = LINE!
      lines.fill(SPACE!, length, length + depth)
      length += depth
    }
    for (let at = 0; at < piece.length; at++) {
      const byte = piece[at]!
      if (isText) {
        lines[length++] = byte
        isText = isEscaped || byte !== QUOTE
        isEscaped = !isEscaped && byte === BACKSLASH
        continue
      }
      const isClosing = byte === CLOSING || byte === LIST_END
      if (isClosing) depth--
      // An empty list stays on its line.
      if (isClosing !== isOpened) newLine(piece.length - at)
      lines[length++] = byte
      isOpened = byte === OPENING || byte === LIST
      if (isOpened) depth++
      else if (byte === COMMA) newLine(piece.length - at)
      else if (byte === COLON) lines[length++] = SPACE!
      else isText = byte === QUOTE
    }
    yield lines.subarray(0, length)
  }
  if (depth > 0 || isText) throw new Error('The data did not arrive whole.')
}
