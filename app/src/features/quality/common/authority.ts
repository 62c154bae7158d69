// Who may sign what: a project can ask for a certification that is current on the day of signing.
import type { Day } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { isCurrent } from './certificates.ts'
import { isHeldBy } from './competence.ts'
import type { Certificate, SignerRecord, SigningAuthority, StaffRecord } from './records.ts'

/** What a rule can name. */
export const SIG_KINDS = {
  hold: 'Hold / witness point release',
  ncr: 'NCR closure',
  pack: 'Test pack release / acceptance',
  itp: 'ITP approval',
  punch: 'Punch closure',
  drawing: 'Drawing',
  turnover: 'Turnover / MC / handover',
  manual: 'QC manual approval',
} as const

/** Linked by id, else by name. */
export const staffOf = (
  signer: Pick<SignerRecord, 'name' | 'staffId'>,
  staff: readonly StaffRecord[],
): StaffRecord | undefined =>
  staff.find(person => (signer.staffId ? person.id === signer.staffId : nameKey(person.name) === nameKey(signer.name)))

/** The certifications of which the signer would need one; nothing when the signature is in order. */
export function missingCert(
  kind: string,
  certs: readonly Certificate[],
  { rules }: SigningAuthority,
  day: Day,
): string | undefined {
  // Completion certificates are signed by who may hand over.
  const asked = kind === 'mc' ? 'turnover' : kind
  const needed = rules.filter(rule => rule.kind === asked && rule.cert.trim()).map(({ cert }) => cert)
  if (needed.length === 0) return undefined
  const holds = (needed: string) => certs.some(cert => isHeldBy(needed, cert) && isCurrent(cert, day))
  return needed.some(holds) ? undefined : needed.join(' or ')
}
