// What the material register asks of the host.
import type { ReadDocument } from '../../../papers/readers/document.ts'
import type { MtrCertificate } from '../../../papers/readers/mill-test-report.ts'

export interface MaterialChannels {
  /** The certificates of a package: their tables take a while, so they are read beside the window. */
  'materials:certificates': (document: ReadDocument) => MtrCertificate[]
}
