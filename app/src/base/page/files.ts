// Documents and pictures cross between the page and the host as files.
import { GONE } from './bridge.ts'
import { extendable } from './extendable.ts'

/** The address of a stored document: for a picture, or to read it with `fetch`. */
export const storedUrl = (stored: string): string => `stored/${stored.split('/').map(encodeURIComponent).join('/')}`

/** Has the host keep a file among the documents of its kind, such as "photos". Answers its stored path. */
export const keepFile = extendable(
  async (kind: string, file: Blob, name = file instanceof File ? file.name : 'file'): Promise<string> => {
    const address = `keep/${encodeURIComponent(kind)}/${encodeURIComponent(name)}`
    const response = await fetch(address, { method: 'POST', body: file }).catch(() => undefined)
    if (!response?.ok) throw new Error((await response?.text()) || GONE)
    return response.text()
  },
)
