// Asks for pictures of drawing sheets, which a worker draws.
import type { Part } from './sheet-painter.ts'

const waiting = new Map<number, { resolve(picture: ImageBitmap): void; reject(failure: Error): void }>()
let lastRequest = 0
let painter: Worker | undefined

export function picture(part: Part): Promise<ImageBitmap> {
  painter ??= startPainter()
  const id = ++lastRequest
  painter.postMessage({ id, part })
  return new Promise((resolve, reject) => waiting.set(id, { resolve, reject }))
}

function startPainter(): Worker {
  const worker = new Worker('sheet-painter.js', { type: 'module' })
  worker.onmessage = ({ data }: MessageEvent<{ id: number; picture?: ImageBitmap; failure?: string }>) => {
    const { resolve, reject } = waiting.get(data.id)!
    waiting.delete(data.id)
    if (data.picture) resolve(data.picture)
    else reject(new Error(data.failure))
  }
  // A sheet can be too much for its memory: the next one begins anew.
  worker.onerror = () => {
    worker.terminate()
    painter = undefined
    for (const { reject } of waiting.values()) reject(new Error('the sheet is too large to be drawn'))
    waiting.clear()
  }
  return worker
}
