// Sends the page's requests to the host, outside the thread that draws.
import { BYTES } from '../desktop/common/bridge.ts'

self.onmessage = async ({ data }: MessageEvent<{ id: number; path: string; json: BlobPart[] }>) => {
  try {
    const response = await fetch(data.path, { method: 'POST', body: new Blob(data.json) })
    const answer = await response.arrayBuffer()
    const isBytes = response.headers.get('Content-Type') === BYTES
    self.postMessage({ id: data.id, ok: response.ok, isBytes, answer }, { transfer: [answer] })
  } catch {
    self.postMessage({ id: data.id })
  }
}
