// Sends the page's requests to the host, outside the thread that draws.

self.onmessage = async ({ data }: MessageEvent<{ id: number; path: string; json: BlobPart[] }>) => {
  try {
    const response = await fetch(data.path, { method: 'POST', body: new Blob(data.json) })
    const answer = await response.arrayBuffer()
    self.postMessage({ id: data.id, ok: response.ok, answer }, { transfer: [answer] })
  } catch {
    self.postMessage({ id: data.id })
  }
}
