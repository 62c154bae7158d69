// Cuts a TrueType font down to the letters that a sheet needs: a few kilobytes, where the whole font has hundreds.

interface PartOfFont {
  file: Uint8Array
  /** Numbers of the letters in the file, and their widths in thousandths of the type size. */
  letters: Map<string, { glyph: number; width: number }>
  /** In thousandths of the type size. */
  box: [number, number, number, number]
  ascent: number
  descent: number
}

/**
 * The names stand in alphabetical order, as a font's table directory needs them. There is no
 * `cmap` among them, so a letter is found in the new file only by its number in `letters`.
 */
const KEPT = ['glyf', 'head', 'hhea', 'hmtx', 'loca', 'maxp']

/** Letters that the font lacks are left out. */
export function partOfFont(font: Uint8Array, text: string): PartOfFont {
  const tables = tablesOf(font)
  const [head, hhea] = [tables.get('head')!, tables.get('hhea')!]
  // `head` holds the units of one em at 18: with 2048 of them, 1024 units become 500.
  const scaled = (units: number) => Math.round((1000 * units) / head.getUint16(18))
  const glyphOf = charactersOf(tables.get('cmap')!)
  const found = [...new Set(text)].flatMap(letter => {
    const glyph = glyphOf(letter.codePointAt(0)!)
    return glyph ? { letter, glyph } : []
  })
  const outlineOf = outlinesIn(tables)
  // The first glyph stands for what is missing.
  const glyphs = [0, ...new Set(found.map(({ glyph }) => glyph))]
  // The loop also reaches the glyphs that it adds, so parts of parts are found too. Each is added
  // once, and its place in `glyphs` becomes its new number.
  for (const glyph of glyphs)
    for (const { part } of partsOf(outlineOf(glyph))) if (!glyphs.includes(part)) glyphs.push(part)

  const widths = tables.get('hmtx')!
  const last = hhea.getUint16(34) - 1
  // Glyphs past the last full entry share its width and have only a bearing each. With three
  // entries `last` is 2, so glyph 5 takes the width at 8 and the bearing at 4 * 3 + 2 * 2 = 16.
  const measures = glyphs.map(glyph => {
    const width = widths.getUint16(4 * Math.min(glyph, last))
    return { width, bearing: widths.getInt16(glyph > last ? 4 * (last + 1) + 2 * (glyph - last - 1) : 4 * glyph + 2) }
  })
  const outlines = glyphs.map(glyph => renumbered(outlineOf(glyph), glyphs))
  // There is one start more than there are glyphs, since a glyph ends where the next one starts.
  const starts = [0]
  for (const { length } of outlines) starts.push(starts.at(-1)! + length)
  // These tables must agree: `loca` has long offsets, so `head` says 1 at 50, and `hmtx` has a
  // width for each glyph, so `hhea` carries the same count as `maxp`.
  const changed: Record<string, Uint8Array> = {
    glyf: joined(outlines),
    loca: numbers(4, starts),
    hmtx: numbers(
      2,
      measures.flatMap(({ width, bearing }) => [width, bearing]),
    ),
    head: withNumber(head, 50, 1),
    hhea: withNumber(hhea, 34, glyphs.length),
    maxp: withNumber(tables.get('maxp')!, 4, glyphs.length),
  }
  const at = (glyph: number) => glyphs.indexOf(glyph)
  return {
    file: fontFile(KEPT.map(name => [name, changed[name]!])),
    letters: new Map(
      found.map(({ letter, glyph }) => [letter, { glyph: at(glyph), width: scaled(measures[at(glyph)]!.width) }]),
    ),
    box: [36, 38, 40, 42].map(place => scaled(head.getInt16(place))) as PartOfFont['box'],
    ascent: scaled(hhea.getInt16(4)),
    descent: scaled(hhea.getInt16(6)),
  }
}

function tablesOf(font: Uint8Array): Map<string, DataView> {
  // The views share the memory of `font`, which may itself begin inside a larger buffer: hence
  // `byteOffset`.
  const file = new DataView(font.buffer, font.byteOffset, font.byteLength)
  return new Map(
    Array.from({ length: file.getUint16(4) }, (_, at) => {
      const entry = 12 + 16 * at
      const name = String.fromCharCode(...font.subarray(entry, entry + 4))
      const [start, length] = [file.getUint32(entry + 8), file.getUint32(entry + 12)]
      return [name, new DataView(font.buffer, font.byteOffset + start, length)]
    }),
  )
}

/** Answers the glyph of a character, 0 for none. */
function charactersOf(cmap: DataView): (code: number) => number {
  const maps = Array.from({ length: cmap.getUint16(2) }, (_, at) => cmap.getUint32(8 + 8 * at))
  const map = maps.find(start => cmap.getUint16(start) === 4)!
  // Format 4 keeps its ranges in arrays of `count` numbers: ends, starts, deltas and range
  // offsets, with two spare bytes after the ends. The ends ascend, so the first one that is not
  // below the code decides.
  const count = cmap.getUint16(map + 6) / 2
  return code => {
    for (let at = 0; at < count; at++) {
      const end = map + 14 + 2 * at
      const start = end + 2 * count + 2
      if (code > cmap.getUint16(end)) continue
      if (code < cmap.getUint16(start)) return 0
      const [delta, range] = [cmap.getUint16(start + 2 * count), cmap.getUint16(start + 4 * count)]
      // The sum wraps at 65536: code 65 with a delta of 65500 gives glyph 29.
      if (!range) return (code + delta) & 0xffff
      // A range offset counts from the place where it stands itself.
      const glyph = cmap.getUint16(start + 4 * count + range + 2 * (code - cmap.getUint16(start)))
      return glyph && (glyph + delta) & 0xffff
    }
    return 0
  }
}

