// Opens PDF files with the PDF library, in the thread that calls.
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { MOST_PAGES } from '../../../base/kernel/host/documents.ts'

const home = dirname(fileURLToPath(import.meta.resolve('pdfjs-dist/package.json')))

type PdfLibrary = typeof import('pdfjs-dist')
let loaded: Promise<PdfLibrary> | undefined

/** The PDF library, loaded once. */
export const lib = (): Promise<PdfLibrary> => (loaded ??= load())

async function load(): Promise<PdfLibrary> {
  // This Node lacks it; embedded fonts and locked files need it.
  Object.assign(Math, { sumPrecise: (all: number[]) => all.reduce((sum, one) => sum + one, 0) })
  // Asked how large a picture may be. Without an answer, JPEG 2000 scans over 2048 pixels come at half their size.
  const pen = { fillRect() {}, getImageData: () => ({ data: [0, 0, 0, 255] }) }
  Object.assign(globalThis, {
    OffscreenCanvas: class {
      getContext = () => pen
    },
  })
  const { warn } = console
  console.warn = () => {} // it advises a build that loads a canvas, which costs a quarter of a second
  try {
    return await import('pdfjs-dist')
  } finally {
    console.warn = warn
  }
}

/** Fails on a file that is damaged or locked. */
export async function withPdf<Answer>(
  bytes: Uint8Array,
  read: (document: PDFDocumentProxy) => Promise<Answer>,
): Promise<Answer> {
  const document = await openPdf(bytes)
  try {
    return await read(document)
  } finally {
    await document.loadingTask.destroy()
  }
}

async function openPdf(bytes: Uint8Array): Promise<PDFDocumentProxy> {
  const { getDocument, VerbosityLevel } = await lib()
  const task = getDocument({
    data: new Uint8Array(bytes), // a copy: the library takes the buffer away
    verbosity: VerbosityLevel.ERRORS,
    useSystemFonts: false,
    cMapUrl: `${home}/cmaps/`,
    standardFontDataUrl: `${home}/standard_fonts/`,
    wasmUrl: `${home}/wasm/`,
  })
  const document = await task.promise
  if (document.numPages <= MOST_PAGES) return document
  await task.destroy()
  throw new Error(`it has more than ${MOST_PAGES.toLocaleString('en')} pages`)
}
