// Sends the page's requests to the host, outside the thread that draws.

self.onmessage = async ({ data }: MessageEvent<{ id: number; path: string; json: BlobPart[] }>) => {
  try {
    const response = await fetch(data.path, { method: 'POST', body: new Blob(data.json) })
    self.postMessage({ id: data.id, ok: response.ok, text: await response.text() })
  } catch {
    self.postMessage({ id: data.id, ok: false, text: 'Tolvex ZOD is no longer running. Start it again.' })
  }
}
