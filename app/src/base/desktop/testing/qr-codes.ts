// For tests: reads the QR codes of a printed PDF, or of what the window shows, as a phone's camera would.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import reader from 'jsqr'
import type { TestApp } from './open-app.ts'

export interface FoundCode {
  text: string
  /** Of its upper left corner, and its width: in inches on paper, in pixels on the screen. */
  x: number
  y: number
  width: number
}

interface Picture {
  width: number
  height: number
  /** One byte for each pixel, from black to white. */
  greys: string
}

const DPI = 150

/** The codes of each page, in reading order. */
export async function codesInPdf({ page, folder }: TestApp, file: string): Promise<FoundCode[][]> {
  const pages = await page.evaluate(openPdf, readFileSync(join(folder, file)).toString('base64'))
  const found: FoundCode[][] = []
  for (let number = 1; number <= pages; number++) {
    const picture = await page.evaluate(drawPage, number, DPI / 72)
    found.push(codesIn(await page.evaluate(greysOf, picture), DPI))
  }
  return found
}

export async function codesOnScreen({ page }: TestApp, selector: string): Promise<FoundCode[]> {
  const element = await page.waitForSelector(selector)
  return codesIn(await page.evaluate(greysOf, await element!.screenshot({ encoding: 'base64' })), 1)
}

/** The reader finds one at a time: each is painted over, and the next one looked for. */
function codesIn({ width, height, greys }: Picture, scale: number): FoundCode[] {
  const data = new Uint8ClampedArray(4 * width * height).fill(255)
  for (const [at, grey] of Buffer.from(greys, 'base64').entries()) data.fill(grey, 4 * at, 4 * at + 3)
  const find = () => reader.default(data, width, height, { inversionAttempts: 'dontInvert' })
  const found: FoundCode[] = []
  for (let code = find(); code; code = find()) {
    const { topLeftCorner: from, bottomRightCorner: to } = code.location
    found.push({ text: code.data, x: from.x / scale, y: from.y / scale, width: (to.x - from.x) / scale })
    for (let y = Math.floor(from.y); y <= to.y; y++)
      data.fill(255, 4 * (y * width + Math.floor(from.x)), 4 * (y * width + Math.ceil(to.x)))
  }
  const row = ({ y }: FoundCode) => Math.round((y * 10) / scale)
  return found.sort((a, b) => row(a) - row(b) || a.x - b.x)
}

/** The page keeps the document between two calls. */
declare const kept: { pdf: import('pdfjs-dist').PDFDocumentProxy }

async function openPdf(file: string): Promise<number> {
  const { getDocument, GlobalWorkerOptions } = await import(new URL('pdf/build/pdf.min.mjs', document.baseURI).href)
  GlobalWorkerOptions.workerSrc = 'pdf/build/pdf.worker.min.mjs'
  const pdf = await getDocument({ data: Uint8Array.fromBase64(file), useWasm: false }).promise
  Object.assign(window, { kept: { pdf } })
  return pdf.numPages
}

/** As a PNG. */
async function drawPage(number: number, scale: number): Promise<string> {
  const page = await kept.pdf.getPage(number)
  const viewport = page.getViewport({ scale })
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width: Math.round(viewport.width), height: Math.round(viewport.height) })
  // Without waiting for frames, which a window in the background has none of.
  await page.render({ canvas, viewport, intent: 'print' }).promise
  return canvas.toDataURL().split(',')[1]!
}

async function greysOf(png: string): Promise<Picture> {
  const bitmap = await createImageBitmap(new Blob([Uint8Array.fromBase64(png)]))
  const { width, height } = bitmap
  const context = new OffscreenCanvas(width, height).getContext('2d')!
  context.drawImage(bitmap, 0, 0)
  const { data } = context.getImageData(0, 0, width, height)
  return { width, height, greys: Uint8Array.from({ length: width * height }, (_, at) => data[4 * at]!).toBase64() }
}
