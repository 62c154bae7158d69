// Has the host read any number of files side by side, with progress in the top bar.
import { sideBySide } from '../../../base/kernel/common/turns.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { keepFile } from '../../../base/page/files.ts'
import type { KeptFile, SortedDocument } from '../common/channels.ts'

/** The browser sends six requests at a time: the others are for saving, and for what is dropped meanwhile. */
const AT_A_TIME = 4
let reading = 0

/** In their order. One that cannot be kept or read says so in its `error`, and the others go on. */
export async function readFiles(files: readonly (KeptFile | File)[]): Promise<SortedDocument[]> {
  const lanes = reading > 0 ? 1 : AT_A_TIME
  reading++
  try {
    return await sideBySide(lanes, files, (file, at) =>
      readFile(file, files.length > 1 ? `Reading ${at + 1} of ${files.length} files…` : 'Reading the file…'),
    )
  } finally {
    reading--
  }
}

async function readFile(given: KeptFile | File, progress: string): Promise<SortedDocument> {
  const file = given instanceof File ? given.name : given.file
  try {
    const stored = given instanceof File ? await keepFile('inbox', given) : given.stored
    return await askHost('documents:read', { file, stored }, progress)
  } catch (failure) {
    return { file, stored: '', text: '', kind: '', error: (failure as Error).message }
  }
}
