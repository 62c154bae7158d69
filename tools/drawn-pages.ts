// PDF pages as pictures, drawn by the PDF library in the browser, with marks over them.
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Page } from 'puppeteer-core'

export interface Mark {
  x: number
  y: number
  color: string
  text: string
}

type PdfLibrary = typeof import('pdfjs-dist')

const source = (name: string) =>
  readFileSync(fileURLToPath(import.meta.resolve(`pdfjs-dist/build/${name}.min.mjs`)), 'utf8')

/** Loads the PDF library into an empty page of the browser. */
export async function preparePage(page: Page): Promise<void> {
  await page.goto('about:blank')
  await page.evaluate(
    async (library, worker) => {
      const address = (text: string) => URL.createObjectURL(new Blob([text], { type: 'text/javascript' }))
      const pdf: PdfLibrary = await import(address(library))
      pdf.GlobalWorkerOptions.workerSrc = address(worker)
      Object.assign(globalThis, { pdf })
    },
    source('pdf'),
    source('pdf.worker'),
  )
}

/** Draws a page; answers how long the library took, from the opened document to the finished picture. */
export function drawPage(page: Page, bytes: Uint8Array, n: number, scale: number): Promise<number> {
  return page.evaluate(
    async (base64, n, scale) => {
      const { pdf } = globalThis as unknown as { pdf: PdfLibrary }
      const task = pdf.getDocument({ data: Uint8Array.from(atob(base64), c => c.charCodeAt(0)) })
      const document = await task.promise
      const started = performance.now()
      const drawn = await document.getPage(n)
      const viewport = drawn.getViewport({ scale })
      const canvas = Object.assign(window.document.createElement('canvas'), {
        width: Math.ceil(viewport.width),
        height: Math.ceil(viewport.height),
      })
      await drawn.render({ canvas, viewport }).promise
      const time = performance.now() - started
      await task.destroy()
      window.document.body.style.margin = '0'
      window.document.body.replaceChildren(canvas)
      return time
    },
    Buffer.from(bytes).toString('base64'),
    n,
    scale,
  )
}

/** Rings and texts over the page that was drawn last. */
export function drawMarks(page: Page, marks: Mark[], scale: number): Promise<void> {
  return page.evaluate(
    (marks, scale) => {
      const pen = document.querySelector('canvas')!.getContext('2d')!
      pen.setTransform(scale, 0, 0, scale, 0, 0)
      pen.font = `${14 / scale}px sans-serif`
      for (const { x, y, color, text } of marks) {
        pen.strokeStyle = pen.fillStyle = color
        pen.lineWidth = 2 / scale
        pen.beginPath()
        pen.arc(x, y, 12 / scale, 0, 7)
        pen.stroke()
        pen.fillText(text, x + 14 / scale, y - 8 / scale)
      }
    },
    marks,
    scale,
  )
}

export const picture = (page: Page, file: string): Promise<unknown> =>
  page
    .locator('canvas')
    .waitHandle()
    .then(canvas => canvas.screenshot({ path: file as `${string}.png` }))
