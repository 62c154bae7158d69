// Visual inspections by somebody who did not hold what the project asks of an inspector on that day.
import type { QcFlag } from '../../kernel/common/records.ts'
import { validDate } from '../../welding/common/days.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { staffOf } from './authority.ts'
import type { Certificate, SigningAuthority, StaffRecord } from './records.ts'

/**
 * Gives one high finding for each weld whose visual inspector is on the staff list but held none
 * of the required certificates on the day of the inspection. Any one of them is enough.
 */
export function uncertifiedInspections(
  welds: readonly WeldRecord[],
  staff: readonly StaffRecord[],
  { rules }: SigningAuthority,
): QcFlag[] {
  const needed = rules.filter(({ kind, cert }) => kind === 'hold' && cert.trim()).map(({ cert }) => cert.trim())
  // Without a hold rule that names a certificate, nothing is asked of inspectors.
  if (needed.length === 0) return []
  const wanted = new Set(needed.map(cert => cert.toLowerCase()))
  // Both end days count: a certificate that expires on the day of the inspection still holds. A
  // missing or unreadable date does not count against it.
  const holds = ({ type, issued = '', expires = '' }: Certificate, day: string) =>
    wanted.has(type.trim().toLowerCase()) &&
    (!validDate(expires) || expires >= day) &&
    (!validDate(issued) || issued <= day)
  return welds.flatMap(({ id, weldNo, visualBy, visualDate = '' }): QcFlag[] => {
    // A weld without an inspector, a valid date or a matching staff record gives no finding.
    const person = visualBy && validDate(visualDate) && staffOf({ name: visualBy }, staff)
    if (!person || person.certs.some(cert => holds(cert, visualDate))) return []
    const certificates = needed.map(cert => cert.toUpperCase()).join(' / ')
    return [
      {
        severity: 'high',
        category: 'Competence',
        message: `Weld ${weldNo}: visual accepted by ${person.name} on ${visualDate} without a current ${certificates}`,
        weldId: id,
        weldNo,
        group: `vis-cert|${person.id}`,
        groupMsg: `{n} visual inspections by ${person.name} were made without a current inspector certification`,
      },
    ]
  })
}
