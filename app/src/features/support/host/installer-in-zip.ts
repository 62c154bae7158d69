// Takes the installer out of a release's zip.
import { promisify } from 'node:util'
import { inflateRaw } from 'node:zlib'

const END = 0x06054b50
const ENTRY = 0x02014b50
/** The end of a zip may carry a comment of this length. */
const LONGEST_END = 65_557

/** The first ".exe" at the top of the zip. */
export async function installerIn(zip: Buffer): Promise<{ name: string; content: Buffer }> {
  const end = findEnd(zip)
  let at = zip.readUInt32LE(end + 16)
  for (let left = zip.readUInt16LE(end + 10); left > 0; left--) {
    if (at + 46 > zip.length || zip.readUInt32LE(at) !== ENTRY) throw new Error('Damaged zip directory')
    const [name, extra, comment] = [28, 30, 32].map(place => zip.readUInt16LE(at + place)) as [number, number, number]
    const file = zip.toString('utf8', at + 46, at + 46 + name)
    if (/\.exe$/i.test(file) && !/[/\\]|\.\./.test(file)) return { name: file, content: await contentOf(zip, at) }
    at += 46 + name + extra + comment
  }
  throw new Error('No installer found in the update file')
}

function findEnd(zip: Buffer): number {
  for (let at = zip.length - 22; at >= Math.max(0, zip.length - LONGEST_END); at--)
    if (zip.readUInt32LE(at) === END) return at
  throw new Error('The update file is not a valid zip')
}

async function contentOf(zip: Buffer, entry: number): Promise<Buffer> {
  const method = zip.readUInt16LE(entry + 10)
  const size = zip.readUInt32LE(entry + 20)
  const local = zip.readUInt32LE(entry + 42)
  const start = local + 30 + zip.readUInt16LE(local + 26) + zip.readUInt16LE(local + 28)
  const packed = zip.subarray(start, start + size)
  if (method === 0) return packed
  if (method === 8) return promisify<Buffer, Buffer>(inflateRaw)(packed)
  throw new Error('Unsupported zip compression')
}
