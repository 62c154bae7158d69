// Pages of a PDF that hold a picture in place of texts. Their words are recognised on background threads.
import { inLanes } from '../../../../base/kernel/common/turns.ts'
import { FOREIGN, inBackground, MOST_THREADS } from '../../../../base/kernel/host/background.ts'
import type { LayoutPage } from '../../../readers/document.ts'

/** A page of small type takes ten seconds, and many times as long on a computer that is busy with other work. */
const LIMITS = { ...FOREIGN, seconds: 2 * FOREIGN.seconds }

const { readScannedPage } = inBackground<typeof import('./scanned-page.ts')>(
  import.meta.resolve('./scanned-page.ts'),
  LIMITS,
)

/** Each takes up to a gigabyte, and whatever takes a moment only needs a thread, too, however many scans were dropped. */
const inLane = inLanes(Math.max(1, Math.min(2, MOST_THREADS - 1)))

/** What the pages of a document may take on average. Most take a tenth; one full of specks takes all it is given. */
const SECONDS_EACH = 40

/** Those of one document, in their order; nothing for a page that cannot be recognised or came too late. */
export function readScans(file: string, pages: readonly number[]): Promise<LayoutPage | undefined>[] {
  let left = (pages.length + 10) * SECONDS_EACH * 1000
  const read = async (page: number) => {
    if (left <= 0) return undefined
    const started = performance.now()
    const found = await readScannedPage(file, page).catch(() => undefined)
    left -= performance.now() - started
    return found
  }
  return pages.map(page => inLane(() => read(page)))
}

export const textOfPage = ({ lines }: Pick<LayoutPage, 'lines'>): string => lines.map(({ text }) => text).join('\n')
