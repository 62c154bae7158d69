// Nonconformance reports (NCRs): what was found, what becomes of it, and what still stands in the way of closing one.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'

export const DISPOSITIONS = ['', 'Rework', 'Repair', 'Use as is', 'Reject / replace'] as const
export const CLIENT_APPROVALS = ['', 'Not required', 'Requested', 'Approved', 'Rejected'] as const
export const NCR_STATUSES = ['Open', 'Awaiting client', 'Dispositioned', 'Closed'] as const

export interface NcrRecord {
  id: string
  projectId: string
  ref: string
  /** When it was raised. */
  date: Day
  title: string
  weldNo: string
  location: string
  /** The clause or drawing that is not met. */
  requirement: string
  description: string
  raisedBy: string
  cause: string
  /** Whose delivery it is about, by the name in the supplier list. */
  supplier?: string
  /** The kind of cause that it is counted under. */
  causeCat?: string
  /** What it cost: dollars, and hours of rework. */
  cost?: string
  hours?: string
  disposition: (typeof DISPOSITIONS)[number]
  clientApproval: (typeof CLIENT_APPROVALS)[number]
  dispositionNote: string
  /** Against the same happening again. */
  action: string
  due: Day
  status: (typeof NCR_STATUSES)[number]
  closedDate: Day
  /** How its closure was verified. */
  verification: string
  /** The day of the first e-mail to the client, and of the client's last one while it waits for the client. */
  sentToClient?: Day
  clientReplied?: Day
  /** The document that it was read from, and its file name. */
  doc?: string
  docName?: string
  sigIds?: string[]
}

export interface NcrRecords {
  ncrs: NcrRecord[]
}

/** With every field, for an NCR that does not come from the editor. */
export const newNcr = (values: Partial<NcrRecord> & Pick<NcrRecord, 'id' | 'projectId'>): NcrRecord => ({
  ref: '',
  date: '',
  title: '',
  weldNo: '',
  location: '',
  requirement: '',
  description: '',
  raisedBy: '',
  cause: '',
  disposition: '',
  clientApproval: '',
  dispositionNote: '',
  action: '',
  due: '',
  status: 'Open',
  closedDate: '',
  verification: '',
  ...values,
})

/** The client accepts what is not as ordered; only rework and replacement bring that about. */
export const needsClient = ({ disposition, clientApproval }: NcrRecord): boolean =>
  /use as is|repair/i.test(disposition) && clientApproval !== 'Approved' && clientApproval !== 'Not required'

export const isLate = ({ status, due }: NcrRecord, today: Day): boolean =>
  status !== 'Closed' && validDate(due) && due < today

export const ncrFlags = (ncrs: readonly NcrRecord[], today: Day): QcFlag[] =>
  ncrs
    .filter(({ status }) => status !== 'Closed')
    .flatMap(ncr => {
      const { ref, title, due, disposition } = ncr
      const about = { category: 'NCR', view: 'ncr' }
      if (isLate(ncr, today)) {
        const message = `${ref} ${title && `"${title}" `}was due to close ${due}`
        return { severity: 'high', message, ...about } as const
      }
      if (!needsClient(ncr)) return []
      const message = `${ref}: "${disposition}" needs client approval before the work is accepted`
      return { severity: 'medium', message, ...about } as const
    })
