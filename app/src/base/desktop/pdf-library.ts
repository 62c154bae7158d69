// The PDF library's files for the page, which draws documents by itself: loaded when the first one is shown.
import { readFile } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const HOME = dirname(fileURLToPath(import.meta.resolve('pdfjs-dist/package.json')))

/** Program, decoders of scans, and what documents leave out of themselves: fonts, and the letters of Asian texts. */
const FOLDERS = ['build', 'wasm', 'standard_fonts', 'cmaps']

const TYPES: Record<string, string> = {
  '.mjs': 'text/javascript',
  '.js': 'text/javascript',
  '.wasm': 'application/wasm',
}

/** Nothing for any other path. */
export async function pdfLibraryFile(
  folder = '',
  file = '',
): Promise<{ type: string; content: Uint8Array } | undefined> {
  if (!FOLDERS.includes(folder) || file !== basename(file) || !file) return undefined
  const content = await readFile(join(HOME, folder, file)).catch(() => undefined)
  return content && { type: TYPES[extname(file)] ?? 'application/octet-stream', content }
}
