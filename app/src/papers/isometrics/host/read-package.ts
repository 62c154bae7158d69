// Reads a package of isometrics, whether each sheet is a file or all are one, on the background threads.
import { inBackground } from '../../../base/kernel/host/background.ts'
import { unread } from '../common/iso-sheet.ts'
import type { IsoSheet } from '../common/records.ts'

/** Pages that a thread reads at a time: enough to be worth opening the file, few enough for all threads to have some. */
const PAGES = 8

const { readSheets } = inBackground<typeof import('./read-isometric.ts')>(import.meta.resolve('./read-isometric.ts'), {
  seconds: 240,
  megabytes: 1500,
})

/** The sheets of each file. `tell` hears how many sheets are read, of those that are known so far. */
export async function readPackage(files: string[], tell: (done: number, all: number) => void): Promise<IsoSheet[][]> {
  let done = 0
  let all = files.length
  const read = async (file: string, from: number, to: number) => {
    const failed = ({ message }: Error) => {
      return { sheets: [unread(from, false, `Could not read the drawing: ${message}`)], pages: from }
    }
    const answer = await readSheets(file, from, to).catch(failed)
    done += answer.sheets.length
    if (from === 1) all += answer.pages - 1
    tell(done, all)
    return answer
  }
  return Promise.all(files.map(file => inShares((from, to) => read(file, from, to))))
}

/** `read` answers the sheets from a page on, as many as one thread takes, and how many pages the file has. */
export async function inShares<Sheet>(
  read: (from: number, to: number) => Promise<{ sheets: Sheet[]; pages: number }>,
): Promise<Sheet[]> {
  const readFrom = (from: number) => read(from, from + PAGES - 1)
  const first = await readFrom(1)
  const starts: number[] = []
  for (let from = PAGES + 1; from <= first.pages; from += PAGES) starts.push(from)
  const rest = await Promise.all(starts.map(readFrom))
  return [first, ...rest].flatMap(({ sheets }) => sheets)
}
