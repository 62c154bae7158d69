// The PDF libraries' files for the page, which draws documents by itself: loaded when the first one is shown.
import { readFile } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const placeOf = (file: string): string => dirname(fileURLToPath(import.meta.resolve(file)))
const PDFJS = placeOf('pdfjs-dist/package.json')

/** Program, decoders of scans, and what documents leave out of themselves: fonts, and the letters of Asian texts. */
const FOLDERS = new Map([
  ...['build', 'wasm', 'standard_fonts', 'cmaps'].map(name => [name, join(PDFJS, name)] as const),
  ['pdfium', placeOf('@embedpdf/pdfium/pdfium.wasm')],
])

const TYPES: Record<string, string> = {
  '.mjs': 'text/javascript',
  '.js': 'text/javascript',
  '.wasm': 'application/wasm',
}

/** Nothing for any other path. */
export async function pdfLibraryFile(name = '', file = ''): Promise<{ type: string; content: Uint8Array } | undefined> {
  const folder = FOLDERS.get(name)
  if (!folder || file !== basename(file) || !file) return undefined
  const content = await readFile(join(folder, file)).catch(() => undefined)
  return content && { type: TYPES[extname(file)] ?? 'application/octet-stream', content }
}
