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

/** Left, top, width and height, in inches. */
export type Area = readonly [x: number, y: number, width: number, height: number]

const DPI = 150

/** The code in each of these areas of a Letter page, page by page. */
export async function codesInPdf({ page, folder }: TestApp, file: string, areas: readonly Area[]) {
  const pages = await page.evaluate(openPdf, readFileSync(join(folder, file)).toString('base64'))
  const found: FoundCode[][] = []
  for (let number = 1; number <= pages; number++) {
    const picture = await page.evaluate(drawPage, number, DPI / 72)
    const greys = await page.evaluate(greysOf, picture)
    found.push(areas.flatMap(area => codeIn(greys, area, DPI) ?? []))
  }
  return found
}

export async function codeOnScreen({ page }: TestApp, selector: string): Promise<FoundCode | undefined> {
  const element = await page.waitForSelector(selector)
  const picture = await page.evaluate(greysOf, await element!.screenshot({ encoding: 'base64' }))
  return codeIn(picture, [0, 0, picture.width, picture.height], 1)
}

function codeIn({ width, greys }: Picture, area: Area, scale: number): FoundCode | undefined {
  const [left, top, across, down] = area.map(side => Math.floor(side * scale)) as [number, number, number, number]
  const bytes = Buffer.from(greys, 'base64')
  const data = new Uint8ClampedArray(4 * across * down).fill(255)
  for (let y = 0; y < down; y++)
    for (let x = 0; x < across; x++) {
      const at = 4 * (y * across + x)
      data.fill(bytes[(top + y) * width + left + x]!, at, at + 3)
    }
  const code = reader.default(data, across, down, { inversionAttempts: 'dontInvert' })
  if (!code) return undefined
  const { topLeftCorner: from, topRightCorner: to } = code.location
  return { text: code.data, x: (left + from.x) / scale, y: (top + from.y) / scale, width: (to.x - from.x) / scale }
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
