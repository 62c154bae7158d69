// What the procedure builder asks of the host.
import type { ReadFile } from './pqr-upload.ts'

export interface ProcedureChannels {
  /** Asks for PQRs as documents, keeps copies and reads their text. */
  'pqr:pick': () => ReadFile[] | null
}
