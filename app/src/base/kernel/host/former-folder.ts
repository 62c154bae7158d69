// The app kept its data in another folder under its former name: the first start copies them over.
import { existsSync, mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { copyDocuments } from './copy-documents.ts'
import { dataFileIn } from './data-file.ts'
import { copyWhole } from './files.ts'

const FORMER_NAME = 'Quorvane'

/** Never fails: what could not be copied is named on the error output, and stays in the former folder. */
export function migrateFromOldName(folder: string): void {
  const former = join(dirname(folder), FORMER_NAME)
  if (existsSync(dataFileIn(folder)) || !existsSync(dataFileIn(former))) return
  const failed = (why: string) => console.error(`Could not copy data from ${FORMER_NAME}: ${why}`)
  try {
    mkdirSync(folder, { recursive: true })
    copyDocuments(join(former, 'documents'), join(folder, 'documents')).failures.forEach(failed)
    // The data file comes last: once it is there, nothing is copied again.
    for (const ending of ['.bak', '']) {
      const from = dataFileIn(former) + ending
      if (existsSync(from)) copyWhole(from, dataFileIn(folder) + ending)
    }
  } catch (failure) {
    failed((failure as Error).message)
  }
}
