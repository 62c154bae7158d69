// Pages of a PDF that hold a picture in place of texts. Their words are recognised on background threads.
import { FOREIGN, inBackground } from '../../../base/kernel/host/background.ts'
import type { LayoutPage } from '../../readers/document.ts'

export const { readScannedPage: readScan } = inBackground<typeof import('./scanned-page.ts')>(
  import.meta.resolve('./scanned-page.ts'),
  FOREIGN,
)

export const textOfPage = ({ lines }: LayoutPage): string => lines.map(({ text }) => text).join('\n')
