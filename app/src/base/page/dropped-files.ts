// Files and folders can be dropped anywhere on a window.
import { type Html, html } from './html.ts'
import { showFailure } from './toast.ts'

const hasFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer?.types.includes('Files') === true

/** What systems and programs put into folders for themselves. */
const HIDDEN = /^(?:\.|~\$|thumbs\.db$|desktop\.ini$)/i

async function filesOf({ dataTransfer }: DragEvent): Promise<File[]> {
  // They are gone once the event is over.
  const entries = Array.from(dataTransfer?.items ?? [], item => item.webkitGetAsEntry())
  const given = [...(dataTransfer?.files ?? [])]
  const found = entries.some(entry => entry?.isDirectory)
    ? (await Promise.all(entries.map(entry => entry && filesIn(entry)))).flatMap(files => files ?? [])
    : given
  return found.filter(({ name }) => !HIDDEN.test(name))
}

async function filesIn(entry: FileSystemEntry): Promise<File[]> {
  if (entry.isFile) return [await new Promise<File>((done, fail) => (entry as FileSystemFileEntry).file(done, fail))]
  const reader = (entry as FileSystemDirectoryEntry).createReader()
  const inside: FileSystemEntry[] = []
  // A folder gives a hundred at a time.
  for (;;) {
    const some = await new Promise<FileSystemEntry[]>((done, fail) => reader.readEntries(done, fail))
    if (some.length === 0) break
    inside.push(...some)
  }
  return (await Promise.all(inside.map(filesIn))).flat()
}

/** `invitation` covers the window while files are held over it. */
export function takeDroppedFiles(invitation: Html, take: (files: File[]) => Promise<void>): void {
  /** Entering a part of the page comes before leaving the last one. */
  let depth = 0
  let overlay: HTMLElement | undefined
  const show = (isShown: boolean) => {
    overlay ??= makeOverlay(invitation)
    if (isShown) overlay.showPopover()
    else overlay.hidePopover()
  }
  document.addEventListener('dragenter', event => {
    if (hasFiles(event) && depth++ === 0) show(true)
  })
  document.addEventListener('dragleave', event => {
    if (!hasFiles(event)) return
    depth = Math.max(0, depth - 1)
    if (depth === 0) show(false)
  })
  document.addEventListener('drop', event => {
    if (!hasFiles(event)) return
    depth = 0
    show(false)
    filesOf(event)
      .then(take)
      .catch(({ message }: Error) => showFailure(`The dropped files could not be read: ${message}`))
  })
}

function makeOverlay(invitation: Html): HTMLElement {
  const overlay = document.createElement('div')
  overlay.className = 'drop-here'
  overlay.popover = 'manual'
  overlay.innerHTML = html`<div>${invitation}</div>`.toString()
  document.body.append(overlay)
  return overlay
}
