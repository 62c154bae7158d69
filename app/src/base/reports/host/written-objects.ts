// The objects of a PDF as its file holds them, and where each of them begins.
import { type PDFContext, type PDFObject, PDFStream } from '@cantoo/pdf-lib'

export interface WrittenObjects {
  bytes: Uint8Array
  /** The numbers of the objects, and the place of each among the bytes. */
  numbers: number[]
  places: number[]
}

export function writeObjects(context: PDFContext): WrittenObjects {
  const parts: Uint8Array[] = []
  const written: Omit<WrittenObjects, 'bytes'> = { numbers: [], places: [] }
  let place = 0
  const write = (part: Uint8Array) => {
    parts.push(part)
    place += part.length
  }
  for (const [{ objectNumber }, object] of context.enumerateIndirectObjects()) {
    written.numbers.push(objectNumber)
    written.places.push(place)
    write(Buffer.from(`${objectNumber} 0 obj\n`))
    if (object instanceof PDFStream) {
      object.updateDict()
      write(bytesOf(object.dict))
      write(Buffer.from('\nstream\n'))
      write(object.getContents())
      write(Buffer.from('\nendstream'))
    } else write(bytesOf(object))
    write(Buffer.from('\nendobj\n'))
  }
  return { bytes: Buffer.concat(parts), ...written }
}

function bytesOf(object: PDFObject): Uint8Array {
  const bytes = new Uint8Array(object.sizeInBytes())
  object.copyBytesInto(bytes, 0)
  return bytes
}
