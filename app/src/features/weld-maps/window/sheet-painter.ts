// Draws parts of drawing sheets, outside the thread that serves the user. The page's end is sheet-pictures.ts.
import { init, type WrappedPdfiumModule } from '@embedpdf/pdfium'

/** A part of a sheet whose whole picture would have `whole` pixels. */
export interface Part {
  /** Address of the PDF. */
  file: string
  /** From 0. */
  page: number
  whole: readonly [width: number, height: number]
  /** Left, top, width and height, in these pixels. */
  part: readonly [number, number, number, number]
  /** Without what somebody has written on the drawing since. */
  bare?: boolean
}

/** The last ones stay open: a document of many sheets is opened once, and a sheet is read once for all its parts. */
const MOST_DOCUMENTS = 6
const MOST_PAGES = 5

const RGBA = 4
const WITH_NOTES = 1
const SWAP_COLOURS = 0x10

interface Open {
  handle: number
  close(): void
}

const documents = new Map<string, Open>()
const pages = new Map<string, Open>()
let library: Promise<WrappedPdfiumModule> | undefined

async function load(): Promise<WrappedPdfiumModule> {
  // Without the program it would ask a server on the internet.
  const wasmBinary = await (await fetch('pdf/pdfium/pdfium.wasm')).arrayBuffer()
  const pdf = await init({ wasmBinary })
  pdf.PDFiumExt_Init()
  return pdf
}

const memoryOf = ({ pdfium }: WrappedPdfiumModule) =>
  pdfium as unknown as {
    HEAPU8: Uint8Array<ArrayBuffer>
    wasmExports: { malloc(size: number): number; free(at: number): void }
  }

/** Opens it, unless it is among the last ones, and closes the one that was not used for longest. */
async function kept(all: Map<string, Open>, key: string, most: number, open: () => Promise<Open>): Promise<number> {
  const found = all.get(key) ?? (await open())
  all.delete(key)
  all.set(key, found)
  const [[oldest, last]] = [...all] as [[string, Open]]
  if (all.size > most) {
    all.delete(oldest)
    last.close()
  }
  return found.handle
}

async function openDocument(pdf: WrappedPdfiumModule, file: string): Promise<Open> {
  const response = await fetch(file)
  if (!response.ok) throw new Error('its PDF is not in the project’s folder any more')
  const bytes = new Uint8Array(await response.arrayBuffer())
  const memory = memoryOf(pdf)
  const at = memory.wasmExports.malloc(bytes.length)
  memory.HEAPU8.set(bytes, at)
  const handle = pdf.FPDF_LoadMemDocument(at, bytes.length, '')
  if (!handle) {
    memory.wasmExports.free(at)
    throw new Error(pdf.FPDF_GetLastError() === 4 ? 'its PDF asks for a password' : 'its PDF is damaged')
  }
  return {
    handle,
    close() {
      for (const [key, page] of pages) {
        if (!key.startsWith(`${file}#`)) continue
        page.close()
        pages.delete(key)
      }
      pdf.FPDF_CloseDocument(handle)
      memory.wasmExports.free(at)
    },
  }
}

async function paint({ file, page, whole: [width, height], part: [x, y, w, h], bare }: Part): Promise<ImageBitmap> {
  library ??= load()
  const pdf = await library
  const document = await kept(documents, file, MOST_DOCUMENTS, () => openDocument(pdf, file))
  const sheet = await kept(pages, `${file}#${page}`, MOST_PAGES, async () => {
    const handle = pdf.FPDF_LoadPage(document, page)
    if (!handle) throw new Error('its page is damaged')
    return { handle, close: () => pdf.FPDF_ClosePage(handle) }
  })
  const picture = pdf.FPDFBitmap_CreateEx(w, h, RGBA, 0, 0)
  try {
    pdf.FPDFBitmap_FillRect(picture, 0, 0, w, h, 0xffffffff)
    pdf.FPDF_RenderPageBitmap(picture, sheet, -x, -y, width, height, 0, SWAP_COLOURS | (bare ? 0 : WITH_NOTES))
    const from = pdf.FPDFBitmap_GetBuffer(picture)
    const pixels = new Uint8ClampedArray(memoryOf(pdf).HEAPU8.slice(from, from + w * h * 4).buffer)
    return await createImageBitmap(new ImageData(pixels, w, h))
  } finally {
    pdf.FPDFBitmap_Destroy(picture)
  }
}

/** One after the other: a page must not be closed while another part of it is being drawn. */
let last: Promise<unknown> = Promise.resolve()

self.onmessage = ({ data: { id, part } }: MessageEvent<{ id: number; part: Part }>) => {
  last = last.then(async () => {
    try {
      const picture = await paint(part)
      self.postMessage({ id, picture }, { transfer: [picture] })
    } catch (failure) {
      self.postMessage({ id, failure: (failure as Error).message })
    }
  })
}
