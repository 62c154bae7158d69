// Draws the pages of a stored PDF into an element that scrolls, each when it comes into sight.
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { storedUrl } from './files.ts'

type Library = typeof import('pdfjs-dist')

let library: Promise<Library> | undefined

async function load(): Promise<Library> {
  // Not part of the page's script: most people never need it.
  const address = new URL('pdf/build/pdf.min.mjs', document.baseURI).href
  const loaded: Library = await import(address)
  loaded.GlobalWorkerOptions.workerSrc = 'pdf/build/pdf.worker.min.mjs'
  return loaded
}

async function open(stored: string): Promise<PDFDocumentProxy> {
  library ??= load()
  const { getDocument, VerbosityLevel } = await library
  const response = await fetch(storedUrl(stored))
  if (!response.ok) throw new Error((await response.text()) || 'The document is not there any more.')
  const at = (folder: string) => new URL(`pdf/${folder}/`, document.baseURI).href
  return getDocument({
    data: await response.arrayBuffer(),
    verbosity: VerbosityLevel.ERRORS,
    // The page may not run it: the decoders come as scripts instead.
    useWasm: false,
    cMapUrl: at('cmaps'),
    standardFontDataUrl: at('standard_fonts'),
    wasmUrl: at('wasm'),
  }).promise
}

/** What each element shows, so that a slow document does not come after the next one. */
const shown = new WeakMap<Element, { stored: string; pdf?: PDFDocumentProxy }>()

/** Shows the document from that page on, counted from 1. Another document goes. */
export async function showPdf(place: HTMLElement, stored: string, page = 1): Promise<void> {
  const before = shown.get(place)
  if (before?.stored !== stored) {
    const next: { stored: string; pdf?: PDFDocumentProxy } = { stored }
    shown.set(place, next)
    void before?.pdf?.loadingTask.destroy()
    place.replaceChildren()
    const pdf = await open(stored)
    if (shown.get(place) !== next) return void pdf.loadingTask.destroy()
    next.pdf = pdf
    await layPages(place, pdf)
  }
  const sheet = place.children[page - 1] as HTMLElement | undefined
  place.scrollTop = sheet?.offsetTop ?? 0
}

export function closePdf(place: HTMLElement): void {
  void shown.get(place)?.pdf?.loadingTask.destroy()
  shown.delete(place)
  place.replaceChildren()
}

/** Empty sheets in the size of the first page, until each is drawn. */
async function layPages(place: HTMLElement, pdf: PDFDocumentProxy): Promise<void> {
  const { width, height } = (await pdf.getPage(1)).getViewport({ scale: 1 })
  const sheets = Array.from({ length: pdf.numPages }, (_, at) => {
    const sheet = document.createElement('canvas')
    sheet.style.aspectRatio = `${width} / ${height}`
    sheet.setAttribute('role', 'img')
    sheet.setAttribute('aria-label', `Page ${at + 1} of ${pdf.numPages}`)
    return sheet
  })
  /** Those in sight, with the width for which they are drawn. */
  const drawn = new Map<Element, number>()
  const draw = (sheet: HTMLCanvasElement) => {
    const width = sheet.clientWidth
    if (width === 0 || drawn.get(sheet) === width) return
    drawn.set(sheet, width)
    drawPage(pdf, sheets.indexOf(sheet) + 1, sheet, () => drawn.get(sheet) === width).catch((failure: Error) => {
      // Closing the document ends the drawing of its pages.
      if (sheet.isConnected) throw failure
    })
  }
  const inSight = new IntersectionObserver(
    entries => {
      for (const { target, isIntersecting } of entries) {
        const sheet = target as HTMLCanvasElement
        if (isIntersecting) draw(sheet)
        else {
          // A drawn page takes some 15 MB.
          drawn.delete(sheet)
          sheet.width = 0
        }
      }
    },
    { root: place, rootMargin: '300px' },
  )
  // Enlarged, it is drawn anew: the fine lines of a large drawing vanish in a picture that is much finer than the screen.
  const enlarged = new ResizeObserver(entries => {
    for (const { target } of entries) if (drawn.has(target)) draw(target as HTMLCanvasElement)
  })
  place.replaceChildren(...sheets)
  for (const sheet of sheets) {
    inSight.observe(sheet)
    enlarged.observe(sheet)
  }
}

/** Pixels of the picture for each of the screen. */
const SHARPNESS = 1.5

async function drawPage(
  pdf: PDFDocumentProxy,
  number: number,
  sheet: HTMLCanvasElement,
  isWanted: () => boolean,
): Promise<void> {
  const page = await pdf.getPage(number)
  const { width, height } = page.getViewport({ scale: 1 })
  sheet.style.aspectRatio = `${width} / ${height}`
  // As wide as on paper, the texts of a drawing can be read.
  sheet.style.setProperty('--on-paper', `${width}px`)
  const viewport = page.getViewport({ scale: (SHARPNESS * devicePixelRatio * sheet.clientWidth) / width })
  const canvas = document.createElement('canvas')
  canvas.width = viewport.width
  canvas.height = viewport.height
  await page.render({ canvas, viewport }).promise
  page.cleanup()
  if (!isWanted()) return
  sheet.width = canvas.width
  sheet.height = canvas.height
  sheet.getContext('2d')!.drawImage(canvas, 0, 0)
}
