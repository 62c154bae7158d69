// Files and folders can be dropped anywhere on the window.
import { extendable } from '../../../base/page/extendable.ts'
import { html } from '../../../base/page/html.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { takeDropped } from './take-files.ts'

/** Features take files of their own first, such as e-mails, and answer the others. */
export const takeOwnFiles = extendable((files: readonly File[]): readonly File[] => files)

const hasFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer?.types.includes('Files') === true

/** What systems and programs put into folders for themselves. */
const HIDDEN = /^(?:\.|~\$|thumbs\.db$|desktop\.ini$)/i

async function drop({ dataTransfer }: DragEvent): Promise<void> {
  // They are gone once the event is over.
  const entries = Array.from(dataTransfer?.items ?? [], item => item.webkitGetAsEntry())
  const given = [...(dataTransfer?.files ?? [])]
  const found = entries.some(entry => entry?.isDirectory)
    ? (await Promise.all(entries.map(entry => entry && filesIn(entry)))).flatMap(files => files ?? [])
    : given
  const others = takeOwnFiles(found.filter(({ name }) => !HIDDEN.test(name)))
  if (others.length > 0) await takeDropped(others)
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

export function installDrop(): void {
  /** Entering a part of the page comes before leaving the last one. */
  let depth = 0
  let overlay: HTMLElement | undefined
  const show = (isShown: boolean) => {
    overlay ??= makeOverlay()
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
    drop(event).catch(({ message }: Error) => showFailure(`The dropped files could not be read: ${message}`))
  })
}

function makeOverlay(): HTMLElement {
  const overlay = document.createElement('div')
  overlay.className = 'drop-here'
  overlay.popover = 'manual'
  overlay.innerHTML = html`<div><h2>Drop to read</h2>
    <p>NDE reports, isometrics, MTRs, certificates, WPS/WPQ forms, continuity records, weld logs, NCRs, letters, transmittals, RFIs, client specs or emails — each one goes to the right place.</p></div>`.toString()
  document.body.append(overlay)
  return overlay
}