function outlinesIn(tables: Map<string, DataView>): (glyph: number) => Uint8Array {
  const [glyf, loca] = [tables.get('glyf')!, tables.get('loca')!]
  const isLong = tables.get('head')!.getInt16(50) === 1
  // Short offsets are stored halved. A glyph without an outline, such as a space, starts where the
  // next one does and yields no bytes.
  const start = (glyph: number) => (isLong ? loca.getUint32(4 * glyph) : 2 * loca.getUint16(2 * glyph))
  return glyph => new Uint8Array(glyf.buffer, glyf.byteOffset + start(glyph), start(glyph + 1) - start(glyph))
}

const viewOf = (bytes: Uint8Array): DataView => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)

/** The glyphs of which another is made, as ź is of z and its mark, and where their numbers stand. */
function partsOf(outline: Uint8Array): { part: number; at: number }[] {
  const view = viewOf(outline)
  // A negative number of contours marks a glyph that is made of others.
  if (outline.length < 12 || view.getInt16(0) >= 0) return []
  const parts: { part: number; at: number }[] = []
  for (let at = 10, flags = MORE; flags & MORE; ) {
    flags = view.getUint16(at)
    parts.push({ part: view.getUint16(at + 2), at: at + 2 })
    // The flags tell how long a part's entry is. With 0x21 at 10, the two offsets take four bytes
    // and another part follows at 18.
    at += 4 + (flags & 0x1 ? 4 : 2) + (flags & 0x8 ? 2 : flags & 0x40 ? 4 : flags & 0x80 ? 8 : 0)
  }
  return parts
}

const MORE = 0x20

function renumbered(outline: Uint8Array, glyphs: number[]): Uint8Array {
  const plain = withoutHints(outline)
  // Each outline starts at an even place.
  const copy = joined([plain, new Uint8Array(-plain.length & 3)])
  // `partOfFont` has collected every part by now, so `indexOf` finds each. The numbers go into the
  // padded copy, and the font keeps its own.
  for (const { part, at } of partsOf(copy)) viewOf(copy).setUint16(at, glyphs.indexOf(part))
  return copy
}

/** Hints for small screens call functions of tables that are left out. */
function withoutHints(outline: Uint8Array): Uint8Array {
  if (!outline.length) return outline
  const view = viewOf(outline)
  const contours = view.getInt16(0)
  if (contours < 0) {
    const copy = outline.slice()
    // The flags stand two bytes before the part's number. Hints after the last part stay in the
    // outline, but no flag announces them any more.
    for (const { at } of partsOf(copy)) viewOf(copy).setUint16(at - 2, viewOf(copy).getUint16(at - 2) & ~HINTED)
    return copy
  }
  // The length of the hints follows the header and the contours' end points. With 2 contours it
  // stands at 14, and after 30 bytes of hints the rest begins at 46. Two zero bytes replace both.
  const length = 10 + 2 * contours
  const rest = outline.subarray(length + 2 + view.getUint16(length))
  return joined([outline.subarray(0, length), new Uint8Array(2), rest])
}

const HINTED = 0x100

function withNumber(table: DataView, at: number, value: number): Uint8Array {
  const copy = new Uint8Array(table.buffer, table.byteOffset, table.byteLength).slice()
  viewOf(copy).setUint16(at, value)
  return copy
}

function numbers(size: 2 | 4, values: number[]): Uint8Array {
  const bytes = new Uint8Array(size * values.length)
  const view = viewOf(bytes)
  values.forEach((value, at) => {
    if (size === 2) view.setUint16(2 * at, value & 0xffff)
    else view.setUint32(4 * at, value)
  })
  return bytes
}

const joined = (parts: Uint8Array[]): Uint8Array => new Uint8Array(Buffer.concat(parts))

function fontFile(tables: [name: string, content: Uint8Array][]): Uint8Array {
  const padded = tables.map(([, content]) => joined([content, new Uint8Array(-content.length & 3)]))
  const power = 2 ** Math.floor(Math.log2(tables.length))
  // Readers use the last three numbers for a binary search of the directory. Six tables give a
  // power of 4, and so 64, 2 and 32.
  const start = numbers(2, [1, 0, tables.length, 16 * power, Math.log2(power), 16 * (tables.length - power)])
  let place = 12 + 16 * tables.length
  const directory = tables.map(([name, content], at) => {
    // The directory names the length without padding, while the places count it.
    const entry = joined([Buffer.from(name), numbers(4, [sumOf(padded[at]!), place, content.length])])
    place += padded[at]!.length
    return entry
  })
  return joined([start, ...directory, ...padded])
}

/**
 * The length must be a multiple of four, which the padding in `fontFile` ensures. `>>> 0` keeps
 * the sum within 32 bits and positive.
 */
function sumOf(table: Uint8Array): number {
  let sum = 0
  for (let at = 0; at < table.length; at += 4) sum = (sum + viewOf(table).getUint32(at)) >>> 0
  return sum
}
