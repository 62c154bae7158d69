// Has the host read any number of files side by side, with progress in the top bar.
import { qc } from '../../kernel/window/qc.ts'
import { keepFile } from '../../page/files.ts'
import type { KeptFile, SortedDocument } from '../common/channels.ts'

/** The browser sends six requests at a time: the others are for saving. */
const LANES = 4

/** In their order. One that cannot be kept or read says so in its `error`, and the others go on. */
export async function readFiles(files: readonly (KeptFile | File)[]): Promise<SortedDocument[]> {
  const read: SortedDocument[] = []
  let next = 0
  const lane = async () => {
    while (next < files.length) {
      const at = next++
      const progress = files.length > 1 ? `Reading ${at + 1} of ${files.length} files…` : 'Reading the file…'
      read[at] = await readFile(files[at]!, progress)
    }
  }
  await Promise.all(Array.from({ length: LANES }, lane))
  return read
}

async function readFile(given: KeptFile | File, progress: string): Promise<SortedDocument> {
  const file = given instanceof File ? given.name : given.file
  try {
    const stored = given instanceof File ? await keepFile('inbox', given) : given.stored
    return await qc.readDocument({ file, stored }, progress)
  } catch (failure) {
    return { file, stored: '', text: '', kind: '', error: (failure as Error).message }
  }
}
